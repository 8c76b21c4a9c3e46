// What all contests have in common: who may enter, one stage after the other by the clock alone,
// what is told of them, and the prizes.
#pragma once

#include <cstdint>
#include <limits>
#include <string>
#include <string_view>
#include <vector>

#include "records/forward.h"
#include "records/gateway/game.h"

namespace vorn {

class ServedPlayer;

// Whether there is such a contest of that type, and it is open to him.
bool MayEnter(ServedPlayer& player, std::string_view contestTemplateId, config::ContestType type);

struct TimedStage {
  const config::ContestStage* stage;
  int64_t start;  // [Unix ms]
  int64_t end;    // of one that never ends: the end of time
};

// Of a contest that began with its first stage at `start`. Nothing follows a stage without an end.
std::vector<TimedStage> ListStages(ServedPlayer& player, const config::ContestTemplate& contest,
                                   int64_t start);
int64_t FindStageEnd(ServedPlayer& player, const config::ContestStage& stage, int64_t start);
int64_t ShowEnd(int64_t stageEnd);  // as clients are told: 0 for a stage that never ends
// The first of that type; null for none, or if one without an end comes before it.
const TimedStage* FindStage(const std::vector<TimedStage>& stages, config::ContestStageType type);
// The one that runs at the player's time, which isn't before the first.
const TimedStage& FindCurrent(const std::vector<TimedStage>& stages, int64_t time);

// A contest's state without its standings, which each kind has in its own way.
model::ContestTO NameStage(const std::string& id, const config::ContestTemplate& contest,
                           const TimedStage& stage);

void TellOfStage(ServedPlayer& player, const model::ContestTO& state);
void TellOfStage(ServedPlayer& player, std::vector<std::string> clides,
                 const model::ContestTO& state);
void TellOfParticipant(ServedPlayer& player, std::vector<std::string> clides,
                       const model::ContestParticipantUpdateTO& update);
// He had counted on a battle that arrives when all is settled.
void TellOfLateBattle(ServedPlayer& player);

// Those with a client, who were there by that time.
std::vector<std::string> ListRealMembers(const ServedPlayer& player,
                                         const gateway::AllianceRecord& alliance,
                                         int64_t joinedBy = std::numeric_limits<int64_t>::max());

// What he hasn't heard yet of the last contest would end the next one for his client.
void ForgetStages(ServedPlayer& player, const std::string& contestTemplateId);

// The prizes of that stage for a place, from 1.
void GrantPrizes(ServedPlayer& player, const config::ContestStage& stage, int64_t place,
                 config::RewardSourceType source);

}  // namespace vorn
