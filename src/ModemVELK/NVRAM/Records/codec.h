// Turns a caller's record into the bytes of an NVRAM record, and back.
//
// The NVRAM database lays the bytes out, and members find each other by their names. So a codec is
// a constant that says only what differs from record to record; both processors use the same ones.
#pragma once

#include <functional>
#include <optional>
#include <span>
#include <string_view>

#include "ModemVELK/NVRAM/nvram_database.h"
#include "Utilities/Records/member_copy.h"

// An exported call, and the database that it works with.
struct CodecCall {
  int handle;
  const char* function;
  const NvramSource& source = kModemNvram;
};

// What a codec checks and clears before it moves the members.
struct CodecFrame {
  // The buffer is held against the struct's size in the modem's database, on both processors.
  enum Length {
    kAnyLength,
    kWithinRecord,  // a compose needs the whole record; a decompose takes no more than that
    kWholeRecord,   // both need the whole record
  };
  enum Clearing { kClearsRecord, kClearsCheckedRecord, kKeepsRecord };

  const char* struct_name;
  std::string_view root = {};  // the path at which the caller's members lie
  Length length = kAnyLength;
  bool clears_buffer = true;          // in a compose
  Clearing clearing = kClearsRecord;  // in a decompose: before the length is checked, or after it
  bool says_ok = true;
  // A decompose without a database fails as if that lacked the members.
  bool decomposes_unloaded = false;
  // For a record that each band has: how their logical ids begin. The database must know one.
  const char* band_lid = nullptr;
  MemberRules rules = {};
};

// Moves members in the direction of the call, so that one function serves both.
class RecordMover {
 public:
  RecordMover(const NvramDatabase& database, const CodecFrame& frame, std::span<char> bytes,
              bool is_composing, const char* band_lid)
      : database_(database),
        frame_(frame),
        bytes_(bytes),
        is_composing_(is_composing),
        band_lid_(band_lid) {}

  // A failure makes the result VELK_INTERNAL_DB_ERROR; the other members still move.
  void Move(std::string_view path, const Destination& value, MemberRules rules = {});
  // For a member whose failure, told by false, doesn't fail the call.
  bool TryMove(std::string_view path, const Destination& value, MemberRules rules = {});
  // For what a codec finds wrong itself. The first failure counts.
  void Fail(VELK_RESULT result);

  // What older layouts lack: in the codec's struct, or in that of a logical id. The second gives
  // nothing when the database doesn't know the id.
  bool Has(std::string_view path) const;
  std::optional<bool> LidHas(const char* lid, std::string_view path) const;
  const char* band_lid() const { return band_lid_; }  // the first that the database knows

  std::size_t size() const { return bytes_.size(); }  // of the buffer
  bool is_composing() const { return is_composing_; }
  VELK_RESULT result() const { return result_; }
  bool ok() const { return result_ == VELK_SUCCESS; }
  const HandleTrace& trace() const { return database_.trace(); }
  const char* function() const { return database_.function(); }

 private:
  const NvramDatabase& database_;
  const CodecFrame& frame_;
  const std::span<char> bytes_;
  const bool is_composing_;
  const char* const band_lid_;
  VELK_RESULT result_ = VELK_SUCCESS;
};

// The size of a struct. One that the database lacks gives `unknown`.
VELK_RESULT GetRecordLength(const CodecCall& call, const char* struct_name, int* len,
                            VELK_RESULT unknown = VELK_INTERNAL_DB_ERROR);

// What the templates below share. `record` is written only in a decompose, `buf` in a compose.
struct CodecArguments {
  bool is_composing;
  void* record;
  std::size_t record_size;
  char* buf;
  int buf_len;
};
VELK_RESULT RunCodec(const CodecCall& call, const CodecFrame& frame,
                     const CodecArguments& arguments,
                     const std::function<void(RecordMover&)>& move);

template <class Record>
struct Codec {
  CodecFrame frame;
  // For a record whose members don't simply lie at the root. A compose hands it a copy.
  void (*move)(RecordMover& mover, Record& record) = nullptr;

  VELK_RESULT Length(const CodecCall& call, int* len) const {
    return GetRecordLength(call, frame.struct_name, len);
  }
  VELK_RESULT Compose(const CodecCall& call, const Record* record, char* buf, int buf_len) const {
    Record copy = record != nullptr ? *record : Record{};
    return Run(call, true, record != nullptr ? &copy : nullptr, buf, buf_len);
  }
  VELK_RESULT Decompose(const CodecCall& call, Record* record, const char* buf, int buf_len) const {
    return Run(call, false, record, const_cast<char*>(buf), buf_len);
  }

 private:
  VELK_RESULT Run(const CodecCall& call, bool is_composing, Record* record, char* buf,
                  int buf_len) const {
    return RunCodec(
        call, frame, {is_composing, record, sizeof *record, buf, buf_len}, [&](RecordMover& mover) {
          move != nullptr ? move(mover, *record) : mover.Move(frame.root, record, frame.rules);
        });
  }
};
