#include "velk/mmrf/dpd_pa_records.h"

static_assert(sizeof(MMRfLteDpdTpcV2) == 998);
static_assert(offsetof(MMRfLteDpdTpcV2, route_idx) == 2);
static_assert(offsetof(MMRfLteDpdTpcV2, path_select) == 4);
static_assert(offsetof(MMRfLteDpdTpcV2, paControlLevel) == 6);
static_assert(offsetof(MMRfLteDpdTpcV2, calRoomTempIdx) == 7);
static_assert(offsetof(MMRfLteDpdTpcV2, hysteresisStart0) == 8);
static_assert(offsetof(MMRfLteDpdTpcV2, hysteresisEnd0) == 10);
static_assert(offsetof(MMRfLteDpdTpcV2, hysteresisStart1) == 12);
static_assert(offsetof(MMRfLteDpdTpcV2, hysteresisEnd1) == 14);
static_assert(offsetof(MMRfLteDpdTpcV2, paMode) == 16);
static_assert(offsetof(MMRfLteDpdTpcV2, pRf) == 24);
static_assert(offsetof(MMRfLteDpdTpcV2, paGain) == 40);
static_assert(offsetof(MMRfLteDpdTpcV2, dc2dcLevel) == 56);
static_assert(offsetof(MMRfLteDpdTpcV2, vBiasDac) == 64);
static_assert(offsetof(MMRfLteDpdTpcV2, vm0) == 80);
static_assert(offsetof(MMRfLteDpdTpcV2, vm1) == 88);
static_assert(offsetof(MMRfLteDpdTpcV2, paGainSbWeight) == 96);
static_assert(offsetof(MMRfLteDpdTpcV2, dpd_pa_dpd_cal_done) == 816);
static_assert(offsetof(MMRfLteDpdTpcV2, dpd_tr) == 818);

static_assert(sizeof(MMRfLteDpdTpcV3) == 998);
static_assert(offsetof(MMRfLteDpdTpcV3, comp_route) == 2);
static_assert(offsetof(MMRfLteDpdTpcV3, paMode) == 16);
static_assert(offsetof(MMRfLteDpdTpcV3, paGainSbWeight) == 96);
static_assert(offsetof(MMRfLteDpdTpcV3, dpd_cal_done) == 816);
static_assert(offsetof(MMRfLteDpdTpcV3, dpd_tr) == 818);
static_assert(sizeof(MMRfLteDpdTpcV5) == 500);
static_assert(offsetof(MMRfLteDpdTpcV5, pRf) == 8);
static_assert(offsetof(MMRfLteDpdTpcV5, paGain) == 24);
static_assert(offsetof(MMRfLteDpdTpcV5, dc2dcLevel) == 40);
static_assert(offsetof(MMRfLteDpdTpcV5, paGainSbWeight) == 48);
static_assert(offsetof(MMRfLteDpdTpcV5, ulFrequency) == 288);
static_assert(offsetof(MMRfLteDpdTpcV5, dpd_cal_done) == 318);
static_assert(offsetof(MMRfLteDpdTpcV5, dpd_tr) == 320);

static_assert(sizeof(MMRfTestCmdSetLteDpdPaAndDpdFacCalAllOneRoute) == 9190);
static_assert(offsetof(MMRfTestCmdSetLteDpdPaAndDpdFacCalAllOneRoute, dpd_peer) == 998);
static_assert(offsetof(MMRfTestCmdSetLteDpdPaAndDpdFacCalAllOneRoute, dpd_peer.am_lut_subband) ==
              1510);
static_assert(offsetof(MMRfTestCmdSetLteDpdPaAndDpdFacCalAllOneRoute, dpd_peer.pm_lut_subband) ==
              5350);
static_assert(sizeof(ERfTestCmdSetDpdPaAndDpdFacCalAllOneRouteV3) == 5318);
static_assert(sizeof(ERfTestCmdSetDpdPaAndDpdFacCalAllOneRouteV5) == 5060);

static_assert(sizeof(MMRfWcdmaDpdTpcV2) == 276);
static_assert(offsetof(MMRfWcdmaDpdTpcV2, dpd_tr) == 4);
static_assert(offsetof(MMRfWcdmaDpdTpcV2, vga_comp_subband) == 34);
static_assert(offsetof(MMRfWcdmaDpdTpcV2, vga_comp_temperature) == 124);
static_assert(offsetof(MMRfWcdmaDpdTpcV2, tx_hysteresis) == 172);
static_assert(offsetof(MMRfWcdmaDpdTpcV2, octlev_num_section) == 180);
static_assert(offsetof(MMRfWcdmaDpdTpcV2, pa_phase_compensation) == 184);
static_assert(offsetof(MMRfWcdmaDpdTpcV2, pmu_level_handle) == 196);
static_assert(sizeof(MMRfWcdmaPmuLevel) == 10);
static_assert(offsetof(MMRfWcdmaPmuLevel, prf) == 1);
static_assert(offsetof(MMRfWcdmaPmuLevel, dc2dc_lvl) == 2);
static_assert(offsetof(MMRfWcdmaPmuLevel, vm1) == 3);
static_assert(offsetof(MMRfWcdmaPmuLevel, vm2) == 4);
static_assert(offsetof(MMRfWcdmaPmuLevel, vbias_dac) == 6);
static_assert(offsetof(MMRfWcdmaPmuLevel, pa_gain) == 8);
static_assert(sizeof(MMRfWcdmaDpdTpcV3) == 276);
static_assert(offsetof(MMRfWcdmaDpdTpcV3, dpd_cal_done) == 2);
static_assert(offsetof(MMRfWcdmaDpdTpcV3, dpd_tr) == 4);
static_assert(offsetof(MMRfWcdmaDpdTpcV3, pmu_level_handle) == 196);

static_assert(sizeof(MMRfTestCmdSetWcdmaDpdPaAndDpdFacCalAllOneBand) == 8468);
static_assert(offsetof(MMRfTestCmdSetWcdmaDpdPaAndDpdFacCalAllOneBand, dpd_peer) == 276);
static_assert(sizeof(URfTestCmdSetDpdPaAndDpdFacCalAllOneBandV3) == 4596);
static_assert(offsetof(URfTestCmdSetDpdPaAndDpdFacCalAllOneBandV3, dpd_peer) == 276);
static_assert(offsetof(URfTestCmdSetDpdPaAndDpdFacCalAllOneBandV3, dpd_peer.am_lut_subband) == 756);
static_assert(offsetof(URfTestCmdSetDpdPaAndDpdFacCalAllOneBandV3, dpd_peer.pm_lut_subband) ==
              2676);

static_assert(sizeof(MMRfC2kDpdTpcV3) == 2748);
static_assert(offsetof(MMRfC2kDpdTpcV3, paSection) == 2);
static_assert(offsetof(MMRfC2kDpdTpcV3, txHyst) == 98);
static_assert(offsetof(MMRfC2kDpdTpcV3, paPhaseComp) == 106);
static_assert(offsetof(MMRfC2kDpdTpcV3, aptDpdSwitchThd) == 112);
static_assert(offsetof(MMRfC2kDpdTpcV3, paGainComp.tempCelsius) == 116);
static_assert(offsetof(MMRfC2kDpdTpcV3, paGainComp.chanNum) == 124);
static_assert(offsetof(MMRfC2kDpdTpcV3, paGainComp.paGainComp) == 156);
static_assert(offsetof(MMRfC2kDpdTpcV3, paGainComp.dpdComm) == 2204);
static_assert(offsetof(MMRfC2kDpdTpcV3, paGainComp.dpdComm[0].PtarThTmp) == 2220);
static_assert(offsetof(MMRfC2kDpdTpcV3, paGainComp.dpdTr) == 2716);
static_assert(sizeof(C2kTestCmdSetDpdPaAndDpdFacCalAllOneBandV3) == 6844);
static_assert(offsetof(C2kTestCmdSetDpdPaAndDpdFacCalAllOneBandV3, dpd_peer) == 2748);
static_assert(offsetof(C2kTestCmdSetDpdPaAndDpdFacCalAllOneBandV3, dpd_peer.pm_lut_subband) ==
              4796);
