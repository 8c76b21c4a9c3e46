#include "sim/home/canvas_world_session.h"

#include <utility>

#include "model/context/model_context.h"
#include "model/profile/player_info.h"
#include "model/profile/user_profile.h"
#include "records/config/ui.h"
#include "sim/battle/setups/attacks/battle_view_tasks.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/host/home_actions.h"
#include "sim/host/world_host.h"
#include "sim/host/world_presenter.h"
#include "sim/movement/shuttles/shuttle_navigation.h"
#include "sim/movement/shuttles/shuttle_traffic.h"
#include "sim/world/world_entities.h"

namespace vorn {
namespace {

// [s]
constexpr float kDownloadDelay = 1.5f;
constexpr float kIntroTime = 1.5f;
constexpr float kZoomOutTime = 1.5f;
constexpr float kHudHeadStart = 0.25f;  // for which it fades before the scene changes
constexpr float kTimeBetweenLaunches = 0.25f;
constexpr float kCutBeforeEndOfFlight = 0.25f;

// [tiles] The middle of the view of home, from the castle. With the castle there, the signs of the
// rearmost buildings would lie under the quests.
constexpr Vector2 kBehindCastle{-3.8f, 3.8f};
constexpr float kRaisedBy = 6;  // so that the nearest walls stand clear of the buttons

constexpr float kWideZoom = 0.9f;
constexpr float kNewHomeZoom = 0.2f;  // as near as any later view of home begins

const config::TimedPath* BattlePath(const WorldSetup& setup) {
  const auto* path = setup.canvasLayout ? setup.canvasLayout->homeCanvasBattlePath.get() : nullptr;
  return path && !path->positions.empty() ? path : nullptr;
}

}  // namespace

// ---- Coming home ----

TickRoutine CanvasWorldSession::OnAfterWorldViewLoaded() {
  Presenter().LoadHomeHud();
  WorldHost& host = World().Host();
  if (host.Home().IsOnline() && !download_.IsWaiting()) {
    download_ = host.Context().delayed.After(kDownloadDelay, [this] { LoadAutoDownloadBundles(); });
  }
  co_return;
}

void CanvasWorldSession::LoadAutoDownloadBundles() {
  HomeActions& home = World().Host().Home();
  if (!home.IsOnline() || std::exchange(startedLoadingAutoDownloadBundles_, true)) return;
  home.LoadAutoDownloadBundles([](const std::string& error) {
    Logger::WarnCh(LogChannels::Asset, "Error downloading auto bundles: ", error);
  });
}

TickRoutine CanvasWorldSession::OnWorldViewArrival() {
  Presenter().ShowLanguageTabIfChanged();
  Presenter().StartRoutine(CanvasIntroSequence());
  co_return;
}

TickRoutine CanvasWorldSession::CanvasIntroSequence() {
  if (const TileEntity* castle = FindDefendersCastle(World())) {
    const UserProfile* user = World().Setup().User();
    if (user && user->Info().HasSwitch("tutorialfinished")) {
      Presenter().PlayBaseIntro(*castle, kBehindCastle, kRaisedBy);
    } else {
      CameraIntro intro = BattleCameraIntro(*castle);
      intro.target = ToVector2(castle->CenterPosition());  // no landing zone to be seen
      intro.endZoom = kNewHomeZoom;
      Presenter().PlayCameraIntro(intro);
    }
  }
  co_yield kIntroTime;
  Presenter().SetHomeHudVisible(true);
}

// ---- Leaving ----

TickRoutine CanvasWorldSession::OnWorldViewDeparture() {
  if (Presenter().HasDialog()) co_return;

  const std::vector<ShuttleNavigation*> shuttles = ShuttlesToLaunch();
  if (shuttles.empty()) {
    Presenter().ZoomCamera(kWideZoom, kZoomOutTime);
    if (Presenter().SetHomeHudVisible(false)) co_yield kHudHeadStart;
    co_return;
  }

  float holdTime = BattlePath(World().Setup())->duration - kCutBeforeEndOfFlight;
  Presenter().SetHomeHudVisible(false);
  for (ShuttleNavigation* shuttle : shuttles) {
    shuttle->SetState(ShuttleNavigation::State::LeavingForBattle);
    if (shuttle == shuttles.front()) {
      World().FindComponent<ShuttleTraffic>()->launched.Raise(*shuttle);
    }
    co_yield kTimeBetweenLaunches;
    holdTime -= kTimeBetweenLaunches;
  }
  co_yield holdTime;
}

// None on a ground that has no path for them.
std::vector<ShuttleNavigation*> CanvasWorldSession::ShuttlesToLaunch() const {
  std::vector<ShuttleNavigation*> shuttles;
  if (World().Tunables().CanvasShuttles_BattleDeparture && Presenter().ShuttleShouldDepart() &&
      BattlePath(World().Setup())) {
    for (const TileEntity* entity : World().Entities().All()) {
      if (entity->shuttleTemplate) shuttles.push_back(entity->FindComponent<ShuttleNavigation>());
    }
  }
  return shuttles;
}

}  // namespace vorn
