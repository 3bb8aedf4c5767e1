/* Writes the images of a layout to a target, reads them back, compares them and erases them again.
 *
 *   cc download.c $(pkg-config --cflags --libs velk) -o download
 *   ./download /dev/ttyACM0 agent.bin layout.txt
 *
 * The images lie beside the layout file, under the names that it gives them. */
#include <burnkit.h>
#include <stdio.h>
#include <stdlib.h>
#include <string.h>

static void show_percent(uint8_t percent, void* title) {
  static const char bar[] = "##################################################";
  static int last = -1;
  if (percent == last) return;
  last = percent;
  printf("\r%-10s [%-50.*s] %3d%%%s", (const char*)title, percent / 2, bar, percent,
         percent == 100 ? "\n" : "");
  fflush(stdout);
}

static void show_progress(uint8_t percent, uint64_t done, uint64_t total, void* title) {
  (void)done;
  (void)total;
  show_percent(percent, title);
}

/* Whether it worked. If not, says why. */
static int succeeded(STATUS_E status, const char* what) {
  char reason[512];
  if (status == S_DONE) return 1;
  Burnkit_GetLastErrorMessage(NULL, reason);
  fprintf(stderr, "\n%s: %s (%d) %s\n", what, StatusToString(status), status, reason);
  return 0;
}

static int load(DA_HANDLE* agent, const char* agent_path, DL_HANDLE* layout,
                const char* layout_path) {
  return succeeded(DA_Load(agent, agent_path, 1, 0), agent_path) &&
         succeeded(DL_LoadScatter(layout, layout_path, NULL), layout_path) &&
         succeeded(DL_AutoLoadRomImages(layout, layout_path), "The images");
}

static int connect_target(const char* device, DA_HANDLE* agent, DL_HANDLE* layout,
                          BURNKIT_API_HANDLE** target) {
  DA_REPORT report;
  char summary[100];
  Burnkit_Connect_Arg arg = {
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
  printf("Waiting for a target at %s\n", device);
  if (!succeeded(Burnkit_Connect_ByName(device, &arg, &report, 0, NULL, target, 1), "Connect")) {
    return 0;
  }
  ConvertDAReportToString(&report, summary, sizeof(summary), NULL, 0);
  printf("%s, %s\n", report.m_bbchip_name, summary);
  return 1;
}

static int write_images(BURNKIT_API_HANDLE* target, DL_HANDLE* layout) {
  Burnkit_Download_Arg arg = {
      .m_dl_handle = layout,
      .m_cb_download_flash = show_progress,
      .m_cb_download_flash_arg = "Writing",
  };
  Burnkit_Download_Result result;
  return succeeded(Burnkit_Download(target, &arg, &result), "Download");
}

/* Reads as many bytes as the image has, and looks for a difference. */
static int compare_image(BURNKIT_API_HANDLE* target, const ROM_INFO* image) {
  const uint64_t size = (image->filesize + 511) / 512 * 512; /* an eMMC is read in sectors */
  uint8_t* const stored = malloc(size);
  uint8_t* const expected = calloc(size, 1);
  FILE* const file = fopen(image->filepath, "rb");
  RB_HANDLE* list = NULL;
  Burnkit_Readback_Result result;
  int equal = 0;
  if (stored && expected && file && RB_Create(&list) == S_DONE) {
    const size_t length = fread(expected, 1, image->filesize, file);
    Burnkit_Readback_Arg arg = {
        .m_storage_type = HW_STORAGE_EMMC,
        .m_rb_handle = list,
        .m_cb_readback_flash = show_progress,
        .m_cb_readback_flash_arg = "Reading",
    };
    RB_Append_ReadToBuf(list, image->begin_addr, size, stored, size);
    RB_SetReadbackPartition(list, 0, image->storage_part);
    if (succeeded(Burnkit_Readback(target, &arg, &result), "Read-back")) {
      equal = memcmp(stored, expected, length) == 0;
      printf("%s is %s\n", image->name, equal ? "as it should be" : "DAMAGED");
    }
  }
  RB_Destroy(&list);
  if (file) fclose(file);
  free(expected);
  free(stored);
  return equal;
}

static int erase_partition(BURNKIT_API_HANDLE* target, const ROM_INFO* partition) {
  Burnkit_Format_Arg arg = {
      .m_storage_type = HW_STORAGE_EMMC,
      .m_format_addr = partition->begin_addr,
      .m_format_length = partition->partition_size,
      .m_part_id = partition->storage_part,
      .m_cb_format_progress = show_percent,
      .m_cb_format_progress_arg = "Erasing",
  };
  FormatStatisticsReport_T result;
  return succeeded(Burnkit_Format(target, &arg, &result), "Format");
}

int main(int argc, char** argv) {
  DA_HANDLE* agent = NULL;
  DL_HANDLE* layout = NULL;
  BURNKIT_API_HANDLE* target = NULL;
  ROM_INFO image;
  int ok;
  if (argc != 4) {
    fprintf(stderr, "usage: %s DEVICE AGENT LAYOUT\n", argv[0]);
    return 2;
  }
  DA_Create(&agent);
  DL_Create(&layout);
  ok = load(agent, argv[2], layout, argv[3]) && connect_target(argv[1], agent, layout, &target) &&
       write_images(target, layout);
  for (uint16_t i = 0; ok && DL_Rom_GetInfo(layout, i, &image) == S_DONE; ++i) {
    if (image.enable) ok = compare_image(target, &image) && erase_partition(target, &image);
  }
  if (target) Burnkit_Disconnect(&target);
  DL_Destroy(&layout);
  DA_Destroy(&agent);
  return ok ? 0 : 1;
}
