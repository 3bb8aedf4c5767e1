#include "factory/station.h"

#include <cstring>
#include <stdexcept>

#include "sp_velk.h"

namespace factory {
namespace {

constexpr unsigned kLong = 60000;  // ms; the machine may be busy

void Check(VELK_RESULT result, const std::string& step) {
  if (result != VELK_SUCCESS) throw std::runtime_error(step + ": " + VELK_GetErrorString(result));
}

void Expect(STATUS_E status, const std::string& step) {
  if (status != S_DONE) throw std::runtime_error(step + ": " + StatusToString(status));
}

// Owns what a Create function has made.
template <class Handle, STATUS_E (*create)(Handle**), STATUS_E (*destroy)(Handle**)>
class Owned {
 public:
  Owned() { Expect(create(&handle_), "Create"); }
  ~Owned() { destroy(&handle_); }
  Owned(const Owned&) = delete;
  Owned& operator=(const Owned&) = delete;
  operator Handle*() const { return handle_; }

 private:
  Handle* handle_ = nullptr;
};

}  // namespace

void Flash(const std::string& port, const std::string& folder) {
  const Owned<DA_HANDLE, DA_Create, DA_Destroy> agent;
  const Owned<DL_HANDLE, DL_Create, DL_Destroy> layout;
  const std::string path = folder + "layout.txt";
  Expect(DA_Load(agent, (folder + "agent.bin").c_str(), 1, 0), "Agent");
  Expect(DL_LoadScatter(layout, path.c_str(), nullptr), "Layout");
  Expect(DL_AutoLoadRomImages(layout, path.c_str()), "Images");

  Burnkit_Connect_Arg how{};
  how.m_com_ms_read_timeout = how.m_com_ms_write_timeout = kLong;
  how.m_boot_arg.m_bbchip_type = AUTO_DETECT_BBCHIP;
  how.m_boot_arg.m_ext_clock = AUTO_DETECT_EXT_CLOCK;
  how.m_boot_arg.m_baud_rate = 115200;
  how.m_boot_arg.ms_boot_timeout = kLong;
  how.m_boot_arg.m_da_handle = agent;
  how.m_storage_type = HW_STORAGE_EMMC;
  how.m_dl_handle = layout;
  DA_REPORT report;
  BURNKIT_API_HANDLE* chip = nullptr;
  Expect(Burnkit_Connect_ByName(port.c_str(), &how, &report, 0, nullptr, &chip, 1), "Chip");

  Burnkit_Download_Arg what{};
  what.m_dl_handle = layout;
  Burnkit_Download_Result result;
  const STATUS_E written = Burnkit_Download(chip, &what, &result);
  const STATUS_E left = Burnkit_Disconnect(&chip);
  Expect(written, "Download");
  Expect(left, "Leave of the chip");
}

Phone::Phone(const std::string& port) {
  Check(SP_VELK_GetAvailableHandle(&handle_), "Handle");
  try {
    const VELK_COMPORT_INFO where{0, port.c_str(), {}};
    VELK_ConnectByUSB_Req smartphone{};
    smartphone.ms_connect_timeout = kLong;
    VELK_ConnectByUSB_Report report;
    Check(SP_VELK_ConnectInVelkModeByUSB_Ex_r(handle_, &smartphone, nullptr, &report, &where),
          "Smartphone");

    VELK_ConnectModemRequest modem{};
    modem.port = where;
    modem.connection_kind = VELK_IO_CHANNEL_USB;
    modem.md_srv = VELK_MODEM_SRV_DHL;
    modem.md_ch_type = VELK_MODEM_CH_TUNNEL;
    modem.connectTimoutInMs = kLong;
    Check(VELK_ConnectModem_r(handle_, &modem, nullptr), "Modem");
  } catch (...) {
    SP_VELK_Deinit_r(&handle_);
    throw;
  }
}

Phone::~Phone() { SP_VELK_Deinit_r(&handle_); }

std::string Phone::Software() {
  VerInfo_V2_Cnf versions;
  Check(SP_VELK_GetTargetVerInfoV2_r(handle_, &versions, nullptr, nullptr), "Versions");
  return {versions.SW_VER, strnlen(versions.SW_VER, sizeof versions.SW_VER)};
}

void Phone::LoadNvramDatabase(const std::string& path) {
  Check(VELK_NVRAM_Init_r(handle_, path.c_str(), nullptr), "NVRAM database");
}

Phone::Losses Phone::Calibrate() {
  Rf_DTS_REQ_T list{};
  list.pl_cal = 1;
  list.step_cnt = kChannels.size();
  for (std::size_t i = 0; i < kChannels.size(); ++i) {
    list.PathLossDSS[i].band = FrequencyBand900;
    list.PathLossDSS[i].arfcn = kChannels[i];
    list.PathLossDSS[i].repeat_cnt = 1;
  }
  Rf_DTS_CNF_T measured;
  Check(VELK_Rf_StartFdtDL_r(handle_, kLong, &list, &measured), "Measurement");
  Check(measured.PLResult.ok ? VELK_SUCCESS : VELK_FAILED, "Measured levels");

  // The table has all bands, so the others are read first.
  RfSetRxPathLoss_Req table{};
  Check(VELK_Rf_GetRxPathLoss_r(handle_, kLong, &table.table), "Path losses");
  Losses losses;
  for (std::size_t i = 0; i < kChannels.size(); ++i) {
    losses[i] = static_cast<std::int8_t>(-58 * 8 - measured.PLResult.power[i]);
    RfRxPathLossEntry& entry = table.table.rx_pathloss[FrequencyBand900][i];
    entry.max_arfcn = kChannels[i];
    entry.path_loss_H = losses[i];
  }
  Check(VELK_Rf_SetRxPathLoss_r(handle_, kLong, &table), "New path losses");
  return losses;
}

void Phone::StoreLosses(const Losses& losses) {
  l1cal_agcPathLoss_T record{};
  for (std::size_t i = 0; i < kChannels.size(); ++i) {
    record.agcPathLoss[FrequencyBand900][i] = {kChannels[i], losses[i]};
  }
  int length;
  Check(VELK_NVRAM_agcPathLoss_Len_r(handle_, &length), "Length of the record");
  std::string bytes(length, '\0');
  Check(VELK_NVRAM_Compose_agcPathLoss_r(handle_, &record, bytes.data(), length), "Record");
  WriteRecord("NVRAM_EF_L1_AGCPATHLOSS_LID", bytes);
}

void Phone::StoreImei(const std::string& digits) {
  IMEISV_struct_T imeisv{};
  digits.copy(imeisv.imei, sizeof imeisv.imei - 1);
  int length;
  Check(VELK_NVRAM_IMEISV_Len_r(handle_, &length), "Length of the IMEI");
  std::string bytes(length, '\0');
  Check(VELK_NVRAM_Compose_IMEISV_r(handle_, &imeisv, bytes.data(), length), "IMEI");
  WriteRecord("NVRAM_EF_IMEI_IMEISV_LID", bytes);
}

void Phone::WriteRecord(const char* lid, const std::string& bytes) {
  const FT_NVRAM_WRITE_REQ record{lid, 1, static_cast<std::uint32_t>(bytes.size()), bytes.data()};
  FT_NVRAM_4BYTES_LID_WRITE_CNF written;
  Check(VELK_NVRAM_4Bytes_LID_Write_Ex_r(handle_, kLong, &record, &written), lid);
}

void Phone::BackUp(const std::string& settings, const std::string& folder) {
  const MISC_BACKUP_REQ_T backup{settings.c_str(), folder.c_str(), nullptr, nullptr};
  int stop;
  Check(VELK_BackupCalibrationData_r(handle_, &backup, &stop), "Backup");
}

void Phone::Restore(const std::string& settings, const std::string& folder) {
  const MISC_RESTORE_REQ_T restore{settings.c_str(), folder.c_str(), nullptr, nullptr};
  int stop;
  Check(VELK_RestoreCalibrationData_r(handle_, &restore, &stop), "Restore");
}

void Phone::Disconnect() { Check(SP_VELK_DisconnectInVelkMode_r(handle_), "Disconnect"); }

}  // namespace factory
