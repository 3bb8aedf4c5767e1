// The agent's records by name, the versions that some of them hold, and the NVRAM as a whole.
#include <algorithm>
#include <cstring>

#include "ModemVELK/C2kAgent/storage.h"
#include "messages/c2k/nvram.h"
#include "velk/nvram_database.h"

using namespace c2k;

namespace {

RecordId FindRecord(AgentCall& call, int handle, const char* lid, uint16_t rid, const void* buf,
                    uint32_t size) {
  unsigned number = 0;
  call.Need(buf != nullptr && size != 0, "buf==NULL || 0 >= size")
      .Tell("lid=%s, rid=%d, buf(0x%08lX), size=%d", lid != nullptr ? lid : "(null)", rid,
            AddressOf(buf), size)
      .Then([&] { return VELK_NVRAM_GetLIDEnumbyName_r(handle, lid, &number); });
  return {number, rid};
}

// Into a text of zeros. False, and no failure, when the modem hasn't that much of the record.
bool ReadText(AgentCall& call, RecordId id, std::size_t size, std::span<char> text) {
  std::string record(size, '\0');
  if (ReadRecord(call, id, {record.data(), size}).Forgive(VELK_BUFFER_SIZE_MISMATCH)) return false;
  std::string_view(record.c_str()).copy(text.data(), text.size() - 1);
  return true;
}

}  // namespace

VELK_RESULT VELK_C2K_ReadNvramEx_r(int handle, unsigned ms_timeout, const char* lid, uint16_t rid,
                                   void* buf, uint32_t size) {
  AgentCall call(handle, __func__, ms_timeout);
  return ReadRecord(call, FindRecord(call, handle, lid, rid, buf, size), {buf, size});
}

VELK_RESULT VELK_C2K_WriteNvramEx_r(int handle, unsigned ms_timeout, const char* lid, uint16_t rid,
                                    const void* buf, uint32_t size) {
  AgentCall call(handle, __func__, ms_timeout);
  return WriteRecord(call, FindRecord(call, handle, lid, rid, buf, size), {buf, size});
}

VELK_RESULT VELK_C2K_GetTargetVerInfo_r(int handle, unsigned ms_timeout,
                                        C2K_TARGET_VER_INFO* verInfo) {
  constexpr RecordId kLongVersion{4, 1}, kVersion{0, 1}, kBranch{0, 2}, kFlavor{0, 3};
  constexpr std::size_t kLong = 100, kShort = 34;
  AgentCall call(handle, __func__, ms_timeout);
  if (call.Need(verInfo != nullptr, "verInfo==NULL").failed()) return call;
  *verInfo = {};
  return call.Tell("verInfo(0x%08lX)", AddressOf(verInfo))
      .Then([&] {
        if (call.HasOldestChip()) return;
        if (!ReadText(call, kLongVersion, kLong, verInfo->SW_VER))
          ReadText(call, kVersion, kShort, verInfo->SW_VER);
        ReadText(call, kBranch, kShort, verInfo->SW_BRANCH);
        ReadText(call, kFlavor, kShort, verInfo->SW_FLAVOR);
      })
      .Note("verInfo->BB_CHIP=%s", verInfo->BB_CHIP)
      .Note("verInfo->SW_VER=%s", verInfo->SW_VER)
      .Note("verInfo->SW_BRANCH=%s", verInfo->SW_BRANCH)
      .Note("verInfo->SW_FLAVOR=%s", verInfo->SW_FLAVOR);
}

VELK_RESULT VELK_C2K_ClearRfNvram_r(int handle, unsigned ms_timeout) {
  return AgentCall(handle, __func__, ms_timeout).Ask(kClearRfNvram, U8{1});
}

VELK_RESULT VELK_C2K_CalInitNvram_r(int handle, unsigned ms_timeout, uint8_t mode) {
  return AgentCall(handle, __func__, ms_timeout).Tell("mode=%d", mode).Ask(kCalInitNvram, mode);
}

VELK_RESULT VELK_C2K_CalInitNvramEx_r(int handle, unsigned ms_timeout, uint8_t mode, uint8_t type) {
  return AgentCall(handle, __func__, ms_timeout)
      .Tell("mode=%d, type=%d", mode, type)
      .Ask(kCalInitNvramEx, std::array{type, mode});
}

VELK_RESULT VELK_C2K_FlushNvram_r(int handle, unsigned ms_timeout) {
  return AgentCall(handle, __func__, ms_timeout)
      .Tell("msTimeout=%d", ms_timeout)
      .Ask(kFlushNvram, kFlushAll);
}
