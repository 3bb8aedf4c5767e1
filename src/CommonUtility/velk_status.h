// What the library knows and doesn't export. The outcome of a calibration or test step: a code with
// its message, what it happened to, and a detail. Codes below 999 are information, the others
// errors.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// A status as plain data.
struct VelkStatusRecord {
  std::int32_t code;
  std::int32_t kind;
  char message[512];
  const char* detail;
};

class CVelkStatus {
 public:
  enum Kind : std::int32_t { kNone = 0, kInfo = 1, kError = 2 };

  CVelkStatus() = default;
  virtual ~CVelkStatus() = default;

  static constexpr bool IsErrorCode(std::int32_t code) { return code >= 999; }
  static constexpr bool IsInfoCode(std::int32_t code) { return !IsErrorCode(code); }
  static const char* ErrorMessage(std::int32_t code);
  static const char* InfoMessage(std::int32_t code);

  // Names the technology, the calibration item and the calibration mode by their numbers; one that
  // has no name is left out.
  void Describe(std::int32_t category, std::int32_t item, std::int32_t mode);
  // A code of the other kind becomes the undefined one. A null detail keeps the last.
  void SetErrorCode(std::int32_t code, const char* detail);
  void SetInfoCode(std::int32_t code, const char* detail);
  void SetDetail(const char* text);
  void CopyFrom(const VelkStatusRecord& record);

  std::int32_t category() const { return category_; }
  std::int32_t code() const { return code_; }
  std::int32_t kind() const { return kind_; }
  const std::string& description() const { return description_; }
  const std::string& message() const { return message_; }
  const std::string& detail() const { return detail_; }
  std::string FullText() const;  // "message(detail)"

 protected:
  explicit CVelkStatus(Kind kind) : kind_(kind) {}

 private:
  std::int32_t category_ = 0;
  std::int32_t code_ = 0;
  std::int32_t kind_ = kNone;
  std::string description_ = "Undefined Item";
  std::string message_;
  std::string detail_;
};

template <CVelkStatus::Kind kKind, std::int32_t kUndefinedCode,
          void (CVelkStatus::*kSetCode)(std::int32_t, const char*)>
class VelkStatusOfKind : public CVelkStatus {
 public:
  explicit VelkStatusOfKind(std::int32_t code = kUndefinedCode, const char* detail = nullptr)
      : CVelkStatus(kKind) {
    (this->*kSetCode)(code, detail);
  }
  VelkStatusOfKind(std::int32_t code, std::int32_t item, std::int32_t mode, std::int32_t category,
                   const char* detail)
      : VelkStatusOfKind(code, detail) {
    Describe(category, item, mode);
  }
};
using CVelkErrorStatus = VelkStatusOfKind<CVelkStatus::kError, 999, &CVelkStatus::SetErrorCode>;
using CVelkInfoStatus = VelkStatusOfKind<CVelkStatus::kInfo, 0, &CVelkStatus::SetInfoCode>;
