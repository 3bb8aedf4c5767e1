// A phone's flash memory and its partitions.
#ifndef SP_VELK_STORAGE_H
#define SP_VELK_STORAGE_H

#include "velk/types.h"

// Unmounts the data partition, so that the power may go. `status` is what the phone says of that.
VELK_API VELK_RESULT SP_VELK_Unmount_Data(unsigned ms_timeout, uint8_t* status);
VELK_API VELK_RESULT SP_VELK_Unmount_Data_r(int handle, unsigned ms_timeout, uint8_t* status);

#endif
