// What differs between the messages of a target's two processors, the modem and the application
// processor. All else about requests and confirms is common to them.
#pragma once

#include <array>
#include <cstdint>
#include <span>

#include "Utilities/FrameCodec/frame_codec.h"
#include "Utilities/Primitive/velk_primitive.h"
#include "VelkHandle/family.h"

// The confirms that all families together know.
class RouteTable {
 public:
  explicit RouteTable(std::span<const ConfirmRoute> Family::*routes);

  const ConfirmRoute* Find(std::uint16_t id) const;  // null for an unknown one
  int double_id() const { return double_id_; }  // claimed by two families; -1 when there is none

 private:
  std::array<const ConfirmRoute*, 256> routes_{};
  int double_id_ = -1;
};

struct Processor {
  // For the trace; a message's struct in the database has the same name.
  const char* (*message_name)(unsigned id);
  const char* (*operation_name)(unsigned id, unsigned operation);
  // Messages with keys and challenges, which no trace shows, whatever command sends them.
  bool (*is_secret)(unsigned id);
  const RouteTable& (*routes)();
  // How its messages are laid out; null while no database is loaded.
  const CVelkPrimitive* (*layout)(VELK_HANDLE& handle);
  // Opens the connection first when it was lost, but not when it was closed since cb_map had this
  // `connection` mark.
  bool (*send)(VELK_HANDLE& handle, const PrimitiveMessage& message, std::uint32_t connection);

  LinkSide side = LinkSide::kModem;
  VELK_CNF_ERR_CODE without_route = VELK_CNF_UNKNOWN_PRIMITIVE;  // what such a confirm is
  bool traces_data = false;                                      // those after a confirm too
  // The data of these two are files, and so maybe keys: the trace tells only their length. There
  // are so many confirms that only a verbose trace has their other bytes.
  std::uint16_t file_request = 0;
  std::uint16_t file_confirm = 0;
};

extern const Processor kModem, kAp;

// What precedes everything that is sent to the application processor: opens the connection when it
// was lost, and switches flow control off. `function` is for the trace.
bool PrepareApLink(VELK_HANDLE& handle, const char* function, std::uint32_t connection);
