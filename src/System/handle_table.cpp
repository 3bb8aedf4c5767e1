#include "System/handle_table.h"

#include <mutex>
#include <unordered_map>
#include <utility>

namespace sys {
namespace {

struct Table {
  std::mutex lock;
  std::unordered_map<Handle, std::shared_ptr<Object>> objects;
  // Odd and above 0xFFFF: neither a pointer nor a file descriptor that a caller got elsewhere is
  // ever taken for one of ours.
  Handle next = 0x10001;
};

// Never destroyed: worker threads may outlive the static objects of a program that exits.
Table& TheTable() {
  static Table& table = *new Table;
  return table;
}

}  // namespace

Handle AddObject(std::shared_ptr<Object> object) {
  Table& table = TheTable();
  std::lock_guard guard(table.lock);
  const Handle handle = table.next;
  table.next += 2;
  table.objects.emplace(handle, std::move(object));
  return handle;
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
  auto node = table.objects.extract(handle);
  guard.unlock();
  if (!node) {
    SetLastError(kErrorInvalidHandle);
    return false;
  }
  node.mapped()->Close();
  return true;
}

}  // namespace sys
