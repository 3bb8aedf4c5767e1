#include "simulator/exchanges.h"

#include <algorithm>
#include <span>

namespace simulator {
namespace {

constexpr Exchange kModemExchanges[] = {
    {0, 1, "FT_RF_TEST_REQ", "FT_RF_TEST_CNF"},
    {2, 3, "FT_REG_READ", "FT_REG_READ_CNF"},
    {4, 5, "FT_REG_WRITE", "FT_REG_WRITE_CNF"},
    {6, 7, "FT_ADC_GETMEADATA", "FT_ADC_GETMEADATA_CNF"},
    {8, 9, "FT_IS_ALIVE_REQ", "FT_IS_ALIVE_CNF"},
    {10, 0, "FT_POWER_OFF_REQ", ""},
    {12, 13, "FT_CHECK_VELK_VER_REQ", "FT_CHECK_VELK_VER_CNF"},
    {14, 15, "FT_UTILITY_COMMAND_REQ", "FT_UTILITY_COMMAND_CNF"},
    {16, 17, "FT_NVRAM_GET_DISK_INFO_REQ", "FT_NVRAM_GET_DISK_INFO_CNF"},
    {18, 19, "FT_NVRAM_RESET_REQ", "FT_NVRAM_RESET_CNF"},
    {21, 20, "FT_NVRAM_LOCK_REQ", "FT_NVRAM_LOCK_CNF"},
    {22, 23, "FT_NVRAM_READ_REQ", "FT_NVRAM_READ_CNF"},
    {24, 25, "FT_NVRAM_WRITE_REQ", "FT_NVRAM_WRITE_CNF"},
    {26, 26, "FT_FAT_OPERATION", "FT_FAT_OPERATION"},
    {51, 52, "FT_VER_INFO_REQ", "FT_VER_INFO_CNF"},
    {63, 64, "FT_PMIC_REG_READ", "FT_PMIC_REG_READ_CNF"},
    {65, 66, "FT_PMIC_REG_WRITE", "FT_PMIC_REG_WRITE_CNF"},
    {67, 68, "FT_URF_TEST_REQ", "FT_URF_TEST_CNF"},
    {73, 74, "FT_MISC_REQ", "FT_MISC_CNF"},
    {77, 78, "FT_CUSTOMER_REQ", "FT_CUSTOMER_CNF"},
    {79, 80, "FT_MISC_EX_REQ", "FT_MISC_EX_CNF"},
    {81, 82, "FT_AUX_REQ", "FT_AUX_CNF"},
    {91, 92, "FT_ERF_TEST_REQ", "FT_ERF_TEST_CNF"},
    {95, 96, "FT_MMRF_TEST_REQ", "FT_MMRF_TEST_CNF"},
    {97, 98, "FT_CRF_TEST_REQ", "FT_CRF_TEST_CNF"},
    {99, 100, "FT_L4_ATCMD_REQ", "FT_L4_ATCMD_CNF"},
    {101, 102, "FT_NRF_TEST_REQ", "FT_NRF_TEST_CNF"},
    {103, 104, "FT_GET_SLA_STATUS_REQ", "FT_GET_SLA_STATUS_CNF"},
    {105, 106, "FT_GET_SLA_PARA_REQ", "FT_GET_SLA_PARA_CNF"},
    {107, 108, "FT_VERIFY_SLA_RND_REQ", "FT_VERIFY_SLA_RND_CNF"},
    {109, 110, "FT_CHECK_SLA_VER_REQ", "FT_CHECK_SLA_VER_CNF"},
    {111, 112, "FT_DENIED_MSG_ID_REQ", "FT_DENIED_MSG_ID_CNF"},
    {113, 114, "FT_VERIFY_SLA_CUSTOM_REQ", "FT_VERIFY_SLA_CUSTOM_CNF"},
    {115, 116, "FT_NVRAM_FACTORY_CMD_REQ", "FT_NVRAM_FACTORY_CMD_CNF"},
    {117, 118, "FT_NVRAM_4BYTES_LID_READ_REQ", "FT_NVRAM_4BYTES_LID_READ_CNF"},
    {119, 120, "FT_NVRAM_4BYTES_LID_WRITE_REQ", "FT_NVRAM_4BYTES_LID_WRITE_CNF"},
    {121, 122, "FT_DB_SIG_REQ", "FT_DB_SIG_CNF"},
    {123, 124, "FT_VER_INFO_V2_REQ", "FT_VER_INFO_V2_CNF"},
};

constexpr Exchange kApExchanges[] = {
    {8, 9, "FT_IS_ALIVE_REQ", "FT_IS_ALIVE_CNF"},
};

}  // namespace

const Exchange* FindExchange(Processor processor, std::uint16_t id) {
  const std::span<const Exchange> all =
      processor == Processor::kModem ? std::span<const Exchange>(kModemExchanges) : kApExchanges;
  const auto found = std::ranges::find_if(all, [id](const Exchange& exchange) {
    return exchange.request == id || (exchange.answer != 0 && exchange.answer == id);
  });
  return found == all.end() ? nullptr : &*found;
}

}  // namespace simulator
