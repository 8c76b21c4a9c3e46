// A switch for each kind of notification that the player may do without. It is a tab of the
// settings; what he has changed counts once he leaves it.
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
  void OnDisabled() override;

  Handle<SceneObject> enabledFeature_, disabledFeature_;
  std::array<Handle<QVTabbedUI>, 5> toggles_;  // each may be left out
  bool initialized_ = false;
};

}  // namespace vorn
