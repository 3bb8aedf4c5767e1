#include "BurnkitLib/images/bl_handle.h"

#include "BurnkitLib/host/byte_reader.h"
#include "BurnkitLib/host/copy_text.h"
#include "BurnkitLib/host/trace.h"
#include "BurnkitLib/images/gfh.h"

namespace burnkit {
namespace {

// Both take the file as filled up with zeros to whole words.
uint32_t PaddedLength(const FileLoadUnit& file) {
  return static_cast<uint32_t>((file.length() + 3) / 4 * 4);
}

uint32_t XorOfWords(const FileLoadUnit& file) {
  const std::span<const uint8_t> bytes = file.buffer();
  uint32_t sum = 0;
  for (size_t i = 0; i < bytes.size(); ++i) sum ^= uint32_t{bytes[i]} << (i % 4 * 8);
  return sum;
}

// It ends with its information block, that block's length, and its signature.
bool IsBootLoader(const FileLoadUnit& file) {
  const GFHFileInfo info(file.buffer());
  if (lib_gfh_check_image(info) != GFH_OK) return false;
  ByteReader reader(file.buffer());
  const uint32_t info_len = reader.U32(file.length() - info.m_sig_len - 4);
  if (reader.ok() && info_len <= file.length() - 4) return true;
  FuncTrace(TraceKind::kError)
      .Print("invalid BootLoader format!  BL(\"%s\"), m_flu.m_len(%lu)<(info_len(%u)+4) !",
             file.filepath().c_str(), file.length(), info_len);
  return false;
}

}  // namespace

STATUS_E BL_HANDLE::Load(const char* filepath) {
  FileLoadUnit file = m_flu;
  const STATUS_E result = filepath          ? file.Load(filepath, nullptr)
                          : file.IsLoaded() ? S_DONE
                                            : S_BKHND_FILE_IS_NOT_LOADED_YET;
  if (result != S_DONE) return result;
  if (!IsBootLoader(file)) return S_DL_INVALID_BOOTLOADER;
  m_flu = std::move(file);
  m_enable = true;
  return S_DONE;
}

STATUS_E BL_HANDLE::LoadExt(const char* filepath) {
  const std::string path = filepath ? filepath : "";
  FileLoadUnit file = m_flu_ext.Fresh();
  STATUS_E result = file.Load(path, nullptr);
  if (result == S_DONE && file.IsDLByPkg()) result = S_DL_INVALID_BOOTLOADER;  // none is so large
  if (result != S_DONE) {
    FuncTrace(TraceKind::kError)
        .Print("Load EXT_BLOADER fail!  ret(%d), EXT_BL(\"%s\")! ", result, path.c_str());
    return result;
  }
  m_flu_ext = std::move(file);
  Dump();
  return S_DONE;
}

void BL_HANDLE::SetCallback(const FileCallbacks& callbacks) {
  m_flu.SetCallback(callbacks);
  m_flu_ext.SetCallback(callbacks);
}

void BL_HANDLE::SetEnableAttr(uint32_t enable) {
  m_enable = enable == 1;
  Dump();
}

STATUS_E BL_HANDLE::IsReady(BL_INFO* info, bool check_if_updated) const {
  if (!m_enable) return S_DONE;
  if (!m_flu.IsLoaded()) return S_BKHND_FILE_IS_NOT_LOADED_YET;
  if (!check_if_updated || !m_flu.IsFileUpdated()) return S_DONE;
  FuncTrace(TraceKind::kWarning).Print("BL(\"%s\") has been updated!", m_flu.filepath().c_str());
  GetInfo(info);
  return S_BKHND_FILE_IS_UPDATED;
}

STATUS_E BL_HANDLE::GetInfo(BL_INFO* info) const {
  if (!info) return S_INVALID_ARGUMENTS;
  if (!m_flu.IsLoaded()) return S_BKHND_FILE_IS_NOT_LOADED_YET;
  *info = {};
  CopyText(m_flu.filepath(), info->m_filepath);
  info->m_filesize = PaddedLength(m_flu);
  info->m_chksum = XorOfWords(m_flu);
  CopyText(m_flu_ext.filepath(), info->m_ext_filepath);
  info->m_ext_filesize = PaddedLength(m_flu_ext);
  info->m_ext_chksum = XorOfWords(m_flu_ext);
  info->m_enable = m_enable;
  Dump();
  return S_DONE;
}

void BL_HANDLE::Dump() const {
  FuncTrace().Print("BL(\"%s\"), size(%u), m_chksum(0x%08X), m_enable(%s), EXT_BL(\"%s\")",
                    m_flu.filepath().c_str(), PaddedLength(m_flu), XorOfWords(m_flu),
                    m_enable ? "TRUE" : "FALSE", m_flu_ext.filepath().c_str());
}

}  // namespace burnkit
