// Self-calibration, self-test and front end up to V5.
#include <memory>

#include "simulator/phone/mmrf_by_path.h"

namespace simulator::mmrf {
namespace {

// --- Self-calibration. It has two results in V1, and two in each stage of V2.

constexpr std::uint16_t kResults = 2;

std::string& SelfCalResult(Phone& phone, int stage, std::uint16_t index) {
  const std::string name =
      "self-calibration " + std::to_string(stage) + "." + std::to_string(index);
  return phone.mmrf_data.try_emplace(name, name).first->second;
}
std::string& SelfCalRecord(Phone& phone, std::uint16_t index) {
  return SelfCalResult(phone, -1, index);
}
std::uint16_t SizeOf(const std::string& bytes) { return static_cast<std::uint16_t>(bytes.size()); }

void Start(Call& call) {
  call.told.rfSelfKStatus = {call.asked.startRfSelfKparam.rat_idx, kResults, 0};
}

void TellLength(Call& call) {
  const auto [rat_idx, index] = call.asked.getRfSelfKparam;
  call.told.getRfSelfKResultLen = {rat_idx, index, SizeOf(SelfCalRecord(call.phone, index))};
}

void GetRecord(Call& call) {
  TellLength(call);
  call.reply = SelfCalRecord(call.phone, call.asked.getRfSelfKparam.lid_index);
}

void SetRecord(Call& call) {
  const auto& asked = call.asked.setRfSelfKparam;
  SelfCalRecord(call.phone, asked.lid_index) = call.data;
  call.told.setRfSelfKResult = {asked.rat_idx, asked.lid_index};
}

// Keys and debug information, which are empty.
void Describe(Call& call) {
  call.told.getRfSelfKStr = {call.asked.getRfSelfKStr.rat_idx, kResults};
}
void DescribeV2(Call& call) {
  const auto [rat_idx, stage] = call.asked.getRfSelfKStrV2;
  call.told.getRfSelfKStrV2 = {rat_idx, stage, 1, kResults};
  call.reply.resize(kResults * sizeof(MMRfSelfCalKeyV2));
}

void StartV2(Call& call) {
  const auto& asked = call.asked.startRfSelfKparamV2;
  call.told.rfSelfKStatusV2 = {asked.rat_idx, asked.self_k_stage, 1, kResults};
  MMRfTestResultStartRfSelfKV2_Pdu items{};
  for (std::uint16_t i = 0; i < kResults; ++i) {
    items.item_index[i] = i;
    items.item_size[i] = SizeOf(SelfCalResult(call.phone, asked.self_k_stage, i));
  }
  call.reply = Raw(items);
}

void GetItems(Call& call) {
  const auto& asked = call.asked.getRfSelfKparamV2;
  auto& told = call.told.getRfSelfKResultV2;
  told = {asked.rat_idx, asked.self_k_stage, 1, 0, {}, {}, {}};
  for (const std::uint16_t index : First(asked.item_index, asked.total_item_cnt)) {
    const std::string& item = SelfCalResult(call.phone, asked.self_k_stage, index);
    const std::size_t i = told.total_item_cnt++;
    told.item_index[i] = index;
    told.item_size[i] = SizeOf(item);
    told.mem_offset[i] = SizeOf(call.reply);
    call.reply += item;
  }
}

void SetItems(Call& call) {
  const auto& asked = call.asked.setRfSelfKparamV2;
  auto& told = call.told.setRfSelfKResultV2;
  told = {asked.rat_idx, asked.self_k_stage, 1, 0, {}};
  for (const std::uint16_t index : First(asked.item_index, asked.total_item_cnt)) {
    const std::size_t i = told.total_item_cnt++;
    told.item_index[i] = index;
    SelfCalResult(call.phone, asked.self_k_stage, index) =
        Part(call.data, asked.mem_offset[i], asked.item_size[i]);
  }
}

// --- Self-test

void Analyze(Call& call) {
  const auto report = std::make_unique<MMRfSelfTestPostResult>();
  report->opt_code = call.asked.startRfSelfTestAnalyzer.opt_code;
  report->opt_code2 = call.asked.startRfSelfTestAnalyzer.opt_code2;
  report->n_tone = report->n_gain = report->status = 1;
  call.reply = Raw(*report);
}

void GetTadc(Call& call) {
  constexpr std::int16_t kDegrees[] = {-20, -10, 5, 25, 40, 55, 70, 85};
  call.reply =
      Raw(kDegrees) + Part(call.phone.mmrf_data["TADC"], 0, sizeof(MMRfTestCmdSetTadcSetting));
}
void SetTadc(Call& call) { call.phone.mmrf_data["TADC"] = call.data; }

// --- The front end

void TellTasStates(Call& call) {
  call.told.getTasStateCfg = {call.asked.getTasStateCfg.rat_idx, 1, 1};
  call.reply = Raw(MMRfTasStateOfBand{1, 2, 0b11});
}

void TellTasStatesV5(Call& call) {
  call.told.getUtasStateCfg = {1};
  call.reply = Raw(MMRfTestCmdTasStateConfigV5_Entry_T{1, 0, 2, 1, {0, 1}, {1}});
}

void ForceTas(Call& call) { call.told.cfg_tas = {call.asked.cfg_tas.rat_idx}; }

void ForceApt(Call& call) {
  call.told.forceTradCalIntoAptMode = {call.asked.forceTradCalIntoAptMode.rat_idx, {{1}}};
}

void SetApt(Call& call) {
  const auto& [rat_idx, input] = call.asked.setAptPaSettingV2;
  call.told.setAptPaSettingV2 = {rat_idx, {{{input.erf_req.fe_route, 0}, 1}}};
}

void CheckComponents(Call& call) {
  call.told.check_mipi_component = {1, 1};
  call.reply = Raw(MMTST_CheckMipiComponentResult{0, 0, 15, 1, 1, 1});
}

void AccessRegister(Call& call) {
  auto words = RecordAt<modem::MMRfTestCmdGetSetMipiData>(call.data);
  MMRfMipiCodeWord& word = words.mipi[0].mipi_ctrl;
  std::string& value =
      call.phone.mmrf_data["MIPI " + Raw(word.port_sel) + Raw(word.usid) + Raw(word.addr)];
  if (words.mipi[0].w_r == 0) value = Raw(word.data1) + Raw(word.data2);
  word.data1 = RecordAt<std::uint32_t>(value);
  word.data2 = RecordAt<std::uint32_t>(value, sizeof word.data1);
  call.reply = Raw(words);
}

// Nothing in the entries of V7 tells a write from a read. They come back as they were sent.
void Mirror(Call& call) { call.reply = call.data; }

void AccessPins(Call& call) {
  auto pins = RecordAt<modem::MMRfTestCmd_GetSetBPIDATA_V7_ReqPdu>(call.data);
  for (auto& entry : pins.bpi) {
    if (entry.gpt_bpi_data_enable == 0) continue;
    std::string& value = call.phone.mmrf_data["BPI " + Raw(entry.die)];
    if (entry.w_r == 0) value = Raw(entry.data);
    entry.data = RecordAt<std::uint32_t>(value);
  }
  call.reply = Raw(pins);
}

void TellCarKits(Call& call) {
  call.told.queryCmrCnf = {1, {0, 1, {{1, "Main"}}}, {}, {}, {}, {}, {}, {}};
  call.told.queryCmrCnf.gl1d_cmr_indicator.count = 1;
  call.reply = Raw(MMRfCarKitOfBand{1, 1, 1, 1});
}

constexpr Command kCommands[] = {
    {MMRF_TEST_CMD_START_RF_SELF_CAL, ByPath<Start>},
    {MMRF_TEST_CMD_GET_RF_SELF_CAL_RESULT, ByPath<GetRecord>},
    {MMRF_TEST_CMD_SET_RF_SELF_CAL_RESULT, ByPath<SetRecord>},
    {MMRF_TEST_CMD_GET_RF_SELF_CAL_RESULT_LEN, ByPath<TellLength>},
    {MMRF_TEST_CMD_GET_RF_SELF_CAL_DBG_INFO, ByPath<Describe>},
    {MMRF_TEST_CMD_GET_RF_SELF_CAL_RESULT_KEY, ByPath<Describe>},
    {MMRF_TEST_CMD_START_RF_SELF_CAL_V2, ByPath<StartV2>},
    {MMRF_TEST_CMD_GET_RF_SELF_CAL_RESULT_V2, ByPath<GetItems>},
    {MMRF_TEST_CMD_SET_RF_SELF_CAL_RESULT_V2, ByPath<SetItems>},
    {MMRF_TEST_CMD_GET_RF_SELF_CAL_DBG_INFO_V2, ByPath<DescribeV2>},
    {MMRF_TEST_CMD_GET_RF_SELF_CAL_RESULT_KEY_V2, ByPath<DescribeV2>},

    {MMRF_TEST_CMD_START_RF_SELF_TEST_ANALYZER, ByPath<Analyze>},
    {MMRF_TEST_CMD_GET_TADC_SETTING, ByPath<GetTadc>},
    {MMRF_TEST_CMD_SET_TADC_SETTING, ByPath<SetTadc>},

    {MMRF_TEST_CMD_FORCE_TAS, ByPath<ForceTas>},
    {MMRF_TEST_CMD_GET_TAS_STATE_CFG, ByPath<TellTasStates>},
    {MMRF_TEST_CMD_GET_TAS_STATE_CFG_V5, ByPath<TellTasStatesV5>},
    {MMRF_TEST_CMD_FORCE_TRAD_CAL_INTO_APT_MODE, ByPath<ForceApt>},
    {MMRF_TEST_CMD_SET_APT_PA_SETTING, ByPath<SetApt>},
    {MMRF_TEST_CMD_CHECK_MIPI_COMPONENT, ByPath<CheckComponents>},
    {MMRF_TEST_CMD_GET_SET_MIPI_CW, ByPath<AccessRegister>},
    {MMRF_TEST_CMD_GET_SET_MIPI_CW_V7, ByPath<Mirror>},
    {MMRF_TEST_CMD_GET_SET_BPI_DATA_V7, ByPath<AccessPins>},
    {MMRF_TEST_CMD_QUERY_CMR_INFO, ByPath<TellCarKits>},
};

}  // namespace

std::span<const Command> FrontEndCommands() { return kCommands; }

}  // namespace simulator::mmrf
