// A status that a server sent, for a message: it may be a number that this client doesn't know.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace vorn {

template <class Status>
std::string StatusName(Status status) {
  const std::string_view name = Name(status);
  return name.empty() ? std::to_string(static_cast<int64_t>(status)) : std::string(name);
}

}  // namespace vorn
