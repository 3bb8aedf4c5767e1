// Its records. It has those that were written, or given to it.
#include "messages/ap/nvram.h"

#include "simulator/phone/nvram.h"
#include "simulator/smartphone/behaviour.h"

namespace simulator {
namespace {

constexpr std::uint8_t kRefused = 1;

void Read(Phone& phone, const Message& request, Message* answer) {
  const auto record = phone.ap.nvram.find(AboutTheSameRecord(request, answer));
  if (record == phone.ap.nvram.end()) return answer->Set("status", kRefused);
  answer->SetPayload(record->second);
}

void Write(Phone& phone, const Message& request, Message* answer) {
  const Phone::Record record = AboutTheSameRecord(request, answer);
  if (phone.ap.nvram_is_locked) return answer->Set("status", kRefused);
  phone.ap.nvram[record] = request.Payload();
  answer->Set("write_status", 1);
}

void Reset(Phone& phone, const ap::ft_AP_Editor_reset_req& request, ap::ft_AP_Editor_reset_cnf&) {
  ResetRecords(request.category, request.file_idx, &phone.ap.nvram);
}

void Lock(Phone& phone, const ap::FT_NVRAM_LOCK_REQ& request, ap::FT_NVRAM_LOCK_CNF&) {
  if (request.lock_en == 1) phone.ap.nvram_is_locked = true;
}

void DiskInfo(Phone& phone, const Message&, Message* answer) {
  TellDiskInfo(phone.ap.nvram, answer);
}

constexpr ApBehaviour kBehaviours[] = {
    {ap_id::FT_NVRAM_GET_DISK_INFO_REQ, {}, DiskInfo},
    {ap_id::ft_AP_Editor_reset_req, {}, Structs<Reset>},
    {ap_id::FT_NVRAM_LOCK_REQ, {}, Structs<Lock>},
    {ap_id::FT_AP_Editor_read_req, {}, Read},
    {ap_id::FT_AP_Editor_write_req, {}, Write},
};

}  // namespace

std::span<const ApBehaviour> ApNvramBehaviours() { return kBehaviours; }

}  // namespace simulator
