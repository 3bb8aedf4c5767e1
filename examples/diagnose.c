/* Looks into a target that doesn't start: its battery, what its flash says of the last download,
 * and its DRAM, which is tested with a pattern and then dumped into a file.
 *
 *   cc diagnose.c $(pkg-config --cflags --libs velk) -o diagnose
 *   ./diagnose /dev/ttyACM0 agent.bin dump.bin */
#include <burnkit.h>
#include <inttypes.h>
#include <stdio.h>

enum { DRAM_ADDRESS = 0x48000000, TESTED_BYTES = 1 << 20 };

static int failed(STATUS_E status, const char* what) {
  if (status != S_DONE) fprintf(stderr, "%s: %s (%d)\n", what, StatusToString(status), status);
  return status != S_DONE;
}

static STATUS_E connect_to(const char* device, DA_HANDLE* agent, DL_HANDLE* layout,
                           BURNKIT_API_HANDLE** target) {
  const Burnkit_Connect_Arg connect = {
      .m_com_ms_read_timeout = 1000,
      .m_com_ms_write_timeout = 1000,
      .m_boot_arg = {.m_bbchip_type = AUTO_DETECT_BBCHIP,
                     .m_ext_clock = AUTO_DETECT_EXT_CLOCK,
                     .m_baud_rate = 115200,
                     .ms_boot_timeout = 60000,
                     .m_da_handle = agent},
      .m_storage_type = HW_STORAGE_EMMC,
      .m_dl_handle = layout,
  };
  const Burnkit_ChangeBaudrate_Arg faster = {UART_BAUD_921600, 1, NULL, NULL};
  DA_REPORT report;
  const STATUS_E status = Burnkit_Connect_ByName(device, &connect, &report, 0, NULL, target, 0);
  return status != S_DONE ? status : Burnkit_ChangeBaudrate(*target, &faster);
}

static STATUS_E ask(BURNKIT_API_HANDLE* target) {
  Burnkit_Battery_Result battery;
  Burnkit_FlashStatus_Result flash = {0};
  STATUS_E status = Burnkit_Check_Battery(target, NULL, &battery);
  if (status == S_DONE) printf("Battery: %" PRIu32 " mV\n", battery.m_voltage);
  if (status == S_DONE || status == S_UNSUPPORTED_OPERATION) {
    status = Burnkit_ReadFlashInfo(target, &flash);
  }
  if (status == S_DONE) printf("Flash: %s, %s\n", flash.m_text_a, flash.m_text_c);
  return status;
}

static STATUS_E test_and_dump(BURNKIT_API_HANDLE* target, const char* path) {
  static uint8_t dump[TESTED_BYTES];
  Burnkit_MemoryTest_Arg test = {.m_memory_device = HW_MEM_EXT_DRAM,
                                 .m_start_addr = DRAM_ADDRESS,
                                 .m_size = TESTED_BYTES,
                                 .m_memory_io = HW_MEM_IO_32BIT,
                                 .m_test_method = HW_MEM_PATTERN_TEST,
                                 .m_test_pattern = 0x5A5A5A5A};
  Burnkit_MemoryTest_Result result = {.m_dump_buf = dump};
  STATUS_E status = Burnkit_MemoryTest(target, &test, &result);
  if (status == S_DA_MT_DEDICATED_PATTERN_ERROR) {
    printf("DRAM: 0x%" PRIX64 " holds 0x%08" PRIX32 " instead of 0x%08" PRIX32 "\n",
           result.m_fail_addr, result.m_fail_pattern, result.m_pass_pattern);
  } else if (status == S_DONE) {
    printf("DRAM: good\n");
  } else {
    return status;
  }

  test.m_test_method = HW_MEM_DUMP;
  status = Burnkit_MemoryTest(target, &test, &result);
  if (status != S_DONE) return status;
  FILE* const file = fopen(path, "wb");
  const int written = file && fwrite(dump, sizeof(dump), 1, file) == 1;
  if (!file || fclose(file) != 0 || !written) return S_UNDEFINED_ERROR;
  printf("Dumped %zu bytes\n", sizeof(dump));
  return S_DONE;
}

int main(int argc, char** argv) {
  DA_HANDLE* agent = NULL;
  DL_HANDLE* layout = NULL; /* stays empty: nothing is flashed */
  BURNKIT_API_HANDLE* target = NULL;
  int failure;
  if (argc != 4) {
    fprintf(stderr, "usage: %s DEVICE AGENT DUMP\n", argv[0]);
    return 2;
  }
  DA_Create(&agent);
  DL_Create(&layout);
  failure = failed(DA_Load(agent, argv[2], 1, 0), argv[2]) ||
            failed(connect_to(argv[1], agent, layout, &target), "Connecting") ||
            failed(ask(target), "Asking") || failed(test_and_dump(target, argv[3]), "The DRAM");
  if (target) Burnkit_Disconnect(&target);
  DL_Destroy(&layout);
  DA_Destroy(&agent);
  return failure;
}
