/*
 * Treats tournament, elite mode, alliance events and league as one set: they are advanced together
 * up to the player's clock, and their states are gathered into one list. The account's
 * contestsToldTime marks how far that has come. Joining an alliance advances only the alliance
 * events and the league.
 */
#include "gateway/game/contests/contests.h"

#include "gateway/game/contests/alliance_events.h"
#include "gateway/game/contests/elite_mode.h"
#include "gateway/game/contests/league_result.h"
#include "gateway/game/contests/leagues.h"
#include "gateway/game/contests/tournaments.h"
#include "gateway/game/served_player.h"
#include "gateway/game/society/alliances.h"
#include "model/events/points_event_config.h"

namespace vorn {

void AdvanceContests(ServedPlayer& player) {
  if (player.nowMs <= player.account.contestsToldTime) return;
  AdvanceTournament(player);
  AdvanceEliteMode(player);
  AdvanceAllianceEvents(player);
  AdvanceLeague(player);
  // Written last, so the four steps still find the time of the round before; a further call at the
  // same millisecond returns at once.
  player.account.contestsToldTime = player.nowMs;
}

std::vector<model::ContestTO> DescribeContests(ServedPlayer& player) {
  std::vector<model::ContestTO> states;
  if (auto tournament = DescribeTournament(player)) states.push_back(std::move(*tournament));
  if (player.account.eliteMode) states.push_back(*player.account.eliteMode);
  std::vector<model::ContestTO> league = DescribeLeague(player);
  const bool hasWar = league.size() > 1;
  for (model::ContestTO& state : league) states.push_back(std::move(state));
  const Membership own = FindMembership(player);
  if (hasWar || !own) return states;
  // The last war is known until the next one: whoever was in it also hears how its league has
  // ended.
  const auto wars = DescribeHistory(player, own.alliance->info->id).pastAllianceWarContests;
  if (!wars.empty()) states.push_back(wars.back());
  return states;
}

void EnterWithAlliance(ServedPlayer& player, commands::RespClaimMembership& joined) {
  AdvanceAllianceEvents(player);
  AdvanceLeague(player);
  joined.contests = DescribeLeague(player);
  // He must already be a member here, as the membership is used without a test.
  joined.nextAllowedAllianceWarStartTime =
      MayFightSince(player.society, *FindMembership(player).alliance, player.Clide());
  const auto* event = player.User().Context().PointsEvents().GetRunningPointsEventAt(player.Now());
  if (!event || event->eventType != liveconfig::PointsEventType::Alliance) return;
  // Starts with the event's id alone; points that he already has in this event replace it.
  joined.eventParticipation = model::PointsEventParticipationTO{event->id};
  for (const auto& participation : player.account.eventPoints) {
    if (participation.eventId == event->id) joined.eventParticipation = participation;
  }
}

}  // namespace vorn
