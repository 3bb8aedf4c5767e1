// Tables that travel to the WCDMA radio as the records that NVRAM stores.
#include "velk/nvram_records.h"

#include <optional>
#include <string>

#include "ModemVELK/RF/WCDMA/urf.h"
#include "System/text.h"
#include "velk/nvram_database.h"

namespace {

// The records of all bands are alike, but a database has only those of the target's bands.
std::optional<int> RecordLength(int handle, const char* kind) {
  for (const int band : {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 17, 19}) {
    const std::string lid = sys::Format("NVRAM_EF_UL1_%s_BAND%d_LID", kind, band);
    int length;
    if (VELK_NVRAM_GetRecLen_r(handle, lid.c_str(), &length) == VELK_SUCCESS) return length;
  }
  return {};
}

template <class Table>
struct Codec {
  const char* kind;  // in the names of its LIDs
  const char* name;  // for the trace
  VELK_RESULT (*compose)(int handle, const Table* table, char* buf, int buf_len);
};
constexpr Codec<ul1cal_txdacData_T_B> kTxDac{"TXDAC", "VELK_NVRAM_3G_Compose_txdacData_B",
                                             VELK_NVRAM_3G_Compose_txdacData_B_r};
constexpr Codec<ul1cal_txPaOctLevData_T> kPaLevels{
    "TXPAOCTLEV", "VELK_NVRAM_3G_Compose_txPaOctLevData", VELK_NVRAM_3G_Compose_txPaOctLevData_r};

template <class Table, class Request>
VELK_RESULT SendRecord(const CVELKFunLogSentry& call, unsigned ms_timeout, std::uint32_t code,
                       const Codec<Table>& codec, const Request* req) {
  Exchange exchange(call, UrfCommand(code));
  const auto put = [&]() -> VELK_RESULT {
    const HandleTrace& trace = exchange.trace();
    const auto length = RecordLength(trace.handle(), codec.kind);
    if (!length) {
      trace.Error().Print("%s:using VELK_NVRAM_GetRecLen to get record length fail!",
                          call.function());
      return VELK_FAILED;
    }
    std::string record(*length, '\0');
    if (const VELK_RESULT result =
            codec.compose(trace.handle(), &req->data, record.data(), *length)) {
      trace.Error().Print("%s: using %s to compose buffer fail!", call.function(), codec.name);
      return result;
    }
    return exchange.Put("param.m_u1RfBand", req->m_u1RfBand).PutPeerBytes(record);
  };
  return exchange.Need(req)
      .Then(put)
      .Wait(Effective(ms_timeout))
      .ExpectSet("param.ok", kUrfRefused);
}

}  // namespace

VELK_RESULT VELK_3Grf_SetTxDacData_B_r(int handle, unsigned ms_timeout,
                                       const URfTestCmdSetTxDacData_B* req) {
  return SendRecord({handle, __func__}, ms_timeout, URF_TEST_CMD_SET_TXDAC_DATA, kTxDac, req);
}

VELK_RESULT VELK_3Grf_SetTxPaOctLevData_r(int handle, unsigned ms_timeout,
                                          const URfTestCmdSetTxPaOctLevData* req) {
  return SendRecord({handle, __func__}, ms_timeout, URF_TEST_CMD_SET_PA_OCT_LEVEL_DATA, kPaLevels,
                    req);
}
