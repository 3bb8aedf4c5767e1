/* Looks into a device that doesn't start: its battery, what its flash says of the last download,
 * and its DRAM, which is tested with a pattern and then dumped into a file.
 *
 *   cc diagnose.c $(pkg-config --cflags --libs velk) -o diagnose
 *   ./diagnose /dev/ttyACM0 agent.bin layout.txt dump.bin
 *
 * The layout leads to the boot loader, whose settings the device's DRAM may need. Switch the device
 * on when the program waits for it. */
#include <burnkit.h>
#include <inttypes.h>
#include <stdio.h>

enum { DRAM_ADDRESS = 0x48000000, TESTED_BYTES = 1 << 20 };

/* Whether it worked. If not, says why. */
static int succeeded(STATUS_E status, const char* what) {
  if (status != S_DONE) fprintf(stderr, "%s: %s (%d)\n", what, StatusToString(status), status);
  return status == S_DONE;
}

static STATUS_E wait_for_device(const char* port, DA_HANDLE* agent, DL_HANDLE* firmware,
                                BURNKIT_API_HANDLE** device) {
  const Burnkit_Connect_Arg how = {
      .m_com_ms_read_timeout = 1000,
      .m_com_ms_write_timeout = 1000,
      .m_boot_arg = {.m_bbchip_type = AUTO_DETECT_BBCHIP,
                     .m_ext_clock = AUTO_DETECT_EXT_CLOCK,
                     .m_baud_rate = 115200,
                     .ms_boot_timeout = 60000,
                     .m_da_handle = agent},
      .m_storage_type = HW_STORAGE_EMMC,
      .m_dl_handle = firmware,
  };
  const Burnkit_ChangeBaudrate_Arg faster = {UART_BAUD_921600, 1, NULL, NULL};
  DA_REPORT report;
  const STATUS_E status = Burnkit_Connect_ByName(port, &how, &report, 0, NULL, device, 0);
  return status != S_DONE ? status : Burnkit_ChangeBaudrate(*device, &faster);
}

static int ask(BURNKIT_API_HANDLE* device) {
  Burnkit_Battery_Result battery;
  Burnkit_FlashStatus_Result flash = {0};
  const STATUS_E status = Burnkit_Check_Battery(device, NULL, &battery);
  if (status == S_DONE) printf("  battery: %" PRIu32 " mV\n", battery.m_voltage);
  if (status != S_UNSUPPORTED_OPERATION && !succeeded(status, "Battery")) return 0;
  if (!succeeded(Burnkit_ReadFlashInfo(device, &flash), "Flash")) return 0;
  printf("  flash: %s, %s\n", flash.m_text_a, flash.m_text_c);
  return 1;
}

/* What holds wrong bits is dumped, too. */
static int test_and_dump(BURNKIT_API_HANDLE* device, const char* path) {
  static uint8_t dump[TESTED_BYTES];
  Burnkit_MemoryTest_Arg test = {.m_memory_device = HW_MEM_EXT_DRAM,
                                 .m_start_addr = DRAM_ADDRESS,
                                 .m_size = TESTED_BYTES,
                                 .m_memory_io = HW_MEM_IO_32BIT,
                                 .m_test_method = HW_MEM_PATTERN_TEST,
                                 .m_test_pattern = 0x5A5A5A5A};
  Burnkit_MemoryTest_Result result = {.m_dump_buf = dump};
  const int is_good = succeeded(Burnkit_MemoryTest(device, &test, &result), "DRAM");
  if (!is_good) {
    printf("  0x%" PRIX64 " holds 0x%08" PRIX32 " instead of 0x%08" PRIX32 "\n", result.m_fail_addr,
           result.m_fail_pattern, result.m_pass_pattern);
  }
  test.m_test_method = HW_MEM_DUMP;
  if (!succeeded(Burnkit_MemoryTest(device, &test, &result), "Dump")) return 0;
  FILE* const file = fopen(path, "wb");
  const int is_written = file && fwrite(dump, sizeof dump, 1, file) == 1;
  if (!file || fclose(file) != 0 || !is_written) {
    perror(path);
    return 0;
  }
  printf("  dumped %zu bytes\n", sizeof dump);
  return is_good;
}

int main(int argc, char** argv) {
  DA_HANDLE* agent = NULL;
  DL_HANDLE* firmware = NULL;
  BURNKIT_API_HANDLE* device = NULL;
  int ok;
  if (argc != 5) {
    fprintf(stderr, "usage: %s PORT AGENT LAYOUT DUMP\n", argv[0]);
    return 2;
  }
  ok = succeeded(DA_Create(&agent), "Agent") && succeeded(DA_Load(agent, argv[2], 1, 0), argv[2]) &&
       succeeded(DL_Create(&firmware), "Layout") &&
       succeeded(DL_LoadScatter(firmware, argv[3], NULL), argv[3]) &&
       /* Only a DRAM that is down needs an image. The connect says when there is none. */
       (succeeded(DL_AutoLoadRomImages(firmware, argv[3]), "Images"), 1) &&
       succeeded(wait_for_device(argv[1], agent, firmware, &device), argv[1]) && ask(device) &&
       test_and_dump(device, argv[4]);
  if (device) ok = succeeded(Burnkit_Disconnect(&device), "Disconnecting") && ok;
  DL_Destroy(&firmware);
  DA_Destroy(&agent);
  return ok ? 0 : 1;
}
