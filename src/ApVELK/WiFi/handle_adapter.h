// The adapter of a handle, and the frame of the exports that work with it.
#pragma once

#include <functional>
#include <type_traits>

#include "ApVELK/WiFi/WPDNIC/adapter.h"

// Checks the handle, then `has_arguments`, then that a chip was chosen.
VELK_RESULT WithAdapter(int handle, const char* function, unsigned ms_timeout, bool has_arguments,
                        const std::function<VELK_RESULT(CAdapter&)>& operation);

// The same for an operation whose pointers must all be given.
template <class Operation, class... Arguments>
VELK_RESULT OnAdapter(int handle, const char* function, unsigned ms_timeout, Operation operation,
                      Arguments... arguments) {
  [[maybe_unused]] const auto is_given = []<class Argument>(const Argument& argument) {
    if constexpr (std::is_pointer_v<Argument>) return argument != nullptr;
    return true;
  };
  return WithAdapter(handle, function, ms_timeout, (is_given(arguments) && ...),
                     [&](CAdapter& adapter) { return (adapter.*operation)(arguments...); });
}
