#include "burnkit/retired.h"

#include "BurnkitLib/host/export.h"

namespace {

STATUS_E Refuse(std::source_location where = std::source_location::current()) {
  return burnkit::WithoutExceptions([&]() -> STATUS_E {
    burnkit::FuncTrace(burnkit::TraceKind::kError, where).Print("API DEPRECATED!");
    return S_UNSUPPORTED_OPERATION;
  });
}

}  // namespace

STATUS_E Boot_VELK(...) { return Refuse(); }
STATUS_E DL_GetJumpTableInfo(...) { return Refuse(); }
STATUS_E DL_IsNFB(...) { return Refuse(); }
STATUS_E RB_EnableReadbackFAT(...) { return Refuse(); }
STATUS_E NvRAMInfoReport(...) { return Refuse(); }
STATUS_E FlashDownload(...) { return Refuse(); }
STATUS_E FlashDownload_ByhCOM(...) { return Refuse(); }
STATUS_E FlashReadback(...) { return Refuse(); }
STATUS_E FlashReadback_ByhCOM(...) { return Refuse(); }
STATUS_E FlashFormat(...) { return Refuse(); }
STATUS_E FlashFormat_ByhCOM(...) { return Refuse(); }
STATUS_E FlashParameter(...) { return Refuse(); }
STATUS_E FlashParameter_ByhCOM(...) { return Refuse(); }
STATUS_E NandUtil_FlashReadback(...) { return Refuse(); }
STATUS_E NandUtil_FlashFormat(...) { return Refuse(); }
STATUS_E NandUtil_FlashParameter(...) { return Refuse(); }

STATUS_E DL_Rom_GetResInfo(...) { return S_DL_NOT_RESOURCE_BIN; }
