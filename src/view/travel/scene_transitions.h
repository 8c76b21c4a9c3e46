// The session's one way from place to place. There is one travel at a time: a new one ends the one
// under way.
//
//   Scenes().GoToWorldSetup(std::move(setup), onArrival, std::move(curtain));
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "records/net/model.h"
#include "ui/curtain/transition.h"
#include "view/travel/scene_cache.h"
#include "view/travel/world_transition.h"

namespace vorn {

class Session;
class WorldSetup;
enum class ReplayFailure : uint8_t;
struct ReplayAttackCommand;

class SceneTransitions {
 public:
  using OnFinished = std::function<void()>;  // not called for a travel that was ended

  // The session keeps it. It answers the online state's questions about battles and travels.
  explicit SceneTransitions(Session& session);
  ~SceneTransitions();

  // ---- Where the player is ----
  bool TravellingOrTransitioning() const;  // or any of the curtain is to be seen
  // With `allowInactive` also while a screen of its own covers the base.
  bool AtHomeLand(bool allowInactive = false) const;
  bool AtBattle() const;
  const TileWorld* Destination() const { return worldTransition_.Destination(); }

  // ---- To a world. Each gives the routine that ends when he has arrived. A lock that is handed in
  // keeps its curtain down until then ----
  RoutineHandle GoToHomeWorld(OnFinished onFinished = {});
  // By way of the replay of an attack on his base, if he has yet to see one.
  RoutineHandle GoToHomeOrLastAttack();
  RoutineHandle GoToWorldSetup(std::unique_ptr<WorldSetup> setup, OnFinished onFinished = {},
                               Transition::Lock transition = {});
  RoutineHandle GoToWorld(std::unique_ptr<TileWorld> world, OnFinished onFinished = {},
                          Transition::Lock transition = {});
  // Fetches a stored battle first. `onFailure` hears, still behind the curtain, why he can't go.
  RoutineHandle GoToReplay(ReplayAttackCommand command,
                           std::function<void(ReplayFailure)> onFailure);

  // ---- For a screen's own travel: it ends with the session, or when one to a world begins ----
  RoutineHandle Start(FrameRoutine routine) { return worldTransition_.Start(std::move(routine)); }
  SceneCache sceneCache;

  // The first start of a new version: each world stays behind the curtain for a while longer.
  void SetClientUpdated(bool updated) { worldTransition_.clientUpdated = updated; }

 private:
  RoutineHandle ReplayAttackOnUser(const model::BattleResultTO& defence);
  FrameRoutine FetchAndReplay(ReplayAttackCommand command,
                              std::function<void(ReplayFailure)> onFailure);

  Session& session_;
  WorldTransition worldTransition_;
  std::vector<Subscription> subscriptions_;
};

// The session's. Throws std::logic_error without one.
SceneTransitions& Scenes();

}  // namespace vorn
