// Hides its object while dialogs are open or a character speaks, and brings it back if it was shown
// before.
#pragma once

#include <functional>

#include "engine/scene/scene_object.h"

namespace vorn {

class HideOnDialog : public Component {
 public:
  std::function<void(bool hide)> customHandler;  // instead of switching the object

 private:
  void OnCreated() override;
  void Hide();
  void ShowAgain();

  bool hidden_ = false;
  bool shouldShow_ = false;
};

}  // namespace vorn
