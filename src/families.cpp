// All families of commands. A new one needs a line here and nothing else outside of its folder.
#include "VelkHandle/handle_state.h"

std::span<const Family* const> Families() { return {}; }
