#include "gateway/game/contests/raids.h"

#include <algorithm>
#include <chrono>

#include "config/game_data.h"
#include "config/operations/live_records.h"
#include "foundation/collections/lists.h"
#include "foundation/math/rounding.h"
#include "gateway/game/contests/alliance_events.h"
#include "gateway/game/contests/contest_stages.h"
#include "gateway/game/served_player.h"
#include "gateway/game/society/alliances.h"
#include "gateway/game/society/news.h"
#include "sim/battle/setups/attacks/raid_world_setup.h"
#include "sim/battle/setups/results/building_health.h"
#include "sim/world/tile_world.h"

namespace vorn {
namespace {

using commands::BuildingHealthTO;
using commands::LockAttemptStatus;
using gateway::RaidBase;

// A base of an event that is on, as the player's alliance meets it.
struct Target {
  const liveconfig::PointsEvent* event = nullptr;
  const liveconfig::AllianceRaidBase* base = nullptr;
  const config::VillageLayout* layout = nullptr;
  gateway::AllianceRecord* alliance = nullptr;
  RaidBase* record = nullptr;  // null: there is no such base for him
  explicit operator bool() const { return record != nullptr; }
};

RaidBase& RecordOf(gateway::AllianceEvent& event, const std::string& baseId) {
  RaidBase* known = Find(event.raidBases, [&](const auto& each) { return each.id == baseId; });
  return known ? *known : event.raidBases.emplace_back(RaidBase{.id = baseId});
}

Target FindTarget(ServedPlayer& player, const std::string& eventId, const std::string& baseId) {
  Target target;
  target.event = Find(player.Service().Live().pointsEvents,
                      [&](const auto& each) { return each.id == eventId; });
  target.alliance = FindMembership(player).alliance;
  if (!target.event || !target.alliance ||
      !IsWithin(player.Now(), target.event->eventStartTime, target.event->eventEndTime)) {
    return target;
  }
  target.base =
      Find(target.event->allianceRaidBases, [&](const auto& each) { return each.id == baseId; });
  const config::CampaignLevel* level = GetRaidLevel(player.Data(), target.base);
  if (!level || !level->layout) return target;
  target.layout = level->layout.get();
  target.record = &RecordOf(EventOf(*target.alliance, *target.event), baseId);
  return target;
}

// ---- Its health ----

commands::PlayerToAttackTO MakeAttack(ServedPlayer& player, const Target& target) {
  return {.battleId = player.MakeId("raid"),
          .player = model::PlayerTO{.profile = model::ProfileTO(), .villageLayout = *target.layout},
          .villageSnapshotTimestamp = player.nowMs,
          .battleType = config::BattleType::BTAllianceRaid};
}

// Only a world knows how much health a building has.
void KnowHealth(ServedPlayer& player, const Target& target) {
  if (!target.record->buildingHealth.empty()) return;
  const TileWorld world(
      RaidWorldSetup::Create(player.Host(), MakeAttack(player, target),
                             {.eventId = target.event->id, .base = *target.base}));
  target.record->buildingHealth = world.Setup().buildingHealth;
}

// From 1 for an undamaged base to 0.
float ShareLeft(const ServedPlayer& player, const Target& target) {
  const auto sum = [&](float BuildingHealthTO::*field) {
    return SumHealth(player.Data(), *target.layout, target.record->buildingHealth, field);
  };
  const float total = sum(&BuildingHealthTO::totalHealth);
  return total > 0 ? std::clamp(sum(&BuildingHealthTO::health) / total, 0.0f, 1.0f) : 1;
}

// ---- Its lock ----

struct Lock {
  std::string clide = {};
  int64_t until = 0;
};

// One of the gateway's own players in that alliance is there for two minutes of every ten.
Lock FindBot(const ServedPlayer& player, const Target& target) {
  constexpr int64_t kTurn = 600'000;
  constexpr int64_t kVisit = 120'000;
  QVRandom random = RandomOf(target.event->id + target.base->id);
  const int64_t since = (player.nowMs + random.Range(0, static_cast<int32_t>(kTurn))) % kTurn;
  if (since >= kVisit) return {};
  for (const model::AllianceMemberTO& member : target.alliance->members) {
    if (player.Service().FindOwnPlayer(member.clide)) {
      return {member.clide, player.nowMs - since + kVisit};
    }
  }
  return {};
}

// Without a name when the base is free.
Lock FindLock(const ServedPlayer& player, const Target& target) {
  const RaidBase& record = *target.record;
  if (!record.lockedBy.empty() && player.nowMs < record.lockedUntil) {
    return {record.lockedBy, record.lockedUntil};
  }
  return FindBot(player, target);
}

bool HoldsLock(const ServedPlayer& player, const Target& target) {
  return target && FindLock(player, target).clide == player.Clide();
}

void SetLock(ServedPlayer& player, const Target& target, const Lock& lock) {
  target.record->lockedBy = lock.clide;
  target.record->lockedUntil = lock.until;
  Tell(player,
       {.notification =
            commands::NotificationTO{
                .type = commands::NotificationType::AllianceRaidLockChanged,
                .allianceRaidLockChange =
                    commands::AllianceRaidLockChangeTO{.allianceId = target.alliance->info->id,
                                                       .eventId = target.event->id}},
        .clides = ListRealMembers(player, *target.alliance)});
}

}  // namespace

commands::RespLockRaidBase LockRaidBase(ServedPlayer& player, const commands::ReqLockRaidBase& by) {
  constexpr std::chrono::minutes kTime(5);
  const Target target = FindTarget(player, by.eventId, by.baseId);
  if (!target) return {.lockAttemptStatus = LockAttemptStatus::EXPIRED};
  if (ShareLeft(player, target) <= 0) return {.lockAttemptStatus = LockAttemptStatus::DESTROYED};
  const Lock lock = FindLock(player, target);
  if (!lock.clide.empty() && lock.clide != player.Clide()) {
    return {lock.until, LockAttemptStatus::ALREADY_LOCKED};
  }
  SetLock(player, target, {player.Clide(), player.nowMs + TimeSpan(kTime).count()});
  return {target.record->lockedUntil, LockAttemptStatus::OK};
}

void UnlockRaidBase(ServedPlayer& player, const commands::ReqUnlockRaidBase& by) {
  const Target target = FindTarget(player, by.eventId, by.baseId);
  if (HoldsLock(player, target)) SetLock(player, target, {});
}

commands::RespScoutRaidBase ScoutRaidBase(ServedPlayer& player,
                                          const commands::ReqScoutRaidBase& request) {
  const Target target = FindTarget(player, request.eventId, request.baseId);
  if (!target) return {};
  KnowHealth(player, target);
  return {target.record->buildingHealth, target.record->outpostTroopHealth};
}

commands::RespAttackRaidBase AttackRaidBase(ServedPlayer& player,
                                            const commands::ReqAttackRaidBase& request) {
  const Target target = FindTarget(player, request.eventId, request.baseId);
  if (!HoldsLock(player, target)) return {.lockAttemptStatus = LockAttemptStatus::EXPIRED};
  KnowHealth(player, target);
  const RaidBase& record = *target.record;
  commands::PlayerToAttackTO attack = MakeAttack(player, target);
  attack.expiry = record.lockedUntil;
  attack.allianceRaidBattleInfo =
      model::AllianceRaidBattleInfoTO{.allianceRaidBaseId = record.id,
                                      .pointsEventId = target.event->id,
                                      .buildingHealthTOs = record.buildingHealth,
                                      .outpostTroopHealthTOs = record.outpostTroopHealth,
                                      .allianceId = target.alliance->info->id,
                                      .startBuildingHealthTOs = record.buildingHealth};
  player.account.offeredAttack = attack;
  player.account.offeredAttack->initialBattleSetup = request.battleSetup;
  return {attack, record.buildingHealth, record.outpostTroopHealth, record.lockedUntil,
          LockAttemptStatus::OK};
}

LockAttemptStatus DamageRaidBase(ServedPlayer& player, const commands::ReqSaveRaid& save) {
  const Target target = FindTarget(player, save.eventId, save.baseId);
  if (!HoldsLock(player, target)) {
    if (target) TellOfEvent(player, *target.event);  // he has counted on the points
    return LockAttemptStatus::EXPIRED;
  }
  const float before = ShareLeft(player, target);
  for (BuildingHealthTO& building : target.record->buildingHealth) {
    const auto* left = Find(save.buildingHealth, [&](const auto& each) {
      return each.buildingId == building.buildingId;
    });
    if (left) building.health = std::clamp(left->health, 0.0f, building.health);
  }
  target.record->outpostTroopHealth = save.outpostTroopHealth;
  auto& damage = target.record->damage;
  auto* own = Find(damage, [&](const auto& each) { return each.clide == player.Clide(); });
  if (!own) own = &damage.emplace_back(gateway::RaidDamage{.clide = player.Clide()});
  own->share += before - ShareLeft(player, target);
  ++own->battles;
  SetLock(player, target, {});
  ContributeToEvent(player, *target.event, save.battleResult->deltaEventPoints);
  return LockAttemptStatus::OK;
}

commands::RespAllianceRaidBaseStats DescribeRaidBases(
    ServedPlayer& player, const commands::ReqAllianceRaidBaseStats& request) {
  commands::RespAllianceRaidBaseStats reply;
  const auto* event = Find(player.Service().Live().pointsEvents,
                           [&](const auto& each) { return each.id == request.eventId; });
  if (!event) return reply;
  for (const liveconfig::AllianceRaidBase& base : event->allianceRaidBases) {
    const Target target = FindTarget(player, event->id, base.id);
    if (!target) continue;
    const float left = ShareLeft(player, target);
    const Lock lock = FindLock(player, target);
    const auto* by = Find(target.alliance->members,
                          [&](const auto& member) { return member.clide == lock.clide; });
    reply.stats.push_back(
        {.id = base.id,
         .damagePercentage = 1 - left,
         .pointsRemaining =
             base.reward ? TruncateToInt(left * static_cast<float>(base.reward->amount)) : 0,
         .locked = !lock.clide.empty(),
         .destroyed = left <= 0,
         .lockedByPlayer = by ? by->name : std::string(),
         .lockedUntilTime = lock.until});
  }
  return reply;
}

const std::vector<gateway::RaidDamage>* FindRaidDamage(const gateway::AllianceRecord& alliance,
                                                       const std::string& eventId,
                                                       const std::string& baseId) {
  const auto* event =
      Find(alliance.events, [&](const auto& each) { return each.eventId == eventId; });
  const auto* base =
      event ? Find(event->raidBases, [&](const auto& each) { return each.id == baseId; }) : nullptr;
  return base ? &base->damage : nullptr;
}

}  // namespace vorn
