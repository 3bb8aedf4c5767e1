#include "ModemVELK/Platform/Connection/database_key.h"

#include "CommonUtility/hex_text.h"
#include "MessageDatabase/rc4.h"
#include "ModemVELK/Platform/Connection/nvram_callbacks.h"
#include "velk/log.h"
#include "velk/utility.h"

extern const Family kDatabaseKey{
    .name = "database key", .make_state = [](VELK_HANDLE& handle) -> std::unique_ptr<IHandleState> {
      return std::make_unique<DatabaseKey>(&handle);
    }};

namespace {

constexpr std::size_t kLongestKey = 256;  // of a database

// A key doesn't stay in memory that is given back.
void Wipe(std::string* key) {
  volatile char* const bytes = key->data();
  for (std::size_t place = 0; place < key->size(); ++place) bytes[place] = 0;
}

}  // namespace

bool DatabaseKey::InternalConnectCheckNvSecurityFeature() {
  constexpr unsigned kTimeout = 5000;
  const HandleTrace& trace = handle_.trace();
  if (need_ == Need::kUnknown) {
    std::uint8_t is_on = 0;
    VELK_RESULT result = VELK_QueryIfFunctionSupportedByTarget_r(
        handle_.index(), kTimeout, "VELK_Util_CheckIfTargetNVSecOn_r");
    if (result == VELK_SUCCESS) {
      result = VELK_Util_CheckIfTargetNVSecOn_r(handle_.index(), kTimeout, &is_on);
      if (result != VELK_SUCCESS) {
        trace.Warning().Print(
            "%s(): VELK_Util_CheckIfTargetNVSecOn_r(): failed!, mr(%d). so take the load without "
            "SEC_ON",
            __func__, result);
      }
    }
    // A question that was broken off is asked again.
    if (result != VELK_CANCELED) need_ = result == VELK_SUCCESS && is_on ? Need::kYes : Need::kNo;
  }
  const Need need = need_;
  trace.Info().Print("%s(): VELK authentication (Feature State: %d, Queried Flag: %d)", __func__,
                     need == Need::kYes, need != Need::kUnknown);
  return need == Need::kYes;
}

VELK_RESULT DatabaseKey::RetrieveKey() {
  const HandleTrace& trace = handle_.trace();
  if (need_ != Need::kYes) {
    trace.Info().Print("%s: Target does not need NVRAM key", __func__);
    return VELK_SUCCESS;
  }
  std::string key;
  key.reserve(kLongestKey);  // growing would leave copies behind
  std::optional<VELK_RESULT> result = ReadFromTool(&key);
  if (!result) result = ReadFromDatabase(&key);
  Keep(result == VELK_SUCCESS ? &key : nullptr, /*has_tried=*/true);
  Wipe(&key);
  if (result == VELK_SUCCESS) {
    trace.Info().Print("VELK_HANDLE::RetrieveKey() OK");
  } else {
    trace.Error().Print("VELK_HANDLE::RetrieveKey() %s", VELK_GetErrorString(*result));
  }
  return *result;
}

// Nothing when the tool has no key to give.
std::optional<VELK_RESULT> DatabaseKey::ReadFromTool(std::string* key) const {
  const auto outcome = NvramCallbacks::Instance().ReadKey(key);
  if (!outcome) return std::nullopt;
  handle_.trace().Info().Print(
      "VELK_HANDLE::RetrieveKey() customized VELK_NVRAM_GetKey: length(%u), return code (%d)",
      outcome->length, outcome->status);
  switch (outcome->failed) {
    case NvramCallbacks::Step::kLength:
      return VELK_NVRAM_KEY_LENGTH_CALLBACK_FAILED;
    case NvramCallbacks::Step::kBuffer:
      return VELK_NVRAM_KEY_BUFFER_ERROR;
    case NvramCallbacks::Step::kContent:
      return VELK_NVRAM_KEY_CALLBACK_FAILED;
    default:
      return VELK_SUCCESS;
  }
}

// The names of an enum's values carry it, eight bytes each: "..._0x12_0x34...".
VELK_RESULT DatabaseKey::ReadFromDatabase(std::string* key) const {
  constexpr const char* kEnum = "NVRAM_DB_Key_enum_t";
  constexpr std::string_view kMarker = "_0x";
  const CVelkDbParser::Pointer database = handle_.link().databases().GetNvramDbParser();
  if (database == nullptr) return VELK_NVRAM_DB_NOT_LOADED;
  const CVelkDlWrapper& members = handle_.members();
  int count = 0;
  const int found =
      members.GetEnumValueInternal(kEnum, "NVRAM_DB_KEY_LAST_Enum_Idx", &count, database.get());
  if (found != 0) return found == -1 ? VELK_NVRAM_DB_KEY_MISSING : VELK_NVRAM_DB_KEY_INCORRECT;
  for (int index = 0; index < count; ++index) {
    char name[2048];
    if (members.GetEnumNameInternal(kEnum, index, name, sizeof name, database.get()) != 0) {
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
  handle_.trace().Info().Print(
      "VELK_HANDLE::RetrieveKey() VELK_NVRAM_GetKey: get key from database (Key length %zu)",
      key->size());
  return VELK_SUCCESS;
}

std::optional<std::string> DatabaseKey::Get() const {
  const std::lock_guard guard(lock_);
  return key_;
}

std::optional<std::string> DatabaseKey::Encipher(std::string_view bytes) {
  if (!has_tried_) RetrieveKey();
  std::string cipher(bytes);
  const std::lock_guard guard(lock_);
  if (!key_) return std::nullopt;
  Rc4State state;
  Rc4SetKey(&state, *key_);
  Rc4Process(&state, cipher.size(), cipher.data(), cipher.data());
  return cipher;
}

void DatabaseKey::Keep(const std::string* key, bool has_tried) {
  const std::lock_guard guard(lock_);
  has_tried_ = has_tried;
  if (key_) {
    handle_.trace().Info().Print("%s(): destroy key context.", __func__);
    Wipe(&*key_);
    key_.reset();
  }
  if (key != nullptr) key_ = *key;
}

void DatabaseKey::InternalClearVelkAuthenticationContext() {
  if (need_.exchange(Need::kUnknown) != Need::kUnknown) {
    handle_.trace().Info().Print("%s(): Reset NV security feature variable", __func__);
  }
  Keep(nullptr, /*has_tried=*/false);
}
