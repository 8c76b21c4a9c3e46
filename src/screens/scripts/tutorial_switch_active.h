// Shows its object only while the user has a switch, so that parts of the interface appear as the
// tutorial gets to them:
//
//   <TutorialSwitchActive switchId="tutorialfinished" alphaTweenTime="0.3"/>
#pragma once

#include <optional>
#include <string>

#include "engine/scene/component.h"

namespace vorn {

class TutorialSwitchActive : public Component {
 public:
  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void OnFirstFrame() override;
  void OnEnabled() override;
  void UpdateSwitch();

  std::string switchId_;
  bool inverted_ = false;     // only while he doesn't have it
  float alphaTweenTime_ = 0;  // [s]; the first decision is never faded

  std::optional<bool> isShown_;
};

}  // namespace vorn
