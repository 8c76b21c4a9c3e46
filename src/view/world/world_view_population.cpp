// How the WorldView fills with a world, and keeps one view for each entity from then on.

#include <algorithm>
#include <chrono>

#include "config/game_data.h"
#include "config/operations/entity_levels.h"
#include "content/loading/resource_loader.h"
#include "content/pools/pool.h"
#include "content/sound/sound.h"
#include "engine/scene/scene.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "foundation/math/rounding.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/setups/setup_queries.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/battle/world_attacker_state.h"
#include "sim/battle/world_display_bridge.h"
#include "sim/combat/abilities/ability_caster.h"
#include "sim/home/edit_mode.h"
#include "sim/home/editor/world_editor.h"
#include "sim/home/life/canvas_director.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/world_entities.h"
#include "view/buildings/life/building_damage.h"
#include "view/cameras/iso_camera.h"
#include "view/cameras/shuttle_cinematic.h"
#include "view/effects/vfx_behaviours.h"
#include "view/effects/world_view_filter.h"
#include "view/entities/entity_model_factory.h"
#include "view/entities/entity_view.h"
#include "view/entities/projectile_model_factory.h"
#include "view/world/world_display_bridge_handler.h"
#include "view/world/world_view.h"
#include "view/world/world_view_events.h"

namespace vorn {
namespace {

constexpr int32_t BATTLE_POOL_SIZE = 200, CANVAS_POOL_SIZE = 100;  // entity views made ahead
constexpr std::string_view SFX_BEAM_UP = "beam_up";

// A base has no look before its player has chosen his side.
bool ShouldNotDisplayBecauseOfNoOwnerFaction(const TileWorld& world) {
  const EntityOwner* owner = world.DefensiveOwner();
  // A missing owner counts like one without a faction. Battles are shown in either case.
  return world.Setup().IsPeaceful() && !(owner && owner->Faction());
}

}  // namespace

// ---- Until it is ready ----

FrameRoutine WorldView::PopulateTask() {
  co_await CreateViewPool();
  // The camera stays off until FinishPopulation, so the half-filled world isn't seen. Nor does it
  // tick, as OnFixedStep waits for ready_.
  camera->Object().SetActive(false);
  if (world_->Tunables().Display_Canvas) {
    SetupBackground();
    co_await NextFrame();
  }
  camera->SetUpForWorldType(/*forBattle=*/!world_->Setup().IsPeaceful());
  co_await CreateModelFactories();
  co_await NextFrame();
  // If entities aren't to be shown, later ones aren't listened for either, but the view still
  // becomes ready.
  if (world_->Tunables().Display_ViewEntities &&
      !ShouldNotDisplayBecauseOfNoOwnerFaction(*world_)) {
    co_await CreateInitialViews();
    // Subscribed after the first views are made: an entity added during that loop could otherwise
    // be met both in the list and in the queue, and get two views.
    onWorld_.push_back(world_->Entities().added.Subscribe(
        [this](TileEntity& entity) { QueueEntityAdded(entity); }));
  }
  FinishPopulation();
}

FrameRoutine WorldView::CreateViewPool() {
  Pool& pool = Pool::Create(nullptr, &Object());
  pool.Object().name = "EntityViewPool";
  pool.emptyPoolPolicy = Pool::EmptyPolicy::kGrow;
  pool.smoothGrowth = true;
  // Pooled objects get their EntityView ahead of time, and GetOrAdd in OnEntityAdded then finds it
  // there.
  pool.constructor = [](PooledObject& pooled) { pooled.Object().Add<EntityView>(); };
  // Stored before the wait, so that LeaveWorld can destroy the pool even if it is still being
  // filled.
  entityViewPool_ = &pool;
  co_await pool.AllocateAsync(world_->Setup().IsPeaceful() ? CANVAS_POOL_SIZE : BATTLE_POOL_SIZE);
}

FrameRoutine WorldView::CreateModelFactories() {
  models_ = &EntityModelFactory::Create(*world_, Object());
  if (world_->Tunables().Display_ViewRegisterModels) {
    if (world_->Setup().ShouldViewRegisterModels()) {
      // Held in a local through both registrations and the frame between them, until the block
      // ends.
      const auto curtain = Service<ResourceLoader>().ports.showQuickLoadCurtain();
      co_await models_->RegisterPreBattle();
      co_await NextFrame();
      co_await models_->RegisterBattle();
    } else {
      co_await models_->RegisterCanvas();
    }
  }
  projectiles_ = &ProjectileModelFactory::Create(*world_, Object());
}

// In one frame, unless the device is so slow that the curtain would seem to hang.
FrameRoutine WorldView::CreateInitialViews() {
  constexpr size_t kViewsPerCheck = 10;
  constexpr std::chrono::milliseconds kLongestStall(250);
  const std::vector<TileEntity*>& entities = world_->Entities().All();
  auto checkPoint = SceneClock().SinceStart();
  int32_t frames = 0;
  // Frames can pass inside this loop. An index checked against the current size copes with a list
  // that grows meanwhile, where an iterator might not.
  for (size_t i = 0; i < entities.size(); ++i) {
    OnEntityAdded(*entities[i]);
    // The time is checked at i = 0, 10, 20 and so on, and covers just the views since the last
    // check. Ten views that took 300 ms cause a wait for the next frame; ten that took 200 ms
    // don't, and the count starts afresh after them.
    if (i % kViewsPerCheck != 0) continue;
    if (SceneClock().SinceStart() - checkPoint > kLongestStall) {
      co_await NextFrame();
      ++frames;
    }
    checkPoint = SceneClock().SinceStart();
  }
  // Those of a siege, or of a battle that goes on after a restart.
  for (const TileEntity* building : world_->Entities().Fallen()) ShowRubble(*building);
  if (frames > 0)
    Logger::LogCh(LogChannels::UI, "World view entities load took", frames, "frames.");
}

void WorldView::FinishPopulation() {
  camera->Object().SetActive(true);
  displayBridge_ = std::make_unique<WorldDisplayBridgeHandler>(*this, *world_);
  ListenToWorld();
  Service<WorldViewEvents>().populated.Raise(*this);
  if (auto* director = world_->FindComponent<CanvasDirector>()) {
    // The lambda keeps a bare pointer into the world, so its subscription belongs in onWorld_,
    // which LeaveWorld clears.
    onWorld_.push_back(visibilityChanged.Subscribe(
        [director](bool visible) { director->HandleVisibilityChange(visible); }));
    director->HandleVisibilityChange(true);
  }
  if (!world_->Setup().IsPeaceful()) shuttleCinematic_ = ShuttleCinematic::Create(*world_);
  // From here on OnFixedStep ticks the world, and LeaveWorld owes it OnDemotedFromPrimaryWorld. So
  // this comes after the views, the bridge and the listeners are in place.
  ready_ = true;
  Service<WorldViewFilter>().Reset();
  world_->OnPromotedToPrimaryWorld();

  const WorldSetup& setup = world_->Setup();
  if (!setup.IsPeaceful()) {
    Service<Sound>().SwitchMusic(IsRaidCanvas(setup) ? Music::RaidVisit : Music::Visit);
  }
  if (auto* effects = background_ ? background_->GetInChildren<CanvasVFXHolder>() : nullptr) {
    effects->SetVFXEnabled(setup.IsPeaceful());
  }
}

// Whatever is subscribed here must go into onWorld_: the handlers use the view and its models, and
// have to be gone before LeaveWorld destroys those.
void WorldView::ListenToWorld() {
  const auto registerTroop = [this](const config::EntityTemplate& troop) {
    models_->RegisterTroop(troop);
  };
  onWorld_.push_back(world_->DisplayBridge().modelWanted.Subscribe(registerTroop));
  onWorld_.push_back(world_->AbilitiesCaster().outpostTroopComing.Subscribe(registerTroop));

  if (auto* editor = world_->FindComponent<WorldEditor>()) {
    onWorld_.push_back(editor->editModeStarted.Subscribe(
        [this](const TileEntity* target) { camera->EditModeStarted(target); }));
    // The start of editing comes through editModeStarted, which also names the target, so only the
    // end is handled here.
    onWorld_.push_back(editor->Mode().changed.Subscribe([this](bool editing) {
      if (!editing) camera->EditModeEnded();
    }));
  }

  WorldAttackerState* attacker = world_->AttackerState();
  // What doesn't depend on an attacker has to be subscribed above this line.
  if (!attacker) return;
  const config::BattleConfig& battle = world_->Data().WorldConfig();
  onWorld_.push_back(
      attacker->troopRemovedForCombiner.Subscribe([this, &battle](TileEntity& troop) {
        ShowCombinerBeam(battle.combinerUnitOutVFX(), troop);
      }));
  onWorld_.push_back(attacker->troopReturnedAfterCombiner.Subscribe(
      [this, &battle](TileEntity& troop) { ShowCombinerBeam(battle.combinerUnitInVFX(), troop); }));
}

void WorldView::ShowCombinerBeam(const config::MavelAsset* beam, const TileEntity& troop) {
  models_->GetModelForAsset(beam, troop.ViewPosition());
  Service<Sound>().PostEvent(SFX_BEAM_UP);
}

// ---- A view for each entity ----

// Not at once: a new entity has yet to get its parent, its target and some of its components.
void WorldView::QueueEntityAdded(TileEntity& entity) {
  // An entity with a shuttleTemplate goes to the front, even if it was waiting already; others
  // join the end once. With A and B waiting, such an S gives S, A, B, and adding A again changes
  // nothing.
  if (entity.shuttleTemplate) {
    std::erase(entitiesPendingView_, &entity);
    entitiesPendingView_.push_front(&entity);
  } else if (!Contains(entitiesPendingView_, &entity)) {
    entitiesPendingView_.push_back(&entity);
  }
}

// A share of those that wait, so that a burst of spawns neither stalls a frame nor lags far behind.
void WorldView::OnLateFrame() {
  // Also guards world_ below: LeaveWorld drops the subscription that fills the queue and empties
  // it before world_ becomes null.
  if (entitiesPendingView_.empty()) return;
  const BattleDirector* director = world_->BattleDirector();
  const bool beforeBattle = director && director->Stage() == BattleDirectorStage::NotStarted;
  const float share = beforeBattle ? 0 : world_->Tunables().Battle_SpawnThrottleQueueMultiplier;
  // At least two a frame. With a share of 0.25, 40 waiting entities give 1 + 10 = 11, and 3 give 1
  // + 1 = 2. Before the battle the share is 0, so it is two however many wait.
  const int32_t quota =
      1 + std::max(1, RoundToEvenInt(static_cast<float>(entitiesPendingView_.size()) * share));
  for (int32_t made = 0; made < quota && !entitiesPendingView_.empty(); ++made) {
    TileEntity& entity = *entitiesPendingView_.front();
    entitiesPendingView_.pop_front();
    OnEntityAdded(entity);
  }
}

void WorldView::OnEntityAdded(TileEntity& entity) {
  if (entity.viewRepresentable) {
    const bool pooling = entityViewPool_ && world_->Tunables().Features_EntityViewPooling;
    // With pooling off, no pool or nothing from Get, a plain object under the view is made
    // instead.
    const PooledObject* pooled = pooling ? entityViewPool_->Get() : nullptr;
    SceneObject& object = pooled ? pooled->Object() : SceneObject::Create({}, &Object());
    object.name = GetId(&entity.Template());
    object.GetOrAdd<EntityView>().SetEntity(entity, *this);
  }
  // Applies to buildings without a view of their own too. It needs models_, so
  // CreateModelFactories must have run.
  if (entity.TemplateAsBuilding()) models_->RegisterEntityForCharges(entity);
}

void WorldView::RemoveEntityView(EntityView& view) {
  std::erase(entityViews_, &view);
}

EntityView* WorldView::FindView(const TileEntity* entity) const {
  const auto found = std::ranges::find(entityViews_, entity, &EntityView::Entity);
  return found != entityViews_.end() ? *found : nullptr;
}

void WorldView::Clear() {
  // This also drops the waiting entities and the pool; views made afterwards for the same world
  // get plain objects.
  ResetViewPools();
  if (models_) models_->ClearCached(true);
  if (projectiles_) projectiles_->Clear();
}

void WorldView::ResetViewPools() {
  // The loop below ends only because Release takes the view out of entityViews_. Going from the
  // back, the others needn't move up. The pool is destroyed last, once no view is bound to its
  // objects.
  entitiesPendingView_.clear();
  while (!entityViews_.empty()) entityViews_.back()->Release();
  if (Pool* pool = std::exchange(entityViewPool_, nullptr)) pool->Object().Destroy();
}

}  // namespace vorn
