// The members of requests, confirms and NVRAM records, read and written by name.
//
// A struct of a database lays a buffer out; a path such as "rx[2].level" names a member. Functions
// return 0; or another number, with a line in the trace and with buffers and outputs as they were.
// Any thread may call them.
//
// The plain functions ask the database that lays out messages. Those that take a database ask that
// one: a call on NVRAM records takes the modem's once, since a tool may load another meanwhile.
#pragma once

#include <concepts>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "CommonUtility/handle_trace.h"
#include "MessageDatabase/typed_value.h"
#include "System/file.h"
#include "Utilities/DataLibraryWrapper/velk_db_parser.h"
#include "Utilities/DataLibraryWrapper/velk_dl_handle.h"

class CVelkDlWrapper {
 public:
  // The link outlives the wrapper. Every value is traced when a settings file of the host program
  // asks for it.
  explicit CVelkDlWrapper(const CVelkDlHandle* link,
                          const std::string& program_folder = sys::ProgramFolder());
  // Nothing is traced until the connection's logger is known.
  void SetHandle(const HandleTrace& trace) { trace_ = trace; }

  // What the functions on members return when they fail.
  enum Result {
    kNoDatabase = -1000,
    kBadArguments = 1,
    kNoMember = 2,
    kNotByteArray = 4,
    kNoValueToRead = 5,  // a floating-point number, a struct
    kWrongType = 6,
    kBeyondArrayBuffer = 6,  // of FillMemberBuf and GetMemberBuf
    kBeyondBuffer = 7,
  };

  // Writes a value. Of one that is narrower than the member only its own bytes change. One that is
  // wider is refused, but for enums. With `force` any value is converted to the member's width.
  int FillMemberFieldInternal(char* buffer, unsigned length, const char* path,
                              const char* struct_name, const QBTtype& input,
                              const CVelkDbParser* database, bool force) const;
  // Reads a value as wide as the output is, extended by the member's sign; the output's type then
  // has that sign too. A wider member is refused, or cut with `force`.
  int GetMemberFieldInternal(const char* buffer, unsigned length, const char* path,
                             const char* struct_name, QBTtype* output,
                             const CVelkDbParser* database, bool force) const;
  // The same at an offset that the caller knows. The names only serve the trace.
  int FillMemberFieldByOffsetInternal(char* buffer, unsigned length, unsigned offset,
                                      const char* path, const char* struct_name,
                                      const QBTtype& input) const;
  int GetMemberFieldByOffsetInternal(const char* buffer, unsigned length, unsigned offset,
                                     const char* path, const char* struct_name,
                                     QBTtype* output) const;

  template <std::integral T>
  int FillMemberField(char* buffer, unsigned length, const char* path, const char* struct_name,
                      T value, bool force = false) const {
    return FillMemberFieldInternal(buffer, length, path, struct_name, QBTtype(value),
                                   link_->GetPrimitiveDbParser(), force);
  }
  template <std::integral T>
  int GetMemberField(const char* buffer, unsigned length, const char* path, const char* struct_name,
                     T* value, bool force = false) const {
    QBTtype output(T{0});
    const int result = GetMemberFieldInternal(buffer, length, path, struct_name, &output,
                                              link_->GetPrimitiveDbParser(), force);
    if (result == 0) *value = static_cast<T>(output.AsUInt64());
    return result;
  }
  template <std::integral T>
  int GetMemberFieldByOffset(const char* buffer, unsigned length, unsigned offset, const char* path,
                             const char* struct_name, T* value) const {
    QBTtype output(T{0});
    const int result =
        GetMemberFieldByOffsetInternal(buffer, length, offset, path, struct_name, &output);
    if (result == 0) *value = static_cast<T>(output.AsUInt64());
    return result;
  }

  // The bytes of an array of one dimension. A shorter source leaves the rest of the array as it is,
  // a shorter destination gets what fits.
  int FillMemberBuf(char* buffer, unsigned length, const char* path, const char* struct_name,
                    const char* source, unsigned source_length) const;
  // Without a database, the one that lays out messages.
  int GetMemberBuf(const char* buffer, unsigned length, const char* path, const char* struct_name,
                   char* destination, unsigned destination_length,
                   const CVelkDbParser* database = nullptr) const;

  // What is known of a member; nothing when there is none.
  struct StructMember : DlMember {
    int offset = 0;  // from the start of the struct that the path begins with
  };
  std::optional<StructMember> GetStructMember(const char* struct_name, const char* path) const;
  std::optional<StructMember> GetStructMemberInternal(const char* struct_name, const char* path,
                                                      const CVelkDbParser* database) const;
  // 0 when the database has the member, else 1.
  int CheckIfStructMemberExist(const char* path, const char* struct_name,
                               const CVelkDbParser* database) const;
  // 1 without an output, 2 without the member.
  int QueryMemberField(const char* path, const char* struct_name, unsigned* size, unsigned* offset,
                       const CVelkDbParser* database) const;

  // Sizes, also by the name of a typedef. 1 when there is none; the trace then names the caller.
  int GetStructSize(const char* name, int* size, const char* caller = nullptr) const;
  int GetUnionSize(const char* name, int* size, const char* caller = nullptr) const;
  // Of the header before a message's peer part; -1 when the database has none.
  int GetPeerHeaderLen() const;

  // -1 without the enum, -2 without the enumerator.
  int GetEnumValue(const char* name, const char* enumerator, int* value) const;
  int GetEnumValueInternal(const char* name, const char* enumerator, int* value,
                           const CVelkDbParser* database) const;
  // -2 also when the name and its end don't fit into the buffer.
  int GetEnumNameInternal(const char* name, int value, char* buffer, unsigned size,
                          const CVelkDbParser* database) const;
  // Writes a file that a database carries: the name of an enum's first enumerator. Databases of
  // targets keep such enums apart from those of C.
  int GetEnumFileValue(const char* name, const std::string& path,
                       const CVelkDbParser* database) const;

  // Says in the trace when the source database lacks the struct. Definitions never change.
  int ReplaceStructDef(const CVelkDbParser* target_database, const char* source,
                       const CVelkDbParser* source_database) const;

 private:
  struct Operation {
    const char* name;
    const char* buffer;
  };
  static constexpr Operation kFill = {"FillMemberField", "buf_out"};
  static constexpr Operation kGet = {"GetMemberField", "buf_in"};

  // 0 with a member that has a size, or what the operation returns.
  int FindMember(const Operation& operation, const void* buffer, unsigned length, const char* path,
                 const char* struct_name, const CVelkDbParser* database, const DlMember** member,
                 int* offset) const;
  int FindByteArray(const char* operation, const char* path, const char* struct_name,
                    const CVelkDbParser* database, const DlMember** member, int* offset) const;
  void DumpBuffer(const char* operation, const char* buffer, unsigned length) const;
  int GetSize(const CVelkDbParser* database, edb::AggregateKind kind, const char* name, int* size,
              const char* caller) const;

  const CVelkDlHandle* const link_;
  const bool trace_values_;
  HandleTrace trace_;
};
