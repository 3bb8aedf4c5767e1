#include "MessageDatabase/plain_container.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <mutex>
#include <utility>

#include "MessageDatabase/compression.h"
#include "MessageDatabase/image_codec.h"
#include "MessageDatabase/rc4.h"

namespace edb {
namespace {

constexpr std::size_t kKeySize = 256;
constexpr int kFirstWithPayload = 5;  // older versions hold the body as it is

// Ours hides nothing: the program that reads a database brings it along. It keeps the form.
constexpr auto kOwnKey = [] {
  std::array<char, kKeySize> key{};
  for (std::size_t i = 0; i < key.size(); ++i) key[i] = static_cast<char>(i * 197 + 91);
  return key;
}();

struct MakerKey {
  std::mutex lock;
  std::string key;
};
// Never destroyed: a thread may still open a database while the program exits.
MakerKey& TheMakerKey() {
  static MakerKey& key = *new MakerKey;
  return key;
}

std::string Cipher(std::string_view payload, std::string_view key) {
  std::string result(payload.size(), '\0');
  Rc4State state;
  Rc4SetKey(&state, key);
  Rc4Process(&state, payload.size(), result.data(), payload.data());
  return result;
}

bool LooksLikeZlib(std::string_view data) {
  return data.size() >= 2 && (data[0] & 0x0F) == 8 &&
         (static_cast<std::uint8_t>(data[0]) * 256 + static_cast<std::uint8_t>(data[1])) % 31 == 0;
}

std::optional<std::string> DecodePayload(std::string_view payload, std::size_t body_size) {
  std::unique_lock<std::mutex> lock(TheMakerKey().lock);
  const std::string keys[] = {TheMakerKey().key, {kOwnKey.data(), kOwnKey.size()}};
  lock.unlock();
  for (const std::string& key : keys) {
    if (key.empty() || !LooksLikeZlib(Cipher(payload.substr(0, 2), key))) continue;
    if (auto body = DecompressZlib(Cipher(payload, key), body_size)) return body;
  }
  return std::nullopt;
}

bool IsKnownVersion(FormatVersion version) {
  return version.major < 7 || (version.major == 7 && version.minor < 2);
}

}  // namespace

bool SetPayloadKey(std::string_view key) {
  if (!key.empty() && key.size() != kKeySize) return false;
  const std::lock_guard<std::mutex> lock(TheMakerKey().lock);
  TheMakerKey().key = key;
  return true;
}

std::optional<DatabaseImage> ReadPlainImage(std::string_view bytes) {
  ByteReader header(bytes);
  FormatVersion version;
  const bool is_database = header.Tag("CATD");
  header(version.major, version.minor);
  if (!is_database || !header.ok() || !IsKnownVersion(version)) return std::nullopt;
  if (version.major < kFirstWithPayload) {
    return DecodeImage(bytes.substr(header.position()), version);
  }
  const std::string_view payload = header.Take(header.Number<std::uint32_t>());
  const auto body_size = header.Number<std::uint32_t>();
  if (!header.ok()) return std::nullopt;
  const auto body = DecodePayload(payload, body_size);
  return body ? DecodeImage(*body, version) : std::nullopt;
}

std::optional<std::string> WritePlainImage(const DatabaseImage& image) {
  FormatVersion version = image.version;
  version.major = std::max(version.major, kFirstWithPayload);
  const auto body = EncodeImage(image, version);
  if (!body || body->size() > kMaxInflatedSize) return std::nullopt;
  ByteWriter file;
  file.Tag("CATD");
  file(version.major, version.minor);
  file.Block(Cipher(CompressZlib(*body), {kOwnKey.data(), kOwnKey.size()}));
  file(static_cast<std::uint32_t>(body->size()));
  return std::move(file).bytes();
}

}  // namespace edb
