/*
 * Reaches the other views on the same scene object for the aspects derived from it. They are
 * looked up at each call, and one that is missing makes the call do nothing.
 */
#include "view/buildings/building_aspect.h"

#include "sim/combat/abilities/entity_abilities.h"
#include "sim/world/entity/tile_entity.h"
#include "view/selection/entity_selectable_view.h"

namespace vorn {

BuildingSubViewComponent* BuildingAspect::SubView() const {
  const auto* view = Object().Get<BuildingViewComponent>();
  return view ? view->ActiveSubView() : nullptr;
}

void BuildingAspect::Play(std::string_view clip, ClipWrap wrap) {
  if (BuildingSubViewComponent* subView = SubView()) subView->PlayAnimation(clip, wrap);
}

bool BuildingAspect::IsRunning() const {
  // IsBound has to come first, as the other two tests need an entity.
  return IsBound() && !Entity().IsRemoved() && !Entity().World().Paused();
}

void BuildingAspect::KeepSecretUntilFirstCast(bool conceal) {
  SetSecret(true, conceal);
  // Later casts run this again with the same values, and the listener ends with the binding.
  ListenWhileBound(Entity().Abilities().onStartCast,
                   [this, conceal](auto&, auto&) { SetSecret(false, conceal); });
}

void BuildingAspect::SetSecret(bool secret, bool conceal) {
  if (auto* selectable = Object().Get<EntitySelectableView>()) selectable->SetEnabled(!secret);
  auto* view = Object().Get<BuildingViewComponent>();
  if (view && conceal) view->SetConcealed(secret);
}

}  // namespace vorn
