// The multi-mode radio's commands up to V5, which read and write the members of the two messages.
#pragma once

#include <string>
#include <string_view>

#include "simulator/phone/mmrf.h"

namespace simulator::mmrf {

using Asked = decltype(modem::FT_MMRF_TEST_REQ::param);
using Told = decltype(modem::FT_MMRF_TEST_CNF::param);

struct Call {
  Phone& phone;
  const Asked& asked;
  std::string_view data;
  Told& told;
  std::string reply = {};  // the data after the answer
};

template <void (*kServe)(Call&)>
void ByPath(Phone& phone, const Message& request, Message* answer) {
  const auto asked = request.As<modem::FT_MMRF_TEST_REQ>();
  auto told = answer->As<modem::FT_MMRF_TEST_CNF>();
  Call call{phone, asked.param, request.Payload(), told.param};
  kServe(call);
  Tell(answer, Raw(told.param), call.reply);
}

template <class Status, std::size_t kRoom>
void AllGood(Status (&statuses)[kRoom]) {
  std::ranges::fill(statuses, 1);
}

// Records of one kind. Each holds its own key, the numbers of its route or band, at an offset.
struct Shelf {
  const char* name;
  std::size_t size;
  std::size_t key_offset = 0, key_size = 0;

  // A shorter record replaces the beginning of the one that is there.
  void Put(Phone& phone, std::string_view key, std::string_view record) const {
    phone.mmrf_data[Place(key)] = Get(phone, key).replace(0, record.size(), record);
  }
  // All records of a request.
  void PutAll(const Call& call, std::size_t record_size) const {
    for (std::size_t at = 0; at < call.data.size(); at += record_size) {
      const std::string record = Part(call.data, at, record_size);
      Put(call.phone, Part(record, key_offset, key_size), record);
    }
  }
  void PutAll(const Call& call) const { PutAll(call, size); }

  // One that was never written has its key and zeros.
  std::string Get(const Phone& phone, std::string_view key) const {
    const auto found = phone.mmrf_data.find(Place(key));
    if (found != phone.mmrf_data.end()) return Part(found->second, 0, size);
    return std::string(size, '\0').replace(key_offset, key_size, key.substr(0, key_size));
  }
  // Answers how many it has added to the reply.
  template <class Key, std::size_t kRoom>
  std::uint8_t GetAll(Call& call, const Key (&keys)[kRoom], std::size_t count) const {
    for (const Key& key : First(keys, count)) call.reply += Get(call.phone, Raw(key));
    return static_cast<std::uint8_t>(First(keys, count).size());
  }

  std::string Place(std::string_view key) const {
    return std::string(name).append(": ").append(key);
  }
};

// For records that begin with band, route and path, or with their band.
template <class Record>
constexpr Shelf ByRoute(const char* name) {
  return {name, sizeof(Record), 2, 4};
}
template <class Record>
constexpr Shelf ByBand(const char* name) {
  return {name, sizeof(Record), 0, 2};
}

// Status 1, no error, and the request again.
template <auto kAsked, auto kTold>
void Echo(Call& call) {
  call.told.*kTold = {1, 0, {call.asked.*kAsked}};
}

// A table is kept under all that its request says.
template <const Shelf& kShelf, auto kAsked, auto kTold>
void SetTable(Call& call) {
  kShelf.Put(call.phone, Raw(call.asked.*kAsked), call.data);
  Echo<kAsked, kTold>(call);
}

template <const Shelf& kShelf, auto kAsked, auto kTold>
void GetTable(Call& call) {
  call.reply = kShelf.Get(call.phone, Raw(call.asked.*kAsked));
  Echo<kAsked, kTold>(call);
}

}  // namespace simulator::mmrf
