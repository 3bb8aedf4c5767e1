#include "BurnkitLib/images/security_files.h"

#include <algorithm>
#include <cstring>
#include <optional>
#include <sstream>

#include "BurnkitLib/host/byte_reader.h"
#include "BurnkitLib/host/copy_text.h"
#include "BurnkitLib/host/trace.h"
#include "BurnkitLib/images/gfh.h"
#include "CommonUtility/ini_lines.h"
#include "System/text.h"

namespace burnkit {
namespace {

constexpr uint64_t kNameSize = 31;
constexpr uint64_t kKeySize = 32;

template <class Handle, class Info>
STATUS_E CheckReady(const char* kind, const Handle& handle, Info* info, bool check_if_updated) {
  STATUS_E result = S_DONE;
  if (!handle.m_flu.IsLoaded()) {
    result = S_BKHND_FILE_IS_NOT_LOADED_YET;
  } else if (check_if_updated && handle.m_flu.IsFileUpdated()) {
    VelkTrace(TraceKind::kWarning)
        .Print("%s_HANDLE(%p)::IsReady(): %s(\"%s\") has been updated!", kind, &handle, kind,
               handle.m_flu.filepath().c_str());
    result = S_BKHND_FILE_IS_UPDATED;
  }
  if (result != S_DONE && info) handle.GetInfo(info);
  return result;
}

STATUS_E FillFileInfo(const FileLoadUnit& file, AUTH_INFO* info) {
  if (!info) return S_INVALID_ARGUMENTS;
  *info = {};
  if (!file.IsLoaded()) return S_BKHND_FILE_IS_NOT_LOADED_YET;
  CopyText(file.filepath(), info->m_filepath);
  info->m_load_from_buf = file.filepath().empty();
  if (info->m_load_from_buf) {
    info->m_buf = file.buffer().data();
    info->m_buf_len = static_cast<uint32_t>(file.buffer().size());
  }
  return S_DONE;
}

void DumpFile(const char* kind, const void* handle, const FileLoadUnit& file) {
  const std::span<const uint8_t> bytes = file.buffer();
  VelkTrace().Print("%s_HANDLE(%p):     %s(\"%s\"): m_buf(%p), m_len(0x%08zX)=%zu. ", kind, handle,
                    kind, file.filepath().c_str(), bytes.data(), bytes.size(), bytes.size());
}

struct AuthRecord {
  uint32_t version;
  std::string custom_name;
};

// The older files begin with the place of their record.
std::optional<AuthRecord> ParsePlainAuth(std::span<const uint8_t> file) {
  constexpr uint64_t kRecordSize = 1072;
  ByteReader reader(file);
  ByteReader record(reader.Bytes(reader.U32(0), kRecordSize));
  const uint32_t version = record.U32(0);
  if (!reader.ok() || version != 1) return std::nullopt;
  return AuthRecord{version, record.Text(4, kNameSize)};
}

std::optional<AuthRecord> ParseSignedAuth(std::span<const uint8_t> file) {
  constexpr uint64_t kRecordSize = 1944;
  constexpr uint64_t kRecordOffset = 56;
  const GFHFileInfo info(file);
  if (lib_gfh_check_auth(info, FindGFHBlock(file, GFH_TOOL_AUTH_v1)) != GFH_OK ||
      info.m_file_ver != 1) {
    return std::nullopt;
  }
  ByteReader reader(file);
  ByteReader record(reader.Bytes(kRecordOffset, kRecordSize));
  if (!reader.ok()) return std::nullopt;
  return AuthRecord{record.U8(3), record.Text(8, kNameSize)};
}

// "FORCE_DEC = TRUE" and "CUSTOM_AES_256 = <32 characters>", in any order.
struct ImgDecConfig {
  std::optional<std::string> key;
  std::optional<bool> force;
};

// The value behind a name, with or without blanks around its "=". Empty when the file ends before.
std::string ReadValue(std::string_view name, std::istream& text) {
  std::string value(name.substr(std::min(name.find('='), name.size())));
  if (value.empty()) text >> value;
  // Any other word counts as "=", too.
  value.erase(0, value.starts_with('=') ? value.find_first_not_of('=') : value.npos);
  if (value.empty()) text >> value;
  return value;
}

std::optional<bool> ReadForce(const std::string& value) {
  const bool is_forced = value.starts_with("TRUE");
  if (!is_forced && !value.starts_with("FALSE")) {
    // Not the value itself: in a line that lacks one, it is a word of the key's line.
    VelkTrace(TraceKind::kError).Print("IMGDEC_HANDLE: Invalid FORCE_DEC parameter");
    return std::nullopt;
  }
  VelkTrace().Print("IMGDEC_HANDLE: FORCE_DEC (\"%x\")", is_forced);
  return is_forced;
}

std::optional<std::string> ReadKey(const std::string& value) {
  if (value.size() < kKeySize) {
    VelkTrace(TraceKind::kError)
        .Print("IMGDEC_HANDLE: Invalid AES KEY size (%zu > '%zu')", kKeySize, value.size());
    return std::nullopt;
  }
  VelkTrace().Print("IMGDEC_HANDLE: a key is stored");
  return value.substr(0, kKeySize);
}

// Nothing when something in it is wrong.
std::optional<ImgDecConfig> ParseImgDecConfig(std::span<const uint8_t> file) {
  std::string content(file.begin(), file.end());
  content.resize(content.find_last_not_of('\xFF') + 1);  // what filled it up to an even length
  std::istringstream text(InUtf8(content));
  ImgDecConfig config;
  for (std::string name; text >> name;) {
    if (name.starts_with('#') || name.starts_with(';') || name.starts_with("//")) {
      std::getline(text, name);
      continue;
    }
    const bool is_force = name.starts_with("FORCE_DEC");
    const bool is_key = name.starts_with("CUSTOM_AES_256") || name.starts_with("CUSTOM_AES_128");
    if (sys::IsMisspelling(name.substr(0, name.find('=')), "FORCE_DEC")) {
      // Passed over, it would let plain images through.
      VelkTrace(TraceKind::kError).Print("IMGDEC_HANDLE: \"%s\" is not FORCE_DEC", name.c_str());
      return std::nullopt;
    }
    if (!is_force && !is_key) continue;
    const std::string value = ReadValue(name, text);
    if (value.empty()) break;
    if (is_force) config.force = ReadForce(value);
    if (is_key) config.key = ReadKey(value);
    if (is_force ? !config.force.has_value() : !config.key.has_value()) return std::nullopt;
  }
  return config;
}

}  // namespace

STATUS_E AUTH_HANDLE::Load(const char* filepath) {
  FileLoadUnit file = m_flu.Fresh();
  const STATUS_E result = file.Load(filepath ? filepath : "", nullptr);
  return result == S_DONE ? Take(file) : result;
}

STATUS_E AUTH_HANDLE::LoadBuf(std::span<const uint8_t> buffer) {
  FileLoadUnit file = m_flu.Fresh();
  file.LoadBuf(buffer);
  return Take(file);
}

STATUS_E AUTH_HANDLE::Take(const FileLoadUnit& file) {
  const bool is_signed = !FindGFHBlock(file.buffer(), GFH_FILE_INFO).empty();
  const auto record = is_signed ? ParseSignedAuth(file.buffer()) : ParsePlainAuth(file.buffer());
  if (!record) {
    FuncTrace(TraceKind::kError)
        .Print("invalid AUTH file format of \"%s\" !!!", file.filepath().c_str());
    return S_INVALID_AUTH_FILE;
  }
  m_flu = file;
  m_version = record->version;
  m_secure_custom_name = record->custom_name;
  Dump();
  return S_DONE;
}

void AUTH_HANDLE::Dump() const {
  VelkTrace().Print(
      "AUTH_HANDLE(%p):     AUTH_INFO={ m_version(%u), m_secure_custom_name(\"%s\") }. ", this,
      m_version, m_secure_custom_name.c_str());
  DumpFile("AUTH", this, m_flu);
}

STATUS_E AUTH_HANDLE::IsReady(AUTH_INFO* info, bool check_if_updated) const {
  return CheckReady("AUTH", *this, info, check_if_updated);
}

STATUS_E AUTH_HANDLE::GetInfo(AUTH_INFO* info) const {
  const STATUS_E result = FillFileInfo(m_flu, info);
  if (result != S_DONE) return result;
  info->m_version = m_version;
  CopyText(m_secure_custom_name, info->m_secure_custom_name);
  return S_DONE;
}

STATUS_E SCERT_HANDLE::Load(const char* filepath) {
  FileLoadUnit file = m_flu.Fresh();
  const STATUS_E result = file.Load(filepath ? filepath : "", nullptr);
  if (result != S_DONE) return result;
  m_flu = file;
  Dump();
  return S_DONE;
}

void SCERT_HANDLE::Dump() const { DumpFile("SCERT", this, m_flu); }

STATUS_E SCERT_HANDLE::LoadBuf(std::span<const uint8_t> buffer) {
  m_flu.LoadBuf(buffer);
  return S_DONE;
}

STATUS_E SCERT_HANDLE::IsReady(SCERT_INFO* info, bool check_if_updated) const {
  return CheckReady("SCERT", *this, info, check_if_updated);
}

STATUS_E SCERT_HANDLE::GetInfo(SCERT_INFO* info) const { return FillFileInfo(m_flu, info); }

STATUS_E IMGDEC_HANDLE::Load(const char* filepath) {
  FileLoadUnit file;
  const STATUS_E result = file.Load(filepath ? filepath : "", nullptr);
  if (result != S_DONE) return result;
  const auto config = ParseImgDecConfig(file.buffer());
  if (!config) {
    FuncTrace(TraceKind::kError).Print("invalid IMGDEC file format of \"%s\" !!!", filepath);
    return S_INVALID_IMGDEC_CFG;
  }
  m_flu = file;
  if (config->force) m_force_dec = *config->force;
  if (config->key) std::memcpy(m_aes_key, config->key->data(), kKeySize);
  return S_DONE;
}

void IMGDEC_HANDLE::Unload() {
  m_flu.Unload();
  std::ranges::fill(m_aes_key, uint8_t{0});
  m_force_dec = false;
}

STATUS_E IMGDEC_HANDLE::IsReady(IMGDEC_INFO* info, bool check_if_updated) const {
  return CheckReady("IMGDEC", *this, info, check_if_updated);
}

STATUS_E IMGDEC_HANDLE::GetInfo(IMGDEC_INFO* info) const {
  if (!info) return S_INVALID_ARGUMENTS;
  *info = {};
  if (!m_flu.IsLoaded()) return S_BKHND_FILE_IS_NOT_LOADED_YET;
  std::ranges::copy(m_aes_key, info->m_aes_key);
  info->m_force_dec = m_force_dec;
  return S_DONE;
}

}  // namespace burnkit
