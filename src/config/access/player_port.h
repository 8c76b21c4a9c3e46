// What the config's users must know of the player, who belongs to a layer above. The session fills
// this in; until then there is no player.
#pragma once

#include <functional>
#include <string_view>

#include "records/forward.h"

namespace vorn {

// The key of what event points are called while no event names them.
inline constexpr std::string_view kDefaultPointsName = "default-event-points";

bool IsMetByNobody(const config::RequirementTemplate& requirement);

struct PlayerPort {
  // Whether the player meets a requirement. Nobody meets all but a constant "no".
  std::function<bool(const config::RequirementTemplate&)> passes = IsMetByNobody;

  // Null while there is no player, or one who hasn't chosen.
  std::function<const config::FactionConfig*()> faction = [] { return nullptr; };

  // The key of what the points of his current event are called.
  std::function<std::string_view()> pointsName = [] { return kDefaultPointsName; };

  // Whether a chest with a fixed set of rewards has any left for the player.
  std::function<bool(const config::ShopChestItem&)> chestHasRewards = [](const auto&) {
    return true;
  };

  // Runs the callback once no battle is on, or at once while no player is in the game.
  std::function<void(std::function<void()>)> whenOutOfBattle = [](const auto& callback) {
    callback();
  };
};

}  // namespace vorn
