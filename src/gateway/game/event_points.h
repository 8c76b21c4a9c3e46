// The points of events, and what they earn on the totaliser. Whoever plays alone fills his own, an
// alliance fills one together.
#pragma once

#include <cstdint>
#include <string>

#include "records/forward.h"

namespace vorn {

class ServedPlayer;

// As the player's config has it or, if that lacks it, as when the event began; null for an unknown
// one.
const config::EventReward* FindEventPrize(const ServedPlayer& player, const std::string& eventId,
                                          const std::string& rewardId);

// What is kept of it for all; null for one that hasn't begun, or of long ago.
gateway::BegunEvent* FindBegunEvent(const ServedPlayer& player, const std::string& eventId);

// To the event that runs; nothing without one.
void AddEventPoints(ServedPlayer& player, int32_t points);
// Grants each step that they reach, unless he has had it.
void SetEventPoints(ServedPlayer& player, const liveconfig::PointsEvent& event, int32_t points);

// The live config as he is served it. An event in which he has scored asks for nothing any more:
// what it requires may have risen since.
liveconfig::LiveConfig LiveConfigFor(const ServedPlayer& player);

}  // namespace vorn
