// Requests a second to the CDMA2000 modem, beside register reads through the same tunnel.
#include "velk/c2k.h"

#include <benchmark/benchmark.h>

#include <stdexcept>

#include "simulator/target.h"
#include "velk/baseband.h"
#include "velk/c2k_multimode.h"
#include "velk/connect.h"
#include "velk/session.h"

namespace {

void ThroughTunnel(benchmark::State& state, VELK_RESULT (*request)()) {
  simulator::Target phone({.keep_requests = false});
  VELK_ConnectModemRequest link{};
  link.port.port_name = phone.Device().c_str();
  link.connection_kind = VELK_IO_CHANNEL_USB;
  link.connectTimoutInMs = 5000;
  link.md_srv = VELK_MODEM_SRV_DHL;
  link.md_ch_type = VELK_MODEM_CH_TUNNEL;
  const C2K_CONNECT_REQ agent{};
  if (VELK_Init(nullptr) != VELK_SUCCESS ||
      VELK_ConnectModem_r(0, &link, nullptr) != VELK_SUCCESS ||
      VELK_C2K_ConnectWithTarget(simulator::kC2kChannel, &agent) != VELK_SUCCESS) {
    throw std::runtime_error("no connection");
  }
  for (auto _ : state) {
    if (request() != VELK_SUCCESS) throw std::runtime_error("no answer");
  }
  VELK_Deinit();
}

VELK_RESULT ReadRegister() {
  const RegRead_Req req{0x80000010};
  RegRead_Cnf cnf;
  return VELK_BB_RegRead_Ex_r(0, 1000, &req, &cnf);
}
VELK_RESULT Loopback() { return VELK_C2K_LoopbackTest_r(0, 1000, 7); }
VELK_RESULT InitRfDriver() { return VELK_MMC2K_InitRfDriver_r(0, 1000); }

BENCHMARK_CAPTURE(ThroughTunnel, RegisterRead, ReadRegister)->UseRealTime();
BENCHMARK_CAPTURE(ThroughTunnel, C2kLoopback, Loopback)->UseRealTime();
BENCHMARK_CAPTURE(ThroughTunnel, C2kMultiMode, InitRfDriver)->UseRealTime();

}  // namespace
