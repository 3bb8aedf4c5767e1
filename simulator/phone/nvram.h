// Phones whose NVRAM is that of nvram.xml.
#pragma once

#include "simulator/phone/phone.h"

namespace simulator {

// Gives it all records, filled with zeros.
void FillNvram(Phone& phone);

void UseLongNvramIds(Phone& phone);
// With the key that the database holds.
void UseNvramSecurity(Phone& phone);

}  // namespace simulator
