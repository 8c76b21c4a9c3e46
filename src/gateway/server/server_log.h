// The log channel of logins, refusals and failures. No secret is ever written to it.
#pragma once

#include <string_view>

#include "foundation/logging/logger.h"

namespace vorn {

inline constexpr std::string_view kServerLog = "server";

}  // namespace vorn
