// A recorded battle in a headless world of its own, which shares nothing but the config with any
// other. Its clock stands at the battle's timestamp, so the outcome depends on the request alone.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "model/context/model_context.h"
#include "records/forward.h"
#include "sim/battle/validation/validation_limits.h"
#include "sim/host/world_host.h"

namespace vorn {

class RecordedBattle {
 public:
  // Plays by `data`, which outlives it, whatever config the request names. `appVersion` opens the
  // log, `trace` is as in WorldHost. Throws ValidatorException, like Tick; what else either throws,
  // such as DeadlinePassed, ends the battle as well.
  RecordedBattle(const GameData& data, const validator::ReqValidateBattle& request,
                 const ValidationLimits& limits = {}, std::string appVersion = {},
                 bool trace = false);
  ~RecordedBattle();

  TileWorld& World() const { return *world_; }
  bool IsFinished() const;
  void Tick();
  uint32_t TicksPlayed() const { return ticksPlayed_; }

  model::BattleResultTO Result() const;

 private:
  const ValidationLimits limits_;
  ModelContext context_;
  WorldHost host_;
  std::unique_ptr<TileWorld> world_;
  uint32_t ticksPlayed_ = 0;
};

// To its end, for whoever wants to look at the world afterwards.
std::unique_ptr<RecordedBattle> PlayRecordedBattle(const GameData& data,
                                                   const validator::ReqValidateBattle& request,
                                                   const ValidationLimits& limits = {},
                                                   bool trace = false);

}  // namespace vorn
