// The data after a message, where they are more than one record: blocks by count and offset,
// records in a row, tables that end early. The steps PutData and GetData of an exchange hand these
// objects to a function of the command:
//
//   .PutData([&](RequestData& data) {
//     param.rx_offset = data.AppendBytes(req->rx, req->rx_count);
//     param.tx_offset = data.AppendBytes(req->tx, req->tx_count);
//   })
//   ...
//   .GetData([&](AnswerData& data) {
//     data.Slice(told.rx_offset, told.rx_count, result->rx);
//     data.Slice(told.tx_offset, told.tx_count, result->tx);
//   })
//
// Neither needs a check after each line: the first failure is the step's result, and what follows
// it does nothing. Counts and offsets may be any numbers, negative ones too.
#pragma once

#include <cstddef>
#include <cstdint>
#include <forward_list>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "Utilities/Records/member_copy.h"
#include "VelkHandle/raw_bytes.h"
#include "velk/types.h"

class Exchange;

// Where values stand in the data: in a struct of the database that begins at an offset.
struct DataPlace {
  DataPlace(const char* struct_name, std::string_view path = {}, std::size_t offset = 0)
      : struct_name(struct_name), path(path), offset(offset) {}
  DataPlace(const char* struct_name, std::size_t offset) : DataPlace(struct_name, {}, offset) {}

  const char* struct_name;
  std::string_view path;
  std::size_t offset;
};

// What both directions have.
class MessageData {
 public:
  VELK_RESULT result() const { return result_; }
  bool ok() const { return result_ == VELK_SUCCESS; }
  // For what the command finds wrong itself.
  void Fail(VELK_RESULT result) {
    if (ok()) result_ = result;
  }
  // That of a struct or union in the target's database; 0, and a failure, when it has none.
  std::size_t SizeOf(const char* struct_name);
  // Whether so many such structs in a row may travel as they are, which is quicker than by names.
  bool KeepsOurLayout(std::string_view struct_name, std::size_t count = 1) const;

 protected:
  MessageData(Exchange& exchange, VELK_RESULT unknown_struct)
      : exchange_(exchange), unknown_struct_(unknown_struct) {}

  Exchange& exchange_;

 private:
  const VELK_RESULT unknown_struct_;
  VELK_RESULT result_ = VELK_SUCCESS;
};

// Empty at first. Fails with VELK_INVALID_ARGUMENTS for a null pointer or a count beyond its array,
// VELK_INTERNAL_DB_ERROR as Exchange::Put does, and the message's `peer_too_long`.
class RequestData : public MessageData {
 public:
  std::uint16_t size() const { return static_cast<std::uint16_t>(bytes_.size()); }
  // A stated length. What is added is zeros.
  void Resize(std::size_t size);

  // By names, into what is there. Of an array only the counted elements need room, and for an empty
  // span the database needs nothing.
  void Put(const DataPlace& place, const Source& source, MemberRules rules = {});

  // These add to the end, and answer the offset at which they began.

  // By names: a record, or each of a span, in a struct of the database's size.
  std::uint16_t Append(const char* struct_name, const Source& records, MemberRules rules = {});
  // As it is.
  std::uint16_t AppendBytes(const RawSource& source);
  template <class Entry, std::size_t kRoom>
  std::uint16_t AppendBytes(const Entry (&entries)[kRoom], std::size_t count) {
    return AppendBytes(Counted(entries, count));
  }

  // The entries that a caller counts. None, and a failure, when the array has fewer.
  template <class Entry, std::size_t kRoom>
  std::span<const Entry> Counted(const Entry (&entries)[kRoom], std::size_t count) {
    return {entries, CheckCount(count, kRoom)};
  }

 private:
  friend Exchange;
  RequestData(Exchange& exchange, std::string* bytes)
      : MessageData(exchange, VELK_INTERNAL_DB_ERROR), bytes_(*bytes) {}
  std::size_t CheckCount(std::size_t count, std::size_t room);
  std::uint16_t Grow(std::size_t count, std::size_t size);

  std::string& bytes_;
};

// Fails with VELK_FAILED for whatever doesn't lie inside the data or the caller's array.
class AnswerData : public MessageData {
 public:
  std::string_view bytes() const { return bytes_; }
  std::size_t size() const { return bytes_.size(); }

  // For data that may end early: from now on they have at least this size, with zeros behind them.
  void PadTo(std::size_t size);

  // These read at once, since what they find tells where the rest is.

  // By names. What isn't read becomes 0. Of an array only the counted elements need be there.
  void Get(const DataPlace& place, const Destination& destination, MemberRules rules = {});
  // The same, but what isn't read stays as it was.
  void Update(const DataPlace& place, const Destination& destination, MemberRules rules = {});
  // As it is; zeros when it isn't there.
  template <class Record>
  Record Peek(std::size_t offset) {
    Record record{};
    if (Holds(offset, 1, sizeof record)) RawDestination(&record).Take(bytes_.substr(offset));
    return record;
  }

  // These check now, and copy when the function has returned and all was good: so no caller gets
  // half a table. They answer the offset behind what they take.

  // By names: so many structs of the database's size in a row, each into an entry of the array or
  // span. `struct_name` and the names in the rules must last until then.
  template <class Entries>
  std::size_t Rows(const char* struct_name, std::size_t offset, std::size_t count,
                   Entries&& entries, MemberRules rules = {}) {
    return TakeRows(struct_name, offset, count, std::span(entries), rules);
  }
  // As they are: so many entries into an array or span.
  template <class Entries>
  std::size_t Slice(std::size_t offset, std::size_t count, Entries&& entries) {
    const std::span room(entries);
    return TakeSlice(offset, count, sizeof room[0], room);
  }
  // The same for one record, which may be Padded.
  std::size_t Slice(std::size_t offset, const RawDestination& record);

  // Only the check: whether so many entries of that size lie at the offset.
  bool Holds(std::size_t offset, std::size_t count, std::size_t size);

 private:
  friend Exchange;
  struct PendingRows {
    const char* struct_name;
    std::size_t offset, count, size;
    Destination entries;
    std::vector<MemberRule> rules;
  };
  struct PendingSlice {
    std::string_view bytes;
    RawDestination destination;
  };

  AnswerData(Exchange& exchange, std::string_view bytes)
      : MessageData(exchange, VELK_FAILED), bytes_(bytes) {}
  std::size_t TakeRows(const char* struct_name, std::size_t offset, std::size_t count,
                       const Destination& entries, MemberRules rules);
  std::size_t TakeSlice(std::size_t offset, std::size_t count, std::size_t size,
                        RawDestination entries);
  bool HasRoom(std::size_t count, std::size_t room, bool is_null);
  void Read(const DataPlace& place, const Values& destination, MemberRules rules);
  VELK_RESULT Finish();

  std::string_view bytes_;
  std::forward_list<std::string> padded_;  // slices may still point into an earlier one
  std::vector<PendingRows> rows_;
  std::vector<PendingSlice> slices_;
};
