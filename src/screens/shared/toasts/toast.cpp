/*
 * Fills a small panel with texts and a tap action and fades it in and out. Labels and button are
 * optional, and whatever is meant for a missing one is dropped. A ToastStacker calls TweenIn when
 * it shows a toast and Remove when its time is over.
 */
#include "screens/shared/toasts/toast.h"

#include "engine/templates/settings.h"
#include "foundation/text/lang.h"
#include "records/config/ui.h"
#include "session/client.h"
#include "ui/buttons/button_symbol.h"
#include "ui/symbols/label_symbol.h"
#include "ui/visibility/fading.h"

namespace vorn {

void Toast::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("sticky", sticky);
  settings.Add("labels", labels_);
  settings.Add("button", button_);
}

void Toast::SetTexts(std::string title, std::string subtitle) {
  if (!labels_) return;
  labels_->SetText(std::move(title), 0);
  labels_->SetText(std::move(subtitle), 1);
}

void Toast::SetAction(std::function<void()> action) {
  if (button_) button_->ResetOnClick(*this, std::move(action));
}

void Toast::SetNotification(const config::DefaultNotification& notification) {
  if (labels_ && !notification.title.empty()) labels_->SetText(Lang::Tran(notification.title), 0);
  if (labels_ && !notification.subtitle.empty()) {
    labels_->SetText(Lang::Tran(notification.subtitle), 1);
  }
  if (!notification.url.empty()) {
    // The address is copied, since the tap may come long after the record has gone.
    SetAction([url = notification.url] { Client::Instance().urlOpener.Open(url); });
  }
}

void Toast::TweenIn() {
  // Hidden without a fade first, so that an object that is already active also fades in from
  // nothing.
  SetActiveFading(Object(), false, 0);
  SetActiveFading(Object(), true, kFadeSeconds);
}

void Toast::Remove() {
  // A toast still waiting in the queue is inactive and goes at once. Otherwise the destruction
  // waits as long as the fade takes.
  const float seconds = Object().IsActiveInHierarchy() ? kFadeSeconds : 0;
  SetActiveFading(Object(), false, seconds);
  Object().Destroy(seconds);
}

REGISTER_COMPONENT(Toast);

}  // namespace vorn
