#include "BurnkitLib/emi/bloader_info.h"

#include <cstdlib>

#include "BurnkitLib/host/byte_reader.h"
#include "BurnkitLib/host/trace.h"
#include "BurnkitLib/images/gfh.h"
#include "System/text.h"

namespace burnkit {
namespace {

constexpr std::string_view kIdentifier = "QBT_BLOADER_INFO_v";

std::string NameOf(const char* stem, int number, int unknown) {
  if (number == unknown) return stem + std::string("UNKNOWN");
  return number >= 0 && number < unknown ? sys::Format("%s%02d", stem, number) : "??";
}

// It stands in the first record of the versions that have one.
int CalcBloaderSubVer(std::span<const uint8_t> block, int version) {
  if (version < 8 || version > 10) return EMIBloaderInfo::kUnknownSubVersion;
  ByteReader reader(block);
  const uint32_t sub_version = reader.U32(version == 8 ? 224 : version == 9 ? 132 : 112);
  return reader.ok() ? static_cast<int>(sub_version) : EMIBloaderInfo::kUnknownSubVersion;
}

}  // namespace

// The image ends with the block, the block's length, and its signature.
EMIBloaderInfo ParseEMIInforFromBloaderBuff(const std::string& file,
                                            std::span<const uint8_t> image) {
  EMIBloaderInfo info;
  info.m_emi_cfg_file = file;
  const GFHFileInfo file_info(image);
  const uint32_t sig_len = lib_gfh_check_file_info(file_info) == GFH_OK ? file_info.m_sig_len : 0;
  ByteReader reader(image);
  const uint64_t end = image.size() - sig_len - 4;
  const uint32_t info_len = reader.U32(end);
  const std::span<const uint8_t> block = reader.Bytes(end - info_len, info_len);
  FuncTrace().Print("info_len(%u), sig_len(%u), sig_magic(4).", info_len, sig_len);
  if (!reader.ok() || info_len < EMIBloaderInfo::kHeaderSize) {
    FuncTrace(TraceKind::kError).Print("Invalid boot-loader info!");
    return info;
  }

  ByteReader header(block);
  info.m_emi_cfg_info_length = info_len;
  info.m_num_emi_settings = header.U32(108);
  info.m_records = image.subspan(end - info_len + EMIBloaderInfo::kHeaderSize);
  info.m_bloader_ver = std::atoi(header.Text(kIdentifier.size(), 9).c_str());
  if (header.Text(0, kIdentifier.size()) == kIdentifier) {
    info.m_bloader_sub_ver = CalcBloaderSubVer(block, info.m_bloader_ver);
  } else {
    FuncTrace(TraceKind::kError).Print("Invalid bootloader file!");
  }
  FuncTrace().Print(
      "m_bloader_ver(%s), m_bloader_sub_ver(%s), m_identifier(%s), m_version(%s), "
      "m_start_addr(0x%x), m_num_emi_settings(%u).",
      BloaderInfoVerToString(info.m_bloader_ver).c_str(),
      BloaderInfoSubVerToString(info.m_bloader_sub_ver).c_str(), header.Text(100, 8).c_str(),
      header.Text(88, 4).c_str(), header.U32(96), info.m_num_emi_settings);
  return info;
}

std::string BloaderInfoVerToString(int version) {
  return NameOf("QBT_BLOADER_INFO_VER_", version, EMIBloaderInfo::kUnknownVersion);
}

std::string BloaderInfoSubVerToString(int sub_version) {
  return NameOf("QBT_BLOADER_INFO_SUB_VER_", sub_version, EMIBloaderInfo::kUnknownSubVersion);
}

}  // namespace burnkit
