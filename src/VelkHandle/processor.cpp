#include "VelkHandle/processor.h"

#include "Utilities/Primitive/ft_names.h"
#include "VelkHandle/velk_handle.h"
#include "messages/modem/codes/message_ids.h"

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
        [](VELK_HANDLE& handle, const PrimitiveMessage& message) {
          if (handle.session().ResumeModemConnect() != VELK_SUCCESS) return false;
          handle.session().ApplyFlowCtrlSetting();
          return handle.link().SendVelkMessage(message) == 0;
        },
};
