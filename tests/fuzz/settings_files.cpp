// The INI, YAML and XML files that engineers write: each reader takes the input for one of its own.
#include "BurnkitLib/efuse/efuse_option.h"
#include "BurnkitLib/emi/dram_config_file.h"
#include "BurnkitLib/host/debugconf.h"
#include "BurnkitLib/host/target_settings.h"
#include "BurnkitLib/images/cust_part_info.h"
#include "BurnkitLib/images/rsc_file.h"
#include "CommonUtility/t_ini_file.h"
#include "fuzz/flash_log.h"
#include "fuzz/harness.h"
#include "simulator/chip/target.h"
#include "support/scratch_folder.h"

using namespace burnkit;

namespace {

// What was saved must read back as it was.
void SaveAndReadBack(const ScratchFolder& folder, TIniFile& ini) {
  const std::string path = folder / "saved.ini";
  if (ini.SaveAs(path, {}) != 0) return;
  TIniFile saved(path);
  if (saved.GetDocument().ToText({}) != ini.GetDocument().ToText({})) abort();
}

}  // namespace

int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  SetFlashLogFor(size);
  static const ScratchFolder folder;
  const std::string path = folder.Write("brom.ini", TextOf(data, size));

  TIniFile ini(path);
  for (const std::string& section : ini.GetSections()) {
    for (const std::string& key : ini.GetKeys(section)) {
      ini.ReadString(section, key, "");
      ini.ReadInt(section, key, 0);
      ini.ReadDouble(section, key, 0);
    }
  }
  ini.DuplicateReport();
  SaveAndReadBack(folder, ini);

  TargetSettings::Read(path);
  debugconf().load(path);
  const RomCustPartInfo partitions(path);
  partitions.IsImagePrefixMatched("boot.img", "BOOT");

  EfuseOption::UseFolder(folder.path());
  const EfuseOption efuses(2690);
  for (const auto group : {EfuseOption::kWriteOption, EfuseOption::kVerifyOption}) {
    efuses.GetVoltage(group, "vCore");
    efuses.GetOption(group, "fSource", 0);
  }
  efuses.GetExtraRegs();

  ExternalMemorySetting dram{};
  LoadDramConfigFile(path, &dram);
  RSCParser rsc;
  if (rsc.parse(path) == S_DONE) {
    std::vector<RSC_ITEM> items(rsc.m_items.size());
    rsc.GetRSCItems(items.data(), static_cast<uint32_t>(items.size()));
    for (const RSC_ITEM& item : items) rsc.MakeRecord(item);
  }
  return 0;
}

std::vector<std::string> Seeds() {
  return {
      "[Target]\n" + std::string(simulator::chip::kTargetSettings),
      "; a comment\r\nabove=1\r\n[A]\r\nkey = value "
      "\r\nkey=2\n${BASE}=B\n[B]\nx=${A:key}${x}${y}\n",
      "[EFUSE_2690]\nWriteOption=W\nVerifyOption=V\nExtraOption=X\n[W]\nfSource=1800\nvCore=110%\n"
      "[V]\nvCore=900\n[X]\n0x11C50000 = 0x1\n",
      "[CustPart1]\nscatter=LOGO\nprefix=,pic,img\nrom_type=yaffs_img\noper_type=PROTECTED\nsuffix="
      ".bak\n",
      "external_memory: {type: DDR, init_flow_version: 01, config: {EMI_DUTB: 0x12, EMI_CONI: 12}}",
      "com_util.dumpstate = 1\nsectest.read16.timeout = 0x20\n",
      "<runtime_switchable_config><magic>0x5253434d</magic><version>3</version><part_name>para"
      "</part_name><part_offset>0x1000</part_offset><proj_info><proj_item index='7'><name>P</name>"
      "<operator>OP01</operator></proj_item></proj_info></runtime_switchable_config>"};
}
