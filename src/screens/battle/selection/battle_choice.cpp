#include "screens/battle/selection/battle_choice.h"

#include <algorithm>

#include "config/entities/factions.h"
#include "config/game_data.h"
#include "model/army/squads/player_squads.h"
#include "model/context/model_context.h"
#include "model/profile/player_faction.h"
#include "model/profile/user_profile.h"
#include "model/progress/battle_zone_utils.h"
#include "model/progress/user_campaign.h"
#include "model/requirements/requirements.h"

namespace vorn {

bool IsSquadChosenLast(const UserProfile& user) {
  return user.Context().IsFeatureEnabled(ClientFeatureType::RevertBattleZoneAndTroopSelectSwitch);
}

const config::FactionConfig* GetSquadFaction(const UserProfile& user) {
  const TroopShuttle* squad = user.Squads().GetActiveShuttle();
  const config::FactionConfig* faction = squad ? squad->FactionConfig() : nullptr;
  return faction ? faction : user.Faction().Faction();
}

std::vector<const config::BattleZoneTemplate*> GetBattleZones(UserProfile& user) {
  std::vector<const config::BattleZoneTemplate*> visible;
  for (const config::BattleZoneTemplate& zone : user.Context().Data().battleZoneConfig) {
    if (Requirements::Eval(zone.showRequirements(), {user})) visible.push_back(&zone);
  }
  std::ranges::stable_sort(visible, {}, &config::BattleZoneTemplate::sortOrder);
  return visible;
}

const config::BattleZoneTemplate* FindSuggestedBattleZone(
    const std::vector<const config::BattleZoneTemplate*>& zones, const UserProfile& user,
    int32_t squadPower) {
  const config::BattleZoneTemplate* suggested = nullptr;
  for (const config::BattleZoneTemplate* zone : zones) {
    if (BattleZoneUtils::GetPower(zone, user) <= static_cast<float>(squadPower)) suggested = zone;
  }
  return suggested;
}

std::vector<const config::CampaignGroup*> GetVisibleCampaigns(UserProfile& user) {
  std::vector<const config::CampaignGroup*> visible;
  for (const config::CampaignGroup& group : user.Context().Data().campaignGroups) {
    if (!group.campaignNodes.empty() && Requirements::Eval(group.showRequirements(), {user})) {
      visible.push_back(&group);
    }
  }
  std::ranges::stable_sort(visible, {}, &config::CampaignGroup::sortOrder);
  return visible;
}

const config::ScalingSprite* GetPicture(const config::CampaignGroup& campaign,
                                        const UserProfile& user) {
  const auto* ofFaction = Resolve(campaign.uiImageByFaction, user.Faction().Faction());
  return ofFaction ? ofFaction : campaign.uiImage();
}

const config::CampaignGroup* ComputeFeaturedCampaign(UserProfile& user) {
  for (const config::CampaignGroup* group : GetVisibleCampaigns(user)) {
    const PlayerCampaignGroup* played = user.Campaign().FindGroup(group->id);
    if ((!played || !played->IsComplete()) && Requirements::Eval(group->requirements(), {user})) {
      return group;
    }
  }
  return nullptr;
}

}  // namespace vorn
