#include "BurnkitLib/efuse/efuse_read.h"

#include <algorithm>
#include <cstring>
#include <utility>

#include "BurnkitLib/efuse/efuse_log.h"

namespace burnkit {
namespace {

void StoreBytes(const std::vector<uint32_t>& words, void* buffer, size_t size) {
  uint8_t* const bytes = static_cast<uint8_t*>(buffer);
  for (size_t i = 0; i < size; ++i) bytes[i] = static_cast<uint8_t>(words[i / 4] >> i % 4 * 8);
}

class Reader {
 public:
  Reader(EfuseComm& comm, const EfuseChip* chip, const EfuseRecords& records)
      : m_comm(comm), m_chip(chip), m_records(records), m_bits(BitsOf(records)) {}

  void ReadCommon();
  void ReadSecure();
  void ReadLock();
  void ReadStb();
  void ReadExtra();

 private:
  std::vector<uint32_t> Words(uint32_t address, size_t count) {
    m_comm.CheckStop();
    return m_comm.ReadCmd32(address, count);
  }
  uint32_t Word(int32_t reg_id) { return Words(m_comm.Address(reg_id), 1)[0]; }
  const EfuseField* Find(EfuseField::Source source) const {
    return m_chip ? m_chip->layout->Find(source) : nullptr;
  }

  uint32_t ReadFlags(int32_t reg_id);
  void Report(bool was_read, uint32_t size, uint32_t* length, EfuseFlag* flag) const;
  bool ReadData(int32_t reg_id, uint32_t size, void* buffer, uint32_t* length, EfuseFlag* flag);
  void ReadSpare();
  void ReadSpareForUsbId(uint32_t ctrl);
  void ReadHdmiKey(uint32_t address);

  EfuseComm& m_comm;
  const EfuseChip* const m_chip;
  const EfuseRecords& m_records;
  const std::vector<EfuseBit> m_bits;
};

// Gives the whole register.
uint32_t Reader::ReadFlags(int32_t reg_id) {
  const uint32_t value = Word(reg_id);
  for (const EfuseBit& bit : m_bits) {
    if (!m_comm.ok() || bit.reg_id != reg_id || !bit.read) continue;
    *bit.read = ToFlag(value & bit.mask);
    if (bit.item == 0) continue;
    m_records.extra->items[bit.item].item = bit.item;
    m_records.extra->items[bit.item].kind = EFUSE_ITEM_FLAG;
  }
  return value;
}

void Reader::Report(bool was_read, uint32_t size, uint32_t* length, EfuseFlag* flag) const {
  if (!m_chip || !m_comm.ok()) return;
  *length = was_read ? size : 0;
  if (was_read) *flag = EFUSE_FLAG_SET;
}

bool Reader::ReadData(int32_t reg_id, uint32_t size, void* buffer, uint32_t* length,
                      EfuseFlag* flag) {
  const bool is_wanted = *length >= size && m_comm.map().Has(reg_id);
  if (is_wanted) {
    const std::vector<uint32_t> words = Words(m_comm.Address(reg_id), size / 4);
    if (m_comm.ok()) StoreBytes(words, buffer, size);
  }
  Report(is_wanted, size, length, flag);
  return is_wanted && m_comm.ok();
}

void Reader::ReadSpare() {
  EfuseCommonArg& common = *m_records.common;
  const bool is_wanted = common.spare_len >= 6 && m_comm.map().Has(EFUSE_SPARE0);
  if (is_wanted) {
    const uint32_t first = Word(EFUSE_SPARE0), fifth = Word(EFUSE_SPARE1) & 0xFF;
    const uint32_t sixth = Word(EFUSE_SPARE2) & 0xFF;
    if (m_comm.ok()) StoreBytes({first, fifth | sixth << 8}, common.spare.buffer, 6);
  }
  Report(is_wanted, 6, &common.spare_len, &common.spare_blow);
}

void Reader::ReadSpareForUsbId(uint32_t ctrl) {
  EfuseCommonArg& common = *m_records.common;
  const uint32_t room = std::exchange(common.spare_len, 0);
  if (ctrl & kHoldsUsbId) return;
  EfuseFuncTrace().Print("usb_id not blown; try to read SPARE...");
  common.usb_id_blow = EFUSE_FLAG_CLEAR;
  if (room < 8) {
    return EfuseFuncTrace(TraceKind::kWarning).Print("spare buffer not enough (%u)", room);
  }
  const std::vector<uint32_t> words = Words(m_comm.Address(EFUSE_USBPID), 2);
  if (!m_comm.ok()) return;
  StoreBytes(words, common.spare.buffer, 8);
  common.spare_blow = ToFlag(words[0] | words[1]);
  if (common.spare_blow == EFUSE_FLAG_SET) common.spare_len = 8;
}

// A larger buffer also gets the words behind the key.
void Reader::ReadHdmiKey(uint32_t address) {
  EfuseCommonArg& common = *m_records.common;
  const uint32_t room = std::exchange(common.spare_len, 0);
  if (room < kHdmiKeySize) {
    return EfuseFuncTrace(TraceKind::kError).Print("HDMIK buffer(%u) not enough", room);
  }
  const std::vector<uint32_t> words = Words(address, room / 4);
  EfuseFuncTrace().Print("read HDMIK: err = %d", m_comm.result());
  if (!m_comm.ok()) return;
  StoreBytes(words, common.spare.buffer, 4 * words.size());
  common.spare_len = kHdmiKeySize;
}

void Reader::ReadCommon() {
  EfuseCommonArg& common = *m_records.common;
  const uint32_t ctrl = ReadFlags(EFUSE_CTRL);
  if (m_comm.ok()) common.usbdl_type = ctrl >> 2 & 3;
  const uint32_t pid = Word(EFUSE_USBPID), vid = Word(EFUSE_USBVID);
  if (!m_comm.ok()) return;
  common.usb_pid = static_cast<uint16_t>(pid);
  common.usb_vid = static_cast<uint16_t>(vid);
  if (m_chip) common.usb_id_blow = ToFlag(common.usb_pid | common.usb_vid);
  if (const EfuseField* const key = Find(EfuseField::kHdmiKey)) return ReadHdmiKey(key->address);
  Find(EfuseField::kSpareForUsbId) ? ReadSpareForUsbId(ctrl) : ReadSpare();
}

void Reader::ReadSecure() {
  EfuseSecureArg& secure = *m_records.secure;
  const uint32_t ctrl = ReadFlags(EFUSE_SEC_CTRL);
  if (!m_comm.ok()) return;
  if (Find(EfuseField::kSwappedFlags)) {
    secure.root_cert_en = ToFlag(ctrl & 0x40);
    secure.sw_jtag_con_blow = ToFlag(ctrl & 0x80);
  }
  if (m_chip && m_chip->tells_sec_ctrl_bit9) secure.sec_ctrl_bit9 = ToFlag(ctrl & 0x200);
  ReadData(EFUSE_AC_KEY, 16, secure.ac_key.buffer, &secure.ac_key_len, &secure.ac_key_blow);
  ReadData(EFUSE_SBC_PUBK_HASH, 32, secure.sbc_pubk_hash, &secure.sbc_pubk_hash_len,
           &secure.sbc_pubk_hash_blow);
}

void Reader::ReadLock() {
  ReadFlags(EFUSE_LOCK);
  ReadFlags(EFUSE_SEC_LOCK);
  const EfuseField* const lock = Find(EfuseField::kHdmiLock);
  if (!lock || !m_comm.ok()) return;
  const uint32_t value = Words(lock->address, 1)[0];
  EfuseFuncTrace().Print("HDMIK_LOCK = %08x, err = %d", value, m_comm.result());
  m_records.lock->spare_lock = ToFlag(value & kHdmiKeyLock);
}

void Reader::ReadStb() {
  if (!m_records.stb || !m_comm.map().Has(kStbCtrl)) return;
  ReadFlags(kStbCtrl);
  for (size_t i = 0; i < std::size(kStbIds); ++i) {
    const uint32_t id = Word(kStbIds[i]), copy = Word(kStbIds[i] + 1);
    if (m_comm.ok()) m_records.stb->ids[i] = {ToFlag(id | copy), id, copy};
  }
  EfuseStbKey* entry = m_records.stb->keys;
  for (const StbKey& key : kStbKeys) {
    if (ReadData(key.reg_id, key.size, entry->data.buffer, &entry->length, &entry->blow) &&
        key.name && entry->name.buffer) {
      std::memcpy(entry->name.buffer, key.name, std::strlen(key.name) + 1);
    }
    ++entry;
  }
}

void Reader::ReadExtra() {
  if (!m_records.extra) return;
  for (const int32_t reg_id : {kExtraCtrl, kExtraCtrl2}) {
    if (m_comm.map().Has(reg_id)) ReadFlags(reg_id);
  }
  for (const auto& [number, kind, reg_id] : kEfuseItems) {
    if (!m_comm.map().Has(reg_id)) continue;
    EfuseExtraItem& item = m_records.extra->items[number];
    if (kind == EFUSE_ITEM_BYTES) {
      auto& [flag, length, data] = item.data.bytes;
      if (!ReadData(reg_id, kItemSize, data.buffer, &length, &flag)) continue;
    } else {
      const uint32_t value = Word(reg_id);
      if (!m_comm.ok()) return;
      item.data.number = {value, ToFlag(value)};
    }
    item.item = number;
    item.kind = kind;
  }
}

}  // namespace

bool CanBeReadInto(const EfuseRecords& records) {
  const auto& [common, secure, lock, stb, extra] = records;
  if (!common || !secure || !lock) return false;
  bool is_whole = true;
  const auto need = [&](uint32_t length, const void* buffer) { is_whole &= length == 0 || buffer; };
  need(common->spare_len, common->spare.buffer);
  need(secure->ac_key_len, secure->ac_key.buffer);
  need(secure->sbc_pubk_hash_len, secure->sbc_pubk_hash);
  for (size_t i = 0; stb && i < std::size(kStbKeys); ++i) {
    need(stb->keys[i].length, stb->keys[i].data.buffer);
  }
  for (const EfuseItem& row : kEfuseItems) {
    if (!extra || row.kind != EFUSE_ITEM_BYTES) continue;
    const auto& bytes = extra->items[row.item].data.bytes;
    need(bytes.length, bytes.data.buffer);
  }
  return is_whole;
}

void ReadRecords(EfuseComm& comm, const EfuseChip* chip, const EfuseRecords& records) {
  Reader reader(comm, chip, records);
  reader.ReadCommon();
  reader.ReadSecure();
  reader.ReadLock();
  reader.ReadStb();
  reader.ReadExtra();
}

}  // namespace burnkit
