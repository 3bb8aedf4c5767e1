// A raw pseudo-terminal. Its device keeps its name when the line hangs up and comes back.
#pragma once

#include <string>

class PseudoTerminal {
 public:
  // `device` becomes a link to the terminal; empty for a name that nobody else has.
  explicit PseudoTerminal(std::string device = {});
  ~PseudoTerminal();
  PseudoTerminal(const PseudoTerminal&) = delete;
  PseudoTerminal& operator=(const PseudoTerminal&) = delete;

  const std::string& Device() const { return device_; }

  // The end that is not the device. It does not block; -1 while the line is hung up.
  int Line() const { return line_; }
  // A tool that is killed leaves its exclusive mode behind, and then only root could open the
  // device again. So each simulator ends that mode as soon as it hears from a tool.
  void LetOthersIn() const;

  void HangUp();    // as when the cable is pulled: the device is gone
  void ComeBack();  // plugged in again

 private:
  std::string device_;
  int line_ = -1;
  int keep_open_ = -1;  // without it the line would hang up whenever the device is closed
};
