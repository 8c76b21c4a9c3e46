#include "ui/layout/spread_elements.h"

#include <algorithm>
#include <utility>

#include "engine/templates/settings.h"
#include "foundation/math/geometry.h"

namespace vorn {

void SpreadElements::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("toSpread", toSpread_);
}

void SpreadElements::OnFrame() {
  if (!std::exchange(due_, false) || toSpread_.size() <= 2) return;
  BoundingBox box;
  std::vector<SceneObject*> shown;
  for (SceneObject* element : toSpread_) {
    if (!element) continue;
    box.Include(element->Position());
    if (element->IsActiveInHierarchy()) shown.push_back(element);
  }
  if (shown.size() < 2) return;
  const Vector3 span = box.max - box.min;
  std::ranges::stable_sort(shown, {}, [&](SceneObject* one) { return Dot(one->Position(), span); });
  for (size_t i = 0; i < shown.size(); ++i) {
    shown[i]->SetPosition(box.min + span * (static_cast<float>(i) / (shown.size() - 1)));
  }
}

REGISTER_COMPONENT(SpreadElements);

}  // namespace vorn
