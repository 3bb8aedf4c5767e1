// The miscellaneous commands and the extended ones. Those without a case here succeed with zeros.
#include "messages/modem/misc.h"

#include <algorithm>

#include "messages/modem/codes/misc.h"
#include "simulator/frames/protocols.h"
#include "simulator/phone/behaviour.h"

namespace simulator {
namespace {

constexpr std::uint32_t kNoSuchRecord = 3;

// No two have the same bytes.
std::string Content(std::string start, std::size_t size) {
  for (std::size_t i = 0; start.size() < size; ++i) start += static_cast<char>(start[i] * 31 + i);
  return start;
}

// Those of the GSM radio, as calibration.xml lays them out: the highest channel of each part of a
// band, and its loss in eighths of a dB.
std::string PathLosses() {
  std::string losses;
  for (int band = 0; band < 5; ++band) {
    for (char part = 1; part <= 13; ++part) {
      losses += {static_cast<char>(part * 9), 0, static_cast<char>(8 + part), 0};
    }
  }
  return losses;
}

// Three records in an answer, so that a list needs several.
void ListFiles(Phone& phone, modem::FT_MISC_CNF& values, Message* answer) {
  const auto& files = phone.calibration.files;
  std::vector<Message> series;
  std::string records;
  for (std::size_t listed = 0; listed < files.size() || series.empty();) {
    for (records.clear(); listed < files.size() && records.size() < 33; ++listed) {
      records += Little16(files[listed].lid) + static_cast<char>(files[listed].kind) +
                 files[listed].prefix + "000" + '\0';
    }
    values.result.m_u1LastFrame = listed == files.size();
    series.push_back(*answer);
    series.back().Assign(values);
    series.back().SetPayload(records);
  }
  *answer = series.front();
  values = answer->As<modem::FT_MISC_CNF>();
  phone.further_answers.assign(series.begin() + 1, series.end());
}

void Misc(Phone& phone, const Message& message, Message* answer) {
  const auto request = message.As<modem::FT_MISC_REQ>();
  auto values = answer->As<modem::FT_MISC_CNF>();
  Calibration& calibration = phone.calibration;
  // Both commands about an IMEI have its index at the same place.
  const std::size_t imei = request.cmd.m_u1RecordIndex - std::size_t{1};
  switch (request.type) {
    case FT_MISC_OP_GET_IMEI_LOC:
      values.result.m_u1IMEILoc = calibration.imei_location;
      break;
    case FT_MISC_OP_GET_IMEI_REC_NUM:
      values.result.m_u2IMEIRecords = static_cast<std::uint16_t>(calibration.imei.size());
      break;
    case FT_MISC_OP_GET_IMEI_VALUE:
      if (imei < calibration.imei.size()) {
        auto& [buf, buf_len] = values.result.m_rIMEIData;
        buf_len = static_cast<std::uint8_t>(
            calibration.imei[imei].copy(reinterpret_cast<char*>(buf), sizeof buf));
      } else {
        values.status = kNoSuchRecord;
      }
      break;
    case FT_MISC_OP_SET_IMEI_VALUE:
      if (imei < calibration.imei.size()) {
        const auto& [index, digits, svn] = request.cmd.m_rIMEIData;
        calibration.imei[imei].replace(
            0, 9, std::string(std::begin(digits), std::end(digits)) + static_cast<char>(svn));
        values.result.m_u2RecordIndex = index;
      } else {
        values.status = kNoSuchRecord;
      }
      break;
    case FT_MISC_OP_SET_WIFI_MAC_ADDR:
      calibration.mac.assign(std::begin(request.cmd.buffer), std::end(request.cmd.buffer));
      break;
    case FT_MISC_OP_GET_BARCODE_VALUE:
      answer->SetPayload("SIMULATED-0001");
      break;
    case FT_MISC_OP_GET_CAL_INFO:
      ListFiles(phone, values, answer);
      break;
    case FT_MISC_OP_QUERY_NVRAM_FOLDER: {
      std::string text;
      for (const std::string& folder : calibration.folders)
        text += (text.empty() ? "" : "?") + folder;
      answer->SetPayload(text + '\0');
      break;
    }
    case FT_MISC_OP_GET_NVRAM_FOLDER_AMOUNT:
      values.result.m_u1NVRAMFolderAmount = static_cast<std::uint8_t>(calibration.folders.size());
      break;
    case FT_MISC_OP_VERIFY_TEMP_SML_FILE: {
      const auto file = phone.files.find(TextsOf(message.Payload()).front());
      values.result.m_u1VerifyResult =
          file == phone.files.end() || !file->second.starts_with(calibration.sml_mark);
      break;
    }
    case FT_MISC_OP_ENABLE_PATH_LIMITION:
    case FT_MISC_OP_DISABLE_PATH_LIMITION:
      phone.drives.is_restricted = request.type == FT_MISC_OP_ENABLE_PATH_LIMITION;
      break;
  }
  answer->Assign(values);
}

void MiscEx(Phone& phone, const Message& message, Message* answer) {
  const auto request = message.As<modem::FT_MISC_EX_REQ>();
  auto values = answer->As<modem::FT_MISC_EX_CNF>();
  const std::string_view disk = phone.calibration.ram_disk;
  const auto size = static_cast<std::uint32_t>(disk.size());
  switch (request.type) {
    case FT_MISC_EX_OP_BACKUP_TO_SDS:
      ++phone.calibration.copies_to_storage;
      break;
    case FT_MISC_EX_OP_RAMDISK_CHECK_EXIST:
      values.result.m_cRamDiskExist = !disk.empty();
      break;
    case FT_MISC_EX_OP_RAMDISK_GET_SIZE:
      values.result.m_u4RamDiskSize = size;
      break;
    case FT_MISC_EX_OP_RAMDISK_READ: {
      const std::uint32_t offset = std::min(request.cmd.m_u4RamDiskReqOffset, size);
      values.result.m_rRamDiskFrm = {size, offset, offset + phone.drives.piece >= size};
      answer->SetPayload(disk.substr(offset, phone.drives.piece));
      break;
    }
  }
  answer->Assign(values);
}

constexpr Behaviour kBehaviours[] = {{modem_id::FT_MISC_REQ, Misc},
                                     {modem_id::FT_MISC_EX_REQ, MiscEx}};

}  // namespace

std::map<std::string, std::string> FactoryFiles() {
  return {
      {"/MODEM.DB", "<DB/>"},
      {"Z:\\NVRAM\\CALIBRAT\\QX05_000", PathLosses()},
      {"Z:\\NVRAM\\CALIBRAT\\QX06_000", Content("ramps", 600)},
      {"Z:\\NVRAM\\CALIBRAT\\MP09_000", Content("barcode", 66)},
      {"Z:\\NVRAM\\CALIBRAT\\USER_000", Content("no calibration", 40)},
      {"Z:\\NVRAM\\NVD_IMEI\\MP0B_001", Content("IMEI", 24)},
      {"Z:\\NVRAM\\NVD_IMEI\\SML0_000", Content(Calibration().sml_mark, 300)},
  };
}

void MakeOld(Phone& phone) {
  phone.unknown_requests.insert({modem_id::FT_MISC_REQ, modem_id::FT_MISC_EX_REQ});
  std::erase_if(phone.files, [](const auto& file) { return file.first.starts_with("Z:"); });
  for (const char last : std::string_view("56789ABCDEFGHIJKLMNOPQ")) {
    const std::string prefix = std::string("QX0") + last;
    phone.files["Z:\\NVRAM\\NVD_DATA\\" + prefix + "_000"] = Content(prefix, 100);
  }
  for (const std::string prefix : {"MP00", "MP09", "USER"}) {
    phone.files["Z:\\NVRAM\\NVD_DATA\\" + prefix + "_000"] = Content(prefix, 50);
  }
}

std::span<const Behaviour> MiscBehaviours() { return kBehaviours; }

}  // namespace simulator
