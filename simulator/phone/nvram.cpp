// Records that outlive a connection. The phone has those that were written, or given to it; its
// calibration records are the files that a backup takes.
#include "simulator/phone/nvram.h"

#include <array>
#include <numeric>

#include "messages/modem/access.h"
#include "messages/modem/codes/message_ids.h"
#include "messages/modem/nvram.h"
#include "simulator/phone/behaviour.h"

namespace simulator {
namespace {

constexpr std::uint8_t kOperationFailed = 1, kLocked = 11;  // statuses of an answer
constexpr std::uint32_t kWrongIdWidth = 2, kWrongKey = 3;   // and of a denial

// RC4. It isn't the library's, so that a mistake there shows.
std::string Encipher(const std::string& key, std::string text) {
  std::array<int, 256> box;
  std::iota(box.begin(), box.end(), 0);
  for (std::size_t i = 0, j = 0; i < box.size(); ++i) {
    j = (j + box[i] + static_cast<unsigned char>(key[i % key.size()])) % 256;
    std::swap(box[i], box[j]);
  }
  int i = 0, j = 0;
  for (char& byte : text) {
    i = (i + 1) % 256;
    j = (j + box[i]) % 256;
    std::swap(box[i], box[j]);
    byte = static_cast<char>(byte ^ box[(box[i] + box[j]) % 256]);
  }
  return text;
}

// Makes the answer a notice that the request is refused.
void Deny(const Message& request, std::uint32_t status, Message* answer) {
  auto notice = answer->As<modem::FT_DENIED_MSG_ID_CNF>();
  notice.deniedMsgId = request.Id();
  notice.status = status;
  answer->Assign(notice);
  answer->SetHeader(modem_id::FT_DENIED_MSG_ID_CNF, request.Token());
}

bool HasLongIds(const Phone& phone) {
  return !phone.unknown_requests.contains(modem_id::FT_NVRAM_4BYTES_LID_READ_REQ);
}

void Read(Phone& phone, const Message& request, Message* answer) {
  if (const std::string* const record = FindRecord(phone, AboutTheSameRecord(request, answer))) {
    answer->SetPayload(*record);
  } else {
    answer->Set("status", kOperationFailed);
  }
}

void Store(Phone& phone, const Message& request, std::string_view bytes, Message* answer) {
  const Phone::Record record = AboutTheSameRecord(request, answer);
  if (phone.nvram_is_locked) {
    answer->Set("status", kLocked);
  } else {
    std::string* const stored = FindRecord(phone, record);
    (stored ? *stored : phone.nvram[record]).replace(0, bytes.size(), bytes);
  }
}

void ReadByShortId(Phone& phone, const Message& message, Message* answer) {
  if (HasLongIds(phone)) return Deny(message, kWrongIdWidth, answer);
  if (!phone.nvram_key.empty()) {
    const auto request = message.As<modem::FT_NVRAM_READ_REQ>();
    const std::string place = message.local.substr(offsetof(modem::FT_NVRAM_READ_REQ, file_idx), 4);
    const std::string proof(std::begin(request.ciphered_data), std::end(request.ciphered_data));
    if (!request.ciphered_data_valid || proof != Encipher(phone.nvram_key, place)) {
      return Deny(message, kWrongKey, answer);
    }
  }
  Read(phone, message, answer);
}

// A second message has the same record, enciphered.
void WriteByShortId(Phone& phone, const Message& message, Message* answer) {
  if (HasLongIds(phone)) return Deny(message, kWrongIdWidth, answer);
  const auto request = message.As<modem::FT_NVRAM_WRITE_REQ>();
  if (request.msg_idx == 0) phone.nvram_unproved = message.Payload();
  if (request.msg_idx + 1 < request.msg_num) return answer->local.clear();
  const bool is_proved = phone.nvram_key.empty() ||
                         (request.msg_idx == 1 &&
                          message.Payload() == Encipher(phone.nvram_key, phone.nvram_unproved));
  if (!is_proved) return Deny(message, kWrongKey, answer);
  Store(phone, message, phone.nvram_unproved, answer);
}

void WriteByLongId(Phone& phone, const Message& request, Message* answer) {
  Store(phone, request, request.Payload(), answer);
}

void Reset(Phone& phone, const modem::FT_NVRAM_RESET_REQ& request, modem::FT_NVRAM_RESET_CNF&) {
  ResetRecords(request.category, request.file_idx, &phone.nvram);
}

void Lock(Phone& phone, const modem::FT_NVRAM_LOCK_REQ& request, modem::FT_NVRAM_LOCK_CNF&) {
  if (request.lock_en == 1) phone.nvram_is_locked = true;
}

void Backup(Phone&, const modem::FT_NVRAM_FACTORY_CMD_REQ&, modem::FT_NVRAM_FACTORY_CMD_CNF&) {}

void DiskInfo(Phone& phone, const Message&, Message* answer) { TellDiskInfo(phone.nvram, answer); }

constexpr Behaviour kBehaviours[] = {
    {modem_id::FT_NVRAM_GET_DISK_INFO_REQ, DiskInfo},
    {modem_id::FT_NVRAM_RESET_REQ, Structs<Reset>},
    {modem_id::FT_NVRAM_LOCK_REQ, Structs<Lock>},
    {modem_id::FT_NVRAM_READ_REQ, ReadByShortId},
    {modem_id::FT_NVRAM_WRITE_REQ, WriteByShortId},
    {modem_id::FT_NVRAM_FACTORY_CMD_REQ, Structs<Backup>},
    {modem_id::FT_NVRAM_4BYTES_LID_READ_REQ, Read},
    {modem_id::FT_NVRAM_4BYTES_LID_WRITE_REQ, WriteByLongId},
};

}  // namespace

std::span<const Behaviour> NvramBehaviours() { return kBehaviours; }

void FillNvram(Phone& phone) {
  constexpr struct {
    std::uint32_t id;
    std::uint16_t records, size;
  } kLids[] = {{0x1234, 2, 32}, {2, 4, 8}, {0x11234, 1, 4}};
  for (const auto& [id, records, size] : kLids) {
    for (std::uint16_t index = 1; index <= records; ++index)
      phone.nvram[{id, index}].assign(size, 0);
  }
  phone.ap.nvram[{7, 1}].assign(4, 0);
}

std::string* FindRecord(Phone& phone, const Phone::Record& record) {
  constexpr std::uint8_t kImeis = 1;
  auto& imeis = phone.calibration.imei;
  for (const auto& [lid, kind, prefix] : phone.calibration.files) {
    if (lid != record.first) continue;
    const std::size_t imei = record.second - std::size_t{1};
    if (kind == kImeis) return imei < imeis.size() ? &imeis[imei] : nullptr;
    for (auto& [path, content] : phone.files) {
      if (path.find(prefix) != path.npos) return &content;
    }
  }
  const auto found = phone.nvram.find(record);
  return found == phone.nvram.end() ? nullptr : &found->second;
}

void UseLongNvramIds(Phone& phone) {
  phone.unknown_requests.erase(modem_id::FT_NVRAM_4BYTES_LID_READ_REQ);
  phone.unknown_requests.erase(modem_id::FT_NVRAM_4BYTES_LID_WRITE_REQ);
}

void UseNvramSecurity(Phone& phone) { phone.nvram_key = {1, 2, 3, 4, 5, 6, 7, 8}; }

Phone::Record AboutTheSameRecord(const Message& request, Message* answer) {
  answer->Set("file_idx", request.Get("file_idx"));
  answer->Set("para", request.Get("para"));
  return {request.Get("file_idx"), request.Get("para")};
}

void ResetRecords(std::uint8_t category, std::uint32_t id, NvramRecords* records) {
  constexpr std::uint8_t kOneId = 3;
  std::erase_if(*records,
                [=](const auto& record) { return category != kOneId || record.first.first == id; });
}

void TellDiskInfo(const NvramRecords& records, Message* answer) {
  std::int64_t size = 0;
  for (const auto& [place, bytes] : records) size += bytes.size();
  answer->Set("diskfilesize", size);
  answer->Set("freespace", 1 << 20);
  answer->Set("overhead", 4096);
}

}  // namespace simulator
