// A boot loader and its extension that a caller keeps beside a layout, to ask about them. No
// download writes them.
#pragma once

#include "BurnkitLib/images/file_load_unit.h"
#include "burnkit/files.h"

namespace burnkit {

// A load that fails leaves it as it was. The layout's lock guards it.
class BL_HANDLE {
 public:
  // Without a path the file that it holds is checked and enabled again.
  STATUS_E Load(const char* filepath);
  STATUS_E LoadExt(const char* filepath);
  void Unload() { m_flu.Unload(); }
  void UnloadExt() { m_flu_ext.Unload(); }

  void SetCallback(const FileCallbacks& callbacks);
  void SetEnableAttr(uint32_t enable);
  // One that is disabled is ready. `info`, when given, tells of one that isn't.
  STATUS_E IsReady(BL_INFO* info, bool check_if_updated) const;
  STATUS_E GetInfo(BL_INFO* info) const;

 private:
  void Dump() const;

  FileLoadUnit m_flu, m_flu_ext;
  bool m_enable = false;
};

}  // namespace burnkit
