// A switch for each kind of notification that the player may do without; it counts at once. It is a
// tab of the settings.
#pragma once

#include <array>

#include "engine/scene/scene_object.h"

namespace vorn {

class QVTabbedUI;

class NotificationsDialog : public Component {
 public:
  void Declare(Settings& settings) override;

 private:
  void OnFirstFrame() override;

  Handle<SceneObject> enabledFeature_, disabledFeature_;
  std::array<Handle<QVTabbedUI>, 5> toggles_;  // each may be left out
};

}  // namespace vorn
