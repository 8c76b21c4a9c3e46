// A war between two alliances: each member attacks the other side's bases one after the other, has
// a few attempts for each, and wins more with the first than with the last.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "gateway/game/contests/contest_stages.h"
#include "records/gateway/game.h"

namespace vorn {

class ServedPlayer;

struct WarSide {
  const gateway::AllianceRecord* alliance = nullptr;
  // Of its real players. How the gateway's own fight follows from the war's id.
  const std::vector<gateway::WarAttack>* attacks = nullptr;  // null: it has none
  bool isIdle = false;                                       // nobody there attacks
};

struct War {
  std::string id;
  const config::ContestTemplate* contest = nullptr;
  std::vector<TimedStage> stages;
  WarSide sides[2];
  const gateway::WarBases* bases = nullptr;      // once they are settled; sides[0] are the own
  const model::WarProgressTO* result = nullptr;  // once it is over, if it has been kept

  const TimedStage& Fighting() const;
};

uint32_t StrikesOf(const War& war);  // for each base
gateway::WarBases ChooseBases(const ServedPlayer& player, const War& war);

// Both sides, in their order, as they stand at that time.
std::vector<model::WarProgressItemTO> DescribeSides(const ServedPlayer& player, const War& war,
                                                    int64_t time);
model::ContestTO DescribeWarStage(const ServedPlayer& player, const War& war,
                                  const TimedStage& stage, int64_t time);

// The base that he is to attack next, and what he has done so far.
struct WarPosition {
  const model::WarPlayerProgressTO* progress = nullptr;  // null: he isn't in the war
  const model::WarNodeTO* next = nullptr;                // null: he has beaten all
};
WarPosition FindPosition(const std::vector<model::WarProgressItemTO>& sides,
                         const std::string& clide);

}  // namespace vorn
