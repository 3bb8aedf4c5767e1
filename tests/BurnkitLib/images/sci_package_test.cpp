// Packages as layouts, whole and damaged.
#include <gmock/gmock.h>

#include "BurnkitLib/host/last_error.h"
#include "BurnkitLib/images/dl_handle.h"
#include "System/text.h"
#include "simulator/chip/file_fields.h"
#include "simulator/chip/files.h"
#include "support/scratch_folder.h"

namespace burnkit {
namespace {

namespace chip = simulator::chip;
using chip::Image;
using chip::Number;

constexpr size_t kSection = 0x80000, kContents = 0x80100, kPreloader = 0x100800;

class PackageTest : public testing::Test {
 protected:
  STATUS_E Load(const std::string& bytes) {
    return DL_LoadSCIScatter(&dl, folder.Write("package", bytes).c_str());
  }
  std::string With(size_t offset, const std::string& bytes) {
    return package.Bytes().replace(offset, bytes.size(), bytes);
  }
  std::string Listed() {
    uint16_t count = 0;
    DL_GetCount(&dl, &count);
    std::vector<ROM_INFO> infos(count);
    EXPECT_EQ(DL_Rom_GetInfoAll(&dl, infos.data(), count), S_DONE);
    std::string text;
    for (const ROM_INFO& info : infos) {
      text += sys::Format("%s %u:%lx+%lx type %u%s;", info.name, info.storage_part, info.begin_addr,
                          info.partition_size, info.rom_type, info.is_download ? " on" : "");
    }
    return text;
  }

  const ScratchFolder folder;
  DL_HANDLE dl;
  const std::string sector = Image(512);
  chip::Package package{chip::Preloader{}.Bytes(),
                        {{"android", 0x1000, {{0x2000, sector}, {0x2400, sector}}, true},
                         {"logo_GP1", 0x1000, {{0x4000, sector}}},
                         {"cache", 0x1000, {{0x8000, ""}}},
                         {"__NODL_BMTPOOL", 0, {{0xFFFF0050, ""}}}}};
};

TEST_F(PackageTest, ListsItsPartitionsByTheirAddresses) {
  DL_ImgTypeTblEntryAdd(&dl, "logo_GP1", UBI_IMG);
  ASSERT_EQ(Load(package.Bytes()), S_DONE);
  EXPECT_EQ(
      Listed(),
      "preloader 1:0+2000 type 7 on;android 8:2000+2000 type 8 on;logo_GP1 4:4000+4000 type 16 on;"
      "cache 8:8000+1000 type 1;__NODL_BMTPOOL 8:ffff0050+0 type 1;");
  uint8_t is_combo = 0;
  DL_IsComboSCI(&dl, &is_combo);
  EXPECT_EQ(is_combo, 1);
  EXPECT_EQ(dl.m_bmt_size_info.block_count, 0x50u);
  EXPECT_EQ(DL_Rom_Load(&dl, 1, (folder / "package").c_str()), S_INVALID_ARGUMENTS);

  for (const uint16_t index : {0, 1}) DL_Rom_SetEnableAttr(&dl, index, 0);
  EXPECT_EQ(DL_IsReady(&dl, nullptr, nullptr, 1), S_DONE);
  DL_Rom_SetEnableAttrByRomName(&dl, "android", 0);
  EXPECT_EQ(DL_IsReady(&dl, nullptr, nullptr, 1), S_BKHND_LIST_IS_EMPTY);
}

TEST_F(PackageTest, AListedIndexLeadsToItsOwnPartitionOrToNone) {
  ASSERT_EQ(Load(package.Bytes()), S_DONE);
  ROM_INFO infos[5], own;
  ASSERT_EQ(DL_Rom_GetInfoAll(&dl, infos, 5), S_DONE);
  for (const ROM_INFO& info : infos) {
    const std::string name = info.name;
    const bool is_ordinary = name != "android" && name != "__NODL_BMTPOOL";
    EXPECT_EQ(DL_Rom_GetInfo(&dl, info.index, &own) == S_DONE, is_ordinary) << name;
    EXPECT_EQ(own.name == name, is_ordinary) << name;
    EXPECT_EQ(DL_Rom_SetEnableAttr(&dl, info.index, 0) == S_DONE, name != "android") << name;
  }
}

TEST_F(PackageTest, CountsAddressesFromTheUserAreaOnlyWhenItIsCombo) {
  package.user_area_base = 0x100;
  for (const bool is_combo : {true, false}) {
    package.is_combo = is_combo;
    ASSERT_EQ(Load(package.Bytes()), S_DONE);
    EXPECT_EQ(dl.m_rom_list[1].m_begin_addr, is_combo ? 0x4000u : 0x4100u);
    EXPECT_EQ(dl.m_rom_list[2].m_begin_addr, is_combo ? 0x7F00u : 0x8000u);
  }
}

TEST_F(PackageTest, KeepsAllBlocksOfASuperPartitionInTheFile) {
  package.partitions.resize(2);
  package.partitions[1] = {"system", 0, {{0x200000000, std::string(0x200200, 'x')}}};
  std::vector<chip::Package::Block>& blocks = package.partitions[0].blocks;
  for (uint64_t i = 0; i < 300; ++i) blocks.push_back({0xFFFE0000 + 512 * i, sector});
  ASSERT_EQ(Load(package.Bytes()), S_DONE);
  EXPECT_EQ(dl.SuperLength(), 302u * 512);
  EXPECT_TRUE(dl.m_super_boost_map.at("android").back().m_flu.buffer().empty());
  EXPECT_TRUE(dl.m_rom_list.back().m_flu.buffer().empty());
}

TEST_F(PackageTest, ADamagedOneLeavesTheLayoutBefore) {
  const std::string whole = package.Bytes();
  ASSERT_EQ(Load(whole), S_DONE);
  const std::string listed = Listed();
  const std::tuple<const char*, std::string, STATUS_E> kCases[] = {
      {"cut in the header", whole.substr(0, 0xFFFFF), S_DL_SCAT_INCORRECT_FORMAT},
      {"cut in the preloader", whole.substr(0, kPreloader + 100), S_BKHND_FILE_LOAD_FAIL},
      {"cut in the last image", whole.substr(0, whole.size() - 1), S_BKHND_FILE_LOAD_FAIL},
      {"no preloader", With(kPreloader, "x"), S_DL_SCAT_INCORRECT_FORMAT},
      {"unknown boot loader", With(kPreloader + 24, "x"), S_DL_SCAT_INCORRECT_FORMAT},
      {"damaged preloader", With(kPreloader + 500, "xx"), S_DL_BL_HASH_MISMATCH},
      {"table without an end", With(0x2010 + 4 * 16, "x"), S_DL_SCAT_INCORRECT_FORMAT},
      {"empty table", With(0x2010, std::string(15, '\xFF')), S_DL_SCAT_INCORRECT_FORMAT},
      {"too many contents", With(kSection + 0x28, Number(0x7FFFFFFF, 4)),
       S_DL_SCAT_INCORRECT_FORMAT},
      {"contents outside", With(kSection + 0x2C, Number(0xFFFFFFF0, 4)),
       S_DL_SCAT_INCORRECT_FORMAT},
      {"too many boot loaders", With(kSection + 0x30, Number(6, 4)), S_DL_SCAT_INCORRECT_FORMAT},
      {"more blocks than records", With(kContents + 0x140 + 0x134, Number(0x7FFFFFFF, 4)),
       S_DL_SCAT_ADDR_IS_NOT_ASCENDING_ORDER},
      {"blocks overlap", With(0x2010 + 16 + 8, Number(3, 4)), S_DL_LOAD_REGION_IS_OVERLAP},
      {"data beyond 4 GiB", With(0x2010 + 16 + 4, Number(0x800000, 4)), S_BKHND_FILE_LOAD_FAIL},
  };
  for (const auto& [what, bytes, expected] : kCases) {
    EXPECT_EQ(Load(bytes), expected) << what;
    EXPECT_EQ(Listed(), listed) << what;
  }
  const chip::SparseImage sparse{{{chip::SparseImage::kData, 1, Image(4096)}}};
  package.partitions[1].blocks[0].bytes = sparse.Bytes().substr(0, 512);
  EXPECT_EQ(Load(package.Bytes()), S_BKHND_FILE_LOAD_FAIL);
  EXPECT_THAT(GetLastErrorMessage(), testing::HasSubstr("ROM(logo_GP1): the sparse image"));
  EXPECT_EQ(DL_LoadSCIScatter(&dl, "missing"), S_INVALID_ARGUMENTS);
  EXPECT_THAT(GetLastErrorMessage(), testing::HasSubstr("\"missing\""));
  EXPECT_EQ(DL_LoadSCIScatter(&dl, "/"), S_BKHND_FILE_LOAD_FAIL) << "a folder";
  EXPECT_THAT(GetLastErrorMessage(), testing::HasSubstr("\"/\""));
}

TEST_F(PackageTest, HasADspBootLoaderBehindThePreloaderOrPassesItOver) {
  package.partitions.insert(package.partitions.begin(), {"DSP_BL", 0x1000, {{0x1000, ""}}});
  for (const bool is_there : {true, false}) {
    std::string bytes = With(kSection + 0x30, Number(2, 4));
    bytes.replace(kContents + 0x128, 8, Number(0x10000, 8))
        .replace(kContents + 0x140 + 12, 1, 1, 0);
    const std::string dsp = chip::Preloader{.file_type = 3}.Bytes();
    if (is_there) bytes.replace(kPreloader + 0x10400, dsp.size(), dsp);
    ASSERT_EQ(Load(bytes), S_DONE);
    EXPECT_EQ(Listed().find("DSP_BL 1:1000+1000 type 7 on;") != std::string::npos, is_there);
  }
}

}  // namespace
}  // namespace burnkit
