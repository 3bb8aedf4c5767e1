#include "BurnkitLib/host/pause.h"

#include <algorithm>
#include <atomic>

#include "System/wait.h"

namespace burnkit {
namespace {

std::atomic<uint32_t> longest_pause = sys::kForever;
std::atomic<uint32_t> longest_answer = sys::kForever;

}  // namespace

void Pause(uint32_t ms) { sys::Sleep(std::min(ms, longest_pause.load())); }

void LimitPauses(uint32_t ms) { longest_pause = ms; }

uint32_t AnswerTime(uint32_t ms) { return std::min(ms, longest_answer.load()); }

void LimitAnswers(uint32_t ms) { longest_answer = ms; }

}  // namespace burnkit
