/*
 * Turns the signals of an entity's selectable part into objects hung on its model, and takes them
 * away again on release. Selecting, deselecting and dragging act at once through the subscriptions
 * made in OnInit, whereas the range circles are polled: each fixed step decides anew whether they
 * are wanted. Late frames then hold ring and circles at fixed heights. The handles double as
 * state, for a null one means that nothing is shown and that it may be created.
 */
#include "view/selection/entity_selectable_view.h"

#include <algorithm>
#include <utility>

#include "config/game_data.h"
#include "engine/scene/scene.h"
#include "foundation/text/lang.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/home/edit_mode.h"
#include "sim/home/editor/world_editor.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/buildings/entity_selectable.h"
#include "sim/world/entity/tile_entity.h"
#include "view/buildings/building_overlays.h"
#include "view/buildings/building_view_utils.h"
#include "view/selection/range_radius_view.h"
#include "view/texts/world_texts.h"

namespace vorn {
namespace {

// Null is let through, so what AddToModel or ShowInWorld returns can be passed in unchecked.
void SetEvenScale(SceneObject* object, float scale) {
  if (object) object->SetLocalScale({scale, scale, scale});
}

// It stays there while its building floats.
void PinToHeight(SceneObject& object, float height) {
  const Vector3 position = object.Position();
  if (position.y != height) object.SetPosition({position.x, height, position.z});
}

// A building of 3 by 3 tiles counts as 3 * 0.35 = 1.05, so unless its physical radius is larger
// its ring gets a scale of 3.15. The floor of 0.5 keeps the scale of the smallest at 1.5.
float RingScaleOf(const TileEntity& entity) {
  float radius = std::max(0.5f, GetPhysicalRadius(&entity.Template()));
  if (const config::BuildingTemplate* building = entity.TemplateAsBuilding()) {
    radius = std::max(radius, std::max(building->width, building->height) * 0.35f);
  }
  return radius * 3;
}

}  // namespace

void EntitySelectableView::OnInit() {
  EntitySelectable* selectable = Entity().Selectable();
  if (!selectable) return;
  editor_ = Entity().World().FindComponent<WorldEditor>();
  ListenWhileBound(selectable->selectionChanged,
                   [this](auto&, bool selected) { selected ? ShowSelected() : ShowDeselected(); });
  ListenWhileBound(selectable->startedMoving,
                   [this](auto&) { movingSince_ = SceneClock().Time(); });
  ListenWhileBound(selectable->cancelledMoving, [this](auto&) { movingSince_.reset(); });
  ListenWhileBound(selectable->finishedMoving, [this](auto&, Vector3) { ShowLanding(); });
  // An entity that was selected before the view was bound sends no further signal for it.
  if (selectable->Selected()) ShowSelected();
}

void EntitySelectableView::OnRelease() {
  // Both halves of the bounce stop first, or they could go on scaling a model that has been
  // released.
  bounce_.swell.Kill();
  bounce_.settle.Kill();
  // This may still raise the end of the immovable overlay, so Entity() has to be valid here.
  ShowDeselected();
  HideRanges();
  if (placementMarker_) std::exchange(placementMarker_, nullptr)->Destroy();
  movingSince_.reset();
  editor_ = nullptr;
  // A view that was disabled while bound would otherwise show no ranges for its next entity.
  SetEnabled(true);
}

// True only if there is an editor, so callers use editor_ unchecked once this holds.
bool EntitySelectableView::IsEditing() const {
  return editor_ && editor_->Mode().Active();
}

// ---- Selected ----

void EntitySelectableView::ShowSelected() {
  constexpr float kBounceScale = 1.2f, kBounceSeconds = 0.3f;
  const TileEntity& entity = Entity();
  if (!ring_) {
    ring_ = AddToModel(Object(), entity.World().Data().WorldConfig().selectionEffect());
    SetEvenScale(ring_, RingScaleOf(entity));
  }
  // Deselecting leaves the marker in place; it goes in OnRelease.
  if (entity.Selectable()->placeholder && !placementMarker_) ShowPlacementMarker();
  // In edit mode a building bounces only while several can be selected. The former bounce is
  // handed in and the new one kept, so that OnRelease can kill it.
  if (!IsEditing() || editor_->MultiSelectMode()) {
    bounce_ = TileViewUtils::DoBounceAnimation(Object(), bounce_, kBounceScale, kBounceSeconds,
                                               BuildingViewScale(entity));
  }
  const bool isShuttle = entity.Building() && entity.Building()->IsShuttle();
  SetShownAsImmovable(IsEditing() && !entity.Selectable()->Movable() && !isShuttle);
}

void EntitySelectableView::ShowDeselected() {
  if (ring_) std::exchange(ring_, nullptr)->Destroy();
  SetShownAsImmovable(false);
}

void EntitySelectableView::ShowPlacementMarker() {
  constexpr Vector3 kHintOffset{0, 2, 0};
  constexpr float kHintSeconds = 3;
  const config::BattleConfig& config = Entity().World().Data().WorldConfig();
  placementMarker_ = AddToModel(Object(), config.buyPlacementOverlay());
  if (!placementMarker_) return;
  SetEvenScale(placementMarker_, GetPhysicalRadius(&Entity().Template()) * 4);
  if (auto* hint = FloatingTooltipOverlay::Show(*placementMarker_,
                                                Lang::Tran("tt-drag-to-move", "Drag to move"))) {
    // The hint goes after three seconds, while the marker it was shown on stays.
    hint->offset = kHintOffset;
    hint->Object().Destroy(kHintSeconds);
  }
}

void EntitySelectableView::SetShownAsImmovable(bool immovable) {
  // Raises the event on a change only, which lets ShowDeselected call this whether or not the
  // overlay was up.
  if (immovable == std::exchange(shownAsImmovable_, immovable)) return;
  Service<BuildingOverlays>().immovable.Raise(Entity(), immovable);
}

void EntitySelectableView::ShowLanding() {
  constexpr double kShortestDrag = 0.24;  // [s]
  // Taking the start time out makes each drag count once. A drag of 0.2 s shows no puff, one of
  // 0.3 s does, and neither does a landing whose start was never noted or was cancelled.
  const std::optional<double> since = std::exchange(movingSince_, std::nullopt);
  if (!since || SceneClock().Time() - *since <= kShortestDrag) return;
  const TileEntity& entity = Entity();
  SetEvenScale(ShowInWorld(entity.World().Data().WorldConfig().moveEffect(), entity.ViewPosition()),
               GetPhysicalRadius(&entity.Template()) * 2);
}

void EntitySelectableView::OnLateFrame() {
  if (ring_) PinToHeight(*ring_, 0);
  if (ranges_) PinToHeight(ranges_->Object(), 0.1f);
}

// ---- Its range ----

void EntitySelectableView::OnFixedStep() {
  if (!IsBound() || !Entity().Selectable()) return;
  const EntityAbilities& abilities = Entity().Abilities();
  const config::AbilityTemplate* ability = abilities.PrimaryAbility();
  const config::FloatRange* range = ability ? ability->range.get() : nullptr;
  const bool wanted = range && (range->min > 0 || range->max > 0) && WantsRanges();
  // The exchange stands first so that rangesOf_ follows the ability even when no circles are
  // wanted. A changed ability drops the old circles, and new ones are made below in the same step.
  if (ability != std::exchange(rangesOf_, ability) || !wanted) HideRanges();
  if (!wanted || ranges_) return;
  ranges_ = RangeRadiusView::Create(Object());
  if (ranges_) ranges_->SetRange(range->min, abilities.GetMaxRange(range));
}

bool EntitySelectableView::WantsRanges() const {
  const config::BuildingTemplate* building = Entity().TemplateAsBuilding();
  // They would give its variant away.
  if (building && !building->variants.empty() && IsBeforeBattle(Entity().World())) return false;
  // Relies on OnFixedStep having checked Selectable(). With the info of edit mode switched on,
  // unselected buildings show their ranges too.
  return Entity().Selectable()->Selected() || (IsEditing() && editor_->ShowEditModeInfo());
}

void EntitySelectableView::HideRanges() {
  if (ranges_) std::exchange(ranges_, nullptr)->Object().Destroy();
}

}  // namespace vorn
