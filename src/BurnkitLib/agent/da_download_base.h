// From the agent's first byte to the point where it takes commands.
#pragma once

#include <optional>

#include "BurnkitLib/agent/da_cmd.h"
#include "BurnkitLib/images/layout.h"
#include "burnkit/connection.h"

namespace burnkit {

// The two halves of the handshake. Both fill the report, whose chip fields must be there already.
// A connect runs one after the other; a staged connect may look at the storage that the first half
// found.
class DADownloadBase {
 public:
  STATUS_E DA_Download_Init(DA_cmd& da, DA_REPORT* report);
  // Needs the argument's layout. The caller holds the agents' lock to read, but not the layout's.
  STATUS_E DA_Download_Loop(const Burnkit_Connect_Arg& arg, DA_cmd& da, DA_REPORT* report);

  // Afterwards: the layout's pool for bad blocks, as the target's NAND has it.
  Layout::BmtSizeInfo BmtInfoFor(const DA_REPORT& report, const Layout& layout) const;
  // Tells the layout of it, unless that is in use.
  void UpdateBmtInfo(const DA_REPORT& report, DL_HANDLE* dl) const;

 private:
  STATUS_E Pre_DA_Download_Loop(const Burnkit_Connect_Arg& arg, DA_cmd& da, DA_REPORT* report);
  STATUS_E Post_SyncWithDA(const Burnkit_Connect_Arg& arg, DA_cmd& da, DA_REPORT* report);

  std::optional<uint32_t> m_bmt_block_count;  // that the agent told
};

void DumpDAReport(const DA_REPORT& report);

}  // namespace burnkit
