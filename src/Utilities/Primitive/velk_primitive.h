// What all messages of a processor have in common, as its message database lays it out: the header
// that begins each, and peer_buff_struct, which begins the data that follow some.
//
// Bound to one database for good, which it keeps alive. Any thread may use it.
#pragma once

#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <utility>

#include "CommonUtility/handle_trace.h"
#include "Utilities/DataLibraryWrapper/number_field.h"
#include "Utilities/DataLibraryWrapper/velk_db_parser.h"

// What a database doesn't say of a processor's messages.
struct PrimitiveFormat {
  const char* header;                        // the struct that has "token" and "id"
  const char* (*message_name)(unsigned id);  // that of its struct too; never null
  bool header_counts;                        // it also has a reference count and the length
  std::uint16_t free_tail_space;             // in the header of the data
  std::size_t longest_payload;
  int container, xml;  // the library's own databases, as LibraryResourceId
};
extern const PrimitiveFormat kModemFormat, kApFormat;

class CVelkPrimitive {
 public:
  // The usual limit for the data of a request, with their header.
  static constexpr std::size_t kMaxControlBuffer = 67072;

  enum Result { kDone = 0, kNoStruct = 3, kTooLong = 4 };

  // Null when the database lacks one of the headers or a part of it. The trace tells why that, or
  // anything later, fails.
  static std::unique_ptr<const CVelkPrimitive> Bind(CVelkDbParser::Pointer database,
                                                    const HandleTrace& trace = {},
                                                    const PrimitiveFormat& format = kModemFormat);

  const CVelkDbParser& database() const { return *database_; }
  std::size_t peer_header_length() const { return peer_header_length_; }

  // Whether a record that travels as it is means to the target what it means to callers: false when
  // the database has a struct of that name, and lays it out otherwise than the library's own.
  bool KeepsOurLayout(std::string_view struct_name, bool in_a_row) const;

  // A message with its header, zero behind it. kNoStruct when the database doesn't know it.
  Result FillVelkPrimitiveFtHeader(std::int16_t token, std::uint16_t id, std::string* local) const;
  // The header for data that follow a message, with room for them. kTooLong when both are longer
  // than the limit or than a message can say.
  Result FillVelkPrimitivePeerHeader(std::size_t payload_length, std::size_t limit,
                                     std::string* peer) const;

  // Both return false when the message is too short.
  bool ReadFtHeader(std::string_view local, std::uint16_t* id, std::int16_t* token) const;
  bool WriteToken(std::int16_t token, std::string* local) const;

 private:
  using Fields = std::initializer_list<std::pair<const char*, NumberField*>>;  // by their paths

  CVelkPrimitive(CVelkDbParser::Pointer database, const HandleTrace& trace,
                 const PrimitiveFormat& format);
  bool InitLocalPart();
  bool InitPeerPart();
  const edb::StructDef* FindHeader(const char* function, const char* name, Fields fields) const;
  bool HoldsHeader(std::size_t length) const;

  const CVelkDbParser::Pointer database_;
  // The library's, of the same form, so that it is the same object for targets that bring none.
  const CVelkDbParser::Pointer own_database_;
  const HandleTrace trace_;
  const PrimitiveFormat& format_;
  NumberField header_ref_count_, header_msg_len_, token_, id_;
  NumberField pdu_len_, peer_ref_count_, free_tail_space_;
  std::size_t peer_header_length_ = 0;
};
