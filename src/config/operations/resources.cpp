/*
 * Answers questions about a resource type from its template in the config, and does small sums and
 * names for resources. The three flag questions share one lookup by type and test its result for
 * null before they read the flag. Nothing is kept between calls.
 */
#include "config/operations/resources.h"

#include <algorithm>
#include <limits>

#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "records/config/game.h"

namespace vorn {

const config::ResourceTemplate* GetResourceTemplateByType(const GameData& data,
                                                          config::ResourceType type) {
  return Find(data.resourceTemplates,
              [type](const config::ResourceTemplate& resource) { return resource.type == type; });
}

bool HasCap(const GameData& data, config::ResourceType type) {
  const config::ResourceTemplate* resource = GetResourceTemplateByType(data, type);
  return resource && resource->capped;
}

bool IsShard(const GameData& data, config::ResourceType type) {
  const config::ResourceTemplate* resource = GetResourceTemplateByType(data, type);
  return resource && resource->isShard;
}

bool CanBeTransferedFromPremium(const GameData& data, config::ResourceType type) {
  const config::ResourceTemplate* resource = GetResourceTemplateByType(data, type);
  return resource && resource->canBeTransferedFromPremium;
}

std::vector<config::Resource> GetSeededResources(const GameData& data) {
  using config::ResourceType;
  const config::Globals& globals = data.Globals();
  // The raid tokens take their amount from the maximum, so a new player starts with a full set. An
  // entry is listed even when its amount is 0.
  return {
      {ResourceType::Gold, globals.seededGold},
      {ResourceType::Platinum, globals.seededPlatinum},
      {ResourceType::Premium, globals.seededPremium},
      {ResourceType::Stones, globals.seededStones},
      {ResourceType::Honour, globals.seededHonour},
      {ResourceType::Alloy, globals.seededAlloy},
      {ResourceType::Spark, globals.seededSpark},
      {ResourceType::Kelmite, globals.seededKelmite},
      {ResourceType::CombinerSpark1, globals.seededCombinerSpark1},
      {ResourceType::CombinerSpark2, globals.seededCombinerSpark1},
      {ResourceType::CombinerSpark3, globals.seededCombinerSpark1},
      {ResourceType::AllianceRaidToken, globals.maximumRaidTokens},
  };
}

config::Resource Multiply(const config::Resource& cost, int32_t count) {
  constexpr int64_t kMax = std::numeric_limits<int32_t>::max();
  // Both factors have 32 bits, so their 64-bit product can't overflow before it is cut:
  // 2,000,000,000 times 2 is 4,000,000,000 and becomes 2,147,483,647. Without the cut, the cast
  // back could not hold such a number.
  return {cost.type, static_cast<int32_t>(std::min(int64_t{cost.amount} * count, kMax))};
}

std::string GetShortCode(const config::ResourceTemplate& resource) {
  std::string code = resource.id;
  // Plain ASCII ranges, so the locale has no say and an accented capital is dropped like a small
  // letter.
  std::erase_if(code, [](char c) { return !(c >= 'A' && c <= 'Z') && !(c >= '0' && c <= '9'); });
  return code;
}

}  // namespace vorn
