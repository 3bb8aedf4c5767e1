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

constexpr ApBehaviour kBehaviours[] = {
    {ap_id::FT_EMMC_REQ, ap::FT_EMMC_OP_UNMOUNT, Structs<Unmount>},
};

}  // namespace

std::span<const ApBehaviour> ApStorageBehaviours() { return kBehaviours; }

}  // namespace simulator
