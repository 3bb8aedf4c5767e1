#include "System/object_table.h"

#include <algorithm>
#include <mutex>
#include <unordered_map>
#include <utility>

#include "System/fork.h"

namespace sys {
namespace {

struct Table {
  std::mutex lock;
  std::unordered_map<Handle, std::shared_ptr<Object>> objects;
  // Odd and above 0xFFFF: neither a pointer nor a file descriptor that a caller got elsewhere is
  // ever taken for one of ours.
  Handle next = 0x10001;

  Handle Add(std::shared_ptr<Object> object) {
    objects.emplace(next, std::move(object));
    return std::exchange(next, next + 2);
  }
  std::shared_ptr<Object> FindNamed(std::string_view name) const {
    const auto found = std::find_if(objects.begin(), objects.end(),
                                    [=](const auto& entry) { return entry.second->name == name; });
    return found == objects.end() ? nullptr : found->second;
  }
};

// Never destroyed: worker threads may outlive the static objects of a program that exits.
Table& TheTable() {
  static Table& table = *new Table;
  return table;
}

[[maybe_unused]] const int held = HoldWhileForking([]() -> std::mutex& { return TheTable().lock; });

}  // namespace

Handle AddObject(std::shared_ptr<Object> object) {
  Table& table = TheTable();
  std::lock_guard guard(table.lock);
  auto same = object->name.empty() ? nullptr : table.FindNamed(object->name);
  return table.Add(same ? std::move(same) : std::move(object));
}

Handle OpenObject(std::string_view name) {
  Table& table = TheTable();
  std::lock_guard guard(table.lock);
  auto object = name.empty() ? nullptr : table.FindNamed(name);
  if (object) return table.Add(std::move(object));
  SetLastError(kErrorNotFound);
  return kNoHandle;
}

std::shared_ptr<Object> FindObject(Handle handle) {
  Table& table = TheTable();
  std::lock_guard guard(table.lock);
  const auto found = table.objects.find(handle);
  return found == table.objects.end() ? nullptr : found->second;
}

bool CloseHandle(Handle handle) {
  Table& table = TheTable();
  std::unique_lock guard(table.lock);
  const auto node = table.objects.extract(handle);
  const bool last = node && (node.mapped()->name.empty() || !table.FindNamed(node.mapped()->name));
  guard.unlock();
  if (last) node.mapped()->Close();
  if (!node) SetLastError(kErrorInvalidHandle);
  return !node.empty();
}

}  // namespace sys
