/* Shows how a chip's eFuses secure it. It reads them, and blows none.
 *
 *   cc read_fuses.c $(pkg-config --cflags --libs velk) -o read_fuses
 *   ./read_fuses /dev/ttyACM0 agent.bin layout.txt
 *
 * The layout leads to the boot loader, whose settings the device's DRAM may need. Switch the device
 * on when the program waits for it. burnkit/efuse.h tells which chips are served by their boot ROM
 * instead. */
#include <burnkit.h>
#include <stdio.h>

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

static void show(const char* what, EfuseFlag flag) {
  printf("  %-28s %s\n", what, flag == EFUSE_FLAG_SET ? "yes" : "no");
}

static STATUS_E show_fuses(BURNKIT_API_HANDLE* device) {
  uint8_t hash[32] = {0};
  EfuseCommonArg common = {0};
  EfuseSecureArg secure = {.sbc_pubk_hash = hash, .sbc_pubk_hash_len = sizeof hash};
  EfuseLockArg lock = {0};
  const STATUS_E status = Burnkit_ReadEfuseAll(device, &common, &secure, &lock);
  if (status != S_DONE) return status;
  show("Secure boot", secure.sbc_en);
  show("Only signed agents", secure.daa_en);
  show("Challenge for hosts", secure.sla_en);
  show("JTAG disabled", secure.jtag_dis);
  show("Hash of the key locked", lock.sbc_pubk_hash_lock);
  printf("  Hash of the key              ");
  for (uint32_t i = 0; i < secure.sbc_pubk_hash_len; ++i) printf("%02X", hash[i]);
  printf("\n");
  return S_DONE;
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
  ok = succeeded(DA_Create(&agent), "Agent") && succeeded(DA_Load(agent, argv[2], 1, 0), argv[2]) &&
       succeeded(DL_Create(&firmware), "Layout") &&
       succeeded(DL_LoadScatter(firmware, argv[3], NULL), argv[3]) &&
       /* Only a DRAM that is down needs an image. The connect says when there is none. */
       (succeeded(DL_AutoLoadRomImages(firmware, argv[3]), "Images"), 1) &&
       succeeded(wait_for_device(argv[1], agent, firmware, &device), argv[1]) &&
       succeeded(show_fuses(device), "eFuses");
  if (device) ok = succeeded(Burnkit_Disconnect(&device), "Disconnecting") && ok;
  DL_Destroy(&firmware);
  DA_Destroy(&agent);
  return ok ? 0 : 1;
}
