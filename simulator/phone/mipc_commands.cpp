#include "simulator/phone/mipc_commands.h"

#include <algorithm>

#include "messages/modem/codes/mipc_files.h"
#include "simulator/frames/protocols.h"

namespace simulator {
namespace {

constexpr std::size_t kPathSize = 128;

std::uint32_t ReadWord(std::string_view bytes) {
  return static_cast<std::uint32_t>(ReadNumber(bytes, {0, 4}));
}

// The path ends at its terminator.
std::string PathAt(std::string_view request, std::size_t offset) {
  const std::string_view path = request.substr(std::min(offset, request.size()), kPathSize);
  return std::string(path.substr(0, path.find('\0')));
}

// The operation, whether it failed, and what was asked for.
std::string UseFile(const Phone& phone, std::string_view request) {
  const std::uint32_t operation = ReadWord(request);
  const std::size_t path = operation == kMipcFileSize ? 4 : 10;  // behind an offset and a length
  const auto file =
      phone.files.find(operation == kMipcFileName ? phone.database_file : PathAt(request, path));
  const bool failed = file == phone.files.end();
  std::string answer = Little32(operation) + Little32(failed);
  if (failed) return answer;
  const std::string& content = file->second;
  if (operation == kMipcFileName) {
    answer += file->first;
    answer.resize(8 + kPathSize);
  } else if (operation == kMipcFileSize) {
    answer += Little32(content.size());
  } else {
    const auto offset = static_cast<std::size_t>(ReadNumber(request, {4, 4}));
    const auto length = static_cast<std::size_t>(ReadNumber(request, {8, 2}));
    answer += content.substr(std::min(offset, content.size()), length);
  }
  return answer;
}

}  // namespace

std::vector<Packet> DoMipcCommand(const Phone& phone, const Packet& command) {
  Packet answer = command;
  ++answer.command;
  answer.local = Little32(0);  // the result
  answer.peer.clear();
  if (command.command != kMipcFileService) return {answer};

  const bool is_known = ReadWord(command.local) <= kMipcFileContent;
  const bool is_question = command.local.size() == 4;  // whether the operation is known
  if (!is_known) answer.local = Little32(1);
  if (is_known && !is_question) answer.peer = UseFile(phone, command.local);
  return {answer};
}

}  // namespace simulator
