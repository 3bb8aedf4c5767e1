// What a test wants the target to answer, and how badly.
#pragma once

#include <chrono>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "simulator/frames/framing.h"
#include "simulator/message.h"

namespace simulator {

// An answer on its way to the host.
struct Answer {
  Message message;
  int copies = 1;
  std::chrono::milliseconds delay{};
  Damage damage = {};
  std::size_t frame_size = std::string::npos;  // the frame is cut there
  std::size_t piece = 0;                       // it arrives in pieces of this size
  bool hang_up = false;                        // the line is cut instead
};

class Target;

// The steps of an answer, in the order in which they are taken. It begins as what the phone would
// answer, or as an empty message with the right header. Target::On makes it; it holds from the end
// of the statement on.
class Script {
 public:
  using Step = std::function<void(const Message& request, Answer& answer)>;
  using Steps = std::vector<Step>;        // one answer
  using Answers = std::vector<Steps>;     // all to one request
  using Sequence = std::vector<Answers>;  // for one request after the other; the last stays

  Script(Target& target, Processor processor, const Exchange& exchange,
         std::optional<std::uint32_t> code);
  ~Script();
  Script(const Script&) = delete;
  Script& operator=(const Script&) = delete;

  // --- What it says

  // A member of the message. A wrong path throws std::invalid_argument here.
  Script& Set(std::string_view path, const Value& value);
  // The 32-bit word behind the code, with which most test commands tell their result.
  Script& Result(std::uint32_t result);
  // The bytes from `offset` on; the message ends behind them.
  Script& Local(std::size_t offset, std::string bytes);
  // The data after the message: as they are, or as a struct with these members.
  Script& Peer(std::string payload);
  Script& Peer(std::string_view struct_name,
               std::initializer_list<std::pair<std::string_view, Value>> members);
  Script& Do(Step step);

  // --- What is wrong with it

  Script& Silent();
  Script& After(std::chrono::milliseconds delay);
  Script& Twice();
  Script& WithToken(std::uint16_t token);
  Script& CutMessage(std::size_t size);
  Script& CutPeer(std::size_t size);  // with its header
  Script& CutFrame(std::size_t size);
  Script& ClaimLength(std::uint16_t length);  // the frame says this of its parts
  Script& BadChecksum();
  Script& InPieces(std::size_t size);
  Script& HangUp();

  // --- More answers

  Script& Also();  // to the same request
  Script& Then();  // to the next one

 private:
  Target& target_;
  const Processor processor_;
  const Exchange& exchange_;
  const std::optional<std::uint32_t> code_;
  Sequence sequence_{{{}}};
};

}  // namespace simulator
