// Its key store.
#include "messages/ap/keys.h"

#include <algorithm>

#include "messages/ap/codes/keys.h"
#include "simulator/smartphone/behaviour.h"
#include "simulator/smartphone/blocks.h"

namespace simulator {
namespace {

// Nothing is stored before the last block, so a key that is refused for its size leaves the old
// one in place. Of the two requests that come here, the one that isn't for DRM is the
// attestation's.
void TakeKey(Phone& phone, const Message& request, Message* answer) {
  if (auto key = TakeBlock(phone, request, "cmd.set_req", answer)) {
    phone.ap.keys[request.Id() == ap_id::FT_DRMKEY_INSTALL_REQ ? "drm" : "attestation"] =
        std::move(*key);
  }
}

std::string First(std::span<const std::uint8_t> bytes, std::int64_t count) {
  // The count comes from the request and is held within the array: 300 of 256 bytes gives 256, and
  // a negative count gives none.
  return {bytes.begin(), bytes.begin() + std::clamp<std::int64_t>(count, 0, std::ssize(bytes))};
}

void TakeHdcpKey(Phone& phone, const ap::FT_HDCP_REQ& request, ap::FT_HDCP_CNF&) {
  const ap::HDCP_INSTALL_REQ& key = request.cmd.hdcp_install_req;
  // One request replaces both keys; a length of 0 leaves an empty one.
  phone.ap.keys["hdcp"] = First(key.data, key.data_len);
  phone.ap.keys["cek"] = First(key.cek_data, key.cek_len);
}

void CountKeys(Phone& phone, const ap::FT_DRMKEY_INSTALL_REQ&, ap::FT_DRMKEY_INSTALL_CNF& answer) {
  // Either 0 or 1, as a new key replaces the old one.
  answer.result.keyresult.keycount = phone.ap.keys.contains("drm");
}

void WriteMcid(Phone& phone, const ap::FT_DRMKEY_INSTALL_REQ& request, ap::FT_DRMKEY_INSTALL_CNF&) {
  phone.ap.keys["mcid"] =
      First(request.cmd.write_mcid_req.content, request.cmd.write_mcid_req.keylength);
}

void ReadMcid(Phone& phone, const ap::FT_DRMKEY_INSTALL_REQ&, ap::FT_DRMKEY_INSTALL_CNF& answer) {
  DRMKEY_READ_MCID_CNF& mcid = answer.result.read_mcid_cnf;
  // The length is what copy really took, so it never exceeds the array. Before any write the
  // lookup makes an empty entry, and the length is 0.
  mcid.keylength = static_cast<std::uint32_t>(
      phone.ap.keys["mcid"].copy(reinterpret_cast<char*>(mcid.content), sizeof mcid.content));
}

// Each entry names its operation, so others of these requests find nothing in this table.
constexpr ApBehaviour kBehaviours[] = {
    {ap_id::FT_ATTESTATIONKEY_INSTALL_REQ, ap::FT_ATTESTATIONKEY_INSTALL_SET, TakeKey},
    {ap_id::FT_DRMKEY_INSTALL_REQ, ap::FT_DRMKEY_INSTALL_SET, TakeKey},
    {ap_id::FT_DRMKEY_INSTALL_REQ, ap::FT_DRMKEY_INSTALL_QUERY, Structs<CountKeys>},
    {ap_id::FT_DRMKEY_INSTALL_REQ, ap::FT_DRMKEY_WRITE_MCID, Structs<WriteMcid>},
    {ap_id::FT_DRMKEY_INSTALL_REQ, ap::FT_DRMKEY_READ_MCID, Structs<ReadMcid>},
    {ap_id::FT_HDCP_REQ, ap::HDCP_OP_INSTALL, Structs<TakeHdcpKey>},
};

}  // namespace

std::span<const ApBehaviour> ApKeyBehaviours() { return kBehaviours; }

}  // namespace simulator
