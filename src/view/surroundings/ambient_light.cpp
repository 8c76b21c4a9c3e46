/*
 * Swaps the engine's ambient light for this component's while it is enabled, and puts the former
 * one back afterwards. One shared record names the light in force, so that only its owner restores
 * anything.
 */
#include "view/surroundings/ambient_light.h"

#include <utility>

#include "engine/scene/scene.h"
#include "engine/templates/settings.h"
#include "foundation/logging/logger.h"

namespace vorn {
namespace {

struct AmbientLightInForce {
  AmbientLight* light = nullptr;
};

}  // namespace

REGISTER_COMPONENT(AmbientLight);

AmbientLight* AmbientLight::Current() {
  return Service<AmbientLightInForce>().light;
}

void AmbientLight::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("ambient", ambient);
}

void AmbientLight::OnEnabled() {
  // The one that gave way doesn't move up when the first is disabled; it has to be enabled again.
  if (Current()) return Logger::Warn("Another active ambient light was detected. Doing nothing.");
  Service<AmbientLightInForce>().light = this;
  previous_ = std::exchange(Service<Lighting>().ambient, ambient);
}

void AmbientLight::OnDisabled() {
  if (Current() != this) return;
  Service<AmbientLightInForce>().light = nullptr;
  Service<Lighting>().ambient = previous_;
}

}  // namespace vorn
