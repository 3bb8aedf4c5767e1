#include "ModemVELK/NVRAM/Records/codec.h"

#include <cstring>
#include <string>

#include "CommonUtility/msg_log.h"

namespace {

constexpr int kBands = 10;

// Empty when the database knows none.
std::string FindBandLid(const NvramDatabase& database, const char* prefix) {
  for (int band = 1; band <= kBands; ++band) {
    const std::string name = prefix + std::to_string(band) + "_LID";
    if (database.lids().contains(name) && database.GetNVram_ID(name.c_str())) return name;
  }
  database.trace().Error().Print("%s(): no %s<n>_LID in the database", database.function(), prefix);
  return {};
}

VELK_RESULT CheckLength(const NvramDatabase& modem, const CodecFrame& frame,
                        const CodecArguments& arguments) {
  if (const VELK_RESULT result = modem.CheckLoaded()) return result;
  const edb::StructDef* const record = modem.FindStruct(frame.struct_name);
  if (record == nullptr) return VELK_INTERNAL_DB_ERROR;
  if (arguments.is_composing || frame.length == CodecFrame::kWholeRecord) {
    if (arguments.buf_len >= record->size) return VELK_SUCCESS;
    modem.trace().Error().Print("%s(): buf is too small!, buf_len(%d), %s(%d)", modem.function(),
                                arguments.buf_len, frame.struct_name, record->size);
  } else {
    if (arguments.buf_len <= record->size) return VELK_SUCCESS;
    modem.trace().Error().Print("%s(): buf_len > sizeof(%s)!, buf_len(%d), %s(%d)",
                                modem.function(), frame.struct_name, arguments.buf_len,
                                frame.struct_name, record->size);
  }
  return VELK_BUFFER_SIZE_MISMATCH;
}

VELK_RESULT Run(const NvramDatabase& database, const CodecCall& call, const CodecFrame& frame,
                const CodecArguments& arguments, const std::function<void(RecordMover&)>& move) {
  const auto [is_composing, record, record_size, buf, buf_len] = arguments;
  if (is_composing || !frame.decomposes_unloaded) {
    if (const VELK_RESULT result = database.CheckLoaded()) return result;
  }
  if (record == nullptr || buf == nullptr || buf_len < 1) {
    database.trace().Error().Print("%s(): invalid arguments!", call.function);
    return VELK_INVALID_ARGUMENTS;
  }
  std::string band_lid;
  if (frame.band_lid != nullptr) {
    band_lid = FindBandLid(database, frame.band_lid);
    if (band_lid.empty()) return VELK_FAILED;
  }

  const auto clear_record = [&](CodecFrame::Clearing moment) {
    if (!arguments.is_composing && frame.clearing == moment) {
      std::memset(arguments.record, 0, arguments.record_size);
    }
  };
  clear_record(CodecFrame::kClearsRecord);
  if (frame.length != CodecFrame::kAnyLength) {
    const NvramDatabase modem =
        &call.source == &kModemNvram ? database : NvramDatabase(database.handle(), call.function);
    if (const VELK_RESULT result = CheckLength(modem, frame, arguments)) return result;
  }
  clear_record(CodecFrame::kClearsCheckedRecord);
  if (is_composing && frame.clears_buffer) std::memset(buf, 0, buf_len);

  RecordMover mover(database, frame, std::span(buf, buf_len), is_composing, band_lid.c_str());
  move(mover);
  if (mover.ok() && frame.says_ok) database.trace().Info().Print("%s(): OK.", call.function);
  return mover.result();
}

}  // namespace

bool RecordMover::TryMove(std::string_view path, const Destination& value, MemberRules rules) {
  if (!database_.is_loaded()) return false;
  MsgLogEntry* const log =
      HoldsKeys(frame_.struct_name)
          ? nullptr
          : MsgLogFindOrAddEntry(is_composing_ ? kMsgLogRequest : kMsgLogConfirm, trace().handle(),
                                 frame_.struct_name);
  const MessageLayout layout{database_.parser(), frame_.struct_name, trace(), log, false, rules};
  const Copied copied = is_composing_ ? FillMembers(layout, bytes_, path, value)
                                      : GetMembers(layout, bytes_, path, value);
  return copied == Copied::kAll;
}

void RecordMover::Move(std::string_view path, const Destination& value, MemberRules rules) {
  if (TryMove(path, value, rules)) return;
  if (ok()) {
    trace().Error().Print("%s(): %s() fail!", function(),
                          is_composing_ ? "FillMemberValueByNvramDb" : "GetMemberValue");
  }
  Fail(VELK_INTERNAL_DB_ERROR);
}

void RecordMover::Fail(VELK_RESULT result) {
  if (ok()) result_ = result;
}

bool RecordMover::Has(std::string_view path) const {
  return database_.is_loaded() &&
         database_.parser().GetMemberOffsetByPath(frame_.struct_name, path) >= 0;
}

std::optional<bool> RecordMover::LidHas(const char* lid, std::string_view path) const {
  const NVram_ID* const found = database_.GetNVram_ID(lid);
  if (found == nullptr || !found->is_struct) return {};
  return database_.parser().GetMemberOffsetByPath(found->struct_name, path) >= 0;
}

VELK_RESULT GetRecordLength(const CodecCall& call, const char* struct_name, int* len,
                            VELK_RESULT unknown) {
  return QueryNvram(call.handle, call.function, call.source, [&](const NvramDatabase& database) {
    if (len == nullptr) {
      database.trace().Error().Print("%s(): len is NULL!", call.function);
      return VELK_INVALID_ARGUMENTS;
    }
    const edb::StructDef* const record = database.FindStruct(struct_name);
    if (record == nullptr) return unknown;
    *len = record->size;
    database.trace().Info().Print("%s(): OK. *len(%d)", call.function, *len);
    return VELK_SUCCESS;
  });
}

VELK_RESULT RunCodec(const CodecCall& call, const CodecFrame& frame,
                     const CodecArguments& arguments,
                     const std::function<void(RecordMover&)>& move) {
  return WithNvramDatabase(
      call.handle, call.function, call.source,
      [&](const NvramDatabase& database) { return Run(database, call, frame, arguments, move); });
}
