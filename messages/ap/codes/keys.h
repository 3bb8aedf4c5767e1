// The operation codes of the commands that install keys.
#pragma once

#include <cstdint>

namespace ap {

// In FT_DRMKEY_INSTALL_REQ.
enum ApDrmKeyOperation : std::uint32_t {
  FT_DRMKEY_INSTALL_SET = 0,
  FT_DRMKEY_INSTALL_QUERY = 1,
  FT_DRMKEY_WRITE_MCID = 2,
  FT_DRMKEY_READ_MCID = 3,
  FT_DRMKEY_INSTALL_END = 4,
};

// In FT_HDCP_REQ.
enum ApHdcpOperation : std::uint32_t {
  HDCP_OP_INSTALL = 0,
  HDCP_END = 1,
};

// In FT_ATTESTATIONKEY_INSTALL_REQ.
enum ApAttestationKeyOperation : std::uint32_t {
  FT_ATTESTATIONKEY_INSTALL_SET = 0,
  FT_ATTESTATIONKEY_INSTALL_END = 1,
};

}  // namespace ap
