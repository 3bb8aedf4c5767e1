// The kinds of settings files.
#include <gtest/gtest.h>

#include "BurnkitLib/host/debugconf.h"
#include "BurnkitLib/host/ini_reader.h"
#include "BurnkitLib/host/target_settings.h"
#include "support/bytes.h"
#include "support/scratch_folder.h"

namespace burnkit {
namespace {

class SettingsTest : public testing::Test {
 protected:
  std::string File(const std::string& text) { return folder.Write("settings", text); }

  ScratchFolder folder;
};

TEST_F(SettingsTest, DebugConfigurationTakesTheFirstOfEqualKeys) {
  debugconf conf;
  conf.load(folder / "missing");
  EXPECT_EQ(conf.get_int("pmic.id", 2), 2);

  conf.load(File(
      InUtf16("# pmic.id = 9\npmic.id = 3 and more\npmic.id = 4\nno.blank=1\npwr.timeout =0x200\n"
              "pwr.config = 200\ndump = 1\nquiet = no\nlast = 1")));
  EXPECT_EQ(conf.get_int("pmic.id", 2), 3);
  EXPECT_EQ(conf.get_int("no.blank", 7), 7);
  EXPECT_EQ(conf.get_hex("pwr.timeout", 0), 512u);
  EXPECT_EQ(conf.get_hex("pwr.config", 5), 5u);
  EXPECT_TRUE(conf.get_bool("dump", false));
  EXPECT_FALSE(conf.get_bool("quiet", true));
  EXPECT_EQ(conf.get_string("last", "absent"), "absent");

  conf.load(File("before = 1\n" + std::string(256, '#') + "\nbehind = 1\n"));
  EXPECT_TRUE(conf.get_bool("before", false));
  EXPECT_FALSE(conf.get_bool("behind", false));
}

TEST_F(SettingsTest, IniValuesAreOneWord) {
  const IniReader ini(File("a=1\r\n[A]\r\nk = red green\nk=second\n;x=1\ny=;z\nkey=5 ;note\n"));
  const IniReader::KeyList expected = {
      {"a", "1"}, {"k", "red"}, {"k", "second"}, {"y", ""}, {"key", "5"}};
  ASSERT_TRUE(ini.FindSection("A"));
  EXPECT_EQ(*ini.FindSection("A"), expected);
  EXPECT_EQ(ini.GetValue("A", "k", ""), "red");
  EXPECT_EQ(ini.GetValue("A", "x", "default"), "default");
  EXPECT_FALSE(ini.FindSection("a"));
}

TEST_F(SettingsTest, IniFilesMayHaveAMarkAndTabs) {
  const std::string text = "[A]\n\tkey\t=\t5\tnote\n";
  for (const std::string& marked : {"\xEF\xBB\xBF" + text, InUtf16(text)}) {
    EXPECT_EQ(IniReader(File(marked)).GetValue("A", "key", ""), "5") << marked;
  }
}

TEST_F(SettingsTest, AnIniSectionThatComesBackIsIgnored) {
  const IniReader ini(File("[A]\np=1\n[A]\nq=2\n[ S ]\n[B]\n[A]\nr=3"));
  EXPECT_EQ(ini.GetValue("A", "q", ""), "2");
  EXPECT_EQ(ini.GetValue("A", "r", "default"), "default");
  EXPECT_TRUE(ini.FindSection(" S "));
}

TEST_F(SettingsTest, IniNumbersAndSwitches) {
  const IniReader ini(File("[N]\nhex=0x1A\nten=010\nword=abc\non=YES\nodd=off\ntab=\t+5k\n"));
  EXPECT_EQ(ini.GetUInt("N", "hex", 0), 26u);
  EXPECT_EQ(ini.GetUInt("N", "ten", 0), 10u);
  EXPECT_EQ(ini.GetUInt("N", "tab", 0), 5u);
  EXPECT_EQ(ini.GetUInt("N", "absent", 7), 7u);
  EXPECT_THROW(ini.GetUInt("N", "word", 0), std::runtime_error);
  EXPECT_TRUE(ini.GetBool("N", "on", false));
  EXPECT_TRUE(ini.GetBool("N", "odd", true));
  EXPECT_FALSE(IniReader(folder / "missing").IsFileExist());
}

TEST_F(SettingsTest, TargetValuesAreWholeOrUnset) {
  const TargetSettings settings = TargetSettings::Read(File(
      "[Target]\nWatchdogWriteKey=0x122\nSoftwareResetKey=0\nRtcLatch=0x4301\nRtcRelease=43O0\n"
      "RtcUnlock1=-1\nImageKey=short\nAesInitialValue=000102030405060708090a0B0c0d0eff\n"));
  EXPECT_EQ(settings.watchdog_write_key, 0x22);
  EXPECT_EQ(settings.software_reset_key.value, 0);
  EXPECT_EQ(settings.rtc_latch.value, 0x4301);
  EXPECT_FALSE(settings.rtc_release.value || settings.rtc_unlock1.value ||
               settings.rtc_unlock2.value || settings.image_key.value);
  EXPECT_EQ(settings.aes_initial_value.value.value()[15], 0xFF);
}

}  // namespace
}  // namespace burnkit
