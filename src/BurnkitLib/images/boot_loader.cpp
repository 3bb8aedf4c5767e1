#include "BurnkitLib/images/boot_loader.h"

#include <algorithm>

#include "BurnkitLib/crypto/hash.h"
#include "BurnkitLib/crypto/rsa.h"
#include "BurnkitLib/host/byte_reader.h"
#include "BurnkitLib/host/chip_types.h"
#include "BurnkitLib/host/debugconf.h"
#include "BurnkitLib/host/trace.h"
#include "BurnkitLib/images/gfh.h"

namespace burnkit {
namespace {

using Bytes = std::span<const uint8_t>;

constexpr size_t kBlockHeader = 8;
constexpr size_t kBLInfoSize = 12;
constexpr size_t kSignatureSize = 128;
constexpr uint16_t kExtensionFile = 9;
enum : uint8_t { kHashOnly = 1, kSignatureOnly, kHashAndSignature };

// The boot loaders of these chips are proved in ways that only the chips know.
bool IsUnchecked(uint32_t bbchip_type) {
  return bbchip_type >= QX2840 && bbchip_type <= AUTO_DETECT_BBCHIP;
}

STATUS_E Refuse(STATUS_E status, const char* why) {
  FuncTrace(TraceKind::kError).Print("%s", why);
  return status;
}

STATUS_E RefuseHeader(STATUS_E status, const RomFile& rom, const char* what, GFHResult why) {
  FuncTrace(TraceKind::kError).Print("%s - %s error(0x%08X)!  ", rom.m_name.c_str(), what, why);
  return status;
}

// Whatever is there, unjudged. The target is told the length that it will get.
BootLoaderHeaders CopyHeaders(Bytes image, uint64_t length) {
  BootLoaderHeaders headers;
  headers.m_file_len = static_cast<uint32_t>(length);
  const GFHFileInfo info(image);
  if (lib_gfh_check_file_info(info) != GFH_OK) return headers;
  headers.m_file_type = info.m_file_type;
  headers.m_flash_dev = ByteReader(image).U8(26);
  headers.m_max_size = info.m_max_size;
  headers.m_content_offset = info.m_content_offset;
  headers.m_bl_attr = ByteReader(FindGFHBlock(image, GFH_BL_INFO)).U32(8);

  ByteReader anti_clone(FindGFHBlock(image, GFH_ANTI_CLONE));
  headers.m_ac_enable = anti_clone.U8(8) | anti_clone.U8(9);
  headers.m_ac_offset = anti_clone.U32(12);
  headers.m_ac_len = anti_clone.U32(16);

  if (const Bytes block = FindGFHBlock(image, GFH_CHECK_CONFIG); !block.empty()) {
    ByteReader config(block);
    headers.m_check_config = {config.U32(8), config.U32(12), config.Text(16, 16),
                              config.Text(32, std::max<size_t>(block.size(), 32) - 32)};
  }
  if (const Bytes block = FindGFHBlock(image, GFH_BL_SEC_KEY); !block.empty()) {
    headers.m_key_hash = SHA256(block.subspan(kBlockHeader)).value_or(SHA256Digest{});
  }
  return headers;
}

STATUS_E CheckDspHeaders(const BootLoaderHeaders& headers) {
  if (headers.m_file_type != kDspLoaderFile) {
    FuncTrace(TraceKind::kError)
        .Print("[DSP_LOG]GFH FILE INFO file type error (0x%x), should be 0x3", headers.m_file_type);
    return S_DL_PC_BL_INVALID_GFH_FILE_INFO;
  }
  if (!headers.m_check_config)
    FuncTrace().Print("[DSP_LOG]DSP_BL not support check config mechanism");
  return S_DONE;
}

// `key` stays all zero when the image has none, which proves no signature.
STATUS_E CheckHeaders(const RomFile& rom, RsaKeyRecord* key) {
  const Bytes image = rom.m_flu.buffer();
  const GFHFileInfo info(image);
  Bytes block;
  GFHResult result = lib_gfh_find(image, GFH_FILE_INFO, &block);
  if (result != GFH_OK) {
    return RefuseHeader(S_DL_PC_BL_INVALID_GFH_FILE_INFO, rom, "Load GFH_FILE_INFO", result);
  }
  if (info.m_file_len != image.size()) {
    FuncTrace(TraceKind::kError)
        .Print("File length (%zu) / GFH specified file length (%u)", image.size(), info.m_file_len);
    return RefuseHeader(S_DL_PC_BL_INVALID_GFH_FILE_INFO, rom, "Parse GFH_FILE_INFO",
                        GFH_BAD_FILE_LENGTH);
  }
  if (rom.BaseName() == "DSP_BL") {
    const STATUS_E status = CheckDspHeaders(rom.m_bl_headers);
    if (status != S_DONE) return status;
  }

  result = lib_gfh_find(image, GFH_BL_INFO, &block);
  if (block.size() < kBLInfoSize) {
    return RefuseHeader(S_DL_PC_BL_INVALID_GFH_BL_INFO, rom, "Load GFH_BL_INFO", result);
  }
  block = FindGFHBlock(image, GFH_ANTI_CLONE);
  result = block.empty() ? GFH_OK : lib_gfh_check_anti_clone(info, block);
  if (result != GFH_OK) {
    return RefuseHeader(S_DL_PC_BL_INVALID_GFH_ANTI_CLONE, rom, "Parse GFH_ANTI_CLONE", result);
  }
  block = FindGFHBlock(image, GFH_BL_SEC_KEY);
  if (block.empty()) {
    FuncTrace(TraceKind::kWarning).Print("Load GFH_BL_SEC_KEY not found");
    return S_DONE;
  }
  const std::optional<RsaKeyRecord> record = RsaKeyRecord::From(block.subspan(kBlockHeader));
  if (!record) {
    FuncTrace(TraceKind::kError).Print("Type (%d) / Size (%zu)", GFH_BL_SEC_KEY, block.size());
    return S_DL_PC_BL_INVALID_BL_SEC_K;
  }
  *key = *record;
  return S_DONE;
}

STATUS_E VerifySignature(const RsaKeyRecord& key, Bytes signature, const SHA256Digest& digest) {
  std::vector<uint8_t> plain;
  if (signature.empty() || rsa_block_process(key, RsaDirection::kDecrypt, signature, kSignatureSize,
                                             &plain) != RsaResult::kDone) {
    return Refuse(S_DL_BL_SIG_FAIL, "SV5 Bootloader Signature Decryption Failed");
  }
  plain.resize(digest.size());
  if (std::ranges::equal(plain, digest)) return S_DONE;
  return Refuse(S_DL_BL_SIG_MISMATCH, "SV5 Bootloader Signature Verification Failed");
}

STATUS_E Verify(Bytes image, const RsaKeyRecord& key, const int* stop) {
  constexpr const char* kKinds[] = {"Hash only", "Signature only", "Hash + Signature"};
  const GFHFileInfo info(image);
  const uint8_t kind = info.m_sig_type;
  if (kind < kHashOnly || kind > kHashAndSignature) {
    return Refuse(S_DL_BL_SIG_TYPE_UNSUPPORTED, "PL Verification: Unsupported Signature Type");
  }
  FuncTrace().Print("PL Verification: %s", kKinds[kind - kHashOnly]);
  if (IsLoadStopped(stop)) return S_STOP;
  if (info.m_file_type == kDspLoaderFile) {
    FuncTrace().Print("DSP_BL detected...");
    return S_DONE;
  }

  const size_t hashed = image.size() - std::min<size_t>(info.m_sig_len, image.size());
  const std::optional<SHA256Digest> digest = SHA256(image.first(hashed));
  if (!digest) return Refuse(S_DL_BL_HASH_FAIL, "SV5 Bootloader Hash Calculation Failed");
  ByteReader proof(image.subspan(hashed));
  const size_t hash_at = kind == kHashAndSignature ? 4 : 0;
  if (kind != kSignatureOnly &&
      !std::ranges::equal(proof.Bytes(hash_at, digest->size()), *digest)) {
    return Refuse(S_DL_BL_HASH_MISMATCH, "SV5 Bootloader Hash Verification Failed");
  }
  if (IsLoadStopped(stop)) return S_STOP;
  if (kind == kHashOnly) return S_DONE;
  const size_t signature_at = kind == kHashAndSignature ? hash_at + digest->size() : 0;
  return VerifySignature(key, proof.Bytes(signature_at, kSignatureSize), *digest);
}

}  // namespace

STATUS_E UpdateRomFileInfoByPreloader(RomFile* rom, uint32_t bbchip_type, const int* stop) {
  FuncTrace().Print("Loading SV5 BL, name = %s, bbchiptype : %u", rom->m_name.c_str(), bbchip_type);
  rom->m_bl_headers = CopyHeaders(rom->m_flu.buffer(), rom->m_flu.length());
  if (IsUnchecked(bbchip_type)) return S_DONE;
  RsaKeyRecord key;
  const STATUS_E result = CheckHeaders(*rom, &key);
  return result != S_DONE ? result : Verify(rom->m_flu.buffer(), key, stop);
}

bool CheckPreloaderExtVer(const BBChipID& chip, uint32_t version) {
  if (debugconf::instance().get_bool("download.bootloader.skip_ext", false)) {
    FuncTrace().Print("skipped!!");
    return false;
  }
  const auto& die = chip.DigitalDie;
  const uint32_t own = uint32_t{die.hw_subcode} << 16 | die.sw_ver;
  FuncTrace().Print("(%x %x %x %x %x %x)", die.hw_code, die.hw_subcode, die.hw_ver, die.sw_ver,
                    version, own);
  if (die.hw_subcode == 0x8A00) {
    if (die.hw_code == 0x2630) return die.hw_ver >= 0xCB00 && own >= version;
    return die.hw_code == 0x2660 && own == version;
  }
  if (die.hw_subcode != 0x8B00 || version < 0x8B000000) return false;
  if (die.hw_code == 0x2640 && (version & 0xFFFF) == 0xE201 && die.sw_ver == 0xE100) return true;
  return (die.hw_code == 0x2630 || die.hw_code == 0x2640) && own >= version;
}

// Extensions are appended, so the search goes backwards; it ends at the first file of another kind.
std::optional<RomFile> GetPreloaderExt(const BBChipID& chip, const RomFile& preloader) {
  if (preloader.BaseName() != "PRELOADER") return std::nullopt;
  const Bytes image = preloader.m_flu.buffer();
  for (size_t rest = 4; rest < image.size(); rest += 4) {
    const Bytes file = image.last(rest);
    if (file[0] != 'M' || FindGFHBlock(file, GFH_FILE_INFO).empty()) continue;
    const GFHFileInfo info(file);
    if (info.m_file_type != kExtensionFile) {
      FuncTrace().Print("file type not match(%x)!!", info.m_file_type);
      break;
    }
    if (info.m_file_len > rest) {
      FuncTrace().Print("invalid rom (%x > %zx)!!", info.m_file_len, rest);
      break;
    }
    if (!CheckPreloaderExtVer(chip, info.m_file_ver)) {
      FuncTrace().Print("skip ver(%x)!!", info.m_file_ver);
      continue;
    }
    FuncTrace().Print("found ROM at %08zX, len(%08X)", image.size() - rest, info.m_file_len);
    if (FindGFHBlock(file, GFH_BL_INFO).empty()) continue;

    RomFile extension;
    extension.m_name = "RSV3";
    extension.m_rom_type = SV5_BL_BIN;
    extension.m_enable = preloader.m_enable;
    extension.m_flu = preloader.m_flu;
    extension.m_flu.Narrow(image.size() - rest, info.m_file_len);
    BootLoaderHeaders& headers = extension.m_bl_headers = CopyHeaders(file, info.m_file_len);
    headers.m_ac_enable = headers.m_ac_offset = headers.m_ac_len = 0;
    if (headers.m_bl_attr & 1) return extension;
    FuncTrace().Print("attr not match(%x)!!", headers.m_bl_attr);
    break;
  }
  return std::nullopt;
}

}  // namespace burnkit
