// The header that TST and DHL frames put before a primitive. The message database lays it out.
#pragma once

#include <cstddef>
#include <string>
#include <string_view>

#include "CommonUtility/handle_trace.h"
#include "Utilities/DataLibraryWrapper/number_field.h"
#include "Utilities/FrameCodec/frame_codec.h"

class PrimitiveHeader {
 public:
  // Unbound when the database lacks the struct or one of the members that are used here.
  PrimitiveHeader(const CVelkDbParser& database, const char* struct_name);

  bool IsBound() const { return size_ > 0; }
  std::size_t size() const { return size_; }

  // Appends the header and both parts of a request. Each part has less than 64 KiB.
  void AppendRequest(const PrimitiveMessage& message, std::string* frame) const;
  // Finds the parts of a confirm behind its header. False, with the reason in the trace, when they
  // would end beyond the payload.
  bool FindParts(std::string_view payload, PrimitiveMessage* message,
                 const HandleTrace& trace = {}) const;

 private:
  std::size_t size_ = 0;
  NumberField src_mod_id_, dest_mod_id_, sap_id_, msg_id_, local_len_, peer_len_;
};

// As FindParts, behind a header of any kind that has been read.
bool CutParts(std::string_view payload, std::size_t header_size, std::uint64_t local_length,
              std::uint64_t peer_length, PrimitiveMessage* message, const HandleTrace& trace);
