/*
 * Keeps the enabled suns on a Roll, which they join and leave as they are switched, and picks from
 * it the one for a camera's layers.
 */
#include "engine/drawing/lights/sun.h"

#include "engine/scene/roll.h"
#include "engine/templates/settings.h"

namespace vorn {

REGISTER_ELEMENT(Sun, "sun");

const Sun* Sun::For(LayerMask seen) {
  const Sun* found = nullptr;
  Service<Roll<Sun>>().ForEach([&](const Sun& sun) {
    // A later match replaces an earlier one, so the last on the roll wins.
    if (sun.layers.bits & seen.bits) found = &sun;
  });
  return found;
}

void Sun::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("color", color);
  settings.Add("intensity", intensity);
  settings.Add("layers", layers);
  settings.Add("shadows", shadows);
  settings.Add("softness", softness);
  settings.Add("shadowDistance", shadowDistance);
  settings.Add("ambient", ambient);
}

void Sun::OnEnabled() {
  Service<Roll<Sun>>().Join(*this);
}

void Sun::OnDisabled() {
  Service<Roll<Sun>>().Leave(*this);
}

}  // namespace vorn
