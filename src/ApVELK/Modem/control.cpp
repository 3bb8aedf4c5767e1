// Which modems the phone has, and orders for them.
#include "ApVELK/Modem/modem.h"

VELK_RESULT SP_VELK_MODEM_Query_Info_r(int handle, unsigned ms_timeout, const MODEM_RESERVED* req,
                                       MODEM_QUERY_INFO_CNF* cnf) {
  return Exchange(handle, __func__, ModemCommand(ap::FT_MODEM_OP_QUERY_INFO, "CWFMODEMQueryInfo"))
      .Need(cnf)
      .Put("cmd.query_modem_info_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Get("result.query_modem_info_cnf", cnf);
}

VELK_RESULT SP_VELK_MODEM_Capability_r(int handle, unsigned ms_timeout, const MODEM_RESERVED* req,
                                       MODEM_CAPABILITY_LIST_CNF* cnf) {
  return Exchange(handle, __func__,
                  ModemCommand(ap::FT_MODEM_OP_CAPABILITY_LIST, "CWFMODEMCapability"))
      .Need(cnf)
      .Put("cmd.query_modem_cap_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Update("result.query_modem_cap_cnf", cnf);
}

VELK_RESULT SP_VELK_MODEM_Set_ModemType_r(int handle, unsigned ms_timeout,
                                          const MODEM_SET_MODEMTYPE_REQ* req, MODEM_RESERVED* cnf) {
  return Exchange(handle, __func__,
                  ModemCommand(ap::FT_MODEM_OP_SET_MODEMTYPE, "CWFMODEMSetModemType"))
      .Need(cnf)
      .Put("cmd.set_modem_type_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Get("result.set_modem_type_cnf", cnf);
}

VELK_RESULT SP_VELK_MODEM_Get_CurrentModemType_r(int handle, unsigned ms_timeout,
                                                 const MODEM_ID_REQ* req,
                                                 MODEM_GET_CURRENTMODEMTYPE_CNF* cnf) {
  return Exchange(handle, __func__,
                  ModemCommand(ap::FT_MODEM_OP_GET_CURENTMODEMTYPE, "CWFMODEMGetCurrentModemType"))
      .Need(cnf)
      .Put("cmd.get_currentmodem_type_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Get("result.get_currentmodem_type_cnf", cnf);
}

VELK_RESULT SP_VELK_MODEM_Query_MDIMGType_r(int handle, unsigned ms_timeout,
                                            const MODEM_ID_REQ* req,
                                            MODEM_QUERY_MDIMGTYPE_CNF* cnf) {
  return Exchange(handle, __func__,
                  ModemCommand(ap::FT_MODEM_OP_QUERY_MDIMGTYPE, "CWFMODEMQueryMDIMGType"))
      .Need(cnf)
      .Put("cmd.query_modem_imgtype_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Get("result.query_modem_imgtype_cnf", cnf);
}

VELK_RESULT SP_VELK_MODEM_Query_Download_Status_r(int handle, unsigned ms_timeout,
                                                  const MODEM_RESERVED* req,
                                                  MODEM_QUERY_DOWNLOAD_STATUS_CNF* cnf) {
  return Exchange(
             handle, __func__,
             ModemCommand(ap::FT_MODEM_OP_QUERY_MDDOWNLOADSTATUS, "CWFMODEMQueryMDDownloadStatus"))
      .Need(cnf)
      .Put("cmd.query_modem_download_status_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Get("result.query_modem_download_status_cnf", cnf);
}

VELK_RESULT SP_VELK_MODEM_TRIGGER_NATIVE_DOWNLOAD_r(int handle, unsigned ms_timeout,
                                                    const MODEM_INDEX_REQ* req, void* cnf) {
  return Exchange(
             handle, __func__,
             ModemCommand(ap::FT_MODEM_OP_TRIGGER_NATIVE_DOWNLOAD, "CWFMODEMTriggerMDDownload"))
      .Need(cnf)
      .Put("cmd.trigger_native_download_req", req)
      .Wait(AtLeastMinimum(ms_timeout));
}

VELK_RESULT SP_VELK_MODEM_Reboot_Modem_r(int handle, unsigned ms_timeout,
                                         const MODEM_REBOOT_REQ* req, void* cnf) {
  return Exchange(handle, __func__,
                  ModemCommand(ap::FT_MODEM_OP_REBOOT_MODEM, "CWFMODEMRebootModem"))
      .Need(cnf)
      .Put("cmd.reboot_modem_req", req)
      .Wait(AtLeastMinimum(ms_timeout));
}

VELK_RESULT SP_VELK_MODEM_Get_ModemMode_r(int handle, unsigned ms_timeout,
                                          const MODEM_INDEX_REQ* req,
                                          MODEM_GET_MODEMMODE_CNF* cnf) {
  return Exchange(handle, __func__,
                  ModemCommand(ap::FT_MODEM_OP_GET_MODEMMODE, "CWFMODEMGetModemMode"))
      .Need(cnf)
      .Put("cmd.get_modem_mode_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Get("result.get_modem_mode_cnf", cnf);
}

VELK_RESULT SP_VELK_MODEM_Query_MDDBPath_r(int handle, unsigned ms_timeout, const MODEM_ID_REQ* req,
                                           MODEM_QUERY_MDDBPATH_CNF* cnf) {
  return Exchange(handle, __func__,
                  ModemCommand(ap::FT_MODEM_OP_QUERY_MDDBPATH, "CWFMODEMQueryMDDBPath"))
      .Need(cnf)
      .Put("cmd.query_mddbpath_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Get("result.query_mddbpath_cnf", cnf);
}

VELK_RESULT SP_VELK_MODEM_Support_Compress_r(int handle, unsigned ms_timeout,
                                             const MODEM_SUPPORT_COMPRESS_REQ* req,
                                             MODEM_SUPPORT_COMPRESS_CNF* cnf) {
  return Exchange(handle, __func__,
                  ModemCommand(ap::FT_MODEM_OP_SUPPORT_COMPRESS, "CWFMODEMCompressSupport"))
      .Need(cnf)
      .Put("cmd.set_compress_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Get("result.set_compress_cnf", cnf);
}
