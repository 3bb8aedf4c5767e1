#include "System/serial.h"

#include <asm/termbits.h>
#include <fcntl.h>
#include <linux/serial.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <sys/file.h>
#include <sys/ioctl.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <climits>
#include <memory>
#include <mutex>
#include <string>

#include "System/descriptor.h"
#include "System/object_table.h"
#include "System/system.h"

namespace sys {
namespace {

using Clock = std::chrono::steady_clock;
using std::chrono::milliseconds;

// How long the output may stand still before the peer counts as one that takes nothing more.
constexpr milliseconds kOutputStalled(500);

class Deadline {
 public:
  static Deadline Now() { return Deadline(Clock::now()); }
  // 0: never.
  static Deadline After(std::uint64_t ms) {
    return Deadline(ms == 0 ? Clock::time_point::max() : Clock::now() + milliseconds(ms));
  }

  int LeftForPoll() const {
    if (end_ == Clock::time_point::max()) return -1;
    const auto left = std::chrono::ceil<milliseconds>(end_ - Clock::now()).count();
    return static_cast<int>(std::clamp<std::int64_t>(left, 0, INT_MAX));
  }

 private:
  explicit Deadline(Clock::time_point end) : end_(end) {}
  Clock::time_point end_;
};

// One direction of a port. One call at a time runs in it; Cancel ends that call and no later one.
class Direction {
 public:
  Direction() : cancel_event_(eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK)) {}
  ~Direction() { close(cancel_event_); }
  Direction(const Direction&) = delete;
  Direction& operator=(const Direction&) = delete;

  bool CanCancel() const { return cancel_event_ >= 0; }
  void Cancel() {
    std::lock_guard guard(lock_);
    if (!running_ || cancelled_) return;
    cancelled_ = true;
    eventfd_write(cancel_event_, 1);
  }

  // Ends the call under way and returns once it has left; later calls fail.
  void Close() {
    {
      std::lock_guard guard(lock_);
      closed_ = true;
    }
    Cancel();
    std::lock_guard wait_for_call(turn_);
  }

  class Call {
   public:
    explicit Call(Direction& direction) : direction_(direction), turn_(direction.turn_) {
      std::lock_guard guard(direction_.lock_);
      direction_.running_ = true;
      refused_ = direction_.closed_;
    }
    ~Call() {
      std::lock_guard guard(direction_.lock_);
      direction_.running_ = false;
      eventfd_t ignored;
      if (direction_.cancelled_) eventfd_read(direction_.cancel_event_, &ignored);
      direction_.cancelled_ = false;
    }
    Call(const Call&) = delete;
    Call& operator=(const Call&) = delete;

    bool Refused() const { return refused_; }

    // No error once the port is ready; after a hang-up too, which the next transfer tells.
    std::uint32_t Wait(int port, short events, const Deadline& deadline) {
      pollfd waits[] = {{port, events, 0}, {direction_.cancel_event_, POLLIN, 0}};
      int ready;
      do {
        ready = poll(waits, 2, deadline.LeftForPoll());
      } while (ready < 0 && errno == EINTR);
      if (waits[1].revents != 0) return kErrorCancelled;
      return ready > 0 ? kErrorNone : kErrorTimeout;
    }

   private:
    Direction& direction_;
    std::lock_guard<std::mutex> turn_;
    bool refused_;
  };

 private:
  std::mutex turn_;  // held during a call
  std::mutex lock_;  // guards the flags
  bool running_ = false;
  bool cancelled_ = false;
  bool closed_ = false;
  const int cancel_event_;
};

bool Fail(std::uint32_t error) {
  SetLastError(error);
  return false;
}

bool FailFromErrno() {
  SetLastErrorFromErrno(errno);
  return false;
}

class SerialPort : public Object {
 public:
  SerialPort(int file, ForkedChildren children) : file_(file) {
    if (children == ForkedChildren::kDoWithout) KeepFromChildren(file_);
  }
  ~SerialPort() override { CloseUnshared(file_); }

  bool Prepare();
  void Close() override;

  bool Read(std::uint8_t* buffer, std::uint32_t size, std::uint32_t* count);
  bool Write(const std::uint8_t* data, std::uint32_t size, std::uint32_t* count);
  // The kernel calls a line full while more than 256 bytes wait, though a slow one has room.
  bool AwaitRoom(std::uint32_t ms) {
    const std::uint32_t queued = Query(TIOCOUTQ);
    Direction::Call call(writing_);
    if (call.Refused()) return false;
    return call.Wait(file_, POLLOUT, Deadline::After(ms)) == kErrorNone || Query(TIOCOUTQ) < queued;
  }
  void CancelRead() { reading_.Cancel(); }
  void CancelWrite() { writing_.Cancel(); }

  SerialState State() {
    std::lock_guard guard(settings_lock_);
    return state_;
  }
  bool SetState(const SerialState& state);
  SerialTimeouts Timeouts() {
    std::lock_guard guard(settings_lock_);
    return timeouts_;
  }
  void SetTimeouts(const SerialTimeouts& timeouts) {
    std::lock_guard guard(settings_lock_);
    timeouts_ = timeouts;
  }

  bool DrainOutput();
  bool Discard(int queue) { return ioctl(file_, TCFLSH, queue) == 0 || FailFromErrno(); }
  // FIONREAD, TIOCOUTQ or TIOCMGET; 0 where the device doesn't know.
  std::uint32_t Query(unsigned long request) {
    int value = 0;
    return ioctl(file_, request, &value) == 0 ? static_cast<std::uint32_t>(value) : 0;
  }
  // Pseudo-terminals have no such lines and some drivers no break: nothing to do there.
  bool SwitchLine(unsigned long request, int lines) {
    return ioctl(file_, request, &lines) == 0 || errno == ENOTTY || errno == EINVAL ||
           FailFromErrno();
  }
  std::uint32_t TakeLineErrors();

 private:
  const int file_;
  Direction reading_;
  Direction writing_;
  std::mutex settings_lock_;  // guards what follows
  SerialState state_;
  SerialTimeouts timeouts_;
  serial_icounter_struct line_errors_{};
};

bool SerialPort::Prepare() {
  if (!reading_.CanCancel() || !writing_.CanCancel()) {
    SetLastErrorFromErrno(EMFILE);
    return false;
  }
  // The lock keeps out root too, and every other user of this library; TIOCEXCL the programs that
  // know no such lock.
  if (flock(file_, LOCK_EX | LOCK_NB) != 0) {
    return errno == EWOULDBLOCK ? Fail(kErrorBusy) : FailFromErrno();
  }
  termios2 line{};
  if (ioctl(file_, TCGETS2, &line) != 0) return FailFromErrno();
  SerialState state;
  if (line.c_ospeed != 0) state.baud_rate = line.c_ospeed;
  if (!SetState(state)) return false;
  TakeLineErrors();
  // Without it, USB adapters hold short answers back for 16 ms. Not every driver knows it.
  serial_struct driver{};
  if (ioctl(file_, TIOCGSERIAL, &driver) == 0) {
    driver.flags |= ASYNC_LOW_LATENCY;
    ioctl(file_, TIOCSSERIAL, &driver);
  }
  ioctl(file_, TIOCEXCL);
  return true;
}

void SerialPort::Close() {
  reading_.Close();
  writing_.Close();
  // Otherwise the kernel would wait for up to half a minute when the file is closed.
  if (!DrainOutput()) ioctl(file_, TCFLSH, TCOFLUSH);
  // Another thread may still hold the object for a moment: give the device free now.
  ioctl(file_, TIOCNXCL);
  flock(file_, LOCK_UN);
}

bool SerialPort::Read(std::uint8_t* buffer, std::uint32_t size, std::uint32_t* count) {
  const SerialTimeouts timeouts = Timeouts();
  const std::uint64_t limit =
      timeouts.read_constant + std::uint64_t{timeouts.read_multiplier} * size;
  const bool whole = timeouts.read_interval == 0;
  const bool wants_first_bytes = !whole && timeouts.read_interval != kForever;
  constexpr ssize_t kShortPiece = 256;
  const Deadline deadline =
      timeouts.read_interval == kForever && limit == 0 ? Deadline::Now() : Deadline::After(limit);
  Direction::Call call(reading_);
  if (call.Refused()) return Fail(kErrorInvalidHandle);
  while (*count < size) {
    if (*count == 0 || whole) {
      const std::uint32_t error = call.Wait(file_, POLLIN, deadline);
      if (error == kErrorTimeout) return true;
      if (error != kErrorNone) return Fail(error);
    }
    const ssize_t got = read(file_, buffer + *count, size - *count);
    if (got > 0) {
      *count += static_cast<std::uint32_t>(got);
      // Nothing waits behind a short piece; asking again would only hold an answer up.
      if (wants_first_bytes && got < kShortPiece) return true;
    } else if (got < 0 && errno == EAGAIN) {
      if (*count > 0 && !whole) return true;
    } else if (got == 0 || errno != EINTR) {
      // The peer has gone. What came before is a success; the next read tells.
      if (*count > 0) return true;
      return got == 0 ? Fail(kErrorDeviceFailure) : FailFromErrno();
    }
  }
  return true;
}

bool SerialPort::Write(const std::uint8_t* data, std::uint32_t size, std::uint32_t* count) {
  const SerialTimeouts timeouts = Timeouts();
  const Deadline deadline =
      Deadline::After(timeouts.write_constant + std::uint64_t{timeouts.write_multiplier} * size);
  Direction::Call call(writing_);
  if (call.Refused()) return Fail(kErrorInvalidHandle);
  while (*count < size) {
    const ssize_t put = write(file_, data + *count, size - *count);
    if (put > 0) {
      *count += static_cast<std::uint32_t>(put);
    } else if (put == 0 || errno == EAGAIN) {
      const std::uint32_t error = call.Wait(file_, POLLOUT, deadline);
      if (error == kErrorTimeout) return true;
      if (error != kErrorNone) return Fail(error);
    } else if (errno != EINTR) {
      return FailFromErrno();
    }
  }
  return true;
}

bool SerialPort::SetState(const SerialState& state) {
  constexpr tcflag_t kSizes[] = {CS5, CS6, CS7, CS8};
  constexpr tcflag_t kParities[] = {0, PARENB | PARODD, PARENB, PARENB | PARODD | CMSPAR,
                                    PARENB | CMSPAR};
  if (state.baud_rate == 0 || state.byte_size < 5 || state.byte_size > 8 || state.parity > 4 ||
      state.stop_bits > 2) {
    return Fail(kErrorInvalidParameter);
  }
  termios2 line{};
  line.c_cflag =
      CREAD | CLOCAL | HUPCL | BOTHER | kSizes[state.byte_size - 5] | kParities[state.parity];
  line.c_ispeed = line.c_ospeed = state.baud_rate;
  if (state.stop_bits != 0) line.c_cflag |= CSTOPB;
  if ((state.flags & kSerialCtsOutput) != 0 ||
      (state.flags & kSerialRtsMask) == kSerialRtsHandshake) {
    line.c_cflag |= CRTSCTS;
  }
  if ((state.flags & kSerialXonXoffOutput) != 0) line.c_iflag |= IXON;
  if ((state.flags & kSerialXonXoffInput) != 0) line.c_iflag |= IXOFF;
  line.c_cc[VSTART] = static_cast<cc_t>(state.xon_char);
  line.c_cc[VSTOP] = static_cast<cc_t>(state.xoff_char);
  line.c_cc[VMIN] = 1;  // with 0, nothing there would look like a hang-up

  DrainOutput();  // written bytes leave with the settings they were written under
  if (ioctl(file_, TCSETS2, &line) != 0) return FailFromErrno();
  std::lock_guard guard(settings_lock_);
  state_ = state;
  state_.length = sizeof state_;
  return true;
}

// Waits until all written bytes have left the machine; false when they stand still.
bool SerialPort::DrainOutput() {
  std::uint32_t queued = Query(TIOCOUTQ);
  auto moved = Clock::now();
  while (queued != 0) {
    poll(nullptr, 0, 1);
    const std::uint32_t now_queued = Query(TIOCOUTQ);
    if (now_queued != queued) {
      queued = now_queued;
      moved = Clock::now();
    } else if (Clock::now() - moved > kOutputStalled) {
      return Fail(kErrorTimeout);
    }
  }
  ioctl(file_, TCSBRK, 1);  // the hardware's own buffer
  return true;
}

// The kernel counts line errors; callers want to know which kinds came since they last asked.
std::uint32_t SerialPort::TakeLineErrors() {
  serial_icounter_struct now{};
  if (ioctl(file_, TIOCGICOUNT, &now) != 0) return 0;
  std::lock_guard guard(settings_lock_);
  const serial_icounter_struct& before = line_errors_;
  const std::uint32_t errors =
      (now.buf_overrun != before.buf_overrun ? 0x01 : 0) |
      (now.overrun != before.overrun ? 0x02 : 0) | (now.parity != before.parity ? 0x04 : 0) |
      (now.frame != before.frame ? 0x08 : 0) | (now.brk != before.brk ? 0x10 : 0);
  line_errors_ = now;
  return errors;
}

}  // namespace

Handle OpenSerial(std::string_view device, ForkedChildren children) {
  const int file = OpenDescriptor(std::string(device), O_RDWR | O_NOCTTY | O_NONBLOCK);
  if (file < 0) {
    SetLastErrorFromErrno(errno);
    return kNoHandle;
  }
  const auto port = std::make_shared<SerialPort>(file, children);
  return port->Prepare() ? AddObject(port) : kNoHandle;
}

bool ReadSerial(Handle port, void* buffer, std::uint32_t size, std::uint32_t* count) {
  *count = 0;
  const auto object = Find<SerialPort>(port);
  return object && object->Read(static_cast<std::uint8_t*>(buffer), size, count);
}

bool WriteSerial(Handle port, const void* data, std::uint32_t size, std::uint32_t* count) {
  *count = 0;
  const auto object = Find<SerialPort>(port);
  return object && object->Write(static_cast<const std::uint8_t*>(data), size, count);
}

bool AwaitSerialRoom(Handle port, std::uint32_t ms) {
  const auto object = Find<SerialPort>(port);
  return object && object->AwaitRoom(ms);
}

bool CancelSerial(Handle port) { return PurgeSerial(port, kPurgeTxAbort | kPurgeRxAbort); }

bool FlushSerial(Handle port) {
  const auto object = Find<SerialPort>(port);
  return object && object->DrainOutput();
}

bool GetSerialState(Handle port, SerialState* state) {
  const auto object = Find<SerialPort>(port);
  if (!object) return false;
  *state = object->State();
  return true;
}

bool SetSerialState(Handle port, const SerialState& state) {
  const auto object = Find<SerialPort>(port);
  return object && object->SetState(state);
}

bool GetSerialTimeouts(Handle port, SerialTimeouts* timeouts) {
  const auto object = Find<SerialPort>(port);
  if (!object) return false;
  *timeouts = object->Timeouts();
  return true;
}

bool SetSerialTimeouts(Handle port, const SerialTimeouts& timeouts) {
  const auto object = Find<SerialPort>(port);
  if (!object) return false;
  object->SetTimeouts(timeouts);
  return true;
}

bool SetSerialQueues(Handle port, std::uint32_t, std::uint32_t) {
  return Find<SerialPort>(port) != nullptr;
}

bool PurgeSerial(Handle port, std::uint32_t purge_flags) {
  const auto object = Find<SerialPort>(port);
  if (!object) return false;
  if ((purge_flags & kPurgeTxAbort) != 0) object->CancelWrite();
  if ((purge_flags & kPurgeRxAbort) != 0) object->CancelRead();
  bool done = true;
  if ((purge_flags & kPurgeRxClear) != 0) done = object->Discard(TCIFLUSH);
  // A write that has succeeded is on its way and must arrive, unless the peer takes nothing.
  if ((purge_flags & kPurgeTxClear) != 0 && !object->DrainOutput()) {
    done = object->Discard(TCOFLUSH) && done;
  }
  return done;
}

bool ClearSerialError(Handle port, std::uint32_t* errors, SerialStatus* status) {
  const auto object = Find<SerialPort>(port);
  if (!object) return false;
  if (errors) *errors = object->TakeLineErrors();
  if (status) *status = {0, object->Query(FIONREAD), object->Query(TIOCOUTQ)};
  return true;
}

std::uint32_t SerialInputLength(Handle port) {
  const auto object = Find<SerialPort>(port);
  return object ? object->Query(FIONREAD) : 0;
}

bool GetSerialModemStatus(Handle port, std::uint32_t* status) {
  const auto object = Find<SerialPort>(port);
  if (!object) return false;
  const std::uint32_t lines = object->Query(TIOCMGET);
  *status = ((lines & TIOCM_CTS) != 0 ? 0x10 : 0) | ((lines & TIOCM_DSR) != 0 ? 0x20 : 0) |
            ((lines & TIOCM_RNG) != 0 ? 0x40 : 0) | ((lines & TIOCM_CAR) != 0 ? 0x80 : 0);
  return true;
}

bool SetSerialLine(Handle port, SerialLine line) {
  const auto object = Find<SerialPort>(port);
  if (!object) return false;
  switch (line) {
    case SerialLine::kSetRts:
      return object->SwitchLine(TIOCMBIS, TIOCM_RTS);
    case SerialLine::kClearRts:
      return object->SwitchLine(TIOCMBIC, TIOCM_RTS);
    case SerialLine::kSetDtr:
      return object->SwitchLine(TIOCMBIS, TIOCM_DTR);
    case SerialLine::kClearDtr:
      return object->SwitchLine(TIOCMBIC, TIOCM_DTR);
    case SerialLine::kSetBreak:
      return object->SwitchLine(TIOCSBRK, 0);
    case SerialLine::kClearBreak:
      return object->SwitchLine(TIOCCBRK, 0);
  }
  return Fail(kErrorInvalidParameter);
}

}  // namespace sys
