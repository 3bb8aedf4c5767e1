// The commands that a boot ROM knows before the host knows its chip.
#include <algorithm>
#include <array>

#include "BurnkitLib/bootrom/brom_base.h"
#include "BurnkitLib/bootrom/brom_exchange.h"
#include "BurnkitLib/host/pause.h"
#include "BurnkitLib/host/target_settings.h"
#include "BurnkitLib/host/trace.h"
#include "BurnkitLib/images/da_entry.h"

namespace burnkit {
namespace {

// The words of these blocks go most significant byte first, like any others.
STATUS_E CheckBlock(const BRomDataBlock& block, size_t index, std::source_location where) {
  const bool is_empty = block.m_data.empty();
  if (!is_empty && block.m_data.size() % 2 == 0) return S_DONE;
  FuncTrace(TraceKind::kError, where)
      .Print("%s m_blocks[%zu]={ m_baseaddr(0x%08X), m_data(%p), m_data_len(%zu) }.",
             is_empty ? "invalid block!" : "block length is not even number!", index,
             block.m_baseaddr, block.m_data.data(), block.m_data.size());
  return is_empty ? 3 : 4;
}

void SendWords(BRomExchange& x, std::span<const uint8_t> words, bool is_echoed) {
  std::array<uint8_t, BRomExchange::kPacketLength> sent, echo{};
  for (size_t i = 0; i < words.size(); ++i) sent[i] = words[i ^ 1];
  x.Write(9, {sent.data(), words.size()}, "send data");
  if (!is_echoed) return;
  x.Read(10, {echo.data(), words.size()}, "get echo");
  if (!x.ok() || std::equal(sent.begin(), sent.begin() + words.size(), echo.begin())) return;
  VelkTrace(TraceKind::kError)
      .Print("write_buf != read_buf\nwrite_buf[%zu]:\n%s\nread_buf[%zu]:\n%s", words.size(),
             VelkTrace::HexDump(sent.data(), words.size()).c_str(), words.size(),
             VelkTrace::HexDump(echo.data(), words.size()).c_str());
  x.Fail(11);
}

// The boot ROM's verdict on a signature: 0 for a good one.
uint8_t ReadVerdict(BRomExchange& x, STATUS_E step, uint32_t timeout_ms,
                    std::source_location where = std::source_location::current()) {
  const uint8_t error_code = x.Read8(step, "get result", timeout_ms);
  if (error_code == 0) return 0;
  FuncTrace(TraceKind::kError, where).Print("err_code(0x%02X). ", error_code);
  x.Fail(step + 1);
  return error_code;
}

}  // namespace

// A target that doesn't know the question repeats it.
STATUS_E BRom_Base::AskVersion(const char* name, uint8_t question, uint8_t* version,
                               std::source_location where) {
  BRomExchange x(*this, where);
  x.Write(1, {&question, 1}, name);
  const uint8_t answer = x.Read8(2, name);
  if (!x.ok()) return x.result();
  *version = answer;
  if (answer == question) {
    FuncTrace(TraceKind::kWarn, where).Print("%s(0x%02X) is not support!", name, question);
    return 3;
  }
  FuncTrace(TraceKind::kDebug, where).Print("ver(0x%02X). ", answer);
  return S_DONE;
}

STATUS_E BRom_Base::BRom_GetVer(uint8_t* version) {
  const STATUS_E result = AskVersion("BROM_SCMD_GET_BROM_VER", 0xFF, version);
  m_brom_ver_valid |= result == S_DONE;
  return result;
}

STATUS_E BRom_Base::BRom_GetBootLoaderVer(uint8_t* version) {
  return AskVersion("BLDR_CMD_GET_BLDR_VER", 0xFE, version);
}

STATUS_E BRom_Base::BRom_GetFWVer(std::span<char> text, uint32_t* length) {
  std::array<uint8_t, 256> whole{};
  BRomExchange x(*this);
  x.Command(2, 0xBF);
  const uint8_t count = x.Read8(3, "get FW length");
  if (count != 0) x.Read(2, {whole.data(), count}, "get FW version", kCommandTime);
  if (!x.ok()) return x.result();
  *length = count;
  std::copy_n(whole.begin(), std::min(text.size(), whole.size()), text.begin());
  text.back() = '\0';
  FuncTrace().Print("Get FW Length = %d", count);
  FuncTrace().Print("FW Version (%s)", reinterpret_cast<const char*>(whole.data()));
  return S_DONE;
}

STATUS_E BRom_Base::BRom_GetHWCode(uint16_t* hw_code) {
  BRomExchange x(*this);
  x.Command(2, 0xFD);
  *hw_code = x.Read16(3, "Get HW code", 5000);
  x.Read16(4, "get status");  // whatever it is
  if (x.ok()) FuncTrace().Print("HW Code (0x%x)", *hw_code);
  return x.result();
}

STATUS_E BRom_Base::BRom_GetHWSWVer(uint16_t* hw_ver, uint16_t* sw_ver, uint16_t* hw_subcode) {
  BRomExchange x(*this);
  x.Command(2, 0xFC);
  *hw_subcode = x.Read16(3, "get HW sub ver");
  *hw_ver = x.Read16(4, "get HW ver");
  *sw_ver = x.Read16(5, "get SW ver");
  x.Read16(6, "get status");  // whatever it is
  if (!x.ok()) return x.result();
  FuncTrace().Print("HW_VER(0x%x), SW_VER(0x%x), HW_SUBCODE(0x%x)", *hw_ver, *sw_ver, *hw_subcode);
  return S_DONE;
}

STATUS_E BRom_Base::BRom_BootLoaderReady() {
  BRomExchange x(*this);
  x.Command(1, 0xB8);
  const uint8_t answer = x.Read8(2, "read BL Ready response");
  if (answer == 0) return x.result();
  FuncTrace(TraceKind::kError).Print("BL is not Ready! Response(%d).", answer);
  return answer;
}

STATUS_E BRom_Base::Enable_PL_Chanllenge() {
  constexpr uint8_t kCommand = 0xE3, kNoLoader = 0xFE;
  const FuncTrace error(TraceKind::kError);
  if (m_pl_challenge_done) return S_DONE;
  uint8_t version = 0;
  if (const STATUS_E result = BRom_GetBootLoaderVer(&version)) {
    if (version == kNoLoader) {
      FuncTrace().Print("device is in Brom mode, not prelaoder mode.");
      return STATUS_BROM_CONNECT_NOT_PL;
    }
    error.Print("get preloader version fail ret 0x%x", result);
    return MapFailure(result, S_BROM_PL_SEC_VER_FAIL);
  }
  const auto expected = TargetSettings::Current()->preloader_challenge_answer.Need();
  if (!expected) return S_UNSUPPORTED_OPERATION;

  BRomExchange x(*this);
  x.Write(1, {&kCommand, 1}, "send command");
  const uint8_t answer = x.Read8(2, "get response", kAnswerTime);
  if (!x.ok()) return x.cause();
  if (answer != *expected) {
    if (answer == kCommand) {
      error.Print(
          "There is no preloader chanllenge handle functions! target preloader is illegal.");
    } else {
      error.Print("Target preloader response value error : 0x%x", answer);
    }
    return S_BROM_PL_SEC_VER_FAIL;
  }
  const uint16_t status = x.Read16(3, "get status");
  if (status != 0) {
    error.Print("Target preloader challenge value error : 0x%x", status);
    x.Fail(S_BROM_PL_SEC_VER_FAIL);
  }
  m_pl_challenge_done = x.ok();
  return MapFailure(x.result(), S_BROM_PL_SEC_VER_FAIL);
}

STATUS_E BRom_Base::BRom_ReadCmd16Old(uint32_t address, std::span<uint16_t> values) {
  return BRomExchange(*this).Memory({.code = 0xA2, .word_step = 4}, address, values);
}

STATUS_E BRom_Base::BRom_ReadCmd32(uint32_t address, std::span<uint32_t> values) {
  return BRomExchange(*this).Memory({.code = 0xAF, .word_step = 4}, address, values);
}

STATUS_E BRom_Base::BRom_WriteCmd16(uint32_t address, std::span<const uint16_t> values) {
  return BRomExchange(*this).Memory({.code = 0xA1, .word_step = 4}, address, values);
}

STATUS_E BRom_Base::BRom_WriteCmd32(uint32_t address, std::span<const uint32_t> values) {
  return BRomExchange(*this).Memory({.code = 0xD4, .word_step = 4}, address, values);
}

STATUS_E BRom_Base::BRom_CheckSumCmd(uint32_t address, uint32_t word_count, uint16_t* checksum) {
  BRomExchange x(*this);
  x.Command(1, 0xA4);
  x.Echo32(2, address, "send base address");
  x.Echo32(3, word_count, "send number of word");
  *checksum = x.Read16(4, "get chksum");
  return x.result();
}

STATUS_E BRom_Base::BRom_WriteBuf(std::span<const BRomDataBlock> blocks,
                                  const BRomUploadCallbacks& callbacks) {
  if (!IsValidBlockCount(blocks.size())) return 2;
  if (blocks.size() > 2) blocks = blocks.first(blocks.size() - 2);
  for (size_t i = 0; i < blocks.size(); ++i) {
    const STATUS_E result = CheckBlock(blocks[i], i, std::source_location::current());
    if (result != S_DONE) return result;
  }
  BRomUploadProgress progress(*this, blocks, callbacks);
  if (!progress.ok()) return 5;

  BRomExchange x(*this);
  for (size_t i = 0; i < blocks.size(); ++i) {
    const uint32_t address = blocks[i].m_baseaddr;
    const std::span<const uint8_t> data = blocks[i].m_data;
    const uint32_t word_count = static_cast<uint32_t>(data.size() / 2);
    FuncTrace().Print("sending m_blocks[%zu]={ m_baseaddr(0x%08X), m_data(%p), m_data_len(%zu) }.",
                      i, address, data.data(), data.size());
    x.Command(6, m_usb_cable ? 0xAD : 0xA1);
    x.Echo32(7, address, "send base address");
    x.Echo32(8, word_count, "send number of word");
    for (auto rest = data; !rest.empty() && x.ok();) {
      const size_t length = std::min(rest.size(), BRomExchange::kPacketLength);
      SendWords(x, rest.first(length), !m_usb_cable);
      if (x.ok()) progress.Add(length);
      rest = rest.subspan(length);
    }
    if (x.ok()) Pause(200);
    uint16_t brom_checksum = 0;
    x.Do(12, [&] { return BRom_CheckSumCmd(address, word_count, &brom_checksum); });
    x.ExpectCheckSum(data, brom_checksum);
    if (!x.ok()) return x.result();
  }
  FuncTrace().Print("all blocks are sent, DONE!");
  return S_DONE;
}

STATUS_E BRom_Base::BRom_JumpCmd(uint32_t jump_addr) {
  FuncTrace(TraceKind::kError)
      .Print("Legacy unsupported operation, jump_addr(0x%08X). ", jump_addr);
  return S_UNSUPPORTED_OPERATION;
}

STATUS_E BRom_Base::BRom_JumpBLCmd() {
  BRomExchange x(*this);
  x.Command(1, 0xD6);
  const uint16_t status = x.Read16(3, "get status");  // for people only
  if (x.ok()) FuncTrace().Print("BROM_STATUS = 0x%04X.", status);
  return x.result();
}

STATUS_E BRom_Base::BRom_JumpTulmCmd() {
  BRomExchange x(*this);
  x.Command(1, 0xB7);
  return x.result();
}

STATUS_E BRom_Base::BRom_JumpAndVerify(uint32_t jump_addr, uint32_t sig_addr, uint32_t sig_len,
                                       uint8_t* error_code) {
  constexpr uint32_t kInAgentMemory = 1 << 30;
  FuncTrace().Print("jump_addr(0x%08X), sig_addr(0x%08X), sig_len(%u). ", jump_addr, sig_addr,
                    sig_len);
  BRomExchange x(*this);
  x.Command(1, 0xA8);
  x.Echo32(2, jump_addr, "send jump address");
  x.Echo32(3, sig_addr, "send sig address");
  x.Echo32(4, sig_len, "send sig length");
  if (!x.ok()) return x.result();
  FuncTrace().Print(jump_addr & kInAgentMemory ? "wait for DA Authentication ... "
                                               : "wait for Secure Boot Check ... ");
  *error_code = ReadVerdict(x, 5, 20000);
  return x.result();
}

STATUS_E BRom_Base::BRom_JumpAndVerify4EndUser(uint32_t jump_addr, const DAEntry& entry,
                                               uint8_t* error_code) {
  BRomExchange x(*this);
  x.Command(1, 0xA8);
  x.Echo32(2, static_cast<uint32_t>(entry.m_regions.size()),
           "send number of encrypted load region");
  for (const DALoadRegion& region : entry.m_regions) {
    if (!x.ok()) break;
    x.Echo32(4, region.m_start_addr, "send m_start_addr");
    x.Echo32(5, static_cast<uint32_t>(region.m_buf.size()), "send m_len");
    x.Echo32(6, region.m_sig_offset, "send m_sig_offset");
    x.Echo32(7, region.m_sig_len, "send m_sig_len");
    *error_code = ReadVerdict(x, 8, kCommandTime);
  }
  x.Echo32(10, jump_addr, "send jump address");
  return x.result();
}

}  // namespace burnkit
