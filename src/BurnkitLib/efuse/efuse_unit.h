// One step of a blow: fuses, and the value that they shall have.
#pragma once

#include <vector>

#include "BurnkitLib/efuse/efuse_comm.h"

namespace burnkit {

// What follows a unit's own write, and protects its bits. It isn't verified.
enum class EfuseEcc {
  kNone,
  kCopy,        // some bits of another word
  kTrigger,     // a word that is written as it is
  kSecondCopy,  // all the words once more
};

// Verdicts and failures become the result of `comm`.
struct EfuseUnit {
  enum Kind {
    kSmall,  // some bits of a word
    kLarge,  // words in a row
    kIds,    // one word or two, none of them 0
  };
  enum State { kFresh, kBlownPartly, kBlown };

  uint32_t AddressOf(size_t word) const {
    return kind == kIds && word == 1 ? second_address : address + 4 * word;
  }

  // Compares before anything is written, and learns where Write begins.
  State Peek(EfuseComm& comm);
  // Whether a unit that is blown also has the copy that protects it, if there is to be one. An
  // earlier blow may have broken off between the two.
  bool HasCopy(EfuseComm& comm) const;
  void Write(EfuseComm& comm) const;
  void Verify(EfuseComm& comm) const;

  Kind kind;
  uint32_t address;
  std::vector<uint32_t> words;
  uint32_t mask = UINT32_MAX;     // of a small unit's word
  uint32_t second_address = 0;    // of a pair of ids
  bool lacks_copy_alone = false;  // its words are blown, and aren't written again
  size_t first_word = 0;          // those of a large unit before it are as they shall be
  struct {
    EfuseEcc kind = EfuseEcc::kNone;
    uint32_t address = 0, mask = 0, value = 0;
  } ecc = {};
};

using EfuseUnitList = std::vector<EfuseUnit>;

}  // namespace burnkit
