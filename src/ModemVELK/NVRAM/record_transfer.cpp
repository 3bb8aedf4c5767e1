#include "ModemVELK/NVRAM/record_transfer.h"

#include <string>
#include <utility>

#include "ModemVELK/NVRAM/software_change.h"
#include "ModemVELK/NVRAM/status_text.h"
#include "ModemVELK/Platform/Connection/database_key.h"
#include "VelkHandle/handle_table.h"

namespace {

// False, with the reason in the trace, when the target hasn't done it.
bool CheckStatus(const HandleTrace& trace, NvramSide side, const char* handler,
                 const Answer& answer) {
  std::uint8_t status = kUntoldStatus;
  answer.Update("status", &status);
  if (status == 0) return true;
  trace.Error().Print("%s(token=%d): status(%d)", handler, answer.confirm().token, status);
  if (side == NvramSide::kModem) Internal_TranslateNVRAMErrCode(trace, status);
  return false;
}

// Whoever changes a part of a record writes all of it back, so the rest must have come, too.
bool IsWhole(const HandleTrace& trace, const Answer& answer, int length) {
  const std::size_t size = answer.payload().size();
  if (size != 0 && std::cmp_greater_equal(size, length)) return true;
  trace.Error().Print("NVRAM_Read_Cnf(token=%d): the record has %zu of %d bytes",
                      answer.confirm().token, size, length);
  return false;
}

// Nothing for a request that needs no proof of the key, or can't have one. A call that was
// cancelled sends none, so the target isn't asked for it either.
std::optional<std::string> Encipher(const CVELKFunLogSentry& call, const RecordMessages& messages,
                                    std::string_view bytes) {
  if (!messages.can_be_secured || call.WasCanceled()) return std::nullopt;
  DatabaseKey& key = call.handle()->Get<DatabaseKey>();
  return key.InternalConnectCheckNvSecurityFeature() ? key.Encipher(bytes) : std::nullopt;
}

// For a record of keys. And every request is enciphered with the same key stream, which a text
// beside its cipher gives away.
Message SecretIf(bool is_secured, const NVram_ID& lid, Message message) {
  message.is_secret |= is_secured || HoldsKeys(lid.struct_name);
  return message;
}

// Sends what is left to send. `judge` sees the answer before the caller does.
template <class Judge>
VELK_RESULT Complete(Exchange& exchange, const record_transfer::Completion& completion,
                     Timeout (*rule)(std::uint32_t), Judge judge) {
  if (completion.ms_timeout) {
    return exchange.Wait(rule(*completion.ms_timeout)).Then([&] {
      const bool is_done = judge(exchange.answer());
      completion.take(exchange.answer());
      return is_done ? VELK_SUCCESS : VELK_FAILED;
    });
  }
  if (completion.take == nullptr) return exchange.Post(nullptr, completion.token);
  return exchange.Post(
      [judge, take = completion.take](const Answer& answer) {
        judge(answer);
        take(answer);
      },
      completion.token);
}

VELK_RESULT Refuse(const NvramDatabase& database, const char* complaint) {
  database.trace().Error().Print("%s(): %s", database.function(), complaint);
  return VELK_INVALID_ARGUMENTS;
}

}  // namespace

VELK_RESULT CheckReady(const NvramDatabase& database) {
  if (const VELK_RESULT result = database.CheckLoaded()) return result;
  if (MHA::Instance().IsValidHandle(database.handle().index())) return VELK_SUCCESS;
  database.trace().Error().Print("%s(): invalid handle!", database.function());
  return VELK_INVALID_HANDLE;
}

VELK_RESULT FindLid(const NvramDatabase& database, const char* name, bool has_long_ids,
                    const NVram_ID** lid) {
  *lid = database.GetNVram_ID(name);
  if (*lid == nullptr) return VELK_INVALID_LID;
  if (has_long_ids || std::in_range<std::uint16_t>((*lid)->lid_enum)) return VELK_SUCCESS;
  // Its low bytes are the number of another LID.
  database.trace().Error().Print("%s(): LID \"%s\"(%u) doesn't fit into 2 bytes!",
                                 database.function(), name, (*lid)->lid_enum);
  return VELK_NVRAM_LID_DENIED;
}

VELK_CNF_ERR_CODE NVRAM_Read_Cnf(VELK_HANDLE& handle, const Confirm& confirm) {
  const auto pending = handle.confirms().Get_cb({confirm.key.id}, confirm.token);
  if (pending == nullptr) return VELK_CNF_CB_NOT_FOUND;
  pending->Complete(confirm);
  return confirm.peer.empty() ? VELK_CNF_DECODE_PEER_FAIL : VELK_CNF_OK;
}

namespace record_transfer {

VELK_RESULT Read(const CVELKFunLogSentry& call, const RecordMessages& messages,
                 const FT_NVRAM_READ_REQ* req, bool has_buffer, const Completion& completion) {
  VELK_HANDLE& handle = *call.handle();
  const NvramDatabase database(handle, call.function(), messages.database);
  if (const VELK_RESULT result = CheckReady(database)) return result;
  if (req == nullptr) return Refuse(database, "req is NULL!");
  if (!has_buffer) return Refuse(database, "cnf->buf is not prepared!");
  const NVram_ID* lid;
  if (const VELK_RESULT result = FindLid(database, req->LID, messages.has_long_ids, &lid)) {
    return result;
  }
  const auto number = static_cast<std::uint32_t>(lid->lid_enum);
  const std::uint16_t place[] = {static_cast<std::uint16_t>(number), req->RID};
  const auto proof = Encipher(call, messages, RawSource(std::span(place)).bytes);

  Exchange exchange(call, SecretIf(proof.has_value(), *lid, messages.read));
  exchange.Put("file_idx", number).Put("para", req->RID);
  if (proof) {
    std::uint8_t ciphered_data[sizeof place];
    std::ranges::copy(*proof, ciphered_data);
    exchange.Put("ciphered_data_valid", std::uint8_t{1}).Put("ciphered_data", ciphered_data);
  }
  if (completion.ms_timeout) exchange.OrDenied();
  return Complete(exchange, completion, AtMostDebug,
                  [&handle, side = messages.database.side,
                   length = *database.RecordLength(*lid)](const Answer& answer) {
                    return CheckStatus(handle.trace(), side, "NVRAM_Read_Cnf", answer) &&
                           IsWhole(handle.trace(), answer, length);
                  });
}

VELK_RESULT Write(const CVELKFunLogSentry& call, const RecordMessages& messages,
                  const FT_NVRAM_WRITE_REQ* req, const Completion& completion) {
  VELK_HANDLE& handle = *call.handle();
  const NvramDatabase database(handle, call.function(), messages.database);
  if (const VELK_RESULT result = CheckReady(database)) return result;
  if (req == nullptr) return Refuse(database, "req or cnf is NULL!");
  const NVram_ID* lid;
  if (const VELK_RESULT result = FindLid(database, req->LID, messages.has_long_ids, &lid)) {
    return result;
  }
  if (req->buf == nullptr || req->len == 0) return Refuse(database, "req->buf is not prepared!");
  if (const int length = *database.RecordLength(*lid); std::cmp_not_equal(req->len, length)) {
    database.trace().Error().Print(
        "%s(): write length is inconsistent with record length!, req->len(%u), record_len(%d)",
        call.function(), req->len, length);
    return VELK_BUFFER_SIZE_MISMATCH;
  }
  const std::string_view record(req->buf, req->len);
  const auto proof = Encipher(call, messages, record);

  Exchange exchange(call, SecretIf(proof.has_value(), *lid, messages.write));
  exchange.Put("file_idx", static_cast<std::uint32_t>(lid->lid_enum))
      .Put("para", req->RID)
      .PutPeerBytes(record);
  if (messages.can_be_secured) exchange.Put("msg_num", proof ? 2 : 1);
  if (completion.ms_timeout) exchange.OrDenied();
  // The same record follows enciphered; one answer is for both.
  if (proof) exchange.TellToken(completion.token).Send().Put("msg_idx", 1).PutPeerBytes(*proof);
  return Complete(exchange, completion, Effective,
                  [&handle, side = messages.database.side](const Answer& answer) {
                    if (!CheckStatus(handle.trace(), side, "NVRAM_Write_Cnf", answer)) return false;
                    std::uint32_t written;
                    if (answer.Get("file_idx", &written)) {
                      VELK_NVRAM_SWC_RemoveFromChangedList_r(handle, side, written);
                    }
                    return true;
                  });
}

std::uint32_t CopyRecord(const HandleTrace& trace, const Answer& answer, void* buffer,
                         std::uint32_t length) {
  const std::string_view record = answer.payload();
  const std::int16_t token = answer.confirm().token;
  if (record.size() > length) {
    trace.Warning().Print(
        "NVRAM_Read_Cnf(token=%d): cnf->buf(%p) is too small, truncate it! cnf->len(%u), "
        "peer_data(%zu)",
        token, buffer, length, record.size());
  }
  const std::size_t copied = buffer ? record.copy(static_cast<char*>(buffer), length) : 0;
  trace.Info().Print(
      "NVRAM_Read_Cnf(token=%d): copy peer_data[%zu] --> cnf->buf(%p)[%u], %zu bytes copied", token,
      record.size(), buffer, length, copied);
  return static_cast<std::uint32_t>(copied);
}

}  // namespace record_transfer
