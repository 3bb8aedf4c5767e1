// The host's own check of a signed image.
#pragma once

#include "BurnkitLib/images/signed_image.h"
#include "BurnkitLib/security/auth_wrapper.h"

namespace burnkit {

// What the agent is shown of an image.
struct SecurityInfo {
  SignHeader header;
  std::vector<uint8_t> signature;
  std::vector<uint8_t> extensions;
};

// `file` is deciphered already. When its signature holds, it is its bare content from then on.
STATUS_E Secure_USB_Authenticate_Image(Auth_Wrapper& auth, FileLoadUnit* file, SecurityInfo* info);

}  // namespace burnkit
