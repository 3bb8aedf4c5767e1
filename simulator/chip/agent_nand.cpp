// The agent writes and reads a NAND flash.
#include <algorithm>
#include <optional>

#include "simulator/chip/agent.h"

namespace simulator::chip {
namespace {

void ListImages(Agent& agent) {
  Host& host = agent.host;
  const Options& options = agent.hardware.options;
  for (int i = 0; i < 3; ++i) host.Take(1);  // features
  const std::uint64_t count = host.Take(1);
  host.Take(1);  // how many are enabled
  const int width = options.nand_list.has_long_addresses ? 8 : 4;
  for (int regions = options.nand_list.has_security_info ? 3 : 1; regions > 0; --regions) {
    host.Take(width);
    host.Take(width);
    if (!host.Acknowledge()) return;
  }
  agent.nand_images.clear();
  for (std::uint64_t i = 0; i < count; ++i) {
    const bool is_enabled = host.Take(1) == 1;
    const std::uint64_t begin = host.Take(width), end = host.Take(width);
    host.Take(width);  // its largest size
    host.Take(8);      // its partition's
    const std::uint64_t type = host.Take(4);
    if (options.nand_list.has_architecture) host.Take(4);
    host.TakeData(16);  // its name
    if (is_enabled && begin % options.nand.block_size() != 0) {
      host.Answer(Refusal(S_DA_INVALID_RANGE));
      return;
    }
    if (is_enabled) agent.nand_images.push_back({type, begin, end + 1 - begin});
    if (!host.Acknowledge()) return;
  }
}

// Nothing when the host gives up.
std::optional<std::string> TakePacket(Host& host, std::uint64_t size) {
  while (true) {
    std::string data = host.TakeData(size);
    const bool is_whole = host.TakeData(2) == Join({{Sum(data), 2}});
    const std::string answer =
        is_whole ? Join({{kContinue, 1}}) : Refusal(S_DA_UART_DATA_CKSUM_ERROR);
    if (host.Answer(answer, Command::kPacket) && is_whole) {
      return host.line().TakeByte() == kAck ? std::optional(std::move(data)) : std::nullopt;
    }
    host.line().Give(Join({{kAck, 1}}));  // its buffer is empty again
    if (host.line().TakeByte() != kContinue) return std::nullopt;
  }
}

// What an image has for each page. Only one for YAFFS brings its spare bytes.
std::uint64_t UnitOf(const NandImage& image, const NandGeometry& geometry) {
  return image.type == YAFFS_IMG ? geometry.whole_page() : geometry.page_size;
}

bool TakeImage(Agent& agent, const NandImage& image, std::uint64_t packet_length) {
  Host& host = agent.host;
  Nand& nand = agent.hardware.nand;
  if (!host.Acknowledge()) return false;
  if (image.type == YAFFS_IMG && !host.Answer(nand.geometry.page_size, 4)) return false;
  if (image.type == YAFFS_IMG || image.type == FTL20_IMG) packet_length = host.Take(4);
  const std::uint64_t unit = UnitOf(image, nand.geometry);
  std::uint64_t page = image.address / nand.geometry.page_size;
  for (std::uint64_t done = 0; done < image.size; done += packet_length) {
    const auto data = TakePacket(host, std::min(packet_length, image.size - done));
    if (!data) return false;
    for (std::uint64_t at = 0; at < data->size(); at += unit) {
      nand.Program(nand.PhysicalPage(page++), std::string_view(*data).substr(at, unit));
    }
  }
  return true;
}

bool VerifyImage(Agent& agent, const NandImage& image) {
  const Nand& nand = agent.hardware.nand;
  const std::uint64_t page_size = nand.geometry.page_size, unit = UnitOf(image, nand.geometry);
  agent.host.Take(1);  // its type
  const std::uint64_t expected = agent.host.Take(2);
  agent.host.Take(2);
  std::uint16_t sum = 0;
  for (std::uint64_t done = 0, page = image.address / page_size; done < image.size; done += unit) {
    sum += Sum(nand.ReadLogical(page++, 1, std::min(page_size, image.size - done)));
  }
  if (!agent.host.Answer(Join({{S_DONE, 4}, {100, 1}, {image.size, 4}})) || !agent.HostGoesOn()) {
    return false;
  }
  agent.CompareSum(sum, expected);
  return sum == expected;
}

void WriteImages(Agent& agent) {
  Host& host = agent.host;
  if (!host.Acknowledge()) return;
  const std::uint64_t packet_length = host.Take(4);
  // It has read the boot loader's header, and the table of bad blocks.
  if (!host.Acknowledge() || !host.Acknowledge()) return;
  for (const NandImage& image : agent.nand_images) {
    if (!TakeImage(agent, image, packet_length)) return;
  }
  if (!host.Acknowledge()) return;
  if (!std::exchange(agent.hardware.has_had_a_download, true)) host.Answer(kNack, 1);
  host.Acknowledge();  // nothing more to do for security
  const bool verifies = host.Take(1) != 0;
  if (!host.Acknowledge() || !verifies) return;
  for (const NandImage& image : agent.nand_images) {
    if (!VerifyImage(agent, image)) return;
  }
}

void WriteData(Agent& agent) {
  Host& host = agent.host;
  Nand& nand = agent.hardware.nand;
  const NandGeometry& geometry = nand.geometry;
  const bool is_logical = host.Take(1) == NUTL_ADDR_LOGICAL;
  const std::uint64_t unit =
      host.Take(1) == NUTL_PROGRAM_PAGE_ONLY ? geometry.page_size : geometry.whole_page();
  const std::uint64_t start = host.Take(4), count = host.Take(4), packet_length = host.Take(4);
  host.Take(4);  // the container
  if (packet_length != unit || start + count > geometry.blocks) {
    host.Answer(Refusal(S_DA_INVALID_RANGE));
  } else if (host.Acknowledge()) {
    const auto program = [&](std::uint64_t done, const std::string& data) {
      const std::uint64_t page = start * geometry.pages_per_block + done / unit;
      nand.Program(is_logical ? nand.PhysicalPage(page) : page, data);
    };
    agent.TakePackets(count * geometry.pages_per_block * unit, unit, program);
  }
}

void ReadPages(Agent& agent) {
  Host& host = agent.host;
  const Nand& nand = agent.hardware.nand;
  const std::uint64_t page_size = nand.geometry.page_size;
  const std::uint64_t flag = host.Take(1);
  const bool has_spare = flag != NUTL_READ_PAGE_ONLY && flag != NUTL_READ_PAGE_WITH_ECC;
  const std::uint64_t unit = has_spare ? nand.geometry.whole_page() : page_size;
  host.Take(1);  // addresses are logical
  const std::uint64_t first = host.Take(8) / page_size, count = host.Take(8) / page_size;
  const std::uint64_t container = host.Take(4);
  if (!host.Acknowledge() ||
      !host.Answer(Join({{page_size, 4}, {nand.geometry.spare_size, 4}, {unit, 4}}))) {
    return;
  }
  const std::uint64_t pages = host.Take(4);
  host.Answer(count * unit, 8);
  for (std::uint64_t done = 0; done < count; done += pages) {
    if (container != 0 && done * page_size >= container) {
      host.Answer(Refusal(S_DA_NAND_EXCEED_CONTAINER_LIMIT));
      return;
    }
    if (container != 0) host.Acknowledge();
    std::string packet = nand.ReadLogical(first + done, std::min(pages, count - done), unit);
    packet += Join({{Sum(packet), 2}});
    std::uint8_t answer = kContinue;
    while (answer == kContinue) {
      host.Answer(packet, Command::kReadBackPacket);
      answer = host.line().TakeByte();
    }
    if (answer != kAck) return;
  }
}

void ReadBadBlocks(Agent& agent) {
  const Nand& nand = agent.hardware.nand;
  std::string table = Join({{kAck, 1}, {nand.geometry.bad_blocks.size(), 1}});
  for (const std::uint64_t block : nand.geometry.bad_blocks) {
    table += Join({{block, 2}, {nand.PhysicalBlock(block), 2}});
  }
  agent.host.Answer(table);
  agent.HostGoesOn();
}

void RemarkBadBlocks(Agent& agent) { agent.host.Answer(kNack, 1); }  // there is no need

}  // namespace

AgentTopic NandCommands() {
  return {
      {Command::kListNandImages, ListImages},   {Command::kWriteNandImages, WriteImages},
      {Command::kWriteNandData, WriteData},     {Command::kReadNandPages, ReadPages},
      {Command::kReadBadBlocks, ReadBadBlocks}, {Command::kRemarkBadBlocks, RemarkBadBlocks},
  };
}

}  // namespace simulator::chip
