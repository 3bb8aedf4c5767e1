#include "burnkit/retired.h"

#include "BurnkitLib/host/trace.h"

namespace {

STATUS_E Refuse(const char* name) {
  burnkit::VelkTrace(burnkit::TraceKind::kError).Print("%s: API DEPRECATED!", name);
  return S_UNSUPPORTED_OPERATION;
}

}  // namespace

STATUS_E Boot_VELK(...) { return Refuse(__func__); }
STATUS_E DL_IsNFB(...) { return Refuse(__func__); }
STATUS_E RB_EnableReadbackFAT(...) { return Refuse(__func__); }
STATUS_E NvRAMInfoReport(...) { return Refuse(__func__); }
STATUS_E FlashDownload(...) { return Refuse(__func__); }
STATUS_E FlashDownload_ByhCOM(...) { return Refuse(__func__); }
STATUS_E FlashReadback(...) { return Refuse(__func__); }
STATUS_E FlashReadback_ByhCOM(...) { return Refuse(__func__); }
STATUS_E FlashFormat(...) { return Refuse(__func__); }
STATUS_E FlashFormat_ByhCOM(...) { return Refuse(__func__); }
STATUS_E FlashParameter(...) { return Refuse(__func__); }
STATUS_E FlashParameter_ByhCOM(...) { return Refuse(__func__); }
STATUS_E NandUtil_FlashReadback(...) { return Refuse(__func__); }
STATUS_E NandUtil_FlashFormat(...) { return Refuse(__func__); }
STATUS_E NandUtil_FlashParameter(...) { return Refuse(__func__); }
STATUS_E Burnkit_GetFATRanges(...) { return Refuse(__func__); }
STATUS_E Burnkit_SecRO_GetInfo(...) { return Refuse(__func__); }
STATUS_E Burnkit_SecRO_Read(...) { return Refuse(__func__); }
STATUS_E Burnkit_SecRO_Write(...) { return Refuse(__func__); }
STATUS_E Burnkit_CustPara_GetInfo(...) { return Refuse(__func__); }
STATUS_E Burnkit_CustPara_Read(...) { return Refuse(__func__); }
STATUS_E Burnkit_CustPara_Write(...) { return Refuse(__func__); }
STATUS_E Burnkit_NandUtil_Connect(...) { return Refuse(__func__); }
STATUS_E Burnkit_WriteUSBDownloadControlBit(...) { return Refuse(__func__); }

STATUS_E DL_GetJumpTableInfo(...) { return S_UNSUPPORTED_OPERATION; }
STATUS_E DL_Rom_GetResInfo(...) { return S_DL_NOT_RESOURCE_BIN; }
