/*
 * Registers the model and its baseplate mesh with the current world's hole poker once there is an
 * entity, and takes them out again under the same scene object.
 */
#include "view/buildings/building_with_baseplate_view_component.h"

#include "engine/templates/settings.h"
#include "view/surroundings/canvas_hole_poker.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

// Asked anew each time rather than kept, and null without a world view, in which case both callers
// do nothing.
CanvasHolePoker* CurrentHolePoker() {
  return WorldView::Current() ? WorldView::Current()->holePoker.Get() : nullptr;
}

}  // namespace

REGISTER_COMPONENT(BuildingWithBaseplateViewComponent);

void BuildingWithBaseplateViewComponent::Declare(Settings& settings) {
  ViewComponent::Declare(settings);
  settings.Require("baseplate", baseplate_);
}

void BuildingWithBaseplateViewComponent::OnInit() {
  if (auto* poker = CurrentHolePoker()) poker->AddBaseplate(Object(), baseplate_, Entity());
}

void BuildingWithBaseplateViewComponent::OnRelease() {
  if (auto* poker = CurrentHolePoker()) poker->RemoveBaseplate(Object());
}

}  // namespace vorn
