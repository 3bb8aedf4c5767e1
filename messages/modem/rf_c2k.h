// The channel to the test task of the CDMA2000 radio. Its blocks follow both messages.
#pragma once

#include "messages/modem/link.h"

namespace modem {

struct FT_CRF_TEST_REQ {
  FT_H header;
};

struct FT_CRF_TEST_CNF {
  FT_H header;
};

}  // namespace modem
