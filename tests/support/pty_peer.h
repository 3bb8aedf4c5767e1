// The other end of a serial port: a raw pseudo-terminal whose device the code under test opens.
#pragma once

#include <cstddef>
#include <string>
#include <string_view>

#include "simulator/pseudo_terminal.h"

class PtyPeer {
 public:
  // The name stays the same when the line hangs up and comes back.
  const std::string& Device() const { return terminal_.Device(); }

  void Send(std::string_view bytes);

  // What the port has written; less than asked for when no more came in time. Nothing is read in
  // between, so a peer that is left alone blocks its writer after some kilobytes.
  std::string Receive(std::size_t count, int timeout_ms = 5000);
  // Up to the end of the pattern.
  std::string ReceiveUntil(std::string_view pattern, int timeout_ms = 5000);

  void LetOthersIn() { terminal_.LetOthersIn(); }
  void HangUp() { terminal_.HangUp(); }
  void ComeBack() { terminal_.ComeBack(); }

 private:
  template <class Wanted>
  std::string ReceiveWhile(Wanted wanted, int timeout_ms);

  PseudoTerminal terminal_;
};
