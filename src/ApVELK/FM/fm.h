// What the FM commands have in common.
#pragma once

#include "ApVELK/reports.h"
#include "ApVELK/workflow.h"
#include "messages/ap/codes/audio.h"
#include "sp_velk/fm.h"

// The verdict of all answers: the driver's status is 0 too, unlike that of the other radios.
VELK_RESULT CheckFmStatus(const Exchange& exchange);

// A command with a leaf waits AtLeastMinimum, the others Exactly.
constexpr Message FmCommand(ap::ApFmRadioOperation operation, const char* leaf = nullptr) {
  Message message = ApCommand(ap_id::AP_FT_FM_REQ, ap_id::AP_FT_FM_CNF, operation, leaf);
  message.verdict = CheckFmStatus;
  return message;
}

// A whole command that brings nothing back.
VELK_RESULT FmOrder(int handle, const char* function, ap::ApFmRadioOperation operation,
                    unsigned ms_timeout);
VELK_RESULT FmOrder(int handle, const char* function, ap::ApFmRadioOperation operation,
                    unsigned ms_timeout, const char* path, const Source& req);
// One that brings a record back.
template <class Result>
VELK_RESULT FmQuery(int handle, const char* function, ap::ApFmRadioOperation operation,
                    unsigned ms_timeout, const char* result, Result* cnf) {
  return Exchange(handle, function, FmCommand(operation))
      .Need(cnf)
      .Wait(Exactly(ms_timeout))
      .Get(result, cnf);
}
template <class Request, class Result>
VELK_RESULT FmQuery(int handle, const char* function, ap::ApFmRadioOperation operation,
                    unsigned ms_timeout, const char* path, const Request* req, const char* result,
                    Result* cnf) {
  return Exchange(handle, function, FmCommand(operation))
      .Need(req, cnf)
      .Put(path, req)
      .Wait(Exactly(ms_timeout))
      .Get(result, cnf);
}

struct RdsCallbacks {
  FM_RDSInfoCallback m_RDSInfoUpdateCallback = nullptr;
  FM_RDSStatusCallback m_RDSStatusUpdateCallback = nullptr;
};

// What a handle keeps for RDS events.
struct AP_FM_ConfirmHolder final : IHandleState {
  void Reset() override { callbacks.Clear(); }

  Registered<RdsCallbacks> callbacks;
  Reports reports;
};
