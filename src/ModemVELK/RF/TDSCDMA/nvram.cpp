// The calibration blocks that the TD-SCDMA radio stores.
#include <algorithm>
#include <cstring>

#include "ModemVELK/RF/TDSCDMA/tda.h"

using namespace modem;

namespace {

struct TxBlock {
  int read_code, write_code;
  std::size_t size;
};
constexpr TxBlock kTxBlocks[] = {
    {AST_NVRAM_READ_TX_BLOCK_1, AST_NVRAM_WRITE_TX_BLOCK_1, 12},
    {AST_NVRAM_READ_TX_BLOCK_2, AST_NVRAM_WRITE_TX_BLOCK_2, 24},
    {AST_NVRAM_READ_TX_BLOCK_3, AST_NVRAM_WRITE_TX_BLOCK_3, 12},
    {AST_NVRAM_READ_TXPD_DATA, AST_NVRAM_WRITE_TXPD_DATA, sizeof(T_FTA_RFCAL_NVRAM_TXPDDATA_RES)},
    {AST_NVRAM_READ_TXDAC_DATA, AST_NVRAM_WRITE_TXDAC_DATA,
     sizeof(T_FTA_RFCAL_NVRAM_TXDAC_DATA_RES)},
};

constexpr std::uint32_t kRssiInformation = 1;

// What a block of any kind begins with. Callers' bytes need not be aligned.
template <class Head>
Head HeadOf(const void* block) {
  Head head;
  std::memcpy(&head, block, sizeof head);
  return head;
}

template <class Request, class Result>
AST_RESULT ExchangePathloss(int handle, unsigned ms_timeout, const char* name, FtaCommand code,
                            const Request* req, Result* res) {
  if (req == nullptr || res == nullptr) return AST_INVALID_ARGUMENTS;
  const auto asked = HeadOf<T_FTA_RFCAL_NVRAM_READ>(req);
  const auto before = HeadOf<T_FTA_RFCAL_NVRAM_WRITE_RES>(res);
  AstPrint(handle, "%s(band=%d,version=%d,result_band=%d,result_version=%d,result_code=%d)", name,
           asked.band, asked.version, before.band, before.version, before.result_code);
  return AST_SendTdaCommand({handle, ms_timeout}, code, *req, res);
}

}  // namespace

AST_RESULT AST_Velk_NVRAM_Pathloss_Read_r(int handle, unsigned ms_timeout,
                                          const T_FTA_RFCAL_NVRAM_READ* req,
                                          T_FTA_RFCAL_NVRAM_WRITE* res) {
  return ExchangePathloss(handle, ms_timeout, "AST_Velk_NVRAM_Pathloss_Read", FTA_NVRAM_READ, req,
                          res);
}

AST_RESULT AST_Velk_NVRAM_Pathloss_Write_r(int handle, unsigned ms_timeout,
                                           const T_FTA_RFCAL_NVRAM_WRITE* req,
                                           T_FTA_RFCAL_NVRAM_WRITE_RES* res) {
  return ExchangePathloss(handle, ms_timeout, "AST_Velk_NVRAM_Pathloss_Write", FTA_NVRAM_WRITE, req,
                          res);
}

AST_RESULT AST_Velk_NVRAM_Pathloss_8level_Read_r(int handle, unsigned ms_timeout,
                                                 const T_FTA_RFCAL_NVRAM_READ* req,
                                                 T_FTA_RFCAL_NVRAM_WRITE_8LEVEL* res) {
  return ExchangePathloss(handle, ms_timeout, __func__, FTA_NVRAM_READ, req, res);
}

AST_RESULT AST_Velk_NVRAM_Pathloss_8level_Write_r(int handle, unsigned ms_timeout,
                                                  const T_FTA_RFCAL_NVRAM_WRITE_8LEVEL* req,
                                                  T_FTA_RFCAL_NVRAM_WRITE_RES* res) {
  return ExchangePathloss(handle, ms_timeout, __func__, FTA_NVRAM_WRITE, req, res);
}

AST_RESULT AST_Velk_NVRAM_TX_Read_r(int handle, unsigned ms_timeout,
                                    const T_FTA_RFCAL_NVRAM_READ* req, void* res) {
  if (req == nullptr || res == nullptr) return AST_INVALID_ARGUMENTS;
  AstPrint(handle, "AST_Velk_NVRAM_TX_Read(band=%d,version=%d,common_code=%d)", req->band,
           req->version, req->common_code);
  const auto block = std::ranges::find(kTxBlocks, req->common_code, &TxBlock::read_code);
  if (block == std::end(kTxBlocks)) return AST_INVALID_ARGUMENTS;
  return AST_SendTdaCommand({handle, ms_timeout}, FTA_NVRAM_READ, *req, {res, block->size});
}

AST_RESULT AST_Velk_NVRAM_TX_Write_r(int handle, unsigned ms_timeout, const void* req,
                                     T_FTA_RFCAL_NVRAM_WRITE_RES* res) {
  if (req == nullptr || res == nullptr) return AST_INVALID_ARGUMENTS;
  AstPrint(handle, "AST_Velk_NVRAM_TX_Write(result_band=%d,result_version=%d,result_code=%d)",
           res->band, res->version, res->result_code);
  const int code = HeadOf<T_FTA_RFCAL_NVRAM_READ>(req).common_code;
  const auto block = std::ranges::find(kTxBlocks, code, &TxBlock::write_code);
  if (block == std::end(kTxBlocks)) return AST_INVALID_ARGUMENTS;
  return AST_SendTdaCommand({handle, ms_timeout}, FTA_NVRAM_WRITE, {req, block->size}, res);
}

AST_RESULT AST_RFCAL_GetCalInfo_r(int handle, unsigned ms_timeout, const void* req,
                                  T_FTA_RFCAL_GET_INF_RSSI* res) {
  if (req == nullptr || res == nullptr || HeadOf<std::uint32_t>(req) != kRssiInformation) {
    return AST_INVALID_ARGUMENTS;
  }
  return AST_SendTdaCommand({handle, ms_timeout}, FTA_RFCAL_GET_CAL_INFO,
                            {req, sizeof(T_FTA_RFCAL_GET_INF)}, res);
}
