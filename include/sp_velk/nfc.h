// A phone's NFC controller. VELK_SUCCESS says that the phone has carried a command out; what the
// controller made of it is the `status` or `result` in the command's record.
#ifndef SP_VELK_NFC_H
#define SP_VELK_NFC_H

#include "sp_velk/nfc_types.h"

// --- Settings and versions

VELK_API VELK_RESULT SP_VELK_NFC_Setting(unsigned ms_timeout, const NFC_SettingReq* req,
                                         NFC_SettingCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_Setting_r(int handle, unsigned ms_timeout,
                                           const NFC_SettingReq* req, NFC_SettingCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_RegNotify(unsigned ms_timeout, const NFC_RegNotifyReq* req,
                                           NFC_RegNotifyCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_RegNotify_r(int handle, unsigned ms_timeout,
                                             const NFC_RegNotifyReq* req, NFC_RegNotifyCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_SecureElement(unsigned ms_timeout, const NFC_SecureReq* req,
                                               NFC_StatusCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_SecureElement_r(int handle, unsigned ms_timeout,
                                                 const NFC_SecureReq* req, NFC_StatusCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_Option(unsigned ms_timeout, const NFC_OptionReq* req,
                                        NFC_ResultCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_Option_r(int handle, unsigned ms_timeout, const NFC_OptionReq* req,
                                          NFC_ResultCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_VERSION_QUERY(unsigned ms_timeout, NFC_VersionCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_VERSION_QUERY_r(int handle, unsigned ms_timeout,
                                                 NFC_VersionCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_HW_Version_Test(unsigned ms_timeout, NFC_ChipVersionCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_HW_Version_Test_r(int handle, unsigned ms_timeout,
                                                   NFC_ChipVersionCnf* cnf);

// --- Tags and peers

VELK_API VELK_RESULT SP_VELK_NFC_Discovery(unsigned ms_timeout, const NFC_DiscoveryReq* req,
                                           NFC_DiscoveryCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_Discovery_r(int handle, unsigned ms_timeout,
                                             const NFC_DiscoveryReq* req, NFC_DiscoveryCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_TagRead(unsigned ms_timeout, const NFC_TagReadReq* req,
                                         NFC_TagReadCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_TagRead_r(int handle, unsigned ms_timeout,
                                           const NFC_TagReadReq* req, NFC_TagReadCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_TagWrite(unsigned ms_timeout, const NFC_TagWriteReq* req,
                                          NFC_TagWriteCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_TagWrite_r(int handle, unsigned ms_timeout,
                                            const NFC_TagWriteReq* req, NFC_TagWriteCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_TagRawComm(unsigned ms_timeout, const NFC_RawCommReq* req,
                                            NFC_RawCommCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_TagRawComm_r(int handle, unsigned ms_timeout,
                                              const NFC_RawCommReq* req, NFC_RawCommCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_TagDisconnect(unsigned ms_timeout, const NFC_ActionReq* req,
                                               NFC_StatusCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_TagDisconnect_r(int handle, unsigned ms_timeout,
                                                 const NFC_ActionReq* req, NFC_StatusCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_TagFormatNDEF(unsigned ms_timeout, const NFC_ActionReq* req,
                                               NFC_StatusCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_TagFormatNDEF_r(int handle, unsigned ms_timeout,
                                                 const NFC_ActionReq* req, NFC_StatusCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_P2PComm(unsigned ms_timeout, const NFC_CommReq* req,
                                         NFC_CommCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_P2PComm_r(int handle, unsigned ms_timeout, const NFC_CommReq* req,
                                           NFC_CommCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_RDComm(unsigned ms_timeout, const NFC_CommReq* req,
                                        NFC_CommCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_RDComm_r(int handle, unsigned ms_timeout, const NFC_CommReq* req,
                                          NFC_CommCnf* cnf);

// --- Tests

VELK_API VELK_RESULT SP_VELK_NFC_TxAlwaysOn(unsigned ms_timeout, const NFC_TxAlwaysOnReq* req,
                                            NFC_ResultCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_TxAlwaysOn_r(int handle, unsigned ms_timeout,
                                              const NFC_TxAlwaysOnReq* req, NFC_ResultCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_TxAlwaysOnWOACK(unsigned ms_timeout, const NFC_TxAlwaysOnReq* req,
                                                 NFC_ResultCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_TxAlwaysOnWOACK_r(int handle, unsigned ms_timeout,
                                                   const NFC_TxAlwaysOnReq* req,
                                                   NFC_ResultCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_ReaderModeTest(unsigned ms_timeout, const NFC_ScriptReq* req,
                                                NFC_ResultCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_ReaderModeTest_r(int handle, unsigned ms_timeout,
                                                  const NFC_ScriptReq* req, NFC_ResultCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_P2PModeTest(unsigned ms_timeout, const NFC_ScriptReq* req,
                                             NFC_ResultCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_P2PModeTest_r(int handle, unsigned ms_timeout,
                                               const NFC_ScriptReq* req, NFC_ResultCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_SWPSelfTest(unsigned ms_timeout, const NFC_ScriptReq* req,
                                             NFC_ResultCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_SWPSelfTest_r(int handle, unsigned ms_timeout,
                                               const NFC_ScriptReq* req, NFC_ResultCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_AntennaSelfTest(unsigned ms_timeout, const NFC_ScriptReq* req,
                                                 NFC_ResultCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_AntennaSelfTest_r(int handle, unsigned ms_timeout,
                                                   const NFC_ScriptReq* req, NFC_ResultCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_TagUidRW(unsigned ms_timeout, const NFC_TagUidReq* req,
                                          NFC_TagUidCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_TagUidRW_r(int handle, unsigned ms_timeout,
                                            const NFC_TagUidReq* req, NFC_TagUidCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_CardModeTest(unsigned ms_timeout, const NFC_CardModeTestReq* req,
                                              NFC_ResultCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_CardModeTest_r(int handle, unsigned ms_timeout,
                                                const NFC_CardModeTestReq* req, NFC_ResultCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_TX_Carrier_Signal_AlsOn(unsigned ms_timeout,
                                                         const NFC_ActionReq* req,
                                                         NFC_ResultCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_TX_Carrier_Signal_AlsOn_r(int handle, unsigned ms_timeout,
                                                           const NFC_ActionReq* req,
                                                           NFC_ResultCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_Virtural_Card_Func(unsigned ms_timeout,
                                                    const NFC_VirtualCardReq* req,
                                                    NFC_ResultCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_Virtural_Card_Func_r(int handle, unsigned ms_timeout,
                                                      const NFC_VirtualCardReq* req,
                                                      NFC_ResultCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_Loopback_Test(unsigned ms_timeout, const NFC_LoopbackReq* req,
                                               NFC_ResultCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_Loopback_Test_r(int handle, unsigned ms_timeout,
                                                 const NFC_LoopbackReq* req, NFC_ResultCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_SWP_Test(unsigned ms_timeout, const NFC_SwpTestReq* req,
                                          NFC_ResultCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_SWP_Test_r(int handle, unsigned ms_timeout,
                                            const NFC_SwpTestReq* req, NFC_ResultCnf* cnf);
// Passes a command through to the controller.
VELK_API VELK_RESULT SP_VELK_NFC_PNFC_COMMAND(unsigned ms_timeout, const NFC_PnfcReq* req,
                                              NFC_PnfcCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_PNFC_COMMAND_r(int handle, unsigned ms_timeout,
                                                const NFC_PnfcReq* req, NFC_PnfcCnf* cnf);

// --- Engineering modes
//
// The first three go on after the call that starts them, side by side. The callback of a mode's
// last start gets, on a thread of the handle, each detection that arrives before a stop is
// confirmed; none after a disconnect. It may be NULL, and may call the library; its record is gone
// when it returns. `cnf` must be given, and is never written.

typedef void (*NFC_ReaderCallback)(const NFC_ReaderNtf* tag);
typedef void (*NFC_P2pCallback)(const NFC_P2pNtf* link);
typedef void (*NFC_PollingCallback)(const NFC_PollingNtf* detection);

// The phone gets the request's action; the library goes by the last argument.
VELK_API VELK_RESULT SP_VELK_NFC_Em_Als_Reader_Mode(unsigned ms_timeout,
                                                    const NFC_ReaderModeReq* req,
                                                    NFC_ResultCnf* cnf, NFC_ReaderCallback callback,
                                                    NFC_MODE_ACTION action);
VELK_API VELK_RESULT SP_VELK_NFC_Em_Als_Reader_Mode_r(int handle, unsigned ms_timeout,
                                                      const NFC_ReaderModeReq* req,
                                                      NFC_ResultCnf* cnf,
                                                      NFC_ReaderCallback callback,
                                                      NFC_MODE_ACTION action);
VELK_API VELK_RESULT SP_VELK_NFC_Em_Als_P2P_Mode(unsigned ms_timeout, const NFC_P2pModeReq* req,
                                                 NFC_ResultCnf* cnf, NFC_P2pCallback callback);
VELK_API VELK_RESULT SP_VELK_NFC_Em_Als_P2P_Mode_r(int handle, unsigned ms_timeout,
                                                   const NFC_P2pModeReq* req, NFC_ResultCnf* cnf,
                                                   NFC_P2pCallback callback);
VELK_API VELK_RESULT SP_VELK_NFC_PollingLoopMode(unsigned ms_timeout, const NFC_PollingReq* req,
                                                 NFC_ResultCnf* cnf, NFC_PollingCallback callback);
VELK_API VELK_RESULT SP_VELK_NFC_PollingLoopMode_r(int handle, unsigned ms_timeout,
                                                   const NFC_PollingReq* req, NFC_ResultCnf* cnf,
                                                   NFC_PollingCallback callback);

// Reads or writes the NDEF message of the tag that the reader mode has found.
VELK_API VELK_RESULT SP_VELK_NFC_Em_Als_Reader_Mode_OPT(unsigned ms_timeout,
                                                        const NFC_ReaderOptReq* req,
                                                        NFC_ReaderOptCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_Em_Als_Reader_Mode_OPT_r(int handle, unsigned ms_timeout,
                                                          const NFC_ReaderOptReq* req,
                                                          NFC_ReaderOptCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_CardMode(unsigned ms_timeout, const NFC_CardModeReq* req,
                                          NFC_ResultCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_CardMode_r(int handle, unsigned ms_timeout,
                                            const NFC_CardModeReq* req, NFC_ResultCnf* cnf);
// Lists the secure elements.
VELK_API VELK_RESULT SP_VELK_NFC_CardMode_SetSE(unsigned ms_timeout, NFC_SeListCnf* cnf);
VELK_API VELK_RESULT SP_VELK_NFC_CardMode_SetSE_r(int handle, unsigned ms_timeout,
                                                  NFC_SeListCnf* cnf);

#endif
