// How a family of commands plugs into the library.
//
// A family is a folder with exported functions. It describes itself in one constant, and the table
// of families names that constant: confirms are then dispatched to it, each handle keeps its state,
// and the support query knows its functions.
#pragma once

#include <cstdint>
#include <memory>
#include <span>

#include "Utilities/DutCommunication/cb_map.h"
#include "velk/types.h"

class VELK_HANDLE;

// A confirm that the target sends. The dispatcher moves it to whoever waits for it.
struct ConfirmRoute {
  std::uint16_t id;
  const char* handler;  // as the trace names it
  // The member that holds the operation code; null when the message has none.
  const char* operation = nullptr;
  // With its header. A shorter one is refused, and its caller runs into the time-out, unless it is
  // whole by the target's own database.
  std::uint16_t shortest = 0;
  // For what comes unasked: runs in place of all this, on the thread that serves the link.
  VELK_CNF_ERR_CODE (*receive)(VELK_HANDLE& handle, const Confirm& confirm) = nullptr;
  // Refuses data after the message that are shorter than their header; else they count as none.
  bool whole_peer = false;
};

// Tells by which request the target knows an exported function.
struct SupportRow {
  const char* function;  // without "_r"
  std::uint16_t message_id;
  std::uint32_t operation = 0;
};

// What a family keeps for each handle, as long as the library is loaded.
class IHandleState {
 public:
  virtual ~IHandleState() = default;
  virtual void Reset() {}                        // the handle gets a new owner
  virtual void ResetState() { ForgetTarget(); }  // it is disconnected; also a part of Reset
  // Another phone may be there, also without a disconnect: after a failed connect or a pulled
  // cable, or behind an adapter that stays.
  virtual void ForgetTarget() {}
};

struct Family {
  const char* name;
  std::span<const ConfirmRoute> modem = {};
  std::span<const ConfirmRoute> ap = {};
  std::unique_ptr<IHandleState> (*make_state)(VELK_HANDLE& handle) = nullptr;
  std::span<const SupportRow> support = {};
};

// The table of families, src/families.cpp. No two routes of a processor have one id.
std::span<const Family* const> Families();
