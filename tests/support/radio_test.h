// A sweep over the commands of one radio, with short forms for the commonest rows.
#pragma once

#include <string>

#include "support/connected_phone.h"
#include "support/sweep.h"

class RadioTest : public ConnectedPhone {
 protected:
  static constexpr std::uint32_t kLong = 10000;  // ms, for what must not end by the time-out
  // The radios' requests.
  static constexpr std::uint16_t kGsm = 0, kWcdma = 67, kLte = 91, kMmrf = 95, kNr = 101;

  explicit RadioTest(std::uint16_t request) : request_(request), sweep_(phone_, request) {}

  // This radio's request, with that code or any.
  simulator::Script On(simulator::Target::Code code = {}) { return phone_.On(request_, code); }
  simulator::Message WaitForRequest(std::uint32_t code, std::size_t count = 1) {
    return phone_.WaitForRequest(request_, code, count);
  }

  // Where the records travel: "param.x" is a member of the message, another name the struct of the
  // data after it. Empty where there is none.
  struct Command {
    std::string function;  // without "_r"
    std::uint32_t code;
    std::string sent = "";
    std::string answered = "";
    bool has_support_row = true;

    operator Sweep::Command() const { return {function, code, has_support_row}; }
  };

  void ExpectSupportRow(const std::string& function, std::uint32_t code,
                        bool has_support_row = true) const {
    sweep_.ExpectSupportRow({function, code, has_support_row});
  }

  template <class Request, class Result, class Call>
  void Exchanges(const Command& command, Call call) {
    sweep_(command, call, At<Request>(true, command.sent), At<Result>(false, command.answered));
  }
  template <class Request, class Call>
  void Sends(const Command& command, Call call) {
    sweep_(command, call, At<Request>(true, command.sent));
  }
  template <class Result, class Call>
  void Gets(const Command& command, Call call) {
    sweep_(command, call, At<Result>(false, command.answered));
  }

  const std::uint16_t request_;
  const Sweep sweep_;

 private:
  template <class Record>
  static Swept<Record> At(bool is_sent, const std::string& place) {
    return place.starts_with("param") ? SweptByNames<Record>(is_sent, "", place)
                                      : SweptByNames<Record>(is_sent, place, "");
  }
};
