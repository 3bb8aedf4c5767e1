// The agent's commands for the modem as a whole.
#include <algorithm>
#include <string_view>

#include "ModemVELK/C2kAgent/agent_call.h"

using namespace c2k;

namespace {

// The modem answers none of them, and the loopback is good without them.
void SendStartUpMessages(AgentCall& call) {
  call.SendRequest(kStartUp, std::array<U8, 3>{});
  for (const std::uint16_t id : kStartUpWords) call.SendRequest(id, U32());
  StartUpRange range{};
  for (unsigned start = 0; start < StartUpRange::kTotal; start += range.count) {
    range.start = start;
    range.count = std::min<unsigned>(StartUpRange::kTotal - start, sizeof range.zeros);
    call.SendRequest(kStartUpRange, {&range, offsetof(StartUpRange, zeros) + range.count});
  }
}

std::uint32_t RfIdOf(std::uint8_t chip) {
  switch (chip) {
    case 15:
      return C2K_RF_QX2110;
    case 16:
      return C2K_RF_QX2210;
    case 17:
      return C2K_RF_QX2230;
    default:
      return C2K_RF_OTHER;
  }
}

C2kCall& CheckSim(C2kCall& call, uint8_t* inserted) {
  SimState sim;
  return call.Ask(kSimState, {}, &sim).Then([&] { *inserted = sim.state != 0; });
}

}  // namespace

C2kCall& c2k::QueryCapability(AgentCall& call, C2K_MS_CAPABILITY* capability) {
  constexpr int kLastTypeOfOldestChip = 2;
  ChipCapability chip;
  BandCapability bands;
  return call.Ask(kChipCapability, {}, &chip)
      .Then([&] {
        call.agent().rf_id = RfIdOf(chip.chip);
        call.SetBands(std::nullopt);
      })
      .Ask(kBandCapability, {}, &bands)
      .Then([&] {
        BandTypes types;
        std::uint32_t support = 0;
        const std::size_t count = std::min<std::size_t>(bands.count, std::size(bands.entries));
        for (const BandEntry& entry : std::span(bands.entries, count)) {
          if (entry.band_class >= types.size()) continue;
          if (entry.type > kLastTypeOfOldestChip && call.HasOldestChip()) return VELK_FAILED;
          types[entry.band_class] = entry.type;
          support |= 1u << entry.band_class;
        }
        call.SetBands(types);
        *capability = {support, support, chip.has_diversity != 0, 0, call.agent().rf_id, {}};
        std::ranges::copy(chip.capabilities, capability->capabilities);
        return VELK_SUCCESS;
      });
}

VELK_RESULT VELK_C2K_QueryTargetCapability_r(int handle, unsigned ms_timeout,
                                             C2K_MS_CAPABILITY* msCapability) {
  AgentCall call(handle, __func__, ms_timeout);
  call.Need(msCapability != nullptr, "msCapability==NULL")
      .Tell("msCapability(0x%08lX)", AddressOf(msCapability));
  return QueryCapability(call, msCapability).Show("msCapability->", msCapability);
}

VELK_RESULT VELK_C2K_LoopbackTest_r(int handle, unsigned ms_timeout, uint8_t value) {
  AgentCall call(handle, __func__, ms_timeout);
  U8 echo;
  return call.Tell("value=%d", value).Ask(kLoopback, value, &echo).Then([&] {
    CVirtualChannel& agent = call.agent();
    if (echo == value) {
      agent.responses().Settle();  // what was late came before it
    } else {
      agent.log().WriteLogText("Loopback: cmd.data=%d, rsp.data=%d", value, echo);
    }
    if (agent.first_loopback.exchange(false)) SendStartUpMessages(call);
  });
}

VELK_RESULT VELK_C2K_PsPower_r(int handle, unsigned ms_timeout, uint8_t enable) {
  AgentCall call(handle, __func__, ms_timeout);
  call.Tell("enable=%s", TextOf(enable)).Then([&] { call.SendRequest(kPsPowerPrepare, {}); });
  return call.Send(kPsPower, enable != 0);
}

VELK_RESULT VELK_C2K_MPATestRelease_r(int handle, unsigned ms_timeout) {
  AgentCall call(handle, __func__, ms_timeout);
  call.Tell();
  return call.Send(kMpaTestRelease, std::array<U8, 3>{1, 1, 3}).Pause(50);
}

VELK_RESULT VELK_C2K_CheckSIM1Inserted_r(int handle, unsigned ms_timeout, uint8_t* inserted) {
  AgentCall call(handle, __func__, ms_timeout);
  call.Need(inserted != nullptr, "inserted==NULL").Tell("inserted(0x%08lX)", AddressOf(inserted));
  return CheckSim(call, inserted).ShowNumber("inserted", inserted);
}

VELK_RESULT VELK_C2K_CheckSIM2Inserted_r(int handle, unsigned ms_timeout, uint8_t* inserted) {
  return CheckSim(AgentCall(handle, __func__, ms_timeout).Need(inserted != nullptr), inserted);
}

VELK_RESULT VELK_C2K_SetCalibrationFlag_r(int handle, unsigned ms_timeout, uint8_t flag) {
  return AgentCall(handle, __func__, ms_timeout)
      .Tell("flag=%d", flag)
      .Ask(kSetCalibrationFlag, flag);
}

VELK_RESULT VELK_C2K_GetCalibrationFlag_r(int handle, unsigned ms_timeout, uint32_t* flag) {
  WordResponse response;
  return AgentCall(handle, __func__, ms_timeout)
      .Need(flag != nullptr, "flag==NULL")
      .Tell("flag(0x%08lX)", AddressOf(flag))
      .Ask(kGetCalibrationFlag, {}, &response)
      .Then([&] { *flag = response.value; })
      .ShowNumber("flag", flag);
}

VELK_RESULT VELK_C2K_SendATCommand_r(int handle, unsigned ms_timeout, const char* atCmd) {
  AgentCall call(handle, __func__, ms_timeout);
  if (call.Need(atCmd != nullptr, "atCmd==NULL").failed()) return call;
  // A SIM's PIN may follow, as in AT+CPIN=1234 and ATD**04*1234*5678*5678#.
  const std::string_view text = atCmd;
  const std::size_t end = std::min({text.find('='), text.find("**"), text.size()});
  call.Tell("atCmd=%.*s", static_cast<int>(end), atCmd);
  return call.InMode(kAtMode, [&] { call.Send(kAtCommand, std::string(atCmd) + "\r\n" + '\0'); });
}

VELK_RESULT VELK_C2K_SendCommand_r(int handle, uint16_t msgId, const void* buffer, uint32_t size) {
  AgentCall call(handle, __func__);
  return call.Need(buffer != nullptr, "buffer==NULL")
      .Tell("msgId=%d, buffer(0x%08lX), size=%d", msgId, AddressOf(buffer), size)
      .Then([&] {
        // Before the request, whose response may come at once.
        const std::uint16_t before = call.agent().extra_accepted_id.exchange(msgId);
        if (call.Send(msgId, {buffer, size}).failed()) call.agent().extra_accepted_id = before;
      });
}

VELK_RESULT VELK_C2K_WaitResponse_r(int handle, unsigned ms_timeout, uint16_t rspId, void* buffer,
                                    uint32_t size) {
  AgentCall call(handle, __func__, ms_timeout);
  call.Need(buffer != nullptr, "buffer==NULL")
      .Tell("rspId=%d, buffer(0x%08lX), size=%d", rspId, AddressOf(buffer), size);
  return call.Await(rspId, {buffer, size});
}
