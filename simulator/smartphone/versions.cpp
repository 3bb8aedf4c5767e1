// Who it is.
#include "messages/ap/version.h"
#include "simulator/smartphone/behaviour.h"

namespace simulator {
namespace {

template <class Answer>
void Versions(Phone& phone, const ap::FT_VER_INFO_REQ&, Answer& answer) {
  CopyText(phone.ap.chip, answer.BB_CHIP);
  CopyText("E2", answer.ECO_VER);
  CopyText("2025/02/20 10:30", answer.SW_TIME);
  CopyText("AP_DSP_FW_1", answer.DSP_FW);
  CopyText("AP_DSP_PATCH_1", answer.DSP_PATCH);
  CopyText(phone.ap.software_version, answer.SW_VER);
  CopyText(phone.ap.hardware_version, answer.HW_VER);
  CopyText("AP_MELODY_1", answer.MELODY_VER);
  if constexpr (requires { answer.BUILD_DISP_ID; }) CopyText("simulated-1", answer.BUILD_DISP_ID);
}

void ChipCodes(Phone&, const ap::FT_CHIP_INFO_REQ&, ap::FT_CHIP_INFO_CNF& answer) {
  CopyText("F1", answer.code_func);
  CopyText("P800", answer.code_proj);
  CopyText("2508", answer.code_date);
  CopyText("FAB2", answer.code_fab);
}

// Any library will do.
void RequiredVersion(Phone&, const ap::FT_CHECK_VELK_VER_REQ& request,
                     ap::FT_CHECK_VELK_VER_CNF& answer) {
  answer.velk_ver_required_by_target = request.velk_ver_from_pc;
}

constexpr ApBehaviour kBehaviours[] = {
    {ap_id::FT_CHECK_VELK_VER_REQ, {}, Structs<RequiredVersion>},
    {ap_id::FT_VER_INFO_REQ, {}, Structs<Versions<ap::FT_VER_INFO_CNF>>},
    {ap_id::FT_VER_INFO_V2_REQ, {}, Structs<Versions<ap::FT_VER_INFO_V2_CNF>>},
    {ap_id::FT_VER_INFO_V2_Ex_REQ, {}, Structs<Versions<ap::FT_VER_INFO_V2_Ex_CNF>>},
    {ap_id::FT_CHIP_INFO_REQ, {}, Structs<ChipCodes>},
};

}  // namespace

std::span<const ApBehaviour> ApVersionBehaviours() { return kBehaviours; }

}  // namespace simulator
