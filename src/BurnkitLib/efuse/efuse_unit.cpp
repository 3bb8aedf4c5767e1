#include "BurnkitLib/efuse/efuse_unit.h"

#include <algorithm>

#include "BurnkitLib/efuse/efuse_log.h"

namespace burnkit {
namespace {

// The bits that the unit owns.
std::vector<uint32_t> ReadOwn(EfuseComm& comm, const EfuseUnit& unit) {
  if (unit.kind == EfuseUnit::kLarge) return comm.ReadCmd32(unit.address, unit.words.size());
  std::vector<uint32_t> found;
  for (size_t i = 0; i < unit.words.size(); ++i) {
    found.push_back(comm.ReadWord(unit.AddressOf(i)) & unit.mask);
  }
  return found;
}

// The first word that has a 1 where the unit has a 0.
std::optional<size_t> FindStrayBit(const EfuseUnit& unit, const std::vector<uint32_t>& found) {
  for (size_t i = 0; i < found.size(); ++i) {
    if (found[i] & ~unit.words[i]) return i;
  }
  return std::nullopt;
}

void WriteEcc(EfuseComm& comm, const EfuseUnit& unit) {
  const auto& [kind, address, mask, value] = unit.ecc;
  if (!comm.ok() || kind == EfuseEcc::kNone) return;
  if (kind == EfuseEcc::kSecondCopy) {
    EfuseFuncTrace().Print("Writing Register[%08x], %zu dwords...", address, unit.words.size());
    return comm.WriteCmd32(address, unit.words);
  }
  EfuseFuncTrace().Print("Writing ECC %s to [%08x] as 0x%08x...",
                         kind == EfuseEcc::kCopy ? "data" : "trigger", address, value);
  if (kind == EfuseEcc::kCopy) return comm.BlowBits(address, value & mask);
  comm.WriteWord(address, value);
}

}  // namespace

EfuseUnit::State EfuseUnit::Peek(EfuseComm& comm) {
  if (!comm.ok()) return kFresh;
  EfuseFuncTrace().Print("Peeking Register[%08x], %zu dwords...", address, words.size());
  const std::vector<uint32_t> found = comm.Agreed([&] { return ReadOwn(comm, *this); });
  if (!comm.ok()) return kFresh;
  if (const std::optional<size_t> i = FindStrayBit(*this, found)) {
    const uint32_t at = AddressOf(*i);
    EfuseFuncTrace(TraceKind::kError)
        .Print("Register[%08x] was blown before (%s =X=> %s) and revert bits [%s]", at,
               comm.Show(at, found[*i]).c_str(), comm.Show(at, words[*i]).c_str(),
               comm.Show(at, found[*i] & ~words[*i]).c_str());
    comm.Fail(S_BROM_EFUSE_VALUE_IS_NOT_ZERO);
    return kFresh;
  }
  const bool is_untouched = std::ranges::count(found, 0u) == std::ssize(found);
  if (found == words && !(kind == kSmall && is_untouched)) {
    EfuseFuncTrace().Print("Register[%08x] has been blown correctly", address);
    return kBlown;
  }
  // Also for a key that begins with a word of zeros, which is no trace of an earlier blow.
  if (is_untouched) {
    EfuseFuncTrace().Print("Register[%08x] hasn't been blown ever :)", address);
    return kFresh;
  }
  if (kind == kLarge) {
    first_word = std::ranges::mismatch(found, words).in1 - found.begin();
    EfuseFuncTrace().Print("Register[%08x]: to re-blow from +%zu", address, 4 * first_word);
    return first_word == 0 ? kFresh : kBlownPartly;
  }
  for (size_t i = 0; i < words.size(); ++i) {
    if (found[i] == 0 || found[i] == words[i]) continue;
    EfuseFuncTrace().Print("Register[%08x] has been blown partly (%s)", AddressOf(i),
                           comm.Show(AddressOf(i), found[i]).c_str());
    return kBlownPartly;
  }
  return kFresh;
}

bool EfuseUnit::HasCopy(EfuseComm& comm) const {
  if (ecc.kind == EfuseEcc::kCopy) {
    const uint32_t copy = ecc.value & ecc.mask;
    return comm.ReadBitsTwice(ecc.address, copy) == copy;
  }
  if (ecc.kind == EfuseEcc::kSecondCopy) {
    return comm.ReadTwice(ecc.address, words.size()) == words;
  }
  return true;
}

void EfuseUnit::Write(EfuseComm& comm) const {
  if (!comm.ok()) return;
  if (lacks_copy_alone) return WriteEcc(comm, *this);
  if (kind == kLarge) {
    EfuseFuncTrace().Print("Writing Register[%08x], %zu dwords...", AddressOf(first_word),
                           words.size() - first_word);
    comm.WriteCmd32(AddressOf(first_word), std::span(words).subspan(first_word));
  }
  for (size_t i = 0; kind != kLarge && i < words.size() && words[i] != 0 && comm.ok(); ++i) {
    const uint32_t at = AddressOf(i);
    EfuseFuncTrace().Print("Writing Register[%08x]: %s", at, comm.Show(at, words[i]).c_str());
    kind == kSmall ? comm.BlowBits(at, words[i]) : comm.WriteWord(at, words[i]);
  }
  WriteEcc(comm, *this);
}

void EfuseUnit::Verify(EfuseComm& comm) const {
  if (!comm.ok() || (kind == kSmall && words[0] == 0)) return;
  const std::vector<uint32_t> found = ReadOwn(comm, *this);
  if (!comm.ok()) return;
  if (found == words) return EfuseFuncTrace().Print("Register[%08x] verify pass", address);
  if (!comm.IsConfirmed(found, [&] { return ReadOwn(comm, *this); })) return;
  const std::optional<size_t> stray = FindStrayBit(*this, found);
  const size_t i = stray.value_or(std::ranges::mismatch(found, words).in1 - found.begin());
  const uint32_t at = AddressOf(i);
  EfuseFuncTrace(TraceKind::kError)
      .Print(stray ? "Register[%08x] verify failed: %s != %s"
                   : "Register[%08x] verify --> partitly blowed: [%s != %s]",
             at, comm.Show(at, found[i]).c_str(), comm.Show(at, words[i]).c_str());
  comm.Fail(stray ? S_BROM_EFUSE_BLOW_ERROR : S_BROM_EFUSE_BLOW_PARTIAL);
}

}  // namespace burnkit
