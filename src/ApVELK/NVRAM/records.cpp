// Reads, writes, resets and locks the application processor's records.
#include "ApVELK/NVRAM/ap_nvram.h"
#include "ApVELK/workflow.h"
#include "ModemVELK/NVRAM/record_transfer.h"
#include "ModemVELK/NVRAM/reset.h"
#include "messages/ap/nvram.h"
#include "sp_velk/nvram.h"

namespace {

constexpr RecordMessages kRecords = {
    .database = kApNvram,
    .read = ApMessage(ap_id::FT_AP_Editor_read_req, ap_id::FT_AP_Editor_read_cnf),
    .write = ApMessage(ap_id::FT_AP_Editor_write_req, ap_id::FT_AP_Editor_write_cnf),
};
constexpr Message kReset = ApMessage(ap_id::ft_AP_Editor_reset_req, ap_id::ft_AP_Editor_reset_cnf);
constexpr Message kLock = ApMessage(ap_id::FT_NVRAM_LOCK_REQ, ap_id::FT_NVRAM_LOCK_CNF);

constexpr ConfirmRoute kRoutes[] = {
    {ap_id::FT_NVRAM_GET_DISK_INFO_CNF, "Process_NVRAM_GetDiskInfo_Cnf", nullptr,
     sizeof(ap::FT_NVRAM_GET_DISK_INFO_CNF)},
    {ap_id::ft_AP_Editor_reset_cnf, "NVRAM_Reset_Cnf", nullptr,
     kUpToStatus<ap::ft_AP_Editor_reset_cnf>},
    {ap_id::FT_NVRAM_LOCK_CNF, "NVRAM_General_Cnf"},
    {ap_id::FT_AP_Editor_read_cnf, "NVRAM_Read_Cnf", nullptr, 0, NVRAM_Read_Cnf},
    {ap_id::FT_AP_Editor_write_cnf, "NVRAM_Write_Cnf"},
};

// These requests tell of a missing database before they tell of a handle that nobody occupies.
constexpr auto kAnySlot = CVELKFunLogSentry::kAnySlot;

VELK_RESULT PutReset(Exchange& exchange, const AP_FT_NVRAM_RESET_REQ* req) {
  if (req == nullptr) return PutResetRequest(exchange, kApNvram, nullptr);
  const FT_NVRAM_RESET_REQ reset{req->category, req->LID};
  const VELK_RESULT result = PutResetRequest(exchange, kApNvram, &reset);
  if (result != VELK_SUCCESS || req->category != 0) return result;
  return exchange.Put("category", 0xFC).Put("file_idx", 0xFCCF);  // how the phone knows category 0
}

}  // namespace

extern const Family kApNvramRecords{.name = "the phone's NVRAM", .ap = kRoutes};

VELK_RESULT SP_VELK_NVRAM_Read_r(int handle, const AP_FT_NVRAM_READ_REQ* req,
                                 AP_FT_NVRAM_READ_CNF* cnf, SP_VELK_NVRAM_ReadCallback callback,
                                 int16_t* token, void* usrData) {
  FT_NVRAM_READ_REQ read{};
  if (req != nullptr) read = {req->LID, req->para};
  return ReadRecord({handle, __func__, kAnySlot}, kRecords, req != nullptr ? &read : nullptr, cnf,
                    {{}, callback, token, usrData});
}

VELK_RESULT SP_VELK_NVRAM_Write_r(int handle, const AP_FT_NVRAM_WRITE_REQ* req,
                                  SP_VELK_NVRAM_WriteCallback callback, int16_t* token,
                                  void* usrData) {
  FT_NVRAM_WRITE_REQ write{};
  if (req != nullptr)
    write = {req->LID, req->para, req->len, reinterpret_cast<const char*>(req->buf)};
  return WriteRecord<AP_FT_NVRAM_WRITE_CNF>({handle, __func__, kAnySlot}, kRecords,
                                            req != nullptr ? &write : nullptr,
                                            {{}, callback, token, usrData});
}

VELK_RESULT SP_VELK_NVRAM_Reset_r(int handle, const AP_FT_NVRAM_RESET_REQ* req,
                                  SP_VELK_NVRAM_ResetCallback callback, int16_t* token,
                                  void* usrData) {
  const CVELKFunLogSentry call(handle, __func__, kAnySlot);
  return Exchange(call, kReset).Then(PutReset, req).Post(callback, token, usrData);
}

VELK_RESULT SP_VELK_NVRAM_ResetToFactoryDefault_r(int handle, unsigned ms_timeout) {
  return ResetToFactoryDefault({handle, __func__, kReset}, Exactly(ms_timeout));
}

VELK_RESULT SP_VELK_NVRAM_LockDown_r(int handle, unsigned ms_timeout) {
  return VELK_NVRAM_LockDown_Internal_r({handle, __func__, kLock}, Exactly(ms_timeout),
                                        NvramLock::kRecords);
}

VELK_RESULT SP_VELK_NVRAM_OTP_LockDown_r(int handle, unsigned ms_timeout) {
  return VELK_NVRAM_LockDown_Internal_r({handle, __func__, kLock}, Exactly(ms_timeout),
                                        NvramLock::kOneTimeProgrammable);
}
