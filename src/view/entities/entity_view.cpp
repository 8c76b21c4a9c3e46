/*
 * Binds a view to one entity, from taking a model to giving it back. SetEntity subscribes to the
 * entity's events, takes a model or falls back to the view's own object, and then initialises the
 * view components found there. Each frame and a kill are passed on to those components. Release
 * undoes the binding through Cleanup before the view itself is given back, and Cleanup also runs
 * when the view is destroyed.
 */
#include "view/entities/entity_view.h"

#include <algorithm>

#include "config/entities/assets.h"
#include "config/entities/troops.h"
#include "content/pools/pool.h"
#include "content/sound/sound.h"
#include "engine/particles/particles.h"
#include "engine/scene/scene.h"
#include "foundation/logging/logger.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/entity/tile_entity.h"
#include "view/entities/entity_model_factory.h"
#include "view/entities/grey_box_entity_view.h"
#include "view/entities/populate_view_components.h"
#include "view/entities/projectile_model_factory.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

// Inactive children are included, so that one switched on later doesn't start to emit.
void SwitchOffParticles(const SceneObject& model) {
  for (Particles* particles : model.GetAllInChildren<Particles>(Inactive::kInclude)) {
    particles->Stop();
    particles->emits = false;
    particles->Object().SetActive(false);
  }
}

}  // namespace

// Any of them may release the view, which empties the list. One that fails must not take the
// others with it, and least of all the tick in which it was called.
template <class Visit>
void EntityView::ForEachViewComponent(Visit visit) {
  // The size is read anew in each pass: when a visit empties the list, the loop ends instead of
  // reading past it. Handles that have become null are skipped.
  for (size_t i = 0; i < viewComponents_.size(); ++i) {
    ViewComponent* component = viewComponents_[i];
    try {
      if (component) visit(*component);
    } catch (const std::exception& failure) {
      Logger::Error(0, component->ClassName(), "of", Object().name, "failed:", failure.what());
    }
  }
}

// ---- Binding ----

void EntityView::SetEntity(TileEntity& entity, WorldView& worldView) {
  if (entity.IsRemoved()) return Release();
  entity_ = &entity;
  worldView_ = &worldView;
  Object().SetActive(true);
  worldView.AddEntityView(*this);
  onRemoved_ = entity.removed.Subscribe([this](TileEntity&) { HandleRemoved(); });
  onKilled_ = entity.Status().killed.Subscribe([this](EntityStatus&) { HandleKilled(); });

  TakeModel();
  if (model_) {
    model_->Object().SetActive(true);
  } else {
    // Reached when there is no factory, no prefab or no instance to be had. The components then
    // sit on the view's own object, and Cleanup has to destroy them.
    PopulateViewComponents(entity, Object());
  }
  BindViewComponents();
}

void EntityView::TakeModel() {
  const TileWorld& world = entity_->World();
  EntityModelFactory* models = worldView_->Models();
  const QueryEnv& env = world.Settings().env;
  // Checked before either factory is asked. On return model_ stays null, which sends SetEntity to
  // its fallback.
  if (!models || !GetPrefab(env, &entity_->Template(), entity_->Owner().Faction())) return;

  const config::ProjectileTemplate* projectile = entity_->TemplateAsProjectile();
  ProjectileModelFactory* projectiles = worldView_->Projectiles();
  if (projectile && projectiles && world.Tunables().Battle_ProjectilePooling) {
    model_ = projectiles->Get(*projectile, GetFaction(),
                              [this](SceneObject& instance) { PopulateModel(instance); });
    // Or its trail would begin where the last flight ended.
    if (model_) model_->Object().SetPosition(entity_->ViewPosition());
  } else {
    model_ = models->GetModelForEntity(*entity_);
    if (model_) PopulateModel(model_->Object());
  }
}

void EntityView::PopulateModel(SceneObject& model) const {
  model.SetPosition(entity_->ViewPosition());
  // A grey box draws the entity by itself, so its presence keeps the usual components off.
  if (!model.Get<GreyBoxEntityView>()) PopulateViewComponents(*entity_, model);
  if (!entity_->World().Tunables().Display_Particles) SwitchOffParticles(model);
}

void EntityView::BindViewComponents() {
  // All components are bound and listed before the first OnInit runs, so an OnInit can already
  // find its siblings through FindViewComponent. Only the model's top object is searched, not its
  // children.
  for (const auto& candidate : ModelObject().Components()) {
    if (auto* component = dynamic_cast<ViewComponent*>(candidate.get())) {
      component->entity_ = entity_;
      component->view_ = this;
      viewComponents_.emplace_back(component);
    }
  }
  ForEachViewComponent([](ViewComponent& component) { component.OnInit(); });
}

// Needs a bound entity, since entity_ is dereferenced unchecked.
const config::FactionConfig* EntityView::GetFaction() const {
  const TileEntity* shooter = entity_->parentEntity;
  if (shooter && shooter->TemplateAsTroop()) return GetTroopFaction(shooter->TemplateAsTroop());
  return entity_->Owner().Faction();
}

// ---- While it is bound ----

void EntityView::OnFrame() {
  ForEachViewComponent([](ViewComponent& component) {
    if (component.IsActiveAndEnabled()) component.OnUpdate();
  });
}

void EntityView::HandleKilled() {
  Service<Sound>().PostPrefixed(GetSoundKey(&entity_->Template()), "_death");
  ForEachViewComponent([](ViewComponent& component) { component.OnKilled(); });
}

void EntityView::HandleRemoved() {
  // A single component that isn't Removable keeps the view bound, and must then see to its
  // release. With an empty list the view is released at once.
  const auto isRemovable = [](const ViewComponent* component) {
    return !component || component->Removable();
  };
  if (std::ranges::all_of(viewComponents_, isRemovable)) Release();
}

// ---- Release ----

void EntityView::Release() {
  Cleanup();
  ReleaseOrDestroy(Object());
}

void EntityView::Cleanup() {
  // Clearing entity_ first makes a second call do nothing, as when the view is destroyed after its
  // release. The components keep their own entity_ and view_ until the last loop, so OnRelease can
  // still use both.
  if (!std::exchange(entity_, nullptr)) return;
  if (worldView_) worldView_->RemoveEntityView(*this);
  onRemoved_.Reset();
  onKilled_.Reset();

  ForEachViewComponent([](ViewComponent& component) { component.OnRelease(); });
  if (Model* model = std::exchange(model_, nullptr)) model->Release();
  ForEachViewComponent([this](ViewComponent& component) {
    component.whileBound_.clear();
    component.entity_ = nullptr;
    component.view_ = nullptr;
    // The next entity of this view may be of any kind.
    if (&component.Object() == &Object()) component.DestroyNow();
  });
  viewComponents_.clear();
}

}  // namespace vorn
