// The steps of a connect, in the order in which they go. One call runs them all (connect.cpp), or
// the caller runs them in stages (connect_staged.cpp).
#pragma once

#include <memory>
#include <optional>

#include "BurnkitLib/api/burnkit_api_handle.h"

namespace burnkit {

// The forms of a connect that take one kind of port.
inline COM_PORT_SETTING ByNumber(uint16_t number) {
  return {COM_PORT_BY_NUMBER, {.m_number = number}};
}
inline COM_PORT_SETTING ByHandle(BURNKIT_HCOM handle) {
  return {COM_PORT_BY_HANDLE, {.m_handle = handle}};
}
inline COM_PORT_SETTING ByName(const char* name) { return {COM_PORT_BY_NAME, {.m_name = name}}; }

template <class Connect, class... Arguments>
STATUS_E ExportFor(const Checkpoint& checkpoint, const COM_PORT_SETTING& port, Connect connect,
                   Arguments... arguments) {
  return Export(checkpoint, [&] { return connect(&port, arguments...); });
}

// Gives `result` back; a failure is traced with the step that it was.
STATUS_E Traced(const BURNKIT_API_HANDLE& ft, const char* step, STATUS_E result,
                std::source_location where = std::source_location::current());

// A connection whose port is yet to be opened. Clears the stop word.
std::unique_ptr<BURNKIT_API_HANDLE> MakeConnection(const Burnkit_Connect_Arg& arg, int* p_stopflag);
// The same with an open port, after a look at the arguments. *p_ft_handle becomes null.
STATUS_E Setup_Connect_Param(const COM_PORT_SETTING* p_com_port, const Burnkit_Connect_Arg* p_arg,
                             BURNKIT_API_HANDLE** p_ft_handle, int* p_stopflag,
                             std::unique_ptr<BURNKIT_API_HANDLE>* ft);

STATUS_E CheckAgents(const BURNKIT_API_HANDLE& ft, const DA_HANDLE& agents);

// Leaves the boot-ROM object in the connection. May wait for the target without end, so nobody's
// lock must be held.
STATUS_E FindBootRom(const char* caller, BURNKIT_API_HANDLE& ft, const BOOT_BURNKIT_ARG& arg);

// Whether the layout was made for the target: by its chip, and by the id that a layout may name.
STATUS_E CheckChipType(BURNKIT_API_HANDLE& ft, const DL_HANDLE& dl);
STATUS_E CheckExtId(BURNKIT_API_HANDLE& ft, const DL_HANDLE& dl);

// Keeps the agents as they are from their first stage to the second.
std::optional<rwlock_read_sentry> LockAgents(
    const Burnkit_Connect_Arg& arg, std::source_location where = std::source_location::current());

// Tells `found` and the report what the boot ROM says. After a success that has gone.
STATUS_E StartAgent(BURNKIT_API_HANDLE& ft, const BOOT_BURNKIT_ARG& arg, BOOT_RESULT* found);

// Before the agent's handshake and after it. A target that fails the checks is told to finish.
STATUS_E Burnkit_Pre_Connect_Internal(BURNKIT_API_HANDLE& ft, const Burnkit_Connect_Arg& arg);
STATUS_E Burnkit_Post_Connect_Internal(BURNKIT_API_HANDLE& ft, const Burnkit_Connect_Arg& arg,
                                       const DADownloadBase& handshake);

// From the report, as far as it is.
void UpdateStorageTypes(BURNKIT_API_HANDLE& ft, const Burnkit_Connect_Arg& arg);

}  // namespace burnkit
