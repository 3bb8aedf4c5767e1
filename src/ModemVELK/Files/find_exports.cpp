// The lists that callers walk after a find. They belong to no connection.
#include <algorithm>
#include <climits>
#include <map>
#include <mutex>

#include "ModemVELK/Files/fat_front.h"
#include "velk/fat.h"
#include "velk/fat_wide.h"

namespace {

struct velk_fat_find_result {
  std::vector<FoundFile> entries;  // at least one
  std::size_t position = 0;
};

class FindResults {
 public:
  // Never destroyed: a program may call while it exits.
  static FindResults& Instance() {
    static FindResults& results = *new FindResults;
    return results;
  }

  int Add(std::vector<FoundFile> entries) {
    const std::lock_guard guard(lock_);
    do {
      last_ = last_ % INT_MAX + 1;
    } while (lists_.contains(last_));
    lists_[last_].entries = std::move(entries);
    return last_;
  }
  bool Remove(int find_handle) {
    const std::lock_guard guard(lock_);
    return lists_.erase(find_handle) != 0;
  }
  // VELK_FAILED when use(list) gives false.
  template <class Use>
  VELK_RESULT With(int find_handle, Use use) {
    const std::lock_guard guard(lock_);
    const auto list = lists_.find(find_handle);
    if (list == lists_.end()) return VELK_INVALID_ARGUMENTS;
    return use(list->second) ? VELK_SUCCESS : VELK_FAILED;
  }

 private:
  std::mutex lock_;
  std::map<int, velk_fat_find_result> lists_;
  int last_ = 0;
};

template <class Char>
VELK_RESULT Start(int handle, const char* function, const Char* folder, const Char* pattern,
                  FAT_FIND_MODE mode, int* find_handle, int16_t* token) {
  return WithFat(handle, function, token, {folder, pattern}, [&](TargetFat& fat) {
    std::vector<FoundFile> found;
    const VELK_RESULT result =
        fat.Find(PathOf(folder), PathOf(pattern), mode, find_handle != nullptr ? &found : nullptr);
    if (result == VELK_SUCCESS) *find_handle = FindResults::Instance().Add(std::move(found));
    return result;
  });
}

void CopyName(const std::string& path, char* name, std::size_t room) {
  name[path.copy(name, room - 1)] = '\0';
}

void CopyName(const std::string& path, wchar_t* name, std::size_t room) {
  const std::wstring wide = sys::Widen(path);
  const std::size_t cut = std::max<std::size_t>(room / 2, 1) * 2 - 2;
  name[wide.copy(name, wide.size() < room ? wide.size() : cut)] = L'\0';
}

template <class Char>
VELK_RESULT get_info(int find_handle, Char* name, int name_len, int* file_size) {
  return FindResults::Instance().With(find_handle, [&](const velk_fat_find_result& list) {
    if (name == nullptr || name_len < 1) return false;
    const FoundFile& entry = list.entries[list.position];
    CopyName(entry.name, name, static_cast<std::size_t>(name_len));
    if (file_size != nullptr) *file_size = entry.size;
    return true;
  });
}

}  // namespace

VELK_RESULT VELK_FAT_Find_Start_r(int handle, const char* folder, const char* pattern,
                                  FAT_FIND_MODE mode, int* find_handle, int16_t* token) {
  return Start(handle, __func__, folder, pattern, mode, find_handle, token);
}
VELK_RESULT VELK_FAT_UTF_Find_Start_r(int handle, const wchar_t* folder, const wchar_t* pattern,
                                      FAT_FIND_MODE mode, int* find_handle, int16_t* token) {
  return Start(handle, __func__, folder, pattern, mode, find_handle, token);
}

VELK_RESULT VELK_FAT_Find_Head(int find_handle) { return VELK_FAT_UTF_Find_Head(find_handle); }
VELK_RESULT VELK_FAT_UTF_Find_Head(int find_handle) {
  return FindResults::Instance().With(find_handle, [](velk_fat_find_result& list) {
    list.position = 0;
    return true;
  });
}

VELK_RESULT VELK_FAT_Find_Next(int find_handle) { return VELK_FAT_UTF_Find_Next(find_handle); }
VELK_RESULT VELK_FAT_UTF_Find_Next(int find_handle) {
  return FindResults::Instance().With(find_handle, [](velk_fat_find_result& list) {
    if (list.position + 1 == list.entries.size()) return false;
    ++list.position;
    return true;
  });
}

VELK_RESULT VELK_FAT_Find_Prev(int find_handle) { return VELK_FAT_UTF_Find_Prev(find_handle); }
VELK_RESULT VELK_FAT_UTF_Find_Prev(int find_handle) {
  return FindResults::Instance().With(find_handle, [](velk_fat_find_result& list) {
    if (list.position == 0) return false;
    --list.position;
    return true;
  });
}

VELK_RESULT VELK_FAT_Find_GetFileInfo(int find_handle, char* name, int name_len, int* file_size) {
  return get_info(find_handle, name, name_len, file_size);
}
VELK_RESULT VELK_FAT_UTF_Find_GetFileInfo(int find_handle, wchar_t* name, int name_len,
                                          int* file_size) {
  return get_info(find_handle, name, name_len, file_size);
}

VELK_RESULT VELK_FAT_Find_Close(int* find_handle) { return VELK_FAT_UTF_Find_Close(find_handle); }
VELK_RESULT VELK_FAT_UTF_Find_Close(int* find_handle) {
  if (find_handle == nullptr || !FindResults::Instance().Remove(*find_handle)) {
    return VELK_INVALID_ARGUMENTS;
  }
  *find_handle = 0;
  return VELK_SUCCESS;
}
