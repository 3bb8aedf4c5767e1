/* Erases a partition of a device.
 *
 *   cc erase_partition.c $(pkg-config --cflags --libs velk) -o erase_partition
 *   ./erase_partition /dev/ttyACM0 agent.bin layout.txt userdata
 *
 * The layout leads to the boot loader, whose settings the device's DRAM may need. Switch the device
 * on when the program waits for it. */
#include <burnkit.h>
#include <inttypes.h>
#include <stdio.h>
#include <string.h>

enum { MOST_PARTITIONS = 128 };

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
  DA_REPORT report;
  return Burnkit_Connect_ByName(port, &how, &report, 0, NULL, device, 0);
}

static STATUS_E find(BURNKIT_API_HANDLE* device, const char* name, PART_INFO* found) {
  PART_INFO table[MOST_PARTITIONS];
  uint32_t count;
  STATUS_E status = Burnkit_ReadPartitionCount(device, &count);
  if (status == S_DONE) status = Burnkit_ReadPartitionInfo(device, table, MOST_PARTITIONS);
  for (uint32_t i = 0; status == S_DONE && i < count; ++i) {
    *found = table[i];
    if (strcmp(name, found->name) == 0) return S_DONE;
  }
  return status != S_DONE ? status : S_DL_LOAD_REGION_NOT_FOUND;
}

/* A text layout gives a device linear addresses. PART_INFO in burnkit/files.h tells what to do. */
static int has_part(const PART_INFO* partition) {
  const int ok = partition->part_id != 255;
  if (!ok) fprintf(stderr, "%s has a linear address: work out its part first\n", partition->name);
  return ok;
}

static STATUS_E erase(BURNKIT_API_HANDLE* device, const PART_INFO* partition) {
  const Burnkit_Format_Arg what = {.m_storage_type = HW_STORAGE_EMMC,
                                   .m_format_addr = partition->begin_addr,
                                   .m_format_length = partition->length,
                                   .m_part_id = partition->part_id};
  FormatStatisticsReport_T result;
  const STATUS_E status = Burnkit_Format(device, &what, &result);
  if (status == S_DONE) printf("  erased %" PRIu64 " bytes\n", partition->length);
  return status;
}

int main(int argc, char** argv) {
  DA_HANDLE* agent = NULL;
  DL_HANDLE* firmware = NULL;
  BURNKIT_API_HANDLE* device = NULL;
  PART_INFO partition;
  int ok;
  if (argc != 5) {
    fprintf(stderr, "usage: %s PORT AGENT LAYOUT PARTITION\n", argv[0]);
    return 2;
  }
  ok = succeeded(DA_Create(&agent), "Agent") && succeeded(DA_Load(agent, argv[2], 1, 0), argv[2]) &&
       succeeded(DL_Create(&firmware), "Layout") &&
       succeeded(DL_LoadScatter(firmware, argv[3], NULL), argv[3]) &&
       /* Only a DRAM that is down needs an image. The connect says when there is none. */
       (succeeded(DL_AutoLoadRomImages(firmware, argv[3]), "Images"), 1) &&
       succeeded(wait_for_device(argv[1], agent, firmware, &device), argv[1]) &&
       succeeded(find(device, argv[4], &partition), argv[4]) && has_part(&partition) &&
       succeeded(erase(device, &partition), argv[4]);
  if (device) ok = succeeded(Burnkit_Disconnect(&device), "Disconnecting") && ok;
  DL_Destroy(&firmware);
  DA_Destroy(&agent);
  return ok ? 0 : 1;
}
