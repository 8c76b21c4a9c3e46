#include "model/battle/battle_payments.h"

#include "config/game_data.h"
#include "config/operations/resources.h"
#include "model/army/troops/player_troops.h"
#include "model/context/model_context.h"
#include "model/profile/player_stats.h"
#include "model/profile/user_profile.h"

namespace vorn {

bool AreBattleStonesOn(const GameData& data) {
  return !data.featureFlags || data.featureFlags->battleStones;
}

void ApplyBattlePayment(UserProfile& user, config::BattleType type, const config::Resource* cost) {
  if (type == config::BattleType::BTPvP) user.Stats().AddStat("pvp-start", 1);
  if (type == config::BattleType::BTPointEvent) user.Stats().AddStat("point-event-start", 1);
  if (!HasCost(cost)) return;
  user.resources.Spend(*cost);
  user.Context().events.remindersChanged.Raise();
}

void ApplySkipReturnTime(UserProfile& user, std::string_view troopId,
                         const config::Resource* paid) {
  if (paid) user.resources.Spend(*paid);
  user.Troops().ClearTroopReturnTime(troopId);
}

}  // namespace vorn
