#include "BurnkitLib/security/auth_wrapper.h"

#include <algorithm>
#include <chrono>
#include <cstring>
#include <random>
#include <span>

#include "BurnkitLib/host/target_settings.h"
#include "BurnkitLib/host/trace.h"
#include "burnkit/security.h"

namespace burnkit {
namespace {

constexpr size_t kKeySelector = 15, kModeSelector = 31;
using Half = std::span<uint8_t, 15>;

std::array<Half, 2> Halves(AuthMessage* message) {
  return {Half(message->data(), 15), Half(message->data() + 16, 15)};
}

// Modes 0 and 1 undo each other, mode 2 itself.
void Shuffle(Half half, int mode, int offset) {
  if (mode == 2) {
    for (size_t i = 0; i < half.size() / 2; i += 2) std::swap(half[i], half[i + 1]);
  } else {
    std::ranges::rotate(half, mode == 1 ? half.begin() + offset : half.end() - offset);
  }
}

void Unshuffle(Half half, int mode, int offset) { Shuffle(half, mode == 2 ? 2 : 1 - mode, offset); }

void AddKey(Half half, std::string_view key) {
  for (size_t i = 0; i < half.size(); ++i) half[i] += key[i] + 1;
}

void SubKey(Half half, std::string_view key) {
  for (size_t i = 0; i < half.size(); ++i) half[i] -= key[i] + 1;
}

// Nothing depends on it being hard to guess; the host program's generator is left alone.
uint8_t RandomByte() {
  thread_local std::minstd_rand generator(
      static_cast<uint32_t>(std::chrono::steady_clock::now().time_since_epoch().count()));
  return static_cast<uint8_t>(generator() >> 8);
}

class SecurityLibrary : public Auth_Wrapper {
 public:
  void Auth_Init_Key(std::span<const uint8_t>, std::span<const uint8_t>) override {
    sec_init_key();
    m_has_key = true;
  }
  int Auth_Hash(std::span<const uint8_t>, std::span<uint8_t>) override {
    return HasKey() ? sec_hash() : -1;
  }
  int Auth_Verify(std::span<const uint8_t>, std::span<const uint8_t>) override {
    return HasKey() ? sec_verify() : -1;
  }

 private:
  bool HasKey() const {
    if (!m_has_key) FuncTrace(TraceKind::kError).Print("please check if the key is initialized");
    return m_has_key;
  }

  bool m_has_key = false;
};

}  // namespace

std::unique_ptr<Auth_Wrapper> MakeAuthWrapper() { return std::make_unique<SecurityLibrary>(); }

void Scramble(AuthMessage* message) {
  const int row = (*message)[kKeySelector] & 7, mode = (*message)[kModeSelector] % 3;
  for (const Half half : Halves(message)) {
    AddKey(half, AUTH_KEY_ROWS[row]);
    Shuffle(half, mode, row);
  }
}

void Unscramble(AuthMessage* message) {
  const int row = (*message)[kKeySelector] & 7, mode = (*message)[kModeSelector] % 3;
  for (const Half half : Halves(message)) {
    Unshuffle(half, mode, row);
    SubKey(half, AUTH_KEY_ROWS[row]);
  }
}

bool Auth_Challenge() {
  AuthMessage data, answer;
  std::ranges::generate(data, RandomByte);
  AuthMessage challenge = data;
  Scramble(&challenge);
  sec_auth_challenge(challenge.data(), challenge.size(), answer.data(), answer.size());
  Unscramble(&answer);
  for (const size_t selector : {kKeySelector, kModeSelector}) answer[selector] = data[selector];
  if (answer != data) return false;
  FuncTrace().Print("auth challenged passed!!");
  return true;
}

}  // namespace burnkit

void sec_auth_challenge(const uint8_t* challenge, uint32_t, uint8_t* response,
                        uint32_t response_len) {
  using namespace burnkit;
  AuthMessage message;
  if (!challenge || !response || response_len < message.size()) return;
  std::memmove(response, challenge, response_len);
  std::copy_n(response, message.size(), message.begin());
  Unscramble(&message);
  for (const size_t selector : {kKeySelector, kModeSelector}) message[selector] = RandomByte();
  Scramble(&message);
  std::ranges::copy(message, response);
}

void sec_init_key() {}
int sec_hash() { return -1; }
int sec_verify() { return -1; }
