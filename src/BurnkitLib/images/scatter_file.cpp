// The text form of a layout: each partition is a name and an address, then a block in braces that
// means nothing to a download. All the rest is told by names: the partitions' and the file's.
#include <algorithm>
#include <charconv>

#include "BurnkitLib/host/bbchip_id.h"
#include "BurnkitLib/host/host_info.h"
#include "BurnkitLib/host/trace.h"
#include "BurnkitLib/images/cust_part_info.h"
#include "BurnkitLib/images/layout.h"
#include "BurnkitLib/images/layout_enums.h"
#include "System/text.h"

namespace burnkit {
namespace {

constexpr size_t kLongestName = 99;
constexpr std::string_view kHexDigits = "0123456789abcdefABCDEF";
constexpr std::string_view kNameCharacters =
    "0123456789_abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ";

struct Token {
  enum Kind { kSkipped, kName, kValue, kOpen, kClose } kind;
  size_t length;
  std::string_view text = {};  // a name, or the hexadecimal digits of a value
};

std::string_view RunOf(std::string_view characters, std::string_view text) {
  return text.substr(0, text.find_first_not_of(characters));
}

// The digits of "0x1F"; empty when the text doesn't begin so.
std::string_view AddressDigits(std::string_view text) {
  return text.starts_with("0x") || text.starts_with("0X") ? RunOf(kHexDigits, text.substr(2)) : "";
}

// "+0x100" counts as the address 0x100.
Token NextToken(std::string_view text) {
  const char first = text.front();
  if (first == '#' || first == ';')
    return {Token::kSkipped, std::min(text.find('\n'), text.size())};
  if (first == '{' || first == '}') return {first == '{' ? Token::kOpen : Token::kClose, 1};
  const size_t sign = first == '+' ? 1 + RunOf(" \t", text.substr(1)).size() : 0;
  if (const std::string_view digits = AddressDigits(text.substr(sign)); !digits.empty()) {
    return {Token::kValue, sign + 2 + digits.size(), digits};
  }
  if (sign != 0 && text.substr(sign).starts_with('0')) return {Token::kValue, sign + 1, "0"};
  const std::string_view name = first >= '0' && first <= '9' ? "" : RunOf(kNameCharacters, text);
  return name.empty() ? Token{Token::kSkipped, 1} : Token{Token::kName, name.size(), name};
}

struct Region {
  std::string name;
  std::optional<uint64_t> address;

  bool Has(std::string_view word) const { return name.find(word) != std::string::npos; }
  bool IsReserved() const { return Has("__HIDDEN_") || Has("__NODL_BMTPOOL") || Has("_RSV"); }
};

// What is wrong with a token outside of all braces; null when nothing is.
const char* AddToken(const Token& token, bool is_in_remark, std::vector<Region>* regions) {
  const bool wants_address = !regions->empty() && !regions->back().address;
  if (token.kind == Token::kName) {
    if (is_in_remark) return "a remark begins with # or ;";
    if (wants_address) return "an address was expected";
    if (token.text.size() > kLongestName) return "the name is too long";
    if (regions->size() == kMostPartitions) return "1 to 128 partitions are allowed";
    regions->push_back({std::string(token.text), {}});
  } else if (regions->empty()) {
    return "a name was expected";
  } else if (wants_address) {  // further values mean nothing
    uint64_t& address = regions->back().address.emplace();
    if (std::from_chars(token.text.begin(), token.text.end(), address, 16).ec != std::errc()) {
      return "the address is too large";
    }
  }
  return nullptr;
}

// Only '#' and ';' begin a remark, but whoever writes one as in C means it, too: a name in it is
// refused, or it would pass for a partition. Gives where such a remark ends, if one begins at
// `position`, else 0. Behind the last "*/" of the file, at `last_end`, a "/*" begins none.
size_t EndOfForeignRemark(std::string_view text, size_t position, size_t last_end) {
  const std::string_view rest = text.substr(position);
  if (rest.starts_with("//")) return std::min(text.find('\n', position), text.size());
  return rest.starts_with("/*") && position + 2 < last_end ? text.find("*/", position + 2) : 0;
}

STATUS_E ReadRegions(std::string_view text, std::vector<Region>* regions) {
  const char* fault = nullptr;
  size_t position = 0;
  const size_t last_end = text.rfind("*/") + 1;  // 0 when there is none
  size_t remark_end = 0;
  int64_t depth = 0;
  while (position < text.size() && !fault) {
    if (depth == 0 && position >= remark_end) {
      remark_end = EndOfForeignRemark(text, position, last_end);
    }
    const Token token = NextToken(text.substr(position));
    position += token.length;
    if (token.kind == Token::kOpen) {
      ++depth;
    } else if (token.kind == Token::kClose) {
      if (--depth < 0) fault = "no brace is open";
    } else if (token.kind != Token::kSkipped && depth == 0) {
      fault = AddToken(token, position <= remark_end, regions);
    }
  }
  if (!fault && (depth != 0 || regions->empty() || !regions->back().address)) {
    fault = "the file ends too soon";
  }
  if (!fault) return S_DONE;
  return RefuseLine(std::ranges::count(text.substr(0, position), '\n') + 1, fault);
}

std::string FirstWordIn(const std::string& name, const std::vector<std::string_view>& words,
                        std::string_view otherwise) {
  const auto word = std::ranges::find_if(
      words, [&](std::string_view word) { return name.find(word) != std::string::npos; });
  return std::string(word == words.end() ? otherwise : *word);
}

void UpdateGeneralSetting(std::string_view file_name, Layout* layout) {
  GeneralSetting& setting = layout->m_general_setting;
  setting.general = ToUpper(file_name);
  setting.config_version = "V0.0.0";
  setting.boot_channel = "MSDC_0";
  setting.platform = FirstWordIn(setting.general, ListBBChipNames(), "??");
  setting.storage = FirstWordIn(setting.general, {"EMMC", "NAND", "NOR", "SDMMC", "UFS"}, "NAND");
  if (setting.platform == "??") {
    FuncTrace(TraceKind::kError)
        .Print("%s is NOT included in chip support list!", setting.general.c_str());
  }
  FuncTrace().Print("Layout configuration file(%s), chip(%s), storage(%s)", setting.general.c_str(),
                    setting.platform.c_str(), setting.storage.c_str());
  layout->m_storage_type = QueryStorageEnumValue(setting.storage);
  layout->m_names_storage = setting.general.find(setting.storage) != std::string::npos;
  layout->m_bbchip_type = QueryBBChipEnumValue(setting.platform);
  layout->m_boot_channel = QueryBootChannelEnumValue(setting.boot_channel);
}

// `next` is null for the last.
RomFile GetRomInfo(const Region& region, const Region* next) {
  const RomCustPartInfo& custom = RomCustPartInfo::Instance();
  RomFile rom;
  rom.m_name = region.name;
  rom.m_begin_addr = rom.m_region_addr = *region.address;
  rom.m_part_id = kNoPart;
  rom.m_is_download = !region.Has("__NODL_");
  rom.m_is_reserved = region.IsReserved();
  rom.m_operation_type = custom.OperType(region.name);
  rom.m_rom_type = custom.DefaultType(region.name);
  rom.m_must_fit = rom.m_rom_type != SV5_BL_BIN;
  rom.m_boundary_check = region.name != "PRELOADER" && region.name != "DSP_BL" &&
                         !region.Has("_RSV") && next && !next->IsReserved();
  if (next && !rom.m_is_reserved) rom.m_partition_size = *next->address - *region.address;
  return rom;
}

}  // namespace

STATUS_E ParseScatterFile(std::string_view text, std::string_view file_name, const int* stop,
                          Layout* layout) {
  if (IsLoadStopped(stop)) return S_STOP;
  std::vector<Region> regions;
  const STATUS_E result = ReadRegions(text, &regions);
  if (result != S_DONE) return result;
  UpdateGeneralSetting(file_name, layout);
  for (const Region& region : regions) {
    if (IsLoadStopped(stop)) return S_STOP;
    layout->AddPartition(GetRomInfo(region, &region == &regions.back() ? nullptr : &region + 1));
    const uint32_t blocks = *region.address & 0xFFFF;
    if (region.Has("__NODL_RSV_OTP")) layout->m_otp_block_num = blocks;
    if (region.Has("__NODL_RSV_BMTPOOL") || region.Has("__NODL_BMTPOOL")) {
      layout->m_bmt_size_info = {.block_count = blocks, .block_size = 0, .size = blocks};
    }
  }
  layout->m_is_combo_nand = layout->m_bmt_size_info.size == 0;
  return S_DONE;
}

}  // namespace burnkit
