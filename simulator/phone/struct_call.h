// A request to a radio and its answer, for behaviours that work with the structs of both.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "simulator/phone/radio_call.h"

namespace simulator {

template <class Request, class Confirm>
class StructCall {
 public:
  // What the radio keeps goes by its name.
  StructCall(const char* radio, const RadioCall& call)
      : request(call.request.As<Request>()),
        data(call.request.Payload()),
        confirm(call.answer->As<Confirm>()),
        radio_(radio),
        call_(call) {}

  template <class Struct>
  Struct Data(std::size_t offset = 0) const {
    return call_.Data<Struct>(offset);
  }
  template <class Struct>
  void Append(const Struct& values) {
    told += RadioCall::Bytes(values);
  }

  // A calibration table by its kind, and its band or place. Zeros until it is written.
  std::string& Table(const std::string& kind, std::size_t index, std::size_t size = 0) {
    std::string& table = call_.Setting(radio_ + " " + kind, index);
    if (table.empty()) table.resize(size);
    return table;
  }
  template <class Struct>
  void Keep(const char* kind, std::size_t index, const Struct& values) {
    Table(kind, index) = RadioCall::Bytes(values);
  }
  template <class Struct>
  Struct Stored(const char* kind, std::size_t index = 0) {
    return RadioCall::From<Struct>(Table(kind, index));
  }

  // A list runs until somebody has asked for its result once.
  void StartList(std::string_view result) {
    Keep("list runs", 0, true);
    Table("list", 0) = result;
  }
  std::optional<std::string> ListResult() {
    const std::string state = std::exchange(Table("list runs", 0), {});
    if (!state.empty() || Table("list", 0).empty()) return {};
    return Table("list", 0);
  }

  Phone& phone() const { return call_.phone; }

  void Answer() const {
    call_.answer->Assign(confirm);
    if (!told.empty()) call_.answer->SetPayload(told);
  }

  const Request request;
  const std::string_view data;
  Confirm confirm;
  std::string told;  // after the answer

 private:
  const std::string radio_;
  const RadioCall call_;
};

}  // namespace simulator
