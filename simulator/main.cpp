// velk-simulator: a simulated phone to try programs on.
#include <getopt.h>
#include <pthread.h>

#include <chrono>
#include <csignal>
#include <cstdio>
#include <exception>
#include <iostream>
#include <optional>
#include <string_view>
#include <vector>

#include "simulator/phone/nvram.h"
#include "simulator/target.h"

namespace {

constexpr const char* kUsage =
    "usage: velk-simulator [OPTION]...\n"
    "Prints the name of a serial device behind which a phone in test mode answers, until it is\n"
    "interrupted.\n"
    "  -d, --device PATH          give the device this name\n"
    "  -p, --protocol NAME        understand only tst, dhl or mipc; else all of them\n"
    "  -f, --flow-control NAME    expect software, advanced or tst flow control; else none\n"
    "  -n, --nvram NAME           have NVRAM with long-ids, or secured; else with short ids\n"
    "  -w, --wifi NAME            have the Wi-Fi chip qx2080; else the qx2730\n"
    "  -l, --log                  show the messages\n"
    "  -h, --help                 show this text\n";

void PrintWithTime(const std::string& line) {
  using Clock = std::chrono::steady_clock;
  static const Clock::time_point start = Clock::now();
  const std::chrono::duration<double> seconds = Clock::now() - start;
  std::printf("%9.3f %s\n", seconds.count(), line.c_str());
  std::fflush(stdout);
}

template <class Value>
struct Choice {
  std::string_view name;
  Value value;
};
constexpr Choice<simulator::Protocol> kProtocols[] = {
    {"tst", simulator::Protocol::kTst},
    {"dhl", simulator::Protocol::kDhl},
    {"mipc", simulator::Protocol::kMipc},
};
constexpr Choice<simulator::FlowControl> kFlowControls[] = {
    {"none", simulator::FlowControl::kNone},
    {"software", simulator::FlowControl::kSoftware},
    {"advanced", simulator::FlowControl::kAdvanced},
    {"tst", simulator::FlowControl::kTst},
};
using Feature = void (*)(simulator::Phone&);
constexpr Choice<Feature> kNvrams[] = {
    {"long-ids", simulator::UseLongNvramIds},
    {"secured", simulator::UseNvramSecurity},
};
constexpr Choice<Feature> kWifiChips[] = {
    {"qx2080", [](simulator::Phone& phone) { phone.ap.wifi.chip_version = 0x2080; }},
};

template <class Value, std::size_t count>
Value Choose(const Choice<Value> (&choices)[count], std::string_view name) {
  for (const Choice<Value>& choice : choices) {
    if (choice.name == name) return choice.value;
  }
  throw std::invalid_argument("unknown name " + std::string(name));
}

// Nothing when the program has nothing to do.
std::optional<simulator::Options> ReadOptions(int argc, char** argv,
                                              std::vector<Feature>* features) {
  constexpr option kOptions[] = {
      {"device", required_argument, nullptr, 'd'},
      {"protocol", required_argument, nullptr, 'p'},
      {"flow-control", required_argument, nullptr, 'f'},
      {"nvram", required_argument, nullptr, 'n'},
      {"wifi", required_argument, nullptr, 'w'},
      {"log", no_argument, nullptr, 'l'},
      {"help", no_argument, nullptr, 'h'},
      {},
  };
  simulator::Options options;
  options.keep_requests = false;
  while (true) {
    switch (getopt_long(argc, argv, "d:p:f:n:w:lh", kOptions, nullptr)) {
      case -1:
        if (optind < argc)
          throw std::invalid_argument("unexpected argument " + std::string(argv[optind]));
        return options;
      case 'd':
        options.device = optarg;
        break;
      case 'p':
        options.protocol = Choose(kProtocols, optarg);
        break;
      case 'f':
        options.flow_control = Choose(kFlowControls, optarg);
        break;
      case 'n':
        features->push_back(Choose(kNvrams, optarg));
        break;
      case 'w':
        features->push_back(Choose(kWifiChips, optarg));
        break;
      case 'l':
        options.log = PrintWithTime;
        break;
      case 'h':
        std::cout << kUsage;
        return std::nullopt;
      default:
        throw std::invalid_argument("see --help");
    }
  }
}

}  // namespace

int main(int argc, char** argv) {
  try {
    std::vector<Feature> features = {simulator::FillNvram};
    const auto options = ReadOptions(argc, argv, &features);
    if (!options) return 0;
    sigset_t ends;
    sigemptyset(&ends);
    for (const int signal : {SIGINT, SIGTERM, SIGHUP}) sigaddset(&ends, signal);
    pthread_sigmask(SIG_BLOCK, &ends, nullptr);  // for the target's thread too

    simulator::Target target(*options);
    for (const Feature feature : features) target.With(feature);
    std::cout << target.Device() << std::endl;
    int signal = 0;
    sigwait(&ends, &signal);
    return 0;
  } catch (const std::exception& error) {
    std::cerr << "velk-simulator: " << error.what() << '\n';
    return 2;
  }
}
