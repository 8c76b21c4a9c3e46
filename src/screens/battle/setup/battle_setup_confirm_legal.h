// The rules of whether a squad may go into battle.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>

#include "records/forward.h"

namespace vorn {

class UserProfile;

namespace BattleSetupConfirmLegal {

struct Squad {
  std::span<const config::TroopTemplate* const> troops;
  int32_t numSlots = 0;
  const config::FactionConfig* faction = nullptr;
};

// What the player is told when it may not; nothing when it may.
std::optional<std::string> FindObstacle(const UserProfile& user, const Squad& squad);

// How many more troops the player could put in.
int32_t AvailableSpace(const UserProfile& user, const Squad& squad);

}  // namespace BattleSetupConfirmLegal
}  // namespace vorn
