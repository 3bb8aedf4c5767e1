#include <utility>

#include "CommonUtility/HexText.h"
#include "ModemVELK/Platform/modem_databases.h"
#include "ModemVELK/Platform/nvram_callbacks.h"
#include "velk/log.h"
#include "velk/utility.h"

extern const Family kDatabaseKey{
    .name = "database key", .make_state = [](VELK_HANDLE& handle) -> std::unique_ptr<IHandleState> {
      return std::make_unique<DatabaseKey>(&handle);
    }};

bool DatabaseKey::IsNeeded() {
  constexpr unsigned kTimeout = 5000;
  if (need_ != Need::kUnknown) return need_ == Need::kYes;
  std::uint8_t is_on = 0;
  const bool is_told =
      VELK_QueryIfFunctionSupportedByTarget_r(handle_.index(), kTimeout,
                                              "VELK_Util_CheckIfTargetNVSecOn_r") == VELK_SUCCESS &&
      VELK_Util_CheckIfTargetNVSecOn_r(handle_.index(), kTimeout, &is_on) == VELK_SUCCESS;
  const bool is_needed = is_told && is_on;
  need_ = is_needed ? Need::kYes : Need::kNo;
  return is_needed;
}

VELK_RESULT DatabaseKey::RetrieveKey() {
  using Failure = NvramCallbacks::Failure;
  std::string key;
  VELK_RESULT result = VELK_SUCCESS;
  if (const auto failure = NvramCallbacks::Instance().ReadKey(&key)) {
    if (failure == Failure::kLength) result = VELK_NVRAM_KEY_LENGTH_CALLBACK_FAILED;
    if (failure == Failure::kContent) result = VELK_NVRAM_KEY_CALLBACK_FAILED;
  } else {
    result = ReadFromDatabase(&key);
  }
  if (result == VELK_SUCCESS) {
    Keep(std::move(key));
  } else {
    handle_.trace().Error().Print("%s() %s", __func__, VELK_GetErrorString(result));
  }
  return result;
}

// The names of an enum's values carry it, eight bytes each: "..._0x12_0x34...".
VELK_RESULT DatabaseKey::ReadFromDatabase(std::string* key) const {
  constexpr const char* kEnum = "NVRAM_DB_Key_enum_t";
  constexpr std::size_t kLongestKey = 256;
  constexpr std::string_view kMarker = "_0x";
  if (!handle_.link().databases().IsLoaded()) return VELK_NVRAM_DB_NOT_LOADED;
  int count = 0;
  const int found =
      handle_.members().GetEnumValueByNvramDb(kEnum, "NVRAM_DB_KEY_LAST_Enum_Idx", &count);
  if (found != 0) return found == -1 ? VELK_NVRAM_DB_KEY_MISSING : VELK_NVRAM_DB_KEY_INCORRECT;
  for (int index = 0; index < count; ++index) {
    char name[2048];
    if (handle_.members().GetEnumNameByNvramDb(kEnum, index, name, sizeof name) != 0) {
      return VELK_NVRAM_DB_KEY_INCORRECT;
    }
    const std::string_view text = name;
    std::size_t marker = 0;
    for (int byte = 0; byte < 8; ++byte) {
      marker = text.find(kMarker, marker + 1);
      std::uint8_t value;
      if (marker == std::string_view::npos ||
          !ParseHexByte(text.substr(marker + kMarker.size(), 2), &value)) {
        return VELK_NVRAM_DB_KEY_INCORRECT;
      }
      if (key->size() == kLongestKey) return VELK_NVRAM_DB_KEY_TOO_LONG;
      key->push_back(static_cast<char>(value));
    }
  }
  return VELK_SUCCESS;
}

std::string DatabaseKey::Get() const {
  const std::lock_guard guard(lock_);
  return key_;
}

// The old one doesn't stay in memory.
void DatabaseKey::Keep(std::string key) {
  const std::lock_guard guard(lock_);
  volatile char* const old = key_.data();
  for (std::size_t place = 0; place < key_.size(); ++place) old[place] = 0;
  key_ = std::move(key);
}

void DatabaseKey::ResetState() {
  need_ = Need::kUnknown;
  Keep({});
}
