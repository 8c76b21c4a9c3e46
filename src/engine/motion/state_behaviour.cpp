/*
 * Makes behaviours by class name from the registered asset kinds, and copies one by making another
 * of its class and handing over its settings.
 */
#include "engine/motion/state_behaviour.h"

#include "engine/templates/settings.h"

namespace vorn {

std::unique_ptr<StateBehaviour> StateBehaviour::Make(std::string_view className) {
  const AssetKind* kind = AssetKind::Find(className);
  std::unique_ptr<Asset> asset = kind ? kind->make() : nullptr;
  if (!dynamic_cast<StateBehaviour*>(asset.get())) return nullptr;
  std::unique_ptr<StateBehaviour> behaviour(static_cast<StateBehaviour*>(asset.release()));
  // This is only a view, so it takes the kind's text and not the caller's, which may be gone when
  // Copy needs it.
  behaviour->className_ = kind->files;
  return behaviour;
}

std::unique_ptr<StateBehaviour> StateBehaviour::Copy() {
  auto copy = Make(className_);
  Settings::Copy(Settings::Of(*this), Settings::Of(*copy), Twins());
  return copy;
}

}  // namespace vorn
