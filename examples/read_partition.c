/* Reads a partition of a device into a file. Without a name it lists the partitions.
 *
 *   cc read_partition.c $(pkg-config --cflags --libs velk) -o read_partition
 *   ./read_partition /dev/ttyACM0 agent.bin layout.txt boot boot.img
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

/* A text layout gives a device linear addresses. PART_INFO in burnkit/files.h tells what to do. */
static int has_part(const PART_INFO* partition) {
  const int ok = partition->part_id != 255;
  if (!ok) fprintf(stderr, "%s has a linear address: work out its part first\n", partition->name);
  return ok;
}

static STATUS_E read_into(BURNKIT_API_HANDLE* device, const PART_INFO* partition,
                          const char* path) {
  Burnkit_Readback_Arg what = {.m_storage_type = HW_STORAGE_EMMC};
  Burnkit_Readback_Result result;
  STATUS_E status = RB_Create(&what.m_rb_handle);
  if (status == S_DONE)
    status = RB_Append(what.m_rb_handle, path, partition->begin_addr, partition->length);
  if (status == S_DONE) status = RB_SetReadbackPartition(what.m_rb_handle, 0, partition->part_id);
  if (status == S_DONE) status = Burnkit_Readback(device, &what, &result);
  RB_Destroy(&what.m_rb_handle);
  return status;
}

static int list_or_read(BURNKIT_API_HANDLE* device, const char* name, const char* path) {
  PART_INFO table[MOST_PARTITIONS];
  uint32_t count;
  if (!succeeded(Burnkit_ReadPartitionCount(device, &count), "Partitions") ||
      !succeeded(Burnkit_ReadPartitionInfo(device, table, MOST_PARTITIONS), "Partitions")) {
    return 0;
  }
  for (uint32_t i = 0; i < count; ++i) {
    if (!name) {
      printf("  %-12s at 0x%09" PRIX64 ", %7.1f MiB\n", table[i].name, table[i].begin_addr,
             table[i].length / 1048576.0);
    } else if (strcmp(name, table[i].name) == 0) {
      return has_part(&table[i]) && succeeded(read_into(device, &table[i], path), name);
    }
  }
  if (name) fprintf(stderr, "There is no partition %s\n", name);
  return !name;
}

int main(int argc, char** argv) {
  DA_HANDLE* agent = NULL;
  DL_HANDLE* firmware = NULL;
  BURNKIT_API_HANDLE* device = NULL;
  int ok;
  if (argc != 4 && argc != 6) {
    fprintf(stderr, "usage: %s PORT AGENT LAYOUT [PARTITION FILE]\n", argv[0]);
    return 2;
  }
  ok = succeeded(DA_Create(&agent), "Agent") && succeeded(DA_Load(agent, argv[2], 1, 0), argv[2]) &&
       succeeded(DL_Create(&firmware), "Layout") &&
       succeeded(DL_LoadScatter(firmware, argv[3], NULL), argv[3]) &&
       /* Only a DRAM that is down needs an image. The connect says when there is none. */
       (succeeded(DL_AutoLoadRomImages(firmware, argv[3]), "Images"), 1) &&
       succeeded(wait_for_device(argv[1], agent, firmware, &device), argv[1]) &&
       list_or_read(device, argv[4], argc == 6 ? argv[5] : NULL);
  if (device) ok = succeeded(Burnkit_Disconnect(&device), "Disconnecting") && ok;
  DL_Destroy(&firmware);
  DA_Destroy(&agent);
  return ok ? 0 : 1;
}
