#include "fuzz/answering_target.h"

#include <algorithm>
#include <array>
#include <cstring>
#include <memory>

#include "ModemVELK/C2kAgent/virtual_channel.h"
#include "VelkHandle/handle_table.h"
#include "VelkHandle/processor.h"
#include "fuzz/harness.h"
#include "simulator/phone/phone.h"
#include "velk/log.h"

namespace fuzz {
namespace {

constexpr std::size_t kHeader = 4;
constexpr std::size_t kRoom = 1 << 16;  // behind a pointer whose size only the caller knows
constexpr int kPatience = 300;          // answers and silences that a call may get

const char* const kTexts[] = {"", "NVRAM_EF_AUDIO_LID", "volume", "audio_struct", "Z:\\A", "x"};

// The call that is under way.
struct Call {
  std::span<const Change> changes;
  simulator::Phone phone;
  int answers = 0;
  int silences = 0;
};
Call* g_call;

bool Concerns(const Change& change) { return change.index == 0 || change.index == g_call->answers; }

int Spoil(simulator::Message* answer) {
  int copies = 1;
  for (const Change& change : g_call->changes) {
    if (!Concerns(change)) continue;
    switch (change.place) {
      case Change::kMessage:
        change.Write(answer->local);
        break;
      case Change::kData:
        change.Write(answer->peer);
        break;
      case Change::kMessageSize:
        answer->local.resize(change.offset);
        break;
      case Change::kDataSize:
        answer->SetPayload(std::string(answer->Payload().substr(0, change.offset))
                               .append(change.offset - std::min<std::size_t>(
                                                           answer->Payload().size(), change.offset),
                                       static_cast<char>(change.value)));
        break;
      case Change::kRepeat:
        copies = static_cast<int>(change.value % 4);
        break;
      default:
        break;
    }
  }
  return copies;
}

int AnswerRequest(const PrimitiveMessage& sent, const Processor& processor) {
  if (g_call->answers >= kPatience) return -1;
  const auto side =
      processor.side == LinkSide::kAp ? simulator::Processor::kAp : simulator::Processor::kModem;
  const simulator::Message request{side, 0, std::string(sent.local), std::string(sent.peer)};
  std::vector<simulator::Message> answers{
      g_call->phone.Answer(request).value_or(simulator::EmptyAnswer(request))};
  std::ranges::move(g_call->phone.further_answers, std::back_inserter(answers));
  g_call->phone.further_answers.clear();

  VELK_HANDLE& handle = MHA::Instance().GetHandle(0);
  ConfirmDispatcher dispatcher(&handle, processor);
  for (simulator::Message& answer : answers) {
    ++g_call->answers;
    for (int copies = Spoil(&answer); copies > 0; --copies) {
      // Bytes of their own, so that the address sanitizer sees their ends.
      const std::vector<char> local(answer.local.begin(), answer.local.end());
      const std::vector<char> peer(answer.peer.begin(), answer.peer.end());
      dispatcher.Internal_psCB({{local.data(), local.size()}, {peer.data(), peer.size()}});
    }
  }
  return 0;
}

// The CDMA2000 modem's frames are nothing but bytes.
int AnswerC2k(unsigned channel, std::string_view sent) {
  if (g_call->answers >= kPatience) return -1;
  ++g_call->answers;
  simulator::Message answer;
  answer.local = g_call->phone.c2k.Receive(sent);
  for (int copies = Spoil(&answer); copies > 0; --copies) {
    MHA::Instance().GetHandle(0).link().virtual_channels().VirtualChannelRxDispatcher(
        static_cast<uint8_t>(0xD8 + channel), answer.local);
  }
  return 0;
}

void KeepMeaningful(const records::Record& record, char* bytes) {
  for (const records::Member& member : record.members) {
    std::size_t count = 1;
    for (const uint32_t extent : member.Extents()) count *= extent;
    for (std::size_t i = 0; i < count; ++i) {
      char* const element = bytes + member.offset + i * member.size;
      if (member.kind == records::Kind::kPointer) std::memset(element, 0, member.size);
      if (member.kind == records::Kind::kFlag) *element &= 1;
      if (member.kind == records::Kind::kRecord) KeepMeaningful(*member.record, element);
    }
  }
}

class ArgumentMaker {
 public:
  ArgumentMaker(std::span<const Change> changes, char fill) : changes_(changes), fill_(fill) {}

  Argument Make(const ArgumentType& type, std::size_t index) {
    Argument argument{};
    switch (type.kind) {
      case ArgumentType::kNumber:
        ForEach(Change::kNumber, index,
                [&](auto& change) { argument.number = change.value % kRoom; });
        break;
      case ArgumentType::kRecord: {
        // Just as long as it is, so that the address sanitizer sees its end.
        char* const bytes = records_.emplace_back(new char[type.record->size]).get();
        std::memset(bytes, fill_, type.record->size);
        ForEach(Change::kRecord, index, [&](auto& change) {
          change.Write({bytes, type.record->size});
        });
        KeepMeaningful(*type.record, bytes);
        argument.pointer = bytes;
        break;
      }
      case ArgumentType::kText:
        argument.pointer = MakeText<char>(index);
        break;
      case ArgumentType::kWideText:
        argument.pointer = MakeText<wchar_t>(index);
        break;
      case ArgumentType::kBytes:
        argument.pointer = Room(index);
        break;
      case ArgumentType::kOther:
        break;
    }
    return argument;
  }

 private:
  template <class Function>
  void ForEach(Change::Place place, std::size_t index, Function function) {
    for (const Change& change : changes_) {
      if (change.place == place && change.index == index) function(change);
    }
  }
  // For what only the caller knows the size of.
  static void* Room(std::size_t index) {
    static std::array<std::array<char, kRoom>, 32> rooms;
    rooms[index].fill(0);
    return rooms[index].data();
  }
  template <class Character>
  void* MakeText(std::size_t index) {
    auto* const text = static_cast<Character*>(Room(index));
    ForEach(Change::kText, index, [&](auto& change) {
      const std::string_view word = kTexts[change.value % std::size(kTexts)];
      *std::copy(word.begin(), word.end(), text) = 0;
    });
    return text;
  }

  const std::span<const Change> changes_;
  const char fill_;
  std::vector<std::unique_ptr<char[]>> records_;
};

}  // namespace

void Change::Write(std::span<char> bytes) const {
  const std::size_t size = std::size_t{1} << (width % 3);
  if (offset + size <= bytes.size()) std::memcpy(&bytes[offset], &value, size);
}

void CallWithAnswers(std::string_view input) {
  static const bool is_ready = [] {
    return VELK_DebugOn_With_FilePath("/dev/null") == VELK_SUCCESS &&
           MHA::Instance().OccupyHandleByIndex(0, false) == MHA::kDone &&
           MHA::Instance().GetHandle(0).link().databases().InitDbHandleFromFile(
               0, 0, NVRAM_DATABASE) == 0;
  }();
  if (!is_ready || input.size() < kHeader) return;
  uint16_t number;
  std::memcpy(&number, input.data(), sizeof number);
  const Export& function = Exports()[number % Exports().size()];
  std::vector<Change> changes((input.size() - kHeader) / sizeof(Change));
  input.copy(reinterpret_cast<char*>(changes.data()), changes.size() * sizeof(Change), kHeader);
  ArgumentMaker maker(changes, input[2]);
  std::vector<Argument> arguments;
  for (const ArgumentType& type : function.arguments) {
    arguments.push_back(maker.Make(type, arguments.size()));
  }

  VELK_HANDLE& handle = MHA::Instance().GetHandle(0);
  handle.trace().logger()->SetEnabled(input[3] % 2 != 0);
  handle.Get<c2k::CVirtualChannel>().ConnectWithTarget(simulator::kC2kChannel);
  Call call{.changes = changes, .phone = {}};
  g_call = &call;
  function.call(arguments.data());
  handle.ResetState();
}

}  // namespace fuzz

int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  fuzz::CallWithAnswers(TextOf(data, size));
  return 0;
}

// One for each function.
std::vector<std::string> Seeds() {
  std::vector<std::string> seeds;
  for (std::size_t i = 0; i < fuzz::Exports().size(); ++i) {
    std::string& seed = seeds.emplace_back(fuzz::kHeader + 8 * sizeof(fuzz::Change), '\0');
    seed.replace(0, fuzz::kHeader, {static_cast<char>(i), static_cast<char>(i >> 8), 0, 1});
  }
  return seeds;
}

// The linker puts these in the places of the functions that reach for the port and let time pass.
extern "C" {
int __wrap__ZN15CVelkAdaptation15SendVelkMessageERK16PrimitiveMessageRKSt8functionIFbvEE(
    CVelkAdaptation*, const PrimitiveMessage& message, const CVelkAdaptation::IsWanted&) {
  return fuzz::AnswerRequest(message, kModem);
}
int __wrap__ZN15CVelkAdaptation17SendApVelkMessageERK16PrimitiveMessageRKSt8functionIFbvEE(
    CVelkAdaptation*, const PrimitiveMessage& message, const CVelkAdaptation::IsWanted&) {
  return fuzz::AnswerRequest(message, kAp);
}
VELK_RESULT __wrap__ZN13HandleSession18ResumeModemConnectEj(HandleSession*, std::uint32_t) {
  return VELK_SUCCESS;
}
VELK_RESULT __wrap__ZN13HandleSession15ResumeApConnectEj(HandleSession*, std::uint32_t) {
  return VELK_SUCCESS;
}
PendingConfirm::Result __real__ZN14PendingConfirm4WaitEjP7Confirm(PendingConfirm*, uint32_t,
                                                                  Confirm*);
PendingConfirm::Result __wrap__ZN14PendingConfirm4WaitEjP7Confirm(PendingConfirm* pending, uint32_t,
                                                                  Confirm* confirm) {
  const auto result = __real__ZN14PendingConfirm4WaitEjP7Confirm(pending, 0, confirm);
  const bool has_patience =
      result != PendingConfirm::Result::kTimeout || ++fuzz::g_call->silences < fuzz::kPatience;
  return has_patience ? result : PendingConfirm::Result::kCanceled;
}
int __wrap__ZN15CVelkAdaptation19TxViaVirtualChannelEjSt17basic_string_viewIcSt11char_traitsIcEE(
    CVelkAdaptation*, unsigned channel, std::string_view data) {
  return fuzz::AnswerC2k(channel, data);
}
// Callbacks run at once, too.
void __wrap__ZN14CallbackThread4PostESt8functionIFvvEE(CallbackThread*,
                                                       std::function<void()> callback) {
  callback();
}
bool __wrap__ZN6cb_map5PauseEjj(cb_map*, uint32_t, uint32_t) { return true; }
void __wrap__ZN3sys5SleepEj(uint32_t) {}
}
