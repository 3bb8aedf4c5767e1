// The main code image, and what it says of itself.
#include <gmock/gmock.h>

#include "BurnkitLib/session.h"
#include "simulator/chip/secure_files.h"
#include "support/scratch_folder.h"

namespace burnkit {
namespace {

namespace chip = simulator::chip;
using chip::MainCode;
using testing::ElementsAre;

class RomIdTest : public testing::Test {
 protected:
  RomIdTest() {
    const std::string path =
        folder.Write("layout.txt", chip::Layout{{{"ROM", "rom.bin", 64 << 20}}}.Text());
    EXPECT_EQ(DL_LoadScatter(&layout, path.c_str(), nullptr), S_DONE);
  }
  STATUS_E Load(const std::string& image) {
    return DL_Rom_Load(&layout, 1, folder.Write("rom.bin", image).c_str());
  }
  std::string Text(STATUS_E (*get)(DL_HANDLE*, char*, uint32_t), uint32_t size = 64) {
    char text[64] = {};
    const STATUS_E result = get(&layout, text, size);
    return result == S_DONE ? text : std::to_string(result);
  }

  ScratchFolder folder;
  DL_HANDLE layout;
};

TEST_F(RomIdTest, TellsItsIdentityAndIsWrittenWithoutItsTail) {
  const MainCode kCases[] = {
      {.version = 4},
      {.version = 5},
      {.version = 6},
      {.version = 8},
      {.form = MainCode::kBareTexts},
      {.form = MainCode::kOld, .version = 1},
      {.form = MainCode::kOld, .version = 3},
      {.form = MainCode::kOldWithLength, .version = 2},
  };
  for (const MainCode& rom : kCases) {
    SCOPED_TRACE(testing::Message() << rom.form << ' ' << rom.version);
    ASSERT_EQ(Load(rom.Code() + rom.Tail()), S_DONE);
    uint32_t type = 0;
    EXPECT_EQ(DL_GetBBChipType(&layout, &type), S_DONE);
    EXPECT_EQ(type, 140u);
    EXPECT_EQ(Text(DL_GetBBChipName), "QX2690");
    EXPECT_EQ(Text(DL_GetCustomName), "ACME");
    EXPECT_EQ(Text(DL_GetProjectId), "ROCKET");
    EXPECT_THAT(layout.m_rom_id.m_emi_info.value().registers, ElementsAre(11, 12, 13, 14, 15, 16));
    if (rom.form != MainCode::kBareTexts) {
      const auto [address, length] = layout.m_rom_id.m_FATInfoMap.at({0xEC, 1, 2, 3});
      EXPECT_EQ(std::pair(address, length), std::pair(0x700000u, 0x100000u));
    }

    Session session({.stage = chip::Stage::kAgent});
    session.Attach();
    session.arg.m_dl_handle = &layout;
    ASSERT_EQ(session.Download(), S_DONE);
    EXPECT_EQ(session.target.Storage(EMMC_PART_USER).Read(0x100000, rom.Code().size() + 1),
              rom.Code() + '\0');
  }
  EXPECT_EQ(Text(DL_GetProjectId, 6), "1010");
}

TEST_F(RomIdTest, IsWrittenWholeForAnUnknownChip) {
  const MainCode rom{.platform = "ABC_PCB01_QX2660_S00.V1"};
  for (const std::string& tail : {std::string(), rom.Tail()}) {
    ASSERT_EQ(Load(rom.Code() + tail), S_DONE);
    EXPECT_EQ(layout.m_rom_list[1].m_flu.length(), rom.Code().size());
    EXPECT_EQ(layout.m_rom_id.m_rom_custom_name, "ABC");
  }
}

TEST_F(RomIdTest, IsReadFromAFileThatIsNotHeld) {
  const MainCode rom{.form = MainCode::kOldWithLength, .version = 3};
  ASSERT_EQ(Load(std::string(33 << 20, 'x') + rom.Tail()), S_DONE);
  EXPECT_EQ(Text(DL_GetProjectId), "ROCKET");
  EXPECT_EQ(layout.m_rom_list[1].m_flu.length(), 33u << 20);
}

TEST_F(RomIdTest, WithoutAnIdentityIsJustCode) {
  const MainCode rom;
  const std::string cut = rom.Code().substr(0, rom.Code().find("QBT_ROMINFO") + 330);
  for (const std::string& image : {chip::Image(5000), cut, std::string("ab")}) {
    ASSERT_EQ(Load(image), S_DONE);
    EXPECT_EQ(Text(DL_GetBBChipName), "1026");
    EXPECT_EQ(layout.m_rom_list[1].m_flu.length(), image.size());
  }
}

TEST_F(RomIdTest, ShowsItsSecurityInformationToTheAgent) {
  for (const MainCode& corrupted :
       {MainCode{.security_version = 2},
        {.version = 4, .flags = 1, .security_version = 2},
        {.platform = "A_PCB_QX1.V1", .flags = 1, .security_version = 2}}) {
    EXPECT_EQ(Load(corrupted.Code()), 6021);
  }
  ASSERT_EQ(Load(MainCode{.flags = 3, .security_version = 2}.Code()), S_DONE);
  uint32_t flags = 0;
  EXPECT_EQ(DL_GetInfo(&layout, &flags), S_DONE);
  EXPECT_EQ(flags, 14u);
  Session session({.stage = chip::Stage::kAgent});
  session.Attach();
  session.arg.m_dl_handle = &layout;
  EXPECT_EQ(session.Download(), S_DONE);
  EXPECT_THAT(session.target.Requests(chip::Command::kCheckSecurityInfo),
              ElementsAre(ElementsAre(84)));
}

}  // namespace
}  // namespace burnkit
