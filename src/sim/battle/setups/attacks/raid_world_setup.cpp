/*
 * Sets up an attack on a raid base and converts the health taken from it into points and
 * experience. Create seats the defender under the base's name and in the faction opposite to the
 * user's. AttachWorldComponents ties the battle to the lock's expiry and notes the experience left
 * over when the castle falls, which CalculateDestructionXP needs later. The point methods all go
 * through RewardFor and differ in the health they start from, the multiplier and the rounding.
 */
#include "sim/battle/setups/attacks/raid_world_setup.h"

#include <utility>

#include "config/game_data.h"
#include "foundation/math/rounding.h"
#include "foundation/text/lang.h"
#include "model/profile/player_faction.h"
#include "model/profile/player_profile.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/setups/attacks/attack_sessions.h"
#include "sim/battle/setups/results/building_health.h"
#include "sim/battle/setups/results/raid_experience.h"
#include "sim/host/world_host.h"
#include "sim/world/tile_world.h"

namespace vorn {

RaidWorldSetup::RaidWorldSetup(WorldHost& host, config::VillageLayout ofLayout,
                               std::vector<WorldPlayerInfo> ofPlayers, RaidTarget target)
    : AuditedWorldSetup(host, std::move(ofLayout), std::move(ofPlayers)),
      eventId(std::move(target.eventId)),
      liveOpsRaidData(std::move(target.base)),
      battleExpiryTime(target.lockExpiry) {
  // buildingHealth belongs to a base class, so it can't stand in the initializer list with the
  // others.
  buildingHealth = std::move(target.buildingHealth);
}

std::unique_ptr<RaidWorldSetup> RaidWorldSetup::Create(WorldHost& host,
                                                       const commands::PlayerToAttackTO& battle,
                                                       RaidTarget target) {
  auto setup = std::make_unique<RaidWorldSetup>(host, config::VillageLayout(),
                                                std::vector<WorldPlayerInfo>(), std::move(target));
  PlayerProfile& defender = setup->TakeOpponent(battle);
  setup->players[DEFENDER_IDX].faction = GetOppositeFaction(host.Context());
  if (defender.Name().empty()) defender.SetName(setup->ZoneNameTranslation());
  return setup;
}

WorldSession& RaidWorldSetup::MakeSession(TileWorld& world) const {
  return world.New<RaidWorldSession>(*this);
}

void RaidWorldSetup::AttachWorldComponents(TileWorld& world) {
  AuditedWorldSetup::AttachWorldComponents(world);
  BattleDirector& director = *world.BattleDirector();
  const std::chrono::seconds margin(Data().Globals().raidBattleTroopSelectTimerOffset);
  // The battle must end before the lock does. With a margin of 30 seconds, a lock until 12:10:00
  // gives a limit of 12:09:30.
  director.SetRealtimeMaximumTimeLimit(battleExpiryTime - margin);
  // The sum has to be taken at the moment the castle falls; until then remainingXp_ is 0. The
  // handler uses this setup and the world, so both must outlive the subscription.
  onCastleDestroyed_ = director.onCastleDestroyed.Subscribe(
      [this, &world] { remainingXp_ = CalculateRemainingXp(world); });
}

const config::CampaignLevel* RaidWorldSetup::GetLevel() const {
  return GetRaidLevel(Data(), liveOpsRaidData.get());
}

std::string RaidWorldSetup::GetLoadingString() const {
  return Lang::Tran("allianceraid-loading-text", "Making it Raid...");
}

// ---- The result ----

void RaidWorldSetup::IdentifyBattle(model::BattleResultTO& result) const {
  AuditedWorldSetup::IdentifyBattle(result);
  result.defenderName = ZoneNameTranslation();
}

int32_t RaidWorldSetup::CalculateDestructionXP(const TileWorld& world, bool attackerWon) const {
  return CalculateRaidXp(world, attackerWon, remainingXp_);
}

// ---- Event points ----

int32_t RaidWorldSetup::GetEventPointsOnWin(const TileWorld& world) const {
  // A reward of 200 and a quarter of the base's health destroyed give 50, and a multiplier of 10
  // makes that 500.
  return RoundToEvenInt(RewardFor(GetDestruction(world)) * PointsMultiplier());
}

int32_t RaidWorldSetup::GetDisplayEventPointsOnWin(const TileWorld& world) const {
  const float points = static_cast<float>(GetEventPointsOnWin(world)) / PointsMultiplier();
  const int32_t rounded = RoundToEvenInt(points);
  // Any gain shows as at least 1. With a multiplier of 10, 4 points become 0.4, which rounds to 0
  // and is shown as 1, while 16 points show as 2 and no points stay 0.
  return rounded == 0 && points > 0 ? 1 : rounded;
}

int32_t RaidWorldSetup::GetEventPointsRemainingToWin() const {
  return ConvertHealthToBattlePoints(GetPreBattleHealth());
}

int32_t RaidWorldSetup::ConvertHealthToBattlePoints(float health) const {
  // Cuts the fraction off and leaves out the multiplier, unlike GetEventPointsOnWin: 49.9 becomes
  // 49.
  return TruncateToInt(RewardFor(health));
}

float RaidWorldSetup::RewardFor(float health) const {
  if (!liveOpsRaidData || !liveOpsRaidData->reward) return 0;
  return GetShareOfBaseHealth(*this, health) * static_cast<float>(liveOpsRaidData->reward->amount);
}

float RaidWorldSetup::PointsMultiplier() const {
  return static_cast<float>(Data().Globals().raidBattlePointsMultiplier);
}

// ---- The base's name ----

std::string_view RaidWorldSetup::ZoneName() const {
  if (!liveOpsRaidData) return {};
  const auto* base = Data().GetAllianceRaidBaseConfigById(liveOpsRaidData->templateId);
  // The view points into the config's entry and is valid only as long as that is.
  return base ? base->name : std::string_view();
}

std::string RaidWorldSetup::ZoneNameTranslation() const {
  return Lang::Tran(ZoneName());
}

const config::CampaignLevel* GetRaidLevel(const GameData& data,
                                          const liveconfig::AllianceRaidBase* base) {
  const auto* known = base ? data.GetAllianceRaidBaseConfigById(base->templateId) : nullptr;
  return known ? known->level() : nullptr;
}

}  // namespace vorn
