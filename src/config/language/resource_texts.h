// What the types of resource are called in the player's language.
#pragma once

#include <cstdint>
#include <string>

#include "records/config/enums.h"

namespace vorn {

std::string GetResourceNameId(config::ResourceType type);  // the key: "resource-gold"
std::string GetResourceDescId(config::ResourceType type);

std::string GetResourceName(config::ResourceType type);
std::string GetResourceString(config::ResourceType type, int32_t amount);  // "1,500 Gold"

}  // namespace vorn
