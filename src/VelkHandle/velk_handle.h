// All that belongs to one handle. Made when its slot is first needed, it lives until the library is
// unloaded, so a thread may use it whoever releases the handle meanwhile.
#pragma once

#include <atomic>
#include <cstddef>
#include <memory>
#include <mutex>
#include <span>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "CommonUtility/handle_trace.h"
#include "Utilities/DataLibraryWrapper/velk_dl_wrapper.h"
#include "Utilities/DutCommunication/cb_map.h"
#include "Utilities/DutCommunication/velk_adaptation.h"
#include "VelkHandle/confirm_dispatcher.h"
#include "VelkHandle/family.h"
#include "VelkHandle/session.h"
#include "VelkHandle/token_timer.h"
#include "velk/session.h"

// What a tool has registered with a handle.
struct ToolCallbacks {
  VELK_ConfirmErrorCallback confirm_error = nullptr;
  VELK_MdQueryCallback m_MdQuery_CB = nullptr;
  void* m_MdQuery_CB_Arg = nullptr;
  VELK_MdSwitchCallback m_MdSwitch_CB = nullptr;
  void* m_MdSwitch_CB_ARg = nullptr;
  VELK_MdTypeSwitchCallback m_MdTypeSwitch_CB = nullptr;
  void* m_MdTypeSwitch_CB_Arg = nullptr;
};
struct SysTraceCallback {
  VELK_SysTraceCallback function = nullptr;
  void* argument = nullptr;
};

class VELK_HANDLE {
 public:
  VELK_HANDLE(int index, TLogger::ILogger* logger);
  ~VELK_HANDLE();
  VELK_HANDLE(const VELK_HANDLE&) = delete;
  VELK_HANDLE& operator=(const VELK_HANDLE&) = delete;

  int index() const { return trace_.handle(); }
  const HandleTrace& trace() const { return trace_; }
  cb_map& confirms() { return confirms_; }
  CVelkAdaptation& link() { return link_; }
  const CVelkDlWrapper& members() const { return members_; }
  HandleSession& session() { return session_; }
  TokenTimer& timer() { return timer_; }

  // Those that are under way: CVELKFunLogSentry counts them.
  std::atomic<int>& calls() { return calls_; }

  // What a family keeps here: handle.Get<ApVersions>().
  template <class State>
  State& Get() const {
    for (const auto& state : states_) {
      if (typeid(*state) == typeid(State)) return static_cast<State&>(*state);
    }
    std::terminate();  // the family isn't in the table
  }

  ToolCallbacks callbacks() const { return callbacks_.Get(); }
  void SetCallbacks(const ToolCallbacks& callbacks) { callbacks_.Set(callbacks); }
  SysTraceCallback sys_trace_callback() const { return sys_trace_callback_.Get(); }
  void SetSysTraceCallback(const SysTraceCallback& callback) { sys_trace_callback_.Set(callback); }

  // Writes a structure of a request or an answer into the trace, member by member: one, or all that
  // the bytes hold. `union_members` name what to show of the unions in it, in their order. False
  // when nobody takes such lines, or when the library's XML database doesn't know the structure.
  bool TraceStructure(std::string_view struct_name, std::span<const std::byte> bytes,
                      std::span<const std::string_view> union_members = {}, bool array = false,
                      const HandleTrace::Here& here = HandleTrace::Here::current());

  // For a new owner: disconnects, and forgets all that the last one has left but the databases.
  void Reset();
  // After a disconnect, and before anybody connects again: forgets what only the connection gave a
  // meaning. It waits for no callback, since those may connect too.
  void ResetState();
  // What the families have learnt of a phone.
  void ForgetTarget();
  // For the end of the library, once the handle is released. Calls of other threads may still be
  // under way: they keep what they work with.
  void ForgetDatabases();

 private:
  template <class Value>
  class Guarded {
   public:
    Value Get() const {
      const std::lock_guard guard(lock_);
      return value_;
    }
    void Set(const Value& value) {
      const std::lock_guard guard(lock_);
      value_ = value;
    }

   private:
    mutable std::mutex lock_;
    Value value_{};
  };

  const HandleTrace trace_;
  std::atomic<int> calls_{0};
  cb_map confirms_;
  TokenTimer timer_;
  Guarded<ToolCallbacks> callbacks_;
  Guarded<SysTraceCallback> sys_trace_callback_;
  Guarded<CVelkDbParser::Pointer> structures_;  // null until the first one is traced
  ConfirmDispatcher modem_dispatcher_;
  ConfirmDispatcher ap_dispatcher_;
  std::vector<std::unique_ptr<IHandleState>> states_;
  CVelkAdaptation link_;
  CVelkDlWrapper members_;
  HandleSession session_;
};
