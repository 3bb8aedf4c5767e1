// Makes up the confirm of a request, by the tables of confirm_table.h. Any thread may use it.
#pragma once

#include <optional>
#include <string>

#include "CommonUtility/handle_trace.h"
#include "Utilities/DataLibraryWrapper/velk_dl_wrapper.h"
#include "Utilities/DutCommunication/link_databases.h"

// A request or a confirm that owns its parts.
struct FtTaskMessage {
  std::string local;
  std::string peer;  // with their header; may be empty
};

class CFtTaskMessageFactory {
 public:
  // The databases are initialised, and outlive the factory.
  CFtTaskMessageFactory(const HandleTrace& trace, const LinkDatabases& databases);

  // Nothing for a request that has no row, or that lacks what its confirm repeats.
  std::optional<FtTaskMessage> CreateConfirm(const FtTaskMessage& request) const;

  const HandleTrace& trace() const { return trace_; }
  const CVelkPrimitive& primitive() const { return primitive_; }
  const CVelkDlWrapper& members() const { return members_; }

 private:
  const HandleTrace trace_;
  const CVelkPrimitive& primitive_;
  CVelkDlWrapper members_;
};
