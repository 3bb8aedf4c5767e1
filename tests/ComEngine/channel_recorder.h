// Stands above a channel and keeps what comes from it: data, status codes and log lines.
#pragma once

#include <chrono>
#include <condition_variable>
#include <cstdint>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

#include "ComEngine/channel.h"
#include "ComEngine/com_engine.h"
#include "ComEngine/engine_log.h"

class ChannelRecorder : public DataReceiver {
 public:
  ChannelRecorder() {
    current_ = this;
    EngineLogSetCallback([](const char* text, std::int32_t, std::uint16_t) {
      current_->Add(&current_->log_, std::string(text) + "\n");
    });
  }
  ~ChannelRecorder() override { EngineLogSetCallback(nullptr); }

  void Attach(CommChannel* channel) {
    ChannelStatusCallback callback{[](int code, void* context) {
                                     auto* const self = static_cast<ChannelRecorder*>(context);
                                     self->Add(&self->statuses_, std::to_string(code));
                                   },
                                   this};
    channel->DispatchIoctl(kSetStatusCallback, &callback, nullptr);
    channel->SetReceiver(this);
  }

  // Each waits until the text has appeared and gives all that there is by then.
  std::string WaitForData(std::string_view text) { return WaitFor(data_, text); }
  std::string WaitForStatuses(std::string_view codes) { return WaitFor(statuses_, codes); }
  std::string WaitForLog(std::string_view text) { return WaitFor(log_, text); }

  bool Start() override { return true; }
  void Stop() override {}
  bool Feed(const std::uint8_t* data, std::size_t length) override {
    Add(&data_, {reinterpret_cast<const char*>(data), length});
    return true;
  }
  bool IsFull() const override { return false; }
  bool IsEmpty() const override { return true; }
  void Reset(std::int32_t) override { Add(&data_, "<reset>"); }

 private:
  void Add(std::string* to, std::string_view text) {
    std::lock_guard guard(lock_);
    *to += text;
    added_.notify_all();
  }
  std::string WaitFor(const std::string& in, std::string_view text) {
    std::unique_lock lock(lock_);
    added_.wait_for(lock, std::chrono::seconds(10),
                    [&] { return in.find(text) != std::string::npos; });
    return in;
  }

  static inline ChannelRecorder* current_ = nullptr;
  std::mutex lock_;
  std::condition_variable added_;
  std::string data_;
  std::string statuses_;
  std::string log_;
};
