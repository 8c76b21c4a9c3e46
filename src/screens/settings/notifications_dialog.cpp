/*
 * Loads the user's switched-off notifications into tabbed toggles in the first frame and reads
 * them back when the component is disabled. What is stored is the list of disabled categories; tab
 * 0 means off, tab 1 on. On leaving, the old and the new list are compared in both directions and
 * each difference is tracked. Only if there was one is the new list stored and passed to the
 * player's actions.
 */
#include "screens/settings/notifications_dialog.h"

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

// Tied to toggles_ by index, so a new row also needs a larger array there.
constexpr struct {
  const char* toggle;
  NotificationPref category;
} kNotificationSwitches[] = {{"buildingsToggle", NotificationPref::BuildingNotification},
                             {"stonesToggle", NotificationPref::StonesNotification},
                             {"promotionsToggle", NotificationPref::PromotionNotification},
                             {"defencesToggle", NotificationPref::DefenceNotification},
                             {"alliancesToggle", NotificationPref::AllianceNotification}};

// Those of `categories` that `others` lack. Gives whether there were any.
bool TrackChangedPrefs(const std::vector<NotificationPref>& categories,
                       const std::vector<NotificationPref>& others, bool enabled) {
  bool any = false;
  for (const NotificationPref category : categories) {
    // With {A} stored and {A, B} now disabled, the first call tracks B as switched off and the
    // second, with the lists exchanged, tracks nothing.
    if (Contains(others, category)) continue;
    any = true;
    TrackEvent(Online().Context(), "notification.prefchanged",
               {{"app_funnel_page", "notification_settings"},
                {"ig_item", std::string(Name(category))},
                {"ig_item_quantity", enabled ? "1" : "0"}});
  }
  return any;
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
  // Counts as unavailable if the config gives no value. The toggles are loaded either way.
  const bool available = Resolve(Config::Features().notificationPrefs, false);
  enabledFeature_->SetActive(available);
  disabledFeature_->SetActive(!available);
  if (!Session::HasProfile()) return;
  const auto& disabled = User().snsPreference.disabledNotifications;
  for (size_t i = 0; i < toggles_.size(); ++i) {
    const bool enabled = !Contains(disabled, kNotificationSwitches[i].category);
    if (toggles_[i]) toggles_[i]->SetActiveTab(enabled ? 1 : 0);
  }
  // Until here the tabs don't reflect the profile, and OnDisabled would take their state for the
  // player's choice.
  initialized_ = true;
}

void NotificationsDialog::OnDisabled() {
  if (!initialized_ || !Session::HasProfile()) return;
  std::vector<NotificationPref> disabled;
  for (size_t i = 0; i < toggles_.size(); ++i) {
    if (toggles_[i] && toggles_[i]->ActiveTabIndex() == 0) {
      disabled.push_back(kNotificationSwitches[i].category);
    }
  }
  std::vector<NotificationPref>& stored = User().snsPreference.disabledNotifications;
  // Both calls stand apart from the test below, since || would skip the second one's tracking.
  // They also need the old list, so they come before it is overwritten.
  const bool switchedOff = TrackChangedPrefs(disabled, stored, /*enabled=*/false);
  const bool switchedOn = TrackChangedPrefs(stored, disabled, /*enabled=*/true);
  if (!switchedOff && !switchedOn) return;
  stored = std::move(disabled);
  Online().Context().Actions().UpdateDisabledNotifications(User());
}

REGISTER_COMPONENT(NotificationsDialog);

}  // namespace vorn
