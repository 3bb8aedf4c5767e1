// Which of the caller's layouts a download takes, and that it is ready.
#include "BurnkitLib/api/download.h"
#include "CommonUtility/stop_word.h"
#include "System/wait.h"

namespace burnkit {
namespace {

// Other connections may be downloading the layout: it is locked against them only when it must be.
// Of those that wait for that, one loads the images for all.
STATUS_E ReloadUpdatedImages(DL_HANDLE& dl, const int* stop) {
  constexpr uint32_t kTurn = 200;  // ms
  while (true) {
    {
      const rwlock_read_sentry lock(dl.m_rwlock);
      if (dl.m_is_sci_dl || dl.IsReady(nullptr, true) != S_BKHND_FILE_IS_UPDATED) return S_DONE;
    }
    {
      const rwlock_write_sentry lock(dl.m_rwlock, std::try_to_lock);
      if (lock.locked()) return dl.AutoReloadUpdatedImage();
    }
    if (HoldsStop(stop)) return S_STOP;
    sys::Sleep(kTurn);
  }
}

STATUS_E ChooseLayout(BURNKIT_API_HANDLE& ft, const DL_HANDLE_LIST& list, bool compare_chips,
                      DL_HANDLE** dl) {
  *dl = list.m_handles.front();
  ft.Bind(**dl);
  if (!compare_chips) {
    FuncTrace(TraceKind::kWarning)
        .Print(
            "Baseband chip version check option is disabled, so skip DSP firmware version "
            "checking!");
    return S_DONE;
  }
  const STATUS_E result = list.CompareAllBBChipHWID(ft.m_bbchip_id, dl);
  if (result != S_DONE) FuncTrace(TraceKind::kError).Print("CompareAllBBChipHWID(): fail! ");
  (*dl)->SetConnection(ft.m_self);
  return result;
}

STATUS_E Burnkit_Download_Internal(BURNKIT_API_HANDLE& ft, const DL_HANDLE_LIST& list,
                                   const Burnkit_Download_Arg& arg) {
  STATUS_E result = ReloadUpdatedImages(*list.m_handles.front(), ft.m_da_cmd.stopflag());
  if (result == S_DONE) result = list.CheckAllHandleReady(nullptr, true);
  if (result != S_DONE) {
    FuncTrace(TraceKind::kError).Print("DL_Handle or BL_Handle is not ready to download! ");
    return result;
  }
  DL_HANDLE* dl = nullptr;
  result = ChooseLayout(ft, list, arg.m_enable_bbchip_ver_check != 0, &dl);
  if (result != S_DONE) return result;

  FuncTrace().Print("DL_HANDLE(%p).", dl);
  const rwlock_read_sentry lock(dl->m_rwlock);
  result = dl->IsReady(nullptr, false);  // another thread may have changed it since it was chosen
  if (result == S_DONE) result = RunDownload(ft, *dl, arg);
  if (result != S_DONE) return result;
  ft.m_download_done = true;
  FuncTrace().Print("OK.");
  return S_DONE;
}

STATUS_E PostDownload(BURNKIT_API_HANDLE& ft, const DL_HANDLE_LIST& list,
                      const Burnkit_Download_Arg& arg) {
  DL_HANDLE* dl = nullptr;
  const STATUS_E result = ChooseLayout(ft, list, arg.m_enable_bbchip_ver_check != 0, &dl);
  if (result != S_DONE) return result;
  const rwlock_read_sentry lock(dl->m_rwlock);
  return RunPostDownload(ft, *dl, arg);
}

// Gives `work` the caller's layouts as a list that is locked and not empty.
STATUS_E ExportOnLayouts(const Checkpoint& checkpoint, BURNKIT_API_HANDLE* ft_handle,
                         const Burnkit_Download_Arg* p_dl_arg, Burnkit_Download_Result* p_dl_result,
                         decltype(PostDownload)* work) {
  return ExportOn(checkpoint, ft_handle, [&](BURNKIT_API_HANDLE& ft) -> STATUS_E {
    if (!p_dl_arg || !p_dl_result || (!p_dl_arg->m_dl_handle && !p_dl_arg->m_dl_handle_list)) {
      FuncTrace(TraceKind::kError, checkpoint.where)
          .Print("invalid arguments! p_dl_arg(%p), p_dl_result(%p).", p_dl_arg, p_dl_result);
      return S_INVALID_ARGUMENTS;
    }
    FuncTrace(TraceKind::kDebug, checkpoint.where)
        .Print(p_dl_arg->m_dl_handle_list ? "NEW! DL_HANDLE_LIST MODE" : "OLD! DL_HANDLE MODE");
    DL_HANDLE_LIST single;
    single.m_handles = {p_dl_arg->m_dl_handle};
    const DL_HANDLE_LIST& list = p_dl_arg->m_dl_handle_list ? *p_dl_arg->m_dl_handle_list : single;
    const rwlock_read_sentry lock(list.m_rwlock);
    return list.m_handles.empty() ? S_INVALID_ARGUMENTS : work(ft, list, *p_dl_arg);
  });
}

}  // namespace
}  // namespace burnkit

STATUS_E Burnkit_Download(BURNKIT_API_HANDLE* ft_handle, const Burnkit_Download_Arg* p_dl_arg,
                          Burnkit_Download_Result* p_dl_result) {
  return burnkit::ExportOnLayouts(121, ft_handle, p_dl_arg, p_dl_result,
                                  burnkit::Burnkit_Download_Internal);
}

STATUS_E Burnkit_PostDownload(BURNKIT_API_HANDLE* ft_handle, const Burnkit_Download_Arg* p_dl_arg,
                              Burnkit_Download_Result* p_dl_result) {
  return burnkit::ExportOnLayouts(0, ft_handle, p_dl_arg, p_dl_result, burnkit::PostDownload);
}
