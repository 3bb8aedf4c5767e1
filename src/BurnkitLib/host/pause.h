// The pauses that a target, a driver or the power supply needs, and how long an answer may take.
#pragma once

#include <cstdint>

namespace burnkit {

void Pause(uint32_t ms);

// Simulated targets need none: no pause takes longer than this from now on, in any thread.
void LimitPauses(uint32_t ms);

// How long to wait for an answer that may take `ms`: just that, unless LimitAnswers says less.
uint32_t AnswerTime(uint32_t ms);

// Simulated targets answer soon or never: nobody waits longer for an answer from now on, in any
// thread.
void LimitAnswers(uint32_t ms);

}  // namespace burnkit
