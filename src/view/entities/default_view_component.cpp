#include "view/entities/default_view_component.h"

#include "engine/scene/scene.h"
#include "engine/templates/settings.h"
#include "sim/world/entity/tile_entity.h"

namespace vorn {

REGISTER_COMPONENT(DefaultViewComponent);

void DefaultViewComponent::Declare(Settings& settings) {
  ViewComponent::Declare(settings);
  settings.Add("lerpFactor", lerpFactor_);
}

void DefaultViewComponent::OnInit() {
  const float radius = GetPhysicalRadius(&Entity().Template());
  if (Entity().TemplateAsBuilding() && radius != 1) {
    Object().SetLocalScale({2 * radius, 1, 2 * radius});
  }
}

// Lerp goes no further than its end, so a fast battle doesn't make it overshoot.
void DefaultViewComponent::OnUpdate() {
  Object().SetPosition(
      Lerp(Object().Position(), Entity().ViewPosition(), lerpFactor_ * SceneClock().timeScale));
}

}  // namespace vorn
