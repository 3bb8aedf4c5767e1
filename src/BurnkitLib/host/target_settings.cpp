#include "BurnkitLib/host/target_settings.h"

#include <charconv>
#include <mutex>

#include "BurnkitLib/host/hex_text.h"
#include "BurnkitLib/host/host_info.h"
#include "BurnkitLib/host/ini_reader.h"
#include "BurnkitLib/host/trace.h"

namespace burnkit {
namespace {

constexpr char kFileName[] = "target.ini";
constexpr size_t kImageKeyLength = 32;

// Stricter than IniReader's numbers: half of a key must not reach a register.
template <class Number>
std::optional<Number> ParseNumber(std::string_view text) {
  const bool is_hex = text.starts_with("0x") || text.starts_with("0X");
  if (is_hex) text.remove_prefix(2);
  Number value = 0;
  const char* const end = text.data() + text.size();
  const auto [stop, error] = std::from_chars(text.data(), end, value, is_hex ? 16 : 10);
  return error == std::errc() && stop == end ? std::optional(value) : std::nullopt;
}

struct Shared {
  std::mutex mutex;
  std::shared_ptr<const TargetSettings> settings;
};
Shared& TheSettings() {
  static Shared& shared = *new Shared;  // outlives the host program's exit handlers
  return shared;
}

}  // namespace

void TraceMissingSetting(const char* key) {
  VelkTrace(TraceKind::kError).Print("%s is not set in %s.", key, kFileName);
}

TargetSettings TargetSettings::Read(const std::string& path) {
  const IniReader ini(path);
  const auto text = [&](const char* key) { return ini.GetValue("Target", key, ""); };
  const auto read_number = [&]<class Number>(Setting<Number>& setting) {
    setting.value = ParseNumber<Number>(text(setting.key));
  };

  TargetSettings settings;
  settings.watchdog_write_key =
      ParseNumber<uint8_t>(text("WatchdogWriteKey")).value_or(settings.watchdog_write_key);
  for (Setting<uint16_t>* word :
       {&settings.software_reset_key, &settings.rtc_power_key1, &settings.rtc_power_key2,
        &settings.rtc_unlock1, &settings.rtc_unlock2, &settings.rtc_latch, &settings.rtc_release}) {
    read_number(*word);
  }
  read_number(settings.preloader_challenge_answer);
  read_number(settings.efuse_unlock_word);
  if (settings.efuse_unlock_word.value == 0u) settings.efuse_unlock_word.value.reset();
  if (const std::string file = text("ImageKeyFile"); !file.empty()) settings.image_key_file = file;
  if (const std::string key = text(settings.image_key.key); key.size() == kImageKeyLength) {
    settings.image_key.value = key;
  }
  settings.aes_initial_value.value = ParseHexBytes<16>(text(settings.aes_initial_value.key));
  return settings;
}

std::shared_ptr<const TargetSettings> TargetSettings::Current() {
  Shared& shared = TheSettings();
  const std::lock_guard lock(shared.mutex);
  if (!shared.settings) {
    shared.settings = std::make_shared<TargetSettings>(Read(ResolveLibraryPath(kFileName)));
  }
  return shared.settings;
}

void TargetSettings::Replace(TargetSettings settings) {
  Shared& shared = TheSettings();
  const std::lock_guard lock(shared.mutex);
  shared.settings = std::make_shared<TargetSettings>(std::move(settings));
}

}  // namespace burnkit
