// The commands of sp_velk/wifi.h.
#include <algorithm>

#include "ApVELK/WiFi/wifi.h"
#include "CommonUtility/hex_dump.h"
#include "VelkHandle/handle_table.h"
#include "VelkHandle/raw_bytes.h"
#include "sp_velk/wifi.h"

namespace {

constexpr std::size_t kDataArea = 2304, kLongestCalibration = 448, kIgnored = SIZE_MAX;

constexpr WifiOperation kWriteNvram{ap::AP_FT_WIFI_TYPE_WRITE_NVRAM, "CWFWIFI"};
constexpr WifiOperation kReadNvram{ap::AP_FT_WIFI_TYPE_READ_NVRAM, "CWFWIFI"};
constexpr WifiOperation kOpen{ap::AP_FT_WIFI_OP_OPEN, "CWFWIFIOpen", 0, kIgnored};
constexpr WifiOperation kClose{ap::AP_FT_WIFI_OP_CLOSE, "CWFWIFIClose", 0, kIgnored};
constexpr WifiOperation kScript{ap::AP_FT_WIFI_OP_SCRIPT, "CWFWIFISendScript", sizeof(WIFI_SCRIPT),
                                kDataArea};
constexpr WifiOperation kPathLoss{ap::AP_FT_WIFI_OP_PL_CALIBRATION, "CWFWIFIPLCalibration",
                                  kLongestCalibration, kLongestWifiRecord - 1};
constexpr WifiOperation kAfc{ap::AP_FT_WIFI_OP_AFC, "CWFWIFIAFCCalibration", kLongestCalibration,
                             kDataArea};
constexpr WifiOperation kSetCalIdx{ap::AP_FT_WIFI_CMD_SET_CHIP_IDX, "CWFWIFISetCalIdx",
                                   sizeof(std::uint32_t), kIgnored};
constexpr WifiOperation kChipInfo{ap::AP_FT_WIFI_CMD_QUERY_CHIP_INFO, "CWFWIFIQueryChipInfo", 0,
                                  kLongestWifiRecord - 1};

enum AfcCommand : std::uint32_t {
  kAfcCalibration = 0,
  kC0C1 = 1,
  kStorage = 2,
  kFrequencyError = 6
};

constexpr std::size_t kNvramHead = 8;  // the length and the parameter

template <class Record>
VELK_RESULT Ask(const CVELKFunLogSentry& call, const WifiOperation& operation, unsigned ms_timeout,
                std::string_view record, Record* cnf, std::size_t offset = 0) {
  std::string answer;
  const VELK_RESULT result = SendWifiRecord(call, operation, ms_timeout, record, &answer);
  if (result == VELK_SUCCESS) *cnf = PaddedAt<Record>(answer, offset);
  return result;
}

template <class Request, class Confirm>
VELK_RESULT AskAfc(int handle, const char* function, AfcCommand command, unsigned ms_timeout,
                   const Request* req, Confirm* cnf) {
  constexpr std::size_t kRecordSize = 36;
  return WifiCall(handle, function, req && cnf, [&](const CVELKFunLogSentry& call) {
    call.trace().Info().Print("m_req.cmd_id: %d ", command);
    std::string m_req = WifiWords({command}).append(RawSource(req).bytes);
    m_req.resize(kRecordSize);
    *cnf = {};
    return Ask(call, kAfc, ms_timeout, m_req, cnf, sizeof command);
  });
}

VELK_RESULT CheckAccess(const CVELKFunLogSentry& call, const WifiOperation& operation,
                        const NVRAM_ACCESS_STRUCT& access) {
  if (access.data != nullptr)
    return CheckWifiRecordLength(call, operation, kNvramHead + access.dataLen);
  call.trace().Error().Print("Not buffer allocated outside!");
  return VELK_FAILED;
}

void TraceData(const CVELKFunLogSentry& call, const void* data, std::size_t length) {
  if (const auto line = call.trace().Info()) {
    line.Print("%s(): dataBuf(%p), dataLen(0x%zx)\n%s", call.function(), data, length,
               PortableHexDumpToString(data, length).c_str());
  }
}

VELK_RESULT TakeNvramData(const CVELKFunLogSentry& call, std::string_view answer,
                          NVRAM_ACCESS_STRUCT* access) {
  const std::uint32_t length = PaddedAt(answer, 0);
  if (kNvramHead + length != answer.size()) {
    call.trace().Error().Print("Read NVRAM length fail!dataLen: 0x%x, buffer size: 0x%zx - 0x%zx",
                               length, answer.size(), kNvramHead);
    access->dataLen = length;
    return VELK_FAILED;
  }
  access->dataLen = std::min(access->dataLen, length);
  access->parameter = PaddedAt(answer, sizeof length);
  answer.copy(reinterpret_cast<char*>(access->data), access->dataLen, kNvramHead);
  TraceData(call, access->data, access->dataLen);
  return VELK_SUCCESS;
}

}  // namespace

VELK_RESULT SP_VELK_WIFI_OPEN_r(int handle, unsigned ms_timeout) {
  return SendWifiRecord({handle, __func__}, kOpen, ms_timeout, {}, nullptr);
}

VELK_RESULT SP_VELK_WIFI_CLOSE_r(int handle, unsigned ms_timeout) {
  return SendWifiRecord({handle, __func__}, kClose, ms_timeout, {}, nullptr);
}

VELK_RESULT SP_VELK_WiFi_SendScript_r(int handle, unsigned ms_timeout, const WIFI_SCRIPT* req,
                                      WIFI_SCRIPT* cnf) {
  return WifiCall(handle, __func__, req && cnf, [&](const CVELKFunLogSentry& call) {
    return Ask(call, kScript, ms_timeout, RawSource(req).bytes, cnf);
  });
}

VELK_RESULT SP_VELK_WIFI_Query_Chip_Info_r(int handle, unsigned ms_timeout,
                                           WIFI_QUERY_DEVICE* cnf) {
  return WifiCall(handle, __func__, cnf != nullptr, [&](const CVELKFunLogSentry& call) {
    return Ask(call, kChipInfo, ms_timeout, {}, cnf);
  });
}

VELK_RESULT SP_VELK_WiFi_WriteNVRAM_r(int handle, unsigned ms_timeout,
                                      const NVRAM_ACCESS_STRUCT* access) {
  return WifiCall(handle, __func__, access != nullptr, [&](const CVELKFunLogSentry& call) {
    if (const VELK_RESULT result = CheckAccess(call, kWriteNvram, *access)) return result;
    std::string record = WifiWords({access->dataLen, access->parameter});
    record.append(access->data, access->data + access->dataLen);
    TraceData(call, record.data(), record.size());
    return SendWifiRecord(call, kWriteNvram, ms_timeout, record, nullptr);
  });
}

VELK_RESULT SP_VELK_WiFi_ReadNVRAM_r(int handle, unsigned ms_timeout, NVRAM_ACCESS_STRUCT* access) {
  return WifiCall(handle, __func__, access != nullptr, [&](const CVELKFunLogSentry& call) {
    if (const VELK_RESULT result = CheckAccess(call, kReadNvram, *access)) return result;
    const std::string record =
        WifiWords({access->dataLen, access->parameter}).append(access->dataLen, '\0');
    std::string answer;
    if (const VELK_RESULT result = SendWifiRecord(call, kReadNvram, ms_timeout, record, &answer)) {
      call.trace().Error().Print("Read NVRAM fail!Error code: %d", result);
      return result;
    }
    return TakeNvramData(call, answer, access);
  });
}

VELK_RESULT SP_VELK_WIFI_Set_Chip_CalIdx_r(int handle, unsigned ms_timeout, uint32_t index) {
  return SendWifiRecord({handle, __func__}, kSetCalIdx, ms_timeout, WifiWords({index}), nullptr);
}

VELK_RESULT SP_VELK_WIFI_Set_Chip_CalIdx(int /*ignored*/, unsigned ms_timeout, uint32_t index) {
  return SP_VELK_WIFI_Set_Chip_CalIdx_r(g_DefaultHandle, ms_timeout, index);
}

VELK_RESULT SP_VELK_WIFI_PLCalibration_r(int handle, unsigned ms_timeout,
                                         const WIFI_PL_CALIBRATION_REQ* req,
                                         WIFI_PL_CALIBRATION_CNF* cnf) {
  return WifiCall(handle, __func__, req && cnf, [&](const CVELKFunLogSentry& call) {
    const std::uint64_t length =
        offsetof(WIFI_PL_CALIBRATION_REQ, entries) + req->count * sizeof *req->entries;
    if (const VELK_RESULT result = CheckWifiRecordLength(call, kPathLoss, length)) return result;
    return Ask(call, kPathLoss, ms_timeout, RawSource(req).bytes.substr(0, length), cnf);
  });
}

VELK_RESULT SP_VELK_WIFI_AFC_Calibration_r(int handle, unsigned ms_timeout,
                                           const WIFI_AFC_Calibration_REQ* req,
                                           WIFI_AFC_Calibration_CNF* cnf) {
  return AskAfc(handle, __func__, kAfcCalibration, ms_timeout, req, cnf);
}

VELK_RESULT SP_VELK_WIFI_C0C1_Calibration_r(int handle, unsigned ms_timeout,
                                            const WIFI_C0C1_Calibration_REQ* req,
                                            WIFI_C0C1_Calibration_CNF* cnf) {
  return AskAfc(handle, __func__, kC0C1, ms_timeout, req, cnf);
}

VELK_RESULT SP_VELK_WIFI_FreErr_Calibration_r(int handle, unsigned ms_timeout,
                                              const WIFI_FreErr_Calibration_REQ* req,
                                              WIFI_FreErr_Calibration_CNF* cnf) {
  return AskAfc(handle, __func__, kFrequencyError, ms_timeout, req, cnf);
}

VELK_RESULT SP_VELK_WIFI_AFC_Write_NVRAM_REQ_r(int handle, unsigned ms_timeout,
                                               const WIFI_Write_NVRAM_REQ* req,
                                               WIFI_Write_NVRAM_CNF* cnf) {
  return AskAfc(handle, __func__, kStorage, ms_timeout, req, cnf);
}

VELK_RESULT SP_VELK_WIFI_AFC_Write_File_REQ_r(int handle, unsigned ms_timeout,
                                              const WIFI_Write_File_REQ* req,
                                              WIFI_Write_File_CNF* cnf) {
  return AskAfc(handle, __func__, kStorage, ms_timeout, req, cnf);
}

VELK_RESULT SP_VELK_WIFI_AFC_Read_NVRAM_REQ_r(int handle, unsigned ms_timeout,
                                              const WIFI_Read_NVRAM_REQ* req,
                                              WIFI_Read_NVRAM_CNF* cnf) {
  return AskAfc(handle, __func__, kStorage, ms_timeout, req, cnf);
}

VELK_RESULT SP_VELK_WIFI_AFC_Read_File_REQ_r(int handle, unsigned ms_timeout,
                                             const WIFI_Read_File_REQ* req,
                                             WIFI_Read_File_CNF* cnf) {
  return AskAfc(handle, __func__, kStorage, ms_timeout, req, cnf);
}
