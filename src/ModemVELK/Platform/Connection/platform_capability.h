// What the tool knows of its target's modems: how many there are, which of them is in operation,
// and how another one is reached. A tool that says nothing has one modem with one software.
//
// Any thread may call. The tool's callbacks run on it.
#pragma once

#include <atomic>

#include "VelkHandle/velk_handle.h"
#include "velk/connect.h"

class PlatformCapability final : public IHandleState {
 public:
  explicit PlatformCapability(VELK_HANDLE* handle) : handle_(*handle) {}

  VELK_MD_Query_Result_T Get() const { return word_; }

  // Asks the tool. VELK_NO_MODEM when it knows of none.
  VELK_RESULT QueryPlatformMdCapability();
  // The modem and the type that the tool named, and the given ones, become those in operation.
  // VELK_INVALID_ARGUMENTS for what can't exist.
  VELK_RESULT SetPlatformInfoByQueryResult(VELK_MODEM_SRV protocol, VELK_MODEM_CH channel_type);
  VELK_RESULT SetPlatformInfoByIndex(unsigned modem, unsigned modem_type, VELK_MODEM_SRV protocol,
                                     VELK_MODEM_CH channel_type);
  // Has the tool start another software on a modem.
  void SwitchModemType(unsigned modem, unsigned modem_type);

 private:
  static constexpr VELK_MD_Query_Result_T kOneModem = {
      .number_of_md = 1,
      .active_md_idx = 0,
      .multi_talk = 0,
      .md_switch_required = 0,
      .number_of_mdSwImg = 1,
      .active_mdtype_idx = 0,
      .multi_mdtype = 0,
      .multi_md_capability_support = 0,
      .reserved = 0,
  };

  void Reset() override { word_ = kOneModem; }
  void ResetState() override;

  VELK_HANDLE& handle_;
  std::atomic<VELK_MD_Query_Result_T> word_{kOneModem};
};
