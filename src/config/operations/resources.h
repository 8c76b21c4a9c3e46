// The rules of each type of resource.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "records/config/meta.h"

namespace vorn {

class GameData;

// Null for a type that the config doesn't describe.
const config::ResourceTemplate* GetResourceTemplateByType(const GameData& data,
                                                          config::ResourceType type);

// False for a type that the config doesn't describe.
bool HasCap(const GameData& data, config::ResourceType type);
bool IsShard(const GameData& data, config::ResourceType type);
bool CanBeTransferedFromPremium(const GameData& data, config::ResourceType type);

// A new player's purse.
std::vector<config::Resource> GetSeededResources(const GameData& data);

// The capitals and digits of its id: "AS1" for "AlloyShard1".
std::string GetShortCode(const config::ResourceTemplate& resource);

// Of so many things; at most what a price can be.
config::Resource Multiply(const config::Resource& cost, int32_t count);

inline bool HasCost(const config::Resource* cost) {
  return cost && cost->amount > 0 && cost->type != config::ResourceType::NA;
}

}  // namespace vorn
