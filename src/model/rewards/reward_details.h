// How a reward is shown: its name and description in the player's language, its picture, and how
// many of it there are.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "records/forward.h"

namespace vorn {

class PlayerProfile;

struct RewardDetailObject {
  std::string id;  // in the config, of the thing that is given; empty for resources and chests
  std::string name;
  std::string description;
  int32_t quantity = 0;  // 0 for kinds that aren't counted

  // The picture is the first of these that there is.
  const liveconfig::LiveImage* liveImage = nullptr;
  const config::ScalingSprite* scalingSprite = nullptr;
  std::string spriteId;
};

struct RewardDetailOptions {
  int32_t count = 1;        // of such rewards
  bool forceAmount = true;  // the name of a resource begins with the amount
  // Whose texts and picture a chest has; null: the player's.
  const config::FactionConfig* faction = nullptr;
};

namespace RewardDetailsFactory {
// Nothing for null and, with a warning, for a kind that is never shown.
std::optional<RewardDetailObject> Create(const PlayerProfile& player,
                                         const config::BaseReward* reward,
                                         const RewardDetailOptions& options = {});
}  // namespace RewardDetailsFactory

}  // namespace vorn
