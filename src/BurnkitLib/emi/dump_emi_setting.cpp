#include "BurnkitLib/emi/dump_emi_setting.h"

#include <algorithm>
#include <optional>
#include <sstream>
#include <vector>

#include "BurnkitLib/emi/records.h"
#include "BurnkitLib/host/byte_reader.h"
#include "BurnkitLib/host/trace.h"
#include "System/text.h"

namespace burnkit {
namespace {

enum Form {
  kWord,    // eight digits
  kType,    // two at least
  kNumber,  // as many as it needs
  kByte,    // one byte, in eight digits
  kText,    // "name[n]" is one line with n bytes
};

// Fields that follow each other, their names with blanks between them. "name[n]" is an array.
struct Fields {
  size_t offset;
  const char* names;
  Form form = kWord;
  const char* separator = " : 0x";
  const char* view = "";  // before each name
};

constexpr Fields View(size_t offset, const char* view, const char* names) {
  return {offset, names, kWord, " : 0x", view};
}

using Table = std::vector<Fields>;

Table operator+(Table first, const Table& second) {
  first.insert(first.end(), second.begin(), second.end());
  return first;
}

// --- What several versions share, by where it begins.

// Without m_emi_gend.
Table EmiRegisters(size_t at) {
  return {
      {at,
       "m_emi_coni m_emi_drva m_emi_drvb m_emi_conj m_emi_conk m_emi_conl m_emi_iocl m_emi_gena"},
      {at + 36, "m_emi_drct m_emi_ppct m_emi_slct m_emi_abct m_emi_dutb"}};
}

Table DramcRegisters(size_t at, const char* test_separator = " : 0x") {
  return {{at,
           "m_emi_cona m_dramc_dvctl0 m_dramc_dvctl1 m_dramc_dle m_dramc_actim m_dramc_gddr3ctl "
           "m_dramc_conf1 m_dramc_ddr2ctl"},
          {at + 32, "m_dramc_test2_3", kWord, test_separator},
          {at + 36,
           "m_dramc_conf2 m_dramc_pd_ctrl m_dramc_padctl3 m_dramc_dqodly m_dramc_addr_output_dly "
           "m_dramc_clk_output_dly"}};
}

Table DdrViews(size_t at, const char* more_of_ddr2 = "") {
  return {View(at, "ddr1.", "m_mode m_ext_mode"),
          View(at, "ddr2.", "m_mode1 m_mode2 m_mode3 m_mode10 m_mode63"),
          View(at + 20, "ddr2.", more_of_ddr2),
          View(at, "ddr3.", "m_mode0 m_mode1 m_mode2 m_mode3")};
}

constexpr char kModeRegisters[] =
    "m_mode_reg_1 m_mode_reg_2 m_mode_reg_3 m_mode_reg_5 m_mode_reg_10 m_mode_reg_63";

Table LpDdr1(size_t at) {
  return {View(at + 4, "lp_ddr1.", "m_ext_mode_reg"), View(at, "lp_ddr1.", "m_mode_reg")};
}

Table LpDdr2And3(size_t at) {
  return {View(at, "lp_ddr2.", kModeRegisters), View(at, "lp_ddr3.", kModeRegisters)};
}

Table FlatViews(size_t at, const char* pc_ddr3) {
  return {View(at, "LPDDR2_MODE_REG_", "1 2 3 5 10 63"), View(at, "DDR1_", "MODE_REG EXT_MODE_REG"),
          View(at, "PCDDR3_MODE_REG", pc_ddr3), View(at, "LPDDR3_MODE_REG_", "1 2 3 5 10 63")};
}

// --- The versions

struct Dumper {
  const char* name;
  std::vector<int> versions;  // 801 is version 8 with sub-version 1
  Table fields;
};

std::vector<Dumper> OlderDumpers() {
  const Table head8 = {{0, "m_type", kType}, {4, "m_id[12]", kText, " : "}};
  return {
      {"DumpEMI_SETTINGS_v06", {6}, Table{{0, "m_nand_id", kNumber, ": 0x"}} + EmiRegisters(4)},
      {"DumpEMI_SETTINGS_v07",
       {7},
       Table{{0, "m_nand_id", kNumber}} + EmiRegisters(4) + Table{{60, "m_emi_conn"}}},
      {"DumpEMI_SETTINGS_v08", {8}, head8 + DramcRegisters(16) + DdrViews(116)},
      {"DumpEMI_SETTINGS_v0801",
       {801},
       head8 + DramcRegisters(16, " : x") +
           Table{{76, "DRAM_RANK_SIZE[4]"},
                 {100, "m_emmc_fw_version[8]", kByte},
                 {108, "m_id_length m_bloader_sub_version"}} +
           DdrViews(116)},
      {"DumpEMI_SETTINGS_v09",
       {9},
       Table{{0, "m_type", kType},
             {4, "m_id[12]", kText},
             {16, "m_id_number", kNumber},
             {20, "m_bloader_sub_version", kNumber, " : "}} +
           EmiRegisters(24) + Table{{80, "m_emi_conn"}}},
      {"DumpEMI_SETTINGS_v1001",
       {10},
       Table{{4, "m_type", kType},
             {16, "m_id[16]", kText},
             {8, "m_id_length"},
             {12, "m_fw_id_length", kWord, ": 0x"},
             {32, "m_emmc_fw_version[8]", kText}} +
           DramcRegisters(40) + Table{{100, "m_dramc_actim1 m_dramc_misctl0"}, {124, "m_mmd"}} +
           DdrViews(160, "m_vender_id")},
      {"DumpEMI_SETTINGS_v11",
       {11},
       {{0, "m_type", kType},
        {4, "m_id[16]", kText, " : "},
        {20, "m_id_length m_emi_freq m_emi_drva m_emi_drvb"},
        View(36, "m_emi_odl",
             "a_value b_value c_value d_value e_value f_value g_value h_value i_value j_value "
             "k_value l_value m_value n_value"),
        View(92, "m_emi_",
             "coni_value conj_value conk_value conl_value conn_value duta_value dutb_value "
             "dutc_value duca_value ducb_value duce_value iocl_value gend_value"),
        {144, "m_dram_rank_size[2]"},
        {160, "m_reserved[2]"}}},
  };
}

std::vector<Dumper> NewerDumpers() {
  const Table head = {{4, "m_type", kType},   {16, "m_id[16]", kText, " : "},
                      {8, "m_id_length"},     {32, "m_emmc_fw_version[8]", kText, " : "},
                      {12, "m_fw_id_length"}, {40, "m_emi_cona_val"}};
  const Table v12 =
      head +
      Table{View(44, "m_dramc_",
                 "drvctl0_val drvctl1_val actim_val gddr3ctl1_val conf1_val ddr2ctl_val "
                 "test2_3_val conf2_val pd_ctrl_val padctl3_val dqodly_val addr_output_dly "
                 "clk_output_dly actim1_val misctl0_val actim05t_val"),
            {108, "m_dram_rank_size[4]"}} +
      LpDdr1(164) + LpDdr2And3(164);
  const Table v15 =
      head +
      Table{View(44, "m_dramc_",
                 "drvctl0_val actim_val gddr3ctl1_val conf1_val ddr2ctl_val test2_3_val conf2_val "
                 "pd_ctrl_val actim1_val misctl0_val actim05t_val"),
            {96, "m_dram_rank_size[4]"}} +
      LpDdr1(152);
  const Table head20 = {{4, "type", kType},   {16, "id[16]", kText, " : "},
                        {8, "id_length"},     {32, "fw_id[8]", kText, " : "},
                        {12, "fw_id_length"}, {40, "EMI_CONA_VAL"}};
  return {
      {"DumpEMI_SETTINGS_v12", {12}, v12 + Table{View(164, "pc_ddr3.m_mode_reg_", "1 2 3 5")}},
      {"DumpEMI_SETTINGS_v13", {13, 16, 18}, v12 + Table{View(164, "pc_ddr3.", kModeRegisters)}},
      {"DumpEMI_SETTINGS_v15", {15}, v15 + LpDdr2And3(152)},
      {"DumpEMI_SETTINGS_v17",
       {17, 19},
       v15 + Table{View(152, "pc_ddr3.m_mode_reg_", "0 1 2 3")} + LpDdr2And3(152)},
      {"DumpEMI_SETTINGS_v20",
       {20, 21},
       head20 +
           Table{View(44, "DRAMC_",
                      "DRVCTL0_VAL DRVCTL1_VAL ACTIM_VAL GDDR3CTL1_VAL CONF1_VAL DDR2CTL_VAL "
                      "TEST2_3_VAL CONF2_VAL PD_CTRL_VAL PADCTL3_VAL DQODLY_VAL ADDR_OUTPUT_DLY "
                      "CLK_OUTPUT_DLY ACTIM1_VAL MISCTL0_VAL ACTIM05T_VAL"),
                 {108, "DRAM_RANK_SIZE[4]"}} +
           FlatViews(164, "0 1 2 3 4 5")},
      {"DumpEMI_SETTINGS_v22",
       {22},
       head20 +
           Table{{44, "EMI_CONH_VAL"},
                 View(48, "DRAMC_",
                      "ACTIM_VAL GDDR3CTL1_VAL CONF1_VAL DDR2CTL_VAL TEST2_3_VAL CONF2_VAL "
                      "PD_CTRL_VAL ACTIM1_VAL MISCTL0_VAL ACTIM05T_VAL RKCFG_VAL TEST2_4_VAL"),
                 {96, "DRAM_RANK_SIZE[4]"}} +
           FlatViews(152, "0 1 2 3")},
      {"DumpEMI_SETTINGS_v23",
       {23},
       head20 + Table{{44, "EMI_CONH_VAL DRAMC_ACTIME_UNION[13] DRAM_RANK_SIZE[4]"}}},
  };
}

constexpr int kFirstNewerVersion = 12;

std::optional<Dumper> CreateDumpEMISetting(int version, int sub_version) {
  const int wanted = version == 8 && sub_version == 1 ? 801 : version;
  for (Dumper& dumper : version < kFirstNewerVersion ? OlderDumpers() : NewerDumpers()) {
    if (std::ranges::count(dumper.versions, wanted) != 0) return std::move(dumper);
  }
  return std::nullopt;
}

void AppendLines(const Fields& fields, const char* indent, ByteReader record, std::string* text) {
  const auto line = [&](const std::string& name, const std::string& value) {
    *text += indent + (fields.view + name) + fields.separator + value + '\n';
  };
  const int digits = fields.form == kType ? 2 : fields.form == kNumber ? 1 : 8;
  size_t offset = fields.offset;
  std::istringstream names(fields.names);
  for (std::string word; names >> word;) {
    const std::string name = word.substr(0, word.find('['));
    const size_t count = name == word ? 1 : std::stoul(word.substr(name.size() + 1));
    if (fields.form == kText) {
      line(name, BytesToHexString(record.Bytes(offset, count)));
      continue;
    }
    for (size_t i = 0; i < count; ++i, offset += fields.form == kByte ? 1 : 4) {
      line(name == word ? name : sys::Format("%s[%zu]", name.c_str(), i),
           sys::Format("%0*X", digits,
                       fields.form == kByte ? record.U8(offset) : record.U32(offset)));
    }
  }
}

}  // namespace

std::string BytesToHexString(std::span<const uint8_t> bytes) {
  std::string text;
  for (const uint8_t byte : bytes) text += sys::Format("%02X", byte);
  return text;
}

std::string EMISettingText(const EMI_SETTINGS& record, int version, int sub_version) {
  const std::optional<Dumper> dumper = CreateDumpEMISetting(version, sub_version);
  if (!dumper) return "";
  std::string text;
  for (const Fields& fields : dumper->fields) {
    AppendLines(fields, version < kFirstNewerVersion ? "\t\t\t" : "\t\t\t ",
                ByteReader(BytesOf(record)), &text);
  }
  return text;
}

void DumpEMISetting(const EMI_SETTINGS& record, int version, int sub_version) {
  const std::optional<Dumper> dumper = CreateDumpEMISetting(version, sub_version);
  if (dumper) {
    VelkTrace(TraceKind::kDebug)
        .Print("%s::Dump(): \n %s", dumper->name,
               EMISettingText(record, version, sub_version).c_str());
  } else {
    FuncTrace(TraceKind::kError)
        .Print("%s, %s is NOT supported!", BloaderInfoVerToString(version).c_str(),
               BloaderInfoSubVerToString(sub_version).c_str());
  }
}

STATUS_E CheckToDumpEMISetting(STATUS_E status, const EMIBloaderInfo& info,
                               const DRAM_SETTING& setting) {
  if (status != S_DONE) {
    FuncTrace(TraceKind::kError).Print("Get DRAM EMI failed!");
  } else {
    DumpEMISetting(setting.emi_setting, setting.m_version, info.m_bloader_sub_ver);
  }
  return status;
}

}  // namespace burnkit
