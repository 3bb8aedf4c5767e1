// One shift on a factory line: eight blank chips become eight calibrated phones, side by side in
// one process. What each of them holds in the end is read from the simulated devices themselves.
#include <gtest/gtest.h>

#include <filesystem>
#include <list>
#include <optional>
#include <thread>
#include <vector>

#include "factory/station.h"
#include "messages/modem/codes/message_ids.h"
#include "messages/modem/codes/rf_gsm.h"
#include "simulator/chip/files.h"
#include "simulator/chip/target.h"
#include "simulator/target.h"
#include "support/scratch_folder.h"

// The library that reads the layouts isn't built with the thread sanitizer, which can't see how it
// guards its tables.
extern "C" __attribute__((visibility("default"))) const char* __tsan_default_suppressions() {
  return "called_from_lib:libyaml-cpp.so";
}

namespace {

namespace chip = simulator::chip;
using factory::Phone;

// The record of the phone's NVRAM: for each band 13 entries of a channel, its loss and a spare
// byte.
std::string RecordOf(const Phone::Losses& losses) {
  std::string record(5 * 13 * 4, '\0');
  for (std::size_t i = 0; i < losses.size(); ++i) {
    char* const entry = &record[(FrequencyBand900 * 13 + i) * 4];
    entry[0] = static_cast<char>(Phone::kChannels[i]);
    entry[2] = losses[i];
  }
  return record;
}

// The file has further bytes.
std::string RecordIn(const std::string& file) { return file.substr(0, RecordOf({}).size()); }

std::string ReadFile(const std::string& path) {
  std::ifstream file(path, std::ios::binary);
  return {std::istreambuf_iterator<char>(file), {}};
}

// A device that differs from all others in each thing that a station gives it or finds in it.
class Device {
 public:
  explicit Device(int number)
      : software_("FACTORY.W25.0" + std::to_string(number)),
        imei_("3579110000000" + std::to_string(number)),
        losses_{static_cast<std::int8_t>(number), static_cast<std::int8_t>(-20 - number),
                static_cast<std::int8_t>(100 + number)},
        boot_(chip::Image(100 << 10, 100 + number)),
        system_(software_ + '\0' + chip::Image(300 << 10, 200 + number)) {
    preloader_.emi_records = {chip::Image(176, 300 + number), chip::Image(176, 400 + number)};
    folder_.Write("agent.bin", chip::AgentFile{}.Bytes());
    folder_.Write("preloader.bin", preloader_.Bytes());
    folder_.Write("boot.img", boot_);
    folder_.Write("system.img", system_);
    folder_.Write("layout.txt", chip::Layout{.partitions = {{"boot", "boot.img", kSystem - kBoot},
                                                            {"system", "system.img", 4 << 20},
                                                            {"userdata", "NONE", 1 << 20}},
                                             .first_address = kBoot,
                                             .preloader = "preloader.bin",
                                             .has_gpt = true}
                                    .Text());
    folder_.Write("backup.ini", "");
    std::filesystem::create_directory(folder_ / "backup");
  }

  void PassTheLine() {
    factory::Flash(chip_.Device(), folder_.path());
    SwitchOn();

    Phone phone(phone_->Device());
    EXPECT_EQ(phone.Software(), software_);
    phone.LoadNvramDatabase(NVRAM_DATABASE);
    phone.StoreLosses(phone.Calibrate());
    phone.StoreImei(imei_);

    phone.BackUp(folder_ / "backup.ini", folder_ / "backup");
    phone.StoreLosses({});
    EXPECT_EQ(StoredLosses(), RecordOf({}));
    phone.Restore(folder_ / "backup.ini", folder_ / "backup");
    phone.Disconnect();
  }

  void ExpectItsOwnValues() {
    const auto flash = [this](std::uint32_t part, std::uint64_t address, const std::string& image) {
      return chip_.Storage(part).Read(address, image.size()) == image;
    };
    EXPECT_TRUE(flash(EMMC_PART_BOOT1, 0, preloader_.Bytes()));
    EXPECT_TRUE(flash(EMMC_PART_USER, kBoot, boot_));
    EXPECT_TRUE(flash(EMMC_PART_USER, kSystem, system_));
    EXPECT_EQ(chip_.DramSettings(), preloader_.emi_records[0] + preloader_.emi_records[1]);

    EXPECT_EQ(StoredLosses(), RecordOf(losses_));
    EXPECT_EQ(RecordIn(ReadFile(folder_ / "backup/Z/NVRAM/CALIBRAT/QX05_000")), RecordOf(losses_));
    phone_->With([this](simulator::Phone& phone) {
      RfTestCmdSetGetRxPathLoss radio{};
      phone.radio_settings["GSM path loss"][0].copy(reinterpret_cast<char*>(&radio), sizeof radio);
      for (std::size_t i = 0; i < losses_.size(); ++i)
        EXPECT_EQ(radio.rx_pathloss[FrequencyBand900][i].path_loss_H, losses_[i]);
      for (std::size_t i = 0; i < imei_.size(); ++i)
        EXPECT_EQ(phone.calibration.imei[0][i / 2] >> i % 2 * 4 & 0xF, imei_[i] - '0');
    });
  }

 private:
  static constexpr std::uint64_t kBoot = 1 << 20, kSystem = 3 << 20;

  // The phone runs what the chip has in its flash.
  void SwitchOn() {
    const std::string software = chip_.Storage(EMMC_PART_USER).Read(kSystem, 64).c_str();
    phone_.emplace().With([&](simulator::Phone& phone) { phone.ap.software_version = software; });
    constexpr int kSent = -58 * 8;
    phone_->On(modem_id::FT_RF_TEST_CNF, RF_TEST_CMD_START_FDT_DL_WAIT_RESULT_50P)
        .Peer("RfTestResultDTS_50P", {{"PLResult.ok", 1},
                                      {"PLResult.power[0]", kSent - losses_[0]},
                                      {"PLResult.power[1]", kSent - losses_[1]},
                                      {"PLResult.power[2]", kSent - losses_[2]}});
  }
  std::string StoredLosses() {
    return phone_->With([](simulator::Phone& phone) {
      return RecordIn(phone.files.at("Z:\\NVRAM\\CALIBRAT\\QX05_000"));
    });
  }

  const std::string software_, imei_;
  const Phone::Losses losses_;
  const std::string boot_, system_;
  chip::Preloader preloader_;
  ScratchFolder folder_;
  chip::Target chip_{{.dram = {.is_up = false}}};
  std::optional<simulator::Target> phone_;
};

TEST(ShiftThreads, EachDeviceLeavesTheLineWithItsOwnValues) {
  std::list<Device> devices;
  for (int number = 0; number < 8; ++number) devices.emplace_back(number);
  std::vector<std::thread> stations;
  for (Device& device : devices) {
    stations.emplace_back([&device] {
      try {
        device.PassTheLine();
      } catch (const std::exception& failure) {
        ADD_FAILURE() << failure.what();
      }
    });
  }
  for (std::thread& station : stations) station.join();
  if (HasFailure()) return;
  for (Device& device : devices) device.ExpectItsOwnValues();
}

}  // namespace
