// Packages. The input has only the parts that mean something of a file of more than a megabyte: the
// blocks, the section with its contents, the boot loaders with some data.
#include <algorithm>
#include <string>

#include "BurnkitLib/images/dl_handle.h"
#include "BurnkitLib/images/sci_unpacker.h"
#include "fuzz/flash_log.h"
#include "fuzz/harness.h"
#include "simulator/chip/files.h"
#include "support/scratch_folder.h"

using namespace burnkit;

namespace {

struct Part {
  size_t place, size;
};
constexpr Part kParts[] = {{0, 8}, {0x2000, 0x100}, {0x80000, 0x800}, {0x100800, 0x3000}};

std::string InputOf(const std::string& package) {
  std::string input;
  for (const auto& [place, size] : kParts) input += package.substr(place, size);
  return input;
}

}  // namespace

int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  SetFlashLogFor(size);
  static const ScratchFolder folder;
  static std::string package(kParts[3].place + kParts[3].size, '\0');
  std::string_view rest = TextOf(data, size);
  for (const auto& [place, length] : kParts) {
    const std::string_view part = rest.substr(0, length);
    rest.remove_prefix(part.size());
    std::fill_n(std::copy(part.begin(), part.end(), &package[place]), length - part.size(), '\0');
  }
  // Most inputs end here, and needn't become a file.
  SCIContents contents;
  if (GeneratePTInfoMap({reinterpret_cast<const uint8_t*>(package.data()), package.size()},
                        &contents) != S_DONE) {
    return 0;
  }
  DL_HANDLE dl;
  if (dl.LoadSCIScatter(folder.Write("package", package).c_str()) != S_DONE) return 0;
  std::vector<ROM_INFO> infos(dl.GetAllRomPartCount());
  dl.Rom_GetInfoAll(infos.data(), static_cast<uint16_t>(infos.size()));
  dl.IsReady(infos.data(), true);
  dl.FullRomList();
  return 0;
}

std::vector<std::string> Seeds() {
  const std::string sector = simulator::chip::Image(512);
  simulator::chip::Package package{
      simulator::chip::Preloader{.content = simulator::chip::Image(100)}.Bytes(),
      {{"android", 0x1000, {{0x2000, sector}, {0x2400, sector}}, true},
       {"logo_GP1", 0x1000, {{0x4000, sector}}},
       {"cache", 0x1000, {{0x8000, ""}}},
       {"__NODL_BMTPOOL", 0, {{0xFFFF0050, ""}}}}};
  const std::string combo = package.Bytes();
  package.is_combo = false;
  package.user_area_base = 0x100;
  return {InputOf(combo), InputOf(package.Bytes())};
}
