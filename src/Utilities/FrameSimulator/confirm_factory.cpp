#include "Utilities/FrameSimulator/confirm_factory.h"

#include <algorithm>
#include <cstring>
#include <utility>

#include "System/text.h"
#include "Utilities/FrameSimulator/confirm_table.h"
#include "messages/modem/codes/message_ids.h"

namespace {

constexpr std::size_t kTypeOffset = 8;

void Alive(SimulatedConfirm& cnf) { cnf.Local("dummy").Set(0x54242454); }  // "T$$T"

// The record is as long as its index is high.
void NvramRecord(SimulatedConfirm& cnf) {
  cnf.MakeData(cnf.Request("para").Get());
  std::ranges::fill(cnf.data(), '\x22');
}

void Versions(SimulatedConfirm& cnf) {
  cnf.Local("ECO_VER").SetText("E1 ");
  for (const std::string name :
       {"BB_CHIP", "DSP_FW", "DSP_PATCH", "SW_VER", "HW_VER", "MELODY_VER", "SW_FLAVOR"}) {
    cnf.Local(name).SetText(sys::Format("%-63s", ("I'm " + name).c_str()));
  }
}

constexpr ConfirmRow kAlive[] = {{0, Alive}};
constexpr ConfirmRow kNvramRead[] = {{0, NvramRecord}};
constexpr ConfirmRow kVersions[] = {{0, Versions}};
constexpr ConfirmRow kCustomer[] = {{kAnyType, [](SimulatedConfirm& cnf) { cnf.EchoData(); }}};

// 0 for a message without one; nothing when the request ends before it.
std::optional<std::uint32_t> CommandType(const ConfirmFamily& family, std::string_view request) {
  std::uint32_t type = 0;
  if (request.size() < kTypeOffset + family.type_size) return std::nullopt;
  std::memcpy(&type, request.data() + kTypeOffset, family.type_size);
  return type;
}

}  // namespace

std::span<const ConfirmFamily> ConfirmFamilies() {
  using namespace modem_id;
  static const ConfirmFamily kFamilies[] = {
      {FT_IS_ALIVE_REQ, 0, kAlive},
      {FT_NVRAM_READ_REQ, 0, kNvramRead},
      {FT_VER_INFO_REQ, 0, kVersions},
      {FT_CUSTOMER_REQ, 1, kCustomer, "CFtTaskCustomMessage"},
      {FT_RF_TEST_REQ, 1, GsmConfirms(), "CFtTaskRfMessage"},
      {FT_URF_TEST_REQ, 1, WcdmaConfirms(), "CFtTaskUrfMessage"},
      {FT_ERF_TEST_REQ, 4, LteConfirms(), "CFtTaskErfMessage"},
      {FT_MMRF_TEST_REQ, 4, MultiModeConfirms(), "CFtTaskMmrfMessage"},
      {FT_NRF_TEST_REQ, 4, NrConfirms(), "CFtTaskNrfMessage"},
  };
  return kFamilies;
}

CFtTaskMessageFactory::CFtTaskMessageFactory(const HandleTrace& trace,
                                             const LinkDatabases& databases)
    : trace_(trace), primitive_(*databases.GetPrimitive()), members_(&databases) {
  members_.SetHandle(trace);
}

std::optional<FtTaskMessage> CFtTaskMessageFactory::CreateConfirm(
    const FtTaskMessage& request) const {
  std::uint16_t id;
  std::int16_t token;
  if (!primitive_.ReadFtHeader(request.local, &id, &token)) return std::nullopt;
  const auto families = ConfirmFamilies();
  const auto family = std::ranges::find(families, id, &ConfirmFamily::request);
  if (family == families.end()) return std::nullopt;
  const auto type = CommandType(*family, request.local);
  if (!type) return std::nullopt;
  const auto row = std::ranges::find_if(family->rows, [&](const ConfirmRow& candidate) {
    return candidate.type == *type || candidate.type == kAnyType;
  });
  if (row == family->rows.end()) return std::nullopt;

  SimulatedConfirm confirm(*this, request, id);
  if (!confirm.ConstructMessageById(token, row->data)) {
    trace_.Error().Print(
        "VelkMessageCore::%s::GenerateConcreateMessage: ConstructMessageById{req type(%u)} failed",
        family->builder, *type);
    return std::nullopt;
  }
  if (family->type_size > 0) confirm.Local("type").Set(static_cast<int>(*type));
  row->fill(confirm);
  if (confirm.failure().empty()) return std::move(confirm).message();
  trace_.Error().Print("VelkMessageCore::%s::%s: %s failed", family->builder, row->name,
                       confirm.failure().c_str());
  return std::nullopt;
}
