/*
 * Works out how an alliance war stands at a given moment by replaying its attacks instead of
 * keeping a running score. DescribeSides gives each side the other's bases as targets and plays
 * the fighters' attacks through Count: recorded ones for real players, and for the gateway's own
 * players ones drawn from a fixed seed. FindPosition reads a member's next target out of that
 * picture. Once the fighting is over, a kept result takes the place of the replay.
 */
#include "gateway/game/contests/wars.h"

#include <algorithm>
#include <utility>

#include "config/entities/building_tags.h"
#include "config/entities/entity_common.h"
#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "gateway/game/served_player.h"
#include "gateway/game/society/alliances.h"
#include "records/config/meta.h"

namespace vorn {
namespace {

using gateway::WarAttack;
using model::WarNodeTO;
using model::WarPlayerProgressTO;
using model::WarProgressItemTO;

// A contest without a config of this type falls back to the default rules. They are static because
// a reference to them is returned.
const config::AllianceWarConfig& RulesOf(const War& war) {
  static const config::AllianceWarConfig kDefault;
  const auto* rules = veskel::As<config::AllianceWarConfig>(war.contest->contestConfig.get());
  return rules ? *rules : kDefault;
}

// Whoever has come when it was fought already is left out until the next one.
std::vector<const model::AllianceMemberTO*> ListFighters(const ServedPlayer& player,
                                                         const gateway::AllianceRecord& alliance,
                                                         const War& war) {
  const int64_t start = war.Fighting().start;
  std::vector<const model::AllianceMemberTO*> fighters;
  for (const model::AllianceMemberTO& member : alliance.members) {
    // The later of the two dates decides, and the start itself still counts. The pointers lead
    // into alliance.members, so they last only while that list is unchanged.
    if (std::max(member.joinDate, MayFightSince(player.society, alliance, member.clide)) <= start) {
      fighters.push_back(&member);
    }
  }
  return fighters;
}

// 0 for a real player whom the gateway would have to look up.
int32_t CastleLevelOf(const ServedPlayer& player, std::string_view clide) {
  const model::PlayerTO* own = player.Service().FindOwnPlayer(clide);
  if (!own || !own->villageLayout) return 0;
  for (const config::LayoutEntity& entity : own->villageLayout->entities) {
    const auto* building = player.Data().GetBuildingById(entity.entityId);
    if (HasTag(building, BuildingTags::Castle)) return building->level;
  }
  return 0;
}

// The strongest few of them, the weakest of these first.
std::vector<WarNodeTO> ListNodes(const ServedPlayer& player,
                                 const gateway::AllianceRecord& defenders, const War& war) {
  constexpr size_t kMost = 5;
  constexpr int32_t kPointsOfFirst = 20;
  auto members = ListFighters(player, defenders, war);
  std::ranges::stable_sort(members, {}, &model::AllianceMemberTO::honor);
  // The sort is ascending, so the least honoured are at the front: of seven fighters the first two
  // go and five stay. Being stable, it leaves members of equal honour in list order.
  if (members.size() > kMost) members.erase(members.begin(), members.end() - kMost);
  std::vector<WarNodeTO> nodes;
  for (const model::AllianceMemberTO* member : members) {
    // Places count from 1 at the weakest. Five bases are worth 20, 40, 60, 80 and 100 points; with
    // three, the strongest is worth 60.
    const auto place = static_cast<int32_t>(nodes.size()) + 1;
    nodes.push_back({.nodeId = member->clide,
                     .playerName = member->name,
                     .clide = member->clide,
                     .snapshotTimestamp = war.stages.front().start,
                     .rewardPoints = place * kPointsOfFirst,
                     .participantId = defenders.info->id,
                     .role = member->role,
                     .castleLevel = CastleLevelOf(player, member->clide)});
  }
  return nodes;
}

// ---- The attacks ----

void Count(const WarAttack& attack, const War& war, WarProgressItemTO& side,
           WarPlayerProgressTO& player) {
  auto* node = Find(player.progress, [&](auto& each) { return each.nodeId == attack.nodeId; });
  if (!node) node = &player.progress.emplace_back(model::WarNodeProgressTO{attack.nodeId});
  ++node->attempts;
  ++player.strikes;
  player.morale = std::max(player.morale, 1) - 1;
  // No outcome is saved yet. The attempt, the strike and the morale are spent already, but wins,
  // losses and points stay as they were.
  if (attack.savedTime == 0) return;
  node->lastBattleId = attack.battleId;
  node->state = attack.won ? model::WarNodeState::Won : model::WarNodeState::Lost;
  if (!attack.won) {
    ++player.losses;
    return;
  }
  const auto* base = Find(side.nodes, [&](auto& each) { return each.nodeId == attack.nodeId; });
  // node->attempts includes this one. With 3 strikes allowed, a base of 40 points brings 40 * 3 =
  // 120 at the first attempt, 80 at the second and 40 at the third.
  const int32_t attemptsLeft = static_cast<int32_t>(RulesOf(war).maxStrikes) - node->attempts;
  const int32_t points = base ? base->rewardPoints * (attemptsLeft + 1) : 0;
  ++player.wins;
  ++player.morale;
  player.strikes = 0;  // they are for each base
  player.points += points;
  side.points += points;
  side.lastScoreChangeTS = std::max(side.lastScoreChangeTS, attack.savedTime);
}

void FightAsBot(const War& war, int64_t time, WarProgressItemTO& side,
                WarPlayerProgressTO& player) {
  constexpr size_t kAttacksOfBot = 8;
  constexpr float kChanceToWin = 0.55f;
  const TimedStage& fighting = war.Fighting();
  // The seed is made of the war and the player, and all the times are drawn before the first
  // outcome. A later call thus repeats the earlier attacks and goes on from there, so none of them
  // needs storing.
  QVRandom random = RandomOf(war.id + player.clide);
  std::vector<int64_t> times(kAttacksOfBot);
  for (int64_t& attackTime : times) {
    attackTime =
        fighting.start +
        static_cast<int64_t>(random.GetFloat() * static_cast<float>(fighting.end - fighting.start));
  }
  std::ranges::sort(times);
  for (const int64_t attackTime : times) {
    const bool isOut = std::cmp_greater_equal(player.strikes, RulesOf(war).maxStrikes);
    // As the times are sorted, the first one beyond the asked moment ends the loop. The check of
    // wins also guards the index below, where wins is the place of the next base.
    if (attackTime > time || isOut || player.wins >= std::ssize(side.nodes)) return;
    Count({.time = attackTime,
           .nodeId = side.nodes[static_cast<size_t>(player.wins)].nodeId,
           .savedTime = attackTime,
           .won = random.Chance(kChanceToWin)},
          war, side, player);
  }
}

WarProgressItemTO DescribeSide(const ServedPlayer& player, const War& war, const WarSide& own,
                               std::vector<WarNodeTO> bases, int64_t time) {
  WarProgressItemTO side{.nodes = std::move(bases), .alliance = Describe(*own.alliance)};
  bool hasAttacked = false;
  for (const model::AllianceMemberTO* member : ListFighters(player, *own.alliance, war)) {
    WarPlayerProgressTO progress{.clide = member->clide,
                                 .morale = static_cast<int32_t>(RulesOf(war).initialMorale),
                                 .name = member->name,
                                 .role = member->role,
                                 .flag = member->flag};
    if (player.Service().FindOwnPlayer(member->clide)) {
      if (!own.isIdle) FightAsBot(war, time, side, progress);
    } else if (own.attacks) {
      for (WarAttack attack : *own.attacks) {
        // The end of the fighting is exclusive but the asked moment inclusive, hence time + 1.
        // With fighting from 1000 to 2000, a view at 1500 counts attacks from 1000 to 1500, and
        // one at 3000 those up to 1999.
        if (attack.clide != member->clide || attack.time < war.Fighting().start ||
            attack.time >= std::min(war.Fighting().end, time + 1)) {
          continue;
        }
        // An outcome saved after the asked moment wasn't known then, so the battle counts as still
        // open. This changes the loop's copy, not the record.
        if (attack.savedTime > time) attack.savedTime = 0;
        Count(attack, war, side, progress);
      }
    }
    hasAttacked |= !progress.progress.empty();
    side.playerProgress.push_back(std::move(progress));
  }
  // A side without any fighters forfeits as well, but no side does before the fighting has ended.
  side.forfeited = !hasAttacked && time >= war.Fighting().end;
  return side;
}

}  // namespace

const TimedStage& War::Fighting() const {
  return *FindStage(stages, config::ContestStageType::ContestStageInProgress);
}

uint32_t StrikesOf(const War& war) {
  return RulesOf(war).maxStrikes;
}

gateway::WarBases ChooseBases(const ServedPlayer& player, const War& war) {
  return {.warId = war.id,
          .own = ListNodes(player, *war.sides[0].alliance, war),
          .rivals = ListNodes(player, *war.sides[1].alliance, war)};
}

std::vector<WarProgressItemTO> DescribeSides(const ServedPlayer& player, const War& war,
                                             int64_t time) {
  // An earlier moment is replayed even when a result is kept, because the result shows the final
  // state.
  if (war.result && time >= war.Fighting().end) return war.result->warProgressItems;
  const gateway::WarBases bases = war.bases ? *war.bases : ChooseBases(player, war);
  return {DescribeSide(player, war, war.sides[0], bases.rivals, time),
          DescribeSide(player, war, war.sides[1], bases.own, time)};
}

model::ContestTO DescribeWarStage(const ServedPlayer& player, const War& war,
                                  const TimedStage& stage, int64_t time) {
  model::ContestTO state = NameStage(war.id, *war.contest, stage);
  state.warProgress.Ensure().warProgressItems = DescribeSides(player, war, time);
  return state;
}

WarPosition FindPosition(const std::vector<WarProgressItemTO>& sides, const std::string& clide) {
  for (const WarProgressItemTO& side : sides) {
    const auto* progress =
        Find(side.playerProgress, [&](auto& each) { return each.clide == clide; });
    if (!progress) continue;
    // Bases are attacked in order, so the number of wins is the index of the next: after 2 wins it
    // is nodes[2]. Both pointers returned lead into `sides`, which must outlive them.
    const auto next = static_cast<size_t>(progress->wins);
    return {progress, next < side.nodes.size() ? &side.nodes[next] : nullptr};
  }
  return {};
}

}  // namespace vorn
