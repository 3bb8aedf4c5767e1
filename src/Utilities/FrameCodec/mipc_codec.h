// Requests, confirms and traces as MIPC messages. They have no header from the message database.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "CommonUtility/handle_trace.h"
#include "Utilities/FrameCodec/frame_codec.h"

class CVelkRequestMipcFrameEncoder : public IVelkFrameEncoder {
 public:
  explicit CVelkRequestMipcFrameEncoder(const HandleTrace& trace) : trace_(trace) {}
  // A MIPC link has no channels.
  bool Encode(std::uint8_t channel, const PrimitiveMessage& message,
              std::string* frame) const override;

 private:
  const HandleTrace trace_;
};

class CVelkConfirmMipcFrameDecoder : public IVelkFrameDecoder {
 public:
  explicit CVelkConfirmMipcFrameDecoder(const HandleTrace& trace) : trace_(trace) {}
  bool Decode(std::string_view frame, PrimitiveMessage* message) const override;
  bool DecodeSysTrace(std::string_view frame, std::string* text) const override;

 private:
  bool VerifyCheckSum(const PrimitiveMessage& message, std::string_view items) const;

  const HandleTrace trace_;
};
