#include "BurnkitLib/efuse/efuse_collector.h"

#include <algorithm>
#include <map>
#include <string_view>

#include "BurnkitLib/efuse/efuse_log.h"
#include "BurnkitLib/host/steps.h"
#include "System/text.h"

namespace burnkit {
namespace {

class Collector : public Steps {
 public:
  Collector(const ChipRegMap& map, const EfuseRecords& records)
      : m_map(map), m_records(records), m_request(records) {}

  void Add(EfuseLayout::Fields fields, EfuseUnitList* list) {
    m_list = list;
    for (const EfuseField& field : fields) {
      const std::optional<uint32_t> address = field.address ? field.address : m_map[field.reg_id];
      if (ok() && address) AddField(field, *address);
    }
  }

  void Refuse(const std::string& why) {
    if (ok()) EfuseFuncTrace(TraceKind::kError).Print("%s", why.c_str());
    Fail(S_INVALID_ARGUMENTS);
  }

  const EfuseRequest& request() const { return m_request; }

 private:
  void AddField(const EfuseField& field, uint32_t address);
  void AddFlags(const EfuseField& field, uint32_t address);
  void AddSpare(const EfuseField& field, uint32_t address);
  void AddStbKeys(const EfuseField& field);
  void AddItem(const EfuseField& field, uint32_t address);

  void Push(const EfuseField& field, EfuseUnit unit, size_t block = 0);
  void PushWord(const EfuseField& field, EfuseUnit::Kind kind, uint32_t address, uint32_t value);
  void PushBlocks(const EfuseField& field, uint32_t address, const std::vector<uint32_t>& words);
  void PushText(const EfuseField& field, uint32_t address, const char* text, size_t size);

  const ChipRegMap& m_map;
  const EfuseRecords& m_records;
  EfuseRequest m_request;
  EfuseUnitList* m_list = nullptr;
};

void Collector::Push(const EfuseField& field, EfuseUnit unit, size_t block) {
  if (unit.kind == EfuseUnit::kIds && std::ranges::count(unit.words, 0u) != 0) {
    return Refuse(sys::Format("Register[%08x]: an id can't be 0.", unit.address));
  }
  const EfuseField::Ecc& ecc = field.ecc;
  if (ecc.kind != EfuseEcc::kNone) {
    unit.ecc = {ecc.kind, m_map[ecc.reg_id].value(), ecc.mask,
                ecc.kind == EfuseEcc::kCopy ? unit.words[0] << ecc.shift : ecc.triggers.at(block)};
  }
  m_list->push_back(std::move(unit));
}

void Collector::PushWord(const EfuseField& field, EfuseUnit::Kind kind, uint32_t address,
                         uint32_t value) {
  if (value & ~field.mask) {
    return Refuse(sys::Format("Register[%08x]: 0x%08x has bits outside of 0x%08x.", address, value,
                              field.mask));
  }
  Push(field, {kind, address, {value}, kind == EfuseUnit::kSmall ? field.mask : UINT32_MAX});
}

void Collector::PushBlocks(const EfuseField& field, uint32_t address,
                           const std::vector<uint32_t>& words) {
  const size_t length = field.block != 0 ? field.block / 4 : words.size();
  for (uint32_t first = 0; first < words.size(); first += length) {
    const auto begin = words.begin() + first;
    Push(field, {EfuseUnit::kLarge, address + 4 * first, {begin, begin + length}}, first / length);
  }
}

void Collector::PushText(const EfuseField& field, uint32_t address, const char* text, size_t size) {
  std::vector<uint32_t> words;
  const STATUS_E result = field.source == EfuseField::kSpare ? ConvertSpareText(text, &words)
                                                             : ConvertKeyText(text, size, &words);
  if (result != S_DONE) {
    return Refuse(sys::Format("Register[%08x] needs a text of %zu bytes.", address, size));
  }
  PushBlocks(field, address, words);
}

void Collector::AddFlags(const EfuseField& field, uint32_t address) {
  uint32_t value = 0;
  for (const EfuseBit& bit : BitsOf(m_records)) {
    const bool moves = field.source == EfuseField::kSwappedFlags && bit.mask & 0xC0;
    const uint32_t mask = moves ? bit.mask ^ 0xC0 : bit.mask;
    if (bit.reg_id == field.reg_id && mask & field.taken && m_request.Take(*bit.blow))
      value |= mask;
  }
  EfuseField own = field;
  if (m_records.common && m_records.common->usb_id_blow == EFUSE_FLAG_SET) {
    value |= field.usb_id_bit;
  } else if (field.usb_id_bit != kHoldsUsbId) {
    own.mask &= ~field.usb_id_bit;  // only QX2590 must know of USB ids that were blown before
  }
  if (value != 0) PushWord(own, EfuseUnit::kSmall, address, value);
}

void Collector::AddSpare(const EfuseField& field, uint32_t address) {
  const EfuseCommonArg& common = *m_records.common;
  if (!m_request.Take(common.spare_blow)) return;
  if (field.source == EfuseField::kSpare) return PushText(field, address, common.spare.text, 6);
  const bool is_key = field.source == EfuseField::kHdmiKey;
  if (!is_key && common.usb_id_blow == EFUSE_FLAG_SET) Refuse("USB_ID conflicts with SPARE.");
  const uint32_t size = is_key ? kHdmiKeySize : 8;
  if (common.spare_len != size) Refuse(sys::Format("invalid spare buf len (%u)", common.spare_len));
  PushText(field, address, common.spare.text, size);
}

void Collector::AddStbKeys(const EfuseField& field) {
  for (const EfuseStbKey& entry : m_records.stb->keys) {
    if (!m_request.Take(entry.blow)) continue;
    const StbKey* const key = std::ranges::find_if(kStbKeys, [&](const StbKey& row) {
      return row.name && entry.name.text && std::string_view(row.name) == entry.name.text;
    });
    // Not in the log: name and key may have changed places.
    if (key == std::end(kStbKeys)) return Refuse("An STB key has no known name.");
    EfuseField own = field;
    own.ecc.triggers[0] = key->trigger;
    if (own.ecc.kind != EfuseEcc::kNone && key->trigger == 0) {
      own.ecc = {EfuseEcc::kSecondCopy, key[1].reg_id};
    }
    PushText(own, m_map[key->reg_id].value(), entry.data.text, key->size);
  }
}

void Collector::AddItem(const EfuseField& field, uint32_t address) {
  const EfuseItem& row = *std::ranges::find(kEfuseItems, field.reg_id, &EfuseItem::reg_id);
  const auto& data = m_records.extra->items[row.item].data;
  if (row.kind == EFUSE_ITEM_BYTES) {
    if (m_request.Take(data.bytes.blow)) PushText(field, address, data.bytes.data.text, kItemSize);
  } else if (m_request.Take(data.number.blow)) {
    PushWord(field, EfuseUnit::kSmall, address, data.number.value);
  }
}

// The record that the field belongs to is there.
void Collector::AddField(const EfuseField& field, uint32_t address) {
  const auto& [common, secure, lock, stb, extra] = m_records;
  switch (field.source) {
    case EfuseField::kFlags:
    case EfuseField::kSwappedFlags:
      return AddFlags(field, address);
    case EfuseField::kUsbId:
      if (!m_request.Take(common->usb_id_blow)) return;
      return Push(field, {.kind = EfuseUnit::kIds,
                          .address = address,
                          .words = {common->usb_vid, common->usb_pid},
                          .second_address = m_map[EFUSE_USBPID].value()});
    case EfuseField::kSpare:
    case EfuseField::kSpareForUsbId:
    case EfuseField::kHdmiKey:
      return AddSpare(field, address);
    case EfuseField::kHdmiLock:
      if (m_request.Take(lock->spare_lock)) PushWord(field, EfuseUnit::kSmall, address, field.mask);
      return;
    case EfuseField::kAcKey:
      if (m_request.Take(secure->ac_key_blow)) PushText(field, address, secure->ac_key.text, 16);
      return;
    case EfuseField::kPubkHash: {
      if (!m_request.Take(secure->sbc_pubk_hash_blow)) return;
      std::vector<uint32_t> words;
      // Only the chips that blow it in blocks tell why there is none.
      const STATUS_E result = HashPublicKey(*secure, &words);
      Fail(field.block != 0 ? result : MapFailure(result, S_INVALID_ARGUMENTS));
      return PushBlocks(field, address, words);
    }
    case EfuseField::kStbId: {
      const EfuseStbId& id = stb->ids[field.reg_id == kStbIds[0] ? 0 : 1];
      if (m_request.Take(id.blow)) PushWord(field, EfuseUnit::kIds, address, id.id);
      return;
    }
    case EfuseField::kStbKeys:
      return AddStbKeys(field);
    case EfuseField::kItem:
      return AddItem(field, address);
  }
}

// Each would pass its peek, and together they would blow a mixture.
std::optional<uint32_t> FindContradiction(const EfusePlan& plan) {
  struct Demand {
    uint32_t ones = 0, zeros = 0;
  };
  std::map<uint32_t, Demand> demands;
  for (const EfuseUnitList* list : {&plan.data, &plan.locks}) {
    for (const EfuseUnit& unit : *list) {
      for (size_t i = 0; i < unit.words.size(); ++i) {
        Demand& demand = demands[unit.AddressOf(i)];
        demand.ones |= unit.words[i];
        demand.zeros |= ~unit.words[i] & unit.mask;
        if (demand.ones & demand.zeros) return unit.AddressOf(i);
      }
    }
  }
  return std::nullopt;
}

}  // namespace

STATUS_E Collect(const EfuseLayout& layout, const ChipRegMap& map, const EfuseRecords& records,
                 std::span<const EfuseOption::ExtraReg> extra_regs, EfusePlan* plan) {
  Collector collector(map, records);
  if (records.secure) collector.Add(layout.secure, &plan->data);
  if (records.common) collector.Add(layout.common, &plan->data);
  if (records.lock) collector.Add(layout.lock, &plan->locks);
  if (records.stb) collector.Add(layout.stb, &plan->data);
  if (records.extra) collector.Add(layout.extra, &plan->data);
  for (const auto& [address, value] : extra_regs) {
    if (value != 0) plan->data.push_back({EfuseUnit::kSmall, address, {value}});
  }
  if (const std::optional<uint32_t> address = FindContradiction(*plan)) {
    collector.Refuse(sys::Format("Register[%08x] is asked for with two values.", *address));
  }
  if (collector.ok()) collector.request().WarnOfTheRest();
  return collector.result();
}

}  // namespace burnkit
