/*
 * Writes small INI files and checks how TIniFile converts, saves and merges them, then how the
 * library settings functions find their file from a reference path. Written values stay in the
 * TIniFile object until Save, so the saving test reopens the file with a second object. The write
 * and save calls tested here give 0 on success and another number on failure, and failed loads are
 * also reported through the debug sink.
 */
#include "CommonUtility/t_ini_file.h"

#include <gtest/gtest.h>

#include <stdexcept>
#include <string>
#include <vector>

#include "CommonUtility/library_settings.h"
#include "CommonUtility/unexported.h"
#include "System/file.h"
#include "System/system.h"
#include "support/scratch_folder.h"

namespace {

TEST(TIniFile, ReadsTypedValues) {
  const ScratchFolder folder;
  // A number is read as far as it goes: "12abc" gives 12, "abc" gives 0 and not the default 5, and
  // 99999999999 stops at 2147483647. The default stands in only where the section or key is
  // absent.
  sys::ReplaceFile(folder / "ini",
                   "[A]\na=12abc\nb=abc\nc= -7\nd=99999999999\ne=\nf=1.5x\none=1\n");
  TIniFile file(folder / "ini");
  EXPECT_EQ(file.ReadInt("A", "a", 5), 12);
  EXPECT_EQ(file.ReadInt("A", "b", 5), 0);
  EXPECT_EQ(file.ReadInt("A", "c", 5), -7);
  EXPECT_EQ(file.ReadInt("A", "d", 5), 2147483647);
  EXPECT_EQ(file.ReadInt("A", "x", 5), 5);
  EXPECT_EQ(file.ReadString("A", "e", "default"), "");
  EXPECT_EQ(file.ReadString("X", "e", "default"), "default");
  EXPECT_EQ(file.ReadDouble("A", "f", 0), 1.5);
  EXPECT_EQ(file.ReadDouble("A", "x", 0.1), 0.1);
  EXPECT_TRUE(file.ReadBool("A", "one", false));
  EXPECT_FALSE(file.ReadBool("A", "a", true));
  EXPECT_TRUE(file.ReadBool("A", "x", true));
}

TEST(TIniFile, SavesWhatWasWritten) {
  const ScratchFolder folder;
  TIniFile file(folder / "ini");
  EXPECT_FALSE(file.HasKey("A", "i"));
  EXPECT_EQ(file.WriteInt("A", "i", -1), 0u);
  // The first write has already made the file, but it stays empty until Save.
  EXPECT_EQ(sys::ReadWholeFile(folder / "ini"), "");
  // 1.25 lies exactly between two texts of one decimal; "1.2" is what the second object has to
  // find.
  EXPECT_EQ(file.WriteDouble("A", "d", 1.25, 1), 0u);
  EXPECT_EQ(file.WriteDouble("A", "e", 1e300), 0u);
  EXPECT_EQ(file.WriteString("A", "bad\n", ""), 1u);
  EXPECT_EQ(file.Save(), 0u);
  TIniFile again(folder / "ini");
  EXPECT_EQ(again.ReadInt("A", "i", 0), -1);
  EXPECT_EQ(again.ReadString("A", "d", ""), "1.2");
  EXPECT_EQ(again.ReadDouble("A", "e", 0), 1e300);
  EXPECT_TRUE(again.HasSection("a"));
  // /dev/full can be opened but takes no data, so this failure comes from the writing itself.
  EXPECT_EQ(again.SaveAs("/dev/full", {}), 3u);
  EXPECT_EQ(again.WriteStringW("B", "w", L"\u00E4"), 0u);
  EXPECT_EQ(again.ReadStringW("B", "w", L""), L"\u00E4");
  EXPECT_EQ(again.ReadStringW("B", "x", L"\u00F6"), L"\u00F6");
  EXPECT_EQ(again.SaveAsNarrow(folder / "signed"), 0u);
  EXPECT_EQ(sys::ReadWholeFile(folder / "signed")->substr(0, 3), "\xEF\xBB\xBF");
}

TEST(TIniFile, LeavesAnUnreadableFileAlone) {
  std::vector<std::string> messages;
  sys::SetDebugSink([&](std::string_view text) { messages.emplace_back(text); });
  // This path opens, but reading from its start fails. A write has to be refused as well, since a
  // later save would replace content that was never loaded.
  TIniFile unreadable("/proc/self/mem");
  EXPECT_EQ(unreadable.WriteString("A", "k", "v"), 3u);
  EXPECT_EQ(unreadable.ReadString("A", "k", "default"), "default");
  EXPECT_EQ(TIniFile("/missing/ini").WriteString("A", "k", "v"), 3u);
  EXPECT_FALSE(TIniFile("/missing/ini").HasSection("A"));
  // The sink refers to the local vector and must not outlive it.
  sys::SetDebugSink(nullptr);
  EXPECT_EQ(messages,
            (std::vector<std::string>{"Write A::k to /proc/self/mem failed (load file failed)",
                                      "Read A::k from /proc/self/mem failed (load file failed)",
                                      "Write A::k to /missing/ini failed (create file failed)",
                                      "Read A from /missing/ini failed (load file failed)"}));
}

TEST(TIniFile, ReportsDuplicates) {
  const ScratchFolder folder;
  sys::ReplaceFile(folder / "ini", "[Main]\nPort=1\nPORT=2\nport=3\n[B]\nb=1\n");
  TIniFile file(folder / "ini");
  EXPECT_FALSE(file.IsFreeOfDuplicates());
  EXPECT_TRUE(file.SectionHasDuplicates("main"));
  EXPECT_FALSE(file.SectionHasDuplicates("B"));
  // Names are compared without case, and a key that occurs three times is listed once.
  EXPECT_EQ(file.DuplicateReport(),
            "The following sections and keys are duplicated: \n[Main]\n    PORT\n");
  EXPECT_EQ(file.DuplicateReport("B"), "");
  EXPECT_EQ(file.MergeFile(folder / "ini"), 0u);
  EXPECT_EQ(file.ReadInt("Main", "Port", 0), 3);
}

TEST(LibrarySettings, ReadBesideTheReferencePath) {
  const ScratchFolder folder;
  sys::MakeFolders(folder / "bin");
  sys::ReplaceFile(folder / "setup.txt",
                   "[Debug Info]\nTurnOnDebugLog=yes\n[USB Filter]\nVELK com port filter=a\n"
                   "Find com port by number=Yes\n[Main menu]\nVELK log path=/logs\n");
  const std::string program = folder / "bin\\tool.exe";
  EXPECT_TRUE(IniGetTurnOnDebugLog("..\\setup.txt", program));
  // Seen from the program's folder this is bin/setup.txt, which doesn't exist. The call before it
  // climbs out of bin first.
  EXPECT_FALSE(IniGetTurnOnDebugLog("setup.txt", program));
  EXPECT_FALSE(IniGetFindComPortByNumber(folder / "setup.txt", program));
  EXPECT_EQ(IniGetVelkAndMipcComPortFilters("../setup.txt", program), "a ");
  EXPECT_EQ(IniGetUsbComPrefix("../setup.txt", program, false), "\\Device\\LGSIDIAG");
  EXPECT_EQ(ResolveSettingsPath("setup.txt", "/tool"), "setup.txt");

  EXPECT_EQ(IniGetVelkLogPath(), sys::StateFolder() + "VELK_C2K_DLL.dat");
  SetIniSettingsFileName(folder / "setup.txt");
  EXPECT_EQ(IniGetVelkLogPath(), "/logs/VELK_C2K_DLL.dat");
  // The name is kept beyond the call that sets it, so without this a later test would still be led
  // to this folder.
  SetIniSettingsFileName("");

  IniSetComportGenerateTimeout("new.txt", program, "5");
  EXPECT_EQ(IniGetComportGenerateTimeout("new.txt", program), 5);
  IniWriteIntOrFail("new.txt", program, "A", "one", 1);
  EXPECT_EQ(IniReadIntOrFail("new.txt", program, "A", "one", 5), 1);
  EXPECT_TRUE(IniReadBool("new.txt", program, "A", "one", false));
  EXPECT_EQ(IniReadStringW("new.txt", program, "A", "two", L"2"), L"2");
  // The write above could make new.txt inside bin, but here the folder itself is absent, which
  // ends in an exception.
  EXPECT_THROW(IniSetComportGenerateTimeout("missing/new.txt", program, "5"), std::runtime_error);
}

}  // namespace
