// What the player is offered to fight.
#pragma once

#include <cstdint>
#include <vector>

#include "records/forward.h"

namespace vorn {

class GameData;
class UserProfile;

// ---- His squad ----

// Whether he chooses it after the zone, which is then compared with the strongest one he has.
bool IsSquadChosenLast(const UserProfile& user);
// Whose troops are in the squad that he has chosen; without any, his own faction. May be null.
const config::FactionConfig* GetSquadFaction(const UserProfile& user);

// ---- Against other players ----

// Those that he may see, in their order; also the locked ones.
std::vector<const config::BattleZoneTemplate*> GetBattleZones(UserProfile& user);
// The same, of a points event.
std::vector<const config::BattleZoneTemplate*> GetBattleZones(UserProfile& user,
                                                              const liveconfig::PointsEvent& event);
// What a zone pays in the event that it belongs to. Null if it is in none.
const config::EventBattleZoneTemplate* GetEventZone(const GameData& data,
                                                    const config::BattleZoneTemplate& zone);
// The last one that a squad of this power can match. Null when there is none.
const config::BattleZoneTemplate* FindSuggestedBattleZone(
    const std::vector<const config::BattleZoneTemplate*>& zones, const UserProfile& user,
    int32_t squadPower);

// ---- Campaigns ----

// Those that he may see, in their order; also what he has completed, and what is locked.
std::vector<const config::CampaignGroup*> GetVisibleCampaigns(UserProfile& user);
// The first of them that he can go on with. Null when there is none.
const config::CampaignGroup* ComputeFeaturedCampaign(UserProfile& user);

}  // namespace vorn
