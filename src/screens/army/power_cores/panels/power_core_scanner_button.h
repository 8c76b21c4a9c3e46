// Shows and hides the badges over buildings that carry a power core: in a battle for as long as
// that lasts, and on the player's own base for good. A world without such buildings has no button.
#pragma once

#include <vector>

#include "engine/scene/component.h"

namespace vorn {

class PowerCoreScannerButton : public Component {
 public:
  void Declare(Settings& settings) override;

 protected:
  virtual bool AreShown() const { return visibleState_; }
  virtual void SetShown(bool shown) { visibleState_ = shown; }

 private:
  void OnCreated() override { SetVisibility(); }
  void OnEnabled() override;
  void SetVisibility();
  void TogglePowerCores();

  Handle<SceneObject> button_;
  std::vector<Handle<SceneObject>> revealObjects_, hideObjects_;  // its looks, on and off
  bool visibleState_ = true;
};

class PowerCoreScannerCanvasButton : public PowerCoreScannerButton {
  bool AreShown() const override;
  void SetShown(bool shown) override;
};

}  // namespace vorn
