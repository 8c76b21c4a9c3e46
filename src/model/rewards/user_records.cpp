/*
 * Applies rewards to the player and keeps his recent battles. Both ApplyRewards and Grant lead
 * through ApplyReward to Apply, which picks the effect by the reward's type; listeners hear of it
 * through rewardApplied or rewardLeftOut. Currency that doesn't fit goes to the inventory unless
 * the caller gives it up. The battle part records defences without repeats and picks at most one
 * to replay, comparing its time with that of the last check and with the time shown last, which is
 * kept among the roosters.
 */
#include "model/rewards/user_records.h"

#include <algorithm>
#include <chrono>
#include <utility>

#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "model/alliance/alliance.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/army/troops/player_troops.h"
#include "model/context/model_context.h"
#include "model/context/player_actions.h"
#include "model/context/player_ui.h"
#include "model/events/points_event_config.h"
#include "model/profile/player_info.h"
#include "model/profile/user_profile.h"
#include "model/profile/user_rooster_data.h"
#include "model/requirements/requirements.h"
#include "model/rewards/user_boosts.h"
#include "model/rewards/user_inventory.h"
#include "records/record.h"

namespace vorn {

using config::ResourceType;
using veskel::As;

// The queue takes a reference to the user, so the profile must already have one.
UserRecords::UserRecords(PlayerProfile& profile)
    : PlayerComponent(profile), rewardQueue(*profile.User()) {}

void UserRecords::PopulateFromTO(const model::PlayerTO& to) {
  lastPollTime = to.profile->lastPollTime;
  lastDefenceCheckTime_ = to.profile->previousOnlineTime;
  battleStreak = to.profile->battleStage;
}

void UserRecords::PopulateToTO(model::PlayerTO& to) const {
  model::ProfileTO& profile = to.profile.Ensure();
  profile.lastPollTime = lastPollTime;
  profile.battleStage = battleStreak;
}

// ---- Rewards ----

RewardResults UserRecords::ApplyReward(const config::BaseReward& reward, Surplus surplus) {
  const RewardResults results = Apply(reward, surplus);
  // The event comes after the effect, so listeners find the player's new state.
  if (results.applied) rewardApplied.Raise(reward);
  return results;
}

std::vector<veskel::Box<config::BaseReward>> UserRecords::ApplyRewards(
    const std::vector<veskel::Box<config::BaseReward>>& rewards, const RewardOrigin& origin) {
  std::vector<veskel::Box<config::BaseReward>> applied;
  for (const auto& reward : rewards) {
    // Null entries are dropped silently: they appear in neither the result nor the event.
    if (!reward) continue;
    if (ApplyReward(*reward).applied) {
      applied.push_back(reward);
    } else {
      rewardLeftOut.Raise(reward, origin);
    }
  }
  return applied;
}

void UserRecords::Grant(const std::vector<veskel::Box<config::BaseReward>>& rewards,
                        const RewardOrigin& origin) {
  std::vector<veskel::Box<config::BaseReward>> others = rewards, duplicates;
  // Duplicates are picked out before anything is applied, or a troop that this batch unlocks could
  // pass for one he had before. A null stays among the others, where ApplyRewards skips it.
  std::erase_if(others, [&](const veskel::Box<config::BaseReward>& reward) {
    const bool isDuplicate = reward && Profile().Troops().FindDuplicate(*reward);
    if (isDuplicate) duplicates.push_back(reward);
    return isDuplicate;
  });
  rewardQueue.EnqueueNoClaim(ApplyRewards(others, origin), ApplyRewards(duplicates, origin));
  for (const auto& duplicate : duplicates) rewardLeftOut.Raise(duplicate, origin);
}

RewardResults UserRecords::Apply(const config::BaseReward& reward, Surplus surplus) {
  StoredResources& resources = Profile().resources;

  if (const auto* currency = As<config::CurrencyReward>(&reward)) {
    if (currency->resource) ApplyCurrencyReward(*currency->resource, surplus);
    // Applied even if the stores were full: the surplus has then been kept in the inventory or
    // given up.
    return {currency->resource.get() != nullptr};
  }
  if (const auto* booster = As<config::BattleBoosterReward>(&reward)) {
    User()->Boosts().AddBoost(booster->boost_id, booster->quantity);
    return {true};
  }
  if (const auto* league = As<config::LeagueLevelReward>(&reward)) {
    Profile().Info().leagueLevel = league->level;
    return {true};
  }
  if (const auto* building = As<config::BuildingReward>(&reward)) {
    return ApplyBuildingReward(*building);
  }
  if (As<config::ChestReward>(&reward)) return {false};
  if (const auto* nameChange = As<config::PlayerNameChangeReward>(&reward)) {
    Profile().profileExtra.nameChangesAvailable += nameChange->changes;
    return {true};
  }
  if (As<config::TroopSparkReward>(&reward)) {
    Logger::WarnCh(LogChannels::Reward, "Troop Spark Reward is deprecated", veskel::ToJson(reward));
    return {true};
  }
  if (const auto* troopXp = As<config::AdminTroopXpReward>(&reward)) {
    return {Profile().Troops().AddXpTroopXpReward(*troopXp)};
  }
  if (const auto* playerXp = As<config::PlayerXPReward>(&reward)) {
    resources.Add(ResourceType::PlayerXp, playerXp->xp);
    return {true};
  }
  if (As<config::RefillStonesReward>(&reward)) {
    const int32_t cap = resources.GetCap(ResourceType::Stones, true);
    // Stones above the cap stay: with a cap of 100, 40 become 100 but 120 remain 120.
    if (resources.Get(ResourceType::Stones) < cap) resources.Set(ResourceType::Stones, cap);
    return {true};
  }
  if (const auto* troop = As<config::TroopUnlockReward>(&reward)) {
    return {Profile().Troops().UnlockTroop(*troop)};
  }
  if (const auto* core = As<config::PowerCoreReward>(&reward)) {
    if (core->powerCoreIds.empty()) return {false};  // the server makes them, and sends the reward
    return {Profile().PowerCores().AddCore(*core)};
  }
  if (const auto* playerSwitch = As<config::SwitchReward>(&reward)) {
    Profile().Info().SetSwitch(playerSwitch->playerSwitch_id, true, /*sendToServer=*/false);
    return {true};
  }
  Logger::WarnCh(LogChannels::Reward, "Unknown reward", veskel::ToJson(reward));
  return {false};
}

void UserRecords::ApplyCurrencyReward(const config::Resource& resource, Surplus surplus) {
  const int32_t stored = resource.type == ResourceType::AllianceRaidToken
                             ? AddRaidTokens(resource.amount)
                             : Profile().resources.Add(resource);
  // Of 100 with room for 70, 30 are left and become a reward of their own in the inventory.
  // Consume passes IsLost, or a surplus used from there would go straight back into it.
  const int32_t rest = resource.amount - stored;
  if (rest <= 0 || surplus == Surplus::IsLost) return;
  config::CurrencyReward kept;
  kept.resource = config::Resource{resource.type, rest};
  User()->Inventory().Add(kept);
  Context().Ui().ShowKeptSurplus(*kept.resource);
}

// They are worth something only during a raid event, and each event begins without any. Gives how
// many were stored.
int32_t UserRecords::AddRaidTokens(int32_t amount) {
  const int32_t cap = Context().PointsEvents().GetAllianceRaidTokenCap();
  if (cap > 0) return Profile().resources.Add(ResourceType::AllianceRaidToken, amount, cap);
  // Without a cap the old tokens are cleared and none is stored, so the caller treats the whole
  // amount as surplus.
  Profile().resources.Set(ResourceType::AllianceRaidToken, 0);
  return 0;
}

RewardResults UserRecords::ApplyBuildingReward(const config::BuildingReward& reward) {
  const config::BuildingTemplate* building = Context().Data().GetBuildingById(reward.building_id);
  if (!building || !Profile().World()) {
    Logger::WarnCh(LogChannels::Reward, "No place for the building", reward.building_id);
    return {false};
  }
  return {true, Profile().World()->PlaceReward(*building)};
}

// ---- Battles ----

void UserRecords::AddDefenceBattle(model::BattleResultTO battleResult) {
  const auto isSame = [&battleResult](const model::BattleResultTO& known) {
    return known.battleId == battleResult.battleId;
  };
  if (Find(recentDefences, isSame)) return;
  // Read before the move below, after which battleResult can't be relied on.
  const bool reconciled = battleResult.reconciled;
  recentDefences.push_back(std::move(battleResult));
  if (!reconciled) ActionsFor(Profile()).ReconcileAttacks(*User());
}

int32_t UserRecords::GetAttackCountSinceTime(int64_t timestamp) const {
  return static_cast<int32_t>(std::count_if(
      recentAttacks.begin(), recentAttacks.end(), [timestamp](const model::BattleResultTO& attack) {
        // A battle at the very timestamp counts too. The times may differ in signedness, and
        // cmp_greater_equal still compares them by value.
        return std::cmp_greater_equal(attack.timestamp, timestamp);
      }));
}

const model::BattleResultTO* UserRecords::TryGetAutoReplayableDefence() {
  const int64_t now = DateTimeToUnixMs(Context().Now());
  // The time moves on with each call, even one that returns null, so a defence that is turned down
  // below normally isn't offered at the next check either.
  const int64_t previous = std::exchange(lastDefenceCheckTime_, now);
  if (previous <= 0 || recentDefences.empty()) return nullptr;

  // Only the latest defence is looked at; earlier ones from the same absence aren't offered.
  const model::BattleResultTO& battle = recentDefences.back();
  if (!battle.replay) return nullptr;
  // Some servers give the time of the last login, before which he may have seen it. An attacker
  // whose clock is far ahead must not keep the next ones from him.
  UserRoosterData& roosters = User()->RoosterData();
  // A battle dated five hours ahead is remembered as one hour ahead, so it can hide later defences
  // for about an hour at most.
  const int32_t time = DateTimeToUnixSecs(
      std::min(UnixMsToDateTime(battle.timestamp), Context().Now() + std::chrono::hours(1)));
  const bool isNew = std::cmp_greater(battle.timestamp, previous) &&
                     time > roosters.GetRoosterValue(RoosterType::DefenceShownTime);
  // The switch overrides only the test for novelty; the conditions below still hold.
  if (!isNew && !Context().features.Test_AlwaysShowLastReplay) return nullptr;
  if (!battle.contestNodeId.empty()) return nullptr;
  const config::RequirementTemplate* requirement =
      Context().Data().WorldConfig().attackedReplayRequirement();
  if (!Requirements::Eval(requirement, {Profile()})) return nullptr;

  // Only a battle that was played to its end.
  const auto isEnd = [](const model::PlayerInputTO& input) {
    return input.type == model::PlayerInputTO::Type::Ended;
  };
  if (!Find(battle.replay->inputs, isEnd)) return nullptr;

  // The clock may be behind the battle, which must not come again.
  if (std::cmp_less(lastDefenceCheckTime_, battle.timestamp)) {
    // With the clock at 12:00 and the battle at 12:10, the next check starts from just after
    // 12:10, where the battle no longer counts as newer.
    lastDefenceCheckTime_ = static_cast<int64_t>(battle.timestamp) + 1;
  }
  // Noted only now that the tests have passed, so a battle that was turned down doesn't raise the
  // time shown last.
  roosters.SetRoosterCount(RoosterType::DefenceShownTime, time);
  return &battle;
}

// ---- The rest ----

std::string UserRecords::TakeNewMotd() {
  // The remembered message is left alone, so coming back to the same one doesn't show it anew.
  if (!Profile().InAlliance()) return {};
  const std::string& motd = Profile().GetAlliance()->info.motd;
  if (motd == lastMotd_) return {};
  // An emptied message is remembered too, so the old text counts as new if it returns.
  lastMotd_ = motd;
  return motd;
}

}  // namespace vorn
