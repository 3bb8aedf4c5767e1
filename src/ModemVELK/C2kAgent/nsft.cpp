// The agent's non-signalling test and its list mode.
#include <algorithm>

#include "ModemVELK/C2kAgent/agent_call.h"

using namespace c2k;

namespace {

// While the modem owes a report of one kind, it may owe the other, too, unless that has been taken.
void AwaitListReport(AgentCall& call, std::uint16_t id, Room report) {
  call.Then([&] {
    std::set<std::uint16_t>& untaken = call.agent().list_reports;
    if (!call.Await(id, report).failed()) {
      untaken.erase(id);
    } else {
      for (const std::uint16_t owed : untaken) call.agent().responses().Expect(owed);
    }
  });
}

}  // namespace

VELK_RESULT VELK_C2K_NsftSetTestMode_r(int handle, unsigned ms_timeout) {
  AgentCall call(handle, __func__, ms_timeout);
  call.Tell();
  return call.Send(kNsftSetTestMode, std::array<U8, 5>{4});
}

VELK_RESULT VELK_C2K_NsftExitTestMode_r(int handle, unsigned ms_timeout) {
  return AgentCall(handle, __func__, ms_timeout).Tell().Ask(kNsftExitTestMode);
}

VELK_RESULT VELK_C2K_NsftPowerUp_r(int handle, unsigned ms_timeout, uint8_t band, uint16_t channel,
                                   uint8_t walshCode, uint8_t rc, uint16_t numFrames,
                                   uint8_t afcEnable) {
  AgentCall call(handle, __func__, ms_timeout);
  call.Tell("band=%d, channel=%d, walshCode=%d, rc=%d, numFrames=%d, afcEnable=%s", band, channel,
            walshCode, rc, numFrames, TextOf(afcEnable));
  call.Forget(kNsftPowerUp);
  return call.Send(kNsftPowerUp,
                   NsftPowerUp{band, channel, walshCode, rc, numFrames, afcEnable != 0});
}

VELK_RESULT VELK_C2K_NsftGetFer_r(int handle, unsigned ms_timeout, uint32_t* badFrames,
                                  uint32_t* totalFrames) {
  AgentCall call(handle, __func__, ms_timeout);
  call.Need(badFrames != nullptr && totalFrames != nullptr, "badFrames==NULL || totalFrames==NULL")
      .Tell("badFrames(0x%08lX), totalFrames(0x%08lX)", AddressOf(badFrames),
            AddressOf(totalFrames));
  if (call.failed()) return call;
  FerReport report;  // stays 0 unless it comes
  call.KeepLast(kNsftPowerUp, 1);
  call.Await(kNsftPowerUp, &report);
  *badFrames = report.bad_frames;
  *totalFrames = report.total_frames;
  return call.Note("*badFrames=%d, *totalFrames=%d", *badFrames, *totalFrames);
}

VELK_RESULT VELK_C2K_NsftTxTrafficChannel_r(int handle, unsigned ms_timeout, uint8_t rc,
                                            uint8_t powerCtrlMode, double txPower) {
  std::array<char, 2> response;
  return AgentCall(handle, __func__, ms_timeout)
      .Tell("rc=%d, txPower=%f, powerCtrlMode=%d", rc, txPower, powerCtrlMode)
      .Ask(kNsftTrafficChannel, NsftTrafficChannel{rc, powerCtrlMode, txPower}, &response)
      .Then([&] {
        return response == std::array{'O', 'K'} ? VELK_SUCCESS : VELK_FAILED;
      });
}

VELK_RESULT VELK_C2K_NsftRssi_r(int handle, unsigned ms_timeout, uint8_t band, uint16_t channel,
                                C2K_NSFT_RSSI_CNF* cnf) {
  NsftRssi rssi;
  return AgentCall(handle, __func__, ms_timeout)
      .Need(cnf != nullptr, "cnf==NULL")
      .Tell("band=%d, channel=%d, cnf(0x%08lX)", band, channel, AddressOf(cnf))
      .Ask(kNsftRssi, NsftRssiRequest{band, channel}, &rssi)
      .Then([&] {
        *cnf = {rssi.ok, rssi.main, rssi.diversity, rssi.pn_offset, rssi.strength};
      })
      .Show("cnf->", cnf);
}

// --- The list mode

VELK_RESULT VELK_C2K_NsftListModeSetPower_r(int handle, unsigned ms_timeout,
                                            const C2K_NSFT_LIST_MODE_POWER_REQ* req) {
  AgentCall call(handle, __func__, ms_timeout);
  if (call.Need(req != nullptr, "req==NULL").failed()) return call;
  ListPower request{req->powerCount, {}};
  kToWire(request.power, req->power);
  return call.Tell("req(0x%08lX)", AddressOf(req)).Show("req->", req).Ask(kNsftListPower, request);
}

VELK_RESULT VELK_C2K_NsftListModeStart_r(int handle, unsigned ms_timeout,
                                         const C2K_NSFT_LIST_MODE_PARAM* listModeParam) {
  AgentCall call(handle, __func__, ms_timeout);
  if (call.Need(listModeParam != nullptr, "listModeParam==NULL").failed()) return call;
  ListMode list;
  list.count = listModeParam->ucCount;
  kToWire(list.index, listModeParam->index);
  kToWire(list.protocol, listModeParam->protocol);
  kToWire(list.offset, listModeParam->offset);
  kToWire(list.band, listModeParam->band);
  kToWire(list.channel, listModeParam->channel);
  kToWire(list.walsh_code, listModeParam->walshCode);
  kToWire(list.rc, listModeParam->rc);
  kToWire(list.frames, listModeParam->numFrames);
  kToWire(list.extra, listModeParam->extra);
  kToWire(list.tx_power, listModeParam->txPower);

  call.Tell("listModeParam(0x%08lX)", AddressOf(listModeParam)).Note("cmd.ucCount=%d", list.count);
  for (int i = 0; i < C2K_LIST_STEPS; ++i) {
    call.Note(
        "cmd.ucIndex[%d]=%d, ucProtocol=%d, ucOffset=%d, ucBand=%d, usChannel=%d, sTxPower=%d, "
        "ucRc=%d, ucWalshCode=%d, usNumFrames=%d",
        i, list.index[i], list.protocol[i], list.offset[i], list.band[i], +list.channel[i],
        list.tx_power[i].count(), list.rc[i], list.walsh_code[i], +list.frames[i]);
  }
  call.Forget(kNsftListMode);
  call.Forget(kNsftListRssi);
  return call.Send(kNsftListMode, list).Then([&] {
    call.agent().list_reports = {kNsftListMode, kNsftListRssi};
  });
}

VELK_RESULT VELK_C2K_NsftListModeGetFer_r(int handle, unsigned ms_timeout, uint32_t* count,
                                          uint32_t* badFrames, uint32_t* totalFrames) {
  AgentCall call(handle, __func__, ms_timeout);
  call.Need(count != nullptr, "count==NULL")
      .Then([&] { *count = 0; })
      .Need(badFrames != nullptr && totalFrames != nullptr, "badFrames==NULL || totalFrames==NULL")
      .Tell("count(0x%08lX), badFrames(0x%08lX), totalFrames(0x%08lX)", AddressOf(count),
            AddressOf(badFrames), AddressOf(totalFrames));
  ListFerReport report{};
  call.KeepLast(kNsftListMode, 1);
  AwaitListReport(call, kNsftListMode, &report);
  call.Note("rsp.ucCount=%d", report.count).Check(report.count <= C2K_LIST_STEPS, VELK_FAILED);
  if (call.failed()) return call;

  *count = report.count;
  call.ShowNumber("count", count);
  for (int i = 0; i < C2K_LIST_STEPS; ++i) {
    badFrames[i] = report.bad_frames[i];
    totalFrames[i] = report.total_frames[i];
    call.Note("rsp.ucIndex[%d]=%d, band=%d, channel=%d, usBadFrames=%d, usTotalFrames=%d", i,
              report.index[i], report.band[i], +report.channel[i], badFrames[i], totalFrames[i]);
  }
  for (int i = 0; i < report.count; ++i) {
    call.Note("badFrames[%d]=%d, totalFrames[%d]=%d", i, badFrames[i], i, totalFrames[i]);
  }
  return call;
}

// A report has one value of each step.
VELK_RESULT VELK_C2K_NsftListModeRssi_r(int handle, unsigned ms_timeout,
                                        C2K_NSFT_LIST_MODE_RSSI_CNF* cnf) {
  AgentCall call(handle, __func__, ms_timeout);
  if (call.Need(cnf != nullptr, "cnf==NULL").failed()) return call;
  call.Tell("cnf(0x%08lX)", AddressOf(cnf));
  std::ranges::fill(Room(cnf), '\0');
  ListRssiReport report;
  int next = 0;
  do {
    AwaitListReport(call, kNsftListRssi, &report);
    if (call.failed()) return call;
    cnf->listCount = report.list_count;
    cnf->rssiCount = report.rssi_count;
    const bool fits = report.list_count <= C2K_LIST_STEPS && report.rssi_count <= C2K_LIST_POWERS &&
                      report.index < C2K_LIST_POWERS;
    // The powers of a lost report would read as 0 dBm.
    if (call.Check(fits && report.index == next++, VELK_FAILED).failed()) return call;
    for (int step = 0; step < report.list_count; ++step) {
      cnf->rssiMain[step][report.index] = report.main[step];
      cnf->rssiRxd[step][report.index] = report.diversity[step];
    }
  } while (report.index + 1 < report.rssi_count);

  call.Note("cnf->listCount=%d, cnf->rssiCount=%d", cnf->listCount, cnf->rssiCount);
  for (int step = 0; step < cnf->listCount; ++step) {
    for (int i = 0; i < cnf->rssiCount; ++i) {
      call.Note("cnf->rssiMain[%d][%d]=%f, cnf->rssiRxd[%d][%d]=%f", step, i,
                cnf->rssiMain[step][i], step, i, cnf->rssiRxd[step][i]);
    }
  }
  return call;
}
