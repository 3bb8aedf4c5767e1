// velk-chip-simulator: a simulated chip to try downloads on.
#include <getopt.h>
#include <pthread.h>

#include <csignal>
#include <exception>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <string>
#include <string_view>

#include "simulator/chip/files.h"
#include "simulator/chip/target.h"

namespace {

namespace chip = simulator::chip;

constexpr const char* kUsage =
    "usage: velk-chip-simulator [OPTION]... [FOLDER]\n"
    "Prints the name of a serial device behind which a chip waits for a download, until it is\n"
    "interrupted. With FOLDER, first writes there what a download needs: an agent (agent.bin), a\n"
    "layout (layout.txt) and an image of 40 MiB (boot.img).\n"
    "  -d, --device PATH  give the device this name\n"
    "  -b, --blank        its DRAM is down, and the layout is that of a whole firmware with a "
    "GPT:\n"
    "                     preloader.bin, boot.img, and system.img, a sparse image of system.raw\n"
    "  -f, --faulty       a bit of its DRAM is stuck, and two packets of its first dump are "
    "damaged\n"
    "  -p, --preloader    its own boot loader runs, and offers boot modes\n"
    "  -h, --help         show this text\n";

constexpr std::size_t kImageSize = 40 << 20;

void WriteFile(const std::filesystem::path& path, const std::string& content) {
  std::filesystem::create_directories(path.parent_path());
  std::ofstream file(path, std::ios::binary);
  if (!(file << content).flush()) throw std::runtime_error("cannot write " + path.string());
}

void WriteFiles(const std::string& folder) {
  WriteFile(folder + "/agent.bin", chip::AgentFile{}.Bytes());
  WriteFile(folder + "/layout.txt", chip::Layout{{{"BOOT", "boot.img", kImageSize}}}.Text());
  WriteFile(folder + "/boot.img", chip::Image(kImageSize));
}

void WriteFirmware(const std::string& folder) {
  using Sparse = chip::SparseImage;
  const Sparse system{{{Sparse::kData, 1024, chip::Image(4 << 20, 2)},
                       {Sparse::kGap, 4096},
                       {Sparse::kFill, 2048, "velk"}}};
  const chip::Layout layout{.partitions = {{"boot", "boot.img", 8 << 20},
                                           {"system", "system.img", 32 << 20},
                                           {"userdata", "NONE", 1 << 20}},
                            .preloader = "preloader.bin",
                            .has_gpt = true};
  WriteFile(folder + "/agent.bin", chip::AgentFile{}.Bytes());
  WriteFile(folder + "/layout.txt", layout.Text());
  WriteFile(folder + "/preloader.bin", chip::Preloader{}.Bytes());
  WriteFile(folder + "/boot.img", chip::Image(6 << 20));
  WriteFile(folder + "/system.img", system.Bytes());
  WriteFile(folder + "/system.raw", system.Expanded());
}

}  // namespace

int main(int argc, char** argv) {
  try {
    constexpr option kOptions[] = {
        {"device", required_argument, nullptr, 'd'}, {"blank", no_argument, nullptr, 'b'},
        {"faulty", no_argument, nullptr, 'f'},       {"preloader", no_argument, nullptr, 'p'},
        {"help", no_argument, nullptr, 'h'},         {},
    };
    std::string device;
    bool is_blank = false, is_faulty = false, has_preloader = false;
    for (int option; (option = getopt_long(argc, argv, "d:bfph", kOptions, nullptr)) != -1;) {
      if (option == 'd') device = optarg;
      is_blank |= option == 'b';
      is_faulty |= option == 'f';
      has_preloader |= option == 'p';
      if (option == 'h' || option == '?') {
        std::cout << kUsage;
        return option == 'h' ? 0 : 2;
      }
    }
    if (argc > optind + 1) throw std::invalid_argument("more than one folder");
    if (argc > optind) (is_blank ? WriteFirmware : WriteFiles)(argv[optind]);
    sigset_t ends;
    sigemptyset(&ends);
    for (const int signal : {SIGINT, SIGTERM, SIGHUP}) sigaddset(&ends, signal);
    pthread_sigmask(SIG_BLOCK, &ends, nullptr);  // for the chip's thread too

    chip::Target target(
        {.device = device,
         .stage = has_preloader ? chip::Stage::kPreloader : chip::Stage::kBootRom,
         .dram = {.is_up = !is_blank},
         .stuck_bit = is_faulty ? chip::StuckBit{0x480F1235, 0x10} : chip::StuckBit{},
         .tell = [](const std::string& what) {
           std::cerr << "(the simulated chip: " + what + ")\n";
         }});
    if (is_faulty) target.Spoil(chip::Command::kReadBackPacket, 3, {.damaged = true, .times = 2});
    std::cout << target.Device() << std::endl;
    int signal = 0;
    sigwait(&ends, &signal);
    return 0;
  } catch (const std::exception& error) {
    std::cerr << "velk-chip-simulator: " << error.what() << '\n';
    return 2;
  }
}
