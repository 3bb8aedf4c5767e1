// A phone's Bluetooth controller: its switch and NVRAM, HCI commands and data, and radio tests.
#ifndef SP_VELK_BLUETOOTH_H
#define SP_VELK_BLUETOOTH_H

#include "velk/types.h"

// --- The controller. These four also fail when its driver does.

VELK_API VELK_RESULT SP_VELK_BT_OPEN(unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_BT_OPEN_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_BT_CLOSE(unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_BT_CLOSE_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_BT_GetChipID(unsigned ms_timeout, uint32_t* chip_id);
VELK_API VELK_RESULT SP_VELK_BT_GetChipID_r(int handle, unsigned ms_timeout, uint32_t* chip_id);
VELK_API VELK_RESULT SP_VELK_BT_QueryStatus(unsigned ms_timeout, uint8_t* on_off);
VELK_API VELK_RESULT SP_VELK_BT_QueryStatus_r(int handle, unsigned ms_timeout, uint8_t* on_off);

// --- Its NVRAM. The phone numbers the fields. The V2 forms are for phones with longer ones.

typedef struct BT_NVRAM_READ_CMD {
  uint32_t field;
} BT_NVRAM_READ_CMD;

typedef struct BT_NVRAM_READ_RESULT {
  uint8_t buf[64] VELK_COUNTED_BY(len);
  uint32_t len;
} BT_NVRAM_READ_RESULT;

typedef struct BT_NVRAM_READ_RESULT_V2 {
  uint8_t buf[512] VELK_COUNTED_BY(len);
  uint32_t len;
} BT_NVRAM_READ_RESULT_V2;

typedef struct BT_NVRAM_WRITE_CMD {
  uint32_t field;
  uint8_t buf[64] VELK_COUNTED_BY(len);
  uint32_t len;
} BT_NVRAM_WRITE_CMD;

typedef struct BT_NVRAM_WRITE_CMD_V2 {
  uint32_t field;
  uint8_t buf[512] VELK_COUNTED_BY(len);
  uint32_t len;
} BT_NVRAM_WRITE_CMD_V2;

// A field that is too long gives VELK_FAILED, and its length in `len`.
VELK_API VELK_RESULT SP_VELK_BT_Nvram_Read(unsigned ms_timeout, const BT_NVRAM_READ_CMD* req,
                                           BT_NVRAM_READ_RESULT* cnf);
VELK_API VELK_RESULT SP_VELK_BT_Nvram_Read_r(int handle, unsigned ms_timeout,
                                             const BT_NVRAM_READ_CMD* req,
                                             BT_NVRAM_READ_RESULT* cnf);
VELK_API VELK_RESULT SP_VELK_BT_Nvram_Read_V2(unsigned ms_timeout, const BT_NVRAM_READ_CMD* req,
                                              BT_NVRAM_READ_RESULT_V2* cnf);
VELK_API VELK_RESULT SP_VELK_BT_Nvram_Read_V2_r(int handle, unsigned ms_timeout,
                                                const BT_NVRAM_READ_CMD* req,
                                                BT_NVRAM_READ_RESULT_V2* cnf);
VELK_API VELK_RESULT SP_VELK_BT_Nvram_Write(unsigned ms_timeout, const BT_NVRAM_WRITE_CMD* req);
VELK_API VELK_RESULT SP_VELK_BT_Nvram_Write_r(int handle, unsigned ms_timeout,
                                              const BT_NVRAM_WRITE_CMD* req);
VELK_API VELK_RESULT SP_VELK_BT_Nvram_Write_V2(unsigned ms_timeout,
                                               const BT_NVRAM_WRITE_CMD_V2* req);
VELK_API VELK_RESULT SP_VELK_BT_Nvram_Write_V2_r(int handle, unsigned ms_timeout,
                                                 const BT_NVRAM_WRITE_CMD_V2* req);

// --- HCI.
//
// The answers up to the one that ends a call reach their callbacks on the caller's thread. Later
// ones do so on a thread of the handle, until the next request of the same kind or a disconnect;
// after a time-out none does. A callback may call the library. Its record is gone when it returns.
//
// The handle keeps each callback, the one user parameter of all, and the awaited event. NULL or 0
// in a later call leaves the earlier value in force. Reports to an earlier request don't get the
// user parameter of a call that was cancelled or has timed out, unless it is one of the commands
// 0x040B to 0x040E, which end so.

typedef struct BT_HCI_COMMAND {
  uint16_t opcode;
  uint8_t len;  // of the parameters
  uint8_t cmd[256];
} BT_HCI_COMMAND;

typedef struct BT_HCI_EVENT {
  uint8_t event;
  uint8_t status;   // always 0: an event's own status is among its parameters
  uint16_t handle;  // the same
  uint8_t len;      // of the parameters
  uint8_t parms[256];
} BT_HCI_EVENT;

// ACL data.
typedef struct BT_HCI_BUFFER {
  uint16_t con_hdl;
  uint16_t len;
  uint8_t buffer[1024] VELK_COUNTED_BY(len);
} BT_HCI_BUFFER;

typedef struct BT_HCI_PACKET {
  uint16_t len;
  uint8_t data[1026] VELK_COUNTED_BY(len);
} BT_HCI_PACKET;

typedef void (*BT_HciEventCallback)(const BT_HCI_EVENT* event, int16_t token, void* user);
typedef void (*BT_HciDataCallback)(const BT_HCI_BUFFER* data, int16_t token, void* user);
typedef void (*BT_HciPacketCallback)(const BT_HCI_PACKET* packet, int16_t token, void* user);

// The callback gets the events up to the one with the code `awaited_event`, which ends the call. So
// do data and RX statistics that have a callback. No event ends the commands 0x040B to 0x040E.
VELK_API VELK_RESULT SP_VELK_BT_SendHCICommand(unsigned ms_timeout, const BT_HCI_COMMAND* req,
                                               BT_HciEventCallback callback, void* user,
                                               uint8_t awaited_event);
VELK_API VELK_RESULT SP_VELK_BT_SendHCICommand_r(int handle, unsigned ms_timeout,
                                                 const BT_HCI_COMMAND* req,
                                                 BT_HciEventCallback callback, void* user,
                                                 uint8_t awaited_event);
VELK_API VELK_RESULT SP_VELK_BT_CancelHCICommand(unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_BT_CancelHCICommand_r(int handle, unsigned ms_timeout);
// Ends with a packet or data that have a callback, or with the awaited event.
VELK_API VELK_RESULT SP_VELK_BT_SendHCIData(unsigned ms_timeout, const BT_HCI_BUFFER* req,
                                            BT_HciPacketCallback callback, void* user);
VELK_API VELK_RESULT SP_VELK_BT_SendHCIData_r(int handle, unsigned ms_timeout,
                                              const BT_HCI_BUFFER* req,
                                              BT_HciPacketCallback callback, void* user);

// For the events that no command waits for. VELK_FAILED for NULL.
VELK_API VELK_RESULT SP_VELK_BT_RegisterAutoCallback(BT_HciEventCallback callback);
VELK_API VELK_RESULT SP_VELK_BT_RegisterAutoCallback_r(int handle, BT_HciEventCallback callback);
// A callback may begin once more after its removal has returned. What it uses must last until the
// handle is disconnected or deinitialised.
VELK_API VELK_RESULT SP_VELK_BT_RemoveAutoCallback(void);
VELK_API VELK_RESULT SP_VELK_BT_RemoveAutoCallback_r(int handle);
// The same for data.
VELK_API VELK_RESULT SP_VELK_BT_ReceiveHCIData(BT_HciDataCallback callback);
VELK_API VELK_RESULT SP_VELK_BT_ReceiveHCIData_r(int handle, BT_HciDataCallback callback);
// As above.
VELK_API VELK_RESULT SP_VELK_BT_RemoveReceiveHCIDataCallback(void);
VELK_API VELK_RESULT SP_VELK_BT_RemoveReceiveHCIDataCallback_r(int handle);

VELK_API VELK_RESULT SP_VELK_BT_EnableNvramOnlineUpdate(unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_BT_EnableNvramOnlineUpdate_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_BT_DisableNvramOnlineUpdate(unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_BT_DisableNvramOnlineUpdate_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_BT_EnablePcmClockSyncSignal(unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_BT_EnablePcmClockSyncSignal_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_BT_DisablePcmClockSyncSignal(unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_BT_DisablePcmClockSyncSignal_r(int handle, unsigned ms_timeout);

// --- Radio tests. Their callbacks are as those of HCI.

typedef struct BT_HCI_TX_PURE_TEST_CMD {
  uint16_t con_hdl;
  uint16_t len;  // of a packet
  uint16_t total_pks;
} BT_HCI_TX_PURE_TEST_CMD;

typedef struct BT_HCI_TX_PURE_TEST_STAT {
  uint32_t used_time;
  uint16_t len;
} BT_HCI_TX_PURE_TEST_STAT;

typedef struct BT_HCI_TX_PURE_TEST_STAT_V2 {
  uint32_t used_time;
  uint16_t sent_num;  // packets
} BT_HCI_TX_PURE_TEST_STAT_V2;

typedef struct BT_HCI_RX_PURE_TEST_STAT {
  uint32_t used_time;
  uint16_t len;
} BT_HCI_RX_PURE_TEST_STAT;

typedef void (*BT_TxStatCallback)(const BT_HCI_TX_PURE_TEST_STAT* stat, int16_t token, void* user);
typedef void (*BT_TxStatV2Callback)(const BT_HCI_TX_PURE_TEST_STAT_V2* stat, int16_t token,
                                    void* user);
typedef void (*BT_RxStatCallback)(const BT_HCI_RX_PURE_TEST_STAT* stat, int16_t token, void* user);

// Statistics end the first form only when they have a callback.
VELK_API VELK_RESULT SP_VELK_BT_TxPureTest(unsigned ms_timeout, const BT_HCI_TX_PURE_TEST_CMD* req,
                                           BT_TxStatCallback callback, void* user);
VELK_API VELK_RESULT SP_VELK_BT_TxPureTest_r(int handle, unsigned ms_timeout,
                                             const BT_HCI_TX_PURE_TEST_CMD* req,
                                             BT_TxStatCallback callback, void* user);
VELK_API VELK_RESULT SP_VELK_BT_TxPureTest_V2(unsigned ms_timeout,
                                              const BT_HCI_TX_PURE_TEST_CMD* req,
                                              BT_TxStatV2Callback callback, void* user);
VELK_API VELK_RESULT SP_VELK_BT_TxPureTest_V2_r(int handle, unsigned ms_timeout,
                                                const BT_HCI_TX_PURE_TEST_CMD* req,
                                                BT_TxStatV2Callback callback, void* user);
// Its statistics come among the answers to HCI commands and data.
VELK_API VELK_RESULT SP_VELK_BT_RxTestStart(unsigned ms_timeout, BT_RxStatCallback callback);
VELK_API VELK_RESULT SP_VELK_BT_RxTestStart_r(int handle, unsigned ms_timeout,
                                              BT_RxStatCallback callback);
VELK_API VELK_RESULT SP_VELK_BT_RxTestEnd(unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_BT_RxTestEnd_r(int handle, unsigned ms_timeout);
// Lasts until the phone says that the test has stopped. VELK_FAILED without a callback.
VELK_API VELK_RESULT SP_VELK_BT_RxTestStart_V2(unsigned ms_timeout, BT_RxStatCallback callback);
VELK_API VELK_RESULT SP_VELK_BT_RxTestStart_V2_r(int handle, unsigned ms_timeout,
                                                 BT_RxStatCallback callback);

#endif
