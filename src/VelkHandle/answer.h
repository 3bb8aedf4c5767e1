// An answer of the target, read by the names of its members.
#pragma once

#include <string_view>
#include <utility>

#include "CommonUtility/handle_trace.h"
#include "Utilities/DutCommunication/cb_map.h"
#include "Utilities/Records/member_copy.h"

class CVelkPrimitive;

class Answer {
 public:
  // `message_name` is that of its struct. Trace and layout outlive the answer. Nothing that is read
  // from a secret one goes into the message log.
  Answer(const HandleTrace& trace, const CVelkPrimitive& layout, const char* message_name,
         Confirm confirm, bool is_secret = false)
      : trace_(trace),
        layout_(layout),
        message_name_(message_name),
        confirm_(std::move(confirm)),
        is_secret_(is_secret) {}

  const Confirm& confirm() const { return confirm_; }
  // The data after the message, without their header.
  std::string_view payload() const;
  // The message from its "param" on.
  std::string_view param() const;

  // Reads what is at the path. All of the destination is cleared first, its pointers too: what the
  // message lacks stays 0, and the result is false unless that is to be skipped. A value that
  // doesn't fit always makes it false.
  bool Get(std::string_view path, const Destination& destination, bool skip_unknown = false,
           MemberRules rules = {}) const;
  // The same, but what the message lacks stays as it was.
  bool Update(std::string_view path, const Destination& destination, bool skip_unknown = false,
              MemberRules rules = {}) const;
  // As Get, from the data after the message, which have a struct of their own.
  bool GetPeer(const char* struct_name, std::string_view path, const Destination& destination,
               bool skip_unknown = false, MemberRules rules = {}) const;

 private:
  friend class AnswerData;
  bool Read(const char* struct_name, std::string_view bytes, std::string_view path,
            const Values& destination, bool skip_unknown, MemberRules rules) const;

  const HandleTrace& trace_;
  const CVelkPrimitive& layout_;
  const char* message_name_;
  Confirm confirm_;
  bool is_secret_;
};
