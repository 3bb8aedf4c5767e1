#include "simulator/target.h"

#include <algorithm>
#include <chrono>
#include <stdexcept>

#include "simulator/phone/mipc_commands.h"
#include "simulator/traffic_log.h"

namespace simulator {
namespace {

constexpr std::chrono::seconds kPatience{10};

const Exchange& Known(Processor processor, std::uint16_t message) {
  if (const Exchange* const exchange = FindExchange(processor, message)) return *exchange;
  throw std::invalid_argument("No message has the id " + std::to_string(message));
}

}  // namespace

Target::Target(Options options)
    : log_(std::move(options.log)),
      keep_requests_(options.keep_requests),
      stream_(options.flow_control, options.protocol, kC2kChannel),
      wire_(std::move(options.device), [this](std::string_view bytes, bool is_new) {
        if (is_new) stream_.ForgetRest();
        stream_.Read(bytes, [this](const Packet& packet) { Handle(packet); });
      }) {}

// --- What tests ask for

Script Target::On(std::uint16_t message, Code code, Processor processor) {
  return {*this, processor, Known(processor, message), code};
}

void Target::Install(const Key& key, Script::Sequence sequence) {
  const std::lock_guard guard(lock_);
  scripts_[key] = std::move(sequence);
  auto& known = key.processor == Processor::kAp ? phone_.ap.more_commands : phone_.more_commands;
  known.emplace(key.request, key.code);
}

void Target::OnCommand(CommandHandler handler) {
  const std::lock_guard guard(lock_);
  command_handler_ = std::move(handler);
}

void Target::LoseRequest(std::size_t number) {
  const std::lock_guard guard(lock_);
  requests_until_loss_ = number;
}

void Target::SpoilAnswer(std::size_t number, Script::Step step) {
  const std::lock_guard guard(lock_);
  answers_until_fault_ = number;
  fault_ = std::move(step);
}

bool Target::TakeBackFaults() {
  const std::lock_guard guard(lock_);
  fault_ = nullptr;
  return std::exchange(requests_until_loss_, 0) + std::exchange(answers_until_fault_, 0) != 0;
}

Message Target::WaitForRequest(std::uint16_t message, Code code, std::size_t count,
                               Processor processor) {
  const std::uint16_t id = Known(processor, message).request;
  const auto is_meant = [&](const Message& request) {
    return request.processor == processor && request.Id() == id &&
           (!code || request.Code() == *code);
  };
  const auto end = std::chrono::steady_clock::now() + kPatience;
  std::unique_lock guard(lock_);
  std::size_t next = 0;
  do {
    for (; next < requests_.size(); ++next) {
      if (is_meant(requests_[next]) && --count == 0) return requests_[next];
    }
  } while (requested_.wait_until(guard, end) == std::cv_status::no_timeout);
  throw std::runtime_error("The host sent no request " + std::to_string(id));
}

std::vector<Message> Target::Requests() {
  const std::lock_guard guard(lock_);
  return requests_;
}

void Target::ForgetRequests() {
  const std::lock_guard guard(lock_);
  requests_.clear();
}

void Target::Hold() {
  const std::lock_guard guard(lock_);
  if (!held_) held_.emplace();
}

void Target::Release(Order order) {
  const std::lock_guard guard(lock_);
  auto held = std::exchange(held_, std::nullopt).value_or(std::vector<std::pair<Packet, Answer>>{});
  if (order == Order::kReversed) std::ranges::reverse(held);
  for (const auto& [origin, answer] : held) Deliver(origin, answer);
}

void Target::Send(const Message& message) {
  const std::lock_guard guard(lock_);
  Deliver(Last(message.processor), Answer{message});
}

void Target::Trace(std::string text, Processor processor) {
  const std::lock_guard guard(lock_);
  Packet packet = Last(processor);
  packet.content = Packet::kTrace;
  packet.local = std::move(text);
  packet.peer.clear();
  wire_.Send(stream_.Write(packet));
}

void Target::SendC2k(std::string bytes) {
  wire_.Send(stream_.Write(
      {.content = Packet::kTunnel, .tunnel = Tunnel{kC2kChannel}, .local = std::move(bytes)}));
}

void Target::HangUp() { wire_.HangUp(); }
void Target::ComeBack() { wire_.ComeBack(); }

// --- What the host asks for, on the wire's thread

void Target::Handle(const Packet& packet) {
  if (packet.content == Packet::kCommand) {
    HandleCommand(packet);
  } else if (packet.content == Packet::kTunnel) {
    HandleC2k(packet.local);
  } else {
    HandleMessage(packet);
  }
}

void Target::HandleC2k(std::string_view bytes) {
  const std::lock_guard guard(lock_);
  std::string answers = phone_.c2k.Receive(bytes);
  if (!keep_requests_) phone_.c2k.requests.clear();
  if (!answers.empty()) SendC2k(std::move(answers));
}

void Target::HandleCommand(const Packet& command) {
  std::unique_lock guard(lock_);
  CommandHandler handler = command_handler_;
  std::vector<Packet> answers;
  if (!handler && command.protocol == Protocol::kMipc) answers = DoMipcCommand(phone_, command);
  guard.unlock();
  if (handler) answers = handler(command);
  if (log_) log_("> " + Describe(command));
  for (const Packet& answer : answers) {
    if (log_) log_("< " + Describe(answer));
    wire_.Send(stream_.Write(answer));
  }
}

void Target::HandleMessage(const Packet& packet) {
  const Message request{packet.content == Packet::kAp ? Processor::kAp : Processor::kModem,
                        packet.modem, packet.local, packet.peer};
  if (log_) log_("> " + Describe(request));
  std::vector<Answer> answers = MakeAnswers(request);
  for (Answer& answer : answers) Spoil(request, &answer);

  // Whoever has the answer also finds the request, and whoever waited for the request finds its
  // answer held.
  const std::lock_guard guard(lock_);
  Last(request.processor) = packet;
  if (keep_requests_) requests_.push_back(request);
  requested_.notify_all();
  for (const Answer& answer : answers) {
    if (held_) {
      held_->emplace_back(packet, answer);
    } else {
      Deliver(packet, answer);
    }
  }
}

std::vector<Answer> Target::MakeAnswers(const Message& request) {
  std::vector<Answer> answers;
  Script::Answers script;
  {
    const std::lock_guard guard(lock_);
    if (requests_until_loss_ != 0 && --requests_until_loss_ == 0) return {};
    if (auto usual = phone_.Answer(request)) answers.push_back({std::move(*usual)});
    for (Message& further : std::exchange(phone_.further_answers, {})) {
      answers.push_back({std::move(further)});
    }
    auto found = scripts_.find({request.processor, request.Id(), request.Code()});
    if (found == scripts_.end()) found = scripts_.find({request.processor, request.Id(), {}});
    if (found == scripts_.end()) return answers;
    Script::Sequence& sequence = found->second;
    script = sequence.front();
    if (sequence.size() > 1) sequence.erase(sequence.begin());
  }
  answers.resize(script.size(), Answer{EmptyAnswer(request)});
  for (std::size_t i = 0; i < script.size(); ++i) {
    for (const Script::Step& step : script[i]) step(request, answers[i]);
  }
  return answers;
}

void Target::Spoil(const Message& request, Answer* answer) {
  std::unique_lock guard(lock_);
  if (answers_until_fault_ == 0 || --answers_until_fault_ != 0) return;
  const Script::Step fault = std::move(fault_);
  guard.unlock();
  fault(request, *answer);
}

void Target::Deliver(const Packet& origin, const Answer& answer) {
  if (answer.hang_up) wire_.HangUp();
  if (answer.message.local.empty() && answer.message.peer.empty()) return;
  Packet packet = origin;
  if (answer.message.processor == Processor::kAp) packet.content = Packet::kAp;
  packet.local = answer.message.local;
  packet.peer = answer.message.peer;
  packet.damage = answer.damage;
  std::string frame = stream_.Write(packet);
  frame.resize(std::min(frame.size(), answer.frame_size));
  for (int i = 0; i < answer.copies; ++i) {
    if (log_) log_("< " + Describe(answer.message));
    wire_.Send(frame, answer.delay, answer.piece);
  }
}

}  // namespace simulator
