// What the validator tells its operator of each step that it takes, a line at a time.
#pragma once

#include <fmt/core.h>

#include <chrono>
#include <functional>
#include <string>
#include <utility>

#include "foundation/text/utf8.h"
#include "system/remote_log/date_text.h"

namespace vorn {

struct SystemLog {
  // Gets "2024-03-01T14:34:56.0070000+02:00: message", from any thread. May be empty.
  std::function<void(const std::string&)> sink;

  template <class... Args>
  void operator()(fmt::format_string<Args...> format, Args&&... args) const {
    if (!sink) return;
    const DateTime now = std::chrono::floor<TimeSpan>(std::chrono::system_clock::now());
    const std::string message = fmt::format(format, std::forward<Args>(args)...);
    sink(LocalDateText(now) + ": " + WithoutControlCharacters(message));  // it may quote a request
  }
};

}  // namespace vorn
