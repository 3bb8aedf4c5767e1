// The exported functions of the handles that a caller creates: each is one operation of the object
// behind the handle, under the object's lock.
#pragma once

#include <functional>
#include <type_traits>
#include <utility>

#include "BurnkitLib/host/export.h"
#include "BurnkitLib/host/locks.h"

namespace burnkit {

template <class Handle>
STATUS_E Create(const Checkpoint& checkpoint, Handle** handle) {
  return Export(checkpoint, [&]() -> STATUS_E {
    if (!handle) return S_INVALID_ARGUMENTS;
    *handle = nullptr;
    *handle = new Handle;
    return S_DONE;
  });
}

template <class Handle>
STATUS_E Destroy(const Checkpoint& checkpoint, Handle** handle) {
  return Export(checkpoint, [&]() -> STATUS_E {
    if (!handle) return S_INVALID_ARGUMENTS;
    delete std::exchange(*handle, nullptr);
    return S_DONE;
  });
}

template <class Lock, class Handle, class Operation, class... Arguments>
STATUS_E Perform(const Checkpoint& checkpoint, Handle* handle, const Operation& operation,
                 Arguments... arguments) {
  return Export(checkpoint, [&]() -> STATUS_E {
    if (!handle) return S_INVALID_ARGUMENTS;
    const Lock lock(handle->m_rwlock, checkpoint.where);
    using Result = std::invoke_result_t<const Operation&, Handle&, Arguments...>;
    if constexpr (std::is_void_v<Result>) {
      std::invoke(operation, *handle, arguments...);
      return S_DONE;
    } else {
      return std::invoke(operation, *handle, arguments...);
    }
  });
}

// A member function, or a function of the object, with its other arguments:
//
//   return Query(215, handle, &RB_HANDLE::GetInfo, index, info);
template <class Handle, class Operation, class... Arguments>
STATUS_E Query(const Checkpoint& checkpoint, const Handle* handle, const Operation& operation,
               Arguments... arguments) {
  return Perform<rwlock_read_sentry>(checkpoint, handle, operation, arguments...);
}
template <class Handle, class Operation, class... Arguments>
STATUS_E Change(const Checkpoint& checkpoint, Handle* handle, const Operation& operation,
                Arguments... arguments) {
  return Perform<rwlock_write_sentry>(checkpoint, handle, operation, arguments...);
}

// One value of the object: a member, or what a function gives.
template <class Handle, class Value, class Result>
STATUS_E Get(const Checkpoint& checkpoint, const Handle* handle, const Value& value,
             Result* result) {
  return Query(checkpoint, handle, [&](const Handle& object) -> STATUS_E {
    if (!result) return S_INVALID_ARGUMENTS;
    *result = static_cast<Result>(std::invoke(value, object));
    return S_DONE;
  });
}
template <class Handle, class Owner, class Value>
STATUS_E Set(const Checkpoint& checkpoint, Handle* handle, Value Owner::*member,
             std::type_identity_t<Value> value) {
  return Change(checkpoint, handle, [&](Handle& object) { object.*member = value; });
}

}  // namespace burnkit
