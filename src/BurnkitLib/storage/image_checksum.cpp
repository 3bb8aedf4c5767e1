#include "BurnkitLib/storage/image_checksum.h"

#include "BurnkitLib/agent/agent_exchange.h"
#include "BurnkitLib/agent/command_codes.h"
#include "BurnkitLib/host/trace.h"

namespace burnkit {
namespace {

// The agent reads the whole image back first.
constexpr uint32_t kSumTime = 240000;
constexpr uint32_t kSumAtEndTime = 480000;

// Null when the image hasn't been sent.
const RomUnitCheckSum* QueryCheckSumObjByRomName(const DA_cmd& da, const std::string& name) {
  const auto found = da.m_rom_chksum_obj_map.find(name);
  if (found != da.m_rom_chksum_obj_map.end()) return found->second.get();
  FuncTrace(TraceKind::kError).Print("rom(%s) is not found in m_rom_chksum_obj_map!", name.c_str());
  return nullptr;
}

// The agent explains a mismatch with a sum of its own. The three steps follow each other.
void ReadVerdict(AgentExchange& x, STATUS_E first_step, uint32_t timeout_ms) {
  const uint8_t verdict = x.Read8(first_step, timeout_ms);
  if (!x.ok()) return;
  if (verdict == ACK) {
    FuncTrace().Print("Checksum matched!");
    return;
  }
  FuncTrace(TraceKind::kError).Print("Checksum mismatched!");
  const uint16_t on_flash = x.Read16(first_step + 1);
  if (x.ok()) FuncTrace(TraceKind::kError).Print("checksumOnFlash = 0x%04X", on_flash);
  x.Fail(first_step + 2);
}

// The agent tells how far it is until it has read everything. `Position` is as wide as its places
// in the storage are on the wire.
template <class Position>
void FollowReading(AgentExchange& x, uint64_t length, const ChecksumProgress& whom) {
  uint8_t percent = 0;
  for (STATUS_E status = S_DA_IN_PROGRESS; status == S_DA_IN_PROGRESS && x.ok();) {
    status = static_cast<STATUS_E>(x.Read32(10));
    if (status != S_DONE && status != S_DA_IN_PROGRESS) {
      const uint64_t page = x.ReadNumber<Position>(13);
      FuncTrace(TraceKind::kError)
          .Print("checksum(%u%%): \"%s\"(%d) error!Occur at read page(0x%016lX), stop checksum!",
                 percent, StatusToString(status), status, page);
      x.Fail(status);
      return;
    }
    const uint8_t reported = x.Read8(11);
    const uint64_t verified = x.ReadNumber<Position>(12);
    if (reported <= 100) percent = reported;
    if (x.ok() && whom.progress) whom.progress(percent, verified, length, whom.progress_arg);
    x.Write8(14, ACK);
  }
  if (x.ok()) FuncTrace().Print("checksum(%u%%) done!", percent);
}

// `verify` gets the exchange, an image's index and the sums of what was sent.
template <class Verify>
STATUS_E VerifyEach(DA_cmd& da, const Layout& layout, const ChecksumProgress& whom, Verify verify) {
  AgentExchange x(da);
  for (size_t i = 0; i < layout.m_rom_list.size() && x.ok(); ++i) {
    const RomFile& rom = layout.m_rom_list[i];
    if (!rom.m_enable || rom.m_rom_type == SV5_BL_BIN) continue;
    if (whom.init) whom.init(whom.init_arg, rom.m_name.c_str());
    const RomUnitCheckSum* const sum = QueryCheckSumObjByRomName(da, rom.m_name);
    if (!sum) return 31;
    FuncTrace().Print("Verifying %s, rom_type(0x%02X). Sending checksum (0x%04X).",
                      rom.m_flu.filepath().c_str(), rom.m_rom_type, sum->GetVerifyCheckSum());
    verify(x, i, *sum);
  }
  return x.result();
}

}  // namespace

RomUnitCheckSum& UpdateCheckSumObjMap(DA_cmd& da, const std::string& name) {
  std::shared_ptr<RomUnitCheckSum>& sum = da.m_rom_chksum_obj_map[name];
  if (!sum) sum = std::make_shared<RomUnitCheckSum>();
  return *sum = {};
}

bool DoRomBufferCheck(const RomFile& rom, uint16_t sent) {
  if (!rom.m_checksum.is_set()) {
    FuncTrace().Print("ROM(%s) buffer integrity check is skipped", rom.m_name.c_str());
  } else if (rom.m_checksum.Check(sent)) {
    FuncTrace().Print("ROM(%s) buffer integrity check pass.", rom.m_name.c_str());
  } else {
    FuncTrace(TraceKind::kError).Print("ROM(%s) buffer check failed!", rom.m_name.c_str());
    return false;
  }
  return true;
}

STATUS_E VerifyOneImageChecksum(DA_cmd& da, const RomFile& rom) {
  const RomUnitCheckSum* const sum = QueryCheckSumObjByRomName(da, rom.m_name);
  if (!sum) return 5;
  FuncTrace().Print("ROM(%s) sent buffer checksum (0x%04X)", rom.m_name.c_str(),
                    sum->GetCheckSum());
  if (!DoRomBufferCheck(rom, sum->GetCheckSum())) return 6;
  AgentExchange x(da);
  x.Write16(1, sum->GetCheckSum());
  ReadVerdict(x, 2, kSumTime);
  return x.ok() && sum->IsCutShort() ? RefuseCutImage(rom) : x.result();
}

STATUS_E CMD_VerifyImageChecksum(DA_cmd& da, const Layout& layout, const ChecksumProgress& whom) {
  const std::vector<size_t> images = layout.OrdinaryImages();
  const size_t first = images.empty() ? 0 : images.front();
  const size_t last = images.empty() ? 0 : images.back();
  return VerifyEach(
      da, layout, whom, [&](AgentExchange& x, size_t index, const RomUnitCheckSum& sum) {
        const RomFile& rom = layout.m_rom_list[index];
        const uint64_t length =
            sum.GetSparseExpandedSize().value_or(rom.m_end_addr - rom.m_begin_addr + 1);
        char name[16] = {};
        rom.m_name.copy(name, sizeof(name));
        FuncTrace().Print(
            "send DA_VERIFY_IMG_CHKSUM_CMD(0x%02X). send storage type(0x%02X). img_addr(0x%016lX). "
            "%s image length(0x%016lX)",
            DA_VERIFY_IMG_CHKSUM_CMD, layout.m_storage_type, rom.m_begin_addr,
            sum.GetSparseExpandedSize() ? "Sparse" : "Non-sparse", length);
        x.Write8(1, DA_VERIFY_IMG_CHKSUM_CMD);
        x.Write8(2, static_cast<uint8_t>(layout.m_storage_type));
        x.Write8(3, static_cast<uint8_t>(rom.m_rom_type));
        x.Write64(4, rom.m_begin_addr);
        x.Write64(5, length);
        x.Write16(7, sum.GetVerifyCheckSum());
        x.Write8(13, static_cast<uint8_t>(index));
        x.Write8(14, DA_cmd::GetDLImageStatus(index, first, last));
        x.Write(18, name, sizeof(name));
        FollowReading<uint64_t>(x, length, whom);
        ReadVerdict(x, 15, kSumAtEndTime);
      });
}

STATUS_E VerifyImageChecksum(DA_cmd& da, const Layout& layout, const ChecksumProgress& whom) {
  return VerifyEach(da, layout, whom,
                    [&](AgentExchange& x, size_t index, const RomUnitCheckSum& sum) {
                      const RomFile& rom = layout.m_rom_list[index];
                      x.Write8(5, static_cast<uint8_t>(rom.m_rom_type));
                      x.Write16(1, sum.GetVerifyCheckSum());
                      x.Write16(2, 0);
                      FollowReading<uint32_t>(x, rom.m_flu.length(), whom);
                      ReadVerdict(x, 2, kSumAtEndTime);
                    });
}

}  // namespace burnkit
