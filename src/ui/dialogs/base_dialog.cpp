/*
 * Carries a dialog from its fade-in to its destruction. Coming in wakes the object, fades its
 * panel and pushes the player's context; going out drops that context, then merely hides a dialog
 * that is still open, or fades and destroys a closed one. So the same object can come in several
 * times but is closed once. A clock runs beside this, and its last reading goes out with the close
 * event.
 */
#include "ui/dialogs/base_dialog.h"

#include <fmt/format.h>

#include "content/device/vorn_device.h"
#include "content/loading/resource_loader.h"
#include "content/sound/sound.h"
#include "engine/templates/settings.h"
#include "engine/tweens/tween.h"
#include "engine/widgets/panels/panel.h"
#include "foundation/time/device_clock.h"
#include "session/session.h"
#include "sim/home/editor/world_editor.h"
#include "sim/world/tile_world.h"

namespace vorn {
namespace {

constexpr int32_t kFramesWithoutSlowLoads = 2;

// Both tweens are the panel's, so that one call ends them.
Tween FadePanel(Panel& panel, float alpha, float scale, float seconds) {
  Service<Tweens>().KillAllOn(panel);
  const auto getScale = [](Panel& scaled) { return scaled.Object().LocalScale(); };
  const auto setScale = [](Panel& scaled, Vector3 to) { scaled.Object().SetLocalScale(to); };
  // A scale of zero or less leaves the size alone. The alpha tween is the one returned, so
  // OnComplete hangs on it and works without scaling too.
  if (scale > 0) TweenTo(panel, getScale, setScale, {scale, scale, scale}, seconds).InRealTime();
  return TweenTo(panel, &Panel::Alpha, &Panel::SetAlpha, alpha, seconds).InRealTime();
}

}  // namespace

// ---- Its life ----

void BaseDialog::OnEnabled() {
  ClearSelection();
  StartClock();
}

void BaseDialog::DialogShown() {
  QVBaseDialog::DialogShown();
  if (!TrackEventsAutomatically()) return;
  TrackEvent("app.view");
  // Starts again what OnEnabled began, so the time counts from here at the first showing.
  StartClock();
}

void BaseDialog::OnFrame() {
  QVBaseDialog::OnFrame();
  if (!IsBlocking() && Session::Find()) Session::Find()->Queues().PopNonBattleQueue();

  const Panel* panel = Object().Get<Panel>();
  // On a slow device the block is renewed in each frame until the panel is opaque; elsewhere the
  // one from TransitionDialogIn has to do.
  if (panel && !IsClosed() && panel->Alpha() < 1 && Service<VornDevice>().isLowPerformance) {
    Service<ResourceLoader>().BlockSlowLoads(kFramesWithoutSlowLoads);
  }
}

void BaseDialog::Close() {
  if (IsClosed()) return;
  // The list is emptied before the loop, so a handler that calls Close on this dialog again finds
  // no sub-dialogs left and finishes the closing itself. The check after the loop then keeps the
  // close event from being sent twice.
  for (BaseDialog* dialog : std::exchange(subDialogs_, {})) {
    if (dialog) dialog->Close();
  }
  if (IsClosed()) return;  // by one of their handlers
  QVBaseDialog::Close();
  if (TrackEventsAutomatically()) TrackCloseEvent();
}

void BaseDialog::ClearSelection() {
  TileWorld* world = PrimaryWorld();
  WorldEditor* editor = world ? world->FindComponent<WorldEditor>() : nullptr;
  // What he is placing stays in his hand.
  if (editor && !editor->PlacingEntity()) editor->Selection().ClearSelection();
}

// ---- Coming and going ----

void BaseDialog::TransitionDialogIn() {
  // Only the first coming in has a sound; a dialog that is uncovered again returns silently.
  if (!std::exchange(transitionedIn_, true)) PlaySoundEvent("window_grand_open", "window_open");
  Service<ResourceLoader>().BlockSlowLoads(kFramesWithoutSlowLoads);
  Object().SetActive(true);
  // Closed by now, it must not push a context, for its way out may already have removed it.
  if (IsClosed()) return;  // as it woke
  if (Panel* panel = Object().Get<Panel>()) FadeIn(*panel, RootUI::Instance().fades);
  ApplyContext();
}

void BaseDialog::FadeIn(Panel& panel, const RootUI::Fades& fades) {
  // Without a fade time the panel stays as it is, and OnTransitionedIn is not called.
  if (fades.dialogIn <= 0) return;
  panel.SetAlpha(0);
  const float scale = fades.dialogInScale;
  if (scale > 0) Object().SetLocalScale({scale, scale, scale});
  FadePanel(panel, 1, 1, fades.dialogIn).OnComplete([this] { OnTransitionedIn(); });
}

void BaseDialog::TransitionDialogOut() {
  RemoveContext();
  Panel* panel = Object().Get<Panel>();
  // Still open, so it is only covered: it vanishes without sound or fade and waits for the next
  // TransitionDialogIn.
  if (!IsClosed()) {
    if (panel) Service<Tweens>().KillAllOn(*panel);
    Object().SetActive(false);
    return;
  }
  PlaySoundEvent("window_grand_close", "window_close");
  if (panel) return FadeOut(*panel, RootUI::Instance().fades);
  Object().Destroy();
}

void BaseDialog::FadeOut(Panel& panel, const RootUI::Fades& fades) {
  // A dialog that is closed while hidden has nothing to fade, so it goes at once.
  if (fades.dialogOut <= 0 || !Object().IsActive()) {
    Object().SetActive(false);
    Object().Destroy();
    return;
  }
  FadePanel(panel, 0, fades.dialogOutScale, fades.dialogOut).OnComplete([this] {
    Object().Destroy();
  });
}

void BaseDialog::PlaySoundEvent(std::string_view ofOnlyDialog, std::string_view ofAnother) const {
  const bool alone = RootUI::Find() && !RootUI::Find()->HasQueuedDialogs();
  Service<Sound>().PostEvent(alone ? ofOnlyDialog : ofAnother);
}

config::DialogTypeContext& BaseDialog::DialogContext() {
  // Filled at first use, because a virtual call from the constructor would not reach the derived
  // class's name.
  if (dialogContext_.dialogClass.empty()) dialogContext_.dialogClass = GetDialogContextClassName();
  return dialogContext_;
}

// ---- Analytics ----

void BaseDialog::TrackEvent(const std::string& event, AnalyticsParameters parameters) {
  AddTrackingParameters(parameters);
  if (Session::Find()) vorn::TrackEvent(Online().Context(), event, std::move(parameters));
}

void BaseDialog::AddTrackingParameters(AnalyticsParameters& parameters) const {
  const std::string page = GetTrackingAppFunnelPage();
  // try_emplace leaves a page that the caller has already put in.
  if (!page.empty()) parameters.try_emplace("app_funnel_page", page);
}

void BaseDialog::TrackCloseEvent() {
  CaptureTimeShownFor();
  AnalyticsParameters parameters;
  // Left out if the clock never ran. A dialog shown for twelve and a half seconds sends "12.5".
  if (timeShownFor_) {
    const std::chrono::duration<double> seconds = *timeShownFor_;
    parameters["ig_time_taken"] = fmt::format("{:.15g}", seconds.count());
  }
  TrackEvent("app.dialog.close", std::move(parameters));
}

void BaseDialog::StartClock() {
  timeShownFor_.reset();
  timeOpened_ = DeviceClock::Now();
}

void BaseDialog::CaptureTimeShownFor() {
  // Taking the start time out makes a second call harmless to the figure: whichever of OnDisabled
  // and TrackCloseEvent comes first sets it, and the other changes nothing.
  if (const auto opened = std::exchange(timeOpened_, {})) {
    timeShownFor_ = DeviceClock::Now() - *opened;
  }
}

REGISTER_COMPONENT(BaseDialog);

}  // namespace vorn
