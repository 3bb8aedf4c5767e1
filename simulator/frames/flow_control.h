// Software flow control keeps three bytes for itself, which data can then only hold escaped.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

namespace simulator {

enum class FlowControl {
  kNone,
  kSoftware,
  kAdvanced,  // with other escapes
  kTst,       // as kSoftware, but the host sends the head of each TST frame as it is
};

std::string EscapeForFlowControl(std::string_view bytes, FlowControl flow_control);

// Reads what the host has written. Once the bytes have run out it gives zeros and remembers that.
class HostBytes {
 public:
  HostBytes(std::string_view bytes, FlowControl flow_control);

  std::uint8_t Next();
  std::uint16_t NextLittle16();
  std::string Next(std::size_t count);

  bool RanOut() const { return ran_out_; }
  std::size_t Used() const { return used_; }

 private:
  std::string_view bytes_;
  FlowControl flow_control_;
  std::size_t plain_ = 0;  // so many bytes at the start are not escaped
  std::size_t used_ = 0;
  bool ran_out_ = false;
};

}  // namespace simulator
