// The test task of the multi-mode CDMA2000 radio. A block that is no command comes back as it is.
#include <algorithm>
#include <memory>

#include "messages/c2k/multimode.h"
#include "messages/modem/codes/message_ids.h"
#include "simulator/phone/behaviour.h"
#include "simulator/phone/c2k_bytes.h"
#include "velk/c2k_multimode_types.h"

namespace simulator {
namespace {

using namespace c2k;
using namespace c2k::multimode;

constexpr double kCellPower = -75, kDiversityPower = -76.5;
constexpr std::size_t kIqBlock = sizeof(IqBlock::data);

// One store for what the commands set, by name and key. The prefix keeps these names apart from
// others in radio_settings. Callers set and read through the reference, and StructOf turns an
// empty string into default values.
std::string& Kept(Phone& phone, const char* name, std::uint32_t key = 0) {
  return phone.radio_settings[std::string("C2K ") + name][key];
}

// Files the data under the selector as a plain U16, the same key that Tell reads from the front of
// its request. A set and its get must therefore agree on both name and Data. The empty string
// means success without data, unlike nullopt in Do.
template <class Data>
std::string Keep(Phone& phone, const char* name, std::string_view request) {
  const auto set = StructOf<SetData<Data>>(request);
  Kept(phone, name, std::bit_cast<U16>(set.header.selector)) = BytesOf(set.data);
  return {};
}
template <class Data>
std::string Tell(Phone& phone, const char* name, std::string_view request) {
  return BytesOf(StructOf<Data>(Kept(phone, name, StructOf<U16>(request))));
}

// Byte n of a dump is n modulo 251; a sample has four.
std::string IqBlockOf(Phone& phone, std::size_t index) {
  // The size is in the confirm that the last dump configuration kept.
  const std::size_t size = StructOf<MMC2K_IQ_DUMP_CNF>(Kept(phone, "dump")).bufferSize;
  // An index past the end is held to the size, so the subtractions below can't wrap and the block
  // is empty.
  const std::size_t offset = std::min(index * kIqBlock, size);
  const auto block = std::make_unique<IqBlock>();
  // A dump that fills its blocks exactly ends with a full one: of two blocks, index 1 leaves
  // kIqBlock bytes and is already the last.
  block->is_last = size - offset <= kIqBlock;
  block->size = std::min(size - offset, kIqBlock);
  block->offset = offset;
  // Counting from the offset lets the pattern run on from one block to the next.
  for (std::size_t i = 0; i < block->size; ++i) block->data[i] = (offset + i) % 251;
  return BytesOf(*block);
}

// Each transmit step measures just the power it asked for. The arrays are filled to their ends,
// and the counts from the request tell how much of them is meant.
std::string Hop(const FhcRequest& request) {
  FhcResults results{{request.tx_count, request.rx_count}};
  std::ranges::transform(request.tx_steps, results.results[0], &FhcTxStep::power);
  std::ranges::fill(results.results[1], kCellPower);
  std::ranges::fill(results.results[2], kDiversityPower);
  return BytesOf(results);
}

// Gives the same two powers for each entry, also past the count, which goes back as it came.
std::string RunList(const ListRequest& request) {
  ListResults results{.count = request.count};
  std::ranges::copy(request.array1, results.array1);
  for (auto& powers : results.results[0]) std::ranges::fill(powers, kCellPower);
  for (auto& powers : results.results[1]) std::ranges::fill(powers, kDiversityPower);
  return BytesOf(results);
}

// The confirm's record; nothing for a command that it doesn't have.
std::optional<std::string> Do(Phone& phone, std::uint32_t id, std::string_view request) {
  const auto keep = [&](const char* name, std::uint32_t key, std::uint32_t word) {
    Kept(phone, name, key) = BytesOf(word);
    return std::string();
  };
  // Passing through StructOf makes a word that was never set read as 0 instead of an answer
  // without data.
  const auto word = [&](const char* name, std::uint32_t key) {
    return BytesOf(StructOf<U32>(Kept(phone, name, key)));
  };
  // Read for each command, whatever it is, since StructOf accepts bytes of any length. The get
  // commands use these write structs too, but only for the address.
  const auto mipi = StructOf<MMC2K_MIPI_WRITE_REQ>(request);
  const auto bsi = StructOf<MMC2K_BSI_WRITE_REQ>(request);
  switch (id) {
    case kQueryCapability:
      return BytesOf(MMC2K_CAPABILITY{.rfId = 20, .bandSupport = 0x43, .rxdPathNum = 1});
    case kSetMipi:
      return keep("MIPI", mipi.mipiAddr, mipi.mipiData);
    case kGetMipi:
      return word("MIPI", mipi.mipiAddr);
    case kSetBsi:
      return keep("BSI", bsi.bsiAddr, bsi.bsiData);
    case kGetBsi:
      return word("BSI", bsi.bsiAddr);
    case kSetBpi:
      return keep("BPI", 0, StructOf<MMC2K_BPI_WRITE_REQ>(request).bpiData);
    case kGetBpi:
      return word("BPI", 0);
    case kSetDpdFlag:
      return keep("DPD", 0, StructOf<MMC2K_DPD_FLAG_REQ>(request).dpdFlag);
    case kGetDpdFlag:
      return word("DPD", 0);
    case kTxAgcConfig:
      // Kept in the form of the detector's answer, so that kPowerDetector can return the word
      // unchanged: the measured power is the one last asked for.
      return keep("power", 0,
                  std::bit_cast<U32>(PowerDetector{StructOf<TxAgcConfig>(request).tx_power}));
    case kPowerDetector:
      return word("power", 0);
    case kRssi:
      return BytesOf(Rssi{kCellPower, kDiversityPower});
    case kSetAfcData:
      return Keep<MMC2K_AFC_DATA>(phone, "AFC", request);
    case kGetAfcData:
      return Tell<MMC2K_AFC_DATA>(phone, "AFC", request);
    case kSetRxData:
      return Keep<RxData>(phone, "RX", request);
    case kGetRxData:
      return Tell<RxData>(phone, "RX", request);
    case kSetTxData:
      return Keep<TxData>(phone, "TX", request);
    case kGetTxData:
      return Tell<TxData>(phone, "TX", request);
    case kSetPaBias:
      return Keep<MMC2K_PA_BIAS>(phone, "bias", request);
    case kGetPaBias:
      return Tell<MMC2K_PA_BIAS>(phone, "bias", request);
    case kSetMeid:
      // The identity lives in phone.c2k, not among the kept settings. The esn stays as it is, and
      // kGetMeid tells both.
      phone.c2k.meid = StructOf<U64>(request);
      return "";
    case kGetMeid:
      return BytesOf(Meid{phone.c2k.meid, phone.c2k.esn});
    case kStartFhc:
      return Hop(StructOf<FhcRequest>(request));
    case kGetRxLnaConfig:
      return BytesOf(MMC2K_RX_LNA_CNF{});
    case kGetRxGain:
      return BytesOf(MMC2K_RX_GAIN_CNF{});
    case kGetTxGain:
      return BytesOf(MMC2K_TX_GAIN_CNF{});
    case kConfigRxIqDump:
    case kConfigTxIqDump:
    case kConfigTxkIqDump: {
      // The three kinds of dump share this struct and one entry, so a new configuration replaces
      // the last. The number of blocks is rounded up: four bytes more than a full block make 2.
      const std::uint32_t size = 4 * StructOf<MMC2K_RX_IQ_DUMP_REQ>(request).iqNum;
      const std::uint32_t blocks = (size + kIqBlock - 1) / kIqBlock;
      // The confirm is both answered and kept, as IqBlockOf takes the size from it. A dump has to
      // be configured before its blocks are fetched.
      return Kept(phone, "dump") = BytesOf(MMC2K_IQ_DUMP_CNF{size, blocks});
    }
    case kDumpIqData:
      return IqBlockOf(phone, StructOf<U32>(request));
    case kNsftGetFer:
      return BytesOf(MMC2K_NSFT_FER_CNF{0, 0, StructOf<MMC2K_NSFT_FER_REQ>(request).numFrames});
    case kNsftGetRssi:
      return BytesOf(NsftRssi{.main = kCellPower, .diversity = kDiversityPower});
    case kNsftListMode:
      return RunList(StructOf<ListRequest>(request));
    case kNsftPowerUp:
    case kNsftSetTxPower:
    case kNsftEnterTestMode:
    case kNsftExitTestMode:
      // A word of 0 follows the header here, while the commands below get the header alone.
      return BytesOf(U32());
    case kInitRfDriver:
    case kTxControl:
    case kRxControl:
    case kAfcConfig:
    case kRxAgcConfig:
    case kRxAgcConfigV7:
    case kUbinModeOn:
    case kUbinModeOff:
    case kSetRxAntennaMode:
      return "";
    default:
      // Not the same as an empty record: Serve turns this into kUnknown, but "" into status 0.
      return std::nullopt;
  }
}

void Serve(Phone& phone, const Message& request, Message* answer) {
  constexpr std::uint32_t kUnknown = 2;
  const std::string_view block = request.Payload();
  const U32 id = StructOf<U32>(block);
  // The length is checked before substr below, which throws when it starts past the end. An id
  // over 65535, such as 70000, is no command either, and its block goes back whole.
  if (block.size() < sizeof id || id > UINT16_MAX) return answer->SetPayload(block);
  const std::optional<std::string> record = Do(phone, id, block.substr(sizeof id));
  answer->SetPayload(BytesOf(ConfirmHeader{id, record ? 0 : kUnknown}) + record.value_or(""));
}

constexpr Behaviour kBehaviours[] = {{modem_id::FT_CRF_TEST_REQ, Serve}};

}  // namespace

std::span<const Behaviour> C2kBehaviours() { return kBehaviours; }

}  // namespace simulator
