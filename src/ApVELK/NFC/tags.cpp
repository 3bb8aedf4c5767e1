// Tags and peers. Their records have a view for each technology, and every view travels: in a
// phone's message they may lie over each other or side by side.
#include <string>

#include "ApVELK/NFC/nfc.h"

namespace {

constexpr const char* kTechnologies[] = {"A", "B", "Felica", "Jewel"};

// Each view over those before it.
template <class Record>
void GetViews(Exchange& exchange, const char* path, Record* cnf, const char* name,
              std::initializer_list<const char*> views) {
  Record record{};
  for (const char* view : views) exchange.Update(path, &record, {Arm(name, view)});
  exchange.Then([&] { TraceResult(exchange, *cnf = record); });
}

void PutFrame(Exchange& exchange, const NFC_RawCommReq* req) {
  exchange.Require(req->req_data.length <= sizeof req->req_data.data, "the frame is too long");
  for (const std::string technology : kTechnologies) {
    exchange.Put("cmd.m_tagrawcomm_req.req_data.req_data_type" + technology, req->req_data);
  }
}

VELK_RESULT GetFrame(Exchange& exchange, NFC_RawCommCnf* cnf) {
  NFC_RawCommCnf record;
  exchange.Get("result.m_tagrawcomm_cnf", &record, {LeftOut("rsp_data")});
  for (const std::string technology : kTechnologies) {
    exchange.Update("result.m_tagrawcomm_cnf.rsp_data.rsp_data_type" + technology,
                    &record.rsp_data);
  }
  if (const VELK_RESULT result = exchange) return result;
  if (record.rsp_data.length > sizeof record.rsp_data.data) {
    exchange.trace().Error().Print("%s(): a frame of %u bytes is too long", exchange.handler(),
                                   record.rsp_data.length);
    return VELK_FAILED;
  }
  TraceResult(exchange, *cnf = record);
  return VELK_SUCCESS;
}

}  // namespace

VELK_RESULT SP_VELK_NFC_Discovery_r(int handle, unsigned ms_timeout, const NFC_DiscoveryReq* req,
                                    NFC_DiscoveryCnf* cnf) {
  return Exchange(handle, __func__, NfcCommand(ap::NFC_OP_DISCOVERY, "CWFNFCDiscoveryTest"))
      .Need(req, cnf)
      .Put("cmd.m_discovery_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Then([&](Exchange& exchange) {
        GetViews(exchange, "result.m_discovery_cnf", cnf, "nfc_device_info",
                 {"nfc_p2p_info", "nfc_tag_info"});
      });
}

VELK_RESULT SP_VELK_NFC_TagRead_r(int handle, unsigned ms_timeout, const NFC_TagReadReq* req,
                                  NFC_TagReadCnf* cnf) {
  return Exchange(handle, __func__, Secret(NfcCommand(ap::NFC_OP_TAG_READ, "CWFNFCTagRead")))
      .Need(req, cnf)
      .Put("cmd.m_tagread_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Then([&](Exchange& exchange) {
        GetViews(exchange, "result.m_tagread_cnf", cnf, "nfc_read_data",
                 {"nfc_Mifare1K_data", "nfc_Mifare4K_data", "nfc_ndef_data"});
      });
}

VELK_RESULT SP_VELK_NFC_TagWrite_r(int handle, unsigned ms_timeout, const NFC_TagWriteReq* req,
                                   NFC_TagWriteCnf* cnf) {
  // A sector's trailer holds its keys.
  return Exchange(handle, __func__, Secret(NfcCommand(ap::NFC_OP_TAG_WRITE, "CWFNFCTagWrite")))
      .Need(req, cnf)
      .Put("cmd.m_tagwrite_req", req, {Arm("nfc_write_data", "nfc_Mifare1K_data")})
      .Put("cmd.m_tagwrite_req", req, {Arm("nfc_write_data", "nfc_Mifare4K_data")})
      .Then([&](Exchange& exchange) {
        exchange.Put("cmd.m_tagwrite_req.nfc_ndef_data", req->nfc_write_data.nfc_ndef_data);
      })
      .Wait(AtLeastMinimum(ms_timeout))
      .Then(GetResult("result.m_tagwrite_cnf", cnf));
}

VELK_RESULT SP_VELK_NFC_TagRawComm_r(int handle, unsigned ms_timeout, const NFC_RawCommReq* req,
                                     NFC_RawCommCnf* cnf) {
  // Such frames may hold the key to a sector.
  return Exchange(handle, __func__, Secret(NfcCommand(ap::NFC_OP_TAG_RAW_COMM, "CWFNFCTagRawComm")))
      .Need(req, cnf)
      .Put("cmd.m_tagrawcomm_req", req, {LeftOut("req_data")})
      .Then(PutFrame, req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Then(GetFrame, cnf);
}

VELK_RESULT SP_VELK_NFC_TagDisconnect_r(int handle, unsigned ms_timeout, const NFC_ActionReq* req,
                                        NFC_StatusCnf* cnf) {
  return Exchange(handle, __func__, NfcCommand(ap::NFC_OP_TAG_DISCONN, "CWFNFCTagDisconnect"))
      .Need(req, cnf)
      .Put("cmd.m_tagdisconnect_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Then(GetResult("result.m_tagdisconnect_cnf", cnf));
}

VELK_RESULT SP_VELK_NFC_TagFormatNDEF_r(int handle, unsigned ms_timeout, const NFC_ActionReq* req,
                                        NFC_StatusCnf* cnf) {
  return Exchange(handle, __func__, NfcCommand(ap::NFC_OP_TAG_FORMAT_NDEF, "CWFNFCTagFormatNDEF"))
      .Need(req, cnf)
      .Put("cmd.m_tagdisconnect_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Then(GetResult("result.m_tagformat2ndef_cnf", cnf));
}

VELK_RESULT SP_VELK_NFC_P2PComm_r(int handle, unsigned ms_timeout, const NFC_CommReq* req,
                                  NFC_CommCnf* cnf) {
  return Exchange(handle, __func__, NfcCommand(ap::NFC_OP_P2P_COMM, "CWFNFCP2PComm"))
      .Need(req, cnf)
      .Put("cmd.m_p2pcomm_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Then(GetResult("result.m_p2pcomm_cnf", cnf));
}

VELK_RESULT SP_VELK_NFC_RDComm_r(int handle, unsigned ms_timeout, const NFC_CommReq* req,
                                 NFC_CommCnf* cnf) {
  return Exchange(handle, __func__, NfcCommand(ap::NFC_OP_RD_COMM, "CWFNFCRDComm"))
      .Need(req, cnf)
      .Put("cmd.m_rdcomm_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Then(GetResult("result.m_rdcomm_cnf", cnf));
}
