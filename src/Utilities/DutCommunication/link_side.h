// The two processors of a target that a link leads to.
#pragma once

enum class LinkSide { kModem, kAp };
