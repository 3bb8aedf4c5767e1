#include "ModemVELK/C2kAgent/storage.h"

#include <algorithm>
#include <cstring>

#include "CommonUtility/Portable/text.h"
#include "CommonUtility/library_settings.h"
#include "ModemVELK/C2kAgent/meid_text.h"
#include "messages/c2k/nvram.h"
#include "velk/c2k_multimode.h"

namespace c2k {
namespace {

// A modem that hasn't this one says so by an empty response.
constexpr std::uint16_t kOptionalSegment = 38;
constexpr int kMultiModeGeneration = 1;

// Calls step(place) for each chunk, until one fails.
template <class Step>
C2kCall& ForEachChunk(AgentCall& call, RecordId id, std::size_t size, Step step) {
  call.Check(id.lid <= UINT16_MAX && size <= UINT16_MAX, VELK_INVALID_ARGUMENTS);
  for (std::size_t offset = 0; offset < size && !call.failed(); offset += kLongestChunk) {
    call.Then([&] {
      return step(RecordPlace{id.lid, id.rid, offset, std::min(size - offset, kLongestChunk)});
    });
  }
  return call;
}

std::uint32_t MakersWord(const IniText& setting) {
  return ParseMakersWord(setting("target.ini", sys::ModuleFile()));
}

}  // namespace

std::uint32_t ParseMakersWord(const std::string& text) {
  const bool is_hex = text.starts_with("0x") || text.starts_with("0X");
  std::uint32_t word;
  char* end;
  const bool fits = PortableStrToULong(&word, text.c_str(), &end, is_hex ? 16 : 10);
  return fits && std::strchr(" \t;#", *end) != nullptr ? word : 0;
}

C2kCall& ReadSegment(AgentCall& call, std::uint16_t segment, Room data) {
  struct {
    SegmentPlace place;
    char data[kLongestFrame];
  } response;
  const SegmentPlace& told = response.place;
  return call
      .Ask(kReadSegment, SegmentPlace{.segment = segment, .length = data.size()},
           {&response, sizeof told + data.size()})
      .Then([&] {
        if (told.one != 1 || told.segment != segment) return VELK_FAILED;
        if (told.length < data.size()) {
          if (segment != kOptionalSegment) return VELK_FAILED;
          return told.length == 0 ? VELK_NOT_IMPLEMENTED : VELK_BUFFER_SIZE_MISMATCH;
        }
        std::copy_n(response.data, data.size(), data.begin());
        return VELK_SUCCESS;
      });
}

C2kCall& WriteSegment(AgentCall& call, std::uint16_t segment, Bytes data) {
  return call.Ask(kWriteSegment,
                  Join(SegmentWrite{{.segment = segment, .length = data.size()}}, data));
}

C2kCall& ReadRecord(AgentCall& call, RecordId id, Room data) {
  return ForEachChunk(call, id, data.size(), [&](const RecordPlace& place) -> VELK_RESULT {
    RecordChunk chunk;
    if (call.Ask(kReadRecord, place, {&chunk, offsetof(RecordChunk, data) + place.length}).failed())
      return call;
    if (chunk.lid != place.lid || chunk.rid != place.rid) return VELK_FAILED;
    if (chunk.length != place.length)
      return chunk.length == 0 ? VELK_BUFFER_SIZE_MISMATCH : VELK_FAILED;
    std::memcpy(&data[place.offset], chunk.data, place.length);
    return VELK_SUCCESS;
  });
}

C2kCall& WriteRecord(AgentCall& call, RecordId id, Bytes data) {
  return ForEachChunk(call, id, data.size(), [&](const RecordPlace& place) {
    RecordWritten written{};
    call.Ask(kWriteRecord, Join(place, data.substr(place.offset, place.length)), &written);
    call.Check(written.status == 0, VELK_FAILED);
  });
}

C2kCall& ReadIdentity(AgentCall& call, C2K_DB_IDENTITY* identity) {
  if (call.failed()) return call;
  if (call.agent().target_generation == kMultiModeGeneration) {
    MMC2K_MEID texts{};
    return call
        .Then([&] {
          return VELK_MMC2K_GetMeid_r(call.sentry().trace().handle(), call.ms_timeout(), &texts);
        })
        .Then([&] {
          identity->selector = 0;
          std::ranges::copy(texts.meid, identity->meid);
          std::ranges::copy(texts.esn, identity->esn);
        });
  }
  Identity told;
  return call.Ask(kReadIdentity, std::array<U8, 2>{1, 3}, &told).Then([&] {
    if (told.status != 0) return VELK_FAILED;
    identity->selector = told.selector;
    FormatIdentity(told.meid, told.esn, identity->meid, identity->esn);
    return VELK_SUCCESS;
  });
}

C2kCall& WriteIdentity(AgentCall& call, const C2K_DB_IDENTITY& identity) {
  if (call.failed()) return call;
  if (call.agent().target_generation == kMultiModeGeneration) {
    MMC2K_MEID texts{};
    std::ranges::copy(identity.meid, texts.meid);
    return call.Then([&] {
      return VELK_MMC2K_SetMeid_r(call.sentry().trace().handle(), call.ms_timeout(), &texts);
    });
  }
  const bool is_esn = identity.selector != 0;
  const auto value = is_esn ? ParseIdentity(identity.esn) : ParseIdentity(identity.meid);
  if (!value) return call.Check(false, VELK_INVALID_ARGUMENTS);

  const NewIdentity request{
      0,
      {MakersWord(IniGetC2kIdentityWord1), MakersWord(IniGetC2kIdentityWord2)},
      is_esn ? kEsn : kMeid,
      *value};
  IdentityWritten written{};
  call.InMode(kIdentityMode, [&] { call.Ask(kWriteIdentity, request, &written); });
  return call.Check(written.done == 1, VELK_FAILED).Ask(kFlushNvram, kAfterIdentity);
}

}  // namespace c2k
