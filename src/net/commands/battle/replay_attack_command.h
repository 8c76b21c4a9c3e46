// Fetches a stored battle, to be watched again. The routine of the screen awaits Execute, and
// travels to what MakeWorldSetup gives or says why there is nothing.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <variant>

#include "net/client/service_command.h"
#include "sim/battle/setups/replays/replay_world_setup.h"

namespace vorn {

class OnlineState;

enum class ReplayFailure : uint8_t {
  Offline,
  General,         // the server doesn't have all of it, or no player could have fought it
  RulesMismatch,   // it was fought under another version of the battle config
  EngineMismatch,  // or of the simulation: it would go another way now
};

struct ReplayAttackCommand {
  // Of an attack on the user's base, which he is shown without having asked.
  static ReplayAttackCommand ForUserBeingAttacked(const model::BattleResultTO& lastDefence,
                                                  std::function<void()> onFinishedReplay);

  VornServiceResult Execute(OnlineState& online) const;
  // When that has ended.
  std::variant<std::unique_ptr<ReplayWorldSetup>, ReplayFailure> MakeWorldSetup(
      OnlineState& online, const VornServiceResult& result) const;

  BattleReplayId replayId;
  std::function<void()> onFinishedReplay;  // when it ends or is left; empty: home as usual
  bool allowSharing = false;
  bool recordScreen = false;
  bool isUserBeingAttackedReplay = false;
};

}  // namespace vorn
