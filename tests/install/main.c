/* A tool that uses the installed library. */
#include <stdio.h>
#include <velk.h>

int main(void) {
  VELK_Connect_Req request = {.com_port = 1, .baudrate = {VELK_BAUD115200, VELK_BAUD_END}};
  printf("port %d\n", request.com_port);
  return VELK_SUCCESS;
}
