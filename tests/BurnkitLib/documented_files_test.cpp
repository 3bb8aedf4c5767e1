// The samples of docs/files_and_settings.md are read as the page says.
#include <gtest/gtest.h>

#include "BurnkitLib/efuse/efuse_option.h"
#include "BurnkitLib/host/debugconf.h"
#include "BurnkitLib/host/target_settings.h"
#include "BurnkitLib/images/cust_part_info.h"
#include "System/file.h"
#include "burnkit.h"
#include "support/scratch_folder.h"

namespace burnkit {
namespace {

class DocumentedFilesTest : public testing::Test {
 protected:
  // Writes the first sample of its kind after a heading.
  std::string File(const std::string& heading, const std::string& kind,
                   const std::string& name = "sample") const {
    const std::size_t fence = page_.find("\n```" + kind + "\n", page_.find("\n" + heading + "\n"));
    if (fence == page_.npos) throw std::runtime_error("no sample of " + heading);
    const std::size_t begin = page_.find('\n', fence + 1) + 1;
    return folder_.Write(name, page_.substr(begin, page_.find("\n```", begin) + 1 - begin));
  }

  // Chip, storage and partitions.
  static std::string LayoutIn(const std::string& path) {
    DL_HANDLE* layout = nullptr;
    DL_Create(&layout);
    EXPECT_EQ(DL_LoadScatter(layout, path.c_str(), nullptr), S_DONE) << path;
    ScatterInfo info{};
    EXPECT_EQ(DL_GetScatterInfo(layout, &info), S_DONE);
    std::string text = std::string(info.platform) + ' ' + info.storage;
    ROM_INFO rom;
    for (uint16_t i = 0; DL_Rom_GetInfo(layout, i, &rom) == S_DONE; ++i) {
      text += std::string(" ") + rom.name;
    }
    DL_Destroy(&layout);
    return text;
  }

  const ScratchFolder folder_;
  const std::string page_ = sys::ReadWholeFile(DOCUMENTED_FILES).value_or("");
};

TEST_F(DocumentedFilesTest, Layouts) {
  EXPECT_EQ(LayoutIn(File("### YAML layouts", "yaml")), "QX2690 EMMC PRELOADER BOOTIMG");
  EXPECT_EQ(LayoutIn(File("### Text layouts", "", "QX2690_EMMC_layout.txt")),
            "QX2690 EMMC PRELOADER BOOTIMG USRDATA");
  const RomCustPartInfo rules(File("### Text layouts", "ini"));
  EXPECT_TRUE(rules.IsImagePrefixMatched("factory_3.bin", "FACTORY"));
  EXPECT_FALSE(rules.IsImageSuffixMatched("factory_3.bin", "FACTORY"));
  EXPECT_TRUE(rules.IsImageSuffixMatched("factory_3.sig", "FACTORY"));
}

TEST_F(DocumentedFilesTest, Keys) {
  const TargetSettings settings = TargetSettings::Read(File("## target.ini", "ini"));
  EXPECT_EQ(settings.software_reset_key.value, 0x1209);
  IMGDEC_HANDLE* keys = nullptr;
  IMGDEC_Create(&keys);
  EXPECT_EQ(IMGDEC_Load(keys, File("## Image keys", "").c_str()), S_DONE);
  IMGDEC_Destroy(&keys);
}

TEST_F(DocumentedFilesTest, MemoriesAndVoltages) {
  ExternalMemorySetting setting;
  ASSERT_EQ(Burnkit_LoadConfigFile(&setting, File("## DRAM settings", "yaml").c_str()), S_DONE);
  EXPECT_EQ(setting.EMI_DRVA, 0x88008800u);

  File("## eFuses", "ini", "brom.ini");
  EfuseOption::UseFolder(folder_.path());
  const EfuseOption options(2660);
  EfuseOption::UseFolder({});
  EXPECT_EQ(options.GetVoltage(EfuseOption::kWriteOption, "vCore")->number, 105u);
  EXPECT_EQ(options.GetVoltage(EfuseOption::kVerifyOption, "vCore0")->number, 1100u);

  debugconf switches;
  switches.load(File("## libdebug.conf", ""));
  EXPECT_TRUE(switches.get_bool("com_util.writecomm.dumpbuf", false));
}

}  // namespace
}  // namespace burnkit
