// What the device link tells an engine about its connection.
#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "ComEngine/frame_callback.h"

// A serial port: which one, and what the system knows about it.
struct ComConnectionConfig {
  std::int32_t port_number = 0;
  std::string name;  // one that begins with "/" is the device itself
  std::string display_name;
  std::string hardware_ids;
  std::string service;
  std::string location;
  std::string manufacturer;
  std::string description;
  std::string driver_provider;
  std::uint64_t driver_version = 0;
  std::uint64_t driver_date = 0;
};

enum class ChannelType : std::uint32_t {
  kSerial = 0,
  kSharedMemory = 1,
  kAutoConnection = 6,
  kReplay = 7,
  kSerialLibrary = 8,  // a serial port behind an optional customised I/O library
  kNone = 9,
};

struct FrameCommConfig {
  std::uint32_t mode = 1;  // 0 one parser, 1 all of them
  std::array<FrameCallback, 7> dhl_callbacks;
  FrameCallback tst_callback;
  FrameCallback mipc_callback;
  bool icd_framing = false;             // 16-byte ICD headers instead of 6-byte MUX headers
  std::uint32_t dhl_header_format = 0;  // 1: 8-byte frame headers
  ChannelType channel_type = ChannelType::kSerial;
  ComConnectionConfig port;
  std::uint32_t flow_control = 0;
  std::uint32_t baud_rate = 2400;
  std::uint32_t read_timeout_ms = 0;
  bool shared_memory = false;
  // Without a queue, frames come on the thread that reads the link: sooner, but the link isn't read
  // while a callback is at work, and the callback mustn't reset or feed the engine.
  bool queued = true;
};
