/* Writes a firmware onto a device, which may be blank: the settings of its DRAM, its boot loader,
 * its partition table and the images.
 *
 *   cc flash.c $(pkg-config --cflags --libs velk) -o flash
 *   ./flash /dev/ttyACM0 agent.bin layout.txt
 *
 * The images lie beside the layout, under the names that it gives them. A package takes the place
 * of both. Switch the device on when the program waits for it. */
#include <burnkit.h>
#include <inttypes.h>
#include <signal.h>
#include <stdio.h>

/* Whether it worked. If not, says why. */
static int succeeded(STATUS_E status, const char* what) {
  char reason[512];
  if (status == S_DONE) return 1;
  Burnkit_GetLastErrorMessage(NULL, reason);
  fprintf(stderr, "%s: %s (%d) %s\n", what, StatusToString(status), status, reason);
  return 0;
}

static void show_progress(uint8_t percent, uint64_t done, uint64_t total, void* what) {
  static int last = -1;
  if (percent / 10 == last) return;
  last = percent / 10;
  printf("\r  %s: %3d%% of %" PRIu64 " bytes%s", (const char*)what, percent, total,
         done == total ? "\n" : "");
  fflush(stdout);
}

/* A layout may do without an image, and a misspelt name looks the same. */
static void name_missing_images(DL_HANDLE* firmware) {
  ROM_INFO partition;
  for (uint16_t i = 0; DL_Rom_GetInfo(firmware, i, &partition) == S_DONE; ++i) {
    if (partition.is_download && partition.filesize == 0) {
      fprintf(stderr, "  %s gets no image: there is none beside the layout\n", partition.name);
    }
  }
}

static STATUS_E load(DL_HANDLE* firmware, const char* path) {
  STATUS_E status = DL_LoadScatter(firmware, path, NULL);
  if (status == STATUS_SCATTER_FILE_INVALID) return DL_LoadSCIScatter(firmware, path);
  if (status == S_DONE) status = DL_AutoLoadRomImages(firmware, path);
  if (status == S_DONE) name_missing_images(firmware);
  return status;
}

static STATUS_E wait_for_device(const char* port, DA_HANDLE* agent, DL_HANDLE* firmware,
                                BURNKIT_API_HANDLE** device) {
  PlatformInfo made_for = {0};
  DL_GetPlatformInfo(firmware, &made_for);
  const Burnkit_Connect_Arg how = {
      .m_com_ms_read_timeout = 1000,
      .m_com_ms_write_timeout = 1000,
      .m_boot_arg = {.m_bbchip_type = AUTO_DETECT_BBCHIP,
                     .m_ext_clock = AUTO_DETECT_EXT_CLOCK,
                     .m_baud_rate = 115200,
                     .ms_boot_timeout = 60000,
                     .m_da_handle = agent},
      .m_storage_type = made_for.m_storage_type,
      .m_dl_handle = firmware,
  };
  DA_REPORT report;
  const STATUS_E status = Burnkit_Connect_ByName(port, &how, &report, 0, NULL, device, 1);
  if (status == S_DONE) printf("  found a %s\n", report.m_bbchip_name);
  return status;
}

static STATUS_E write_all(BURNKIT_API_HANDLE* device, DL_HANDLE* firmware) {
  const Burnkit_Download_Arg what = {
      .m_dl_handle = firmware,
      .m_cb_download_bloader = show_progress,
      .m_cb_download_bloader_arg = "boot loader",
      .m_cb_download_flash = show_progress,
      .m_cb_download_flash_arg = "images",
  };
  Burnkit_Download_Result result;
  return Burnkit_Download(device, &what, &result);
}

int main(int argc, char** argv) {
  DA_HANDLE* agent = NULL;
  DL_HANDLE* firmware = NULL;
  BURNKIT_API_HANDLE* device = NULL;
  int ok;
  if (argc != 4) {
    fprintf(stderr, "usage: %s PORT AGENT LAYOUT\n", argv[0]);
    return 2;
  }
  /* A reader of this output, such as grep -q, may leave before the device has all its images. */
  signal(SIGPIPE, SIG_IGN);
  ok = succeeded(DA_Create(&agent), "Agent") && succeeded(DA_Load(agent, argv[2], 1, 0), argv[2]) &&
       succeeded(DL_Create(&firmware), "Firmware") && succeeded(load(firmware, argv[3]), argv[3]) &&
       succeeded(wait_for_device(argv[1], agent, firmware, &device), argv[1]) &&
       succeeded(write_all(device, firmware), "Writing");
  if (device) ok = succeeded(Burnkit_Disconnect(&device), "Disconnecting") && ok;
  DL_Destroy(&firmware);
  DA_Destroy(&agent);
  return ok ? 0 : 1;
}
