#include "ui/layout/centralize_for_children.h"

#include "engine/templates/settings.h"

namespace vorn {

void CentralizeForChildren::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("centraliseX", centraliseX_);
  settings.Add("centraliseY", centraliseY_);
  settings.Add("centraliseZ", centraliseZ_);
}

void CentralizeForChildren::Apply() {
  Vector3 sum;
  float count = 0;
  for (const auto& child : Object().Children()) {
    if (!child->IsActive()) continue;
    sum = sum + child->LocalPosition();
    ++count;
  }
  if (count == 0) return;
  const Vector3 centred = sum * (-1 / count), present = Object().LocalPosition();
  Object().SetLocalPosition({centraliseX_ ? centred.x : present.x,
                             centraliseY_ ? centred.y : present.y,
                             centraliseZ_ ? centred.z : present.z});
}

REGISTER_COMPONENT(CentralizeForChildren);

}  // namespace vorn
