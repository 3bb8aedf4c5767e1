// The extended miscellaneous commands: ERS data, BP area, storage, RAM disk and system command.
#include <algorithm>
#include <string_view>

#include "CommonUtility/bounded.h"
#include "ModemVELK/Misc/misc_commands.h"
#include "ModemVELK/Misc/query.h"
#include "ModemVELK/Misc/unexported.h"
#include "ModemVELK/Platform/function_support.h"
#include "Utilities/Primitive/uint16_array.h"
#include "messages/modem/codes/misc.h"
#include "velk/baseband.h"
#include "velk/connect.h"
#include "velk/misc.h"

namespace {

constexpr Message MiscExCommand(MiscExOperation operation) {
  return {modem_id::FT_MISC_EX_REQ, modem_id::FT_MISC_EX_CNF, operation};
}

void TraceNoData(const Exchange& exchange) {
  exchange.trace().Error().Print("g_cb_callback_velk_MISC_general(): no peer buffer received!");
}

void TakeErsText(const Exchange& exchange, VELK_MISC_EX_ERS_DATA_INFO* info) {
  const std::string_view text = exchange.answer().payload();
  if (text.empty() || text.size() >= sizeof info->text) return TraceNoData(exchange);
  text.copy(info->text, text.size());
}

VELK_RESULT TakeErsPiece(const Exchange& exchange, std::size_t offset, bool is_last,
                         std::span<char> buffer) {
  const std::string_view piece = exchange.answer().payload();
  if (piece.empty()) {
    TraceNoData(exchange);
    return is_last ? VELK_SUCCESS : VELK_FAILED;
  }
  if (offset + piece.size() > buffer.size()) {
    exchange.trace().Error().Print(
        "g_cb_callback_velk_MISC_general(): ERS data received(%zu) exceed the buffer size(%zu) "
        "provided by upper applications",
        offset + piece.size(), buffer.size());
    return VELK_BUFFER_SIZE_MISMATCH;
  }
  piece.copy(&buffer[offset], piece.size());
  return VELK_SUCCESS;
}

// The QX2550 has no such command, but two registers for it.
VELK_RESULT SetCommandByRegisters(const CVELKFunLogSentry& call, unsigned ms_timeout,
                                  SYSTEM_EX_CMD command) {
  constexpr std::uint32_t kControl = 0x80170060, kCompanion = 0x80170074;
  const auto access = [&](const char* name, const Message& message, const auto& req, auto* cnf) {
    const VELK_RESULT result =
        Exchange(call, message).Ask(&req, Exactly(ms_timeout), cnf).Expect("status", 0);
    if (result == VELK_SUCCESS || result == VELK_CANCELED) return result;
    call.trace().Error().Print("%s(Command = %u): %s() %s!", call.function(), command, name,
                               result == VELK_TIMEOUT ? "time out" : "failed");
    return result == VELK_TIMEOUT ? result : VELK_FAILED;
  };
  const auto write = [&](std::uint32_t address, int value) {
    RegWrite_Cnf cnf;
    return access("VELK_BB_RegWrite_r", {modem_id::FT_REG_WRITE, modem_id::FT_REG_WRITE_CNF},
                  RegWrite_Req{address, static_cast<std::uint16_t>(value)}, &cnf);
  };

  RegRead_Cnf control;
  if (const VELK_RESULT result =
          access("VELK_BB_RegRead_r", {modem_id::FT_REG_READ, modem_id::FT_REG_READ_CNF},
                 RegRead_Req{kControl}, &control)) {
    return result;
  }
  if (command != SYSTEM_EX_CMD_SET && command != SYSTEM_EX_CMD_CLEAR) {
    call.trace().Error().Print("%s(Command = %u): Unknown command!", call.function(), command);
    return VELK_FAILED;
  }
  const int bit = command == SYSTEM_EX_CMD_SET;
  if (const VELK_RESULT result = write(kControl, (control.value & ~1) | bit)) return result;
  return write(kCompanion, bit);
}

}  // namespace

// --- ERS data

VELK_RESULT VELK_MISC_EX_GetErsSize_r(const CVELKFunLogSentry& call, unsigned ms_timeout,
                                      std::uint32_t* size) {
  return Query(call, MiscExCommand(FT_MISC_EX_OP_GET_ERS_SIZE), ms_timeout,
               "result.m_u4ErsDataSize", size);
}

VELK_RESULT VELK_MISC_EX_GetErsData_r(const CVELKFunLogSentry& call, unsigned ms_timeout,
                                      std::string_view file_name, std::span<char> buffer) {
  std::string name;
  if (!FillWideStringToUInt16Array(file_name, &name)) return VELK_FAILED;
  Exchange exchange(call, MiscExCommand(FT_MISC_EX_OP_GET_ERS_DATA));
  exchange.Need(buffer.data()).PutPeerBytes(name);
  for (exchange.Wait(Exactly(ms_timeout));; exchange.WaitForNext(Exactly(ms_timeout))) {
    std::uint32_t offset;
    std::uint8_t last_frame;
    exchange.Expect("status", 0)
        .Get("result.m_rErsDataFrm.m_u4CurOffset", &offset)
        .Get("result.m_rErsDataFrm.m_bLastFrm", &last_frame)
        .Then([&] { return TakeErsPiece(exchange, offset, last_frame == 1, buffer); });
    if (exchange != VELK_SUCCESS || last_frame == 1) return exchange;
  }
}

VELK_RESULT VELK_MISC_EX_GetErsCount_r(int handle, unsigned ms_timeout, int32_t* count) {
  return Query({handle, __func__}, MiscExCommand(FT_MISC_EX_OP_GET_ERS_COUNT), ms_timeout,
               "result.m_i4ErsDataCount", count);
}

VELK_RESULT VELK_MISC_EX_GetErsDataInfoByIndex_r(int handle, unsigned ms_timeout, int index,
                                                 VELK_MISC_EX_ERS_DATA_INFO* info) {
  return Exchange(handle, __func__, MiscExCommand(FT_MISC_EX_OP_GET_ERS_DATA_INFO_BY_INDEX))
      .Need(info)
      .Put("cmd.m_i4ErsDataIndex", index)
      .Wait(Exactly(ms_timeout))
      .Get("result.m_rErsDataTime", info, {LeftOut("text")})
      .Then(TakeErsText, info)
      .Expect("status", 0);
}

// --- The target's own copies of its calibration data

VELK_RESULT VELK_MISC_EX_InitBPAreaFromNVRAM_r(int handle, unsigned ms_timeout) {
  return Exchange(handle, __func__, MiscExCommand(FT_MISC_EX_OP_COPY_NVRAM_TO_BP_AREA))
      .Wait(Exactly(ms_timeout))
      .Expect("status", 0);
}

VELK_RESULT VELK_MISC_EX_VerifyBPArea_r(int handle, unsigned ms_timeout, const uint8_t* fast_check,
                                        uint32_t* bp_status) {
  return Exchange(handle, __func__, MiscExCommand(FT_MISC_EX_OP_VERIFY_BP_AREA))
      .Need(bp_status)
      .Put("cmd.u1BPAreaFastCheck", fast_check)
      .Wait(Exactly(ms_timeout))
      .Get("result.m_u4BPStatus", bp_status)
      .Then([&] { *bp_status = std::min(*bp_status, 4u); })
      .Expect("status", 0);
}

VELK_RESULT BackupCalibrationToStorage(const CVELKFunLogSentry& call, unsigned ms_timeout,
                                       std::uint32_t sds_mode, std::uint32_t* sds_status) {
  return Exchange(call, MiscExCommand(FT_MISC_EX_OP_BACKUP_TO_SDS))
      .Need(sds_status)
      .Put("cmd.m_u4SDSMode", sds_mode)
      .Wait(Exactly(ms_timeout))
      .Get("result.m_u4SDSStatus", sds_status)
      .Expect("status", 0);
}

VELK_RESULT VELK_MISC_EX_BackupCalibrationToStorage_r(int handle, unsigned ms_timeout,
                                                      unsigned sds_mode, uint32_t* sds_status) {
  return BackupCalibrationToStorage({handle, __func__}, ms_timeout, sds_mode, sds_status);
}

// --- The RAM disk

VELK_RESULT VELK_MISC_CheckRamDiskExist_r(const CVELKFunLogSentry& call, unsigned ms_timeout,
                                          std::int8_t* exists) {
  return Query(call, MiscExCommand(FT_MISC_EX_OP_RAMDISK_CHECK_EXIST), ms_timeout,
               "result.m_cRamDiskExist", exists);
}

VELK_RESULT VELK_MISC_RamDisk_GetSize_r(const CVELKFunLogSentry& call, unsigned ms_timeout,
                                        std::uint32_t* size) {
  return Query(call, MiscExCommand(FT_MISC_EX_OP_RAMDISK_GET_SIZE), ms_timeout,
               "result.m_u4RamDiskSize", size);
}

VELK_RESULT VELK_MISC_EX_RamDisk_Read_Ex(const CVELKFunLogSentry& call, VELK_IO_BASE::IO_Base& io,
                                         const TransferWatch& watch, std::int16_t* token) {
  constexpr PieceMembers kFrame{
      "cmd.m_u4RamDiskReqOffset", "result.m_rRamDiskFrm.m_u4CurOffset",
      "result.m_rRamDiskFrm.m_bLastFrm",
      [](Exchange& exchange) -> VELK_RESULT { return exchange.Expect("status", 0); }};
  std::uint32_t size;
  Exchange exchange(call, MiscExCommand(FT_MISC_EX_OP_RAMDISK_READ));
  return exchange.Require(io.IsOK())
      .Then([&] { return VELK_MISC_RamDisk_GetSize_r(call, 5000, &size); })
      .TellToken(token)
      .Then([&] { return ReadPieces(exchange, kFrame, size, io, watch); });
}

VELK_RESULT VELK_MISC_EX_RamDisk_Backup_To_File_r(const CVELKFunLogSentry& call,
                                                  const std::string& path,
                                                  FatProgressCallback progress, void* user,
                                                  std::int16_t* token, int* stop) {
  ReplacingFile file(path);
  ClearStopWord(stop);
  return VELK_MISC_EX_RamDisk_Read_Ex(call, file, WatchFor(progress, user, stop), token);
}

// --- The system command

VELK_RESULT VELK_MISC_EX_SetCommandToSystem_r(int handle, unsigned ms_timeout,
                                              SYSTEM_EX_CMD command) {
  const CVELKFunLogSentry call(handle, __func__);
  VerInfo_Cnf versions;
  if (const VELK_RESULT result = VELK_GetTargetVerInfoEx_r(handle, &versions)) {
    call.trace().Error().Print("%s(Command = %u): VELK_GetTargetVerInfoEx_r() failed!", __func__,
                               command);
    return result == VELK_CANCELED ? result : VELK_FAILED;
  }
  const std::string chip = FieldText(versions.BB_CHIP);
  if (chip.find("2550") != std::string::npos) {
    return SetCommandByRegisters(call, ms_timeout, command);
  }
  if (const VELK_RESULT result = QueryIfFunctionSupported(call, ms_timeout, __func__)) {
    if (result == VELK_CANCELED) return result;
    call.trace().Error().Print("%s(Command = %u): CHIP(%s) is not supported!", __func__, command,
                               chip.c_str());
    return VELK_FAILED;
  }
  return Exchange(call, MiscExCommand(FT_MISC_EX_OP_SET_COMMAND_TO_SYSTEM))
      .Put("cmd.m_u4SetCmd2System", static_cast<std::uint32_t>(command))
      .Wait(Exactly(ms_timeout))
      .Expect("status", 0);
}
