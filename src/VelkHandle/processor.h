// What differs between the messages of a target's two processors, the modem and the application
// processor. Everything else about requests and confirms is common to them.
#pragma once

#include <span>

#include "Utilities/FrameCodec/frame_codec.h"
#include "Utilities/Primitive/velk_primitive.h"
#include "VelkHandle/handle_state.h"

struct Processor {
  // For traces; a message's struct in the database has the same name.
  const char* (*message_name)(unsigned id);
  const char* (*operation_name)(unsigned id, unsigned operation);
  std::span<const ConfirmRoute> Family::*routes;
  // The layout of its messages; null when no database is loaded.
  const CVelkPrimitive* (*layout)(VELK_HANDLE& handle);
  // Opens the connection again if it was lost.
  bool (*send)(VELK_HANDLE& handle, const PrimitiveMessage& message);
};

extern const Processor kModem;
