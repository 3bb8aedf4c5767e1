// Its flash memory.
#include "messages/ap/storage.h"

#include "messages/ap/codes/storage.h"
#include "simulator/smartphone/behaviour.h"

namespace simulator {
namespace {

void Unmount(Phone& phone, const ap::FT_EMMC_REQ&, ap::FT_EMMC_CNF& answer) {
  phone.ap.is_data_mounted = false;
  answer.result.unmount_cnf.status = 1;
}

void Clear(Phone& phone, const ap::FT_EMMC_REQ& request, ap::FT_EMMC_CNF& answer) {
  std::erase_if(phone.ap.files, [&](const auto& file) {
    return file.first.starts_with("/data/")
               ? request.type != ap::FT_EMMC_OP_FORMAT_TCARD
               : file.first.starts_with("/sdcard/") &&
                     request.type != ap::FT_EMMC_OP_CLEAR_WITHOUT_TCARD;
  });
  answer.result.clear_cnf.status = 1;
}

void Encryption(Phone& phone, const ap::FT_CRYPTFS_REQ& request, ap::FT_CRYPTFS_CNF& answer) {
  const ENCRYPTED_PASSWORD& told = request.cmd.vertifyt_req;
  switch (request.type) {
    case ap::FT_CRYPTFS_OP_QUERYSUPPORT:
      answer.result.query_support_cnf.support = 1;
      break;
    case ap::FT_CRYPTFS_OP_VERITIFY:
      answer.result.vertify_cnf.match_result =
          told.length == std::ssize(phone.ap.password) &&
          std::memcmp(told.pwd, phone.ap.password.data(), phone.ap.password.size()) == 0;
      break;
    case ap::FT_CRYPTFS_OP_SET_CFG:
      phone.ap.encryption_config = request.cmd.set_cfg_req.cfg;
      answer.result.set_cfg_cnf.set_cfg_result = 1;
      break;
    default:
      answer.result.get_cfg_cnf.get_cfg_result = phone.ap.encryption_config;
  }
}

constexpr ApBehaviour kBehaviours[] = {
    {ap_id::FT_EMMC_REQ, ap::FT_EMMC_OP_UNMOUNT, Structs<Unmount>},
    {ap_id::FT_EMMC_REQ, {}, Structs<Clear>},
    {ap_id::FT_CRYPTFS_REQ, {}, Structs<Encryption>},
};

}  // namespace

std::span<const ApBehaviour> ApStorageBehaviours() { return kBehaviours; }

}  // namespace simulator
