// What a requirement is checked against.
#pragma once

#include <string>

#include "records/forward.h"

namespace vorn {

class PlayerProfile;
class RequirementWorld;

struct RequirementContext {
  PlayerProfile& profile;
  const config::EntityTemplate* target = nullptr;        // what it is about, such as a new building
  const config::ClientContext* clientContext = nullptr;  // where the player is; null: as it stands
  const config::ShopChestItem* chestItem = nullptr;      // the chest on offer
  const RequirementWorld* world = nullptr;               // who asks; null: the one on the screen
  std::string purpose = {};  // what the player pays for, in his words; empty: what it is about
};

}  // namespace vorn
