// What the simulated phone knows about its files beyond their contents, and who it is.
#pragma once

#include <cstddef>
#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace simulator {

struct Phone;

// The drives C and Z. A folder is there while a file is in it, and any may be written to.
struct Drives {
  std::uint32_t clusters = 65536;  // of each, with 512 bytes
  std::size_t piece = 2048;        // the most that follows one answer
  std::set<std::string> read_only;
  std::set<std::string> empty_folders;

  // While the restriction is on, what begins with this can't be opened or listed, but for the
  // temporary files that the phone is asked to verify.
  std::string restricted = "Z:\\NVRAM\\NVD_IMEI";
  bool is_restricted = true;

  struct OpenFile {
    std::string path;
    bool is_written;
  };
  std::map<int, OpenFile> open_files;
  int last_handle = 0;
};

struct Calibration {
  struct File {
    std::uint16_t lid;
    std::uint8_t kind;   // 1 holds the IMEI, 2 is the SML file
    std::string prefix;  // of its name
  };
  std::vector<File> files{
      {5, 0, "QX05"}, {6, 0, "QX06"}, {9, 0, "MP09"}, {11, 1, "MP0B"}, {40, 2, "SML0"}};
  std::vector<std::string> folders{"Z:\\NVRAM\\CALIBRAT", "Z:\\NVRAM\\NVD_IMEI"};

  std::uint8_t imei_location = 1;
  std::vector<std::string> imei{"\x94\x10\x45\x02\x23\x73\x15\x08\x01\xFF",
                                std::string(10, '\xFF')};
  std::string mac;
  std::string sml_mark = "SML of this phone";  // it accepts an SML file that begins so
  int copies_to_storage = 0;
  std::string ram_disk;
};

// The phone's names are Latin-1, and travel in UTF-16, each with a terminator.
std::string Utf16Of(std::string_view text);
std::vector<std::string> TextsOf(std::string_view utf16);

// The database, and what Calibration names.
std::map<std::string, std::string> FactoryFiles();
// Makes it a phone that ignores the miscellaneous commands, with all its NVRAM in one folder.
void MakeOld(Phone& phone);

}  // namespace simulator
