/*
 * Sets a switch in the player's info on behalf of a script. A change that goes through is reported
 * to analytics and makes the session choose anew which script applies.
 */
#include "session/actions/set_switch_action_runner.h"

#include "model/context/analytics.h"
#include "model/profile/player_info.h"
#include "records/config/action.h"
#include "session/session.h"

namespace vorn {

void SetSwitchActionRunner::Run(const config::SetSwitchAction& action) {
  // On false nothing more happens, so neither the event nor a new choice of script follows.
  if (!User().Info().SetSwitch(action.key_id, action.value, /*sendToServer=*/true)) return;
  TrackEvent(Online().Context(), "tutorial.switch",
             {{"ig_item_group", action.key_id}, {"ig_item", action.value ? "True" : "False"}});
  Session::Instance().Context().InvalidateContext();
}

}  // namespace vorn
