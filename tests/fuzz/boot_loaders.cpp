// Boot loaders, their extensions, and the settings for the DRAM that they carry. The first two
// bytes choose chip and storage.
#include <algorithm>

#include "BurnkitLib/emi/dump_emi_setting.h"
#include "BurnkitLib/emi/emi_setting.h"
#include "BurnkitLib/images/boot_loader.h"
#include "BurnkitLib/images/dl_handle.h"
#include "fuzz/flash_log.h"
#include "fuzz/harness.h"
#include "simulator/chip/file_fields.h"
#include "simulator/chip/files.h"
#include "support/scratch_folder.h"

using namespace burnkit;

namespace {

constexpr char kCid[] = "an eMMC of 8 GiB";

void TakeSettings(const Layout& layout, uint8_t storage) {
  DA_REPORT report{};
  report.m_bbchip_type = layout.m_bbchip_type;
  report.m_nand_ret = storage != 0;
  report.m_emmc_ret = storage != 1;
  report.m_nor_ret = storage != 2;
  report.m_sdmmc_ret = report.m_ext_ram_ret = S_DA_DEVICE_NOT_FOUND;
  std::copy_n(kCid, 16, reinterpret_cast<char*>(report.m_emmc_cid));
  for (uint16_t i = 0; i < 5; ++i) report.m_nand_flash_dev_code[i] = i;
  std::optional<EMISetting> emi = CreateEMISetting(layout, report);
  if (!emi) return;
  emi->dram_info = {2, 6, 7, 8};
  DRAM_SETTING setting{};
  const STATUS_E result = emi->GetDramEMISetting(&setting);
  CheckToDumpEMISetting(result, emi->info, setting);
  emi->GetDramEMISettingData(setting);
  emi->IsEMMCFWVerMatched(setting);
  if (emi->kind == DramKind::kComboDiscrete) {
    emi->QueryDramEMISettingByManufacturerID(6, &setting);
  }
}

}  // namespace

int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  if (size < 2) return 0;
  SetFlashLogFor(size);
  static const ScratchFolder folder;
  const uint32_t chip_type = 120 + data[0] % 70;
  const std::vector<uint8_t> image(data + 2, data + size);

  DL_HANDLE dl;
  dl.m_bbchip_type = chip_type;
  dl.m_preloader_index = 0;
  RomFile& rom = dl.m_rom_list.emplace_back();
  rom.m_name = "PRELOADER";
  rom.m_rom_type = SV5_BL_BIN;
  rom.m_flu.LoadBuf(image);
  TakeSettings(dl, data[1] % 4);
  UpdateRomFileInfoByPreloader(&rom, chip_type, nullptr);
  BBChipID chip;
  chip.DigitalDie = {0xCB00, 0xE201, 0x2630, 0x8A00};
  GetPreloaderExt(chip, rom);

  if (dl.m_bl_handle.Load(folder.Write("bl", TextOf(image.data(), image.size())).c_str()) ==
      S_DONE) {
    BL_INFO info{};
    dl.m_bl_handle.GetInfo(&info);
  }
  return 0;
}

std::vector<std::string> Seeds() {
  using namespace simulator::chip;
  constexpr char kNand = 0, kEmmc = 1;
  std::vector<std::string> seeds;
  const auto add = [&](int chip, char storage, const Preloader& preloader) {
    seeds.push_back(std::string{static_cast<char>(chip - 120), storage} + preloader.Bytes());
  };

  // From version 8 on a record has a type, the length of a memory's name, and the name.
  const auto record = [](size_t size, uint32_t type, const std::string& name, uint32_t first = 0) {
    return Image(size, type)
        .replace(0, 12, Number(first, 4) + Number(type, 4) + Number(name.size(), 4))
        .replace(16, name.size(), name);
  };
  const std::string cid(kCid, 9);
  const struct {
    int chip, version;
    size_t size;
  } kVersions[] = {{131, 6, 60},   {131, 7, 64},   {132, 8, 136},  {134, 10, 184}, {139, 11, 168},
                   {135, 12, 188}, {138, 13, 188}, {136, 14, 168}, {140, 15, 176}, {141, 16, 188},
                   {148, 18, 188}, {155, 20, 188}, {157, 20, 188}, {181, 23, 156}};
  for (const auto& [chip, version, size] : kVersions) {
    add(chip, kEmmc,
        {.content = Image(40),
         .emi_version = version,
         .emi_records = {Image(size, 2), record(size, 0x202, cid)}});
  }
  add(131, kNand,
      {.emi_version = 9,
       .emi_records = {Image(100).replace(4, 3, "\0\1\2", 3).replace(16, 4, "\3\0\0\0", 4)}});
  // A DRAM of its own: one record for all, or a first one and those of the makers.
  const std::string maker = record(188, 3, "?").replace(176, 4, Number(6, 4));
  add(134, kEmmc, {.emi_version = 10, .emi_records = {record(184, 2, "?", 2)}});
  add(135, kEmmc,
      {.emi_version = 12,
       .emi_records = {record(188, 2, "?"), record(188, 0x202, "other"), maker}});

  const std::string own =
      Preloader{.file_type = 9, .file_version = 0x8A00E201, .content = "own!"}.Bytes();
  for (const uint8_t proof : {1, 2, 3}) {
    add(140, kEmmc,
        {.more_headers = Preloader::Header(2, Number(0x0100, 4) + Number(16, 4) + Number(64, 4)),
         .content = own,
         .proof = proof});
  }
  return seeds;
}
