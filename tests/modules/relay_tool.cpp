// relay_tool NAME: asks the target behind that relay for a sign of life, and waits for the answer.
#include <cstdint>
#include <cstdlib>
#include <string>

#include "System/shmslot.h"
#include "support/bytes.h"

int main(int argc, char** argv) {
  constexpr std::uint32_t kSlotSize = 0x10000;
  if (argc != 2) return EXIT_FAILURE;
  const std::string name = argv[1];
  const std::string request =
      Bytes("55 00 12 64  03 00 C8 00 01 00 08 00 00 00  01 00 08 00 01 80 08 00  61");
  const std::string answer = Bytes("01 80 09 00");  // the token and the id
  sys::SharedSlot received, sent;
  if (!received.Open(name + "_PORT0", kSlotSize) || !sent.Open(name + "_PORT1", kSlotSize)) {
    return EXIT_FAILURE;
  }
  received.SetReady(true);
  if (sent.Write(request.data(), request.size(), 10000, true) <= 0) return EXIT_FAILURE;
  std::string bytes;
  while (bytes.find(answer) == std::string::npos) {
    std::string block(kSlotSize, '\0');
    block.resize(received.Read(block.data(), kSlotSize));
    bytes += block;
  }
  return EXIT_SUCCESS;
}
