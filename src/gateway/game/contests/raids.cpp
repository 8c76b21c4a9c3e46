/*
 * Lets an alliance wear down the bases of a points event together. A Target ties an event's base
 * to the alliance's own record of it, with the health left, the lock and each member's damage. A
 * real player locks a base, attacks it and saves, and CountRaid turns what he took into damage and
 * points. The visits of the gateway's own players are worked out from ids and turns, and
 * VisitRaidBases catches up on those since its last call. The health is unknown until KnowHealth
 * has run once.
 */
#include "gateway/game/contests/raids.h"

#include <algorithm>
#include <chrono>
#include <optional>

#include "config/game_data.h"
#include "config/operations/live_records.h"
#include "foundation/collections/lists.h"
#include "foundation/math/rounding.h"
#include "gateway/game/contests/alliance_events.h"
#include "gateway/game/contests/contest_stages.h"
#include "gateway/game/served_player.h"
#include "gateway/game/society/alliances.h"
#include "gateway/game/society/news.h"
#include "model/context/model_context.h"
#include "model/events/points_event_config.h"
#include "model/profile/user_profile.h"
#include "sim/battle/setups/attacks/raid_world_setup.h"
#include "sim/battle/setups/results/building_health.h"
#include "sim/world/tile_world.h"

namespace vorn {
namespace {

using commands::BuildingHealthTO;
using commands::LockAttemptStatus;
using gateway::RaidBase;

// A base of an event, as an alliance meets it.
struct Target {
  // To be tested before use: without a layout in the config MakeTarget leaves the record null
  // though event and base are set. The record points into the alliance's raidBases, to which
  // RecordOf may append, so a target isn't to be kept while another base is looked up.
  const liveconfig::PointsEvent* event = nullptr;
  const liveconfig::AllianceRaidBase* base = nullptr;
  const config::VillageLayout* layout = nullptr;
  gateway::AllianceRecord* alliance = nullptr;
  RaidBase* record = nullptr;  // null: there is no such base for him
  explicit operator bool() const { return record != nullptr; }
};

// Makes the record the first time a base is asked for, so the alliance may change even when
// somebody merely looks.
RaidBase& RecordOf(gateway::AllianceEvent& event, const std::string& baseId) {
  RaidBase* known = Find(event.raidBases, [&](const auto& each) { return each.id == baseId; });
  return known ? *known : event.raidBases.emplace_back(RaidBase{.id = baseId});
}

Target MakeTarget(const ServedPlayer& player, gateway::AllianceRecord& alliance,
                  const liveconfig::PointsEvent& event, const liveconfig::AllianceRaidBase& base) {
  Target target{.event = &event, .base = &base, .alliance = &alliance};
  const config::CampaignLevel* level = GetRaidLevel(player.Data(), &base);
  if (!level || !level->layout) return target;
  target.layout = level->layout.get();
  target.record = &RecordOf(EventOf(alliance, event), base.id);
  return target;
}

// Of an event that is on, for the player's own.
Target FindTarget(ServedPlayer& player, const std::string& eventId, const std::string& baseId) {
  const auto* event = Find(player.Service().Live().pointsEvents,
                           [&](const auto& each) { return each.id == eventId; });
  gateway::AllianceRecord* alliance = FindMembership(player).alliance;
  if (!event || !alliance || !IsWithin(player.Now(), event->eventStartTime, event->eventEndTime)) {
    return {};
  }
  const auto* base =
      Find(event->allianceRaidBases, [&](const auto& each) { return each.id == baseId; });
  return base ? MakeTarget(player, *alliance, *event, *base) : Target();
}

// ---- Its health ----

commands::PlayerToAttackTO MakeAttack(ServedPlayer& player, const Target& target) {
  return {.battleId = player.MakeId("raid"),
          .player = model::PlayerTO{.profile = model::ProfileTO(), .villageLayout = *target.layout},
          .villageSnapshotTimestamp = player.nowMs,
          .battleType = config::BattleType::BTAllianceRaid};
}

// Only a world knows how much health a building has. This one is nobody's: a battle of the player's
// would take out of his squads who is in the workshop.
void KnowHealth(ServedPlayer& player, const Target& target) {
  // Done once for each base and alliance. From then on the list holds the damage too, and filling
  // it again would heal the base.
  if (!target.record->buildingHealth.empty()) return;
  ModelContext context(player.Data());
  WorldHost host(context);
  const TileWorld world(RaidWorldSetup::Create(
      host, MakeAttack(player, target), {.eventId = target.event->id, .base = *target.base}));
  target.record->buildingHealth = world.Setup().buildingHealth;
}

// From 1 for an undamaged base to 0.
float ShareLeft(const ServedPlayer& player, const Target& target) {
  const auto sum = [&](float BuildingHealthTO::*field) {
    return SumHealth(player.Data(), *target.layout, target.record->buildingHealth, field);
  };
  // 2,500 left of 10,000 gives 0.25. While the health isn't known yet the sum is 0, and the base
  // counts as undamaged.
  const float total = sum(&BuildingHealthTO::totalHealth);
  return total > 0 ? std::clamp(sum(&BuildingHealthTO::health) / total, 0.0f, 1.0f) : 1;
}

// The same of each building that counts: a scratch on every wall would only show a bar over each.
void TakeShare(const ServedPlayer& player, const Target& target, float share) {
  for (BuildingHealthTO& building : target.record->buildingHealth) {
    const bool counts = SumHealth(player.Data(), *target.layout, {&building, 1},
                                  &BuildingHealthTO::totalHealth) > 0;
    // A share of what is left, not of the whole: 0.01 takes a building from 500 to 495. Since each
    // building that counts loses the same part, ShareLeft falls by that part too.
    if (counts) building.health *= 1 - share;
  }
}

void CountDamage(RaidBase& base, const std::string& clide, float share) {
  auto* own = Find(base.damage, [&](const auto& each) { return each.clide == clide; });
  if (!own) own = &base.damage.emplace_back(gateway::RaidDamage{.clide = clide});
  // Shares of the whole base, added up over his battles. A battle that took nothing still counts
  // as one.
  own->share += share;
  ++own->battles;
}

int32_t PointsFor(const ServedPlayer& player, const liveconfig::AllianceRaidBase& base,
                  float share) {
  const int32_t worth = base.reward ? base.reward->amount : 0;
  // A quarter of a base worth 1000, with a multiplier of 2, brings 500. A base without a reward
  // brings 0.
  return RoundToEvenInt(share * static_cast<float>(worth) *
                        static_cast<float>(player.Data().Globals().raidBattlePointsMultiplier));
}

// ---- The visits of the gateway's own players ----

constexpr int64_t kTurn = 600'000;
// In milliseconds, like nowMs: a turn lasts ten minutes, the visit in it two.
constexpr int64_t kVisit = 120'000;

// In each turn one of those in the alliance is at a base, and takes a little of what is left of it.
struct Visit {
  std::string clide;
  int64_t end = 0;
  float share = 0;
};

int64_t OffsetOfTurns(const std::string& eventId, const std::string& baseId) {
  // Shifts the turns of a base within the length of one turn, by its ids alone. FindVisit and
  // ListVisits both ask for it and must get the same number, or visits would be missed or counted
  // twice.
  return RandomOf(eventId + baseId).Range(0, static_cast<int32_t>(kTurn));
}

// None where there is nobody of them.
std::optional<Visit> FindVisit(const ServedPlayer& player, const gateway::AllianceRecord& alliance,
                               const std::string& eventId, const std::string& baseId,
                               int64_t turn) {
  constexpr float kLeast = 0.003f, kMost = 0.013f;
  std::vector<const std::string*> visitors;
  for (const model::AllianceMemberTO& member : alliance.members) {
    if (player.Service().FindOwnPlayer(member.clide)) visitors.push_back(&member.clide);
  }
  if (visitors.empty()) return std::nullopt;
  // Seeded by event, base, alliance and turn, so that a turn gives the same visit however often it
  // is asked for, as long as the same visitors are members. The draws have to stay in this order:
  // first who, then how much.
  QVRandom random = RandomOf(eventId + baseId + alliance.info->id + std::to_string(turn));
  const auto visitor = static_cast<size_t>(random.Range(0, static_cast<int32_t>(visitors.size())));
  // With an offset of 60,000, the visit of turn 10 begins at 5,940,000 and ends at 6,060,000.
  return Visit{.clide = *visitors[visitor],
               .end = turn * kTurn - OffsetOfTurns(eventId, baseId) + kVisit,
               .share = kLeast + random.GetFloat() * (kMost - kLeast)};
}

// Those that ended after `since` and by `until`.
std::vector<Visit> ListVisits(const ServedPlayer& player, const gateway::AllianceRecord& alliance,
                              const std::string& eventId, const std::string& baseId, int64_t since,
                              int64_t until) {
  std::vector<Visit> visits;
  // The reverse of the end in FindVisit. With that offset of 60,000, a visit ending at 6,060,000
  // gives (6,060,000 - 60,000) / 600,000 = 10: it is listed when `until` is that moment, and not
  // when `since` is. So spans that meet neither miss nor repeat a visit.
  const int64_t offset = OffsetOfTurns(eventId, baseId) - kVisit;
  for (int64_t turn = (since + offset) / kTurn + 1; turn <= (until + offset) / kTurn; ++turn) {
    if (auto visit = FindVisit(player, alliance, eventId, baseId, turn)) {
      visits.push_back(std::move(*visit));
    }
  }
  return visits;
}

void AddScore(std::vector<EventScore>& scores, const std::string& clide, int32_t points) {
  auto* known = Find(scores, [&](const EventScore& each) { return each.clide == clide; });
  if (!known) known = &scores.emplace_back(EventScore{.clide = clide});
  known->points += points;
  ++known->battles;
}

// ---- Its lock: only a real player has one, and the others give way to him ----

struct Lock {
  std::string clide = {};
  int64_t until = 0;
};

// Without a name when the base is free.
Lock FindLock(const ServedPlayer& player, const Target& target) {
  const RaidBase& record = *target.record;
  // Whoever leaves, or is thrown out, leaves his base to the others.
  const auto* holder = Find(target.alliance->members,
                            [&](const auto& member) { return member.clide == record.lockedBy; });
  // A lock runs out by itself: the record keeps the name, but from lockedUntil on the base counts
  // as free.
  return holder && player.nowMs < record.lockedUntil ? Lock{record.lockedBy, record.lockedUntil}
                                                     : Lock();
}

bool HoldsLock(const ServedPlayer& player, const Target& target) {
  return target && FindLock(player, target).clide == player.Clide();
}

// Whoever is looking at the bases asks how they stand.
void TellOfBases(ServedPlayer& player, const Target& target) {
  Tell(player,
       {.notification =
            commands::NotificationTO{
                .type = commands::NotificationType::AllianceRaidLockChanged,
                .allianceRaidLockChange =
                    commands::AllianceRaidLockChangeTO{.allianceId = target.alliance->info->id,
                                                       .eventId = target.event->id}},
        .clides = ListRealMembers(player, *target.alliance)});
}

void SetLock(ServedPlayer& player, const Target& target, const Lock& lock) {
  target.record->lockedBy = lock.clide;
  target.record->lockedUntil = lock.until;
  TellOfBases(player, target);
}

// Others may have been there since the battle began, and what they have taken brings nothing again.
RaidGain CountRaid(ServedPlayer& player, const Target& target, const commands::ReqSaveRaid& save) {
  // Read before the health is lowered, as the points depend on the difference.
  const float before = ShareLeft(player, target);
  for (BuildingHealthTO& building : target.record->buildingHealth) {
    const auto* left = Find(save.buildingHealth, [&](const auto& each) {
      return each.buildingId == building.buildingId;
    });
    // Health can go down but not up: with 300 known, a client that tells of 400 leaves it at 300,
    // and one that tells of 120 brings it to 120. Buildings that the client doesn't name stay as
    // they are.
    if (left) building.health = std::clamp(left->health, 0.0f, building.health);
  }
  // No client goes there again. So what this one hasn't told of must have fallen, too.
  if (IsDestroyed(player.Data(), *target.layout, target.record->buildingHealth)) {
    for (BuildingHealthTO& building : target.record->buildingHealth) building.health = 0;
  }
  target.record->outpostTroopHealth = save.outpostTroopHealth;
  const float taken = before - ShareLeft(player, target);
  CountDamage(*target.record, player.Clide(), taken);
  // The client's own count is held between 0 and what the taken share is worth: 80 told for a
  // share worth 50 gives 50. The inner max keeps the upper bound from falling below the lower one,
  // which std::clamp doesn't allow.
  const int32_t points = std::clamp(save.battleResult->deltaEventPoints, 0,
                                    std::max(PointsFor(player, *target.base, taken), 0));
  ContributeToEvent(player, *target.event, points);
  return {taken,
          player.User().Context().PointsEvents().GetEventPointsDisplay(points, *target.event)};
}

}  // namespace

commands::RespLockRaidBase LockRaidBase(ServedPlayer& player, const commands::ReqLockRaidBase& by) {
  constexpr std::chrono::minutes kTime(5);
  const Target target = FindTarget(player, by.eventId, by.baseId);
  if (!target) return {.lockAttemptStatus = LockAttemptStatus::EXPIRED};
  if (ShareLeft(player, target) <= 0) return {.lockAttemptStatus = LockAttemptStatus::DESTROYED};
  const Lock lock = FindLock(player, target);
  // His own lock is no obstacle: asking again makes it run anew.
  if (!lock.clide.empty() && lock.clide != player.Clide()) {
    return {lock.until, LockAttemptStatus::ALREADY_LOCKED};
  }
  // What is saved after the event no longer counts.
  SetLock(player, target,
          {player.Clide(), std::min(player.nowMs + TimeSpan(kTime).count(),
                                    static_cast<int64_t>(target.event->eventEndTime))});
  // Read from the record, so he hears of the shorter time when the event ends before the five
  // minutes are over.
  return {target.record->lockedUntil, LockAttemptStatus::OK};
}

void UnlockRaidBase(ServedPlayer& player, const commands::ReqUnlockRaidBase& by) {
  const Target target = FindTarget(player, by.eventId, by.baseId);
  // Without his own lock nothing happens, so he can't free a base that another holds.
  if (HoldsLock(player, target)) SetLock(player, target, {});
}

commands::RespScoutRaidBase ScoutRaidBase(ServedPlayer& player,
                                          const commands::ReqScoutRaidBase& request) {
  const Target target = FindTarget(player, request.eventId, request.baseId);
  if (!target) return {};
  // Looking needs no lock, but the health has to be known before it can be shown.
  KnowHealth(player, target);
  return {target.record->buildingHealth, target.record->outpostTroopHealth};
}

commands::RespAttackRaidBase AttackRaidBase(ServedPlayer& player,
                                            const commands::ReqAttackRaidBase& request) {
  const Target target = FindTarget(player, request.eventId, request.baseId);
  // Covers a missing target too, which HoldsLock tests before it reads the record.
  if (!HoldsLock(player, target)) return {.lockAttemptStatus = LockAttemptStatus::EXPIRED};
  KnowHealth(player, target);
  const RaidBase& record = *target.record;
  commands::PlayerToAttackTO attack = MakeAttack(player, target);
  // The offer lasts as long as the lock, since DamageRaidBase takes nothing without it.
  attack.expiry = record.lockedUntil;
  attack.allianceRaidBattleInfo =
      model::AllianceRaidBattleInfoTO{.allianceRaidBaseId = record.id,
                                      .pointsEventId = target.event->id,
                                      .buildingHealthTOs = record.buildingHealth,
                                      .outpostTroopHealthTOs = record.outpostTroopHealth,
                                      .allianceId = target.alliance->info->id,
                                      .startBuildingHealthTOs = record.buildingHealth};
  player.account.offeredAttack = attack;
  // Kept with the account alone: the attack in the reply goes out without his setup.
  player.account.offeredAttack->initialBattleSetup = request.battleSetup;
  return {attack, record.buildingHealth, record.outpostTroopHealth, record.lockedUntil,
          LockAttemptStatus::OK};
}

LockAttemptStatus DamageRaidBase(ServedPlayer& player, const commands::ReqSaveRaid& save) {
  const Target target = FindTarget(player, save.eventId, save.baseId);
  // The lock must still be his, and the event not yet settled. Otherwise the save changes nothing
  // of the base.
  if (!HoldsLock(player, target) || IsSettled(player, *target.event)) {
    if (target) TellOfEvent(player, *target.event);  // he has counted on the points
    return LockAttemptStatus::EXPIRED;
  }
  SetLock(player, target, {});
  CountRaid(player, target, save);
  return LockAttemptStatus::OK;
}

std::optional<RaidGain> DamageRaidBaseUnattended(ServedPlayer& player,
                                                 const commands::ReqSaveRaid& save) {
  const Target target = FindTarget(player, save.eventId, save.baseId);
  // Asks for no lock, unlike DamageRaidBase, but still for a running event and a base that his
  // alliance can meet. Gives nothing if one of them is missing or the event is settled.
  if (!target || IsSettled(player, *target.event)) return std::nullopt;
  return CountRaid(player, target, save);
}

bool ReturnRaidToken(ServedPlayer& player, const std::string& eventId, const std::string& baseId) {
  // Looked up without FindTarget, so it comes back to him after the event's time or without an
  // alliance too, as long as the event is still listed.
  const auto* event = Find(player.Service().Live().pointsEvents,
                           [&](const auto& each) { return each.id == eventId; });
  const auto* base =
      event ? Find(event->allianceRaidBases, [&](const auto& each) { return each.id == baseId; })
            : nullptr;
  if (!base || !base->cost) return false;
  player.User().resources.Add(base->cost->type, base->cost->amount);
  return true;
}

std::vector<EventScore> VisitRaidBases(ServedPlayer& player, gateway::AllianceRecord& alliance,
                                       const liveconfig::PointsEvent& event) {
  std::vector<EventScore> scores;
  for (const liveconfig::AllianceRaidBase& base : event.allianceRaidBases) {
    const Target target = MakeTarget(player, alliance, event, base);
    if (!target) continue;
    RaidBase& record = *target.record;
    // Each call goes on where the last one stopped, and the first starts with the event. The outer
    // max below keeps the mark from going back when the present or the event's end is earlier.
    const int64_t since = std::max(record.visitedUntil, static_cast<int64_t>(event.eventStartTime));
    record.visitedUntil =
        std::max(since, std::min(player.nowMs, static_cast<int64_t>(event.eventEndTime)));
    bool hasChanged = false;
    // The visits are caught up on later, so a visit's own beginning is compared with the lock, not
    // the present. With a lock until 10:05, one from 10:04 to 10:06 is passed over, and one that
    // begins at 10:05 takes place.
    for (const Visit& visit :
         ListVisits(player, alliance, event.id, base.id, since, record.visitedUntil)) {
      // Where somebody else is, he doesn't come.
      if (!record.lockedBy.empty() && visit.end - kVisit < record.lockedUntil) continue;
      KnowHealth(player, target);
      const float before = ShareLeft(player, target);
      // The base has fallen, and the later visits of this span would find nothing either.
      if (before <= 0) break;
      TakeShare(player, target, visit.share);
      // Measured, not copied from the visit: with half of the base left, a share of 0.01 takes
      // 0.005 of the whole.
      const float taken = before - ShareLeft(player, target);
      CountDamage(record, visit.clide, taken);
      AddScore(scores, visit.clide, PointsFor(player, base, taken));
      hasChanged = true;
    }
    if (hasChanged) TellOfBases(player, target);
  }
  return scores;
}

std::vector<EventScore> ListRaidScoresOfBots(const ServedPlayer& player,
                                             const gateway::AllianceRecord& alliance,
                                             const liveconfig::PointsEvent& event, int64_t time) {
  std::vector<EventScore> scores;
  for (const liveconfig::AllianceRaidBase& base : event.allianceRaidBases) {
    // Nothing of the base's record is read here: the visits are gone through from the event's
    // beginning as if nobody else had been there. Two of 0.01 take 0.01 and then 0.0099.
    float left = 1;
    for (const Visit& visit : ListVisits(player, alliance, event.id, base.id,
                                         static_cast<int64_t>(event.eventStartTime), time)) {
      AddScore(scores, visit.clide, PointsFor(player, base, left * visit.share));
      left *= 1 - visit.share;
    }
  }
  return scores;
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
    // For a free base nobody matches, and the name in the reply stays empty.
    const auto* by = Find(target.alliance->members,
                          [&](const auto& member) { return member.clide == lock.clide; });
    reply.stats.push_back(
        {.id = base.id,
         .damagePercentage = 1 - left,
         .pointsRemaining =
             base.reward ? RoundToEvenInt(left * static_cast<float>(base.reward->amount)) : 0,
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
  // Looks without adding, unlike RecordOf. Null when the alliance has no record of the event or of
  // the base.
  const auto* event =
      Find(alliance.events, [&](const auto& each) { return each.eventId == eventId; });
  const auto* base =
      event ? Find(event->raidBases, [&](const auto& each) { return each.id == baseId; }) : nullptr;
  return base ? &base->damage : nullptr;
}

}  // namespace vorn
