// Damaged databases: how they come about, and what one that opens all the same must stand.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "MessageDatabase/database.h"

// Calls `open` with the bytes cut at many places and with single bytes changed.
void ForEachDamage(const std::string& bytes, const std::function<void(const std::string&)>& open);

// Asks a database everything that it can be asked. It only has to come back.
void Walk(edb::DatabaseHandle& database);
