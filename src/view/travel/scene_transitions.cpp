/*
 * Answers where the player is and starts his travels, which the WorldTransition member carries
 * out. The GoTo methods narrow down to its GoToWorld: a setup becomes a world, a new world is
 * first handed over to be owned, and a replay is fetched before it becomes a setup. The questions
 * about places look at the current view's world, not at the travel's destination. The object hooks
 * itself into the session's online state when it is made, and unhooks when it is destroyed.
 */
#include "view/travel/scene_transitions.h"

#include <stdexcept>
#include <variant>

#include "config/game_data.h"
#include "model/rewards/user_records.h"
#include "net/commands/battle/replay_attack_command.h"
#include "session/session.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/home/home_base.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

// Null when there is no view, or when it is hidden and the caller doesn't accept that.
const TileWorld* WorldInView(bool allowInactive) {
  const WorldView* view = WorldView::Current();
  return view && (allowInactive || view->Visible()) ? view->World() : nullptr;
}

// The base shows what the attack has done to it, and the script may rebuild it.
void GoHomeAfterDefence(const model::BattleResultTO& defence) {
  // The result is captured by value, for this runs on arrival, when the caller's reference may be
  // gone. The actions run before the world is looked up, so the notice goes to whichever world is
  // primary after them.
  Scenes().GoToHomeWorld([defence] {
    Session::Instance().Actions().Run(Data().Globals().baseRebuildingActions);
    TileWorld* world = PrimaryWorld();
    if (world && defence.replay) world->NotifyBuildingsOfLastAttack(*defence.replay);
  });
}

}  // namespace

SceneTransitions::SceneTransitions(Session& session)
    : session_(session), worldTransition_(session) {
  OnlineState& online = session.Online();
  online.ports.atBattle = [this] { return AtBattle(); };
  online.ports.travellingOrTransitioning = [this] { return TravellingOrTransitioning(); };
  // A travel must not go on when the session stops or a restart is coming, so both events end it.
  for (Event<>* end : {&session.stopped, &online.Errors().restartComing}) {
    subscriptions_.push_back(end->Subscribe([this] { worldTransition_.Stop(); }));
  }
}

SceneTransitions::~SceneTransitions() {
  // The ports hold lambdas with a pointer to this object. They get back the answers of a default
  // OnlinePorts, so that nobody calls into a destroyed one.
  const OnlinePorts headless;
  session_.Online().ports.atBattle = headless.atBattle;
  session_.Online().ports.travellingOrTransitioning = headless.travellingOrTransitioning;
}

SceneTransitions& Scenes() {
  if (auto* scenes = Session::Instance().Get<SceneTransitions>()) return *scenes;
  throw std::logic_error("The session has no scene transitions.");
}

// ---- Where the player is ----

bool SceneTransitions::TravellingOrTransitioning() const {
  return worldTransition_.Travelling() || Transition::Transitioning();
}

bool SceneTransitions::AtHomeLand(bool allowInactive) const {
  const TileWorld* world = WorldInView(allowInactive);
  const OnlineState& online = session_.Online();
  // The profile is checked before User() is asked for, so this can be called before the player's
  // data is there.
  return world && online.HasProfile() && world == FindHomeTileWorld(online.User());
}

bool SceneTransitions::AtBattle() const {
  const TileWorld* world = WorldInView(/*allowInactive=*/false);
  return world && !world->Setup().IsPeaceful();
}

// ---- To a world ----

RoutineHandle SceneTransitions::GoToHomeWorld(OnFinished onFinished) {
  // The home world is only looked up, not handed to Own, unlike the worlds that the methods below
  // make.
  TileWorld* home = FindHomeTileWorld(session_.Online().User());
  if (!home) throw std::logic_error("The player has no home base.");
  return worldTransition_.GoToWorld(*home, std::move(onFinished), {});
}

RoutineHandle SceneTransitions::GoToHomeOrLastAttack() {
  OnlineState& online = session_.Online();
  const model::BattleResultTO* defence = online.User().Records().TryGetAutoReplayableDefence();
  return defence ? ReplayAttackOnUser(*defence) : GoToHomeWorld();
}

RoutineHandle SceneTransitions::GoToWorldSetup(std::unique_ptr<WorldSetup> setup,
                                               OnFinished onFinished, Transition::Lock transition) {
  return GoToWorld(std::make_unique<TileWorld>(std::move(setup)), std::move(onFinished),
                   std::move(transition));
}

RoutineHandle SceneTransitions::GoToWorld(std::unique_ptr<TileWorld> world, OnFinished onFinished,
                                          Transition::Lock transition) {
  // Own takes the world before the travel starts, since GoToWorld there works with a reference
  // only.
  return worldTransition_.GoToWorld(worldTransition_.Own(std::move(world)), std::move(onFinished),
                                    std::move(transition));
}

RoutineHandle SceneTransitions::GoToReplay(ReplayAttackCommand command,
                                           std::function<void(ReplayFailure)> onFailure) {
  // This runs among the online state's routines and not the travel's, because GoToWorld stops all
  // of those, and FetchAndReplay itself calls it.
  return session_.Online().routines.Start(FetchAndReplay(std::move(command), std::move(onFailure)));
}

// He hasn't asked for it, so he isn't told when it can't be shown.
RoutineHandle SceneTransitions::ReplayAttackOnUser(const model::BattleResultTO& defence) {
  // The same way home serves twice: the command carries it for the replay, and the failure handler
  // takes it at once if there is no replay to show.
  const auto goHome = [defence] { GoHomeAfterDefence(defence); };
  return GoToReplay(ReplayAttackCommand::ForUserBeingAttacked(defence, goHome),
                    [goHome](ReplayFailure) { goHome(); });
}

// The curtain is shown before the request, so the wait for the server is hidden. At the end it
// waits until no travel is under way, so that the caller's handle ends with the arrival and not
// with the fetch.
FrameRoutine SceneTransitions::FetchAndReplay(ReplayAttackCommand command,
                                              std::function<void(ReplayFailure)> onFailure) {
  Transition::Lock curtain = Transition::Show(TransitionType::Default);
  const VornServiceResult result = command.Execute(session_.Online());
  co_await result.Wait();

  auto outcome = command.MakeWorldSetup(session_.Online(), result);
  if (auto* setup = std::get_if<std::unique_ptr<ReplayWorldSetup>>(&outcome)) {
    // The curtain's lock moves into the travel, which releases it when the world is ready, so
    // there is no gap between fetching and loading.
    GoToWorldSetup(std::move(*setup), {}, std::move(curtain));
  } else {
    onFailure(std::get<ReplayFailure>(outcome));
    // Released only after the handler has run, so whatever it begins is begun behind the curtain.
    curtain.Release();
  }
  while (worldTransition_.Travelling()) co_await NextFrame();
}

}  // namespace vorn
