// Which calibrations a target's multi-mode radio supports.
#ifndef VELK_MMRF_CAPABILITY_H
#define VELK_MMRF_CAPABILITY_H

#include "velk/types.h"

// The sizes that the caller believes the two tables of the result to have, in bytes.
typedef struct MMRfTestCmdRfCapabilityReq {
  uint32_t capabilityItemsSize;
  uint32_t calibrationItemsSize;
} MMRfTestCmdRfCapabilityReq;

// A "ratmap" has one bit for each radio access technology; the others are flags or versions. What
// an older target doesn't tell is 0.
typedef struct MMRfCalibrationItems {
  uint32_t ratmap_cal_result_share_tadc;
  uint32_t ratmap_cal_result_share_afc;
  uint32_t ratmap_support_RfSelf_cal;
  uint32_t ratmap_support_RfSelf_cal_v2;
  uint32_t ratmap_support_dpd_cal;
  uint32_t ratmap_support_cim3_cal;
  uint32_t ratmap_support_et_cal;
  uint32_t ratmap_support_TAS;
  uint32_t ratmap_support_WM;
  uint32_t ratmap_support_tool_usage;
  uint32_t support_query_temp_info;
  uint32_t support_query_vpa_voltage_list;
  uint32_t support_RfSelf_test_analyzer;
  uint32_t support_et_cal_capability;
  uint32_t support_mmrf_afc_nvram;
  uint32_t ratmap_support_querying_tas_cfg;
  uint32_t support_force_trad_cal_apt;
  uint32_t ratmap_support_RfPostSelf_cal;
  uint32_t support_et_pa_labk_capability;
  uint32_t support_query_tms_data_status;
  uint32_t support_mmtst_record_for_cddc;
  uint32_t support_set_apt_pa_setting;
  uint32_t support_32kless;
  uint32_t xtal_info;
  uint32_t support_mm_cotms_setget;
  uint32_t support_mm_cotms_cal;
  uint32_t support_mipi_cw_setget;
  uint32_t support_mm_cmr_info;
  uint32_t support_RfSelf_cal_v7;
  uint32_t support_checksum_verify;
  uint32_t support_query_utas_cfg;
  uint32_t en_used_cc_num_info;
  uint32_t support_check_mipi_component;
  uint32_t support_txf_functionality;
  uint32_t support_mm_utas_query_cfg_v7;
  uint32_t support_en_srs_tx_cal;
  uint32_t support_95_before_lte_fhc;
  uint32_t afc_dac_intial_from_xtal_info;
  uint32_t afc_dac_range_info;
  uint32_t support_en_data_shared;
  uint32_t rfde_rx_calibration_gain_table_version;
  uint32_t fhc_get_temp_compensation_info;
  uint32_t serdes_test_verno;
  uint32_t support_query_tas_verify_list;
  uint32_t support_pa_bias_tuning_tool;
  uint32_t support_per_route_max_prf_query;
  uint32_t calibration_with_pa_pd_subband_initial_value;
  uint32_t write_high_low_temperature_section_ini_dc2dc_to_nvram;
  uint32_t route_size_extend;
  uint32_t support_query_wafer_info;
  uint32_t tst_dut_route_size_version;
  uint32_t support_mipi_cw_setget_v7;
  uint32_t support_en_dynamic_query_cfg;
  uint32_t query_ca_usage_by_comp;
  uint32_t et_samrt_char;
  uint32_t support_en_specific_route_single_rx;
  uint32_t support_en_set_emi_data_ref;
  uint32_t support_en_query_nsft_route_rel;
  uint32_t support_query_tms_degree_c;
  uint32_t support_bpi_data_setget_v7;
  uint32_t support_query_ca_linkage;
  uint32_t support_query_sensitivity_extend;
  uint32_t support_dpd_smart_char_v7;
  uint32_t support_gain_mode_extension;
  uint32_t support_bw_part_extension;
  uint32_t support_en_dynamic_query_cfg_v8;
  uint32_t support_rssi_ghl_v8;
  uint32_t support_fetch_tpc_info;
  uint32_t en_support_tpwo_set_get;
  uint32_t en_remove_tool_fhc_tpwo_calc;
  uint32_t support_query_cddc_info;
  uint32_t support_mipi_check_hw_info;
  uint32_t support_split_band_info;
  uint32_t support_functionality_check;
  uint32_t support_en_multi_cpl_cal;
  uint32_t support_dat_force;
  uint32_t support_etdpd_sc_init_deinit;
  uint32_t support_query_dpd_download_pattern_ver;
  uint32_t support_en_dynamic_query_cfg_v9;
  uint32_t support_get_set_hwid_swid_v9;
  uint32_t support_et_cal_log_v9;
  uint32_t support_phone_env;
  uint32_t reserved_1;
  uint32_t support_golden_cal_data_extension;
  uint32_t support_en_query_felg_and_scheme_tbl_info;
  uint32_t support_pd_gear_extension;
  uint32_t support_dynamic_query_bimap;
  uint32_t support_en_query_tx_power_offset_info;
  uint32_t support_atc_v2;
  uint32_t reserved_89;
  uint32_t reserved_90;
  uint32_t support_rx_gain_gear_full_cal;
  uint32_t support_fhc_optimal_ini_update;
  uint32_t support_mm_afc;
  uint32_t support_2d_temperature_comp;
  uint32_t reserved_95;
  uint32_t support_bypass_carkit;
  uint32_t support_dummy_waveform_version_info;
  uint32_t reserved_98;
  uint32_t support_en_tas_calibration;
  uint32_t support_notify_factory_event;
  uint32_t support_en_set_get_pcmax_custom_setting;
  uint32_t support_purify_rf_tuning_data;
  uint32_t reserved_103;
  uint32_t reserved_104;
  uint32_t support_et_temp_tuning_process;
  uint32_t support_rx_trigger_fhc;
  uint32_t support_rx_afc_cal;
  uint32_t reserved_108;
  uint32_t support_extra_band_info;
} MMRfCalibrationItems;

typedef struct MMRfTestCmdRfCapabilityCnf {
  uint32_t done;                // 1 when the target has answered
  uint32_t sizeFlags;           // 1: the target has told more, 2: the caller expects less, 4: more
  uint32_t capabilityItems[1];  // a dummy
  MMRfCalibrationItems calibrationItems;
} MMRfTestCmdRfCapabilityCnf;

// `request_length` is the size of the request; any other gives VELK_INVALID_ARGUMENTS. The first
// `response_length` bytes at `cnf` are cleared, and nothing is written behind them.
VELK_API VELK_RESULT VELK_MMRf_GetRfCapability(uint32_t ms_timeout,
                                               const MMRfTestCmdRfCapabilityReq* req,
                                               uint32_t request_length,
                                               MMRfTestCmdRfCapabilityCnf* cnf,
                                               uint32_t response_length);
VELK_API VELK_RESULT VELK_MMRf_GetRfCapability_r(int handle, uint32_t ms_timeout,
                                                 const MMRfTestCmdRfCapabilityReq* req,
                                                 uint32_t request_length,
                                                 MMRfTestCmdRfCapabilityCnf* cnf,
                                                 uint32_t response_length);

#endif
