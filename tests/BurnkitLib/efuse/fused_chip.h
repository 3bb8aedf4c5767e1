// A simulated chip with fuses, connected as its caller would, and a request for it.
#pragma once

#include <gmock/gmock.h>

#include "BurnkitLib/efuse/efuse_log.h"
#include "BurnkitLib/efuse/efuse_option.h"
#include "BurnkitLib/scoped_settings.h"
#include "BurnkitLib/session.h"
#include "support/bytes.h"

namespace burnkit {

using Words = simulator::chip::Fuses::Words;

inline constexpr EfuseFlag kSet = EFUSE_FLAG_SET;

inline constexpr char kAcKey[] = "A1A2A3A4B1B2B3B4C1C2C3C4D1D2D3D4";
inline constexpr char kHdmiKey[] = "E1E2E3E4E5E6E7E8E9EAEBECEDEEEFF0";
inline constexpr char kStbKey24[] = "616263646566676869707172737475767778798081828384";
inline constexpr char kStbKey32[] =
    "4142434445464748495051525354555657585991929394959697989931323334";
inline const std::string kModulus = std::string(255, 'C') + "5";

// The fuse words from there on that hold these bytes.
inline Words WordsAt(uint32_t offset, const std::string& hex) {
  Words words;
  const std::string bytes = Bytes(hex);
  for (size_t i = 0; i < bytes.size(); ++i) {
    words[offset + i / 4 * 4] |= uint32_t{static_cast<uint8_t>(bytes[i])} << i % 4 * 8;
  }
  return words;
}

inline Words operator+(Words words, const Words& more) {
  for (const auto& [offset, bits] : more) words[offset] |= bits;
  return words;
}

struct Records {
  Records& AcKey(const char* text = kAcKey) {
    secure.ac_key_blow = kSet;
    secure.ac_key.text = text;
    return *this;
  }
  Records& PublicKey(const char* exponent = "010001") {
    secure.sbc_pubk_hash_blow = kSet;
    secure.sbc_pubk_exponent = exponent;
    secure.sbc_pubk_modulus = kModulus.c_str();
    return *this;
  }
  Records& UsbId(uint16_t pid = 0xABCD) {
    common.usb_id_blow = kSet;
    common.usb_vid = 0x1234;
    common.usb_pid = pid;
    return *this;
  }
  Records& Spare(const char* text) {
    common.spare_blow = kSet;
    common.spare.text = text;
    common.spare_len = std::string_view(text).size() / 2;
    return *this;
  }
  Records& StbKey(int entry, const char* name, const char* text) {
    stb.keys[entry] = {kSet, {name}, 0, {text}};
    return *this;
  }
  Records& Number(int item, uint32_t value) {
    extra.items[item].data.number = {value, kSet};
    return *this;
  }

  EfuseCommonArg common{};
  EfuseSecureArg secure{};
  EfuseLockArg lock{};
  EfuseStbKeyArg stb{};
  EfuseExtraArg extra{};
};

enum Link { kAgent, kBootRom };

struct Model {
  uint16_t hw_code;
  uint32_t type;
  Link link = kAgent;
};
inline constexpr Model kQX2590{0x2590, 139}, kQX2660{0x2660, 135}, kQX2690{0x2690, 140},
    kQX2840{0x2840, 180}, kQX3230{0x3230, 141}, kQX3280{0x3280, 142};
inline constexpr Model kQX2610{0x2610, 131, kBootRom}, kQX2630{0x2630, 132, kBootRom},
    kQX2670{0x2670, 134, kBootRom}, kQX3240{0x3240, 137, kBootRom};

class FusedChip : public Session {
 public:
  explicit FusedChip(Model model)
      : Session({.stage = StageOf(model),
                 .hw_code = model.hw_code,
                 .hw_subcode = static_cast<uint16_t>(model.type == 133 ? 0x8B00 : 0x8A00)}),
        model_(model) {
    static const ScratchFolder logs;
    SetLogFilename(logs / "tool/log/library.log");
    EfuseLogger::Open();
    SetLogFilename("");
    EfuseOption::UseFolder(folder.path());
    target.Memory().Write(0x70026004, Bytes("01CA"));  // QX2610 shows its version there
    for (const uint32_t rail : {0x21E, 0x24C, 0x36A}) target.Pmic().Write(rail, {"\0\x50", 2});
    target.Pmic().Write(0x6B, "\x50");
    target.Pmic().Write(0x100, "\x10\x23");  // what the PMIC of a QX3230 says it is
    Open();
  }
  ~FusedChip() { EfuseOption::UseFolder(""); }

  void Reconnect() {
    Burnkit_Disconnect_BROM(&ft);
    target.Restart(StageOf(model_));
    stop = 0;
    Open();
  }

  // The sections of brom.ini are called W, R, V, D and X.
  void Options(const std::string& sections) {
    char head[16];
    std::snprintf(head, sizeof(head), "[EFUSE_%04x]\n", model_.hw_code);
    folder.Write("brom.ini", head + ("WriteOption=W\nReadOption=R\nVerifyOption=V\nDebugOption=D\n"
                                     "ExtraOption=X\n" +
                                     sections));
  }
  void LeaveVoltagesToBootRom() { folder.Write("option.ini", "[BLOWN]\nbrom=1\n"); }

  STATUS_E Blow(const Records& r) {
    return Burnkit_WriteEfuseAll_Ex(ft, &r.common, &r.secure, &r.lock, &r.stb, &r.extra);
  }
  STATUS_E Read(Records* r) {
    return Burnkit_ReadEfuseAll_Ex(ft, &r->common, &r->secure, &r->lock, &r->stb, &r->extra);
  }

  simulator::chip::Fuses& fuses() { return target.Efuses(); }
  std::string PmicAt(uint32_t address) { return Hex(target.Pmic().Read(address, 2)); }
  bool IsAtRest() { return !fuses().IsUnlocked() && !fuses().IsInMarginMode(); }

  const ScratchFolder folder;
  const ScopedSettings settings{simulator::chip::kTargetSettings};

 private:
  static simulator::chip::Stage StageOf(Model model) {
    return model.link == kAgent ? simulator::chip::Stage::kAgent : simulator::chip::Stage::kBootRom;
  }
  void Open() {
    if (model_.link == kBootRom) {
      ASSERT_EQ(FindChip(), S_DONE);
      ASSERT_EQ(ft->m_brom->GetBBChipType(), model_.type);
    } else {
      Attach();
      ft->m_da_report.m_bbchip_type = model_.type;
    }
  }

  const Model model_;
};

}  // namespace burnkit
