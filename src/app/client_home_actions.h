// What the home base does for the player, with the dialogs that it opens.
#pragma once

#include "net/actions/online_home_actions.h"

namespace vorn {

class ClientHomeActions : public OnlineHomeActions {
 public:
  using OnlineHomeActions::OnlineHomeActions;

  void ShowCombinerLabDialog() override;
};

}  // namespace vorn
