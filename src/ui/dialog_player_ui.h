// What the player's rules want shown, as far as it takes no screen of its own. The screens derive
// from it.
#pragma once

#include "session/session_player_ui.h"

namespace vorn {

class DialogPlayerUi : public SessionPlayerUi {
 public:
  using SessionPlayerUi::SessionPlayerUi;

  void ShowMessage(const std::string& message) override;
  void ShowRequirement(const RequirementDialogData& data,
                       std::function<void(bool)> answer) override;
};

}  // namespace vorn
