// Messages of a MIPC link: a header of 16 bytes and a list of items, each a type, a length and a
// value.
#pragma once

#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>

#include "MessageDatabase/byte_stream.h"

struct MipcTlvItem {
  enum : std::uint16_t {
    kLocal = 0x0100,
    kPeer = 0x0101,
    kChecksum = 0x0102,  // one byte for all items before it
  };
  std::uint16_t type = 0;
  std::string_view value;
};

using MipcTlvList = std::initializer_list<MipcTlvItem>;

// Replaces `message`. Items without a value are left out. A checksum ends the list, but for
// messages about the port itself, whose items mean something else. False when all that is too long
// for a message.
bool BuildMipcCommandMessage(std::uint16_t id, std::uint16_t token, MipcTlvList items,
                             std::string* message);

inline constexpr std::size_t kMipcHeaderLength = 16;

// What an item with such a value takes in a message; without a value there is no item.
std::size_t MipcTlvSize(std::string_view value);
char MipcTlvChecksum(std::string_view items);

// Goes through a received message, whose bytes lie elsewhere.
class MipcTlvReader {
 public:
  explicit MipcTlvReader(std::string_view message);

  std::uint16_t id() const { return id_; }
  std::uint16_t token() const { return token_; }

  // The next item. The list ends at a checksum, which isn't given out, and at damage.
  std::optional<MipcTlvItem> Next();
  // After the end: whether all was there and as its checksum says. Not every message has one.
  bool IsIntact() const { return reader_.ok(); }

 private:
  const std::string_view message_;
  edb::ByteReader reader_;
  std::uint16_t id_ = 0;
  std::uint16_t token_ = 0;
};
