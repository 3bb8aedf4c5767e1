// DHL frames: flags, a type, a length and the content. What goes to a target begins with the
// synchronisation word, and a second frame with checksums follows.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "CommonUtility/handle_trace.h"
#include "Utilities/FrameCodec/frame_codec.h"
#include "Utilities/FrameCodec/primitive_header.h"

class CVelkRequestDhlFrameEncoder : public IVelkFrameEncoder {
 public:
  CVelkRequestDhlFrameEncoder(const HandleTrace& trace, const CVelkDbParser& database)
      : trace_(trace), header_(database, "dhl_cmd_velk_req_primitive_struct") {}

  bool IsBound() const override { return header_.IsBound(); }
  // A DHL link has no channels.
  bool Encode(std::uint8_t channel, const PrimitiveMessage& message,
              std::string* frame) const override;

 private:
  const HandleTrace trace_;
  const PrimitiveHeader header_;
};

class CVelkConfirmDhlFrameDecoder : public IVelkFrameDecoder {
 public:
  CVelkConfirmDhlFrameDecoder(const HandleTrace& trace, const CVelkDbParser& database)
      : trace_(trace), header_(database, "dhl_velk_cnf_primitive_header_struct") {}

  bool IsBound() const override { return header_.IsBound(); }
  bool Decode(std::string_view frame, PrimitiveMessage* message) const override;
  bool DecodeSysTrace(std::string_view frame, std::string* text) const override;

 private:
  const HandleTrace trace_;
  const PrimitiveHeader header_;
};

// The content of a received frame, behind what its flags put before it. Nothing when the frame
// doesn't hold that.
std::optional<std::string_view> DhlContent(std::string_view frame);

// A command besides requests, as it goes to the channel. The content has less than 64 KiB.
std::string MakeDhlCommand(std::uint8_t type, std::string_view content, bool with_checksum);
