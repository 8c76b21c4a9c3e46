// Requirements on how far the player has come: quests, contests, campaigns, and the chests that are
// owned or still worth buying.
#pragma once

#include <string>

#include "model/requirements/predicate_cache.h"

namespace vorn {

class UserProfile;

// Hands over a maker for each kind of requirement that this file knows.
void RegisterProgressPredicates(const PredicateCache::AddMaker& add);

// Whose quests, boosts and chests count. Other players' profiles have none: then it is the player
// at this device, or null.
UserProfile* UserFor(const PlayerProfile& profile);

// Whether the chest on offer can still give the player something new, also when those are counted
// that wait to be opened. Only chests with a finite set of rewards ever run out.
bool HasRewardsLeft(const UserProfile& user, const config::ShopChestItem& offer);
// What the player reads of one that has run out; `name` is the chest's.
std::string ExplainEmptyChest(const config::ClientChestTemplate& chest, const std::string& name);

}  // namespace vorn
