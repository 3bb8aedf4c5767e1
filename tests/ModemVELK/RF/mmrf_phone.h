// A phone for the multi-mode commands from V7 on. Its trace is on, and must know every record.
#pragma once

#include <cstdint>
#include <cstring>
#include <initializer_list>
#include <memory>
#include <string>
#include <vector>

#include "simulator/phone/mmrf.h"
#include "support/radio_test.h"
#include "support/recorded_trace.h"
#include "velk/rf_mmrf.h"

class MmrfPhone : public RadioTest {
 protected:
  MmrfPhone() : RadioTest(kMmrf) {}

  void TearDown() override {
    const std::size_t unknown = Traced().find("Cannot find specified logging structure");
    EXPECT_EQ(unknown, std::string::npos) << traced_.substr(unknown, 120);
    RadioTest::TearDown();
  }

  const std::string& Traced() { return traced_ += trace_.Take(); }
  void ExpectTraced(std::initializer_list<const char*> lines) {
    for (const char* line : lines) EXPECT_NE(Traced().find(line), std::string::npos) << line;
  }

  // The trace stays off.
  template <class Test>
  void WithAndWithoutTheTrace(Test test) {
    test();
    Traced();
    VELK_DebugOff();
    test();
  }

  void Answers(std::uint32_t code, const std::string& param, const std::string& data = "") {
    On(code).Local(16, param).Peer(data);
  }

  // The requests with that code so far.
  std::vector<simulator::Message> Sent(std::uint32_t code) {
    std::vector<simulator::Message> sent = phone_.Requests();
    std::erase_if(sent,
                  [=](auto& request) { return request.Id() != kMmrf || request.Code() != code; });
    return sent;
  }
  std::string LastParam(std::uint32_t code) { return Sent(code).back().local.substr(12); }
  std::string LastData(std::uint32_t code) { return std::string(Sent(code).back().Payload()); }

  template <class Record>
  static std::string Raw(const Record& record) {
    return simulator::mmrf::Raw(record);
  }
  template <class Number>
  static std::string Numbers(std::initializer_list<Number> numbers) {
    return {reinterpret_cast<const char*>(numbers.begin()), numbers.size() * sizeof(Number)};
  }
  static std::string U16(std::initializer_list<std::uint16_t> numbers) { return Numbers(numbers); }
  static std::string U32(std::initializer_list<std::uint32_t> numbers) { return Numbers(numbers); }
  static std::string Zeros(std::size_t size) { return std::string(size, '\0'); }
  // Bytes that don't repeat within a few thousand.
  static std::string Pattern(std::size_t size, int first = 1) {
    std::string bytes(size, '\0');
    for (std::size_t i = 0; i < size; ++i) bytes[i] = static_cast<char>(first + 7 * i + i / 256);
    return bytes;
  }
  template <class Record>
  static void Scramble(Record* record, int first = 1) {
    std::memcpy(record, Pattern(sizeof *record, first).data(), sizeof *record);
  }
  // Zeros, on the heap, where the address sanitizer sees its end.
  template <class Record>
  static std::unique_ptr<Record> New() {
    return std::make_unique<Record>();
  }

 private:
  RecordedTrace trace_;
  std::string traced_;
};
