#include "ModemVELK/NVRAM/reset.h"

#include "ModemVELK/NVRAM/record_transfer.h"
#include "messages/modem/codes/message_ids.h"
#include "messages/modem/nvram.h"

namespace {

constexpr Message kReset{modem_id::FT_NVRAM_RESET_REQ, modem_id::FT_NVRAM_RESET_CNF};
constexpr Message kLock{modem_id::FT_NVRAM_LOCK_REQ, modem_id::FT_NVRAM_LOCK_CNF};
constexpr Message kFactoryCommand{modem_id::FT_NVRAM_FACTORY_CMD_REQ,
                                  modem_id::FT_NVRAM_FACTORY_CMD_CNF};

VELK_RESULT ExpectDone(const Exchange& exchange) {
  std::uint8_t status = kUntoldStatus;
  exchange.answer().Update("status", &status);
  if (status == 0) return VELK_SUCCESS;
  exchange.trace().Error().Print("%s(token=%d): nvram_cnf.m_Status(%u) != 0.", exchange.function(),
                                 exchange.answer().confirm().token, status);
  return VELK_FAILED;
}

}  // namespace

VELK_RESULT PutResetRequest(Exchange& exchange, const NvramSource& source,
                            const FT_NVRAM_RESET_REQ* req) {
  const NvramDatabase database(*exchange.call().handle(), exchange.function(), source);
  if (const VELK_RESULT result = CheckReady(database)) return result;
  if (req == nullptr) return exchange.Need(req);
  auto category = static_cast<std::uint32_t>(req->category);
  if (category == NVRAM_RESET_ONE_LID) {
    const NVram_ID* lid;
    if (const VELK_RESULT result = FindLid(database, req->LID, /*has_long_ids=*/false, &lid)) {
      return result;
    }
    exchange.Put("file_idx", lid->lid_enum);
  } else if (category > NVRAM_RESET_FACTORY) {
    exchange.trace().Warning().Print(
        "%s(): category(%d) not found!, use NVRAM_RESET_FACTORY(4) as default value.",
        exchange.function(), req->category);
    category = NVRAM_RESET_FACTORY;
  }
  return exchange.Put("category", category);
}

VELK_RESULT ResetToFactoryDefault(Exchange&& exchange, const Timeout& timeout) {
  return exchange.Put("category", NVRAM_RESET_FACTORY).Wait(timeout).Then(ExpectDone);
}

VELK_RESULT VELK_NVRAM_LockDown_Internal_r(Exchange&& exchange, const Timeout& timeout,
                                           NvramLock lock) {
  return exchange.Put("lock_en", static_cast<std::uint8_t>(lock)).Wait(timeout).Then(ExpectDone);
}

VELK_RESULT VELK_NVRAM_Reset_r(int handle, const FT_NVRAM_RESET_REQ* req,
                               VELK_NVRAM_ResetCallback callback, int16_t* token, void* usrData) {
  return Exchange(handle, __func__, kReset)
      .Then(PutResetRequest, kModemNvram, req)
      .Post(callback, token, usrData);
}

VELK_RESULT VELK_NVRAM_ResetToFactoryDefault_r(int handle, unsigned ms_timeout) {
  return ResetToFactoryDefault({handle, __func__, kReset}, AtLeastMinimum(ms_timeout));
}

VELK_RESULT VELK_NVRAM_LockDown_r(int handle, unsigned ms_timeout) {
  return VELK_NVRAM_LockDown_Internal_r({handle, __func__, kLock}, AtLeastMinimum(ms_timeout),
                                        NvramLock::kRecords);
}

VELK_RESULT VELK_NVRAM_OTP_LockDown_r(int handle, unsigned ms_timeout) {
  return VELK_NVRAM_LockDown_Internal_r({handle, __func__, kLock}, AtLeastMinimum(ms_timeout),
                                        NvramLock::kOneTimeProgrammable);
}

VELK_RESULT VELK_NVRAM_Factory_Backup_r(int handle, unsigned ms_timeout) {
  std::uint32_t result;
  Exchange exchange(handle, __func__, kFactoryCommand);  // the backup is command 0
  exchange.Wait(Effective(ms_timeout))
      .GetAt(offsetof(modem::FT_NVRAM_FACTORY_CMD_CNF, result), &result);
  if (exchange != VELK_SUCCESS || result == 0) return exchange;
  exchange.trace().Error().Print("%s(): result(%d)", __func__, result);
  return VELK_FAILED;
}
