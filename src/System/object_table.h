// Inside this layer: the objects behind the handles.
//
// The table and every call under way hold a shared_ptr, so an object outlives its handle until the
// last call that uses it has returned.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "System/system.h"
#include "System/wait.h"

namespace sys {

class Object {
 public:
  virtual ~Object() = default;
  // CloseHandle calls it once, after the last handle has become invalid and with no lock held.
  // Other threads may be inside calls on the object: make them return.
  virtual void Close() {}

  std::string name;  // never changed once the object is in the table; mostly empty
};

// When an object of that name is there already, the handle stands for that one instead.
Handle AddObject(std::shared_ptr<Object> object);
Handle OpenObject(std::string_view name);  // another handle to it; kNoHandle when there is none
std::shared_ptr<Object> FindObject(Handle handle);

// Null, with the last error kErrorInvalidHandle, when the handle is stale or stands for an object
// of another kind.
template <class Kind>
std::shared_ptr<Kind> Find(Handle handle) {
  auto object = std::dynamic_pointer_cast<Kind>(FindObject(handle));
  if (!object) SetLastError(kErrorInvalidHandle);
  return object;
}

}  // namespace sys
