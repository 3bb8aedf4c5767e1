// The encryption of the phone's storage.
#include <algorithm>

#include "ApVELK/workflow.h"
#include "messages/ap/codes/storage.h"
#include "sp_velk/storage.h"

namespace {

constexpr std::uint8_t kSign = '0';  // of the questions

constexpr Message CryptCommand(ap::ApCryptfsOperation operation, const char* leaf = nullptr) {
  return ApCommand(ap_id::FT_CRYPTFS_REQ, ap_id::FT_CRYPTFS_CNF, operation, leaf);
}

constexpr ConfirmRoute kRoutes[] = {{ap_id::FT_CRYPTFS_CNF, "ENCRYPTED_Cnf", "type"}};

constexpr SupportRow kSupport[] = {
    {"SP_VELK_ENCRYPTED_Support", ap_id::FT_CRYPTFS_REQ, ap::FT_CRYPTFS_OP_QUERYSUPPORT}};

}  // namespace

extern const Family kApEncryption{
    .name = "the phone's encrypted storage", .ap = kRoutes, .support = kSupport};

VELK_RESULT SP_VELK_ENCRYPTED_Support_r(int handle, unsigned ms_timeout, uint8_t* support) {
  return Exchange(handle, __func__, CryptCommand(ap::FT_CRYPTFS_OP_QUERYSUPPORT, "CWFENCRSupport"))
      .Need(support)
      .Put("cmd.query_support_req.sign", kSign)
      .Wait(AtLeastMinimum(ms_timeout))
      .Get("result.query_support_cnf.support", support);
}

VELK_RESULT SP_VELK_ENCRYPTED_VertifyPwd_r(int handle, unsigned ms_timeout,
                                           const ENCRYPTED_PASSWORD* password,
                                           uint8_t* match_result) {
  const int length = password != nullptr ? std::max(password->length, 0) : 0;
  return Exchange(handle, __func__, CryptCommand(ap::FT_CRYPTFS_OP_VERITIFY, "CWFENCRVertifyPwd"))
      .Need(match_result)
      .Put("cmd.vertifyt_req", password, {First("pwd", length)})
      .Wait(AtLeastMinimum(ms_timeout))
      .Get("result.vertify_cnf.match_result", match_result);
}

VELK_RESULT SP_VELK_ENCRYPTED_SetConfig_r(int handle, unsigned ms_timeout, const uint8_t* config,
                                          uint8_t* set_result) {
  return Exchange(handle, __func__, CryptCommand(ap::FT_CRYPTFS_OP_SET_CFG, "CWFENCRSetConfig"))
      .Need(set_result)
      .Put("cmd.set_cfg_req.cfg", config)
      .Wait(AtLeastMinimum(ms_timeout))
      .Get("result.set_cfg_cnf.set_cfg_result", set_result);
}

VELK_RESULT SP_VELK_ENCRYPTED_GetConfig_r(int handle, unsigned ms_timeout, uint8_t* config) {
  return Exchange(handle, __func__, CryptCommand(ap::FT_CRYPTFS_OP_GET_CFG, "CWFENCRGetConfig"))
      .Need(config)
      .Put("cmd.get_cfg_req.sign", kSign)
      .Wait(AtLeastMinimum(ms_timeout))
      .Get("result.get_cfg_cnf.get_cfg_result", config);
}
