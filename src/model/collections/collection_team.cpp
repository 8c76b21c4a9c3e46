/*
 * Builds a snapshot of one collection team in its constructor: the figure, the faction and one
 * shuttle for each star rating. Owned troops are sorted into star buckets first, missing ones are
 * appended after them, and AddShuttle turns each bucket into a shuttle. The later queries just
 * read what was stored then.
 */
#include "model/collections/collection_team.h"

#include "config/entities/troops.h"
#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/text/lang.h"
#include "model/profile/player_faction.h"
#include "model/profile/user_profile.h"

namespace vorn {

CollectionTeam::CollectionTeam(const UserProfile& user, const config::CollectionsTroopGroup& row)
    : group_(row.troopGroup()) {
  const CollectionsTroopGroups groups(user);
  stat_ = groups.GetStat(row);
  faction_ = groups.GetFactionFromTroopGroup(row);
  isMyFaction_ = faction_ == ResolveFaction(user.Faction().Faction());

  std::map<int32_t, TroopList> byStars;
  for (const config::TroopTemplate* troop : groups.TroopsOwnedInGroup(group_)) {
    byStars[GetStarRating(troop)].push_back(troop);
  }
  for (const config::TroopTemplate* troop : groups.TroopsUnownedInGroup(group_)) {
    // Owned and already added troops are both in this bucket, so an identity owned at one level is
    // not listed again as missing at the same star rating.
    TroopList& troops = byStars[GetStarRating(troop)];
    const bool ownsAnotherLevel = Find(troops, [troop](const config::TroopTemplate* owned) {
      return GetTroopIdentity(owned) == GetTroopIdentity(troop);
    });
    if (ownsAnotherLevel) continue;
    troops.push_back(troop);
    missing_.push_back(troop);
  }
  for (const auto& [stars, troops] : byStars) AddShuttle(stars, troops, user);
}

void CollectionTeam::AddShuttle(int32_t stars, const TroopList& troops, const UserProfile& user) {
  // A deque leaves earlier records in place as it grows, so the pointer handed to each shuttle
  // stays valid.
  config::ShuttleTemplate& record = shuttleTemplates_.emplace_back();
  record.name = group_->name;
  record.numSlots = static_cast<int32_t>(troops.size());
  TroopShuttle& shuttle = shuttles_.try_emplace(stars, &record).first->second;
  for (const config::TroopTemplate* troop : troops) shuttle.AddTroop(*troop, &user);
}

std::string CollectionTeam::TranslatedName() const {
  return group_ ? Lang::Tran(group_->name) : std::string();
}

bool CollectionTeam::IsTroopUnavailable(const config::TroopTemplate* troop) const {
  return Contains(missing_, troop);
}

}  // namespace vorn
