// Testing and dumping a connected target's RAM or storage. A test overwrites what it tests.
#ifndef BURNKIT_MEMORY_TEST_H
#define BURNKIT_MEMORY_TEST_H

#include "burnkit/connection.h"

typedef void (*CALLBACK_MEMORYTEST_PROGRESS_INIT)(void* arg);
// `progress` is what the agent reports of a test, and the low 32 bits of the bytes of a dump. The
// reserved arguments are 0.
typedef void (*CALLBACK_MEMORYTEST_PROGRESS)(uint32_t progress, uint32_t reserved1,
                                             uint32_t reserved2, uint32_t reserved3,
                                             uint32_t reserved4, void* arg);
typedef void (*CALLBACK_MEMORYTEST_BAD_BLOCK)(uint32_t progress, uint32_t reserved, void* arg);

// Callbacks and stop word may be null.
typedef struct Burnkit_MemoryTest_Arg {
  uint32_t m_memory_device;  // HW_MEM_..., but not NOR or UFS; of an eMMC its user area
  uint64_t m_start_addr;
  uint64_t m_size;          // bytes
  uint32_t m_memory_io;     // HW_MEM_IO_..., for RAM
  uint32_t m_test_method;   // HW_MEM_DUMP, ...; the bus tests are for RAM
  uint32_t m_test_pattern;  // for RAM no wider than m_memory_io
  CALLBACK_MEMORYTEST_PROGRESS_INIT m_cb_progress_init;
  void* m_cb_progress_init_arg;
  CALLBACK_MEMORYTEST_PROGRESS m_cb_progress;
  void* m_cb_progress_arg;
  CALLBACK_MEMORYTEST_BAD_BLOCK m_cb_bad_block;
  void* m_cb_bad_block_arg;
  // Set to 0 first. BOOT_STOP ends a test at the agent's next report. A dump heeds only the stop
  // word of the connect.
  int* m_p_stopflag;
} Burnkit_MemoryTest_Arg;

typedef struct Burnkit_MemoryTest_Result {
  STATUS_E m_ret;  // the agent's verdict, S_STOP, or what else has ended the exchange
  // Of a test that has failed: these three by a pattern, the next three on a bus.
  uint32_t m_pass_pattern;
  uint64_t m_fail_addr;
  uint32_t m_fail_pattern;
  uint32_t m_fail_value;
  uint32_t m_fail_pin;
  uint32_t m_fail_pin2;  // with S_DA_MT_PIN_SHORT
  uint8_t* m_dump_buf;   // the caller's, of m_size bytes, for HW_MEM_DUMP
  uint32_t m_bad_block_count;
} Burnkit_MemoryTest_Result;

// The agent's verdict, such as S_DA_MT_DEDICATED_PATTERN_ERROR. S_BK_MEMORY_TEST_FAIL when the
// exchange fails, or the test's own stop word ends it. The agent may be silent for ten minutes.
VELK_API STATUS_E Burnkit_MemoryTest(BURNKIT_API_HANDLE* ft_handle,
                                     const Burnkit_MemoryTest_Arg* p_mt_arg,
                                     Burnkit_MemoryTest_Result* p_mt_result);

#endif
