#include "model/events/raid_tokens.h"

#include <algorithm>

#include "model/context/model_context.h"
#include "model/events/points_event_config.h"
#include "model/profile/user_profile.h"

namespace vorn {

std::optional<commands::ReqHarvestAllianceRaidTokens> GetRaidTokenHarvest(const UserProfile& user) {
  const PointsEventConfig& events = user.Context().PointsEvents();
  if (!events.GetCurrentRunningPointsEvent() || !events.IsRaidBattle()) return std::nullopt;
  const TimeSpan period = std::chrono::seconds(events.SecondsToRaidTokenRegen());
  if (!events.DoRaidTokensRegen() || period <= TimeSpan::zero()) return std::nullopt;

  const int64_t room = int64_t{events.GetAllianceRaidTokenCap()} -
                       user.resources.Get(config::ResourceType::AllianceRaidToken);
  const DateTime last = UnixMsToDateTime(user.profileExtra.allianceRaidTokenHarvestTime);
  const DateTime now = user.Context().Now();
  const int64_t amount = std::min(room, (now - last) / period);
  if (amount < 1) return std::nullopt;
  return commands::ReqHarvestAllianceRaidTokens{
      .harvested = static_cast<int32_t>(amount),
      .harvestToTime = DateTimeToUnixMs(last + amount * period),
      .harvestingAtTime = DateTimeToUnixMs(now)};
}

void ApplyRaidTokenHarvest(UserProfile& user,
                           const commands::ReqHarvestAllianceRaidTokens& harvest) {
  user.profileExtra.allianceRaidTokenHarvestTime = harvest.harvestToTime;
  user.resources.Add(config::ResourceType::AllianceRaidToken, harvest.harvested);
}

}  // namespace vorn
