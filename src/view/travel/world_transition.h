// Takes the player from whatever is on the screen to a tile world: scripts have their say, the old
// view departs, and behind the curtain scenery, bundles and view are exchanged. It owns every world
// but the home base, from the start of the travel to it until the player has left it; a battle also
// while he watches its replay.
//
// PrimaryWorld() changes on the way: it is the next world for the scripts, the old one while that
// departs, and the next again from the moment the old view is gone. Whoever wants to know where the
// player is going asks for the Destination.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "system/routines/routine_scheduler.h"
#include "ui/curtain/transition.h"

namespace vorn {

class Session;
class TileWorld;

// The scene without scenery, for the time between two others too.
inline constexpr char kBlankScene[] = "scenes/blank";

// "Downloading Alpha 42", for the curtain.
std::string GetBundleLoadingText(const std::string& bundleName, float progress);

class WorldTransition {
 public:
  explicit WorldTransition(Session& session);
  ~WorldTransition();

  TileWorld& Own(std::unique_ptr<TileWorld> world);
  RoutineHandle GoToWorld(TileWorld& world, std::function<void()> onFinished,
                          Transition::Lock transition);
  bool Travelling() const { return destination_ != nullptr; }
  const TileWorld* Destination() const { return destination_; }  // null when he isn't travelling

  RoutineHandle Start(FrameRoutine routine) { return routines_.Start(std::move(routine)); }
  void Stop();  // all its routines, wherever they are

  bool clientUpdated = false;

 private:
  FrameRoutine LoadWorldTask(TileWorld& world, std::function<void()> onFinished,
                             Transition::Lock transition);
  FrameRoutine RunScriptedActions(const TileWorld& world, int64_t travel);
  FrameRoutine DepartFromCurrentScene(const TileWorld& next);
  void LeaveOldWorldsFor(TileWorld& next);
  FrameRoutine LoadCanvasScene(const TileWorld& world);
  FrameRoutine LoadWorldView(TileWorld& world);

  Session& session_;
  const TileWorld* destination_ = nullptr;
  int64_t travelsBegun_ = 0;
  std::vector<std::unique_ptr<TileWorld>> worlds_;
  RoutineOwner routines_;
};

}  // namespace vorn
