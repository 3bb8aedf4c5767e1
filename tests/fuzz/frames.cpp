// What a link receives: frames are cut out of the stream, then taken apart. The first byte chooses
// the protocol, the second where the stream is cut into blocks.
#include <algorithm>
#include <memory>

#include "ComEngine/demux.h"
#include "ComEngine/mipc_frame_parser.h"
#include "ComEngine/tst_frame_parser.h"
#include "ModemVELK/C2kAgent/frame_parser.h"
#include "Utilities/FrameCodec/dhl_codec.h"
#include "Utilities/FrameCodec/library_database.h"
#include "Utilities/FrameCodec/mipc_codec.h"
#include "Utilities/FrameCodec/mipc_tlv.h"
#include "Utilities/FrameCodec/tst_codec.h"
#include "fuzz/harness.h"
#include "support/bytes.h"

namespace {

enum Protocol : char { kDhl, kDhlLongHeaders, kIcd, kTst, kMipc, kC2k, kProtocols };

void Decode(Protocol protocol, uint16_t type, std::string_view frame) {
  static const HandleTrace trace;
  static const CVelkConfirmDhlFrameDecoder dhl(trace, LibraryDatabase());
  static const CVelkConfirmTstFrameDecoder tst(trace, LibraryDatabase());
  static const CVelkApConfirmTstFrameDecoder ap(trace);
  static const CVelkConfirmMipcFrameDecoder mipc(trace);
  PrimitiveMessage message;
  std::string text;
  const auto decode = [&](const IVelkFrameDecoder& decoder) {
    decoder.Decode(frame, &message);
    decoder.DecodeSysTrace(frame, &text);
  };
  if (protocol < kTst) {
    if (type == kDhlConfirm || type == kDhlTrace || type == kDhlMemory) decode(dhl);
  } else if (protocol == kTst && type == kTstFrame) {
    decode(tst);
    decode(ap);
  } else if (protocol == kMipc) {
    decode(mipc);
    MipcTlvReader items(frame);
    while (items.Next()) {
    }
  }
}

// All that it hears, as text.
struct Listener : c2k::FrameParser::Listener {
  void OnFrameComplete(std::string_view frame) override { Add('f', frame); }
  void OnDumpData(std::string_view memory) override { Add('d', memory); }
  void OnDumpEnd() override { heard += 'e'; }
  void OnWrongSync(const char*, std::size_t, std::uint8_t, std::uint8_t) override { heard += '?'; }
  void OnWrongLength(std::size_t) override { heard += '!'; }
  void Add(char what, std::string_view bytes) { heard.append(1, what).append(bytes); }

  static void Take(uint16_t type, const uint8_t* data, uint32_t size, const FCRxExtraParam_s*,
                   void* listener) {
    Listener& self = **static_cast<Listener**>(listener);
    if (self.protocol == kTst && type == kTstUnknown) size = 4;
    self.Add(static_cast<char>(type), TextOf(data, size));
    Decode(self.protocol, type, TextOf(data, size));
  }

  explicit Listener(Protocol protocol) : protocol(protocol) {}
  const Protocol protocol;
  std::string heard;
};

Listener* g_listener;

std::unique_ptr<StreamParser> MakeParser(Protocol protocol) {
  std::unique_ptr<StreamParser> parser;
  if (protocol == kTst) {
    parser = std::make_unique<TstFrameParser>();
  } else if (protocol == kMipc) {
    parser = std::make_unique<MipcFrameParser>();
  } else {
    parser = std::make_unique<Demux>();
  }
  FrameCommConfig config;
  const FrameCallback callback{&Listener::Take, &g_listener};
  config.dhl_callbacks.fill(callback);
  config.tst_callback = config.mipc_callback = callback;
  config.dhl_header_format = protocol == kDhlLongHeaders;
  config.icd_framing = protocol == kIcd;
  parser->Configure(config);
  return parser;
}

// A parser keeps what lies outside of frames until a marker comes. A new one would take long, since
// its buffers are large, so each source gets one.
void Forget(Protocol protocol, StreamParser& parser) {
  static const std::string kMarkers[] = {
      Bytes("AC CA 00 FF 04 00 AC DB CF E5  AC CA 81 7E 04 00 AC DB CF E5"),
      Bytes("AC CA 00 FF 08 00 17 08 00 00 AC DB CF E5  AC CA 81 7E 08 00 17 08 00 00 AC DB CF E5"),
      Bytes("AC CA EF 10 04 00 00 00 00 00 00 00 A8 CA EF 10 AC DB CF E5"
            "AC CA EF 10 04 00 00 00 00 81 00 00 A8 4B EF 10 AC DB CF E5")};
  Listener nobody(protocol);
  g_listener = &nobody;
  parser.Abandon();
  if (protocol < std::ssize(kMarkers)) {
    const std::string& markers = kMarkers[protocol];
    parser.Consume({reinterpret_cast<const uint8_t*>(markers.data()), markers.size()});
    parser.Abandon();
  }
}

std::string Hear(Protocol protocol, std::initializer_list<ByteSpan> blocks) {
  Listener listener(protocol);
  if (protocol == kC2k) {
    c2k::FrameParser parser;
    for (const ByteSpan block : blocks)
      parser.ParseRxData(TextOf(block.data(), block.size()), listener);
    return listener.heard;
  }
  static std::unique_ptr<StreamParser> parsers[kProtocols];
  std::unique_ptr<StreamParser>& parser = parsers[protocol];
  if (parser == nullptr) parser = MakeParser(protocol);
  Forget(protocol, *parser);
  g_listener = &listener;
  for (const ByteSpan block : blocks) parser->Consume(block);
  return listener.heard;
}

}  // namespace

int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  if (size < 2) return 0;
  const auto protocol = static_cast<Protocol>(data[0] % kProtocols);
  const ByteSpan stream(data + 2, size - 2);
  const std::size_t cut = std::min<std::size_t>(data[1], stream.size());
  if (Hear(protocol, {stream}) != Hear(protocol, {stream.first(cut), stream.subspan(cut)})) abort();
  return 0;
}

std::vector<std::string> Seeds() {
  const std::string confirm = Bytes("01 00 0C 00 01 00 09 00 54 24 24 54");
  const std::string dhl_head = Bytes("00 00 00 00 03 00 00 00 C8 00 00 00 01 00 00 00 0C 00 02 00");
  const auto seed = [](Protocol protocol, std::string_view hex) {
    return std::string{protocol, 7} + Bytes(hex);
  };
  return {
      seed(kDhl, "AC CA 00 FF 2A 00 AC DB CF E5 00 09 22 00") + dhl_head + confirm + "!?",
      seed(kDhl, "AC CA 05 FA 02 00 AA BB AC CA 81 7E 05 00 00 05 01 00 7F"),
      seed(
          kDhlLongHeaders,
          "AC CA 00 FF 1A 00 17 17 08 00 00 AC DB CF E5 15 0A 00 00 01 02 00 03 C1 C2 17 08 00 00"),
      seed(kIcd, "AC CA EF 10 05 00 00 00 00 81 00 00 A9 4B EF 10 00 05 01 00 7F"),
      seed(kTst,
           "55 00 02 64 41 72 55 00 03 64 41 A5 02 00 31 32 A4 42 31 55 00 04 64 5A 01 5A 5A"
           "10 DA 55 00 09 60 01 00 08 00 01 00 08 00 00 6C"),
      seed(kMipc,
           "84 19 54 24 00 00 00 00 10 00 6E 00 01 00 18 00 00 01 0C 00 01 00 0C 00 01 00 09"
           "00 54 24 24 54  02 01 01 00 08 00 00 00"),
      seed(kC2k,
           "FEDCBA98 0300 0100 FE  FEDCBA98 0200 0200 0FEDCBA9 0400 0000 EDCB  0FEDCBA9 0300"
           "0000 0F  EDCBA9870000EDDE  FEDCBA98 0200 0300")};
}
