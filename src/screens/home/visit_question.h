// Whether to go and look at somebody's base.
#pragma once

#include <string>

namespace vorn {

// Nothing for the user's own.
void AskPlayerVisit(const std::string& name, const std::string& clide);

}  // namespace vorn
