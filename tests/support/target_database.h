// The message database of a target, in XML, as a user would load it from a file.
#pragma once

#include <string>

// Made from target_messages.h for a generation of targets: 90, 91 or 92.
std::string TargetDatabasePath(int generation);
extern const char kRfDatabase[];  // from rf_messages.h
