/*
 * Brings a recorded battle, the player's home or a world of the caller's to the screen through the
 * shared WorldView. ShowBattle and ShowHome find the world and pass it to ShowWorld, which drops
 * the old background and world, sets the primary world, loads the scenery and starts the view, in
 * this order, since the view looks for both once it has started. It then runs frames until the
 * view is ready and ends with LookAt, which needs a current view with a camera.
 */
#include "view/world/world_preview.h"

#include <algorithm>
#include <stdexcept>

#include "content/device/vorn_device.h"
#include "engine/assets/assets.h"
#include "records/record.h"
#include "session/stepped_client.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/battle/validation/packaged_battles.h"
#include "sim/battle/validation/recorded_battle.h"
#include "sim/home/home_base.h"
#include "system/files/packaged_resources.h"
#include "view/cameras/iso_camera.h"
#include "view/world/view_presenter.h"
#include "view/world/world_assets.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

const PackagedBattles& DemoBattles() {
  static const PackagedBattles battles{PackagedResources()};
  return battles;
}

// Without bundles the plainer variant is an asset of its own.
void LoadUnpackedScene(const std::string& name) {
  Assets& assets = Service<Assets>();
  const bool low = Service<VornDevice>().isLowPerformance && assets.Find(name + ".low");
  Scene::Current().Load(assets.Load<ObjectTemplate>(low ? name + ".low" : name));
}

}  // namespace

void WorldPreview::Connect(Session& session) {
  ConnectWorldView(session.Online().Host());
  session.Online().Host().SetPresenter(std::make_unique<ViewPresenter>());
}

WorldPreview::WorldPreview(SteppedClient& client) : client_(client) {}

WorldPreview::~WorldPreview() = default;

RecordedBattle& WorldPreview::ShowBattle(std::string_view name) {
  // Whoever looks at it may take his time.
  const ValidationLimits limits{.maxDuration = std::chrono::hours(24)};
  // The new battle is made before the old one is freed, so a name whose loading throws leaves the
  // old one in place.
  battle_ = std::make_unique<RecordedBattle>(Data(), DemoBattles().Load(name), limits);
  ConnectWorldClock(battle_->World().Host());
  ShowWorld(battle_->World());
  return *battle_;
}

TileWorld& WorldPreview::ShowHome() {
  TileWorld* home = FindHomeTileWorld(User());
  if (!home) throw std::logic_error("The player has no home base.");
  ShowWorld(*home);
  return *home;
}

void WorldPreview::BuildHomeLike(std::string_view battle) {
  config::VillageLayout layout = *DemoBattles().Load(battle).villageLayout;
  veskel::Link(layout, Data().Root());
  // The old home goes first: in a single call the new HomeBase would be built while the old one
  // was still the user's world.
  User().SetWorld(nullptr);
  User().SetWorld(std::make_unique<HomeBase>(Online().Host(), layout, User()));
}

void WorldPreview::ShowWorld(TileWorld& world) {
  // This has to come before ClearCurrent, after which Current() is null and the background out of
  // reach.
  if (WorldView* view = WorldView::Current()) view->DestroyBackground();
  WorldView::ClearCurrent();

  // A recorded battle has a host of its own, which wouldn't tell the session's of its end.
  Online().Host().primary = &world;
  onEnding_ = world.ending.Subscribe([] {
    if (Session::Find()) Online().Host().primary = nullptr;
  });
  if (const std::string scenery = SceneryOf(world); !scenery.empty()) LoadUnpackedScene(scenery);
  world.SetPaused(false);

  WorldView::LoadWorldView();
  constexpr int kPatienceInFrames = 3000;
  // LoadWorldView merely starts the filling, which goes on from frame to frame. After 3000 rounds
  // without success this throws instead of hanging.
  for (int frame = 0; !WorldView::IsReady(); ++frame) {
    if (frame == kPatienceInFrames) throw std::runtime_error("The world view didn't get ready.");
    client_.RunFrames();
  }
  LookAt();
}

void WorldPreview::LookAt(std::optional<Vector2> target, std::optional<float> height) {
  const WorldView& view = *WorldView::Current();
  const WorldSetup& setup = view.World()->Setup();
  IsoCamera& camera = *view.camera;
  constexpr float kWholeGround = 2.2f;  // of its width
  // The widened range stays: with a maxZoom of 50, a height of 60 raises it to 60 for later calls
  // too.
  if (height) {
    camera.minZoom = std::min(camera.minZoom, *height);
    camera.maxZoom = std::max(camera.maxZoom, *height);
  }
  // For a ground 40 wide the default is 2.2 * 40 = 88, or maxZoom if that is less.
  camera.SetCameraHeight(height.value_or(std::min(kWholeGround * setup.width, camera.maxZoom)));
  camera.JumpToSmoothPos();
  camera.SnapToPosition(target.value_or(Vector2{setup.width / 2.0f, setup.height / 2.0f}));
}

}  // namespace vorn
