/*
 * Moves an alliance's league on when a real member is served, and tells the members what has
 * happened meanwhile. AdvanceLeague keeps the results of ended wars, chooses the bases of the
 * current one, settles the league once, sends the news since the player was last told, and clears
 * a finished league away. Attacks enter the league's record in two steps, BeginWarAttack and
 * FinishWarAttack. A season points into that record, so steps that change past wars or bases are
 * followed by finding it anew.
 */
#include "gateway/game/contests/leagues.h"

#include <algorithm>
#include <iterator>
#include <string>
#include <utility>
#include <vector>

#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "gateway/game/contests/league_result.h"
#include "gateway/game/contests/league_season.h"
#include "gateway/game/served_player.h"
#include "gateway/game/society/alliances.h"
#include "gateway/game/society/news.h"
#include "model/alliance/alliance_roles.h"
#include "model/contests/leagues.h"
#include "model/contests/war_stages.h"
#include "records/config/meta.h"

namespace vorn {
namespace {

using commands::NotificationType;
using config::ContestStageType;
using config::ContestType;
using gateway::AllianceRecord;

// ---- What he is told ----

// By their beginnings.
using BegunStages = std::vector<std::pair<int64_t, model::ContestTO>>;

// Of the own wars alone, each stage described as of its beginning. The span leaves out `after` and
// takes in `until`: from 1000 to 5000, a stage at 1000 is left out and one at 5000 is in, so spans
// that follow each other repeat nothing.
BegunStages ListWarStages(const ServedPlayer& player, const LeagueSeason& season, int64_t after,
                          int64_t until) {
  BegunStages begun;
  for (const auto& round : season.wars) {
    const War& war = round[0];
    for (const TimedStage& stage : war.stages) {
      // The next war follows at once.
      if (&stage == &war.stages.back() && &round != &season.wars.back()) continue;
      if (stage.start <= after || stage.start > until) continue;
      begun.emplace_back(stage.start, DescribeWarStage(player, war, stage, stage.start));
    }
  }
  return begun;
}

// These two by the first member who sees it: when the others come, the next league may run already.
void TellMatesOfWars(ServedPlayer& player, const LeagueSeason& season, int64_t until) {
  const std::vector<std::string> members = ListRealMembers(player, season.own);
  std::vector<std::pair<std::string, int64_t>> mates;
  player.ForEachOther([&](const gateway::Account& other) {
    const std::string& clide = other.player->profile->clide;
    if (Contains(members, clide)) mates.emplace_back(clide, other.contestsToldTime);
  });
  for (const auto& [clide, toldTime] : mates) {
    for (const auto& [time, state] : ListWarStages(player, season, toldTime, until)) {
      TellOfStage(player, {clide}, state);
    }
  }
}

// Whoever comes after a week hears how the last league has ended, and not all of them.
void ForgetFormerLeagues(ServedPlayer& player, const LeagueSeason& season,
                         const std::vector<std::string>& clides) {
  for (gateway::News& news : player.society.news) {
    const model::ContestTO* state = news.notification->contestStateChange.get();
    const auto* change = news.notification->allianceLeagueChange.get();
    // News of a war's stage has no klProgress and stays. So does a change that names no contest.
    const bool isOfFormer =
        (state && state->klProgress && state->id != season.record.id) ||
        (change && !change->contestId.empty() && change->contestId != season.record.id);
    if (!isOfFormer) continue;
    std::erase_if(news.clides, [&](const std::string& clide) { return Contains(clides, clide); });
  }
}

void TellMatesOfEnd(ServedPlayer& player, const LeagueSeason& season, const TimedStage& stage) {
  std::vector<std::string> mates = ListRealMembers(player, season.own);
  // He is told by TellOfStages, from his own time on.
  std::erase(mates, player.Clide());
  if (mates.empty()) return;
  ForgetFormerLeagues(player, season, mates);
  // Described as of the stage's beginning, not of now, so the news doesn't depend on when the
  // first member comes.
  TellOfStage(player, std::move(mates), DescribeLeagueStage(player, season, stage, stage.start));
}

// With knowsResult the league was settled on an earlier visit, by him or by a mate, and the wars
// and the result were told then. What is left for him is the final stage, and war stages after the
// result.
void TellOfStages(ServedPlayer& player, const LeagueSeason& season, int64_t toldTime,
                  bool knowsResult) {
  const TimedStage* post = season.Find(ContestStageType::ContestStagePost);
  BegunStages begun;
  const auto add = [&](const TimedStage& stage, const auto& describe) {
    if (toldTime < stage.start && stage.start <= player.nowMs) {
      begun.emplace_back(stage.start, describe(stage));
    }
  };
  for (const TimedStage& stage : season.stages) {
    if (knowsResult && stage.stage->type != ContestStageType::ContestStageFinished) continue;
    add(stage, [&](auto& each) { return DescribeLeagueStage(player, season, each, each.start); });
  }
  // With a later round the league itself goes out again, with the table as it stood when that
  // round began. The first round needs none: its start is that of the league's InProgress stage,
  // which is handled above.
  if (const size_t current = RoundAt(season, player.nowMs); current > 0 && !knowsResult) {
    // FindSeason gives no season without this stage, so it may be dereferenced.
    const TimedStage& rounds = *season.Find(ContestStageType::ContestStageInProgress);
    add(season.wars[current][0].stages.front(),
        [&](auto& first) { return DescribeLeagueStage(player, season, rounds, first.start); });
  }
  // If the result came at 8000 and he was last told at 3000, the war stages up to 8000 were told
  // along with it, and the list goes on from there.
  const int64_t knownWars = knowsResult && post ? std::max(toldTime, post->start) : toldTime;
  std::ranges::move(ListWarStages(player, season, knownWars, player.nowMs),
                    std::back_inserter(begun));
  // Stable: where a league stage and a war stage begin together, the league's goes first.
  std::ranges::stable_sort(begun, {}, &BegunStages::value_type::first);
  for (const auto& [time, state] : begun) TellOfStage(player, state);
}

void TellOfFighter(ServedPlayer& player, std::vector<std::string> clides,
                   const model::WarProgressItemTO& side,
                   const model::WarPlayerProgressTO& fighter) {
  Tell(player,
       {.notification = commands::NotificationTO{.type = NotificationType::WarProgressUpdate,
                                                 .warProgressUpdate =
                                                     model::WarPlayerProgressUpdateTO{
                                                         .playerProgress = fighter,
                                                         .pointsTotal = side.points,
                                                         .participantId = side.alliance->id,
                                                         .faction = side.alliance->faction}},
        .clides = std::move(clides)});
}

// Of the gateway's own. A real one's attack is told when it arrives.
void TellOfFighters(ServedPlayer& player, const War& war, int64_t toldTime) {
  const auto before = DescribeSides(player, war, toldTime);
  for (const model::WarProgressItemTO& side : DescribeSides(player, war, player.nowMs)) {
    for (const model::WarPlayerProgressTO& fighter : side.playerProgress) {
      if (!player.Service().FindOwnPlayer(fighter.clide)) continue;
      // Nothing is told of a fighter whose number of battles is the same at both times. One who
      // had no place before is told of in any case.
      const auto* old = FindPosition(before, fighter.clide).progress;
      if (old && old->wins + old->losses == fighter.wins + fighter.losses) continue;
      TellOfFighter(player, {player.Clide()}, side, fighter);
    }
  }
}

void TellOfEntry(ServedPlayer& player, std::vector<std::string> clides, const LeagueSeason& season,
                 const model::KLProgressItemTO& entry) {
  TellOfParticipant(player, std::move(clides),
                    {.contestTemplateId = season.contest.id,
                     .contestId = season.record.id,
                     .participantId = entry.alliance->id,
                     .klProgress = entry});
}

void TellOfTable(ServedPlayer& player, const LeagueSeason& season, int64_t toldTime) {
  const auto before = DescribeTable(player, season, toldTime);
  for (const model::KLProgressItemTO& entry : DescribeTable(player, season, player.nowMs)) {
    // Found by id, since the rank may have changed. Both tables hold the same four alliances, so
    // it is there.
    const auto* old =
        Find(before, [&](const auto& each) { return each.alliance->id == entry.alliance->id; });
    if (old->totalRaidPoints == entry.totalRaidPoints && old->wins == entry.wins) continue;
    TellOfEntry(player, {player.Clide()}, season, entry);
  }
}

void TellOfOwnEntry(ServedPlayer& player, const LeagueSeason& season,
                    const std::vector<std::string>& members, int64_t now) {
  for (const model::KLProgressItemTO& entry : DescribeTable(player, season, now)) {
    if (entry.alliance->id == season.own.info->id) TellOfEntry(player, members, season, entry);
  }
}

// Before a member can leave, who would take his part in them along. True if another has ended: the
// season is to be found anew then.
bool KeepPastWars(const ServedPlayer& player, const LeagueSeason& season) {
  auto& pastWars = season.record.pastWars;
  const size_t known = pastWars.size();
  // The number of kept results is also the next round to look at. With one kept and the third war
  // still running, the second is added and the loop stops at the third.
  while (pastWars.size() < season.wars.size()) {
    const War& war = season.wars[pastWars.size()][0];
    if (player.nowMs < war.Fighting().end) break;
    // As it stood at the end of the fighting, however late this is noticed.
    pastWars.push_back({.warProgressItems = DescribeSides(player, war, war.Fighting().end)});
  }
  return pastWars.size() > known;
}

// He has fought in time, but a mate was heard first after the war's end: then its result is kept
// already, and his part in it is brought up to date until the league is settled.
void KeepLateAttack(const ServedPlayer& player, const LeagueSeason& season, size_t round) {
  const auto sides = DescribeSides(player, season.wars[round][0], player.nowMs);
  const model::WarPlayerProgressTO* own = FindPosition(sides, player.Clide()).progress;
  model::WarProgressItemTO& kept = season.record.pastWars[round].warProgressItems.front();
  auto* before =
      Find(kept.playerProgress, [&](const auto& each) { return each.clide == player.Clide(); });
  if (!own || !before) return;
  // The difference is added instead of making the sum anew, so the rest of the kept points stays
  // untouched: 40 kept, with 10 of them his, become 45 when he now has 15.
  kept.points += own->points - before->points;
  kept.lastScoreChangeTS = std::max(kept.lastScoreChangeTS, sides.front().lastScoreChangeTS);
  kept.forfeited = false;
  *before = *own;
}

// Which member has been told the result of a war hears what it is now. If the next one has come for
// him, only his chat tells it, after his next login.
void RetellResult(ServedPlayer& player, const War& war, bool isNextOn,
                  const std::vector<std::string>& members) {
  // What is to be told again leaves the list during the walk and is told after it, when no index
  // into the list is in use.
  std::vector<gateway::News> again;
  std::vector<gateway::News>& all = player.society.news;
  for (size_t i = 0; i < all.size();) {
    model::ContestTO* state = all[i].notification->contestStateChange.get();
    const bool isResult =
        state && state->id == war.id && state->stageStartTime >= war.Fighting().end;
    // Corrected in place in any case, so news that stays where it is has the present result, too.
    if (isResult) state->warProgress.Ensure().warProgressItems = war.result->warProgressItems;
    if (!isResult || isNextOn) {
      ++i;
      continue;
    }
    again.push_back(std::move(all[i]));
    all.erase(all.begin() + static_cast<std::ptrdiff_t>(i));
  }
  for (gateway::News& news : again) {
    // Whoever has left the alliance since isn't told again, and news without a reader is dropped.
    std::erase_if(news.clides, [&](const auto& clide) { return !Contains(members, clide); });
    if (!news.clides.empty()) Tell(player, std::move(news));
  }
}

// All members hear of an attack when it arrives, which may be after the war.
void TellOfAttack(ServedPlayer& player, const LeagueSeason& season, size_t round) {
  const War& war = season.wars[round][0];
  const int64_t now = TimeForOthers(player);
  const bool isNextOn = RoundAt(season, now) > round;
  const std::vector<std::string> members = ListRealMembers(player, season.own);
  // With a kept result the news of it is brought up to date. Without one the members hear of his
  // attack, unless the next round has begun for them; then just the table entry below goes out.
  if (war.result) {
    RetellResult(player, war, isNextOn, members);
  } else if (!isNextOn) {
    const auto sides = DescribeSides(player, war, now);
    const auto* own = FindPosition(sides, player.Clide()).progress;
    if (own) TellOfFighter(player, members, sides.front(), *own);
  }
  TellOfOwnEntry(player, season, members, now);
}

// True if they were settled now: the season is to be found anew then.
bool SettleBases(const ServedPlayer& player, const LeagueSeason& season) {
  // The bases belong to one war, found by its id, and replace those of the war before. So what
  // ChooseBases returns has to bear this war's id: otherwise this would be true again at each
  // call, and AdvanceLeague would call itself without end.
  const War& war = season.wars[RoundAt(season, player.nowMs)][0];
  if (war.bases || player.nowMs < war.Fighting().start) return false;
  season.record.bases = ChooseBases(player, war);
  return true;
}

// ---- Its beginning ----

void Begin(ServedPlayer& player, AllianceRecord& alliance, const std::string& contestTemplateId) {
  alliance.league = gateway::League{.id = player.MakeId("league"),
                                    .contestTemplateId = contestTemplateId,
                                    .startTime = player.nowMs,
                                    .gameConfig = player.Data().version};
}

// One league follows the other, also while nobody is there. Those that nobody saw are as if they
// had never been: there is only the one that runs now, and it is as far as it would be.
void BeginWhereBotsLead(ServedPlayer& player, AllianceRecord& alliance, int64_t lastEnd) {
  const auto* commander = Find(alliance.members, [&](const auto& member) {
    return GetRole(player.Data(), member.role) == GetCreatorRole(player.Data());
  });
  // Where a real player leads nothing begins by itself: it takes StartLeague.
  if (!commander || !player.Service().FindOwnPlayer(commander->clide)) return;
  // Before the level is looked up, so that the next league is already that of the new level. An
  // alliance whose league is still 0 enters at level 1.
  if (alliance.info->leaguePromotionEarned) Promote(player, alliance);
  const auto* level = FindLeagueLevel(player.Data(), std::max(alliance.info->league, 1));
  if (!level || !level->contest()) return;
  Begin(player, alliance, level->contest_id);
  if (const auto season = FindSeason(player)) {
    const TimedStage* post = season->Find(ContestStageType::ContestStagePost);
    // The length is taken from the league just begun: from now to its result. If the last one
    // ended 250 hours ago and a league takes 100, two have gone by unseen, and the start is moved
    // back by the remaining 50.
    const int64_t length = post ? post->start - player.nowMs : 0;  // 0 too at the highest pace
    if (length > 0) season->record.startTime -= (player.nowMs - lastEnd) % length;
  }
  for (const model::ContestTO& state : DescribeLeague(player)) TellOfStage(player, state);
}

}  // namespace

commands::RespStartKingdomLeague StartLeague(ServedPlayer& player,
                                             const std::string& contestTemplateId) {
  using commands::StartStatus;
  if (const auto running = DescribeLeague(player); !running.empty()) {
    return {StartStatus::AlreadyStarted, running.front()};
  }
  const Membership own = FindMembership(player);
  if (!own || !MayEnter(player, contestTemplateId, ContestType::KingdomLeague)) {
    return {StartStatus::NotAllowed};
  }
  const auto isHeldBack = [&](const model::AllianceMemberTO& member) {
    return MayFightSince(player.society, *own.alliance, member.clide) > player.nowMs;
  };
  if (isHeldBack(*own.member)) return {StartStatus::CommanderNotAllowed};
  const auto& members = own.alliance->members;
  // It takes more than half to refuse: of 5 members, 2 held back are no hindrance and 3 are, and
  // of 4 exactly half is still allowed.
  if (std::ranges::count_if(members, isHeldBack) * 2 > std::ssize(members)) {
    return {StartStatus::NotEnoughEligiblePlayers};
  }
  // The record comes first, because DescribeLeague reads from it whether there is a war to fight.
  Begin(player, *own.alliance, contestTemplateId);
  const auto begun = DescribeLeague(player);
  if (begun.empty()) {
    Logger::WarnCh(kGameLog, "The config has no war that can be fought in", contestTemplateId);
    return {StartStatus::NotAllowed};
  }
  return {StartStatus::Ok, begun.front()};
}

void AdvanceLeague(ServedPlayer& player) {
  const Membership own = FindMembership(player);
  if (!own || player.Service().FindOwnPlayer(player.Clide())) return;
  std::optional<LeagueSeason> season = FindSeason(player);
  // Each returns true after changing the record into which the season's wars point, so everything
  // starts over with a new season. This comes to an end, as at most three results are kept and the
  // bases are chosen once for the current war.
  if (season && (KeepPastWars(player, *season) || SettleBases(player, *season))) {
    return AdvanceLeague(player);
  }
  if (!season) return BeginWhereBotsLead(player, *own.alliance, player.nowMs);

  // Read before it is set below: the member whose visit settles the league must still be told of
  // its result by TellOfStages.
  const bool knowsResult = season->record.isSettled;
  const TimedStage* post = season->Find(ContestStageType::ContestStagePost);
  if (post && player.nowMs >= post->start && !knowsResult) {
    // Done at the first visit after the result, whichever member makes it. The mark keeps later
    // visits from settling it again.
    season->record.isSettled = true;
    SettleLeague(player, *season, *post);
    TellMatesOfWars(player, *season, post->start);
    TellMatesOfEnd(player, *season, *post);
  }
  // Not since he joined: that is dated by when the gateway heard of it, and a stage may have begun
  // on the way. Before it lets him in it catches up.
  const int64_t toldTime = player.account.contestsToldTime;
  TellOfStages(player, *season, toldTime, knowsResult);
  const War& war = season->wars[RoundAt(*season, player.nowMs)][0];
  // Whether some of the fighting lies between the last telling and now. For fighting from 1000 to
  // 5000 that holds when he was told at 4000 and it is 6000 now, but not when he was told at 5000.
  if (toldTime < war.Fighting().end && player.nowMs >= war.Fighting().start) {
    TellOfFighters(player, war, toldTime);
    TellOfTable(player, *season, toldTime);
  }
  const TimedStage& current = FindCurrent(season->stages, player.nowMs);
  if (current.stage->type == ContestStageType::ContestStageFinished) {
    // While the record is still there: the season refers to it and can't be used once the league
    // is taken away below.
    TellMatesOfEnd(player, *season, current);
    const int64_t end = current.start;  // which goes with the record
    own.alliance->league = nullptr;
    BeginWhereBotsLead(player, *own.alliance, end);
  }
}

std::vector<model::ContestTO> DescribeLeague(ServedPlayer& player) {
  const std::optional<LeagueSeason> season = FindSeason(player);
  if (!season) return {};
  std::vector<model::ContestTO> states = {DescribeLeagueStage(
      player, *season, FindCurrent(season->stages, player.nowMs), player.nowMs)};
  // The league comes first, and StartLeague counts on that. The war follows once its first stage
  // has begun, and after the last round it is still the last war.
  const War& war = season->wars[RoundAt(*season, player.nowMs)][0];
  if (player.nowMs >= war.stages.front().start) {
    states.push_back(
        DescribeWarStage(player, war, FindCurrent(war.stages, player.nowMs), player.nowMs));
  }
  return states;
}

std::optional<War> FindWar(ServedPlayer& player) {
  const std::optional<LeagueSeason> season = FindSeason(player);
  if (!season) return std::nullopt;
  const War& war = season->wars[RoundAt(*season, player.nowMs)][0];
  // A copy, but its pointers still lead into the league's record. To be given a war doesn't mean
  // that it is fought now: IsWarFought answers that.
  return player.nowMs >= war.stages.front().start ? std::optional(war) : std::nullopt;
}

void LeaveWar(ServedPlayer& player, const std::string& clide) {
  const std::optional<War> war = FindWar(player);
  // Has to run before the member is taken out: the war is found through the player's alliance, and
  // the member by his place among its fighters. Whoever has no place in it gets no ban.
  if (!war || !IsWarFought(player, player.nowMs) ||
      !FindPosition(DescribeSides(player, *war, player.nowMs), clide).progress) {
    return;
  }
  auto& leftWars = player.society.leftWars;
  // One entry for each member: a new ban takes the place of the old one.
  std::erase_if(leftWars, [&](const auto& each) { return each.clide == clide; });
  leftWars.push_back({clide, FindMembership(player).alliance->info->id,
                      GetEndOfWarBan(war->Fighting().start, war->Fighting().end)});
}

void TellOfWarAfterLeave(ServedPlayer& player, AllianceRecord& alliance) {
  const std::vector<std::string> members = ListRealMembers(player, alliance);
  // Found through the alliance given, since the player himself may be out of it by now.
  const std::optional<LeagueSeason> season = FindSeason(player, &alliance);
  if (members.empty() || !season) return;
  const int64_t now = TimeForOthers(player);
  const War& war = season->wars[RoundAt(*season, now)][0];
  if (now < war.Fighting().start || now >= war.Fighting().end) return;
  Tell(player, {.notification = commands::NotificationTO{.type = NotificationType::WarProgress,
                                                         .warProgress = DescribeWarStage(
                                                             player, war, war.Fighting(), now)},
                .allianceId = alliance.info->id});
  TellOfOwnEntry(player, *season, members, now);
}

bool IsWarFought(ServedPlayer& player, int64_t since) {
  // An attack counts for the war in which it began. With fighting from 1000 to 5000, one begun at
  // 1200 still counts at 4999 but not at 5000, and one begun at 900 doesn't count at all.
  const std::optional<War> war = FindWar(player);
  return war && war->Fighting().start <= since && player.nowMs < war->Fighting().end;
}

void BeginWarAttack(ServedPlayer& player, const commands::PlayerToAttackTO& attack) {
  // Since it was offered the war may have ended, or he may have left.
  if (!IsWarFought(player, attack.villageSnapshotTimestamp)) return;
  // The league is there, or IsWarFought would have been false. FinishWarAttack adds the outcome
  // later and finds the attack by its battleId.
  FindMembership(player).alliance->league->attacks.push_back(
      {.time = player.nowMs,
       .clide = player.Clide(),
       .nodeId = attack.player->profile->clide,  // each base has its owner's id
       .battleId = attack.battleId});
}

bool FinishWarAttack(ServedPlayer& player, const std::string& battleId, bool won) {
  const std::optional<LeagueSeason> season = FindSeason(player);
  if (!season) return false;
  auto* attack = Find(season->record.attacks,
                      [&](const gateway::WarAttack& each) { return each.battleId == battleId; });
  // The settling is checked by itself, because a mate may have brought it about while this
  // player's own time is still within the war.
  const bool counts = attack && !season->record.isSettled && IsWarFought(player, attack->time);
  if (!counts) {
    TellOfOwnPart(player);
    return false;
  }
  // The season's wars point to this list of attacks, so they see the outcome without being found
  // anew.
  attack->savedTime = player.nowMs;
  attack->won = won;
  const size_t round = RoundAt(*season, player.nowMs);
  // Before the telling, which sends the kept result as it is then.
  if (round < season->record.pastWars.size()) KeepLateAttack(player, *season, round);
  TellOfAttack(player, *season, round);
  return true;
}

void TellOfOwnPart(ServedPlayer& player) {
  const std::optional<War> war = FindWar(player);
  if (!war) return;
  const auto sides = DescribeSides(player, *war, player.nowMs);
  const auto* own = FindPosition(sides, player.Clide()).progress;
  if (own) TellOfFighter(player, {player.Clide()}, sides.front(), *own);
}

}  // namespace vorn
