// A switch for each kind of notification that the player may do without. It is a tab of the
// settings, which commit it when they close.
#pragma once

#include <array>

#include "engine/scene/scene_object.h"

namespace vorn {

class QVTabbedUI;

class NotificationsDialog : public Component {
 public:
  void Close();  // stores and sends what has changed; nothing if it was never shown

  void Declare(Settings& settings) override;

 private:
  void OnFirstFrame() override;

  Handle<SceneObject> enabledFeature_, disabledFeature_;
  std::array<Handle<QVTabbedUI>, 5> toggles_;  // each may be left out
  bool initialized_ = false;
};

}  // namespace vorn
