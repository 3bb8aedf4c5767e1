// Tests of the link to the application processor itself.
#include <algorithm>
#include <random>

#include "ApVELK/workflow.h"
#include "messages/ap/codes/system.h"
#include "sp_velk/system.h"

namespace {

constexpr std::uint32_t kLargestEcho = 57344;

constexpr Message kEcho = ApCommand(ap_id::FT_SPECIALTEST_REQ, ap_id::FT_SPECIALTEST_CNF,
                                    ap::FT_SPECIALTEST_OP_HUGEDATA, "CWFSPECIALTESTHugeData");

constexpr ConfirmRoute kRoutes[] = {{ap_id::FT_SPECIALTEST_CNF, "SPECIALTEST_Cnf", "type"}};

std::string RandomBytes(std::size_t size) {
  std::minstd_rand generator(std::random_device{}());
  std::string bytes(size, '\0');
  std::ranges::generate(bytes, [&] { return static_cast<char>(generator() % 100); });
  return bytes;
}

VELK_RESULT CheckEcho(Exchange& exchange, const std::string& sent) {
  const std::string_view echo = exchange.answer().payload();
  if (echo == sent) return VELK_SUCCESS;
  const std::size_t same = std::ranges::mismatch(echo, sent).in1 - echo.begin();
  exchange.trace().Error().Print("%s(): %zu bytes came back for %zu, and differ from byte %zu on.",
                                 exchange.function(), echo.size(), sent.size(), same);
  return VELK_FAILED;
}

}  // namespace

extern const Family kApLinkTest{.name = "the tests of the phone's link", .ap = kRoutes};

VELK_RESULT SP_VELK_SpecialTest_RawData_r(int handle, uint32_t /*unused1*/, uint32_t /*unused2*/,
                                          const void* data, uint32_t length) {
  const CVELKFunLogSentry call(handle, __func__);
  if (call.handle() == nullptr || data == nullptr) return VELK_FAILED;
  return call.Run([&] {
    const std::string_view bytes(static_cast<const char*>(data), length);
    return AP_SendPrimitive_SpecialTest(*call.handle(), bytes) ? VELK_SUCCESS : VELK_FAILED;
  });
}

VELK_RESULT SP_VELK_SpecialTest_HugeData_r(int handle, unsigned ms_timeout, uint32_t size) {
  const CVELKFunLogSentry call(handle, __func__);
  if (size > kLargestEcho) {
    call.trace().Error().Print("[AP_VELK] Huge data size is invalid, datasize(%d)!", size);
    return VELK_FAILED;
  }
  return call.Run([&]() -> VELK_RESULT {
    const std::string bytes = RandomBytes(size);
    return Exchange(call, kEcho)
        .PutPeerBytes(bytes)
        .Wait(AtLeastMinimum(ms_timeout))
        .Then(CheckEcho, bytes);
  });
}
