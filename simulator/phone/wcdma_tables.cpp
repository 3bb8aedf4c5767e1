// The WCDMA radio keeps the calibration data that it gets, band by band, and tells them again.
#include <algorithm>
#include <span>

#include "simulator/phone/wcdma.h"

namespace simulator {
namespace {

template <class Record>
Record StoredFor(WcdmaCall& call, const char* kind, std::uint8_t band, std::uint8_t path = 0) {
  auto record = call.Stored<Record>(kind, band | path << 8);
  record.band = band;
  return record;
}

template <class Record>
void Write(WcdmaCall& call, const char* kind, std::size_t offset, std::size_t count) {
  for (std::size_t i = 0; i < count; ++i) {
    const auto record = call.Data<Record>(offset + i * sizeof(Record));
    call.Keep(kind, record.band, record);
  }
}

// Answers how many records it has told, and their bytes.
template <class Record>
std::pair<std::uint8_t, std::uint16_t> Read(WcdmaCall& call, const char* kind,
                                            std::span<const std::uint8_t> bands,
                                            std::size_t count) {
  bands = bands.first(std::min(count, bands.size()));
  for (const std::uint8_t band : bands) call.Append(StoredFor<Record>(call, kind, band));
  return {bands.size(), bands.size() * sizeof(Record)};
}

template <class PathLoss>
constexpr const char* kMain = std::is_same_v<PathLoss, URfPathlossV7> ? "main V7" : "main";
template <class PathLoss>
constexpr const char* kDiversity =
    std::is_same_v<PathLoss, URfPathlossV7> ? "diversity V7" : "diversity";

template <class PathLoss>
void WriteBands(WcdmaCall& call) {
  const modem::URfSetCalDataParam& asked = call.request.param.set_cal_data_v3;  // alike in all
  Write<PathLoss>(call, kMain<PathLoss>, asked.rxm_offset, asked.rxm_count);
  Write<PathLoss>(call, kDiversity<PathLoss>, asked.rxd_offset, asked.rxd_count);
  Write<URfTestTXDataItem>(call, "TX", asked.tx_offset, asked.tx_count);
  call.confirm.param.set_cal_data_v3.ok = 1;
}

template <class PathLoss, class Request>
void ReadBands(WcdmaCall& call, const Request& asked) {
  modem::URfGetCalDataResult& told = call.confirm.param.get_cal_data_v3;  // alike in all
  told.ok = 1;
  std::tie(told.rxm_count, told.rxd_offset) =
      Read<PathLoss>(call, kMain<PathLoss>, asked.rxm_cal_band, asked.rxm_band_num);
  std::tie(told.rxd_count, told.tx_offset) =
      Read<PathLoss>(call, kDiversity<PathLoss>, asked.rxd_cal_band, asked.rxd_band_num);
  told.tx_count = Read<URfTestTXDataItem>(call, "TX", asked.tx_cal_band, asked.tx_band_num).first;
}

struct MipiWords {
  std::uint16_t power_level_num, code_word_num;
  std::uint32_t words[16 * 16];
};

}  // namespace

bool AnswerWcdmaTables(WcdmaCall& call) {
  const auto& asked = call.request.param;
  auto& told = call.confirm.param;
  switch (call.request.type) {
    case URF_TEST_CMD_SET_RXTX_CALIBRATION_DATA_V3:
    case URF_TEST_CMD_SET_RXTX_CALIBRATION_DATA_V5:
      WriteBands<URfPathlossV3>(call);
      break;
    case URF_TEST_CMD_SET_RXTX_CALIBRATION_DATA_V7:
      WriteBands<URfPathlossV7>(call);
      break;
    case URF_TEST_CMD_GET_RXTX_CALIBRATION_DATA_V3:
      ReadBands<URfPathlossV3>(call, asked.get_cal_data_v3);
      break;
    case URF_TEST_CMD_GET_RXTX_CALIBRATION_DATA_V5:
      ReadBands<URfPathlossV3>(call, asked.get_cal_data_v5);
      break;
    case URF_TEST_CMD_GET_RXTX_CALIBRATION_DATA_V7:
      ReadBands<URfPathlossV7>(call, asked.get_cal_data_v7);
      break;
    case URF_TEST_CMD_SET_RX_PATH_LOSS: {
      const auto item = call.Data<URfTestCmdSetRxPathLoss>();
      call.Keep("path loss", item.band | item.rxAntPath << 8, item.pathlossDataEx);
      break;
    }
    case URF_TEST_CMD_GET_RX_PATH_LOSS:
      call.Append(call.Stored<URfPathlossDataEx>(
          "path loss", asked.getRxPathLossParam.band | asked.getRxPathLossParam.rxAntPath << 8));
      break;
    case URF_TEST_CMD_SET_RX_CALIBRATION_DATA: {
      const auto item = call.Data<URfTestPathlossItem>();
      call.Keep("RX", item.band | item.rxantpath << 8, item);
      told.calDataProcessResult.ok = 1;
      break;
    }
    case URF_TEST_CMD_GET_RX_CALIBRATION_DATA: {
      const auto item = call.Data<URfTestPathlossItem>();
      call.Append(StoredFor<URfTestPathlossItem>(call, "RX", item.band, item.rxantpath));
      told.calDataProcessResult.ok = 1;
      break;
    }
    case URF_TEST_CMD_SET_TX_CALIBRATION_DATA:
      Write<URfTestTXDataItem>(call, "TX", 0, 1);
      told.calDataProcessResult.ok = 1;
      break;
    case URF_TEST_CMD_GET_TX_CALIBRATION_DATA:
      call.Append(StoredFor<URfTestTXDataItem>(call, "TX", call.Data<URfTestTXDataItem>().band));
      told.calDataProcessResult.ok = 1;
      break;
    case URF_TEST_CMD_SET_RF_MIPI_CODEWORD: {
      MipiWords mipi{asked.set_mipi_cw_param.power_level_num,
                     asked.set_mipi_cw_param.code_word_num};
      call.data.copy(reinterpret_cast<char*>(mipi.words), sizeof mipi.words);
      call.Keep("MIPI", asked.set_mipi_cw_param.rf_band_idx, mipi);
      told.ok = 1;
      break;
    }
    case URF_TEST_CMD_GET_RF_MIPI_CODEWORD: {
      const auto mipi = call.Stored<MipiWords>("MIPI", asked.rf_band_idx);
      told.get_mipi_cw_param = {1, mipi.power_level_num, mipi.code_word_num};
      call.told = RadioCall::Bytes(mipi.words)
                      .substr(0, sizeof mipi.words[0] * mipi.power_level_num * mipi.code_word_num);
      break;
    }
    case URF_TEST_CMD_SET_TX_POWER_OFFSET_V5:
      call.Keep("offset", asked.setTxPowerOffsetv5.band,
                URfTestResultGetTxPowerOffsetV5{0, asked.setTxPowerOffsetv5.offset});
      told.ok = 1;
      break;
    case URF_TEST_CMD_GET_TX_POWER_OFFSET_V5:
      told.getTxPowerOffsetv5 =
          StoredFor<URfTestResultGetTxPowerOffsetV5>(call, "offset", asked.getTxPowerOffsetv5.band);
      break;
    default:
      return false;
  }
  return true;
}

}  // namespace simulator
