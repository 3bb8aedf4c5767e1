// What the library itself does with the names of its results.
#pragma once

namespace burnkit {

// Writes the numbers and names of the common results to the log, for whoever reads it without the
// headers at hand.
void DumpStatusCodeTable();

}  // namespace burnkit
