#include "BurnkitLib/bootrom/brom_stages.h"

#include "BurnkitLib/host/trace.h"

namespace burnkit {

STATUS_E RunComInitStage(CALLBACK_COM_INIT_STAGE callback, void* arg, BRom_Base& brom) {
  if (!callback) return S_DONE;
  const void* const address = reinterpret_cast<const void*>(callback);
  VelkTrace(TraceKind::kDebug).Print("CALLBACK_COM_INIT_STAGE(%p).... ", address);
  const int answer = callback(brom.com().hCOM(), arg);
  if (answer == 0) return S_DONE;
  VelkTrace(TraceKind::kError)
      .Print("CALLBACK_COM_INIT_STAGE(%p): ret(%d). %s", address, answer, StatusToString(answer));
  return S_BKHND_CALLBACK_COM_INIT_STAGE_FAIL;
}

STATUS_E RunBromStage(CALLBACK_IN_BROM_STAGE callback, void* arg, BRom_Base& brom) {
  if (!callback) return S_DONE;
  VelkTrace(TraceKind::kDebug)
      .Print("invoke m_cb_in_brom_stage(%p) callback function ...",
             reinterpret_cast<const void*>(callback));
  const int answer = callback(&brom, brom.com().hCOM(), arg);
  if (answer != 0) {
    VelkTrace(TraceKind::kError).Print("m_cb_in_brom_stage return fail :  ret = 0x%x", answer);
    return STATUS_CALLBACK_BROM_STAGE_FAIL;
  }
  VelkTrace(TraceKind::kDebug).Print("m_cb_in_brom_stage run success");
  return S_DONE;
}

}  // namespace burnkit
