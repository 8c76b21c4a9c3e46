/*
 * Keeps the score of alliances in points events, tells players how it changes and sends the prizes
 * after the end. Points of real members are stored in the alliance's record of an event, while
 * those of bots, except in raids, are worked out anew from a seed. AdvanceAllianceEvents drives
 * it: it settles finished events for all alliances, opens records for running ones and brings the
 * player's totals up to date. Settling writes a ranking into the begun event. From then on totals
 * and ranks are read from it, and new points are turned away.
 */
#include "gateway/game/contests/alliance_events.h"

#include <algorithm>
#include <chrono>

#include "config/game_data.h"
#include "config/operations/live_records.h"
#include "foundation/collections/lists.h"
#include "foundation/math/rounding.h"
#include "gateway/game/contests/contest_stages.h"
#include "gateway/game/contests/raids.h"
#include "gateway/game/event_points.h"
#include "gateway/game/live_cycles.h"
#include "gateway/game/served_player.h"
#include "gateway/game/society/alliances.h"
#include "gateway/game/society/news.h"

namespace vorn {
namespace {

using gateway::AllianceEvent;
using gateway::AllianceRecord;
using liveconfig::PointsEvent;

// ---- Who has scored what ----

// There all must come from the bases.
bool IsRaid(const PointsEvent& event) {
  return !event.allianceRaidBases.empty();
}

// True for the gateway's own players, the bots of this code: nobody reports battles for them, so
// their scores have to be worked out.
bool IsWithoutClient(const ServedPlayer& player, const std::string& clide) {
  return player.Service().FindOwnPlayer(clide);
}

// The seed is the event and the player, so each call gives the same ten battles and only `time`
// decides how many of them have been fought. The score therefore never falls as time goes on.
EventScore ScoreOfBot(const std::string& clide, const PointsEvent& event, int64_t time) {
  constexpr int kBattles = 10;
  EventScore score{.clide = clide};
  QVRandom random = RandomOf(event.id + clide);
  for (int i = 0; i < kBattles; ++i) {
    const auto length = static_cast<float>(event.eventEndTime - event.eventStartTime);
    const int64_t fought = static_cast<int64_t>(event.eventStartTime) +
                           static_cast<int64_t>(random.GetFloat() * length);
    // Drawn before the battle may be skipped, so that those after it get the same numbers at any
    // time.
    const int32_t points = random.Range(20, 71);
    // The battles aren't drawn in order of time, so one that is still to come doesn't end the
    // loop. In an event of four days a draw of 0.25 puts a battle one day after the start.
    if (fought > time) continue;
    score.points += points;
    ++score.battles;
  }
  return score;
}

int32_t SumPoints(const std::vector<EventScore>& scores) {
  // Summed in 64 bits and only then brought into the range of the result.
  int64_t points = 0;
  for (const EventScore& score : scores) points += score.points;
  return Saturate(points);
}

// ---- The records of an alliance ----

// One of long ago is like the others of its name. None if there is no other.
std::optional<PointsEvent> FindEvent(const ServedPlayer& player, const AllianceEvent& record) {
  const std::vector<PointsEvent>& events = player.Service().Live().pointsEvents;
  const PointsEvent* like =
      Find(events, [&](const PointsEvent& each) { return each.id == record.eventId; });
  if (!like) {
    like = Find(events, [&](const PointsEvent& each) {
      return NameOfEvent(each.id) == NameOfEvent(record.eventId);
    });
  }
  if (!like) return std::nullopt;
  // A copy, with the record's own id and times. Bases, tiers and the rest are those of the event
  // that was found.
  PointsEvent event = *like;
  event.id = record.eventId;
  event.eventStartTime = static_cast<uint64_t>(record.startTime);
  event.eventEndTime = static_cast<uint64_t>(record.endTime);
  return event;
}

// ---- How it has ended ----

// What was won in time may arrive later: a lost line takes half a minute, and the lock on a siege's
// base lasts as long as this. At a high pace the event wouldn't be known any more by then.
int64_t FindSettlingTime(const PointsEvent& event) {
  constexpr int64_t kSettlingMs = TimeSpan(std::chrono::minutes(5)).count();
  const auto end = static_cast<int64_t>(event.eventEndTime);
  const int64_t shownMs = static_cast<int64_t>(event.visibleEndTime) - end;
  // An event shown for an hour after its end settles after five minutes; one shown for four
  // minutes settles after two, half of that. If it isn't shown any longer than it runs, it is five
  // minutes again.
  return end + (shownMs > 0 ? std::min(kSettlingMs, shownMs / 2) : kSettlingMs);
}

// The best first; null until it is settled.
const std::vector<gateway::RankedAlliance>* FindFinalRanking(const ServedPlayer& player,
                                                             const std::string& eventId) {
  const gateway::BegunEvent* begun = FindBegunEvent(player, eventId);
  // An empty list counts as unsettled, which is what KeepRanking goes by too.
  return begun && !begun->ranking.empty() ? &begun->ranking : nullptr;
}

// By the first who comes, for all alliances.
void KeepRanking(const ServedPlayer& player, const PointsEvent& event) {
  gateway::BegunEvent* begun = FindBegunEvent(player, event.id);
  // Written once: SettleEvents calls this for each alliance's record, and the later calls find it
  // filled and leave it.
  if (!begun || !begun->ranking.empty()) return;
  // Nothing is kept yet at this point, so RankAlliancesInEvent adds up the scores as of the
  // event's end.
  for (const AllianceScore& score :
       RankAlliancesInEvent(player, event, static_cast<int64_t>(event.eventEndTime))) {
    begun->ranking.push_back({score.alliance->info->id, score.points});
  }
}

int32_t PointsOf(const ServedPlayer& player, const AllianceRecord& alliance,
                 const PointsEvent& event, int64_t time) {
  // The kept points go first, so that a settled total no longer moves. An alliance that isn't in
  // the ranking has its scores added up as before.
  if (const auto* ranking = FindFinalRanking(player, event.id)) {
    const auto* kept =
        Find(*ranking, [&](const auto& each) { return each.allianceId == alliance.info->id; });
    if (kept) return kept->points;
  }
  return SumPoints(ListEventScores(player, alliance, event, time));
}

// ---- What is told and given ----

void TellOfScore(ServedPlayer& player, const PointsEvent& event, int32_t total,
                 const EventScore& by, gateway::News to) {
  to.notification = commands::NotificationTO{
      .type = commands::NotificationType::PointsEventChanged,
      .pointsEventChange = commands::PointsEventChangeTO{
          .eventParticipation = model::PointsEventParticipationTO{event.id, total},
          .contributorClide = by.clide,
          .contributorPoints = by.points}};
  Tell(player, std::move(to));
}

void TellOfBots(ServedPlayer& player, const AllianceRecord& alliance, const PointsEvent& event,
                int32_t total) {
  for (const model::AllianceMemberTO& member : alliance.members) {
    if (!IsWithoutClient(player, member.clide)) continue;
    const auto scoreAt = [&](int64_t time) { return ScoreOfBot(member.clide, event, time); };
    const EventScore score = scoreAt(player.nowMs);
    // A bot is told of only if it has fought since the last telling. With 3 battles then and 5 now
    // there is one message, with the points of all 5.
    if (score.battles == scoreAt(player.account.contestsToldTime).battles) continue;
    TellOfScore(player, event, total, score, {.clides = {player.Clide()}});
  }
}

void Count(ServedPlayer& player, AllianceRecord& alliance, const PointsEvent& event,
           const EventScore& score) {
  auto& contributions = EventOf(alliance, event).contributions;
  auto* by = Find(contributions, [&](const auto& each) { return each.clide == score.clide; });
  if (!by) by = &contributions.emplace_back(gateway::EventContribution{.clide = score.clide});
  by->points = Saturate(int64_t{by->points} + score.points);
  by->battles += score.battles;
  // Only after the sums above, for the message has the member's whole score and the alliance's new
  // total, not just what was added.
  TellOfScore(player, event, PointsOf(player, alliance, event, TimeForOthers(player)),
              {by->clide, by->points}, {.clides = ListRealMembers(player, alliance)});
}

// Everywhere at once, for the alliances stand side by side on the board.
void AdvanceRaid(ServedPlayer& player, const PointsEvent& event) {
  for (AllianceRecord& alliance : player.society.alliances) {
    // Only alliances with a record of the event and a real member are advanced. For one without a
    // record ListEventScores works out the raid from its bots.
    const bool isWatched =
        Find(alliance.events, [&](const auto& each) { return each.eventId == event.id; }) &&
        !ListRealMembers(player, alliance).empty();
    if (!isWatched) continue;
    for (const EventScore& score : VisitRaidBases(player, alliance, event)) {
      Count(player, alliance, event, score);
    }
  }
}

void SendPrizes(ServedPlayer& player, const AllianceRecord& alliance, const PointsEvent& event,
                const std::vector<std::string>& heirs) {
  const auto ranking =
      RankAlliancesInEvent(player, event, static_cast<int64_t>(event.eventEndTime));
  // Compared by address: the ranking points at the records in the society, of which this alliance
  // is one.
  const auto own = std::ranges::find(ranking, &alliance, &AllianceScore::alliance);
  // The first in the ranking has rank 1, so an index of 2 asks for the tier of rank 3.
  const int32_t tier = FindEventTier(event, static_cast<int32_t>(own - ranking.begin()) + 1);
  // An alliance that isn't in the ranking got a rank behind the last one above and is sorted out
  // only here. So is one without points, even if there is a tier for its rank.
  if (own == ranking.end() || tier < 0 || own->points <= 0) return;
  for (const std::string& rewardId : event.leaderboard->tiers[static_cast<size_t>(tier)].rewards) {
    const auto* prize = FindEventPrize(player, event.id, rewardId);
    if (!prize || !prize->reward) continue;
    // Each heir gets the whole prize; it isn't shared out.
    for (const std::string& clide : heirs) {
      // Dated to the last millisecond before the event's end.
      auto& sent = player.society.sentRewards.emplace_back(
          gateway::SentReward{.clide = clide,
                              .reward = prize->reward,
                              .earnedTime = static_cast<int64_t>(event.eventEndTime) - 1});
      sent.reward->sourceType = config::RewardSourceType::PointsEventLeaderboard;
      sent.reward->sourceId = rewardId;
    }
  }
}

// Of all alliances, by the first who comes: those whom a prize is for may all have left theirs.
void SettleEvents(ServedPlayer& player) {
  for (AllianceRecord& alliance : player.society.alliances) {
    for (AllianceEvent& record : alliance.events) {
      if (record.isSettled || player.nowMs < record.endTime) continue;
      // The heirs are noted at the first visit after the end and then left alone, so one who
      // leaves before the prizes are sent still gets his. While the list is empty it is asked for
      // again.
      if (record.heirs.empty()) record.heirs = ListRealMembers(player, alliance, record.endTime);
      const std::optional<PointsEvent> event = FindEvent(player, record);
      if (!event || player.nowMs < FindSettlingTime(*event)) continue;
      // The last moves of a raid have to be counted before the ranking is kept, for that fixes the
      // points. AdvanceRaid covers all alliances, and once the ranking is there the next record
      // skips it. It counts only where a record exists, so EventOf adds none while these loops
      // hold references.
      if (IsRaid(*event) && !IsSettled(player, *event)) AdvanceRaid(player, *event);
      KeepRanking(player, *event);
      // The ranking is made once for all, but prizes go out alliance by alliance, so each record
      // has its own mark. It keeps a later visit from sending them again.
      record.isSettled = true;
      SendPrizes(player, alliance, *event, record.heirs);
    }
  }
}

}  // namespace

// The reference that is returned holds only until a record is added to or erased from the same
// alliance.
AllianceEvent& EventOf(AllianceRecord& alliance, const PointsEvent& event) {
  constexpr size_t kKept = 8;
  const auto isOfIt = [&](const AllianceEvent& each) { return each.eventId == event.id; };
  if (AllianceEvent* known = Find(alliance.events, isOfIt)) return *known;
  // With eight kept, a ninth event pushes out the one that was added first.
  if (alliance.events.size() >= kKept) alliance.events.erase(alliance.events.begin());
  return alliance.events.emplace_back(
      AllianceEvent{.eventId = event.id,
                    .startTime = static_cast<int64_t>(event.eventStartTime),
                    .endTime = static_cast<int64_t>(event.eventEndTime)});
}

void TellOfEvent(ServedPlayer& player, const PointsEvent& event) {
  const Membership own = FindMembership(player);
  if (!own) return;
  // No contributor is named, so this tells just the alliance's total.
  TellOfScore(player, event, PointsOf(player, *own.alliance, event, player.nowMs), /*by=*/{},
              {.clides = {player.Clide()}});
}

void ContributeToEvent(ServedPlayer& player, const PointsEvent& event, int32_t points) {
  const Membership own = FindMembership(player);
  if (!own) return;
  // Points that come after the ranking is kept couldn't change the total any more, so they aren't
  // stored.
  if (IsSettled(player, event)) {
    TellOfLateBattle(player);
    return TellOfEvent(player, event);  // he has counted on the points
  }
  Count(player, *own.alliance, event, {player.Clide(), points, /*battles=*/1});
  // Taken after Count, so that the new points are in it.
  SetEventPoints(player, event, PointsOf(player, *own.alliance, event, player.nowMs));
}

void AdvanceAllianceEvents(ServedPlayer& player) {
  if (IsWithoutClient(player, player.Clide())) return;
  // Before the membership is looked up, so that a player without an alliance settles events for
  // the others as well.
  SettleEvents(player);
  const Membership own = FindMembership(player);
  if (!own) return;
  for (const PointsEvent& event : player.Service().Live().pointsEvents) {
    if (event.eventType == liveconfig::PointsEventType::Alliance &&
        IsWithin(player.Now(), event.eventStartTime, event.eventEndTime)) {
      // Opens a record while the event runs, even if nobody has scored yet. Without one
      // AdvanceRaid would pass the alliance over, and SettleEvents would note no heirs.
      EventOf(*own.alliance, event);
    }
  }
  for (AllianceEvent& record : own.alliance->events) {
    const std::optional<PointsEvent> event = FindEvent(player, record);
    if (!event) continue;
    const int64_t settlingTime = FindSettlingTime(*event);
    // He was last told after it had settled, so there is nothing new to say.
    if (player.account.contestsToldTime > settlingTime) continue;
    if (IsRaid(*event) && !IsSettled(player, *event)) AdvanceRaid(player, *event);
    // Whoever joined after the end has no share in the event's points.
    if (own.member->joinDate <= record.endTime) {
      const int32_t total = PointsOf(player, *own.alliance, *event, player.nowMs);
      SetEventPoints(player, *event, total);
      // In a raid the bots' points go through Count, which tells of them itself.
      if (!IsRaid(*event)) TellOfBots(player, *own.alliance, *event, total);
      if (player.nowMs >= settlingTime) TellOfEvent(player, *event);
    }
  }
}

bool IsSettled(const ServedPlayer& player, const PointsEvent& event) {
  return FindFinalRanking(player, event.id) != nullptr;
}

std::vector<model::PointsEventParticipationTO> ListEventPoints(const ServedPlayer& player) {
  std::vector<model::PointsEventParticipationTO> points = player.account.eventPoints;
  const Membership own = FindMembership(player);
  for (const PointsEvent& event : player.Service().Live().pointsEvents) {
    // Points stay for events that aren't an alliance's, and for those whose end he saw as a
    // member. Without an alliance, or with a joinDate after the end, they are left out of this
    // copy; the account keeps them.
    if (event.eventType != liveconfig::PointsEventType::Alliance ||
        (own && std::cmp_less_equal(own.member->joinDate, event.eventEndTime))) {
      continue;
    }
    std::erase_if(points, [&](const auto& each) { return each.eventId == event.id; });
  }
  return points;
}

std::vector<EventScore> ListEventScores(const ServedPlayer& player, const AllianceRecord& alliance,
                                        const PointsEvent& event, int64_t time) {
  std::vector<EventScore> scores;
  const auto* record =
      Find(alliance.events, [&](const AllianceEvent& each) { return each.eventId == event.id; });
  if (IsRaid(event)) {
    // With a record, the raid's points are taken from its contributions, where AdvanceRaid puts
    // them; adding the bots' scores to that would count them twice.
    if (!record) scores = ListRaidScoresOfBots(player, alliance, event, time);
  } else {
    for (const model::AllianceMemberTO& member : alliance.members) {
      const bool wasThere = std::cmp_less_equal(member.joinDate, event.eventEndTime);
      if (wasThere && IsWithoutClient(player, member.clide)) {
        scores.push_back(ScoreOfBot(member.clide, event, time));
      }
    }
  }
  if (record) {
    // By the record and not by the members, so that the points of one who has left still count.
    for (const gateway::EventContribution& by : record->contributions) {
      scores.push_back({by.clide, by.points, by.battles});
    }
  }
  std::erase_if(scores, [](const EventScore& score) { return score.battles == 0; });
  // Stable, so that equal scores keep the order in which they were listed.
  std::ranges::stable_sort(scores, std::greater(), &EventScore::points);
  return scores;
}

std::vector<AllianceScore> RankAlliancesInEvent(const ServedPlayer& player,
                                                const PointsEvent& event, int64_t time) {
  std::vector<AllianceScore> ranking;
  // Once kept, the ranking is given as it is, whatever `time` says.
  if (const auto* kept = FindFinalRanking(player, event.id)) {
    for (const gateway::RankedAlliance& each : *kept) {
      ranking.push_back({FindAlliance(player.society, each.allianceId), each.points});
    }
    return ranking;
  }
  for (const AllianceRecord& alliance : player.society.alliances) {
    ranking.push_back({&alliance, SumPoints(ListEventScores(player, alliance, event, time))});
  }
  // Alliances with equal points keep their order in the society and still get different ranks.
  std::ranges::stable_sort(ranking, std::greater(), &AllianceScore::points);
  return ranking;
}

int32_t FindEventTier(const PointsEvent& event, int32_t rank) {
  if (!event.leaderboard) return -1;
  const auto& tiers = event.leaderboard->tiers;
  // Both ends belong to a tier, and the first that fits is taken. With tiers of 1 to 1 and 2 to 5,
  // rank 3 gives index 1 and rank 6 gives -1.
  const auto found = std::ranges::find_if(tiers, [rank](const auto& tier) {
    return tier.ranks && tier.ranks->min <= rank && rank <= tier.ranks->max;
  });
  return found == tiers.end() ? -1 : static_cast<int32_t>(found - tiers.begin());
}

}  // namespace vorn
