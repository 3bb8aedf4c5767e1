// velk-chip-simulator: a simulated chip to try downloads on.
#include <pthread.h>

#include <csignal>
#include <exception>
#include <fstream>
#include <iostream>
#include <string>
#include <string_view>

#include "simulator/chip/files.h"
#include "simulator/chip/target.h"

namespace {

namespace chip = simulator::chip;

constexpr const char* kUsage =
    "usage: velk-chip-simulator [FOLDER]\n"
    "Prints the name of a serial device behind which a chip waits for a download, until it is\n"
    "interrupted. With FOLDER, first writes there what a download needs: an agent (agent.bin), a\n"
    "layout (layout.txt) and an image of 64 MiB (boot.img).\n";

constexpr std::size_t kImageSize = 64 << 20;

void WriteFile(const std::string& path, const std::string& content) {
  std::ofstream file(path, std::ios::binary);
  if (!(file << content).flush()) throw std::runtime_error("cannot write " + path);
}

void WriteFiles(const std::string& folder) {
  WriteFile(folder + "/agent.bin", chip::AgentFile{}.Bytes());
  WriteFile(folder + "/layout.txt", chip::Layout{{{"BOOT", "boot.img", kImageSize}}}.Text());
  WriteFile(folder + "/boot.img", chip::Image(kImageSize));
}

}  // namespace

int main(int argc, char** argv) {
  try {
    if (argc > 2 || (argc == 2 && std::string_view(argv[1]).starts_with('-'))) {
      std::cout << kUsage;
      return argv[1] == std::string_view("--help") ? 0 : 2;
    }
    if (argc == 2) WriteFiles(argv[1]);
    sigset_t ends;
    sigemptyset(&ends);
    for (const int signal : {SIGINT, SIGTERM, SIGHUP}) sigaddset(&ends, signal);
    pthread_sigmask(SIG_BLOCK, &ends, nullptr);  // for the chip's thread too

    const chip::Target target;
    std::cout << target.Device() << std::endl;
    int signal = 0;
    sigwait(&ends, &signal);
    return 0;
  } catch (const std::exception& error) {
    std::cerr << "velk-chip-simulator: " << error.what() << '\n';
    return 2;
  }
}
