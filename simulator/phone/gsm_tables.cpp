// The GSM radio keeps the calibration tables and settings that it gets, and tells them again.
#include <algorithm>
#include <bit>

#include "simulator/frames/protocols.h"
#include "simulator/phone/gsm.h"
#include "simulator/phone/nvram.h"

namespace simulator {
namespace {

using modem::RfTablesHeader;
using modem::RfTablesResult;

constexpr std::uint8_t kOk = 1;  // as a status, and as the result of a table

// Tables of one type are known by their bits.
template <class Table>
RfTablesResult Write(GsmCall& call, const char* kind, const RfTablesHeader& header, unsigned bits) {
  // The tables of the set bits lie packed from header.offset, lowest bit first. With a mask of
  // 0x0F0F and a bitmap of 0x0105, bits 0, 2 and 8 remain, and their tables are read at offset,
  // offset + sizeof(Table) and offset + 2 * sizeof(Table).
  std::size_t offset = header.offset;
  // bits &= bits - 1 clears the lowest set bit, and countr_zero gives the number of that bit as
  // the table's place. The loop so runs once for each table, and not at all without bits.
  for (bits &= header.bitmap; bits != 0; bits &= bits - 1, offset += sizeof(Table)) {
    call.Keep(kind, std::countr_zero(bits), call.Data<Table>(offset));
  }
  // The request's own count and bitmap are told back, not what the mask left of them.
  return {header.count, header.bitmap};
}

// The reverse of Write: appends the stored tables of the wanted bits, lowest first, and returns
// the header that leads to them. Bits outside the mask are missing from its count and its bitmap.
template <class Table>
RfTablesHeader Read(GsmCall& call, const char* kind, std::uint16_t bitmap, unsigned bits) {
  bits &= bitmap;
  // This must come before the loop, which clears the bits and makes call.told longer. The offset
  // is where the first table is about to begin, and bits of 0x0105 give a count of 3.
  const RfTablesHeader header{static_cast<std::uint16_t>(std::popcount(bits)),
                              static_cast<std::uint16_t>(call.told.size()),
                              static_cast<std::uint16_t>(bits)};
  for (; bits != 0; bits &= bits - 1) call.Append(call.Stored<Table>(kind, std::countr_zero(bits)));
  return header;
}

// Marks every table as good, whether or not the command named it. It is a template because the
// confirms of set and get are different types that share the names of these members.
template <class Results>
void TellTxResults(Results* told) {
  std::ranges::fill(told->type1_ramptable_result, kOk);
  std::ranges::fill(told->type2_epsk_interramptable_result, kOk);
  std::ranges::fill(told->type3_txpc_result, kOk);
  told->type4_epskpa_result = kOk;
}

template <class Results>
void TellRxResults(Results* told) {
  std::ranges::fill(told->type1_rxpathloss_result, kOk);
  std::ranges::fill(told->type2_wcoef_result, kOk);
}

// Bits 0 to 3 and 8 to 11, then bits 8 to 11 alone, then bits 0 and 8. A type needs the same mask
// in its Write and its Read, or a table could be kept that can't be read again.
constexpr unsigned kTwoGroupsOfFour = 0x0F0F, kSecondFour = 0x0F00, kTwoGroups = 0x0101;

// ramp is the name that the ramp tables are kept under, and Ramp their layout, so both must be
// paired as in ReadTx. Plain and wide ramps are kept apart, but the inter-ramp, TXPC and PA tables
// are shared: setting them with either command changes what both get commands tell.
template <class Ramp>
void WriteTx(GsmCall& call, const char* ramp) {
  const auto& asked = call.request.param.setTxData;
  auto& told = call.confirm.param.setTxData;
  told.set_txdata_cnf_status = kOk;
  told.type1_result = Write<Ramp>(call, ramp, asked.type1_ramptable, kTwoGroupsOfFour);
  told.type2_result = Write<RfTestEpskInterRampTable>(call, "inter-ramp",
                                                      asked.type2_epskinterramp_table, kSecondFour);
  told.type3_result = Write<RfTestTxpc>(call, "TXPC", asked.type3_txpc, kTwoGroups);
  // The mask of 1 leaves a single table, at place 0.
  told.type4_result = Write<RfTestEpskPa>(call, "PA", asked.type4_epskpa, 1);
  TellTxResults(&told);
}

template <class Ramp>
void ReadTx(GsmCall& call, const char* ramp) {
  const auto& asked = call.request.param.getTxData;
  auto& told = call.confirm.param.getTxData;
  told.get_txdata_cnf_status = kOk;
  // The four Reads append to the same call.told, and each takes its offset from what is there by
  // then. If it was empty, two ramp tables and one inter-ramp table put the TXPC tables at 2 *
  // sizeof(Ramp) + sizeof(RfTestEpskInterRampTable).
  told.type1_ramptable_data =
      Read<Ramp>(call, ramp, asked.type1_ramptable_bitmap, kTwoGroupsOfFour);
  told.type2_epsk_interramptable_data = Read<RfTestEpskInterRampTable>(
      call, "inter-ramp", asked.type2_epsk_interramptable_bitmap, kSecondFour);
  told.type3_txpc_data = Read<RfTestTxpc>(call, "TXPC", asked.type3_txpc_bitmap, kTwoGroups);
  told.type4_epskpa_data = Read<RfTestEpskPa>(call, "PA", asked.type4_epskpa_bitmap, 1);
  TellTxResults(&told);
}

// Works as WriteTx does, with two types of tables. The names they are kept under must be the same
// as in ReadRx.
void WriteRx(GsmCall& call) {
  const auto& asked = call.request.param.setRxDataV5;
  auto& told = call.confirm.param.setRxDataV5;
  told.set_rxdata_cnf_status = kOk;
  told.type1_result = Write<SetGetRxPathLossEntryType1>(call, "path loss V5",
                                                        asked.type1_rxpathloss, kTwoGroupsOfFour);
  told.type2_result = Write<WcoefType2>(call, "weights V5", asked.type2_wcoef, kTwoGroups);
  TellRxResults(&told);
}

// The request has just bitmaps. Read makes the headers with count and offset from them.
void ReadRx(GsmCall& call) {
  const auto& asked = call.request.param.getRxDataV5;
  auto& told = call.confirm.param.getRxDataV5;
  told.get_rxdata_cnf_status = kOk;
  told.type1_rxpathloss_data = Read<SetGetRxPathLossEntryType1>(
      call, "path loss V5", asked.type1_rxpathloss_bitmap, kTwoGroupsOfFour);
  told.type2_wcoef_data =
      Read<WcoefType2>(call, "weights V5", asked.type2_wcoef_bitmap, kTwoGroups);
  TellRxResults(&told);
}

// One that is all of the data. Its verdict is a status, which is 0 already.
template <class Table>
void WholeTable(GsmCall& call, const char* kind, GsmOperation write) {
  // Serves both commands of a pair: write is the one that stores, and whatever else comes here is
  // answered with the stored table. A set appends nothing.
  if (call.request.type == write) return call.Keep(kind, 0, call.Data<Table>());
  call.Append(call.Stored<Table>(kind));
}

// Into the record that a backup takes.
void StorePathLosses(GsmCall& call) {
  constexpr Phone::Record kRecord{5, 1};
  const auto losses = call.Data<RfTestCmdSetGetRxPathLoss>();
  std::string bytes;
  for (const auto& band : losses.rx_pathloss) {
    // An entry becomes its max_arfcn through Little16, one byte of path_loss_H and a zero byte,
    // band after band in the order of the request.
    for (const RfRxPathLossEntry& loss : band) {
      bytes += Little16(loss.max_arfcn) + static_cast<char>(loss.path_loss_H) + '\0';
    }
  }
  std::string* const record = FindRecord(call.phone(), kRecord);
  // Overwrites the start of the record and leaves what lies behind. Without such a record nothing
  // is written here, and the command is answered just the same.
  if (record) record->replace(0, bytes.size(), bytes);
}

template <class Config, class Told>
void Baseband(GsmCall& call, GsmOperation write, const Config& asked, Told* told) {
  // The write command is the place that a config is kept at, so a get must pass the command of its
  // set. Keeping comes first, so that a set tells back the config it has just brought.
  if (call.request.type == write) call.Keep("baseband", write, asked);
  *told = {1, call.Stored<Config>("baseband", write)};
}

// Only the host's NVRAM database knows how long this record is.
std::string& Coefficients(GsmCall& call) { return call.Table("coefficients", 0, 1024); }

// One point for each band, at the level that is heard.
void TellPoints(GsmCall& call) {
  RfTestResultCalInfoAllBandV5 info{};
  for (RfCalInfoBandV5& band : info.GSM_Band_Info) {
    band.seq_num = 1;
    // Default, lower and upper level are the same, -480 in 1/8 dBm, which narrows the range to
    // that one level.
    band.dlpow_default[0] = band.dlpow_lbound[0] = band.dlpow_hbound[0] = kReceivedLevel;
  }
  call.Append(info);
}

template <class Request>
std::size_t PlaceOf(const Request& offset) {
  // Two places for each band: band 3 has 6, and 7 with EPSK. The comparison makes any flag but 0
  // count as 1, so that it can't reach the places of the next band.
  return 2u * offset.band + (offset.is_epsk != 0);
}

}  // namespace

// For a command that isn't here it returns false and leaves call unchanged, so that TestGsm can go
// on to the lists. What a set keeps is found again by its name and place, so both commands of a
// pair have to use the same ones.
bool AnswerGsmTables(GsmCall& call) {
  const auto& asked = call.request.param;
  auto& told = call.confirm.param;
  switch (call.request.type) {
    case RF_TEST_CMD_SET_TXDATA:
      WriteTx<RfTestRampTable>(call, "ramp");
      break;
    case RF_TEST_CMD_GET_TXDATA:
      ReadTx<RfTestRampTable>(call, "ramp");
      break;
    case RF_TEST_CMD_SET_TXDATA_WIDE_TEMP:
      WriteTx<RfTestRampTableWideTemp>(call, "wide ramp");
      break;
    case RF_TEST_CMD_GET_TXDATA_WIDE_TEMP:
      ReadTx<RfTestRampTableWideTemp>(call, "wide ramp");
      break;
    case RF_TEST_CMD_SET_RX_DATA_V5:
      WriteRx(call);
      break;
    case RF_TEST_CMD_GET_RX_DATA_V5:
      ReadRx(call);
      break;
    case RF_TEST_CMD_SET_RX_PATH_LOSS:
      // The record is written just when the request says so, but the fall-through keeps the table
      // for the get command either way. WholeTable compares the type with the set command, so a
      // get that enters below stores nothing.
      if (asked.is_uplate_to_NVRAM) StorePathLosses(call);
      [[fallthrough]];
    case RF_TEST_CMD_GET_RX_PATH_LOSS:
      WholeTable<RfTestCmdSetGetRxPathLoss>(call, "path loss", RF_TEST_CMD_SET_RX_PATH_LOSS);
      break;
    case RF_TEST_CMD_SET_RX_PATH_LOSS_V3:
    case RF_TEST_CMD_GET_RX_PATH_LOSS_V3:
      WholeTable<RfTestCmdSetGetRxPathLossV3>(call, "path loss V3",
                                              RF_TEST_CMD_SET_RX_PATH_LOSS_V3);
      break;
    case RF_TEST_CMD_SET_WCOEF:
    case RF_TEST_CMD_GET_WCOEF:
      WholeTable<RfTestSetGetWcoefPdu>(call, "weights", RF_TEST_CMD_SET_WCOEF);
      break;
    case RF_TEST_CMD_SET_GMSK_WANTED_TX_POWR_V8:
    case RF_TEST_CMD_GET_GMSK_WANTED_TX_POWR_V8:
      WholeTable<RfTestCmdGetGmskWantedPowerV8>(call, "powers",
                                                RF_TEST_CMD_SET_GMSK_WANTED_TX_POWR_V8);
      // WholeTable leaves param alone, and the verdict of this pair is an ok of 1, not a status of
      // 0.
      told.ok = 1;
      break;
    case RF_TEST_CMD_SET_SPECIALCOEF:
      // Coefficients() gives the kept string itself, not a copy, so this assignment is what stores
      // the data.
      Coefficients(call) = call.data;
      told.ok = 1;
      break;
    case RF_TEST_CMD_GET_SPECIALCOEF:
      call.told = Coefficients(call);
      break;
    case RF_TEST_CMD_GET_CALIBRATION_INFO_FOR_RXD_V5:
      TellPoints(call);
      told.ok = 1;
      break;
    case RF_TEST_CMD_SET_TPO_VALUE:
      // Keeps a finished confirm rather than the request, so that the get command can copy it
      // whole.
      call.Keep("offset", PlaceOf(asked.setTpo), RfGetTpo_Cnf{1, asked.setTpo.power_offset});
      break;
    case RF_TEST_CMD_GET_TPO_VALUE:
      told.getTpo = call.Stored<RfGetTpo_Cnf>("offset", PlaceOf(asked.getTpo));
      // Set here as well, so that the verdict doesn't depend on an earlier set command.
      told.getTpo.ok = 1;
      break;
    case RF_TEST_CMD_SET_TPO_VALUE_V5:
      call.Keep(
          "offset V5", PlaceOf(asked.setTpoV5),
          RfGetTpo_V5_Cnf{1, asked.setTpoV5.power_apcdac_offset, asked.setTpoV5.power_db_offset});
      break;
    case RF_TEST_CMD_GET_TPO_VALUE_V5:
      told.getTpoV5 = call.Stored<RfGetTpo_V5_Cnf>("offset V5", PlaceOf(asked.getTpoV5));
      told.getTpoV5.ok = 1;
      break;
    case RF_TEST_CMD_SET_AFC_DAC_OFFSET:
      call.Keep("AFC offsets", 0, asked.set_afc_offset_req);
      told.ok = 1;
      break;
    case RF_TEST_CMD_GET_AFC_DAC_OFFSET:
      // Just the offsets are taken from what is stored, and the verdict is set on its own.
      std::ranges::copy(call.Stored<RF_GET_AFC_DAC_OFFSET_CNF_T>("AFC offsets").afc_offset,
                        told.afc_result.afc_offset);
      told.afc_result.ok = 1;
      break;
    case RF_TEST_CMD_SET_BBTXCFG2:
    case RF_TEST_CMD_GET_BBTXCFG2:
      Baseband(call, RF_TEST_CMD_SET_BBTXCFG2, asked.BBTxCfg2, &told.BBTxCfg2);
      break;
    case RF_TEST_CMD_SET_BBTXCFG3:
    case RF_TEST_CMD_GET_BBTXCFG3:
      Baseband(call, RF_TEST_CMD_SET_BBTXCFG3, asked.BBTxCfg3, &told.BBTxCfg3);
      break;
    case RF_TEST_CMD_SET_BBTXCFG4:
    case RF_TEST_CMD_GET_BBTXCFG4:
      Baseband(call, RF_TEST_CMD_SET_BBTXCFG4, asked.BBTxCfg4, &told.BBTxCfg4);
      break;
    // CFG5 and CFG6 use the BBTxCfg4 members, both for what is asked and what is told. Their
    // configs still don't mix, as Baseband keeps each under its own write command.
    case RF_TEST_CMD_SET_BBTXCFG5:
    case RF_TEST_CMD_GET_BBTXCFG5:
      Baseband(call, RF_TEST_CMD_SET_BBTXCFG5, asked.BBTxCfg4, &told.BBTxCfg4);
      break;
    case RF_TEST_CMD_SET_BBTXCFG6:
    case RF_TEST_CMD_GET_BBTXCFG6:
      Baseband(call, RF_TEST_CMD_SET_BBTXCFG6, asked.BBTxCfg4, &told.BBTxCfg4);
      break;
    default:
      return false;
  }
  return true;
}

}  // namespace simulator
