// The end of a battle against another player: its outcome is applied, and its record sent at once.
#pragma once

#include <cstdint>
#include <functional>

#include "net/client/service_command.h"

namespace vorn {

class OnlineState;
class TileWorld;

// It runs inside the world's last tick. `castleLevel` is the defender's, at the battle's start.
namespace SaveBattleCommand {
void CreateAndEnqueue(OnlineState& online, TileWorld& world, int32_t castleLevel);
}

// For the save of any battle: marks it as being saved, and gives what marks it as saved when the
// reply has come. The world may be gone by then.
std::function<void(const VornServiceResp&)> BeginSaving(TileWorld& world);

}  // namespace vorn
