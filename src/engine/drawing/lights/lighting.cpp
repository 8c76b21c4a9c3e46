/*
 * Offers the colours and the strength of the ambient light as named settings.
 */
#include "engine/drawing/lights/lighting.h"

#include "engine/templates/settings.h"

namespace vorn {

void Ambient::Declare(Settings& settings) {
  settings.Add("sky", sky);
  settings.Add("equator", equator);
  settings.Add("ground", ground);
  settings.Add("intensity", intensity);
}

}  // namespace vorn
