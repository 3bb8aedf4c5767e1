// The record of the key for protected video.
#include "ApVELK/NVRAM/Records/ap_codec.h"

namespace {

constexpr Codec<FILE_CUSTOM_HDCP_KEY_STRUCT> kHdcpKey{
    {.struct_name = "FILE_CUSTOM_HDCP_KEY_STRUCT", .says_ok = false}};

}  // namespace

VELK_RESULT SP_VELK_NVRAM_Compose_HDCP_r(int handle, const FILE_CUSTOM_HDCP_KEY_STRUCT* key,
                                         char* buf, int buf_len) {
  return kHdcpKey.Compose(OnAp(handle, __func__), key, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_Decompose_HDCP_r(int handle, FILE_CUSTOM_HDCP_KEY_STRUCT* key,
                                           const char* buf, int buf_len) {
  return kHdcpKey.Decompose(OnAp(handle, __func__), key, buf, buf_len);
}
