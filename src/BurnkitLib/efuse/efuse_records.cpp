#include "BurnkitLib/efuse/efuse_records.h"

#include <algorithm>
#include <span>

#include "BurnkitLib/bootrom/chip_reg_map.h"
#include "BurnkitLib/crypto/digital_signature_utility.h"
#include "BurnkitLib/efuse/efuse_log.h"
#include "System/text.h"

namespace burnkit {
namespace {

std::vector<uint32_t> ToWords(std::span<const uint8_t> bytes) {
  std::vector<uint32_t> words((bytes.size() + 3) / 4);
  for (size_t i = 0; i < bytes.size(); ++i) words[i / 4] |= uint32_t{bytes[i]} << i % 4 * 8;
  return words;
}

// Without those of "0x".
size_t CountDigits(std::string_view text) {
  const auto count = [&](std::string_view set) {
    return std::ranges::count_if(text, [&](char c) { return set.find(c) != set.npos; });
  };
  return count("0123456789abcdefABCDEF") - count("xX");
}

// What no key has, but other tools' prints and dumps of one. Null if there is nothing.
const char* FindSlip(const KeyParts& parts) {
  const auto first = std::ranges::find_if(parts.exponent, [](uint8_t byte) { return byte != 0; });
  const IntegerBuffer exponent(first, parts.exponent.end()), &modulus = parts.modulus;
  if (exponent == IntegerBuffer{0x06, 0x55, 0x37}) {
    return "the exponent is hexadecimal: write 010001 for 65537.";
  }
  if (!exponent.empty() && exponent.back() % 2 == 0) {
    return "the exponent is even: its highest byte comes first.";
  }
  // The places in a DER file were off: a sign is before a modulus from 0x80 on, and the exponent
  // behind it. Or zeros fill up a shorter key.
  constexpr uint8_t kExponentInDer[] = {2, 3, 1, 0, 1};
  if ((modulus[0] == 0 && (modulus[1] == 0 || modulus[1] >= 0x80)) ||
      std::equal(std::begin(kExponentInDer), std::end(kExponentInDer),
                 modulus.end() - std::size(kExponentInDer))) {
    return "the modulus begins or ends with bytes that aren't part of it.";
  }
  return nullptr;
}

}  // namespace

std::vector<EfuseBit> BitsOf(const EfuseRecords& records) {
  std::vector<EfuseBit> bits;
  const auto both_ways = [&](std::string name, int32_t reg_id, int bit, EfuseFlag& flag) {
    bits.push_back({std::move(name), reg_id, 1u << bit, &flag, &flag});
  };
  const auto blown_only = [&](const char* name, int32_t reg_id, int bit, const EfuseFlag& flag) {
    bits.push_back({name, reg_id, 1u << bit, &flag, nullptr});
  };
  if (EfuseCommonArg* const common = records.common) {
    both_ways("EMMC_BOOT_DIS", EFUSE_CTRL, 0, common->emmc_boot_dis);
    both_ways("NAND_BOOT_DIS", EFUSE_CTRL, 1, common->nand_boot_dis);
    both_ways("NAND_BOOT_SPEEDUP", EFUSE_CTRL, 4, common->nand_boot_speedup);
    blown_only("USBDL_TYPE", EFUSE_CTRL, 2, common->usbdl_type_blow);
    blown_only("ctrl_bit10", EFUSE_CTRL, 10, common->ctrl_bit10);
  }
  if (EfuseSecureArg* const secure = records.secure) {
    both_ways("ACC_EN", EFUSE_SEC_CTRL, 5, secure->acc_en);
    both_ways("SBC_EN", EFUSE_SEC_CTRL, 1, secure->sbc_en);
    both_ways("DAA_EN", EFUSE_SEC_CTRL, 2, secure->daa_en);
    both_ways("SLA_EN", EFUSE_SEC_CTRL, 3, secure->sla_en);
    both_ways("ACK_EN", EFUSE_SEC_CTRL, 4, secure->ack_en);
    both_ways("ROOT_CERT_EN", EFUSE_SEC_CTRL, 7, secure->root_cert_en);
    both_ways("JTAG_DIS", EFUSE_SEC_CTRL, 0, secure->jtag_dis);
    blown_only("SW_JTAG_CON", EFUSE_SEC_CTRL, 6, secure->sw_jtag_con_blow);
    bits.back().read = &secure->sw_jtag_con;
    blown_only("sec_ctrl_bit8", EFUSE_SEC_CTRL, 8, secure->sec_ctrl_bit8);
    blown_only("sec_ctrl_bit9", EFUSE_SEC_CTRL, 9, secure->sec_ctrl_bit9);
    blown_only("sec_ctrl_bit11", EFUSE_SEC_CTRL, 11, secure->sec_ctrl_bit11);
  }
  if (EfuseLockArg* const lock = records.lock) {
    both_ways("CTRL_LOCK", EFUSE_LOCK, 2, lock->ctrl_lock);
    both_ways("USBID_LOCK", EFUSE_LOCK, 1, lock->usbid_lock);
    both_ways("SPARE_LOCK", EFUSE_LOCK, 0, lock->spare_lock);
    both_ways("SEC_CTRL_LOCK", EFUSE_SEC_LOCK, 2, lock->sec_ctrl_lock);
    both_ways("ACKEY_LOCK", EFUSE_SEC_LOCK, 1, lock->ackey_lock);
    both_ways("SBC_PUBK_HASH_LOCK", EFUSE_SEC_LOCK, 0, lock->sbc_pubk_hash_lock);
  }
  for (int i = 0; records.stb && i < std::ssize(records.stb->control); ++i) {
    both_ways(sys::Format("STB flag %d", i), kStbCtrl, 12 - i, records.stb->control[i]);
  }
  if (!records.extra) return bits;
  constexpr struct {
    uint32_t item;
    int32_t reg_id;
    int bit;
  } kItems[] = {{3, kExtraCtrl, 5}, {4, kExtraCtrl, 4},   {6, kExtraCtrl, 0},
                {7, kExtraCtrl, 1}, {48, kExtraCtrl2, 1}, {49, kExtraCtrl2, 2}};
  for (const auto& [item, reg_id, bit] : kItems) {
    both_ways(sys::Format("Item %u", item), reg_id, bit, records.extra->items[item].data.flag);
    bits.back().item = item;
  }
  return bits;
}

EfuseRequest::EfuseRequest(const EfuseRecords& records) {
  const auto add = [&](const EfuseFlag& flag, const std::string& name) {
    if (flag == EFUSE_FLAG_SET) m_open[&flag] = name;
  };
  for (const EfuseBit& bit : BitsOf(records)) add(*bit.blow, bit.name);
  if (records.common) {
    add(records.common->usb_id_blow, "USB_ID");
    add(records.common->spare_blow, "SPARE");
  }
  if (records.secure) {
    add(records.secure->ac_key_blow, "AC_KEY");
    add(records.secure->sbc_pubk_hash_blow, "SBC_PUBK_HASH");
  }
  if (records.stb) {
    for (const EfuseStbId& id : records.stb->ids) add(id.blow, "An STB id");
    for (const EfuseStbKey& key : records.stb->keys) add(key.blow, "An STB key");
  }
  if (!records.extra) return;
  for (const EfuseItem& row : kEfuseItems) {
    const auto& data = records.extra->items[row.item].data;
    add(row.kind == EFUSE_ITEM_NUMBER ? data.number.blow : data.bytes.blow,
        sys::Format("Item %u", row.item));
  }
}

void EfuseRequest::WarnOfTheRest() const {
  for (const auto& [flag, name] : m_open) {
    EfuseFuncTrace(TraceKind::kWarning).Print("%s is not blown on this chip.", name.c_str());
  }
}

STATUS_E ConvertKeyText(const char* text, size_t size, std::vector<uint32_t>* words) {
  if (!text) return S_INVALID_ARGUMENTS;
  IntegerBuffer bytes;
  size_t element_size = 0;
  const KeyResult result = OctetToIntegerPrimitive(text, &bytes, &element_size);
  if (result != KeyResult::kDone) {
    EfuseFuncTrace(TraceKind::kError)
        .Print("Octet key to integer primitive error [%d]", static_cast<int>(result));
    return S_BROM_EFUSE_DATA_PROCESS_ERROR;
  }
  // The parser would make up for one lost digit with a 0 in front, and so shift the whole key.
  if (element_size != 1 || bytes.size() != size || CountDigits(text) != 2 * size) {
    EfuseFuncTrace(TraceKind::kError)
        .Print("Binary data length invalid: %zu != %zu", CountDigits(text) / 2 / element_size,
               size);
    return S_BROM_EFUSE_REG_NO_MATCH_WITH_TARGET;
  }
  *words = ToWords(bytes);
  return S_DONE;
}

STATUS_E ConvertSpareText(const char* text, std::vector<uint32_t>* words) {
  if (const STATUS_E result = ConvertKeyText(text, 6, words)) return result;
  const uint32_t first = words->front(), rest = words->back();
  *words = {first, rest & 0xFF, rest >> 8};
  return S_DONE;
}

STATUS_E HashPublicKey(const EfuseSecureArg& secure, std::vector<uint32_t>* words) {
  if (!secure.sbc_pubk_exponent || !secure.sbc_pubk_modulus) return S_INVALID_ARGUMENTS;
  // A shorter one would be filled up, and give the hash of another key.
  const size_t digits = CountDigits(secure.sbc_pubk_modulus);
  if (digits != 256 && digits != 512) {
    EfuseFuncTrace(TraceKind::kError).Print("PUBK_HASH: the modulus has %zu digits.", digits);
    return S_BROM_EFUSE_DATA_PROCESS_ERROR;
  }
  KeyParts parts;
  if (OctetToIntegerPrimitive(secure.sbc_pubk_exponent, &parts.exponent) != KeyResult::kDone ||
      OctetToIntegerPrimitive(secure.sbc_pubk_modulus, &parts.modulus) != KeyResult::kDone) {
    EfuseFuncTrace(TraceKind::kError).Print("PUBK_HASH: Octet to integer primitive error");
    return S_BROM_EFUSE_DATA_PROCESS_ERROR;
  }
  if (const char* const slip = FindSlip(parts)) {
    EfuseFuncTrace(TraceKind::kError).Print("PUBK_HASH: %s", slip);
    return S_BROM_EFUSE_DATA_PROCESS_ERROR;
  }
  std::vector<uint8_t> digest;
  if (GeneratePublicKeyHash(parts, HashKind::HashSHA256, &digest) != KeyResult::kDone) {
    EfuseFuncTrace(TraceKind::kError).Print("PUBK_HASH: Generate SBC public key hash error");
    return S_BROM_EFUSE_DATA_PROCESS_ERROR;
  }
  *words = ToWords(digest);
  return S_DONE;
}

}  // namespace burnkit
