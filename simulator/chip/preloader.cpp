// The boot loader in the chip's flash, which offers other modes than the usual one.
#include <map>

#include "simulator/chip/target.h"

namespace simulator::chip {
namespace {

using namespace std::chrono_literals;

// How many bytes the host owes after a word: its own request, or the preloader's question.
const std::map<std::string, int> kBytesAfter = {
    {"VELKVELK", 12}, {"FACTFACT", 12}, {"FACTORYM", 12}, {"KLEV0001", 12}, {"KLEV0002", 16},
    {"VELKSLA", 9},   {"RANDOM", 16},   {"KLEVKLEX", 11}, {"KLEVEVDX", 11},
};

void TakeWhatIsOwed(Host& host, const std::string& word) {
  const auto owed = kBytesAfter.find(word);
  for (int i = 0; owed != kBytesAfter.end() && i < owed->second; ++i) host.Take(1);
}

}  // namespace

void RunPreloader(Host& host, Hardware& hardware) {
  const Options& options = hardware.options;
  const auto say = [&](const std::string& words) {
    const std::size_t piece = options.preloader_stammers ? 1 : words.size();
    for (std::size_t i = 0; i < words.size(); i += piece) {
      host.Answer(words.substr(i, piece));
      if (options.preloader_stammers) host.line().Sleep(2ms);
    }
  };

  host.Begin(Command::kBootMode);
  do {
    say("READY");
  } while (!host.line().HasInput(20ms));
  std::string request;
  while (request.size() < 8) request += static_cast<char>(host.Take(1));
  TakeWhatIsOwed(host, request);

  for (const std::string& word : options.preloader_words) {
    say(word == "RANDOM" ? word + kChallenge : word);
    TakeWhatIsOwed(host, word);
  }
  if (options.preloader_words.empty()) say({request.rbegin(), request.rend()});
  host.line().Ignore();
}

}  // namespace simulator::chip
