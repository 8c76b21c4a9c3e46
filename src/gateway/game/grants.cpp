/*
 * Turns config rewards into notifications that wait in the player's account. Grant, GrantChest and
 * OpenChest all go through GrantOne, which completes a reward, stores its notification in
 * openRewards and gives it back to the caller. OpenChest draws from a drop table and, for a box
 * gacha, looks at openRewards before each draw, so what one draw adds bears on the next. The two
 * functions at the end deal with what is given for a troop that the player has already.
 */
#include "gateway/game/grants.h"

#include <algorithm>

#include "config/entities/chests.h"
#include "config/game_data.h"
#include "config/operations/rewards.h"
#include "foundation/collections/drop_table.h"
#include "foundation/collections/lists.h"
#include "foundation/math/rounding.h"
#include "gateway/game/operations/operations.h"
#include "gateway/game/served_player.h"
#include "gateway/game/society/news.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/army/troops/player_troops.h"
#include "model/profile/player_env.h"
#include "model/profile/player_faction.h"
#include "model/rewards/reward_claims.h"
#include "records/record.h"

namespace vorn {
namespace {

using RewardBox = veskel::Box<config::BaseReward>;

commands::NotificationTO GrantOne(ServedPlayer& player, RewardBox reward, RewardSource source) {
  // The weight only matters to the draw in OpenChest; what is granted carries none.
  reward->weight = 0;
  reward->sourceType = source.type;
  reward->sourceId = source.id;
  if (auto* cores = veskel::As<config::PowerCoreReward>(reward.get())) {
    // Each core needs an id of its own. A quantity of 0 still makes one, and a quantity of 3 makes
    // three.
    cores->powerCoreIds.resize(std::max(cores->quantity, 1u));
    for (std::string& id : cores->powerCoreIds) id = player.MakeId("core");
  }

  commands::NotificationTO& notification = player.account.openRewards.emplace_back();
  notification.id = player.MakeId("reward");
  notification.type = commands::NotificationType::Reward;
  notification.timestamp = StampNews(player);
  // The reward shares the notification's id. Its time is when it was earned: an earnedTime of 0
  // gives nowMs, one of 3000 stays 3000.
  notification.reward =
      commands::RewardTO{.id = notification.id,
                         .timestamp = source.earnedTime > 0 ? source.earnedTime : player.nowMs,
                         .rewardTemplate = std::move(reward)};
  // Comes last, so that the links are made in the record that the account keeps.
  veskel::Link(notification, player.Data().Root());
  return notification;
}

// Whether he would have the same troop of both, or the same core.
bool IsSamePrize(const UserProfile& user, const config::BaseReward& a,
                 const config::BaseReward& b) {
  if (const auto* core = veskel::As<config::PowerCoreReward>(&a)) {
    const auto* other = veskel::As<config::PowerCoreReward>(&b);
    return other && other->powerCoreTemplate_id == core->powerCoreTemplate_id;
  }
  // Compares the upgrade paths for the player's own faction, so two rewards that are written
  // differently are the same if they lead to one path.
  if (const auto* troop = veskel::As<config::TroopUnlockReward>(&a)) {
    const auto* other = veskel::As<config::TroopUnlockReward>(&b);
    const config::FactionConfig* faction = user.Faction().Faction();
    return other && GetTroopUpgradePath(*other, faction) == GetTroopUpgradePath(*troop, faction);
  }
  return CanAggregate(&a, &b);
}

// Whether he has that troop or such a core, or it is on its way to him.
bool HasOrAwaits(ServedPlayer& player, const config::BaseReward& drop) {
  // Relies on each open notification having a reward with a template, as GrantOne makes them.
  const auto isAwaited = [&](const commands::NotificationTO& open) {
    return IsSamePrize(player.User(), drop, *open.reward->rewardTemplate);
  };
  if (player.User().Troops().FindDuplicate(drop) || Find(player.account.openRewards, isAwaited)) {
    return true;
  }
  const auto* core = veskel::As<config::PowerCoreReward>(&drop);
  return core && Find(player.User().PowerCores().Cores(), [&](const auto& owned) {
           return owned->Template() == core->powerCoreTemplate();
         });
}

}  // namespace

// Passes over empty boxes, so it may give fewer notifications than there are rewards.
Granted Grant(ServedPlayer& player, RewardList rewards, RewardSource source) {
  Granted granted;
  for (const RewardBox& reward : rewards) {
    if (reward) granted.push_back(GrantOne(player, reward, source));
  }
  return granted;
}

// Gives the chest unopened: nothing is drawn from its table here.
Granted GrantChest(ServedPlayer& player, const config::ClientChestTemplate& chest,
                   RewardSource source) {
  config::ChestReward reward;
  reward.chestId_id = chest.id;
  return {GrantOne(player, reward, source)};
}

Granted OpenChest(ServedPlayer& player, std::string_view chestId) {
  const auto& chest = Known(player.Data().GetClientChestById(chestId), "chest", chestId);
  // The table goes by the kind that the chest has for this player, not by its id. Both lookups
  // come before the first grant, so a failure leaves nothing half given.
  const std::string kind = GetChestDetails(GetQueryEnv(player.User()), chest).chest;
  const auto isOfKind = [&](const gateway::DropTable& table) { return table.chest == kind; };
  const auto& table = Known(Find(player.Service().Own().dropTables, isOfKind), "drop table", kind);

  const RewardSource source{config::RewardSourceType::Chest, chest.id};
  // Granted before the draws, so that a box gacha already counts these as awaited.
  Granted granted = Grant(player, table.always, source);
  QVRandom random = player.MakeRandom();
  // A copy, since drops are struck from it below while the table must stay whole for the next
  // opening.
  std::vector<RewardBox> drops = table.drops;
  for (int32_t i = 0; i < table.draws; ++i) {
    // Repeated before each draw: if the first gives core A, the second chooses among the rest.
    if (IsBoxGacha(&chest)) {
      std::erase_if(drops, [&](const RewardBox& drop) { return HasOrAwaits(player, *drop); });
    }
    // Built anew each time, as the drops may have become fewer. Fractions are cut off: a weight of
    // 2.9 counts as 2.
    const DropTable byWeight(drops,
                             [](const RewardBox& drop) { return TruncateToInt(drop->weight); });
    const RewardBox* drop =
        byWeight.Evaluate([&](int32_t min, int32_t max) { return random.Range(min, max); });
    // A draw may come to nothing; the others still take place.
    if (drop) granted.push_back(GrantOne(player, *drop, source));
  }
  return granted;
}

// A null among the default rewards marks one that is missing. Grant would pass over it silently,
// so this has to be asked beforehand. Without any duplicateRewards it is false.
bool LacksRewardForDuplicate(ServedPlayer& player, const config::BaseReward& reward) {
  const auto& instead = player.Data().duplicateRewards;
  return instead && player.User().Troops().FindDuplicate(reward) &&
         Contains(instead->defaultRewards(), nullptr);
}

// Keeps the source of the reward that it replaces, but counts as earned now.
Granted GrantInPlaceOfDuplicate(ServedPlayer& player, const config::BaseReward& reward) {
  return Grant(player, GetRewardsForDuplicate(player.User(), reward),
               {reward.sourceType, reward.sourceId});
}

}  // namespace vorn
