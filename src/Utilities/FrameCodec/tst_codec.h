// TST frames: a start byte, a length, a channel, the payload and a checksum. The start byte never
// appears in between; what would look like it is escaped.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "CommonUtility/handle_trace.h"
#include "Utilities/FrameCodec/frame_codec.h"
#include "Utilities/FrameCodec/primitive_header.h"

// The channels of requests.
inline constexpr std::uint8_t kTstToAp = 0x66;
constexpr std::uint8_t TstChannelOfModem(unsigned modem) {
  return static_cast<std::uint8_t>(modem == 0 ? 0x64 : 0xA0 + modem - 1);
}

class CVelkTstFrameEncoder : public IVelkFrameEncoder {
 public:
  bool IsBound() const override { return header_.IsBound(); }
  // The channel says whether a message is for a modem or for the application processor, whose
  // frames have a simpler header.
  bool Encode(std::uint8_t channel, const PrimitiveMessage& message,
              std::string* frame) const override;
  // Other data on a channel. They aren't escaped.
  static bool EncodeTunnelFrame(std::uint8_t channel, std::string_view data, std::string* frame);

 protected:
  CVelkTstFrameEncoder(const HandleTrace& trace, const CVelkDbParser& database,
                       const char* header_name, char escaped, int counted_besides)
      : trace_(trace),
        header_(database, header_name),
        escaped_(escaped),
        counted_besides_(counted_besides) {}

 private:
  bool EncodeByChannelId(std::uint8_t channel, const PrimitiveMessage& message,
                         std::string* frame) const;
  static bool EncodeApFrame(const PrimitiveMessage& message, std::string* frame);

  const HandleTrace trace_;
  const PrimitiveHeader header_;
  const char escaped_;         // the byte that must not appear
  const int counted_besides_;  // by the length, besides the payload
};

class CVelkRequestTstFrameEncoder : public CVelkTstFrameEncoder {
 public:
  CVelkRequestTstFrameEncoder(const HandleTrace& trace, const CVelkDbParser& database)
      : CVelkTstFrameEncoder(trace, database, "tst_inject_primitive_header_struct", '\x55', 0) {}
};

// What a target does.
class CVelkConfirmTstFrameEncoder : public CVelkTstFrameEncoder {
 public:
  CVelkConfirmTstFrameEncoder(const HandleTrace& trace, const CVelkDbParser& database)
      : CVelkTstFrameEncoder(trace, database, "tst_log_prim_header_struct", '\xA5', 1) {}
};

// Frames come with their head and checksum, but without escapes.
class CVelkConfirmTstFrameDecoder : public IVelkFrameDecoder {
 public:
  CVelkConfirmTstFrameDecoder(const HandleTrace& trace, const CVelkDbParser& database)
      : trace_(trace), header_(database, "tst_log_prim_header_struct") {}

  bool IsBound() const override { return header_.IsBound(); }
  bool Decode(std::string_view frame, PrimitiveMessage* message) const override;
  bool DecodeSysTrace(std::string_view frame, std::string* text) const override;

 private:
  const HandleTrace trace_;
  const PrimitiveHeader header_;
};

// The same for what the application processor sends.
class CVelkApConfirmTstFrameDecoder : public IVelkFrameDecoder {
 public:
  explicit CVelkApConfirmTstFrameDecoder(const HandleTrace& trace) : trace_(trace) {}

  bool Decode(std::string_view frame, PrimitiveMessage* message) const override;
  bool DecodeSysTrace(std::string_view frame, std::string* text) const override;

 private:
  const HandleTrace trace_;
};

// A frame to the target with any payload of at most 65535 bytes.
std::string TstRequestFrame(std::uint8_t channel, std::string_view payload);

// The bytes between a frame's head and its checksum.
std::string_view TstPayload(std::string_view frame);
std::uint8_t TstFrameChannel(std::string_view frame);
