/* Flashes a whole firmware onto a target, which may be blank: DRAM settings, boot loader, partition
 * table and images. Then lists the target's partitions, and reads those that it has written back.
 *
 *   cc firmware.c $(pkg-config --cflags --libs velk) -o firmware
 *   ./firmware /dev/ttyACM0 agent.bin layout.txt [FOLDER]
 *
 * The images lie beside the layout file. A package takes the place of both. What is read back goes
 * into FOLDER, a file for each partition; that needs a layout that names the eMMC's parts. */
#include <burnkit.h>
#include <inttypes.h>
#include <stdio.h>

enum { MOST_PARTITIONS = 128 };

static void show_progress(uint8_t percent, uint64_t done, uint64_t total, void* title) {
  if (done == total)
    printf("%-12s %3d%% of %" PRIu64 " bytes\n", (const char*)title, percent, total);
}

static int failed(STATUS_E status, const char* what) {
  char reason[512];
  if (status == S_DONE) return 0;
  Burnkit_GetLastErrorMessage(NULL, reason);
  fprintf(stderr, "%s: %s (%d) %s\n", what, StatusToString(status), status, reason);
  return 1;
}

static STATUS_E load_firmware(DL_HANDLE* layout, const char* path) {
  const STATUS_E status = DL_LoadScatter(layout, path, NULL);
  if (status == STATUS_SCATTER_FILE_INVALID) return DL_LoadSCIScatter(layout, path);
  return status != S_DONE ? status : DL_AutoLoadRomImages(layout, path);
}

/* An agent that finds the DRAM down is sent the settings out of the layout's preloader. */
static STATUS_E flash(const char* device, DA_HANDLE* agent, DL_HANDLE* layout,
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
  const Burnkit_Download_Arg download = {
      .m_dl_handle = layout,
      .m_cb_download_bloader = show_progress,
      .m_cb_download_bloader_arg = "Boot loader",
      .m_cb_download_flash = show_progress,
      .m_cb_download_flash_arg = "Images",
  };
  DA_REPORT report;
  Burnkit_Download_Result result;
  const STATUS_E status = Burnkit_Connect_ByName(device, &connect, &report, 0, NULL, target, 1);
  return status != S_DONE ? status : Burnkit_Download(*target, &download, &result);
}

static STATUS_E list_partitions(BURNKIT_API_HANDLE* target) {
  PART_INFO table[MOST_PARTITIONS];
  uint32_t count = 0;
  STATUS_E status = Burnkit_ReadPartitionCount(target, &count);
  if (status == S_DONE) status = Burnkit_ReadPartitionInfo(target, table, MOST_PARTITIONS);
  for (uint32_t i = 0; status == S_DONE && i < count; ++i) {
    printf("  %-12s at 0x%09" PRIX64 ", %7.1f MiB\n", table[i].name, table[i].begin_addr,
           table[i].length / 1048576.0);
  }
  return status;
}

static STATUS_E read_back(BURNKIT_API_HANDLE* target, DL_HANDLE* layout, const char* folder) {
  Burnkit_Readback_Arg arg = {.m_storage_type = HW_STORAGE_EMMC};
  Burnkit_Readback_Result result;
  ROM_INFO image;
  uint16_t entries = 0;
  STATUS_E status = RB_Create(&arg.m_rb_handle);
  for (uint16_t i = 0; status == S_DONE && DL_Rom_GetInfo(layout, i, &image) == S_DONE; ++i) {
    char path[512];
    if (!image.enable) continue;
    snprintf(path, sizeof(path), "%s/%u.read", folder, i);
    printf("Reading %s into %s\n", image.name, path);
    status = RB_Append(arg.m_rb_handle, path, image.begin_addr, image.partition_size);
    RB_SetReadbackPartition(arg.m_rb_handle, entries++, image.storage_part);
  }
  if (status == S_DONE) status = Burnkit_Readback(target, &arg, &result);
  RB_Destroy(&arg.m_rb_handle);
  return status;
}

int main(int argc, char** argv) {
  DA_HANDLE* agent = NULL;
  DL_HANDLE* layout = NULL;
  BURNKIT_API_HANDLE* target = NULL;
  int failure;
  if (argc != 4 && argc != 5) {
    fprintf(stderr, "usage: %s DEVICE AGENT LAYOUT [FOLDER]\n", argv[0]);
    return 2;
  }
  DA_Create(&agent);
  DL_Create(&layout);
  failure = failed(DA_Load(agent, argv[2], 1, 0), argv[2]) ||
            failed(load_firmware(layout, argv[3]), argv[3]) ||
            failed(flash(argv[1], agent, layout, &target), "Flashing") ||
            failed(list_partitions(target), "The partitions") ||
            (argc == 5 && failed(read_back(target, layout, argv[4]), "Read-back"));
  if (target) Burnkit_Disconnect(&target);
  DL_Destroy(&layout);
  DA_Destroy(&agent);
  return failure;
}
