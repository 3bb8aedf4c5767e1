// Reads and writes one NVRAM record, whichever processor has it and whichever messages carry it.
#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>

#include "ModemVELK/NVRAM/nvram_database.h"
#include "VelkHandle/exchange.h"
#include "velk/nvram.h"

// For an answer whose status can't be read: that is no success.
inline constexpr std::uint8_t kUntoldStatus = 255;

// The shortest form of an answer: it may lack the padding behind its last member.
template <class Struct>
constexpr std::uint16_t kUpToStatus = offsetof(Struct, status) + 1;

struct RecordMessages {
  const NvramSource& database;
  Message read, write;
  bool has_long_ids = false;  // of 4 bytes
  // They have room for the proof that the host has the key of a target with NVRAM security.
  bool can_be_secured = false;
};

// A call waits for its answer, or leaves it to a callback.
template <class Confirm>
struct Ending {
  std::optional<unsigned> ms_timeout = {};
  void (*callback)(const Confirm* cnf, std::int16_t token, void* user) = nullptr;
  std::int16_t* token = nullptr;
  void* user = nullptr;
};

// What every request that names a LID begins with: VELK_NVRAM_DB_NOT_LOADED, and only then
// VELK_INVALID_HANDLE for a handle that nobody occupies.
VELK_RESULT CheckReady(const NvramDatabase& database);
// The LID's entry, if a message can hold its number.
VELK_RESULT FindLid(const NvramDatabase& database, const char* name, bool has_long_ids,
                    const NVram_ID** lid);

namespace record_transfer {

struct Completion {
  std::optional<unsigned> ms_timeout;
  std::int16_t* token;
  Exchange::Callback take;  // gets the answer in either case
};

VELK_RESULT Read(const CVELKFunLogSentry& call, const RecordMessages& messages,
                 const FT_NVRAM_READ_REQ* req, bool has_buffer, const Completion& completion);
VELK_RESULT Write(const CVELKFunLogSentry& call, const RecordMessages& messages,
                  const FT_NVRAM_WRITE_REQ* req, const Completion& completion);
// Gives the bytes that were copied.
std::uint32_t CopyRecord(const HandleTrace& trace, const Answer& answer, void* buffer,
                         std::uint32_t length);

}  // namespace record_transfer

template <class Confirm>
VELK_RESULT ReadRecord(const CVELKFunLogSentry& call, const RecordMessages& messages,
                       const FT_NVRAM_READ_REQ* req, Confirm* cnf, const Ending<Confirm>& ending) {
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  const auto take = [=, handle = call.handle()](const Answer& answer) {
    cnf->status = kUntoldStatus;
    answer.Update({}, cnf);
    cnf->len = record_transfer::CopyRecord(handle->trace(), answer, cnf->buf, cnf->len);
    if (ending.callback != nullptr) ending.callback(cnf, answer.confirm().token, ending.user);
  };
  return call.Run([&] {
    // Without a callback nobody could tell how long the caller's record has to last.
    const bool is_wanted = ending.ms_timeout || ending.callback != nullptr;
    return record_transfer::Read(
        call, messages, req, cnf != nullptr && cnf->buf != nullptr && cnf->len != 0,
        {ending.ms_timeout, ending.token, is_wanted ? take : Exchange::Callback()});
  });
}

// `cnf` is for a call that waits.
template <class Confirm>
VELK_RESULT WriteRecord(const CVELKFunLogSentry& call, const RecordMessages& messages,
                        const FT_NVRAM_WRITE_REQ* req, const Ending<Confirm>& ending,
                        Confirm* cnf = nullptr) {
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  const auto take = [=](const Answer& answer) {
    Confirm told{};
    told.status = kUntoldStatus;
    answer.Update({}, &told);
    if (cnf != nullptr) *cnf = told;
    if (ending.callback != nullptr) ending.callback(&told, answer.confirm().token, ending.user);
  };
  return call.Run([&] {
    const bool lacks_confirm = ending.ms_timeout && cnf == nullptr;
    return record_transfer::Write(call, messages, lacks_confirm ? nullptr : req,
                                  {ending.ms_timeout, ending.token, take});
  });
}

// The `receive` of the routes of read answers: one without data reaches its caller all the same,
// and the tool's error callback hears of it.
VELK_CNF_ERR_CODE NVRAM_Read_Cnf(VELK_HANDLE& handle, const Confirm& confirm);
