/*
 * Carries out a travel from the world in view to another one, as a single routine. GoToWorld ends
 * the travel under way and starts LoadWorldTask, which runs scripted actions, lets the old view
 * depart, brings down the curtain, clears away the old worlds, loads the scenery and the view, and
 * then lifts the curtain. The host's primary world changes along the way, and travelsBegun_ tells
 * a travel that a newer one has replaced it. Worlds handed to Own live here until a later travel
 * clears them away.
 */
#include "view/travel/world_transition.h"

#include <stdexcept>

#include "content/loading/resource_loader.h"
#include "content/loading/scene_loading.h"
#include "engine/assets/assets.h"
#include "engine/templates/setting_kinds.h"
#include "foundation/logging/logger.h"
#include "foundation/text/lang.h"
#include "foundation/text/letter_case.h"
#include "foundation/text/number_text.h"
#include "session/client.h"
#include "session/diagnostics/app_crash_detection.h"
#include "session/session.h"
#include "sim/battle/setups/attacks/campaign_world_setup.h"
#include "sim/battle/setups/replays/replay_world_setup.h"
#include "sim/battle/setups/setup_queries.h"
#include "sim/battle/setups/world_session.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/world/tile_world.h"
#include "system/memory/share_freed_memory.h"
#include "system/profiling/load_time_profiler.h"
#include "ui/dialogs/root_ui.h"
#include "view/world/world_assets.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

// Keeps scripts that always have one more sequence to offer from holding up a travel for good.
constexpr int kMaxActionSequences = 100;

// A service of the scene, since it outlasts sessions.
struct TravelHistory {
  bool worldLoadedYet = false;
};

// Removes the first occurrence only; a text without the part comes back unchanged.
std::string Without(std::string text, std::string_view part) {
  const size_t place = text.find(part);
  return place == std::string::npos ? text : text.erase(place, part.size());
}

void ShowBundleProgress(float, float progress, const std::string& bundle) {
  // Nothing is written at exactly 0 or 1, so a bundle that needs no download leaves the curtain's
  // text alone.
  if (progress > 0 && progress < 1) Transition::SetText(GetBundleLoadingText(bundle, progress));
}

// Drives a routine that is stepped by time from one that waits by frames. If the first step
// finishes it, no frame is spent.
FrameRoutine StepEachFrame(TickRoutine routine) {
  while (!routine.Step(SceneClock().DeltaTime())) co_await NextFrame();
}

// Null but for the replay of a battle that the user has just fought.
const TileWorld* BattleBehind(const TileWorld& world) {
  const auto* replay = dynamic_cast<const ReplayWorldSetup*>(&world.Setup());
  return replay ? replay->justFought : nullptr;
}

std::string SetupNameOf(const TileWorld& world) {
  const WorldSetup& setup = world.Setup();
  // Through the reference typeid gives the setup's actual class, not WorldSetup, so each kind of
  // world has its own name in the crash screen and the timing.
  return PlainNameOf(typeid(setup));
}

}  // namespace

// The translation key keeps the prefix, but the fallback drops it. For "troop_archer" the key is
// "bundle-troop_archer-name" and the fallback is "Archer".
std::string GetBundleLoadingText(const std::string& bundleName, float progress) {
  const std::string name = Without(bundleName, kBundleExtension);
  const std::string plain = Without(name, "troop_");
  const std::string fallback =
      plain.empty() ? plain : ToUpper(plain.substr(0, 1)) + ToLower(plain.substr(1));
  return Lang::Tran("loading-bundle",
                    {{"BundleName", Lang::Tran("bundle-" + name + "-name", fallback)},
                     {"Progress", Percent(progress, "###")}},
                    "Downloading [BundleName] [Progress]");
}

WorldTransition::WorldTransition(Session& session)
    : session_(session), routines_(Scene::Current().Routines()) {}

WorldTransition::~WorldTransition() = default;

TileWorld& WorldTransition::Own(std::unique_ptr<TileWorld> world) {
  // The list holds pointers, so the reference that is returned stays valid when the list grows.
  return *worlds_.emplace_back(std::move(world));
}

RoutineHandle WorldTransition::GoToWorld(TileWorld& world, std::function<void()> onFinished,
                                         Transition::Lock transition) {
  Service<AppCrashDetection>().MarkAppScreen(SetupNameOf(world));
  // The old travel's routines end before the new destination is set. Routines begun through Start
  // end here too.
  routines_.StopAll();
  destination_ = &world;
  RootUI::SetTouchControlsEnabled(false);
  Logger::Info("Prepping for scene flight: TileWorld");
  return Start(session_.Online().Errors().Guard(
      "The travel", LoadWorldTask(world, std::move(onFinished), std::move(transition))));
}

void WorldTransition::Stop() {
  routines_.StopAll();
  // Touch is given back only if a travel was under way. One that arrived has already cleared
  // destination_, so a late Stop doesn't touch the controls.
  if (std::exchange(destination_, nullptr)) RootUI::SetTouchControlsEnabled(true);
}

// The lock and the context are the routine's own, so they are given back however it ends.
FrameRoutine WorldTransition::LoadWorldTask(TileWorld& world, std::function<void()> onFinished,
                                            Transition::Lock transition) {
  // This travel's number. It is compared again after steps in which other code may begin a travel;
  // if the counter has moved on, this routine must leave the shared state to the newer one.
  const int64_t travel = ++travelsBegun_;
  TileWorld*& primary = session_.Online().Host().primary;
  // Both worlds stand still from here on. The new one runs again in LoadWorldView, after its
  // session has prepared it.
  if (primary) primary->SetPaused(true);
  world.SetPaused(true);
  // The scripted actions already see the new world as the primary one. DepartFromCurrentScene puts
  // the old one back for its farewell, and LeaveOldWorldsFor makes the change final.
  primary = &world;
  co_await RunScriptedActions(world, travel);
  if (travel != travelsBegun_) co_return;

  co_await DepartFromCurrentScene(world);
  // A caller's lock already keeps a curtain down. Otherwise one is shown here, and its type
  // depends on whether a world has been reached since the scene's start.
  if (!transition.Curtain()) {
    Logger::InfoCh(LogChannels::Actions, "Loading world. Show Transition");
    transition = Transition::Show(Service<TravelHistory>().worldLoadedYet ? TransitionType::Default
                                                                          : TransitionType::Vorn);
  }
  co_await NextFrame();
  // Nothing of the old world may be taken apart before the curtain covers it.
  co_await Transition::WaitUntilFadedIn();

  RootUI::Instance().CloseAllDialogs();
  // Optional, so that the measurement can end before the routine does: it leaves out the farewell
  // before it and the arrival after it.
  std::optional<LoadTimeRecord> timing;
  timing.emplace("world-" + SetupNameOf(world), LoadTimeRecord::kAnalytic);
  LeaveOldWorldsFor(world);
  co_await NextFrame();  // by then the old view's objects are gone
  Service<ResourceLoader>().CleanCache();
  co_await LoadCanvasScene(world);
  Service<ResourceLoader>().CleanCache();
  co_await LoadWorldView(world);
  timing.reset();
  // What a loading frees in passing would add up from travel to travel. The start needn't wait.
  if (Service<TravelHistory>().worldLoadedYet) {
    ReturnFreedMemory();
    co_await NextFrame();  // the arrival may open a dialog, which is enough for one frame
  }
  if (clientUpdated) co_await Seconds(static_cast<float>(Tunables().ClientUpdatedDelay));

  transition.Release();
  Logger::InfoCh(LogChannels::Actions, "Loading world. OnViewArrival");
  if (WorldView* view = WorldView::Current()) co_await view->OnViewArrival();
  // The arrival may have begun another travel, and then the destination and the touch controls
  // belong to that one.
  if (travel != travelsBegun_) co_return;
  // Cleared before onFinished is called, so that the callback finds no travel under way and can
  // begin one itself.
  destination_ = nullptr;
  RootUI::SetTouchControlsEnabled(true);
  Logger::Info("Finished up scene travel");

  co_await NextFrame();
  Service<TravelHistory>().worldLoadedYet = true;
  if (onFinished) onFinished();
}

// An action may begin another travel, even inside ReevaluateContext.
FrameRoutine WorldTransition::RunScriptedActions(const TileWorld& world, int64_t travel) {
  // The context stays pushed until this routine ends, so scripts can react to the type of the
  // world that is about to load. Sequences are run one after another until none is left.
  config::PreWorldLoadContext context;
  context.worldType = world.Setup().GetWorldType();
  Logger::InfoCh(LogChannels::Actions, "Loading world. Pushing context", context.worldType);
  const ScopedContext pushed(context);
  for (int attempt = 0; attempt < kMaxActionSequences; ++attempt) {
    RootUI::SetTouchControlsEnabled(true);
    const SequencePtr sequence = session_.Context().ReevaluateContext();
    if (!sequence || travel != travelsBegun_) co_return;
    Logger::InfoCh(LogChannels::Actions, "Waiting for action sequence", attempt, "of",
                   kMaxActionSequences, "to finish");
    // Waiting for the end alone could take forever, so it also stops once the context rules out
    // that the sequence will end.
    while (!sequence->Ended() && session_.Context().MayStillEnd(sequence, context)) {
      co_await NextFrame();
    }
    RootUI::SetTouchControlsEnabled(false);
    Logger::InfoCh(LogChannels::Actions, "Action sequence finished, continuing to load world");
  }
}

FrameRoutine WorldTransition::DepartFromCurrentScene(const TileWorld& next) {
  WorldView* view = WorldView::Current();
  if (!view || !view->World()) co_return;
  // The farewell belongs to the world still in view, so that one is primary again while it
  // departs.
  session_.Online().Host().primary = view->World();
  const auto* campaign = dynamic_cast<const CampaignWorldSetup*>(&next.Setup());
  // The shuttle stays only when the next world is a campaign in which the user defends.
  view->shuttleShouldDepart = !(campaign && campaign->Campaign().userIsDefender);
  if (view->Visible()) co_await view->OnViewDeparture();
}

// Those of travels that were ended on the way go too.
void WorldTransition::LeaveOldWorldsFor(TileWorld& next) {
  // The primary world changes before any world is destroyed, and the view lets go of its world
  // before the list is cleaned, so neither is left pointing at a dead one.
  session_.Online().Host().primary = &next;
  if (WorldView* view = WorldView::Current()) {
    view->DestroyBackground();
    view->Clear();
    WorldView::ClearCurrent();
  }
  // A replay of a battle just fought still refers to that battle's world, so it is kept along with
  // the next one.
  std::erase_if(worlds_, [&, battle = BattleBehind(next)](const auto& world) {
    return world.get() != &next && world.get() != battle;
  });
}

FrameRoutine WorldTransition::LoadCanvasScene(const TileWorld& world) {
  // The raid canvas has a bundle of its own, which is loaded before the scenery is.
  if (Tunables().Display_Canvas && IsRaidCanvas(world.Setup())) {
    co_await Service<BundleLoader>().LoadBundle(std::string(kRaidCanvasAssetBundle));
  }
  const std::string scene = SceneryOf(world);
  // A world without scenery still needs a scene to replace the old one, so it gets the blank one.
  if (scene.empty()) {
    Logger::InfoCh(LogChannels::Actions, "Loading world. BlankScene");
    Scene::Current().Load(Service<Assets>().Load<ObjectTemplate>(kBlankScene));
  } else {
    Logger::InfoCh(LogChannels::Actions, "Loading world. LoadSceneAsync");
    co_await LoadSceneAsyncTask(scene);
  }
}

FrameRoutine WorldTransition::LoadWorldView(TileWorld& world) {
  Logger::InfoCh(LogChannels::Actions, "Loading world. OnBeforeWorldViewLoaded");
  co_await NextFrame();
  // The session's preparation runs to its end while the world is still paused, and before its
  // bundles are fetched.
  co_await StepEachFrame(world.WorldSession().OnBeforeWorldViewLoaded());

  world.SetPaused(false);
  Logger::InfoCh(LogChannels::Actions, "Loading world. PreLoadBundlesTask");
  const BundleLoader::OnListProgress onProgress = ShowBundleProgress;
  co_await PreLoadBundlesTask(world, onProgress);

  // Replaces the download progress that the bundles may have left on the curtain.
  Transition::SetText(world.Setup().GetLoadingString());
  WorldView::LoadWorldView();
  // Leaves the routine by an exception, which goes to the Guard that GoToWorld has put round it.
  if (!WorldView::Current()) throw std::runtime_error("there is no world view");
  while (!WorldView::IsReady()) co_await NextFrame();
  co_await NextFrame();

  Logger::InfoCh(LogChannels::Actions, "Loading world. OnAfterWorldViewLoaded");
  // The session's second part needs the view, so it waits until that is ready and one more frame
  // has passed.
  co_await StepEachFrame(world.WorldSession().OnAfterWorldViewLoaded());
}

}  // namespace vorn
