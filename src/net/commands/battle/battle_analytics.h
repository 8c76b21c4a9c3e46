// What the analytics services are told when one of the user's battles starts and ends.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "model/context/analytics.h"
#include "records/forward.h"

namespace vorn {

class AuditedWorldSetup;
class PlayerCampaignNode;
class PVPWorldSetup;
class TileWorld;
class UserProfile;
struct SettledAttack;

// ---- Against a player ----

void TrackPvPStart(const PVPWorldSetup& setup, const std::string& battleZoneId);

// Made before the battle is settled, since it reports how things stood until then.
class PvPEndAnalytics {
 public:
  PvPEndAnalytics(const TileWorld& world, int32_t castleLevel);
  void Track(const SettledAttack& attack) const;

 private:
  void TrackCollected(const model::BattleResultTO& result, std::string_view type,
                      int64_t amount) const;
  void TrackOutcome(const model::BattleResultTO& result) const;
  AnalyticsParameters DescribeBattle(const model::BattleResultTO& result) const;

  const TileWorld& world_;
  const PVPWorldSetup& setup_;
  UserProfile& user_;
  const int32_t castleLevel_;
  const int32_t streakBefore_;
  const std::string contestType_;
};

// ---- In a campaign ----

void TrackCampaignStart(const PlayerCampaignNode& node);
void TrackCampaignEnd(const TileWorld& world, const PlayerCampaignNode& node);

// ---- Parts, which raids use too ----

// Names the visible points event, for a battle of such an event and for a raid.
void AddPointsEventParameters(AnalyticsParameters& parameters, const AuditedWorldSetup& setup);

// The guards of his outposts, as "[a, b]". The player may be null.
std::string GetDefenderTroopsStringFromPlayerTO(const model::PlayerTO* player);

}  // namespace vorn
