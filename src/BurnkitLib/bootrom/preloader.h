// A target whose preloader runs, and asks right after power-on which mode to boot into.
#pragma once

#include <initializer_list>
#include <span>
#include <string>
#include <string_view>

#include "BurnkitLib/host/ports/com_sentry.h"
#include "burnkit/boot_mode.h"

namespace burnkit {

// Lives for one handshake, and has the port that `arg` names for that long.
class PreloaderCmd {
 public:
  explicit PreloaderCmd(const BOOT_ARG& arg) : m_arg(arg) {}
  ~PreloaderCmd();

  STATUS_E BootMode();

 private:
  struct Mode;
  static const Mode kModes[];

  STATUS_E SetPort();
  // Waits for one of the patterns, and passes over everything else.
  STATUS_E ReadPattern(std::initializer_list<std::string_view> patterns, std::string_view* found);
  STATUS_E ReadChallenge(std::span<uint8_t> challenge);
  // Gives `is_done` what has come so far and is unused, after each read.
  template <class IsDone>
  STATUS_E ReadUntil(const IsDone& is_done);
  // `what` is for the log; the bytes aren't.
  STATUS_E WritePattern(std::string_view bytes, const std::string& what);
  STATUS_E Disconnect();

  STATUS_E Confirm(const Mode& mode);
  STATUS_E ConfirmFactory(const Mode& mode);
  STATUS_E ConfirmADVVELK(const Mode& mode);
  STATUS_E ConfirmVELK(const Mode& mode);
  STATUS_E AnswerChallenge();

  const BOOT_ARG& m_arg;
  NewCOMUtil m_com;
  std::string m_unused;
};

// The port of a record, as NewCOMUtil and com_sentry open it.
std::string PortName(const BOOT_ARG& arg);

}  // namespace burnkit
