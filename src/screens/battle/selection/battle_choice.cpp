/*
 * Picks from the game data the zones and campaigns that a player may see, and the one to suggest
 * to him. Both forms of GetBattleZones gather candidates and leave filter and order to
 * VisibleInOrder; ComputeFeaturedCampaign likewise starts from GetVisibleCampaigns. The lists hold
 * pointers into the game data and own nothing, so they must not outlive it.
 */
#include "screens/battle/selection/battle_choice.h"

#include <algorithm>
#include <utility>

#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "model/army/squads/player_squads.h"
#include "model/context/model_context.h"
#include "model/profile/player_faction.h"
#include "model/profile/user_profile.h"
#include "model/progress/battle_zone_utils.h"
#include "model/progress/user_campaign.h"
#include "model/requirements/requirements.h"
#include "records/config/combat.h"
#include "records/config/live.h"
#include "sim/battle/setups/setup_queries.h"

namespace vorn {
namespace {

std::vector<const config::BattleZoneTemplate*> VisibleInOrder(
    std::vector<const config::BattleZoneTemplate*> zones, UserProfile& user) {
  std::erase_if(zones, [&](const auto* zone) {
    // Only the requirements for showing are tested, which is why locked zones stay in the list.
    return !Requirements::Eval(zone->showRequirements(), {user});
  });
  // Being stable, the sort keeps zones of equal order as they were gathered: with the orders 2, 1,
  // 1 the two of order 1 come first, in their old sequence.
  std::ranges::stable_sort(zones, {}, &config::BattleZoneTemplate::sortOrder);
  return zones;
}

}  // namespace

bool IsSquadChosenLast(const UserProfile& user) {
  return user.Context().IsFeatureEnabled(ClientFeatureType::RevertBattleZoneAndTroopSelectSwitch);
}

const config::FactionConfig* GetSquadFaction(const UserProfile& user) {
  const TroopShuttle* squad = user.Squads().GetActiveShuttle();
  return squad ? GetFactionFromShuttle(user.Context(), *squad, /*returnProfileFactionIfNull=*/true)
               : user.Faction().Faction();
}

std::vector<const config::BattleZoneTemplate*> GetBattleZones(UserProfile& user) {
  std::vector<const config::BattleZoneTemplate*> zones;
  for (const auto& zone : user.Context().Data().battleZoneConfig) zones.push_back(&zone);
  return VisibleInOrder(std::move(zones), user);
}

std::vector<const config::BattleZoneTemplate*> GetBattleZones(
    UserProfile& user, const liveconfig::PointsEvent& event) {
  std::vector<const config::BattleZoneTemplate*> zones;
  for (const liveconfig::PointsEventBattleZone& each : event.battleZones) {
    const auto* zone = Find(user.Context().Data().eventBattleZoneConfig,
                            [&](const auto& known) { return known.id == each.battleZone; });
    // The event names its zones by id. An id that the game data doesn't know, or an entry without
    // a zone, is passed over, so the result may be shorter than the event's list.
    if (zone && zone->battleZoneConfig) zones.push_back(zone->battleZoneConfig.get());
  }
  return VisibleInOrder(std::move(zones), user);
}

const config::EventBattleZoneTemplate* GetEventZone(const GameData& data,
                                                    const config::BattleZoneTemplate& zone) {
  // Compares addresses, so the zone must be the very object that the game data refers to; a copy
  // of it would not be found.
  return Find(data.eventBattleZoneConfig,
              [&](const auto& each) { return each.battleZoneConfig.get() == &zone; });
}

const config::BattleZoneTemplate* FindSuggestedBattleZone(
    const std::vector<const config::BattleZoneTemplate*>& zones, const UserProfile& user,
    int32_t squadPower) {
  const config::BattleZoneTemplate* suggested = nullptr;
  for (const config::BattleZoneTemplate* zone : zones) {
    // There is no early exit, so the last match wins and not the strongest; the order of the list
    // matters. With powers of 100, 250 and 400, a squad of 300 gets the zone of 250, and a squad
    // of 50 gets null. Equal power is enough.
    if (BattleZoneUtils::GetPower(zone, user) <= static_cast<float>(squadPower)) suggested = zone;
  }
  return suggested;
}

std::vector<const config::CampaignGroup*> GetVisibleCampaigns(UserProfile& user) {
  std::vector<const config::CampaignGroup*> visible;
  for (const config::CampaignGroup& group : user.Context().Data().campaignGroups) {
    // A group without nodes has nothing to play and is left out even if its requirements are met.
    if (!group.campaignNodes.empty() && Requirements::Eval(group.showRequirements(), {user})) {
      visible.push_back(&group);
    }
  }
  std::ranges::stable_sort(visible, {}, &config::CampaignGroup::sortOrder);
  return visible;
}

const config::CampaignGroup* ComputeFeaturedCampaign(UserProfile& user) {
  for (const config::CampaignGroup* group : GetVisibleCampaigns(user)) {
    const PlayerCampaignGroup* played = user.Campaign().FindGroup(group->id);
    // A group that was never begun has no record and counts as not complete. If the first is
    // complete, the second locked and the third open, the third is featured.
    if ((!played || !played->IsComplete()) && Requirements::Eval(group->requirements(), {user})) {
      return group;
    }
  }
  return nullptr;
}

}  // namespace vorn
