// Sweeps over the commands of a radio family: each is called with another number in every member
// of its request and answered with another number in every member of its result.
#pragma once

#include <algorithm>
#include <string>
#include <string_view>

#include "VelkHandle/handle_state.h"
#include "support/connected_phone.h"
#include "support/record_values.h"

class RadioTest : public ConnectedPhone {
 protected:
  static constexpr std::uint32_t kLong = 10000;  // ms, for what must not end by the time-out

  explicit RadioTest(std::uint16_t request) : request_(request) {}

  // Where the records travel: "param.x" is a member of the message, another name the struct of the
  // data after it. Empty where there is none.
  struct Command {
    std::string function;  // without "_r"
    std::uint32_t code;
    std::string sent = "";
    std::string answered = "";
  };
  struct None {};

  // The support query asks for that very request, if it knows the function at all.
  void ExpectSupportRow(const std::string& function, std::uint32_t code) const {
    for (const Family* family : Families()) {
      for (const SupportRow& row : family->support) {
        if (row.function != function) continue;
        EXPECT_EQ(row.message_id, request_) << function;
        EXPECT_EQ(row.operation, code) << function;
      }
    }
  }

  // `call` gets pointers to both records; None stands for a missing one.
  template <class Request, class Result, class Call>
  void Exchanges(const Command& command, Call call) {
    SCOPED_TRACE(command.function);
    Request request;
    Result told, result{};
    Fill(&request, 0x11);
    Fill(&told, 0x5B);
    if (!command.answered.empty()) {
      phone_.On(request_, command.code).Do([=](auto&, simulator::Answer& answer) {
        Place(command.answered, told, answer.message);
      });
    }
    const simulator::Message sent = Run(command, [&] { return call(&request, &result); });
    if constexpr (!std::is_same_v<Request, None>) {
      const bool in_message = command.sent.starts_with("param");
      ExpectMembers(in_message ? sent.local : sent.Payload(),
                    in_message ? sent.Name() : command.sent, in_message ? command.sent + "." : "",
                    request);
    }
    if constexpr (!std::is_same_v<Result, None>) {
      EXPECT_EQ(Numbers(result), Numbers(told));
    }
  }

  template <class Request, class Call>
  void Sends(const Command& command, Call call) {
    Exchanges<Request, None>(command, [&](Request* request, None*) { return call(request); });
  }
  template <class Result, class Call>
  void Gets(const Command& command, Call call) {
    Exchanges<None, Result>(command, [&](None*, Result* result) { return call(result); });
  }

  // The same for records whose bytes travel as they are: "param" in the message, "peer" after it.
  template <class Request, class Result, class Call>
  void ExchangesRaw(const Command& command, Call call) {
    SCOPED_TRACE(command.function);
    Request request;
    Result told, result{};
    Scramble(&request, 0x11);
    Scramble(&told, 0x5B);
    if (command.answered == "peer") phone_.On(request_, command.code).Peer(BytesOf(told));
    if (command.answered == "param") {
      phone_.On(request_, command.code).Do([=](auto&, simulator::Answer& answer) {
        answer.message.local.resize(Param(answer.message));
        answer.message.local += BytesOf(told);
      });
    }
    const simulator::Message sent = Run(command, [&] { return call(&request, &result); });
    const std::string param = sent.local.substr(Param(sent));
    EXPECT_EQ(param, command.sent == "param" ? BytesOf(request) : "");
    EXPECT_EQ(sent.Payload(), command.sent == "peer" ? BytesOf(request) : "");
    if constexpr (!std::is_same_v<Result, None>) {
      EXPECT_EQ(BytesOf(result), BytesOf(told));
    }
  }

 private:
  static std::size_t Param(const simulator::Message& message) {
    return simulator::FindPlace(*message.Layout(), "param").offset;
  }
  template <class Record>
  static void Fill(Record* record, std::uint32_t first) {
    if constexpr (!std::is_same_v<Record, None>) FillDistinct(record, first);
  }
  template <class Record>
  static void Scramble(Record* record, unsigned char next) {
    for (std::size_t i = 0; i < sizeof *record; ++i) {
      reinterpret_cast<unsigned char*>(record)[i] = next += 7;
    }
  }
  template <class Result>
  static void Place(const std::string& place, const Result& told, simulator::Message& answer) {
    if constexpr (!std::is_same_v<Result, None>) {
      if (place.starts_with("param")) {
        WriteMembers(&answer.local, answer.Name(), place + ".", told);
      } else {
        std::string payload;
        WriteMembers(&payload, place, "", told);
        answer.SetPayload(payload);
      }
    }
  }

  // The request that a call sends.
  template <class Call>
  simulator::Message Run(const Command& command, Call call) {
    phone_.ForgetRequests();
    EXPECT_EQ(call(), VELK_SUCCESS);
    ExpectSupportRow(command.function, command.code);
    return phone_.WaitForRequest(request_, command.code);
  }

  const std::uint16_t request_;
};
