// The base of every dialog of the game: it fades in and out with a sound, hides while another
// covers it, tells the session where the player is, and reports to the analytics.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/time/date_time.h"
#include "model/context/analytics.h"
#include "records/config/event.h"
#include "session/context/session_client_context.h"
#include "ui/dialogs/qv_base_dialog.h"
#include "ui/dialogs/root_ui.h"

namespace vorn {

class Panel;

class BaseDialog : public QVBaseDialog {
 public:
  void Close() override;  // its sub-dialogs first
  void CloseFromBackground() override {}
  void CloseFromEscKey() override { Close(); }
  void DialogShown() override;

  bool HasBlurredBackground() const override { return true; }
  // What scripts and analytics call it: the name of its class.
  virtual std::string GetDialogContextClassName() const { return ClassName(); }

  // One that closes when this one does. Null if the template is, or has no T.
  template <std::derived_from<BaseDialog> T>
  T* OpenSubDialog(const ObjectTemplate* dialog) {
    T* opened = RootUI::AddDialogPrefab<T>(dialog);
    if (opened) subDialogs_.push_back(opened);
    return opened;
  }

 protected:
  // Who overrides one calls it too. OnEnabled comes again whenever the dialog is uncovered.
  void OnEnabled() override;
  void OnFrame() override;
  void OnDisabled() override { CaptureTimeShownFor(); }
  void OnDestroyed() override { RemoveContext(); }

  void TransitionDialogIn() override;
  void TransitionDialogOut() override;
  virtual void OnTransitionedIn() {}  // at the end of each fade-in
  virtual void ClearSelection();      // of buildings at home

  // ---- Where the player is ----
  config::DialogTypeContext& DialogContext();
  virtual void ApplyContext() { PushContext(DialogContext()); }
  virtual void RemoveContext() { pushed_.reset(); }
  // For a dialog whose context is of another kind, which it owns.
  void PushContext(const config::ClientContext& context) { pushed_.emplace(context); }

  // ---- Analytics ----
  void TrackEvent(const std::string& event, AnalyticsParameters parameters = {});
  void TrackCloseEvent();
  virtual bool TrackEventsAutomatically() const { return true; }
  virtual std::string GetTrackingAppFunnelPage() const { return GetDialogContextClassName(); }
  virtual void AddTrackingParameters(AnalyticsParameters& parameters) const;

 private:
  void FadeIn(Panel& panel, const RootUI::Fades& fades);
  void FadeOut(Panel& panel, const RootUI::Fades& fades);
  void PlaySoundEvent(std::string_view ofOnlyDialog, std::string_view ofAnother) const;
  void StartClock();
  void CaptureTimeShownFor();

  std::vector<Handle<BaseDialog>> subDialogs_;
  bool transitionedIn_ = false;
  config::DialogTypeContext dialogContext_;
  std::optional<ScopedContext> pushed_;
  std::optional<DateTime> timeOpened_;
  std::optional<TimeSpan> timeShownFor_;  // when it was last on the screen
};

}  // namespace vorn
