#include "ModemVELK/Files/transfer.h"

#include <algorithm>
#include <cinttypes>

#include "ModemVELK/Files/fat_request.h"

namespace {

// How far a transfer has come, in either direction.
class Transfer {
 public:
  Transfer(Exchange& exchange, const PieceMembers& members, std::int64_t size,
           const TransferWatch& watch, const char* direction)
      : exchange_(exchange),
        members_(members),
        watch_(watch),
        direction_(direction),
        size_(size),
        steps_(std::max<std::int64_t>(size / kBytesOfAStep, 1)) {
    exchange.TellToken(&token_);
  }

  std::int64_t done() const { return done_; }

  // Sends the request for the next piece until the target answers that one: the token doesn't tell
  // a late answer to an earlier piece from it.
  VELK_RESULT AskForPiece() {
    const HandleTrace& trace = exchange_.trace();
    for (int repeats = 0; repeats <= kMostRepeats; ++repeats) {
      if (HoldsStop(watch_.stop)) return Stop();
      if (exchange_.Put(members_.asked_offset, done_).Wait(Exactly(kFatTimeoutMs))) {
        if (HoldsStop(watch_.stop)) return Stop();
        if (exchange_ != VELK_TIMEOUT) return exchange_;
        return Fail("retry 1 times failed! ", VELK_TIMEOUT);
      }
      std::int64_t offset;
      exchange_.answer().Get(members_.answered_offset, &offset);
      if (offset == done_) return members_.judge(exchange_);
      trace.Warning().Print("%s(token=%d): ignore this confirm!, m_offset(%" PRId64
                            "), expected offset(%" PRId64 ").",
                            exchange_.function(), token_, offset, done_);
    }
    return Fail("the target keeps answering for another offset");
  }

  void Advance(std::size_t bytes) {
    done_ += static_cast<std::int64_t>(bytes);
    const std::int64_t step = done_ < size_ ? steps_ * done_ / size_ : steps_;
    if (step <= last_step_) return;
    last_step_ = step;
    if (watch_.progress)
      watch_.progress(static_cast<int>(step * 100 / steps_), done_, size_, token_);
  }

  VELK_RESULT Fail(const char* reason, VELK_RESULT result = VELK_FAILED) const {
    Report(exchange_.trace().Error(), reason);
    return result;
  }
  VELK_RESULT Succeed() const {
    Report(exchange_.trace().Info(), "OK. ");
    return VELK_SUCCESS;
  }

 private:
  static constexpr std::int64_t kBytesOfAStep = 3840;
  static constexpr int kMostRepeats = 8;

  VELK_RESULT Stop() const {
    exchange_.trace().Error().Print("%s(token=%d): User decide to stop current procedure.",
                                    exchange_.function(), token_);
    return VELK_STOPPED_BY_USER;
  }

  void Report(const HandleTrace::Line& line, const char* text) const {
    line.Print("%s(token=%d): %s, total %" PRId64 " bytes %s FAT.", exchange_.function(), token_,
               text, done_, direction_);
  }

  Exchange& exchange_;
  const PieceMembers& members_;
  const TransferWatch& watch_;
  const char* const direction_;
  const std::int64_t size_;
  const std::int64_t steps_;
  std::int64_t done_ = 0;
  std::int64_t last_step_ = 0;
  std::int16_t token_ = 0;
};

}  // namespace

TransferWatch WatchFor(FatProgressCallback callback, void* user, const int* stop) {
  if (callback == nullptr) return {.stop = stop};
  return {[=](int percent, std::int64_t done, std::int64_t total, std::int16_t token) {
            callback(static_cast<unsigned char>(percent), static_cast<int>(done),
                     static_cast<int>(total), token, user);
          },
          stop};
}

VELK_RESULT ReadPieces(Exchange& exchange, const PieceMembers& members, std::int64_t size,
                       VELK_IO_BASE::IO_Base& io, const TransferWatch& watch) {
  Transfer transfer(exchange, members, size, watch, "read from");
  if (size < 0) return transfer.Fail("the size is negative");
  for (std::uint8_t is_last = size == 0; is_last == 0;) {
    if (const VELK_RESULT result = transfer.AskForPiece()) return result;
    exchange.answer().Get(members.is_last, &is_last);
    const std::string_view piece = exchange.answer().payload();
    if (piece.empty() && is_last != 0) break;
    std::size_t taken = 0;
    if (piece.empty() || (!io.IsEnd() && !io.Write(piece, &taken))) {
      return transfer.Fail("IO_Base->Write(): fail!");
    }
    if (taken < piece.size()) {
      return transfer.Fail("incoming data exceed limitaion", VELK_BUFFER_SIZE_MISMATCH);
    }
    transfer.Advance(taken);
  }
  if (transfer.done() < size) return transfer.Fail("the data end before their size");
  return io.Flush() ? transfer.Succeed() : transfer.Fail("IO_Base->Write(): fail!");
}

VELK_RESULT WritePieces(Exchange& exchange, const PieceMembers& members, std::size_t piece_size,
                        VELK_IO_BASE::IO_Base& io, const TransferWatch& watch) {
  const auto size = static_cast<std::int64_t>(io.GetLength());
  Transfer transfer(exchange, members, size, watch, "written to");
  std::string piece(piece_size, '\0');
  while (transfer.done() < size) {
    std::size_t length;
    if (!io.Read(piece, &length) || length == 0) return transfer.Fail("IO_Base->Read(): fail!");
    exchange.PutPeerBytes(std::string_view(piece).substr(0, length));
    if (const VELK_RESULT result = transfer.AskForPiece()) return result;
    transfer.Advance(length);
  }
  return transfer.Succeed();
}
