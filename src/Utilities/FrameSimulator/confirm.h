// A confirm while it is made up, beside its request. Members are reached by their paths:
//
//   cnf.Local("param.pm").Set({{"power", -480}, {"ok", 1}});
//   cnf.Peer().At("report", i).At("rssi", 0, 1).Set(cnf.Request("param.level").Get());
//
// The first step that fails spoils the confirm. Later ones do nothing, and read 0.
#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <utility>

#include "Utilities/FrameSimulator/confirm_factory.h"
#include "Utilities/Records/values.h"

class SimulatedConfirm {
 public:
  // A place in a struct that lies over some bytes. Don't keep one across MakeData.
  class Member {
   public:
    // One of its members, or an element of that.
    Member At(std::string_view name, std::same_as<int> auto... indices) const {
      Member member = *this;
      member.path_.append(path_.empty() ? "" : ".").append(name);
      ((member.path_ += '[' + std::to_string(indices) + ']'), ...);
      return member;
    }

    // A value takes the member's width, bit for bit.
    void Set(int value) const;
    void Set(std::initializer_list<std::pair<std::string_view, int>> members) const;
    // The beginning of an array: `first`, `first + step` and so on.
    void Fill(int count, int first, int step = 0) const;
    void SetText(std::string_view text) const;
    void SetRecord(const Source& record) const;
    int Get() const;

   private:
    friend SimulatedConfirm;
    Member(SimulatedConfirm* confirm, std::span<char> bytes, const char* struct_name,
           std::string path)
        : confirm_(confirm), bytes_(bytes), struct_name_(struct_name), path_(std::move(path)) {}

    SimulatedConfirm* confirm_;
    std::span<char> bytes_;
    const char* struct_name_;
    std::string path_;
  };

  SimulatedConfirm(const CFtTaskMessageFactory& factory, FtTaskMessage request,
                   std::uint16_t request_id)
      : factory_(factory), request_(std::move(request)), request_id_(request_id) {}

  // All zero but for the headers. The data have the size of a struct or union, if one is named.
  bool ConstructMessageById(std::int16_t token, const char* data_struct);
  void MakeData(std::size_t size);
  void EchoData();  // those of the request, which must have some
  std::size_t SizeOf(const char* struct_name);
  void Fail(std::string step);

  Member Local(std::string path);
  Member Peer() { return Peer(data_struct_); }
  Member Peer(const char* struct_name) { return {this, data(), struct_name, {}}; }
  Member Request(std::string path);
  Member RequestPeer(const char* struct_name) { return {this, Payload(request_), struct_name, {}}; }
  int RequestByte(std::size_t offset);

  // For what travels as it is. The data are without their header.
  std::span<char> local() { return message_.local; }
  std::span<char> data() { return Payload(message_); }

  const std::string& failure() const { return failure_; }  // the step; empty while all is well
  FtTaskMessage message() && { return std::move(message_); }

 private:
  std::span<char> Payload(FtTaskMessage& message) const;

  const CFtTaskMessageFactory& factory_;
  FtTaskMessage request_, message_;
  const std::uint16_t request_id_;
  const char* data_struct_ = nullptr;
  std::string failure_;
};
