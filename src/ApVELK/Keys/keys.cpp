// Installs the attestation, DRM and HDCP keys.
#include "messages/ap/keys.h"

#include <algorithm>

#include "ApVELK/Files/transfer.h"
#include "messages/ap/codes/keys.h"

namespace {

constexpr Message DrmKeyCommand(ap::ApDrmKeyOperation operation, const char* leaf = nullptr) {
  return ApCommand(ap_id::FT_DRMKEY_INSTALL_REQ, ap_id::FT_DRMKEY_INSTALL_CNF, operation, leaf);
}
constexpr Message kAttestationKey =
    ApCommand(ap_id::FT_ATTESTATIONKEY_INSTALL_REQ, ap_id::FT_ATTESTATIONKEY_INSTALL_CNF,
              ap::FT_ATTESTATIONKEY_INSTALL_SET, "CWFAttestationKeyInstallSet");
constexpr Message kHdcpKey =
    ApCommand(ap_id::FT_HDCP_REQ, ap_id::FT_HDCP_CNF, ap::HDCP_OP_INSTALL, "CWFHDCPInstall");

constexpr ConfirmRoute kRoutes[] = {
    {ap_id::FT_DRMKEY_INSTALL_CNF, "DRMKey_Cnf", "type"},
    {ap_id::FT_HDCP_CNF, "HDCP_Cnf", "type"},
    {ap_id::FT_ATTESTATIONKEY_INSTALL_CNF, "AttestationKey_Cnf", "type"},
};

constexpr SupportRow kSupport[] = {
    {"SP_VELK_AttestationKey_Install_Set", ap_id::FT_ATTESTATIONKEY_INSTALL_REQ,
     ap::FT_ATTESTATIONKEY_INSTALL_SET},
};

VELK_RESULT InstallKeyFile(const CVELKFunLogSentry& call, unsigned ms_timeout,
                           const Message& message, const char* key_file) {
  const auto send = [&](const ap::FILE_STREAM_BLOCK& block, std::string_view bytes) -> VELK_RESULT {
    std::uint32_t result;
    return Exchange(call, message)
        .Put("cmd.set_req.file_size", block.file_size)
        .Put("cmd.set_req.stage", block.stage)
        .PutPeerBytes(bytes)
        .Wait(AtLeastMinimum(ms_timeout))
        .Get("result.set_cnf.result", &result)
        .Then([&] {
          call.trace().Info().Print("%s(): stage(%d), result(%u)", call.function(), block.stage,
                                    result);
        });
  };
  HostFile file(call);
  return Exchange(call, message).Need(key_file).Then([&] { return file.Open(key_file); }).Then([&] {
    return SendBlocks(file, kKeyBlocks, send);
  });
}

// One of the two files of an HDCP key.
struct HdcpPiece {
  const char* kind;
  const char* adjective;  // in the trace
  std::uint32_t size;
  const char* bytes_path;
  const char* length_path;
};
constexpr HdcpPiece kHdcpData{"file", "", sizeof ap::HDCP_INSTALL_REQ::data,
                              "cmd.hdcp_install_req.data", "cmd.hdcp_install_req.data_len"};
constexpr HdcpPiece kHdcpCek{"cek_file", "check ", sizeof ap::HDCP_INSTALL_REQ::cek_data,
                             "cmd.hdcp_install_req.cek_data", "cmd.hdcp_install_req.cek_len"};

VELK_RESULT PutHdcpPiece(Exchange& exchange, const HdcpPiece& piece, const char* path) {
  HostFile file(exchange.call());
  if (file.Open(path, piece.kind) != VELK_SUCCESS) return VELK_FILE_ERROR;
  if (file.size() > piece.size) {
    exchange.trace().Error().Print("[AP_VELK] %s(): %sfile size is larger than %d",
                                   exchange.function(), piece.adjective, piece.size);
    return VELK_FILE_ERROR;
  }
  std::string bytes;
  if (file.Read(piece.size, &bytes) != VELK_SUCCESS || bytes.size() != piece.size) {
    exchange.trace().Error().Print("[AP_VELK] read %sdata size error", piece.adjective);
    return VELK_FILE_ERROR;
  }
  return exchange.Put(piece.bytes_path, bytes).Put(piece.length_path, piece.size);
}

}  // namespace

extern const Family kApKeys{.name = "the phone's keys", .ap = kRoutes, .support = kSupport};

VELK_RESULT SP_VELK_AttestationKey_Install_Set_r(int handle, unsigned ms_timeout,
                                                 const char* key_file,
                                                 ATTESTATIONKEY_INSTALL_SET_CNF* /*cnf*/) {
  return InstallKeyFile({handle, __func__}, ms_timeout, kAttestationKey, key_file);
}

VELK_RESULT SP_VELK_DRMKey_Install_Set_r(int handle, unsigned ms_timeout, const char* key_file,
                                         DRMKEY_INSTALL_SET_CNF* /*cnf*/) {
  return InstallKeyFile({handle, __func__}, ms_timeout,
                        DrmKeyCommand(ap::FT_DRMKEY_INSTALL_SET, "CWFDRMKeyInstallSet"), key_file);
}

VELK_RESULT SP_VELK_HDCP_Install_r(int handle, unsigned ms_timeout, const char* data_file,
                                   const char* cek_file, HDCP_INSTALL_CNF* cnf) {
  return Exchange(handle, __func__, kHdcpKey)
      .Need(data_file, cek_file, cnf)
      .Then(PutHdcpPiece, kHdcpData, data_file)
      .Then(PutHdcpPiece, kHdcpCek, cek_file)
      .Wait(AtLeastMinimum(ms_timeout))
      .Get("result.hdcp_install_cnf", cnf)
      .Then([=](Exchange& exchange) {
        exchange.trace().Info().Print("[AP_VELK] %s: OK., install_result:%d", exchange.function(),
                                      cnf->install_result);
      });
}

VELK_RESULT SP_VELK_DRMKey_Install_Query_r(int handle, unsigned ms_timeout,
                                           const DRMKEY_QUERY_REQ* req,
                                           DRMKEY_INSTALL_QUERY_CNF* cnf) {
  return Exchange(handle, __func__,
                  DrmKeyCommand(ap::FT_DRMKEY_INSTALL_QUERY, "CWFDRMKeyInstallQuery"))
      .Need(cnf)
      .Put("cmd.query_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Get("result.keyresult", cnf);
}

VELK_RESULT SP_VELK_DRMKey_Write_MCID_r(int handle, unsigned ms_timeout,
                                        const DRMKEY_WRITE_MCID_REQ* req,
                                        DRMKEY_WRITE_MCID_CNF* cnf) {
  const int length = req != nullptr ? std::max(req->keylength, 0) : 0;
  return Exchange(handle, __func__, DrmKeyCommand(ap::FT_DRMKEY_WRITE_MCID, "CWFDRMKeyWriteMCID"))
      .Need(cnf)
      .Put("cmd.write_mcid_req", req, {First("content", length)})
      .Wait(AtLeastMinimum(ms_timeout))
      .Get("result.write_mcid_cnf", cnf);
}

VELK_RESULT SP_VELK_DRMKey_Read_MCID_r(int handle, unsigned ms_timeout, const DRMKEY_QUERY_REQ* req,
                                       DRMKEY_READ_MCID_CNF* cnf) {
  return Exchange(handle, __func__, DrmKeyCommand(ap::FT_DRMKEY_READ_MCID, "CWFDRMKeyReadMCID"))
      .Need(cnf)
      .Put("cmd.read_mcid_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Get("result.read_mcid_cnf", cnf);
}
