/*
 * Moves its object by its velocity in each frame while drag wears that down.
 */
#include "engine/colliders/loose_body.h"

#include <cmath>

#include "engine/templates/settings.h"

namespace vorn {

REGISTER_COMPONENT(LooseBody);

void LooseBody::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("drag", drag);
}

void LooseBody::OnFrame() {
  if (NearlyEqual(velocity, {})) return;
  const float seconds = SceneClock().DeltaTime();
  Object().SetPosition(Object().Position() + velocity * seconds);
  // Independent of the frame rate: a drag of 1 leaves about 37% after one second.
  velocity = velocity * std::exp(-drag * seconds);
}

}  // namespace vorn
