// The time that a download of 64 MiB takes, beside that of a plain loop that sends the same packets
// and waits for the same answers on the same pseudo-terminal; and that of a sparse image and of
// an image in a package, beside a plain file's. A NAND image and a raw write have their loops, too.
#include <benchmark/benchmark.h>
#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <stdexcept>
#include <string>

#include "burnkit.h"
#include "simulator/chip/files.h"
#include "simulator/chip/target.h"

namespace {

namespace chip = simulator::chip;

constexpr std::size_t kImageSize = 64 << 20;
constexpr std::uint64_t kAddress = 0x100000;
constexpr std::size_t kLargePacket = 0x100000;

void Require(bool condition, const char* what) {
  if (!condition) throw std::runtime_error(what);
}

template <class Work>
double Seconds(const Work& work) {
  const auto start = std::chrono::steady_clock::now();
  work();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// The bytes that the library sends for an image, made before the clock runs.
std::vector<std::string> Packets(const std::string& image, std::size_t packet_length) {
  std::vector<std::string> packets;
  for (std::size_t offset = 0; offset < image.size(); offset += packet_length) {
    const std::string data = image.substr(offset, packet_length);
    std::uint16_t sum = 0;
    for (const char byte : data) sum += static_cast<std::uint8_t>(byte);
    packets.push_back('\x5A' + data + chip::Join({{sum, 2}}));
  }
  return packets;
}

class PlainPort {
 public:
  explicit PlainPort(const std::string& device) : port_(open(device.c_str(), O_RDWR | O_NOCTTY)) {}
  ~PlainPort() { close(port_); }

  void Exchange(const std::string& bytes, std::size_t answer_size) {
    for (std::size_t sent = 0; sent < bytes.size();) {
      const ssize_t count = write(port_, bytes.data() + sent, bytes.size() - sent);
      Require(count > 0, "write");
      sent += count;
    }
    char answer[8];
    for (std::size_t received = 0; received < answer_size;) {
      const ssize_t count = read(port_, answer, answer_size - received);
      Require(count > 0, "read");
      received += count;
    }
  }

 private:
  const int port_;
};

void BackToBootRom(PlainPort& port) {
  port.Exchange("\xD9", 1);
  port.Exchange(std::string(4, '\0'), 1);
}

double TimePlainLoop(const chip::Target& target, const std::string& image) {
  const std::vector<std::string> packets = Packets(image, chip::Options{}.packet_length);
  std::uint16_t sum = 0;
  for (const char byte : image) sum += static_cast<std::uint8_t>(byte);
  PlainPort port(target.Device());
  const double seconds = Seconds([&] {
    port.Exchange(
        chip::Join({{0x61, 1}, {0, 1}, {8, 1}, {kAddress, 8}, {image.size(), 8}, {0, 1}, {3, 1}}),
        5);
    for (const std::string& packet : packets) port.Exchange(packet, 1);
    port.Exchange(chip::Join({{sum, 2}}), 1);
  });
  BackToBootRom(port);
  return seconds;
}

double TimePlainNandLoop(const chip::Target& target, const std::string& image) {
  std::vector<std::string> packets = Packets(image, kLargePacket);
  for (std::string& packet : packets) packet.erase(0, 1);
  PlainPort port(target.Device());
  const double seconds = Seconds([&] {
    port.Exchange(chip::Join({{0xDD, 1}, {0xA5A5A5, 3}, {1, 1}, {1, 1}, {0, 8}}), 1);
    port.Exchange(chip::Join({{1, 1},
                              {kAddress, 4},
                              {kAddress + image.size() - 1, 4},
                              {0, 4},
                              {image.size(), 8},
                              {NORMAL_ROM, 4},
                              {0, 8},
                              {0, 8}}),
                  1);
    port.Exchange(chip::Join({{0xDE, 1}, {kLargePacket, 4}}), 4);
    for (const std::string& packet : packets) {
      port.Exchange(packet, 1);
      port.Exchange("\x5A", 0);
    }
    port.Exchange(std::string(1, '\0'), 4);
  });
  BackToBootRom(port);
  return seconds;
}

double TimePlainRawLoop(const chip::Target& target, const std::string& image) {
  const std::vector<std::string> packets = Packets(image, kLargePacket);
  PlainPort port(target.Device());
  const double seconds = Seconds([&] {
    port.Exchange(
        chip::Join(
            {{0x62, 1}, {1, 1}, {8, 1}, {kAddress, 8}, {image.size(), 8}, {kLargePacket, 4}}),
        1);
    for (const std::string& packet : packets) port.Exchange(packet, 1);
  });
  BackToBootRom(port);
  return seconds;
}

void Write(const std::string& path, const std::string& content) {
  Require(static_cast<bool>(std::ofstream(path, std::ios::binary) << content), "file");
}

enum class Way { kBesideALayout, kInAPackage, kToNand, kRaw };

double TimeDownload(const chip::Target& target, const std::string& image,
                    Way way = Way::kBesideALayout) {
  const bool in_package = way == Way::kInAPackage;
  const std::string folder = std::filesystem::temp_directory_path() / "velk-bench-";
  Write(folder + "layout", chip::Layout{.partitions = {{"BOOT", "image", image.size()}},
                                        .storage = way == Way::kToNand ? "NAND" : "EMMC"}
                               .Text());
  Write(folder + "image", !in_package ? image
                                      : chip::Package{chip::Preloader{}.Bytes(),
                                                      {{"BOOT", image.size(), {{kAddress, image}}}}}
                                            .Bytes());
  const std::string agents = chip::AgentFile{}.Bytes();
  DA_HANDLE* agent = nullptr;
  DL_HANDLE* layout = nullptr;
  DA_Create(&agent);
  DL_Create(&layout);
  Require(DA_LoadBuf(agent, reinterpret_cast<const std::uint8_t*>(agents.data()),
                     static_cast<std::uint32_t>(agents.size()), 1, 0) == S_DONE,
          "agent");
  if (in_package) {
    Require(DL_LoadSCIScatter(layout, (folder + "image").c_str()) == S_DONE, "package");
    DL_Rom_SetEnableAttr(layout, 0, 0);  // a boot loader costs a pause of a second
  } else {
    Require(DL_LoadScatter(layout, (folder + "layout").c_str(), nullptr) == S_DONE, "layout");
    Require(DL_Rom_Load(layout, 1, (folder + "image").c_str()) == S_DONE, "image");
  }

  Burnkit_Connect_Arg connect{};
  connect.m_com_ms_read_timeout = connect.m_com_ms_write_timeout = 1000;
  connect.m_boot_arg.m_bbchip_type = AUTO_DETECT_BBCHIP;
  connect.m_boot_arg.m_ext_clock = AUTO_DETECT_EXT_CLOCK;
  connect.m_boot_arg.m_baud_rate = 115200;
  connect.m_boot_arg.ms_boot_timeout = 5000;
  connect.m_boot_arg.m_da_handle = agent;
  connect.m_dl_handle = layout;
  if (way == Way::kToNand) connect.m_storage_type = HW_STORAGE_NAND;
  DA_REPORT report{};
  BURNKIT_API_HANDLE* connection = nullptr;
  Require(Burnkit_Connect_ByName(target.Device().c_str(), &connect, &report, 0, nullptr,
                                 &connection, 1) == S_DONE,
          "connect");
  Burnkit_Download_Arg download{};
  Burnkit_Download_Result result;
  download.m_dl_handle = layout;
  const std::string path = folder + "image";
  Burnkit_WriteFlashMemory_Arg raw{};
  raw.m_storage_type = HW_STORAGE_EMMC;
  raw.m_addr_mode = ADDRESSING_MODE_PHYSICAL;
  raw.m_address = kAddress;
  raw.m_input_type = FLASH_DATA_FILE;
  raw.m_input = path.c_str();
  const double seconds = Seconds([&] {
    const STATUS_E status = way == Way::kRaw ? Burnkit_WriteFlashMemory(connection, &raw, nullptr)
                                             : Burnkit_Download(connection, &download, &result);
    Require(status == S_DONE, "download");
  });
  Burnkit_Disconnect(&connection);
  DL_Destroy(&layout);
  DA_Destroy(&agent);
  std::filesystem::remove(folder + "layout");
  std::filesystem::remove(folder + "image");
  return seconds;
}

// The counters hold the best times: on a busy machine the others measure its other work.
void DownloadBesideAPlainLoop(benchmark::State& state, decltype(TimePlainLoop)* time_loop,
                              Way way) {
  const std::string image = chip::Image(kImageSize);
  double plain = HUGE_VAL;
  double download = HUGE_VAL;
  for (auto _ : state) {
    chip::Options options{.stage = chip::Stage::kAgent};
    if (way == Way::kToNand) options.nand_ids = {0xEC};
    chip::Target target(options);
    plain = std::min(plain, time_loop(target, image));
    const double seconds = TimeDownload(target, image, way);
    download = std::min(download, seconds);
    state.SetIterationTime(seconds);
  }
  state.counters["best_s"] = download;
  state.counters["plain_loop_s"] = plain;
  state.counters["ratio"] = download / plain;
}

void FiveTimes(benchmark::internal::Benchmark* runs) {
  runs->Unit(benchmark::kSecond)->UseManualTime()->Iterations(5);
}
BENCHMARK_CAPTURE(DownloadBesideAPlainLoop, Emmc, TimePlainLoop, Way::kBesideALayout)
    ->Apply(FiveTimes);
BENCHMARK_CAPTURE(DownloadBesideAPlainLoop, Nand, TimePlainNandLoop, Way::kToNand)
    ->Apply(FiveTimes);
BENCHMARK_CAPTURE(DownloadBesideAPlainLoop, RawFile, TimePlainRawLoop, Way::kRaw)->Apply(FiveTimes);

void SparseAndPackagedBesideAPlainFile(benchmark::State& state) {
  const std::string image = chip::Image(kImageSize);
  chip::SparseImage chunks;
  for (std::size_t offset = 0; offset < kImageSize; offset += 1 << 20) {
    chunks.chunks.push_back({chip::SparseImage::kData, 256, image.substr(offset, 1 << 20)});
    chunks.chunks.push_back({chip::SparseImage::kGap, 4096});
  }
  const std::string sparse_image = chunks.Bytes();
  double plain = HUGE_VAL, sparse = HUGE_VAL, packaged = HUGE_VAL;
  for (auto _ : state) {
    plain = std::min(plain, TimeDownload(chip::Target(), image));
    sparse = std::min(sparse, TimeDownload(chip::Target(), sparse_image));
    packaged = std::min(packaged, TimeDownload(chip::Target(), image, Way::kInAPackage));
    state.SetIterationTime(plain);
  }
  state.counters["plain_s"] = plain;
  state.counters["sparse_ratio"] = sparse / plain;
  state.counters["package_ratio"] = packaged / plain;
}
BENCHMARK(SparseAndPackagedBesideAPlainFile)->Apply(FiveTimes);

}  // namespace
