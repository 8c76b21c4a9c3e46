// One team of the user's collection as its screens show it: how full it is, and its troops in one
// shuttle for each number of stars. All as it was when this was made.
#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <string>

#include "model/army/squads/troop_shuttle.h"
#include "model/collections/collections_troop_groups.h"
#include "records/config/entity.h"

namespace vorn {

class CollectionTeam {
 public:
  CollectionTeam(const UserProfile& user, const config::CollectionsTroopGroup& row);
  CollectionTeam(const CollectionTeam&) = delete;
  CollectionTeam& operator=(const CollectionTeam&) = delete;

  const config::TroopGroup* Group() const { return group_; }  // may be null
  std::string TranslatedName() const;
  const CollectionStat& Stat() const { return stat_; }
  Factions Faction() const { return faction_; }
  bool IsMyFaction() const { return isMyFaction_; }

  // By the number of stars. Each holds the owned troops, then the missing ones.
  const std::map<int32_t, TroopShuttle>& Shuttles() const { return shuttles_; }
  bool IsTroopUnavailable(const config::TroopTemplate* troop) const;

 private:
  void AddShuttle(int32_t stars, const TroopList& troops, const UserProfile& user);

  const config::TroopGroup* group_;
  CollectionStat stat_;
  Factions faction_;
  bool isMyFaction_;
  TroopList missing_;
  std::deque<config::ShuttleTemplate> shuttleTemplates_;  // the shuttles point at them
  std::map<int32_t, TroopShuttle> shuttles_;
};

}  // namespace vorn
