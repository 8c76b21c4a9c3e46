/*
 * Sets up a world from a validation request and plays it tick by tick within limits on time, ticks
 * and memory. The constructor checks the request, links copies of its records to the given config
 * and starts the world; the caller then ticks until IsFinished and takes the Result.
 */
#include "sim/battle/validation/recorded_battle.h"

#include <fmt/core.h>

#include <utility>

#include "config/game_data.h"
#include "config/operations/battle_results.h"
#include "foundation/time/world_time.h"
#include "records/net/validator.h"
#include "records/record.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/setups/replays/replay_world_setup.h"
#include "sim/battle/validation/validator_exception.h"
#include "sim/world/tile_world.h"

namespace vorn {
namespace {

// A copy whose references lead into that config; for an absent record one of defaults.
template <class Record>
Record Linked(const veskel::Box<Record>& given, const GameData& data) {
  Record record = given ? *given : Record();
  veskel::Link(record, data.Root());
  return record;
}

}  // namespace

RecordedBattle::RecordedBattle(const GameData& data, const validator::ReqValidateBattle& request,
                               const ValidationLimits& limits, std::string appVersion, bool trace)
    : limits_(limits), context_(data), host_(context_) {
  host_.deadline = Deadline(limits.maxDuration);
  CheckRequest(request, data, limits);
  // CheckRequest comes before this, as battleResult is dereferenced here. The clock stands still
  // at the battle's own timestamp, so it gives the same answer whenever the battle is validated.
  context_.now = [timestamp = GetTimestamp(*request.battleResult)] { return timestamp; };
  context_.device.appVersion = std::move(appVersion);
  host_.maxBytesOwned = limits.maxWorldBytes;
  host_.trace = trace;
  world_ = std::make_unique<TileWorld>(std::make_unique<ReplayWorldSetup>(
      host_, Linked(request.villageLayout, data), Linked(request.battleResult, data),
      Linked(request.troopLevels, data), Linked(request.powerCoreLevels, data)));
  world_->SetPaused(false);
}

// Defined here, where TileWorld is a complete type, which a unique_ptr needs to delete it.
RecordedBattle::~RecordedBattle() = default;

bool RecordedBattle::IsFinished() const {
  return world_->BattleDirector()->Stage() == BattleDirectorStage::Finished;
}

void RecordedBattle::Tick() {
  host_.deadline.CheckNow();
  // With a limit of 100, calls 1 to 100 play and the 101st throws. A battle that ends in the 100th
  // tick still passes, because the loops ask IsFinished before they tick again.
  if (ticksPlayed_ == limits_.maxTicks) {
    throw ValidatorException(ValidatorStatus::OverLimit,
                             fmt::format("The battle has not ended after {} ticks.", ticksPlayed_));
  }
  world_->Tick(Constants::WORLD_DELTA_TIME);
  ++ticksPlayed_;
}

model::BattleResultTO RecordedBattle::Result() const {
  return world_->Setup().PopulateToBattleResult(*world_);
}

std::unique_ptr<RecordedBattle> PlayRecordedBattle(const GameData& data,
                                                   const validator::ReqValidateBattle& request,
                                                   const ValidationLimits& limits, bool trace) {
  auto battle = std::make_unique<RecordedBattle>(data, request, limits, std::string(), trace);
  while (!battle->IsFinished()) battle->Tick();
  return battle;
}

}  // namespace vorn
