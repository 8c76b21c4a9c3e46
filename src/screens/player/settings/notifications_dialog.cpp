/*
 * Links a row of two-sided tabs to the list of notification categories that the player has turned
 * off. OnFirstFrame shows whether the feature is available, sets each tab from that list and then
 * listens to it. From there every change goes through Switch, which edits the list in the user's
 * profile, tracks an event and sends the update.
 */
#include "screens/player/settings/notifications_dialog.h"

#include "config/access/config.h"
#include "config/environment/environment_values.h"
#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "foundation/collections/lists.h"
#include "model/context/analytics.h"
#include "model/context/player_actions.h"
#include "model/profile/user_profile.h"
#include "session/session.h"
#include "ui/tabs/qv_tabbed_ui.h"

namespace vorn {
namespace {

using config::NotificationPref;

// Matched to toggles_ by index in Declare and OnFirstFrame, so both need the same length: a new
// category takes an entry here and a larger array in the header.
constexpr struct {
  const char* toggle;
  NotificationPref category;
} kNotificationSwitches[] = {{"buildingsToggle", NotificationPref::BuildingNotification},
                             {"stonesToggle", NotificationPref::StonesNotification},
                             {"promotionsToggle", NotificationPref::PromotionNotification},
                             {"defencesToggle", NotificationPref::DefenceNotification},
                             {"alliancesToggle", NotificationPref::AllianceNotification}};

void Switch(NotificationPref category, bool enabled) {
  std::vector<NotificationPref>& disabled = User().snsPreference.disabledNotifications;
  // Erasing first keeps a category in the list at most once, even when it is disabled twice. With
  // {A, B} in the list, disabling A gives {B, A} and enabling A gives {B}.
  std::erase(disabled, category);
  if (!enabled) disabled.push_back(category);
  TrackEvent(Online().Context(), "notification.prefchanged",
             {{"app_funnel_page", "notification_settings"},
              {"ig_item", std::string(Name(category))},
              {"ig_item_quantity", enabled ? "1" : "0"}});
  Online().Context().Actions().UpdateDisabledNotifications(User());
}

}  // namespace

void NotificationsDialog::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("enabledFeature", enabledFeature_);
  settings.Require("disabledFeature", disabledFeature_);
  for (size_t i = 0; i < toggles_.size(); ++i)
    settings.Add(kNotificationSwitches[i].toggle, toggles_[i]);
}

void NotificationsDialog::OnFirstFrame() {
  const bool available = Resolve(Config::Features().notificationPrefs, false);
  enabledFeature_->SetActive(available);
  disabledFeature_->SetActive(!available);
  if (!Session::HasProfile()) return;
  const auto& disabled = User().snsPreference.disabledNotifications;
  for (size_t i = 0; i < toggles_.size(); ++i) {
    if (!toggles_[i]) continue;
    const NotificationPref category = kNotificationSwitches[i].category;
    // The list holds what is off, so a category found in it selects side 0, and one that is
    // missing selects side 1. The tab is set before the listener is added, so that showing the
    // stored state is not taken for a choice of the player and sent off.
    toggles_[i]->SetActiveTab(Contains(disabled, category) ? 0 : 1);
    Listen(toggles_[i]->tabChanged, [category](int32_t side) { Switch(category, side == 1); });
  }
}

REGISTER_COMPONENT(NotificationsDialog);

}  // namespace vorn
