// The modem's records, by logical ids of 2 or 4 bytes.
#include "ModemVELK/NVRAM/lid_width.h"
#include "ModemVELK/NVRAM/record_transfer.h"
#include "ModemVELK/Platform/Connection/database_key.h"
#include "ModemVELK/Platform/function_support.h"
#include "VelkHandle/handle_table.h"
#include "messages/modem/codes/message_ids.h"
#include "messages/modem/nvram.h"

namespace {

constexpr RecordMessages kShortIds = {
    .database = kModemNvram,
    .read = {modem_id::FT_NVRAM_READ_REQ, modem_id::FT_NVRAM_READ_CNF},
    .write = {modem_id::FT_NVRAM_WRITE_REQ, modem_id::FT_NVRAM_WRITE_CNF},
    .can_be_secured = true,
};
constexpr RecordMessages kLongIds = {
    .database = kModemNvram,
    .read = {modem_id::FT_NVRAM_4BYTES_LID_READ_REQ, modem_id::FT_NVRAM_4BYTES_LID_READ_CNF},
    .write = {modem_id::FT_NVRAM_4BYTES_LID_WRITE_REQ, modem_id::FT_NVRAM_4BYTES_LID_WRITE_CNF},
    .has_long_ids = true,
};

// Of the modem in operation.
std::atomic<LidWidth::Width>& WidthOf(VELK_HANDLE& handle) {
  return handle.Get<LidWidth>().widths[ModemSlot(handle.link().databases())];
}

// The bytes that the LID's number takes; none for a LID that the database lacks, which is never
// sent.
template <class Request>
int BytesOf(const CVELKFunLogSentry& call, const Request* req) {
  if (call.handle() == nullptr || req == nullptr || req->LID == nullptr) return 0;
  const NvramDatabase database(*call.handle(), call.function());
  if (!database.is_loaded()) return 0;
  const auto lid = database.lids().find(std::string_view(req->LID));
  if (lid == database.lids().end()) return 0;
  return std::in_range<std::uint16_t>(lid->second.lid_enum) ? 2 : 4;
}

// Gives the messages that the target takes.
const RecordMessages& VELK_NVRAM_Check_4Bytes_LID_Support_r(const CVELKFunLogSentry& call,
                                                            int lid_bytes) {
  if (call.handle() == nullptr) return kShortIds;
  VELK_HANDLE& handle = *call.handle();
  std::atomic<LidWidth::Width>& known = WidthOf(handle);
  LidWidth::Width width = known;
  // The database of a modem with short ids has no long one, so such a LID asks once more.
  const bool is_open = width == LidWidth::kUnknown
                           ? lid_bytes != 0
                           : width == LidWidth::kSilentOnce && lid_bytes == 4;
  if (is_open && MHA::Instance().IsValidHandle(handle.index())) {
    // The task alone is asked: the MIPC service doesn't know the command, and its refusal would
    // hide why the question failed.
    const VELK_RESULT result = call.Run([&] {
      return VELK_QueryIfFunctionSupportedByFtTask_r(call, 5000, "VELK_NVRAM_4Bytes_LID_Read_Ex_r");
    });
    width = result == VELK_SUCCESS        ? LidWidth::kFourBytes
            : width == LidWidth::kUnknown ? LidWidth::kSilentOnce
                                          : LidWidth::kTwoBytes;
    handle.trace().Info().Print("%s(): Use %dBytes LID.", __func__,
                                width == LidWidth::kFourBytes ? 4 : 2);
    // A question that never reached the target tells nothing.
    if (result != VELK_CANCELED && result != VELK_COMMUNICATION_ERROR) known = width;
  }
  return width == LidWidth::kFourBytes ? kLongIds : kShortIds;
}

bool NeedsLongIds(const CVELKFunLogSentry& call, int lid_bytes, const char* instead) {
  if (!VELK_NVRAM_Check_4Bytes_LID_Support_r(call, lid_bytes).has_long_ids) return false;
  call.handle()->trace().Error().Print("%s(): NVRAM is using 4Bytes LID. Please use %s() instead.",
                                       call.function(), instead);
  return true;
}

// A lost answer was taken for that of an old modem, or of one that wants no key. The refusal shows
// it, and the next call will do better.
VELK_RESULT LearnFromRefusal(const CVELKFunLogSentry& call, int lid_bytes, VELK_RESULT result) {
  if (result == VELK_NVRAM_LID_DENIED && lid_bytes == 2) {
    WidthOf(*call.handle()) = LidWidth::kUnknown;
  }
  if (result != VELK_NVRAM_DENIED) return result;
  return call.Run([&] {
    DatabaseKey& key = call.handle()->Get<DatabaseKey>();
    if (key.InternalConnectCheckNvSecurityFeature()) return result;
    key.InternalClearVelkAuthenticationContext();
    if (key.InternalConnectCheckNvSecurityFeature()) key.RetrieveKey();
    return result;
  });
}

constexpr ConfirmRoute kRoutes[] = {
    {modem_id::FT_NVRAM_GET_DISK_INFO_CNF, "Process_NVRAM_GetDiskInfo_Cnf", nullptr,
     sizeof(modem::FT_NVRAM_GET_DISK_INFO_CNF)},
    {modem_id::FT_NVRAM_RESET_CNF, "NVRAM_Reset_Cnf", nullptr,
     kUpToStatus<modem::FT_NVRAM_RESET_CNF>},
    {modem_id::FT_NVRAM_LOCK_CNF, "NVRAM_General_Cnf", nullptr,
     kUpToStatus<modem::FT_NVRAM_LOCK_CNF>},
    {modem_id::FT_NVRAM_READ_CNF, "NVRAM_Read_Cnf", nullptr, kUpToStatus<modem::FT_NVRAM_READ_CNF>,
     NVRAM_Read_Cnf},
    {modem_id::FT_NVRAM_WRITE_CNF, "NVRAM_Write_Cnf", nullptr,
     kUpToStatus<modem::FT_NVRAM_WRITE_CNF>},
    {modem_id::FT_NVRAM_FACTORY_CMD_CNF, "NVRAM_Factory_Backup_Cnf", nullptr,
     sizeof(modem::FT_NVRAM_FACTORY_CMD_CNF)},
    {modem_id::FT_NVRAM_4BYTES_LID_READ_CNF, "NVRAM_4Bytes_LID_Read_Cnf", nullptr,
     kUpToStatus<modem::FT_NVRAM_4BYTES_LID_READ_CNF>, NVRAM_Read_Cnf},
    {modem_id::FT_NVRAM_4BYTES_LID_WRITE_CNF, "NVRAM_4Bytes_LID_Write_Cnf", nullptr,
     kUpToStatus<modem::FT_NVRAM_4BYTES_LID_WRITE_CNF>},
};

constexpr SupportRow kSupport[] = {
    {"VELK_NVRAM_LockDown", modem_id::FT_NVRAM_LOCK_REQ},
    {"VELK_NVRAM_Read", modem_id::FT_NVRAM_READ_REQ},
    {"VELK_NVRAM_Read_Ex", modem_id::FT_NVRAM_READ_REQ},
    {"VELK_NVRAM_Write", modem_id::FT_NVRAM_WRITE_REQ},
    {"VELK_NVRAM_Write_Ex", modem_id::FT_NVRAM_WRITE_REQ},
    {"VELK_NVRAM_Factory_Backup", modem_id::FT_NVRAM_FACTORY_CMD_REQ},
    {"VELK_NVRAM_4Bytes_LID_Read_Ex", modem_id::FT_NVRAM_4BYTES_LID_READ_REQ},
    {"VELK_NVRAM_4Bytes_LID_Write_Ex", modem_id::FT_NVRAM_4BYTES_LID_WRITE_REQ},
};

}  // namespace

extern const Family kNvram{.name = "NVRAM",
                           .modem = kRoutes,
                           .make_state = [](VELK_HANDLE&) -> std::unique_ptr<IHandleState> {
                             return std::make_unique<LidWidth>();
                           },
                           .support = kSupport};

VELK_RESULT VELK_NVRAM_Read_r(int handle, const FT_NVRAM_READ_REQ* req, FT_NVRAM_READ_CNF* cnf,
                              VELK_NVRAM_ReadCallback callback, int16_t* token, void* usrData) {
  return ReadRecord({handle, __func__}, kShortIds, req, cnf, {{}, callback, token, usrData});
}

VELK_RESULT VELK_NVRAM_Write_r(int handle, const FT_NVRAM_WRITE_REQ* req,
                               VELK_NVRAM_WriteCallback callback, int16_t* token, void* usrData) {
  return WriteRecord<FT_NVRAM_WRITE_CNF>({handle, __func__}, kShortIds, req,
                                         {{}, callback, token, usrData});
}

VELK_RESULT VELK_NVRAM_Read_Ex_r(int handle, unsigned ms_timeout, const FT_NVRAM_READ_REQ* req,
                                 FT_NVRAM_READ_CNF* cnf) {
  const CVELKFunLogSentry call(handle, __func__, CVELKFunLogSentry::kAnySlot);
  const int lid_bytes = BytesOf(call, req);
  if (NeedsLongIds(call, lid_bytes, "VELK_NVRAM_4Bytes_LID_Read_Ex_r"))
    return VELK_NVRAM_LID_DENIED;
  return LearnFromRefusal(call, lid_bytes, ReadRecord(call, kShortIds, req, cnf, {ms_timeout}));
}

VELK_RESULT VELK_NVRAM_Write_Ex_r(int handle, unsigned ms_timeout, const FT_NVRAM_WRITE_REQ* req,
                                  FT_NVRAM_WRITE_CNF* cnf) {
  const CVELKFunLogSentry call(handle, __func__, CVELKFunLogSentry::kAnySlot);
  const int lid_bytes = BytesOf(call, req);
  if (NeedsLongIds(call, lid_bytes, "VELK_NVRAM_4Bytes_LID_Write_Ex_r"))
    return VELK_NVRAM_LID_DENIED;
  return LearnFromRefusal(call, lid_bytes, WriteRecord(call, kShortIds, req, {ms_timeout}, cnf));
}

VELK_RESULT VELK_NVRAM_4Bytes_LID_Read_Ex_r(int handle, unsigned ms_timeout,
                                            const FT_NVRAM_READ_REQ* req,
                                            FT_NVRAM_4BYTES_LID_READ_CNF* cnf) {
  const CVELKFunLogSentry call(handle, __func__, CVELKFunLogSentry::kAnySlot);
  const int lid_bytes = BytesOf(call, req);
  const RecordMessages& messages = VELK_NVRAM_Check_4Bytes_LID_Support_r(call, lid_bytes);
  return LearnFromRefusal(call, lid_bytes, ReadRecord(call, messages, req, cnf, {ms_timeout}));
}

VELK_RESULT VELK_NVRAM_4Bytes_LID_Write_Ex_r(int handle, unsigned ms_timeout,
                                             const FT_NVRAM_WRITE_REQ* req,
                                             FT_NVRAM_4BYTES_LID_WRITE_CNF* cnf) {
  const CVELKFunLogSentry call(handle, __func__, CVELKFunLogSentry::kAnySlot);
  const int lid_bytes = BytesOf(call, req);
  const RecordMessages& messages = VELK_NVRAM_Check_4Bytes_LID_Support_r(call, lid_bytes);
  return LearnFromRefusal(call, lid_bytes, WriteRecord(call, messages, req, {ms_timeout}, cnf));
}
