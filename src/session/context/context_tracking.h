// What reports call a place in the client.
#pragma once

#include <string>

#include "records/forward.h"

namespace vorn {

// Its kind and what matters of it: "DialogTypeContext_SettingsDialog".
std::string GetContextTrackingString(const config::ClientContext& context);

}  // namespace vorn
