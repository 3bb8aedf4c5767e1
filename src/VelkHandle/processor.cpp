#include "VelkHandle/processor.h"

#include <algorithm>

#include "Utilities/Primitive/ft_names.h"
#include "VelkHandle/velk_handle.h"
#include "messages/ap/codes/message_ids.h"
#include "messages/modem/codes/message_ids.h"

namespace {

// Records of NVRAM, which may be keys, then the password and the keys themselves.
bool IsApSecret(unsigned id) {
  using enum ap_id::ApMessage;
  static constexpr std::pair<unsigned, unsigned> kRanges[] = {
      {FT_AP_Editor_read_req, FT_AP_Editor_write_cnf},
      {FT_NVRAM_BACKUP_REQ, FT_NVRAM_RESTORE_CNF},
      {FT_CRYPTFS_REQ, FT_CRYPTFS_CNF},
      {FT_DRMKEY_INSTALL_REQ, FT_HDCP_CNF},
      {FT_ATTESTATIONKEY_INSTALL_REQ, FT_ATTESTATIONKEY_INSTALL_CNF},
  };
  return std::ranges::any_of(kRanges,
                             [id](auto range) { return id >= range.first && id <= range.second; });
}

}  // namespace

RouteTable::RouteTable(std::span<const ConfirmRoute> Family::*routes) {
  for (const Family* family : Families()) {
    for (const ConfirmRoute& route : family->*routes) {
      if (route.id >= routes_.size() || routes_[route.id] != nullptr) {
        double_id_ = route.id;
      } else {
        routes_[route.id] = &route;
      }
    }
  }
}

const ConfirmRoute* RouteTable::Find(std::uint16_t id) const {
  return id < routes_.size() ? routes_[id] : nullptr;
}

const Processor kModem = {
    .message_name = GetFtMessageIdName,
    .operation_name = GetModemFtOpTypeName,
    .is_secret =
        [](unsigned id) {
          return (id >= modem_id::FT_GET_SLA_PARA_REQ && id <= modem_id::FT_VERIFY_SLA_RND_CNF) ||
                 id == modem_id::FT_VERIFY_SLA_CUSTOM_REQ ||
                 id == modem_id::FT_VERIFY_SLA_CUSTOM_CNF;
        },
    .routes = []() -> const RouteTable& {
      static const RouteTable& table = *new RouteTable(&Family::modem);  // outlives the links
      return table;
    },
    .layout = [](VELK_HANDLE& handle) { return handle.link().databases().GetPrimitive(); },
    .send =
        [](VELK_HANDLE& handle, const PrimitiveMessage& message, std::uint32_t connection) {
          HandleSession& session = handle.session();
          if (session.ResumeModemConnect(connection) != VELK_SUCCESS) return false;
          session.ApplyFlowCtrlSetting();
          return handle.link().SendVelkMessage(
                     message, [&] { return !session.WasClosedSince(connection); }) == 0;
        },
    .file_request = modem_id::FT_FAT_OPERATION,
};

const Processor kAp = {
    .message_name = [](unsigned id) { return kApFormat.message_name(id); },
    .operation_name = GetFtOpTypeName,
    .is_secret = IsApSecret,
    .routes = []() -> const RouteTable& {
      static const RouteTable& table = *new RouteTable(&Family::ap);
      return table;
    },
    .layout = [](VELK_HANDLE& handle) { return handle.link().databases().GetApPrimitive(); },
    .send =
        [](VELK_HANDLE& handle, const PrimitiveMessage& message, std::uint32_t connection) {
          return PrepareApLink(handle, "AP_SendPrimitive", connection) &&
                 handle.link().SendApVelkMessage(
                     message, [&] { return !handle.session().WasClosedSince(connection); }) == 0;
        },
    .side = LinkSide::kAp,
    .without_route = VELK_CNF_CB_NOT_FOUND,
    .traces_data = true,
    .file_request = ap_id::FT_FILE_OPERATION_REQ,
    .file_confirm = ap_id::FT_FILE_OPERATION_CNF,
};

bool PrepareApLink(VELK_HANDLE& handle, const char* function, std::uint32_t connection) {
  if (handle.session().ResumeApConnect(connection) != VELK_SUCCESS) {
    handle.trace().Error().Print("%s: AP connection is not created!", function);
    return false;
  }
  handle.link().SetFlowCtrl(VELK_NO_FLOWCTRL, LinkSide::kAp);
  return true;
}
