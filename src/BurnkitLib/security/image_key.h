// The key of a download's enciphered images.
#pragma once

#include <optional>

#include "BurnkitLib/images/security_files.h"

namespace burnkit {

// That of the caller's handle (which may be null or empty), else of the target settings' key file,
// else their ImageKey. No part of it goes into a trace.
class ImageKey {
 public:
  explicit ImageKey(const IMGDEC_HANDLE* handle);

  // Makes an enciphered image the plain one, with a cipher of its own. *was_encrypted tells
  // whether it was; a key file may demand that.
  STATUS_E DecryptImage(FileLoadUnit* image, bool* was_encrypted) const;

 private:
  bool Take(const IMGDEC_HANDLE& handle);

  std::optional<IMGDEC_INFO> m_info;
};

}  // namespace burnkit
