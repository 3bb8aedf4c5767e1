// Takes what a processor of the target sends, on the receive thread, and hands it to whoever waits
// for it.
#pragma once

#include <string>

#include "Utilities/DutCommunication/frame_comm_base.h"
#include "VelkHandle/processor.h"

class ConfirmDispatcher : public FrameReceiver {
 public:
  ConfirmDispatcher(VELK_HANDLE* handle, const Processor& processor)
      : handle_(handle), processor_(processor) {}

  void OnConfirm(const PrimitiveMessage& message) override;
  void OnSysTrace(const std::string& text) override;

 private:
  VELK_CNF_ERR_CODE Deliver(Confirm confirm);
  void CheckCallBackError(VELK_CNF_ERR_CODE code, std::int16_t token, std::uint16_t id);

  VELK_HANDLE* const handle_;
  const Processor& processor_;
};

// The route of a confirm; null when no family knows it.
const ConfirmRoute* FindRoute(const Processor& processor, std::uint16_t id);
// The first id that two routes of a processor claim; -1 when all is well.
int FindDoubleRoute(const Processor& processor);
