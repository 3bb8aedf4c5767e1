// Takes what a processor of the target sends and hands it to whoever waits for it.
#pragma once

#include <string>
#include <string_view>

#include "Utilities/DutCommunication/frame_comm_base.h"
#include "VelkHandle/processor.h"

class ConfirmDispatcher : public FrameReceiver {
 public:
  ConfirmDispatcher(VELK_HANDLE* handle, const Processor& processor)
      : handle_(*handle), processor_(processor) {}

  void Internal_psCB(const PrimitiveMessage& message) override;
  void Internal_sysCB(const std::string& text) override;
  void OnMipcMessage(std::string_view frame) override;

 private:
  VELK_CNF_ERR_CODE Deliver(Confirm confirm);
  void TraceBytes(const PrimitiveMessage& message, std::uint16_t id, std::int16_t token) const;
  void TraceSearch(const ConfirmRoute& route, const Confirm& confirm, const void* found) const;
  void ReportError(VELK_CNF_ERR_CODE code);
  void CheckCallBackError(VELK_CNF_ERR_CODE code, std::int16_t token, std::uint16_t id);

  VELK_HANDLE& handle_;
  const Processor& processor_;
};
