#include "ApVELK/Bluetooth/bluetooth.h"

namespace {

using ap_id::AP_FT_BT_REQ;

constexpr ConfirmRoute kRoutes[] = {{ap_id::AP_FT_BT_CNF, "BT_OP_Cnf", "op"}};

constexpr SupportRow kSupport[] = {
    {"SP_VELK_BT_SendHCICommand", AP_FT_BT_REQ, ap::AP_FT_BT_OP_HCI_SEND_COMMAND},
    {"SP_VELK_BT_CancelHCICommand", AP_FT_BT_REQ, ap::AP_FT_BT_OP_HCI_CLEAN_COMMAND},
    {"SP_VELK_BT_SendHCIData", AP_FT_BT_REQ, ap::AP_FT_BT_OP_HCI_SEND_DATA},
    {"SP_VELK_BT_TxPureTest", AP_FT_BT_REQ, ap::AP_FT_BT_OP_HCI_TX_PURE_TEST},
    {"SP_VELK_BT_RxTestStart", AP_FT_BT_REQ, ap::AP_FT_BT_OP_HCI_RX_TEST_START},
    {"SP_VELK_BT_RxTestEnd", AP_FT_BT_REQ, ap::AP_FT_BT_OP_HCI_RX_TEST_END},
    {"SP_VELK_BT_TxPureTest_V2", AP_FT_BT_REQ, ap::AP_FT_BT_OP_HCI_TX_PURE_TEST_V2},
    {"SP_VELK_BT_RxTestStart_V2", AP_FT_BT_REQ, ap::AP_FT_BT_OP_HCI_RX_TEST_START_V2},
    {"SP_VELK_BT_RegisterAutoCallback", AP_FT_BT_REQ, ap::AP_FT_BT_OP_HCI_SEND_COMMAND},
    {"SP_VELK_BT_RemoveAutoCallback", AP_FT_BT_REQ, ap::AP_FT_BT_OP_HCI_SEND_COMMAND},
    {"SP_VELK_BT_ReceiveHCIData", AP_FT_BT_REQ, ap::AP_FT_BT_OP_HCI_SEND_COMMAND},
    {"SP_VELK_BT_RemoveReceiveHCIDataCallback", AP_FT_BT_REQ, ap::AP_FT_BT_OP_HCI_SEND_COMMAND},
    {"SP_VELK_BT_EnableNvramOnlineUpdate", AP_FT_BT_REQ,
     ap::AP_FT_BT_OP_ENABLE_NVRAM_ONLINE_UPDATE},
    {"SP_VELK_BT_DisableNvramOnlineUpdate", AP_FT_BT_REQ,
     ap::AP_FT_BT_OP_DISABLE_NVRAM_ONLINE_UPDATE},
    {"SP_VELK_BT_EnablePcmClockSyncSignal", AP_FT_BT_REQ,
     ap::AP_FT_BT_OP_ENABLE_PCM_CLK_SYNC_SIGNAL},
    {"SP_VELK_BT_DisablePcmClockSyncSignal", AP_FT_BT_REQ,
     ap::AP_FT_BT_OP_DISABLE_PCM_CLK_SYNC_SIGNAL},
};

}  // namespace

extern const Family kApBluetooth{.name = "Bluetooth",
                                 .ap = kRoutes,
                                 .make_state = [](VELK_HANDLE&) -> std::unique_ptr<IHandleState> {
                                   return std::make_unique<AP_VELK_BT_CNF>();
                                 },
                                 .support = kSupport};
