// Events in which an alliance scores together. The gateway's own players take part in them: what
// each has scored by some time follows from the event's id.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "records/config/live.h"
#include "records/gateway/game.h"

namespace vorn {

class ServedPlayer;

// To his alliance; lost without one, and once the event is settled.
void ContributeToEvent(ServedPlayer& player, const liveconfig::PointsEvent& event, int32_t points);
// How it stands.
void TellOfEvent(ServedPlayer& player, const liveconfig::PointsEvent& event);
// Tells him what the others have scored since he was last told, and grants him the steps that all
// have reached. Some minutes after its end the event is settled, and the members get their prizes.
void AdvanceAllianceEvents(ServedPlayer& player);
// Whether all are told its final ranking, and nothing counts any more.
bool IsSettled(const ServedPlayer& player, const liveconfig::PointsEvent& event);
// His points, without those of alliances in which he wasn't when the event ended.
std::vector<model::PointsEventParticipationTO> ListEventPoints(const ServedPlayer& player);

// What is kept of it for the alliance, from now on if not before.
gateway::AllianceEvent& EventOf(gateway::AllianceRecord& alliance,
                                const liveconfig::PointsEvent& event);

// ---- The boards; the best first ----

struct EventScore {
  std::string clide;
  int32_t points = 0;
  int32_t battles = 0;
};
std::vector<EventScore> ListEventScores(const ServedPlayer& player,
                                        const gateway::AllianceRecord& alliance,
                                        const liveconfig::PointsEvent& event, int64_t time);

struct AllianceScore {
  const gateway::AllianceRecord* alliance = nullptr;  // null: there is none any more
  int32_t points = 0;
};
std::vector<AllianceScore> RankAlliancesInEvent(const ServedPlayer& player,
                                                const liveconfig::PointsEvent& event, int64_t time);

// From 0, or -1.
int32_t FindEventTier(const liveconfig::PointsEvent& event, int32_t rank);

}  // namespace vorn
