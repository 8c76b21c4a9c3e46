// Decides what the player sees when a battle or its replay is over, and where he goes from there.
#pragma once

#include <functional>
#include <memory>

#include "records/forward.h"

namespace vorn {

class ReplayWorldSetup;
class TileWorld;

namespace PostBattleManager {

void Show(TileWorld& world);  // nothing for a world without a battle
// Once for each result screen. The world may end with the travel that follows.
void ShowPostBattleXpSequenceOrGoHome(TileWorld& world);
// After all that the battle itself has brought. A war may have one more screen.
void GoHome();

// What is replayed leads back to the same result. Nothing, or null, for a world without a
// recording.
bool CanReplay(const TileWorld& world);
void Replay(TileWorld& world, bool recordScreen);
std::unique_ptr<ReplayWorldSetup> GetReplaySetup(TileWorld& world, bool recordScreen);
void ReturnTo(TileWorld& battle);  // from its replay, which stays in view; a result screen follows

// `onEnded` hears whether the player has shown the battle to his alliance.
bool CanShareReplay(TileWorld& world);
void ShareReplay(TileWorld& world, std::function<void(bool shared)> onEnded);

}  // namespace PostBattleManager

}  // namespace vorn
