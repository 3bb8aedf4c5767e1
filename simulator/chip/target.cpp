#include "simulator/chip/target.h"

namespace simulator::chip {

Target::Target(Options options)
    : hardware_{std::move(options), {}, {}}, host_(hardware_.options.device) {
  for (const std::uint64_t size : hardware_.options.nor_blocks) {
    hardware_.options.partition_sizes[kNorFlash] += size;
  }
  for (const auto& [part, size] : hardware_.options.partition_sizes) hardware_.partitions[part];
  thread_ = std::thread([this] { Serve(); });
}

Target::~Target() {
  {
    const std::lock_guard guard(lock_);
    end_ = true;
  }
  host_.line().Interrupt();
  thread_.join();
}

void Target::Restart(Stage stage) {
  std::unique_lock guard(lock_);
  restart_ = stage;
  host_.line().Interrupt();
  applied_.wait(guard, [this] { return !restart_; });
}

void Target::Serve() {
  Stage stage = hardware_.options.stage;
  bool is_cut = false;
  while (true) {
    try {
      if (is_cut) host_.line().Ignore();
      if (stage == Stage::kPreloader) RunPreloader(host_, hardware_);
      if (stage == Stage::kBootRom) RunBootRom(host_, hardware_);
      if (stage != Stage::kAgent) StartAgent(host_, hardware_);
      RunAgent(host_, hardware_);
      stage = Stage::kBootRom;
    } catch (const Line::Cut&) {
      host_.line().HangUp();
      is_cut = true;
    } catch (const Line::Interrupted&) {
      const std::lock_guard guard(lock_);
      if (end_) return;
      if (!restart_) continue;
      host_.line().ComeBack();
      hardware_.fuses.PowerOn();
      stage = *restart_;
      is_cut = false;
      restart_.reset();
      applied_.notify_all();
    }
  }
}

std::vector<std::vector<std::uint64_t>> Target::Requests(Command command) const {
  std::vector<std::vector<std::uint64_t>> found;
  for (const Request& request : host_.Requests()) {
    if (request.command == command) found.push_back(request.arguments);
  }
  return found;
}

}  // namespace simulator::chip
