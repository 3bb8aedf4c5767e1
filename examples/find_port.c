/* Waits until a device is plugged in or switched on, and prints the port on which it turns up.
 *
 *   cc find_port.c $(pkg-config --cflags --libs velk) -o find_port
 *   ./flash $(./find_port 60) agent.bin layout.txt      (it waits for 60 seconds) */
#include <burnkit.h>
#include <stdio.h>

int main(int argc, char** argv) {
  const COM_FILTER_SETTING any = {0};
  COM_PORT_INFO port;
  STATUS_E status;
  double seconds;
  char rest;
  if (argc != 2 || sscanf(argv[1], "%lf%c", &seconds, &rest) != 1) {
    fprintf(stderr, "usage: %s SECONDS\n", argv[0]);
    return 2;
  }
  status =
      GetIncrementCOMPortWithFilter(&any, &port, &GUID_DEVINTERFACE_USB_DEVICE, 1, NULL, seconds);
  if (status != S_DONE) {
    fprintf(stderr, "No new port: %s (%d)\n", StatusToString(status), status);
    return 1;
  }
  puts(port.m_szSymbolic);
  return 0;
}
