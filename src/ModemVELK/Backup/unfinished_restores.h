// What interrupted restores have left behind.
#pragma once

#include <set>
#include <string>
#include <vector>

#include "ModemVELK/Backup/result_file.h"

// For each restore from the folder that was interrupted and may have been this phone's last, the
// target paths that it has finished.
std::vector<std::set<std::string>> UnfinishedRestores(const HandleTrace& trace,
                                                      const std::string& folder,
                                                      const ResultHead& phone);
