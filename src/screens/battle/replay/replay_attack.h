// Fetches a stored battle and travels to it, or tells the player why it can't be watched.
#pragma once

#include <functional>

#include "model/profile/battle_replay_id.h"

namespace vorn {

struct ReplayWish {
  BattleReplayId id;
  std::function<void()> onFinishedReplay;  // when it ends or is left; empty: home as usual
  bool allowSharing = false;
  bool recordScreen = false;
};

void StartReplayAttack(ReplayWish wish);  // it goes on when the dialog that asked for it is gone

}  // namespace vorn
