// An NFC controller on which one tag lies.
#include "messages/ap/nfc.h"

#include "messages/ap/codes/wireless.h"
#include "simulator/smartphone/behaviour.h"

namespace simulator {
namespace {

using Req = ap::FT_NFC_REQ;
using Cnf = ap::FT_NFC_CNF;

template <std::size_t size>
std::uint32_t CopyBytes(const std::string& bytes, std::uint8_t (&destination)[size]) {
  return static_cast<std::uint32_t>(bytes.copy(reinterpret_cast<char*>(destination), size));
}

template <class Detection>
void Detect(const NfcTag& tag, Detection& detection) {
  detection.isNDEF = !tag.ndef.empty();
  detection.UidLen = CopyBytes(tag.uid, detection.Uid);
}

void Ndef(NfcTag& tag, const Req& request, NFC_NdefRead& read) {
  const auto& [action, write] = request.cmd.m_Nfc_als_readerm_opt_req;
  if (action == 0) {
    read.ndef_type = tag.ndef_type;
    read.length = CopyBytes(tag.ndef, read.data);
    return;
  }
  const auto& [length, data] = write.ndef_data.TX_Data;  // a URL lies in the same places
  tag.ndef_type = write.ndef_type;
  tag.ndef.assign(data, data + std::min<std::size_t>(length, sizeof data));
}

void Controller(Phone& phone, const Req& request, Cnf& answer) {
  NfcTag& tag = phone.ap.nfc_tag;
  auto& result = answer.result;
  Cnf detection = answer;
  switch (request.type) {
    case ap::NFC_OP_DISCOVERY:
      tag.uid.copy(
          reinterpret_cast<char*>(&result.m_discovery_cnf.nfc_device_info.nfc_tag_info.uid),
          sizeof(std::uint32_t));
      return;
    case ap::NFC_OP_TAG_READ:
      result.m_tagread_cnf.type = tag.type;
      tag.contents.copy(reinterpret_cast<char*>(&result.m_tagread_cnf.nfc_read_data),
                        sizeof(NFC_TagData));
      return;
    case ap::NFC_OP_TAG_WRITE: {
      const ap::NfcTagWrite& write = request.cmd.m_tagwrite_req;
      result.m_tagwrite_cnf.wrtie_type = tag.type = write.write_type;
      tag.contents.assign(reinterpret_cast<const char*>(&write.nfc_ndef_data),
                          sizeof write.nfc_ndef_data);
      return;
    }
    case ap::NFC_OP_TAG_FORMAT_NDEF:
      tag.contents.clear();
      return tag.ndef.clear();
    case ap::NFC_OP_ALS_READER_MODE:
      if (request.cmd.m_Nfc_als_readerm_req.action != NFC_MODE_START) return;
      Detect(tag, detection.result.m_Nfc_als_readerm_ntf);
      return AnswerAlso(phone, detection);
    case ap::NFC_OP_POLLING_MODE:
      if (request.cmd.m_Nfc_polling_req.action != NFC_MODE_START) return;
      detection.result.m_Nfc_polling_func_ntf.detecttype = NFC_DETECT_READER;
      Detect(tag, detection.result.m_Nfc_polling_func_ntf.ntf.reader);
      return AnswerAlso(phone, detection);
    case ap::NFC_OP_ALS_READER_MODE_OPT:
      return Ndef(tag, request, result.m_Nfc_als_readerm_opt_cnf.ndef_read);
    case ap::NFC_OP_SW_VERSION:
      result.m_Nfc_sw_Version_cnf = {12, 3, "SIMULATED.NFC.1"};
      return;
    case ap::NFC_OP_CHIP_VERSION:
      result.m_Nfc_chip_ver_cnf = {0x800C};
      return;
  }
}

constexpr ApBehaviour kBehaviours[] = {{ap_id::FT_NFC_REQ, {}, Structs<Controller>}};

}  // namespace

std::span<const ApBehaviour> ApNfcBehaviours() { return kBehaviours; }

}  // namespace simulator
