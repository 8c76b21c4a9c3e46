/*
 * Builds the stored result of a battle from its world. MakeBattleResult names the players, lets
 * the recorder write its inputs, and then has the setup add experience, which is shared out by the
 * deployments found in those inputs. Most of the other steps read the result's replay too, so
 * without one they add little or nothing. The same functions serve fresh battles and replays,
 * which keeps the two comparable.
 */
#include "sim/battle/setups/results/battle_result.h"

#include <fmt/format.h>

#include <cmath>

#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/math/rounding.h"
#include "model/alliance/alliance.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/army/troops/player_troops.h"
#include "model/army/troops/return_times.h"
#include "model/profile/user_profile.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/inputs/input_recorder.h"
#include "sim/battle/resource_distribution.h"
#include "sim/battle/setups/results/building_health.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/world_entities.h"

namespace vorn {
namespace {

using TroopSpan = std::span<const config::TroopTemplate* const>;

constexpr int32_t kTroopNotInSetup = 34;

// Entries may be null and are passed over. Find gives a pointer to the list's element, itself a
// pointer, hence the second dereference.
const config::TroopTemplate* FindTroop(TroopSpan troops, std::string_view id) {
  const auto* found = Find(troops, [id](const auto* troop) { return troop && troop->id == id; });
  return found ? *found : nullptr;
}

void NamePlayers(model::BattleResultTO& result, const WorldSetup& setup) {
  if (const WorldPlayerInfo* defender = setup.Defender()) {
    result.defenderClide = defender->clide;
    result.defenderName = defender->name;
  }
  if (const WorldPlayerInfo* attacker = setup.Attacker()) {
    result.attackerClide = attacker->clide;
    result.attackerName = attacker->name;
    // In a war GetBattleRules takes the league from this alliance, so a result without it is
    // replayed without league bonuses.
    if (attacker->alliance) result.attackerAlliance = attacker->alliance->PopulateToTO();
  }
}

DateTime TimeFinished(const TileWorld& world) {
  const BattleDirector* director = world.BattleDirector();
  // The minimum date stands for a battle that hasn't finished. Then, or in a world without a
  // director, the world's present time is used.
  const bool finished = director && director->ServerTimeFinished() != kMinDateTime;
  return finished ? director->ServerTimeFinished() : world.Now();
}

void ReportTroopNotInSetup(TroopSpan offensive, std::span<const std::string_view> deployed) {
  std::vector<std::string_view> inSetup;
  for (const config::TroopTemplate* troop : offensive) {
    if (troop) inSetup.push_back(troop->id);
  }
  Logger::ErrorCh(
      LogChannels::Troops, kTroopNotInSetup,
      fmt::format("Deployed troop that was not present in the world setup - Setup: {} Deployed: {}",
                  fmt::join(inSetup, ","), fmt::join(deployed, ",")));
}

void ShareAmongDeployed(model::BattleResultTO& result, const TileWorld& world) {
  const WorldSetup& setup = world.Setup();
  const std::vector<std::string_view> deployed = GetDeployedTroopIds(result);
  const int32_t total = setup.CalculateDestructionXP(world, result.attackerWon);
  const bool troopsRest = IsReturnTimeEnabled(world.Data());
  // Where troops rest, the work goes on even without experience, because the times of use still
  // have to be noted. The test for no deployments also keeps the division below from dividing by
  // zero.
  if (deployed.empty() || (total <= 0 && !troopsRest)) return;

  // Integer division drops the remainder: 100 among 3 deployments gives 33 each, and 1 is lost.
  // With 2 among 3 the share is 0, and no experience is entered at all.
  const int64_t share = total / std::ssize(deployed);
  Logger::LogCh(LogChannels::Troops, "XP per troop:", share);
  // Both lists are built anew, so that entries already in the result aren't doubled.
  result.troopsExperienceEarned.clear();
  result.troopLastUsedTimes.clear();
  const std::vector<const config::TroopTemplate*> offensive = setup.GetOffensiveTroops();
  bool allFound = true;
  for (const std::string_view id : deployed) {
    const config::TroopTemplate* troop = FindTroop(offensive, id);
    allFound = allFound && troop;
    if (share > 0) {
      // While allFound holds, this troop isn't null and may be dereferenced. After the first one
      // that is missing, the remaining deployments get the plain share.
      const float boost = allFound ? CalculatePowerCoreXpBoostMultiplier(setup, *troop) : 1;
      // The boosted share is cut to a whole number: 33 with a boost of 1.5 is 49.5, entered as 49.
      result.troopsExperienceEarned.push_back(
          {.troopId = std::string(id),
           .xpEarned = TruncateToInt(static_cast<float>(share) * boost)});
    }
    if (troopsRest) {
      result.troopLastUsedTimes.push_back(
          {.troopId = std::string(id), .lastUsedTime = DateTimeToUnixMs(world.Now())});
    }
  }
  // Reported once after the loop, with both lists in full, rather than for each missing troop.
  if (!allFound) ReportTroopNotInSetup(offensive, deployed);
}

}  // namespace

model::BattleResultTO MakeBattleResult(TileWorld& world) {
  const WorldSetup& setup = world.Setup();
  model::BattleResultTO result;
  if (setup.raidable) result.raidable = CreateRaided(setup.raidable.get(), world);
  NamePlayers(result, setup);
  result.type = setup.GetBattleType();
  result.timestamp = static_cast<uint64_t>(DateTimeToUnixMs(TimeFinished(world)));

  // Where there is a recorder, it has the last word on all of that.
  if (const auto* recorder = world.FindComponent<InputRecorder>()) recorder->PopulateToTO(result);
  // This has to follow the recorder, since the sharing reads the deployments and attackerWon from
  // the result, and neither is set above.
  setup.AddXpAndReturnTimes(result, world);

  const TileEntity* castle = world.Entities().FindCastle();
  // A castle that is no longer found counts as wholly destroyed; one with a quarter of its health
  // left gives 0.75.
  result.castleDestruction = castle ? 1 - castle->Status().HealthRatio() : 1;
  if (setup.battleZone) result.battleZoneId = setup.battleZone->id;
  return result;
}

int32_t GetDestructionForResult(const TileWorld& world) {
  // The director is needed only where health isn't counted, and there it must exist.
  return world.Rules().countsHealth ? RoundToEvenInt(GetDestructionPercentage(world))
                                    : world.BattleDirector()->GetDestructionDonePercent();
}

// The views point into the result's own inputs, so they are good only while its replay is neither
// changed nor destroyed.
std::vector<std::string_view> GetDeployedTroopIds(const model::BattleResultTO& result) {
  std::vector<std::string_view> ids;
  if (!result.replay) return ids;
  for (const model::PlayerInputTO& input : result.replay->inputs) {
    if (input.deployTroop) ids.push_back(input.deployTroop->troopId);
  }
  return ids;
}

void AddXpAndReturnTimesToBattleResult(model::BattleResultTO& result, const TileWorld& world) {
  if (!result.replay) return;
  ShareAmongDeployed(result, world);
  // The zone's multiplier works on numbers that are already whole. A share of 33 boosted by 1.5 is
  // 49, and a zone of 1.5 makes that 73, whereas multiplying in one go would give 74.
  if (const auto* zone = world.Setup().battleZone) MultiplyExperience(result, zone->xpMultiplier);
}

// Works in place, so a second call multiplies once more.
void MultiplyExperience(model::BattleResultTO& result, float multiplier) {
  for (model::TroopExperienceEarnedTO& earned : result.troopsExperienceEarned) {
    earned.xpEarned = TruncateToInt(std::floor(static_cast<float>(earned.xpEarned) * multiplier));
    Logger::LogCh(LogChannels::Troops, "After battlezone multiplier,", earned.troopId, "earns",
                  earned.xpEarned);
  }
}

float CalculatePowerCoreXpBoostMultiplier(const WorldSetup& setup,
                                          const config::TroopTemplate& troop) {
  const std::optional<model::PowerCoreLevelTO> carried = setup.GetPowerCoreForOffensiveTroop(troop);
  if (!carried) return 1;
  const PowerCore core(setup.Data(), *carried);
  for (const config::EffectTemplate* effect : core.PassiveEffects()) {
    // The first passive effect with an experience boost decides, and further ones are neither
    // added nor multiplied in.
    if (effect->xpBoost) return effect->xpBoost->multiplier;
  }
  return 1;
}

bool BattleGaveXP(TileWorld& world) {
  // Makes a whole result just to look at its first deployment, so it is costly for a simple
  // question.
  const auto earned = world.Setup().PopulateToBattleResult(world).troopsExperienceEarned;
  return !earned.empty() && earned.front().xpEarned > 0;
}

void AddPowerCoresToBattleResult(model::BattleResultTO& result, const WorldSetup& setup) {
  // Set before the early return, so that a result without a user or squad has an empty list of
  // cores rather than none.
  result.powerCores = model::PowerCoreLevelsTO();
  const UserProfile* user = setup.User();
  if (!user || !setup.shuttle) return;
  const std::span<const ShuttleTroop> squad = setup.shuttle->Troops();
  for (const std::string_view id : GetDeployedTroopIds(result)) {
    const ShuttleTroop* member =
        Find(squad, [id](const auto& each) { return each.to.troopConfigId == id; });
    // Skips troops outside the squad and those without a core. Level 0 is a valid level; only a
    // negative one means that there is none.
    if (!member || member->to.powerCoreTemplateId.empty() || member->to.powerCoreLevel < 0)
      continue;

    // Template and level come from the squad as it went into battle, not from the core that the
    // user has now.
    model::PowerCoreLevelTO& used = result.powerCores->levels.emplace_back();
    used.powerCoreTemplateId = member->to.powerCoreTemplateId;
    used.powerCoreLevel = member->to.powerCoreLevel;
    const auto* owned = FindTroop(user->Troops().GetTroopsUnlockedAcrossAllFactions(), id);
    // The entry stays even if the user hasn't unlocked the troop, but then it lacks the upgrade
    // path and the id of his core.
    if (!owned) continue;
    used.assignedTroopUpgradePathId = owned->troopUpgradePath_id;
    if (const auto core = user->PowerCores().FindPowerCoreAssignedTroop(owned)) {
      used.powerCoreId = core->Id();
    }
  }
}

}  // namespace vorn
