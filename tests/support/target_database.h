// The message database of a target, in XML, as a user would load it from a file.
#pragma once

#include <string>

// Made from target_messages.h for a generation of targets: 90, 91 or 92.
inline std::string TargetDatabasePath(int generation) {
  return TARGET_DATABASE_FOLDER "/target_" + std::to_string(generation) + ".xml";
}
