/* Boots a phone into its test mode, in which velk.h and sp_velk.h work with it. Connect it while it
 * is off: its preloader runs for some seconds then.
 *
 *   cc test_mode.c $(pkg-config --cflags --libs velk) -o test_mode
 *   ./test_mode /dev/ttyACM0
 *
 * The simulated chip needs --preloader for it. */
#include <burnkit.h>
#include <stdio.h>

int main(int argc, char** argv) {
  BOOT_ARG how = {.m_bbchip_type = AUTO_DETECT_BBCHIP,
                  .m_ext_clock = AUTO_DETECT_EXT_CLOCK,
                  .m_ms_boot_timeout = 60000,
                  .m_pl_retry_time = 2000,
                  .m_ms_pl_retry_interval = 10,
                  .m_baud_rate = 115200,
                  .m_usb_enable = 1,
                  .m_symbolic_name_enable = 1,
                  .m_boot_mode = BOOT_AS_VELK};
  STATUS_E status;
  if (argc != 2) {
    fprintf(stderr, "usage: %s PORT\n", argv[0]);
    return 2;
  }
  snprintf(how.m_symbolic_name, sizeof how.m_symbolic_name, "%s", argv[1]);
  status = Preloader_BootMode(&how);
  if (status != S_DONE) {
    fprintf(stderr, "%s: %s (%d)\n", argv[1], StatusToString(status), status);
    return 1;
  }
  printf("  It starts in test mode; its port may have another name there\n");
  return 0;
}
