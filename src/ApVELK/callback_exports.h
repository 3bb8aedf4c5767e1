// The exports that give a handle a callback, or take it away. `State` is the family's, and has them
// as its Registered `callbacks`. They send nothing, and serve a handle that nobody occupies too.
#pragma once

#include "ApVELK/reports.h"
#include "VelkHandle/velk_handle.h"

template <class State, class Callbacks, class Callback>
VELK_RESULT RegisterCallback(int handle, const char* function, Callback Callbacks::*member,
                             Callback callback) {
  const CVELKFunLogSentry call(handle, function, CVELKFunLogSentry::kAnySlot);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  call.trace().Info().Print("[AP_VELK] %s: %s.", function, callback != nullptr ? "OK" : "ERROR");
  if (callback == nullptr) return VELK_FAILED;
  call.handle()->Get<State>().callbacks.Set(member, callback);
  return VELK_SUCCESS;
}

// `name` is the callback's in the trace.
template <class State, class Callbacks, class Callback>
VELK_RESULT RemoveCallback(int handle, const char* function, Callback Callbacks::*member,
                           const char* name) {
  const CVELKFunLogSentry call(handle, function, CVELKFunLogSentry::kAnySlot);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  if (call.handle()->Get<State>().callbacks.Set(member, nullptr) != nullptr) {
    call.trace().Info().Print("[AP_VELK] %s: OK.", function);
  } else {
    call.trace().Info().Print("[AP_VELK] %s(): %s is already NULL! ", function, name);
  }
  return VELK_SUCCESS;
}
