// Single commands to a boot ROM.
#include <utility>

#include "BurnkitLib/api/burnkit_api_handle.h"
#include "BurnkitLib/bootrom/brom_autoboot.h"
#include "BurnkitLib/host/steps.h"
#include "BurnkitLib/host/target_settings.h"
#include "BurnkitLib/security/secure_handle_brom.h"
#include "CommonUtility/stop_word.h"
#include "burnkit/brom.h"

using namespace burnkit;

namespace {

// `work` gets an object that is on that port.
template <class Work>
STATUS_E OnPort(const Checkpoint& checkpoint, BRom_Base* brom, BURNKIT_HCOM hcom, Work work) {
  return Export(checkpoint, [&]() -> STATUS_E {
    if (brom && hcom != BURNKIT_INVALID_HCOM && hcom == brom->com().hCOM()) return work(*brom);
    FuncTrace(TraceKind::kError, checkpoint.where).Print("Invalid argument!");
    return S_INVALID_ARGUMENTS;
  });
}

BURNKIT_HCOM PortOf(const BURNKIT_API_HANDLE* ft) {
  return ft ? ft->m_com->hCOM() : BURNKIT_INVALID_HCOM;
}

template <class Work>
STATUS_E OnConnection(const Checkpoint& checkpoint, BURNKIT_API_HANDLE* ft, Work work) {
  return OnPort(checkpoint, ft ? ft->m_brom.get() : nullptr, PortOf(ft), work);
}

// The caller learns which command failed, the log why.
STATUS_E Reported(const Checkpoint& checkpoint, STATUS_E result, STATUS_E code) {
  if (result != S_DONE) FuncTrace(TraceKind::kPlain, checkpoint.where).Print("err(%d)", result);
  return MapFailure(result, code);
}

template <class Word>
STATUS_E MoveWords(const Checkpoint& checkpoint, STATUS_E code,
                   STATUS_E (BRom_Base::*command)(uint32_t, std::span<Word>), BRom_Base* brom,
                   BURNKIT_HCOM hcom, uint32_t address, Word* words, uint32_t count) {
  return OnPort(checkpoint, brom, hcom, [&](BRom_Base& object) -> STATUS_E {
    if (!words && count != 0) return S_INVALID_ARGUMENTS;
    return Reported(checkpoint, (object.*command)(address, {words, count}), code);
  });
}

STATUS_E Upload(BRom_Base& brom, std::span<const BROM_DATA_BLOCK> list,
                const BRomUploadCallbacks& callbacks) {
  std::vector<BRomDataBlock> blocks;
  for (const BROM_DATA_BLOCK& block : list) {
    if (!block.m_data && block.m_data_len != 0) return S_INVALID_ARGUMENTS;
    blocks.push_back({block.m_baseaddr, {block.m_data, block.m_data_len}, block.m_data_sig_len});
  }
  const STATUS_E result = brom.BRom_WriteBuf(blocks, callbacks);
  return result == S_BROM_CHKSUM16_MEM_RESULT_DIFF ? result
                                                   : MapFailure(result, S_BROM_DOWNLOAD_DA_FAIL);
}

STATUS_E CreateOnPort(const char* caller, BURNKIT_HCOM hcom, uint32_t bbchip_type,
                      BRomSettings settings, BOOT_RESULT* result, std::unique_ptr<BRom_Base>* out) {
  const auto com = std::make_shared<com_sentry>(100, 1500);
  if (com->Adopt(hcom, settings.baud_rate) != 0) return S_COM_PORT_OPEN_FAIL;
  settings.com = com;
  return CreateBromObject_Internal(caller, bbchip_type, std::move(settings), result, out);
}

STATUS_E SendSCERT(BRom_Base& brom, const BOOT_SCERT_ARG& arg,
                   std::source_location where = std::source_location::current()) {
  const STATUS_E result = SECURE_HANDLE_BROM(brom).SendSCERT(arg);
  if (result == S_DONE) {
    FuncTrace(TraceKind::kPlain, where).Print("Success!");
  } else {
    FuncTrace(TraceKind::kError, where).Print("fail! \"%s\"(%d).", StatusToString(result), result);
  }
  return result;
}

}  // namespace

STATUS_E Brom_Create(BRom_Base** p_brom, BURNKIT_HCOM hcom, uint32_t bbchip_type,
                     uint32_t ext_clock, uint32_t baud_rate, int* p_bootstop,
                     uint32_t ms_boot_timeout, uint32_t max_start_cmd_retry_count,
                     BOOT_RESULT* result) {
  return Export(403, [&]() -> STATUS_E {
    ClearStopWord(p_bootstop);
    if (!p_brom) return S_INVALID_ARGUMENTS;
    *p_brom = nullptr;
    std::unique_ptr<BRom_Base> brom;
    const STATUS_E status = CreateOnPort(
        "Brom_Create", hcom, bbchip_type,
        {nullptr, ext_clock, baud_rate, ms_boot_timeout, max_start_cmd_retry_count, p_bootstop},
        result, &brom);
    *p_brom = brom.release();
    return status;
  });
}

STATUS_E Brom_Destroy(BRom_Base** p_brom) {
  return Export(406, [&]() -> STATUS_E {
    if (!p_brom) return S_INVALID_ARGUMENTS;
    delete std::exchange(*p_brom, nullptr);
    return S_DONE;
  });
}

STATUS_E Brom_DisConnect(BRom_Base** p_brom, BURNKIT_API_HANDLE** p_ft_handle) {
  return Export(405, [&]() -> STATUS_E {
    if (!p_brom || !*p_brom) return S_INVALID_ARGUMENTS;
    BRom_Base* const brom = std::exchange(*p_brom, nullptr);
    const std::unique_ptr<BURNKIT_API_HANDLE> ft(p_ft_handle ? std::exchange(*p_ft_handle, nullptr)
                                                             : nullptr);
    if (!ft || ft->m_brom.get() != brom) delete brom;
    VelkTrace().Print("Brom_DisConnect(): successfully done");
    return S_DONE;
  });
}

STATUS_E Brom_StartCmd(BRom_Base* brom, BURNKIT_HCOM hcom, BOOT_RESULT* result) {
  return OnPort(407, brom, hcom, [&](BRom_Base& object) -> STATUS_E {
    if (!result) return S_INVALID_ARGUMENTS;
    ResetBootResult(result);
    const BBChipID& chip = object.bbchip_id();
    VelkTrace().Print("BBCHIP: %s (%u) %s", BBChipTypeToName(chip.m_bbchip_type),
                      chip.m_bbchip_type, chip.m_bbchip_name);
    return S_DONE;
  });
}

STATUS_E Brom_Write16Cmd(BRom_Base* brom, BURNKIT_HCOM hcom, uint32_t address,
                         const uint16_t* values, uint32_t count) {
  return MoveWords(408, S_BROM_CMD_WRITE16_MEM_FAIL, &BRom_Base::BRom_WriteCmd16, brom, hcom,
                   address, values, count);
}

STATUS_E Brom_Read16Cmd(BRom_Base* brom, BURNKIT_HCOM hcom, uint32_t address, uint16_t* values,
                        uint32_t count) {
  return MoveWords(409, S_BROM_CMD_READ16_MEM_FAIL, &BRom_Base::BRom_ReadCmd16, brom, hcom, address,
                   values, count);
}

STATUS_E Brom_Write32Cmd(BRom_Base* brom, BURNKIT_HCOM hcom, uint32_t address,
                         const uint32_t* values, uint32_t count) {
  return MoveWords(410, S_BROM_CMD_WRITE32_MEM_FAIL, &BRom_Base::BRom_WriteCmd32, brom, hcom,
                   address, values, count);
}

STATUS_E Brom_Read32Cmd(BRom_Base* brom, BURNKIT_HCOM hcom, uint32_t address, uint32_t* values,
                        uint32_t count) {
  return MoveWords(411, S_BROM_CMD_READ32_MEM_FAIL, &BRom_Base::BRom_ReadCmd32, brom, hcom, address,
                   values, count);
}

STATUS_E Brom_Checksum16Cmd(BRom_Base* brom, BURNKIT_HCOM hcom, uint32_t address, uint32_t count,
                            uint16_t* checksum) {
  const Checkpoint checkpoint = 412;
  return OnPort(checkpoint, brom, hcom, [&](BRom_Base& object) -> STATUS_E {
    if (!checksum) return S_INVALID_ARGUMENTS;
    return Reported(checkpoint, object.BRom_CheckSumCmd(address, count, checksum),
                    S_BROM_CMD_CHKSUM16_MEM_FAIL);
  });
}

STATUS_E Brom_JumpCmd(BRom_Base* brom, BURNKIT_HCOM hcom, uint32_t address, uint8_t wait_for_ack) {
  const Checkpoint checkpoint = 413;
  return OnPort(checkpoint, brom, hcom, [&](BRom_Base& object) {
    return Reported(checkpoint, object.BRom_JumpDACmd(address, wait_for_ack), S_BROM_CMD_JUMP_FAIL);
  });
}

STATUS_E Brom_JumpCmd_Ex(BURNKIT_API_HANDLE* ft_handle, const BROM_JUMP_ARG* arg,
                         uint8_t wait_for_ack) {
  const Checkpoint checkpoint = 414;
  return OnConnection(checkpoint, ft_handle, [&](BRom_Base& object) -> STATUS_E {
    if (!arg) return S_INVALID_ARGUMENTS;
    return Reported(checkpoint, object.BRom_JumpDACmd(arg->m_jump_addr, wait_for_ack),
                    S_BROM_CMD_JUMP_FAIL);
  });
}

STATUS_E Brom_DownloadData(BRom_Base* brom, BURNKIT_HCOM hcom, const BROM_DATA_BLOCKS* blocks,
                           CALLBACK_DOWNLOAD_DA_INIT cb_init, void* cb_init_arg,
                           CALLBACK_DOWNLOAD_DA cb_progress, void* cb_progress_arg) {
  return OnPort(426, brom, hcom, [&](BRom_Base& object) -> STATUS_E {
    if (!blocks || blocks->m_block_count > BROM_MAX_DATA_BLOCKS) return S_BROM_DOWNLOAD_DA_FAIL;
    return Upload(object, {blocks->m_blocks, blocks->m_block_count},
                  {cb_init, cb_init_arg, cb_progress, cb_progress_arg});
  });
}

STATUS_E Brom_DownloadData_Ex(BURNKIT_API_HANDLE* ft_handle, const BROM_DOWNLOAD_ARG* arg,
                              uint32_t) {
  return OnConnection(427, ft_handle, [&](BRom_Base& object) -> STATUS_E {
    if (!arg) return S_INVALID_ARGUMENTS;
    const BROM_DATA_BLOCK block{arg->m_baseaddr, arg->m_data, arg->m_data_len, 0};
    return Upload(object, {&block, 1},
                  {arg->m_cb_init, arg->m_cb_init_arg, arg->m_cb_progress, arg->m_cb_progress_arg});
  });
}

STATUS_E Brom_WrapInitCmd(BRom_Base* brom, BURNKIT_HCOM hcom) {
  return OnPort(415, brom, hcom, std::mem_fn(&BRom_Base::Brom_WrapInitCmd));
}

STATUS_E Brom_WrapWrite16Cmd(BRom_Base* brom, BURNKIT_HCOM hcom, uint32_t address, uint32_t value) {
  return OnPort(416, brom, hcom, [&](BRom_Base& object) {
    return object.Brom_WrapWrite16Cmd(static_cast<uint16_t>(address), static_cast<uint16_t>(value));
  });
}

STATUS_E Brom_WrapRead16Cmd(BRom_Base* brom, BURNKIT_HCOM hcom, uint32_t address, uint16_t* value) {
  return OnPort(417, brom, hcom, [&](BRom_Base& object) -> STATUS_E {
    if (!value) return S_INVALID_ARGUMENTS;
    return object.Brom_WrapRead16Cmd(static_cast<uint16_t>(address), value);
  });
}

STATUS_E Brom_WrapDeInitCmd(BRom_Base* brom, BURNKIT_HCOM hcom) {
  return OnPort(418, brom, hcom, std::mem_fn(&BRom_Base::Brom_WrapDeInitCmd));
}

STATUS_E Brom_SetWatchDogTimeout(BRom_Base* brom, BURNKIT_API_HANDLE* ft_handle,
                                 uint32_t ms_timeout) {
  return OnPort(425, brom, PortOf(ft_handle),
                [&](BRom_Base& object) { return object.BRom_SetWatchDogTimeout(ms_timeout); });
}

STATUS_E Brom_Rehabilitate(BRom_Base* brom, BURNKIT_API_HANDLE* ft_handle, uint32_t action) {
  return OnPort(419, brom, PortOf(ft_handle), [&](BRom_Base& object) {
    Steps steps;  // the USB is left even when the power key isn't
    if (action <= RELEASE_POWERKEY_ONLY && action != DISCONNECT_USB_ONLY) {
      steps.Fail(object.SetReg_ReleasePowerKey());
    }
    if (action <= DISCONNECT_USB_ONLY) steps.Fail(object.Brom_SetupUSB(action));
    return steps.result();
  });
}

STATUS_E Brom_SendSCERT(BURNKIT_HCOM hcom, const BOOT_SCERT_ARG* arg, BOOT_RESULT* result,
                        int* p_bootstop) {
  return Export(0, [&]() -> STATUS_E {
    ClearStopWord(p_bootstop);
    if (!arg || !result) {
      FuncTrace(TraceKind::kError)
          .Print("Invalid arguments! pScertArg(%p), pRet(%p). ", arg, result);
      return S_INVALID_ARGUMENTS;
    }
    // Before anybody is kept waiting for a target.
    if (!TargetSettings::Current()->software_reset_key.Need()) return S_UNSUPPORTED_OPERATION;
    std::unique_ptr<BRom_Base> brom;
    const STATUS_E status =
        CreateOnPort("Brom_SendSCERT", hcom, arg->m_bbchip_type,
                     {nullptr, arg->m_ext_clock, arg->m_baud_rate, arg->ms_boot_timeout,
                      arg->max_start_cmd_retry_count, p_bootstop},
                     result, &brom);
    return status == S_DONE ? SendSCERT(*brom, *arg) : status;
  });
}

STATUS_E Brom_SendSCERTWithHandle(BURNKIT_HCOM, BURNKIT_API_HANDLE* ft_handle,
                                  const BOOT_SCERT_ARG* arg, BOOT_RESULT* result, int* p_bootstop) {
  return OnConnection(0, ft_handle, [&](BRom_Base& object) -> STATUS_E {
    if (!arg || !result || !p_bootstop) return S_INVALID_ARGUMENTS;
    ClearStopWord(p_bootstop);
    return SendSCERT(object, *arg);
  });
}

STATUS_E Burnkit_PL_Chanllenge(BRom_Base* brom, uint32_t direction, uint8_t* buffer,
                               uint32_t length) {
  const FuncTrace error(TraceKind::kError);
  return Export(0, [&]() -> STATUS_E {
    if (!brom || (!buffer && length != 0)) return S_INVALID_ARGUMENTS;
    if (const STATUS_E result = brom->Enable_PL_Chanllenge()) return result;
    if (direction == PL_CHALLENGE_WRITE) return brom->WriteData(buffer, length);
    if (direction != PL_CHALLENGE_READ) {
      error.Print("Invalid direct type: %u", direction);
      return S_BROM_PL_SEC_VER_FAIL;
    }
    const STATUS_E result = brom->ReadData(buffer, length, BRom_Base::kAnswerTime);
    if (result != S_DONE) error.Print("read data length not correct");
    return MapFailure(result, S_BROM_PL_SEC_VER_FAIL);
  });
}
