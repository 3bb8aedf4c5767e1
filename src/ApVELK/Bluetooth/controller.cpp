// The controller's switch, id and NVRAM: requests with one answer.
#include <string>

#include "ApVELK/Bluetooth/bluetooth.h"

namespace {

constexpr char kDriverFailed[] = "m_drvStatus = ZERO  m_drvStatus(0). ";

template <class Result>
VELK_RESULT GetField(Exchange& exchange, const std::string& path, const char* name, Result* cnf) {
  if (const VELK_RESULT result = exchange.Get(path + ".len", &cnf->len)) return result;
  exchange.trace().Info().Print("%s len %d", name, cnf->len);
  if (cnf->len <= sizeof cnf->buf) return exchange.Update(path, cnf);
  exchange.trace().Error().Print("The length of BT Nvram Read: 0x%x must < %zu !", cnf->len,
                                 sizeof cnf->buf);
  return VELK_FAILED;
}

// Among the fields are the unit key and a fixed PIN.
constexpr Message NvramCommand(ap::ApBluetoothOperation operation, const char* leaf) {
  return Secret(BtCommand(operation, leaf));
}

}  // namespace

VELK_RESULT SP_VELK_BT_OPEN_r(int handle, unsigned ms_timeout) {
  return Exchange(handle, __func__, BtCommand(ap::AP_FT_BT_OP_OPEN, "CWFBTOpen"))
      .Wait(AtLeastMinimum(ms_timeout))
      .ExpectSet("bt_status", kDriverFailed);
}

VELK_RESULT SP_VELK_BT_CLOSE_r(int handle, unsigned ms_timeout) {
  return Exchange(handle, __func__, BtCommand(ap::AP_FT_BT_OP_CLOSE, "CWFBTClose"))
      .Wait(AtLeastMinimum(ms_timeout))
      .ExpectSet("bt_status", kDriverFailed);
}

VELK_RESULT SP_VELK_BT_GetChipID_r(int handle, unsigned ms_timeout, uint32_t* chip_id) {
  return Exchange(handle, __func__, BtCommand(ap::AP_FT_BT_OP_GET_CHIP_ID, "CWFBTGetChipID"))
      .Need(chip_id)
      .Wait(AtLeastMinimum(ms_timeout))
      .ExpectSet("bt_status", kDriverFailed)
      .Get("result.dummy", chip_id)
      .Then([&](Exchange& exchange) {
        exchange.trace().Info().Print("The Get Chip ID is: 0x%x", *chip_id);
      });
}

VELK_RESULT SP_VELK_BT_QueryStatus_r(int handle, unsigned ms_timeout, uint8_t* on_off) {
  std::uint32_t word;
  return Exchange(handle, __func__, BtCommand(ap::AP_FT_BT_OP_QUERY_STATUS, "CWFBTQueryStatus"))
      .Need(on_off)
      .Wait(AtLeastMinimum(ms_timeout))
      .ExpectSet("bt_status", kDriverFailed)
      .Get("result.dummy", &word)
      .Then([&](Exchange& exchange) {
        *on_off = static_cast<std::uint8_t>(word);
        exchange.trace().Info().Print("BT onoff status is %d", *on_off);
      });
}

VELK_RESULT SP_VELK_BT_Nvram_Read_r(int handle, unsigned ms_timeout, const BT_NVRAM_READ_CMD* req,
                                    BT_NVRAM_READ_RESULT* cnf) {
  return Exchange(handle, __func__, NvramCommand(ap::AP_FT_BT_OP_READ_NVRAM, "CWFBTReadNvram"))
      .Need(req, cnf)
      .Put("cmd.nvram_read_cmd", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Then(GetField<BT_NVRAM_READ_RESULT>, "result.nvram_read_result", "BT_NVRAM_READ_RESULT",
            cnf);
}

VELK_RESULT SP_VELK_BT_Nvram_Read_V2_r(int handle, unsigned ms_timeout,
                                       const BT_NVRAM_READ_CMD* req, BT_NVRAM_READ_RESULT_V2* cnf) {
  return Exchange(handle, __func__, NvramCommand(ap::AP_FT_BT_OP_READ_NVRAM, "CWFBTReadNvramV2"))
      .Need(req, cnf)
      .Put("cmd.nvram_read_cmd", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Then(GetField<BT_NVRAM_READ_RESULT_V2>, "result.nvram_read_result_v2",
            "BT_NVRAM_READ_RESULT_V2", cnf);
}

VELK_RESULT SP_VELK_BT_Nvram_Write_r(int handle, unsigned ms_timeout,
                                     const BT_NVRAM_WRITE_CMD* req) {
  return Exchange(handle, __func__, NvramCommand(ap::AP_FT_BT_OP_WRITE_NVRAM, "CWFBTWriteNvram"))
      .Put("cmd.nvram_write_cmd", req)
      .Wait(AtLeastMinimum(ms_timeout));
}

VELK_RESULT SP_VELK_BT_Nvram_Write_V2_r(int handle, unsigned ms_timeout,
                                        const BT_NVRAM_WRITE_CMD_V2* req) {
  return Exchange(handle, __func__, NvramCommand(ap::AP_FT_BT_OP_WRITE_NVRAM, "CWFBTWriteNvramV2"))
      .Put("cmd.nvram_write_cmd_v2", req)
      .Wait(AtLeastMinimum(ms_timeout));
}
