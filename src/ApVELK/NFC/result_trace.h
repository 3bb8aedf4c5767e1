// The lines in which the trace shows the results of NFC commands.
#pragma once

#include "sp_velk/nfc_types.h"

class Exchange;

void TraceResult(const Exchange& exchange, const NFC_StatusCnf& cnf);
void TraceResult(const Exchange& exchange, const NFC_ResultCnf& cnf);
void TraceResult(const Exchange& exchange, const NFC_SettingCnf& cnf);
void TraceResult(const Exchange& exchange, const NFC_RegNotifyCnf& cnf);
void TraceResult(const Exchange& exchange, const NFC_DiscoveryCnf& cnf);
void TraceResult(const Exchange& exchange, const NFC_TagReadCnf& cnf);
void TraceResult(const Exchange& exchange, const NFC_TagWriteCnf& cnf);
void TraceResult(const Exchange& exchange, const NFC_RawCommCnf& cnf);
void TraceResult(const Exchange& exchange, const NFC_CommCnf& cnf);
void TraceResult(const Exchange& exchange, const NFC_TagUidCnf& cnf);
void TraceResult(const Exchange& exchange, const NFC_PnfcCnf& cnf);
void TraceResult(const Exchange& exchange, const NFC_VersionCnf& cnf);
void TraceResult(const Exchange& exchange, const NFC_ChipVersionCnf& cnf);
void TraceResult(const Exchange& exchange, const NFC_ReaderOptCnf& cnf);
void TraceResult(const Exchange& exchange, const NFC_SeListCnf& cnf);
