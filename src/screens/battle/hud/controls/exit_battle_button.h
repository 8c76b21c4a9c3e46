// The way out of a battle or a replay. A click or Escape only asks, in the tooltip of its object;
// the button of that tooltip confirms, once.
#pragma once

#include <string>

#include "engine/scene/component.h"

namespace vorn {

class ExitBattleButton : public Component {
 public:
  std::string titleText, confirmText;  // in the player's language
  Event<> confirmed;

 private:
  void OnCreated() override;
  void OnLateFrame() override;
  void Ask();
  void Confirm();
};

}  // namespace vorn
