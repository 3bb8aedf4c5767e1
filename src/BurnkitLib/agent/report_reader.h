// The agent's findings, on their way into the report.
#pragma once

#include <algorithm>

#include "BurnkitLib/agent/agent_exchange.h"
#include "burnkit/report.h"

namespace burnkit {

// A field keeps what it had when its value doesn't come. On the wire it may be narrower than in the
// record.
class ReportReader : public AgentExchange {
 public:
  using AgentExchange::AgentExchange;

  template <class Wire, class Field>
  void Get(Field& field, uint32_t timeout_ms = DA_cmd::kTimeout) {
    const Wire value = ReadNumber<Wire>(S_BK_DA_NO_RESPONSE, timeout_ms);
    if (ok()) field = static_cast<Field>(value);
  }
  template <class Wire, class Field, size_t N>
  void Get(Field (&fields)[N]) {
    for (Field& field : fields) Get<Wire>(field);
  }

  // There may be more than the report has room for.
  void GetNandIds(DA_REPORT* report) {
    const uint16_t count = Read16(S_BK_DA_NO_RESPONSE);
    if (!ok()) return;
    VelkTrace(TraceKind::kDebug).Print("Receive NAND ID Count=%d ", count);
    auto& ids = report->m_nand_flash_dev_code;
    report->m_nand_flash_id_count = std::min<uint16_t>(count, std::size(ids));
    std::ranges::fill(ids, uint16_t{0});
    for (size_t i = 0; i < count && ok(); ++i) {
      const uint16_t id = Read16(S_BK_DA_NO_RESPONSE);
      if (!ok() || i >= std::size(ids)) continue;
      ids[i] = id;
      VelkTrace(TraceKind::kDebug).Print("Receive Nand ID=0x%x ", id);
    }
  }
};

}  // namespace burnkit
