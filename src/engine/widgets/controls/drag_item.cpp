/*
 * Carries an object by hanging it under a temporary panel on the root and moving that panel with
 * the touch. carrier_ is set just while something is carried, and the later handlers do nothing
 * without it. The old parent, index and position are kept for PutBack.
 */
#include "engine/widgets/controls/drag_item.h"

#include <cmath>
#include <utility>

#include "engine/templates/settings.h"
#include "engine/widgets/panels/panel.h"
#include "engine/widgets/touch/touch_area.h"
#include "engine/widgets/touch/touch_router.h"
#include "engine/widgets/ui_root.h"

namespace vorn {

void DragItem::Declare(Settings& settings) {
  Control::Declare(settings);
  settings.Add("pickUp", pickUp_);
}

bool DragItem::KeepsDrag(Vector2 movement) const {
  const bool horizontal = std::fabs(movement.x) > std::fabs(movement.y);
  // A movement of (10, 4) is horizontal and suits kHorizontally or kAnyWay; equal amounts count as
  // vertical.
  return pickUp_ == PickUp::kAnyWay || horizontal == (pickUp_ == PickUp::kHorizontally);
}

void DragItem::OnDragStart() {
  const RoutedTouch& touch = *Service<TouchRouter>().Current();
  if (!KeepsDrag(touch.position - touch.start)) return;
  SceneObject& object = Object();
  home_ = object.Parent();
  homeIndex_ = object.SiblingIndex();
  homePosition_ = object.LocalPosition();

  constexpr int32_t kAboveAll = 1'000'000;
  carrier_ = &SceneObject::Create("carried", &UiRoot::Of(object)->Object());
  carrier_->Add<Panel>().SetDepth(kAboveAll);
  object.SetParent(carrier_);
  object.Get<TouchArea>()->SetEnabled(false);  // so that the touch sees what is below
  pickedUp.Raise();
}

void DragItem::OnDrag(Vector2 movement) {
  if (!carrier_) return;
  // The difference between the points at two pixels turns the movement into a step for the
  // carrier's position.
  const auto from = PointAtPixel(*carrier_, {}), to = PointAtPixel(*carrier_, movement);
  if (from && to) carrier_->SetLocalPosition(carrier_->LocalPosition() + ToVector3(*to - *from));
}

void DragItem::OnDragEnd() {
  if (!carrier_) return;
  PutBack();
  dropped.Raise(Service<TouchRouter>().Current()->over);
}

void DragItem::OnDisabled() {
  // A carry that is cut short this way puts the object back without raising dropped.
  if (carrier_) PutBack();
}

void DragItem::PutBack() {
  std::exchange(carrier_, nullptr)->Destroy();
  if (!home_) return;  // then it goes with its carrier
  SceneObject& object = Object();
  object.SetParent(home_);
  object.SetSiblingIndex(homeIndex_);
  object.SetLocalPosition(homePosition_);
  object.Get<TouchArea>()->SetEnabled(true);
}

REGISTER_COMPONENT(DragItem);

}  // namespace vorn
