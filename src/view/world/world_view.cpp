/*
 * Loads the one WorldView, moves it from world to world and takes it down. A new view and a kept
 * one both pass through SubsequentInit, which leaves the old world, takes the primary one,
 * subscribes to its end and starts the routine that fills the view. LeaveWorld is the counterpart,
 * reached on a change of world, at the world's own end and on destruction. The service WorldViews
 * holds `instance` from world to world, while ClearCurrent empties `current`.
 */
#include "view/world/world_view.h"

#include "config/game_data.h"
#include "content/loading/resource_loader.h"
#include "engine/drawing/cameras/camera.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "foundation/time/world_time.h"
#include "net/client/error_incidents.h"
#include "session/client.h"
#include "session/session.h"
#include "sim/battle/setups/world_session.h"
#include "sim/home/life/canvas_director.h"
#include "sim/world/tile_world.h"
#include "view/cameras/iso_camera.h"
#include "view/cameras/shuttle_cinematic.h"
#include "view/entities/entity_model_factory.h"
#include "view/entities/projectile_model_factory.h"
#include "view/grids/world_deployability_asset.h"
#include "view/grids/world_deployability_grid.h"
#include "view/grids/world_grid.h"
#include "view/world/tile_view_utils.h"
#include "view/world/world_display_bridge_handler.h"
#include "view/world/world_view_events.h"

namespace vorn {
namespace {

constexpr int32_t kNoPrimaryWorldError = 20;

struct WorldViews {
  Handle<WorldView> instance;  // once it is loaded
  Handle<WorldView> current;   // while it is meant to show the primary world
};

}  // namespace

REGISTER_COMPONENT(WorldView);

// Both are defined here because the unique_ptr member needs WorldDisplayBridgeHandler to be a
// complete type.
WorldView::WorldView() = default;
WorldView::~WorldView() = default;

void WorldView::Declare(Settings& settings) {
  BaseSceneView::Declare(settings);
  settings.Add("pauseTickRate", pauseTickRate_);
  settings.Add("allowTimeManagement", allowTimeManagement);
  settings.Add("grid", grid);
  settings.Add("deployabilityGrid", deployabilityGrid);
  settings.Add("deployabilityAsset", deployabilityAsset);
  settings.Add("backgroundTransform", backgroundTransform_);
}

// ---- The one that there is ----

WorldView* WorldView::Current() {
  return Service<WorldViews>().current;
}

bool WorldView::IsReady() {
  return Current() && Current()->Ready();
}

// A kept view is simply started again. Otherwise the template is instantiated, and the view is
// looked for among inactive objects too, since SubsequentInit is what switches it on. Without a
// template nothing is shown and IsReady stays false.
void WorldView::LoadWorldView() {
  if (WorldView* instance = Service<WorldViews>().instance) return instance->SubsequentInit();
  const auto* runner = Service<ResourceLoader>().LoadWithFallback<ObjectTemplate>(
      [](const GameData& data) { return data.WorldConfig().tileWorldRunner(); });
  if (!runner) return;
  SceneObject& object = runner->Instantiate();
  object.survivesSceneLoads = true;
  if (WorldView* view = object.GetInChildren<WorldView>(Inactive::kInclude)) view->FirstInit();
}

void WorldView::ClearCurrent() {
  // The world is left while `current` is still set, so that listeners to leavingWorld can still
  // reach the view through Current().
  if (Current()) Current()->LeaveWorld();
  Service<WorldViews>().current = nullptr;
}

void WorldView::DestroyCurrent() {
  ClearCurrent();
  // The handle is emptied first, so that a later LoadWorldView makes a new view instead of
  // reviving the one being destroyed.
  WorldView* view = std::exchange(Service<WorldViews>().instance, nullptr);
  if (!view) return;
  view->DestroyBackground();
  view->Object().SetActive(false);
  view->Object().Destroy();
}

void WorldView::FirstInit() {
  Service<WorldViews>().instance = this;
  SceneObjectUtils::SetActiveIfExists(deployabilityGrid.Get(), Tunables().Deploy_ShowGrid);
  SceneObjectUtils::SetActiveIfExists(deployabilityAsset.Get(), Tunables().Deploy_ShowAsset);
  SceneObjectUtils::SetActiveIfExists(grid.Get(), true);
  const Vector3 position = Object().Position();
  Object().SetPosition({position.x, GROUND_OFFSET, position.z});
  SubsequentInit();
}

// ---- From world to world ----

void WorldView::SubsequentInit() {
  LeaveWorld();
  Object().SetActive(true);
  world_ = PrimaryWorld();
  // LeaveWorld has left ready_ false, so IsReady keeps answering false after this error.
  if (!world_) {
    return Online().Errors().Throw({.errorCode = kNoPrimaryWorldError,
                                    .debugMessage = "Primary TileWorld not set for WorldView."});
  }
  Service<WorldViews>().current = this;
  onWorld_.push_back(world_->ending.Subscribe([this] { LeaveWorld(); }));
  TellGrids(world_);
  // PopulateTask uses world_ after its waits without checking it. That works because LeaveWorld
  // stops the routines before it sets world_ to null.
  Start(Online().Errors().Guard("Showing the world", PopulateTask()));
}

// At once, not at the frame's end: the world may be freed as soon as this returns.
void WorldView::LeaveWorld() {
  if (!world_) return;
  // Raised before anything is taken apart: listeners still find the world, the views and the
  // models.
  Service<WorldViewEvents>().leavingWorld.Raise(*this);
  StopRoutines();
  // Ends the loops in RunWhileShown, which compare this number with the one they began with.
  ++showing_;
  onWorld_.clear();
  displayBridge_.reset();
  if (camera) camera->LeaveWorld();
  TellGrids(nullptr);
  if (shuttleCinematic_) shuttleCinematic_->Object().DestroyNow();
  ResetViewPools();
  DestroyOverlayUi();
  if (models_) models_->Object().DestroyNow();
  if (projectiles_) projectiles_->Object().DestroyNow();
  // The mirror of FinishPopulation: a world that was left while the view was still filling was not
  // promoted, and so isn't demoted either.
  if (std::exchange(ready_, false)) {
    // A home base outlives its showing, and acts on coming back into sight.
    if (auto* director = world_->FindComponent<CanvasDirector>()) {
      director->HandleVisibilityChange(false);
    }
    world_->OnDemotedFromPrimaryWorld();
  }
  world_ = nullptr;

  // The next world must not inherit the pace of a technique that this one was left in.
  RevertTickRate();
  // Differs from a real rate, so the first OnFrame of the next world recalculates the pace.
  previousEntityTickRate_ = -1;
  // RevertTickRate resets the time scale but not the length of the step, which OnFrame may have
  // left stretched.
  if (allowTimeManagement) SceneClock().fixedDeltaTime = Constants::WORLD_DELTA_TIME;
}

void WorldView::TellGrids(TileWorld* world) {
  if (grid) grid->WorldChanged(world);
  if (deployabilityGrid) deployabilityGrid->WorldChanged(world);
  if (deployabilityAsset) deployabilityAsset->WorldChanged(world);
}

FrameRoutine WorldView::OnViewArrival() {
  if (world_) co_await RunWhileShown(world_->WorldSession().OnWorldViewArrival());
}

FrameRoutine WorldView::OnViewDeparture() {
  if (world_) co_await RunWhileShown(world_->WorldSession().OnWorldViewDeparture());
}

FrameRoutine WorldView::RunWhileShown(TickRoutine routine) {
  // The view may be destroyed or given another world during NextFrame. So the handle is tested
  // before a member is read, and the number of the showing before the routine is stepped: begun in
  // showing 3, it ends once LeaveWorld has counted to 4, without touching the old world.
  const Handle<WorldView> self = this;
  const int32_t showing = showing_;
  while (self && showing_ == showing && !routine.Step(SceneClock().DeltaTime())) {
    co_await NextFrame();
  }
}

// ---- Its life ----

void WorldView::OnEnabled() {
  BaseSceneView::OnEnabled();
  // Done by hand, as the scenery is a child of the view only if PlaceBackground has moved it
  // there.
  SceneObjectUtils::SetActiveIfExists(background_.Get(), true);
}

void WorldView::OnDisabled() {
  BaseSceneView::OnDisabled();
  RevertTickRate();
  SceneObjectUtils::SetActiveIfExists(background_.Get(), false);
}

void WorldView::OnDestroyed() {
  // After DestroyCurrent this and the next call find nothing left to do; they count when the
  // object is destroyed in another way.
  LeaveWorld();
  DestroyBackground();
  BaseSceneView::OnDestroyed();
}

void WorldView::OnPause(bool paused) {
  if (world_) world_->WorldSession().RecordInteractionLog(paused ? "APP PAUSE" : "APP RESUME");
}

// ---- What it holds ----

EntityModelFactory* WorldView::Models() const {
  return models_;
}

ProjectileModelFactory* WorldView::Projectiles() const {
  return projectiles_;
}

bool WorldView::IsShuttleEntering() const {
  return shuttleCinematic_ && shuttleCinematic_->IsEntering();
}

Camera* WorldView::EngineCamera() const {
  return camera ? camera->theCamera.Get() : nullptr;
}

// Needs a camera: this method and the two below dereference EngineCamera() without a check.
Vector3 WorldView::GetGroundPointFromScreen(Vector2 screenPoint, float heightOffset) const {
  return TileViewUtils::GetGroundPointFromScreen(*EngineCamera(), screenPoint, heightOffset);
}

Vector3 WorldView::GetGroundPointFromScreenCenter() const {
  return TileViewUtils::GetGroundPointFromScreenCenter(*EngineCamera());
}

Vector3 WorldView::GetGroundPointBehind(Vector3 point) const {
  const Vector3 pixel = EngineCamera()->WorldToScreen(TileViewUtils::ModelToView(point));
  return GetGroundPointFromScreen({pixel.x, pixel.y});
}

}  // namespace vorn
