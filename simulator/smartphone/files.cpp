// Its files, and the backup of its NVRAM.
#include "messages/ap/files.h"

#include "messages/ap/codes/storage.h"
#include "simulator/smartphone/behaviour.h"
#include "simulator/smartphone/blocks.h"

namespace simulator {
namespace {

// Makes the list into which Describe's index points, so it has to come first. Each call replaces
// the list of the one before.
void Parse(Phone& phone, const ap::FT_FILE_OPERATION_REQ& request,
           ap::FT_FILE_OPERATION_CNF& answer) {
  const std::string folder = TextIn(request.cmd.parse_req.path_name);
  phone.ap.listed_files.clear();
  for (const auto& [path, content] : phone.ap.files) {
    // The search starts behind the folder, so that its own name can't match: "data" in "/data/"
    // doesn't find "/data/log.txt". Files in deeper folders count too, and an empty text finds all
    // of them.
    if (path.starts_with(folder) &&
        path.find(TextIn(request.cmd.parse_req.filename_substr), folder.size()) != path.npos) {
      phone.ap.listed_files.push_back(path);
    }
  }
  answer.result.parse_cnf.file_count = static_cast<std::uint32_t>(phone.ap.listed_files.size());
}

void Describe(Phone& phone, const ap::FT_FILE_OPERATION_REQ& request,
              ap::FT_FILE_OPERATION_CNF& answer) {
  const std::uint32_t index = request.cmd.getfileinfo_req.index;
  // With two files listed, index 2 gives status 1 and no description.
  answer.status = index >= phone.ap.listed_files.size();
  if (answer.status != 0) return;
  const std::string& path = phone.ap.listed_files[index];
  FILE_OPERATION_FILE_INFO& info = answer.result.getfileinfo_cnf.file_info;
  info.file_type = 1;  // no folder
  info.file_size = static_cast<std::uint32_t>(phone.ap.files[path].size());
  // Without a slash, rfind gives npos, and adding 1 makes it 0: the whole path is the name.
  CopyText(path.substr(path.rfind('/') + 1), info.file_name);
}

void TakeFile(Phone& phone, const Message& request, Message* answer) {
  // Only the last block gives the file, so the name in that request is the one that counts. All
  // transfers to the phone gather in the same buffer and can't be mixed.
  if (auto file = TakeBlock(phone, request, "cmd.sendfile_req.stream_block", answer)) {
    phone.ap
        .files[TextIn(request.As<ap::FT_FILE_OPERATION_REQ>().cmd.sendfile_req.dest_file_name)] =
        std::move(*file);
  }
}

void GiveFile(Phone& phone, const Message& request, Message* answer) {
  const auto found = phone.ap.files.find(
      TextIn(request.As<ap::FT_FILE_OPERATION_REQ>().cmd.receivefile_req.source_file_name));
  if (found == phone.ap.files.end()) return answer->Set("result.receivefile_cnf.receive_result", 1);
  // Emptying the answer keeps it from being sent itself; the blocks are copies of what it was.
  // 50000 bytes go as 24576, 24576 and 848, with stages 3, 2 and 6. An empty file is one block
  // with stage 5.
  GiveBlocks(phone, std::exchange(*answer, {}), "result.receivefile_cnf.stream_block",
             found->second, 24576);
}

// --- A backup's data file has each record behind such a head, its map an entry with a name for
// each.

struct RecordHead {
  std::uint32_t id, index, size;
};

template <class Value>
std::string BytesOf(const Value& value) {
  return {reinterpret_cast<const char*>(&value), sizeof value};
}

// Words are XORed and added in turn, but the last, filled up with zeros, is always added. For the
// bytes 01 00 00 00 02 00 the sum is 1, then 1 + 2 = 3, and with the size 3 ^ 6 = 5.
std::uint32_t Checksum(std::string data) {
  const std::size_t size = data.size();
  data.append(4, '\0');
  std::uint32_t sum = 0, word = 0;
  for (std::size_t i = 0; i <= size / 4; ++i) {
    std::memcpy(&word, &data[4 * i], 4);
    sum = i % 2 == 1 || i == size / 4 ? sum + word : sum ^ word;
  }
  return sum ^ static_cast<std::uint32_t>(size);
}

// Map and data come from the same loop, so their records stand in the same order.
void BackUp(Phone& phone, const Message&, Message* answer) {
  std::string data, entries;
  for (const auto& [key, record] : phone.ap.nvram) {
    const std::string head =
        BytesOf(RecordHead{key.first, key.second, static_cast<std::uint32_t>(record.size())});
    std::string entry =
        head + "/nvram/" + std::to_string(key.first) + '_' + std::to_string(key.second);
    // The 12 bytes of the head and 128 for the name, filled with zeros.
    entry.resize(140);
    entries += entry;
    data += head + record;
  }
  std::string map = BytesOf(Checksum(data)) + std::string(8, '\0') +
                    BytesOf(static_cast<std::int16_t>(phone.ap.nvram.size()));
  // Sum, zeros and count are 14 bytes; the rest is zero.
  map.resize(36);

  Message head = std::exchange(*answer, {});
  if (!phone.ap.backs_up_data_alone) GiveBlocks(phone, head, "block", map + entries, 2048);
  head.Set("block.file_ID", ap::kDataFileId);
  GiveBlocks(phone, head, "block", data, 2048);
}

void Restore(Phone& phone, const Message& request, Message* answer) {
  const auto file = TakeBlock(phone, request, "block", answer);
  // The map arrives in the same way, but the data file alone has all that is needed.
  if (!file || request.Get("block.file_ID") != ap::kDataFileId) return;
  RecordHead head;
  for (std::string_view rest = *file; rest.size() >= sizeof head; rest.remove_prefix(head.size)) {
    rest.remove_prefix(rest.copy(reinterpret_cast<char*>(&head), sizeof head));
    // A record that claims more than is left ends the loop, since remove_prefix must not go beyond
    // the end. Those before it stay restored, and records that the file doesn't name are kept.
    if (head.size > rest.size()) return;
    phone.ap.nvram[{head.id, head.index}] = rest.substr(0, head.size);
  }
}

constexpr ApBehaviour kBehaviours[] = {
    {ap_id::FT_FILE_OPERATION_REQ, ap::FT_FILE_OP_PARSE, Structs<Parse>},
    {ap_id::FT_FILE_OPERATION_REQ, ap::FT_FILE_OP_GETFILEINFO, Structs<Describe>},
    {ap_id::FT_FILE_OPERATION_REQ, ap::FT_FILE_OP_SENDFILE, TakeFile},
    {ap_id::FT_FILE_OPERATION_REQ, ap::FT_FILE_OP_RECEIVEFILE, GiveFile},
    {ap_id::FT_NVRAM_BACKUP_REQ, {}, BackUp},
    {ap_id::FT_NVRAM_RESTORE_REQ, {}, Restore},
};

}  // namespace

std::span<const ApBehaviour> ApFileBehaviours() { return kBehaviours; }

}  // namespace simulator
