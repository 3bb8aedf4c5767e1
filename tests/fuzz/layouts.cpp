// Layout files, text and YAML, up to the partition table that a target would get.
#include "BurnkitLib/images/dl_handle.h"
#include "BurnkitLib/storage/fit_layout.h"
#include "burnkit/enums.h"
#include "fuzz/flash_log.h"
#include "fuzz/harness.h"
#include "simulator/chip/files.h"
#include "support/scratch_folder.h"

using namespace burnkit;

namespace {

DA_REPORT ReportOf(uint32_t storage) {
  DA_REPORT report{};
  report.m_nor_ret = storage != HW_STORAGE_NOR;
  report.m_nand_ret = storage != HW_STORAGE_NAND;
  report.m_emmc_ret = storage != HW_STORAGE_EMMC;
  report.m_sdmmc_ret = storage != HW_STORAGE_SDMMC;
  report.m_nor_flash_size = report.m_nand_flash_size = 0x10000000;
  report.m_sdmmc_ua_size = report.m_emmc_ua_size = uint64_t{8} << 30;
  report.m_nand_pagesize = 4096;
  report.m_nand_pages_per_block = 64;
  return report;
}

}  // namespace

int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  SetFlashLogFor(size);
  static const ScratchFolder folder;
  DL_HANDLE dl;
  // The name of a text layout tells chip and storage.
  const std::string path = folder.Write("QX2690_EMMC.txt", TextOf(data, size));
  if (dl.LoadScatter(path.c_str(), nullptr) != S_DONE) return 0;

  std::vector<ROM_INFO> infos(dl.GetAllRomPartCount());
  dl.Rom_GetInfoAll(infos.data(), static_cast<uint16_t>(infos.size()));
  PlatformInfo platform{};
  ScatterInfo scatter{};
  dl.GetPlatformInfo(&platform);
  dl.GetScatterInfo(&scatter);
  dl.IsReady(infos.data(), true);
  dl.AutoLoadRomImages(path.c_str());
  for (const uint32_t storage :
       {HW_STORAGE_NOR, HW_STORAGE_NAND, HW_STORAGE_EMMC, HW_STORAGE_SDMMC}) {
    const DA_REPORT report = ReportOf(storage);
    Layout fitted = dl;
    std::vector<RomFile> table;
    if (RegulatePTInfo(report, &fitted, &table) == S_DONE) CheckImagesFit(report, fitted);
    uint64_t reserved = 0;
    fitted = dl;
    fitted.m_storage_type = storage;
    CalcReservedRomSize(report, &fitted, &reserved);
  }
  return 0;
}

std::vector<std::string> Seeds() {
  const simulator::chip::Layout layout{
      .partitions = {{"boot", "boot.img", 0x1000000}, {"system", "NONE", 0x20000000, "YAFFS_IMG"}}};
  simulator::chip::Layout gpt = layout, nand = layout;
  gpt.has_gpt = true;
  nand.storage = "NAND";
  return {layout.Text(), gpt.Text(), nand.Text(), layout.ScatterText(),
          "PRELOADER 0x0\n{\n}\nEBR1 + 0X1f00\n__NODL_RSV_OTP 0xFFFF0200 __NODL_BMTPOOL "
          "+0xffff0050"};
}
