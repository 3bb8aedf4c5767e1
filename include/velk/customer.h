// Free bytes to a customer's own code on the target, and its answer.
#ifndef VELK_CUSTOMER_H
#define VELK_CUSTOMER_H

#include "velk/types.h"

// Sends 1 to 2,000 bytes. `data_out` has room for 2,000; a longer answer is cut there. The call
// waits just as long as it is told. VELK_FAILED, with a length of 0, when the target refuses.
VELK_API VELK_RESULT VELK_Customer_Func(int ms_timeout, const unsigned char* data_in,
                                        int data_in_len, unsigned char* data_out,
                                        int* data_out_len);
VELK_API VELK_RESULT VELK_Customer_Func_r(int handle, int ms_timeout, const unsigned char* data_in,
                                          int data_in_len, unsigned char* data_out,
                                          int* data_out_len);

#endif
