#include "ApVELK/NFC/result_trace.h"

#include <initializer_list>

#include "VelkHandle/exchange.h"
#include "messages/ap/codes/wireless.h"

namespace {

struct Shown {
  const char* name;
  std::uint32_t value;
};

void Show(const Exchange& exchange, std::initializer_list<Shown> values) {
  for (const auto& [name, value] : values)
    exchange.trace().Info().Print("The %s: 0x%x", name, value);
}

}  // namespace

void TraceResult(const Exchange& exchange, const NFC_StatusCnf& cnf) {
  const bool is_test = exchange.message().operation == ap::NFC_OP_SECURE_ELEMENT;
  Show(exchange, {{is_test ? "test result is" : "status is", cnf.status}});
}

void TraceResult(const Exchange& exchange, const NFC_ResultCnf& cnf) {
  const std::uint32_t operation = exchange.message().operation;
  const char* const name = operation <= ap::kNfcCardModeTest         ? "test result is"
                           : operation < ap::NFC_OP_TESTMODE_SETTING ? "status is"
                                                                     : "result is";
  Show(exchange, {{name, static_cast<std::uint32_t>(cnf.result)}});
}

void TraceResult(const Exchange& exchange, const NFC_SettingCnf& cnf) {
  Show(exchange, {{"card mode is ", cnf.card_mode},
                  {"debug enable is ", cnf.debug_enable},
                  {"fireware version is ", cnf.fw_ver},
                  {"chip capability is ", cnf.get_capabilities},
                  {"hardware version is", cnf.hw_ver},
                  {"feature enable or disable is", cnf.feature_enable},
                  {"reader_mode is", cnf.reader_mode},
                  {"setting result is", cnf.status},
                  {"SW protocol is ", cnf.sw_protocol},
                  {"software version is", cnf.sw_ver}});
}

void TraceResult(const Exchange& exchange, const NFC_RegNotifyCnf& cnf) {
  Show(exchange, {{"length is", cnf.length},
                  {"se is", cnf.se},
                  {"se_status is", cnf.se_status},
                  {"se_type is", cnf.se_type},
                  {"status is", cnf.status}});
}

void TraceResult(const Exchange& exchange, const NFC_DiscoveryCnf& cnf) {
  const NFC_TagInfo& tag = cnf.nfc_device_info.nfc_tag_info;
  Show(exchange, {{"status is", cnf.status},
                  {"type is", cnf.type},
                  {"p2p type", cnf.nfc_device_info.nfc_p2p_info.p2p_type},
                  {"tag appdata", tag.appdata},
                  {"tag atag", tag.atag},
                  {"tag card_type", tag.card_type},
                  {"tag maxdatarate", tag.maxdatarate},
                  {"tag sak", tag.sak},
                  {"tag tag_type", tag.tag_type},
                  {"tag uid", tag.uid}});
}

void TraceResult(const Exchange& exchange, const NFC_TagReadCnf& cnf) {
  const NFC_TagData& data = cnf.nfc_read_data;
  Show(exchange, {{"status is", cnf.status},
                  {"type is", cnf.type},
                  {"Mifare1K address", data.nfc_Mifare1K_data.address},
                  {"Mifare4K block", data.nfc_Mifare4K_data.block},
                  {"Mifare4K sector", data.nfc_Mifare4K_data.sector},
                  {"ndef length", data.nfc_ndef_data.length},
                  {"ndef type", data.nfc_ndef_data.ndef_type}});
}

void TraceResult(const Exchange& exchange, const NFC_TagWriteCnf& cnf) {
  Show(exchange, {{"status is", cnf.status}, {"type is", cnf.wrtie_type}});
}

void TraceResult(const Exchange& exchange, const NFC_RawCommCnf& cnf) {
  const std::uint32_t length = cnf.rsp_data.length;
  Show(exchange, {{"status is", cnf.status},
                  {"type is", cnf.type},
                  {"typeA length is", length},
                  {"typeB length is", length},
                  {"type Felica length is", length},
                  {"type Jewel length is", length}});
}

void TraceResult(const Exchange& exchange, const NFC_CommCnf& cnf) {
  Show(exchange, {{"length is", cnf.length}, {"status is", cnf.status}});
}

void TraceResult(const Exchange& exchange, const NFC_TagUidCnf& cnf) {
  Show(exchange,
       {{"test result is", static_cast<std::uint32_t>(cnf.result)}, {"UID type", cnf.uid_type}});
}

void TraceResult(const Exchange& exchange, const NFC_PnfcCnf& cnf) {
  Show(exchange, {{"status is", cnf.result}});
}

void TraceResult(const Exchange& exchange, const NFC_VersionCnf& cnf) {
  exchange.trace().Info().Print("The fw_ver is: 0x%d", cnf.fw_ver);
  exchange.trace().Info().Print("The hw_ver is: 0x%d", cnf.hw_ver);
}

void TraceResult(const Exchange& exchange, const NFC_ChipVersionCnf& cnf) {
  Show(exchange, {{"version is", cnf.chip_ver}});
}

void TraceResult(const Exchange& exchange, const NFC_ReaderOptCnf& cnf) {
  const NFC_NdefRead& read = cnf.ndef_read;
  Show(exchange, {{"test result is", cnf.result},
                  {"ndef_read.ndef_type is", read.ndef_type},
                  {"ndef_read.length is", read.length},
                  {"ndef_read.recordFlags is", read.recordFlags},
                  {"ndef_read.recordTnf is", read.recordTnf}});
}

void TraceResult(const Exchange& exchange, const NFC_SeListCnf& cnf) {
  Show(exchange, {{"status is", cnf.status}, {"SeCount is", cnf.SeCount}});
}
