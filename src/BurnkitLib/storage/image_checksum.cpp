// Proving by their sums that images arrived as they were.
#include <algorithm>
#include <cstring>

#include "BurnkitLib/agent/exchange.h"
#include "BurnkitLib/host/trace.h"
#include "BurnkitLib/images/rom_checksum.h"
#include "BurnkitLib/storage/image_download.h"

namespace burnkit {
namespace {

constexpr uint8_t DA_VERIFY_IMG_CHKSUM_CMD = 0xBD;
// The agent reads the whole image back first.
constexpr uint32_t kSumTime = 240000;
constexpr uint32_t kSumAtEndTime = 480000;

const RomUnitCheckSum* FindSum(const DA_cmd& da, const RomFile& rom) {
  const auto found = da.m_rom_chksum_obj_map.find(rom.m_name);
  return found == da.m_rom_chksum_obj_map.end() ? nullptr : found->second.get();
}

// The agent's verdict, which it explains with a sum of its own.
void ReadVerdict(Exchange& x, const RomFile& rom, STATUS_E no_answer, STATUS_E mismatch,
                 uint32_t timeout_ms) {
  if (x.Read8(no_answer, timeout_ms) == ACK) return;
  const uint16_t checksum_on_flash = x.Read16(no_answer);
  FuncTrace(TraceKind::kError)
      .Print("\"%s\": checksumOnFlash = 0x%04X", rom.m_name.c_str(), checksum_on_flash);
  x.Fail(mismatch);
}

// The agent tells how far it is until it has read everything.
void FollowReading(Exchange& x, const RomFile& rom, CALLBACK_CHECKSUM_PROGRESS progress,
                   void* progress_arg) {
  uint8_t percent = 0;
  for (STATUS_E status = S_DA_IN_PROGRESS; status == S_DA_IN_PROGRESS && x.ok();) {
    status = static_cast<STATUS_E>(x.Read32(10));
    if (status != S_DONE && status != S_DA_IN_PROGRESS) {
      const uint64_t page = x.Read64(13);
      FuncTrace(TraceKind::kError)
          .Print("checksum(%u%%): \"%s\"(%d) error!Occur at read page(0x%016llX), stop checksum!",
                 percent, StatusToString(status), status, static_cast<unsigned long long>(page));
      x.Fail(status);
      return;
    }
    const uint8_t reported = x.Read8(11);
    const uint64_t verified = x.Read64(12);
    if (reported <= 100) percent = reported;
    if (x.ok() && progress) progress(percent, verified, rom.m_flu.length(), progress_arg);
    x.Write8(14, ACK);
  }
}

}  // namespace

STATUS_E VerifyOneImageChecksum(DA_cmd& da, const RomFile& rom) {
  const RomUnitCheckSum* const sum = FindSum(da, rom);
  if (!sum) return 5;
  if (rom.m_checksum.is_set() && !rom.m_checksum.Check(sum->GetCheckSum())) {
    FuncTrace(TraceKind::kError)
        .Print("ROM(%s) buffer check failed, buffer checksum(0x%04X).", rom.m_name.c_str(),
               sum->GetCheckSum());
    return 6;
  }
  Exchange x(da);
  x.Write16(1, sum->GetCheckSum());
  ReadVerdict(x, rom, 2, 4, kSumTime);
  return x.result();
}

STATUS_E CMD_VerifyImageChecksum(DA_cmd& da, const DL_HANDLE& dl,
                                 CALLBACK_CHECKSUM_PROGRESS_INIT init, void* init_arg,
                                 CALLBACK_CHECKSUM_PROGRESS progress, void* progress_arg) {
  const std::vector<size_t> images = OrdinaryImages(dl);
  Exchange x(da);
  for (const size_t index : images) {
    const RomFile& rom = dl.m_rom_list[index];
    if (!x.ok()) break;
    if (init) init(init_arg, rom.m_name.c_str());
    const RomUnitCheckSum* const sum = FindSum(da, rom);
    if (!sum) return 31;
    char name[16] = {};
    std::memcpy(name, rom.m_name.data(), std::min(rom.m_name.size(), sizeof(name)));
    x.Write8(1, DA_VERIFY_IMG_CHKSUM_CMD);
    x.Write8(2, static_cast<uint8_t>(dl.m_storage_type));
    x.Write8(3, static_cast<uint8_t>(rom.m_rom_type));
    x.Write64(4, rom.m_begin_addr);
    x.Write64(5, rom.m_end_addr - rom.m_begin_addr + 1);
    x.Write16(7, sum->GetCheckSum());
    x.Write8(13, static_cast<uint8_t>(index));
    x.Write8(14, DA_cmd::GetDLImageStatus(index, images.front(), images.back()));
    x.Write(18, name, sizeof(name));
    FollowReading(x, rom, progress, progress_arg);
    ReadVerdict(x, rom, 15, 17, kSumAtEndTime);
  }
  return x.result();
}

}  // namespace burnkit
