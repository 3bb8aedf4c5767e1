// A message database as other makers write it: with a key of their own.
#pragma once

#include <string>
#include <utility>

#include "MessageDatabase/compression.h"
#include "MessageDatabase/image_codec.h"
#include "MessageDatabase/rc4.h"

inline std::string ForeignContainer(const edb::DatabaseImage& image, const std::string& key) {
  const std::string body = *EncodeImage(image, {5, 0});
  std::string payload = edb::CompressZlib(body);
  Rc4State state;
  Rc4SetKey(&state, key);
  Rc4Process(&state, payload.size(), payload.data(), payload.data());
  edb::ByteWriter file;
  file.Tag("CATD");
  file(5, 0);
  file.Block(payload);
  file(static_cast<std::uint32_t>(body.size()));
  return std::move(file).bytes();
}
