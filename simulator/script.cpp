/*
 * Gathers steps that change an answer, and gives them to the target when the script dies. The
 * methods capture what they need in a step, and the answer changes only when that step is called.
 * Later steps see what earlier ones left, so the order of the calls matters. Also and Then open a
 * new list for the steps that follow them.
 */
#include "simulator/script.h"

#include "simulator/target.h"

namespace simulator {
namespace {

// Behind the header and the code.
constexpr Place kResult{12, 4};

}  // namespace

Script::Script(Target& target, Processor processor, const Exchange& exchange,
               std::optional<std::uint32_t> code)
    : target_(target), processor_(processor), exchange_(exchange), code_(code) {}

// Target and exchange are held by reference, so both must outlive the script. This also runs when
// Set throws, and then installs the steps gathered before it.
Script::~Script() { target_.Install({processor_, exchange_.request, code_}, std::move(sequence_)); }

Script& Script::Do(Step step) {
  sequence_.back().back().push_back(std::move(step));
  return *this;
}

Script& Script::Set(std::string_view path, const Value& value) {
  const Place place = FindPlace(GetLayout(processor_, exchange_.answer_name), path);
  std::string trial;  // throws here rather than in the target's thread
  WriteValue(&trial, place, value);
  return Do([=](auto&, Answer& answer) { WriteValue(&answer.message.local, place, value); });
}

Script& Script::Result(std::uint32_t result) {
  return Do([=](auto&, Answer& answer) { WriteValue(&answer.message.local, kResult, result); });
}

Script& Script::Local(std::size_t offset, std::string bytes) {
  return Do([=](auto&, Answer& answer) {
    // A shorter message is filled with zeros up to the offset, a longer one is cut there: offset
    // 16 and two bytes give 18 bytes in either case.
    answer.message.local.resize(offset);
    answer.message.local += bytes;
  });
}

Script& Script::Peer(std::string payload) {
  return Do([=](auto&, Answer& answer) { answer.message.SetPayload(payload); });
}

Script& Script::Peer(std::string_view struct_name,
                     std::initializer_list<std::pair<std::string_view, Value>> members) {
  const records::Record& layout = GetLayout(processor_, struct_name);
  // Members that aren't named stay zero.
  std::string payload(layout.size, '\0');
  for (const auto& [path, value] : members) {
    WriteValue(&payload, FindPlace(layout, path), value);
  }
  return Peer(std::move(payload));
}

// Sets the same count as Twice, so the later of the two wins.
Script& Script::Silent() {
  return Do([](auto&, Answer& answer) { answer.copies = 0; });
}

Script& Script::After(std::chrono::milliseconds delay) {
  return Do([=](auto&, Answer& answer) { answer.delay = delay; });
}

Script& Script::Twice() {
  return Do([](auto&, Answer& answer) { answer.copies = 2; });
}

Script& Script::WithToken(std::uint16_t token) {
  return Do([=](auto&, Answer& answer) { answer.message.SetHeader(answer.message.Id(), token); });
}

Script& Script::CutMessage(std::size_t size) {
  // A size beyond the end adds zeros instead of cutting.
  return Do([=](auto&, Answer& answer) { answer.message.local.resize(size); });
}

Script& Script::CutPeer(std::size_t size) {
  return Do([=](auto&, Answer& answer) { answer.message.peer.resize(size); });
}

Script& Script::CutFrame(std::size_t size) {
  return Do([=](auto&, Answer& answer) { answer.frame_size = size; });
}

Script& Script::ClaimLength(std::uint16_t length) {
  return Do([=](auto&, Answer& answer) { answer.damage.length = length; });
}

Script& Script::BadChecksum() {
  return Do([](auto&, Answer& answer) { answer.damage.checksum = true; });
}

Script& Script::InPieces(std::size_t size) {
  return Do([=](auto&, Answer& answer) { answer.piece = size; });
}

Script& Script::HangUp() {
  return Do([](auto&, Answer& answer) { answer.hang_up = true; });
}

Script& Script::Also() {
  sequence_.back().emplace_back();
  return *this;
}

Script& Script::Then() {
  // The inner braces put one empty answer into the new list, since Do needs a last one to add to.
  // Result(1).Also().Result(2).Then().Result(3) answers the first request with 1 and 2, and the
  // next with 3.
  sequence_.push_back({{}});
  return *this;
}

}  // namespace simulator
