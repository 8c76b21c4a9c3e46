// Shows the primary world and is its clock: each fixed step is one tick. There is one, loaded from
// the config's template and kept from world to world. It gives every entity its view, and lets go
// of all that points into a world before that ends. The layers above hook in at WorldViewEvents.
#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <memory>
#include <vector>

#include "foundation/math/vector2.h"
#include "records/forward.h"
#include "sim/world/tile_task.h"
#include "view/world/base_scene_view.h"

namespace vorn {

class Camera;
class CanvasBackgroundSettings;
class CanvasHolePoker;
class EntityModelFactory;
class EntityView;
class Pool;
class ProjectileModelFactory;
class ShuttleCinematic;
class TileEntity;
class TileWorld;
class WorldDeployabilityAsset;
class WorldDeployabilityGrid;
class WorldDisplayBridgeHandler;
class WorldGrid;

// Who wants the world faster or slower.
enum class TickRateModifier : uint8_t { FastForward, Debug, TechniqueTap, CombinerIntro };

class WorldView : public BaseSceneView {
 public:
  static constexpr float GROUND_OFFSET = -0.015625f;  // the height of its own object

  WorldView();
  ~WorldView() override;

  // ---- The one that there is ----
  // Begins to show the primary world, whose scenery is loaded; wait for IsReady.
  static void LoadWorldView();
  static WorldView* Current();  // null between two worlds
  static bool IsReady();
  static void ClearCurrent();  // it lets go of its world, and waits for the next
  static void DestroyCurrent();

  // ---- Its world ----
  TileWorld* World() const { return world_; }  // null once it has let go of it
  bool Ready() const { return ready_; }        // until then the world stands still
  // The session's. They end early if the view lets go of that world.
  FrameRoutine OnViewArrival() override;
  FrameRoutine OnViewDeparture() override;
  // Steps it once a frame, likewise.
  FrameRoutine RunWhileShown(TickRoutine routine);
  bool shuttleShouldDepart = true;  // from home, when the player leaves for a battle

  // ---- The clock ----
  // The largest speed-up times the smallest slow-down counts; time eases towards that.
  void AddTickRateMultiplier(TickRateModifier kind, float amount);
  void RemoveTickRateMultiplier(TickRateModifier kind);
  void RemoveAllTickRateMultipliers();
  void RevertTickRate();  // the same, and time is back to normal at once
  float GetTickRate() const { return tickRate_; }
  bool HasHardTimeLimitBeenEngaged() const;  // while it is slowed
  bool allowTimeManagement = true;           // false: the scene's time is somebody else's to set
  bool debugPaused = false;

  // ---- Entities ----
  EntityView* FindView(const TileEntity* entity) const;  // null for none, or none yet
  // Those that are bound, the oldest first. Releasing one takes it out.
  const std::vector<EntityView*>& EntityViews() const { return entityViews_; }
  // Null until the population has come so far.
  EntityModelFactory* Models() const;
  ProjectileModelFactory* Projectiles() const;
  void Clear();  // frees all views, and all models but those of the user's own troops

  // ---- The scenery ----
  SceneObject* Background() const { return background_; }  // may be null, like the next two
  Handle<CanvasBackgroundSettings> backgroundSettings;
  Handle<CanvasHolePoker> holePoker;
  void DestroyBackground();
  void ShowWorldViewInfo() const;  // logs its objects

  // ---- What is drawn on the ground; the template may leave each out ----
  Handle<WorldGrid> grid;
  Handle<WorldDeployabilityGrid> deployabilityGrid;
  Handle<WorldDeployabilityAsset> deployabilityAsset;

  bool IsShuttleEntering() const;  // the attacker's, before a battle; a tap is no deployment then

  // ---- The camera ----
  Camera* EngineCamera() const;  // may be null
  // In the simulation's space; see TileViewUtils.
  Vector3 GetGroundPointFromScreen(Vector2 screenPoint, float heightOffset = 0) const;
  Vector3 GetGroundPointFromScreenCenter() const;
  // Where a player would tap for what is at `point`: on the ground behind it, if it flies.
  Vector3 GetGroundPointBehind(Vector3 point) const;

  void Declare(Settings& settings) override;

 private:
  friend EntityView;

  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;
  void OnPause(bool paused) override;
  void OnFixedStep() override;
  void OnFrame() override;
  void OnLateFrame() override;

  void FirstInit();
  void SubsequentInit();
  void LeaveWorld();
  void TellGrids(TileWorld* world);
  void RecalculateTickRate();

  // In world_view_population.cpp.
  FrameRoutine PopulateTask();
  FrameRoutine CreateViewPool();
  FrameRoutine CreateModelFactories();
  FrameRoutine CreateInitialViews();
  void FinishPopulation();
  void ListenToWorld();
  void ShowCombinerBeam(const config::MavelAsset* beam, const TileEntity& troop);
  void QueueEntityAdded(TileEntity& entity);
  void OnEntityAdded(TileEntity& entity);
  void AddEntityView(EntityView& view) { entityViews_.push_back(&view); }
  void RemoveEntityView(EntityView& view);
  void ResetViewPools();

  // In world_view_background.cpp.
  void SetupBackground();
  void PlaceBackground();
  void ApplyBackgroundSettings();

  // ---- From the template ----
  float pauseTickRate_ = 1;  // the time scale while the world is paused
  Handle<SceneObject> backgroundTransform_;

  // ---- For one showing of one world ----
  TileWorld* world_ = nullptr;
  int32_t showing_ = 0;  // counts them
  bool ready_ = false;
  std::vector<Subscription> onWorld_;
  std::unique_ptr<WorldDisplayBridgeHandler> displayBridge_;
  std::deque<TileEntity*> entitiesPendingView_;
  std::vector<EntityView*> entityViews_;
  Handle<Pool> entityViewPool_;
  Handle<EntityModelFactory> models_;
  Handle<ProjectileModelFactory> projectiles_;
  Handle<SceneObject> background_;
  Handle<ShuttleCinematic> shuttleCinematic_;

  std::map<TickRateModifier, float> tickRateModifiers_;
  float tickRate_ = 1;
  float previousEntityTickRate_ = -1;
};

}  // namespace vorn
