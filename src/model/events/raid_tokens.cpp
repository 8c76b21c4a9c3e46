/*
 * Converts the time since the last harvest into raid tokens. The first function only works out
 * what is due and changes nothing; the second books such a result on the profile and the stock.
 */
#include "model/events/raid_tokens.h"

#include "model/context/model_context.h"
#include "model/events/points_event_config.h"
#include "model/profile/regeneration.h"
#include "model/profile/user_profile.h"

namespace vorn {

std::optional<commands::ReqHarvestAllianceRaidTokens> GetRaidTokenHarvest(const UserProfile& user) {
  const PointsEventConfig& events = user.Context().PointsEvents();
  if (!events.GetCurrentRunningPointsEvent() || !events.IsRaidBattle() ||
      !events.DoRaidTokensRegen()) {
    return std::nullopt;
  }
  // Taken in 64 bits, so the difference can't overflow. It is negative when the stock exceeds the
  // cap: a cap of 10 with 12 in stock gives -2.
  const int64_t room = int64_t{events.GetAllianceRaidTokenCap()} -
                       user.resources.Get(config::ResourceType::AllianceRaidToken);
  return GetRegenerated<commands::ReqHarvestAllianceRaidTokens>(
      room, std::chrono::seconds(events.SecondsToRaidTokenRegen()),
      UnixMsToDateTime(user.profileExtra.allianceRaidTokenHarvestTime), user.Context().Now());
}

void ApplyRaidTokenHarvest(UserProfile& user,
                           const commands::ReqHarvestAllianceRaidTokens& harvest) {
  user.profileExtra.allianceRaidTokenHarvestTime = harvest.harvestToTime;
  user.resources.Add(config::ResourceType::AllianceRaidToken, harvest.harvested);
}

}  // namespace vorn
