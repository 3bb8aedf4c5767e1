// Records that outlive a connection. The phone has those that were written, or given to it.
#include "messages/modem/nvram.h"

#include "messages/modem/codes/message_ids.h"
#include "simulator/phone/behaviour.h"

namespace simulator {
namespace {

// Both widths of logical ids share their members.
template <class Answer, class Request>
Answer AboutTheSameRecord(const Request& request, const Message& empty_answer) {
  auto answer = empty_answer.As<Answer>();
  answer.file_idx = request.file_idx;
  answer.para = request.para;
  return answer;
}

template <class Request, class Answer>
void Read(Phone& phone, const Message& message, Message* answer) {
  const auto request = message.As<Request>();
  auto values = AboutTheSameRecord<Answer>(request, *answer);
  const auto record = phone.nvram.find({request.file_idx, request.para});
  if (record == phone.nvram.end()) {
    values.status = 1;
  } else {
    answer->SetPayload(record->second);
  }
  answer->Assign(values);
}

template <class Request, class Answer>
void Write(Phone& phone, const Message& message, Message* answer) {
  const auto request = message.As<Request>();
  answer->Assign(AboutTheSameRecord<Answer>(request, *answer));
  if constexpr (std::is_same_v<Request, modem::FT_NVRAM_WRITE_REQ>) {
    if (request.msg_idx + 1 < request.msg_num) answer->local.clear();
    if (request.msg_idx != 0) return;  // the same record, enciphered
  }
  phone.nvram[{request.file_idx, request.para}] = message.Payload();
}

void Reset(Phone& phone, const modem::FT_NVRAM_RESET_REQ& request, modem::FT_NVRAM_RESET_CNF&) {
  constexpr std::uint8_t kOneId = 3;
  std::erase_if(phone.nvram, [&](const auto& record) {
    return request.category != kOneId || record.first.first == request.file_idx;
  });
}

void Lock(Phone&, const modem::FT_NVRAM_LOCK_REQ&, modem::FT_NVRAM_LOCK_CNF&) {}

void Backup(Phone&, const modem::FT_NVRAM_FACTORY_CMD_REQ&, modem::FT_NVRAM_FACTORY_CMD_CNF&) {}

void DiskInfo(Phone& phone, const modem::FT_NVRAM_GET_DISK_INFO_REQ&,
              modem::FT_NVRAM_GET_DISK_INFO_CNF& answer) {
  for (const auto& [place, bytes] : phone.nvram) {
    answer.diskfilesize += static_cast<std::uint32_t>(bytes.size());
  }
  answer.freespace = 1 << 20;
  answer.overhead = 4096;
}

constexpr Behaviour kBehaviours[] = {
    {modem_id::FT_NVRAM_GET_DISK_INFO_REQ, Structs<DiskInfo>},
    {modem_id::FT_NVRAM_RESET_REQ, Structs<Reset>},
    {modem_id::FT_NVRAM_LOCK_REQ, Structs<Lock>},
    {modem_id::FT_NVRAM_READ_REQ, Read<modem::FT_NVRAM_READ_REQ, modem::FT_NVRAM_READ_CNF>},
    {modem_id::FT_NVRAM_WRITE_REQ, Write<modem::FT_NVRAM_WRITE_REQ, modem::FT_NVRAM_WRITE_CNF>},
    {modem_id::FT_NVRAM_FACTORY_CMD_REQ, Structs<Backup>},
    {modem_id::FT_NVRAM_4BYTES_LID_READ_REQ,
     Read<modem::FT_NVRAM_4BYTES_LID_READ_REQ, modem::FT_NVRAM_4BYTES_LID_READ_CNF>},
    {modem_id::FT_NVRAM_4BYTES_LID_WRITE_REQ,
     Write<modem::FT_NVRAM_4BYTES_LID_WRITE_REQ, modem::FT_NVRAM_4BYTES_LID_WRITE_CNF>},
};

}  // namespace

std::span<const Behaviour> NvramBehaviours() { return kBehaviours; }

}  // namespace simulator
