/*
 * Covers the screen with a curtain that stays as long as somebody holds a lock on it. A new
 * curtain becomes the current one, through which the static functions work, and its clips report
 * the end of each fade by calling actions by name. When the last lock goes, the waiting actions
 * run at once, but the fade out starts only in a late frame that still finds no lock, so a new
 * lock taken in between keeps the curtain up. A curtain on its way out is not used again: the next
 * request makes another.
 */
#include "ui/curtain/transition.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <utility>

#include "config/entities/factions.h"
#include "engine/assets/assets.h"
#include "engine/motion/clip_player.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/controls/progress_bar.h"
#include "engine/widgets/text/label.h"
#include "foundation/logging/logger.h"
#include "foundation/math/rounding.h"
#include "foundation/text/lang.h"
#include "session/session.h"
#include "ui/dialogs/root_ui.h"
#include "ui/links/legal_pages.h"
#include "ui/symbols/faction_specific_component.h"

namespace vorn {
namespace {

struct CurrentCurtain {
  Handle<Transition> curtain;
};

struct CurtainKind {
  std::string_view name, look;
};
// KindOf uses the type's value as the index, so the order here must follow TransitionType. A value
// beyond the table makes at() throw.
constexpr std::array<CurtainKind, 6> kCurtainKinds = {{
    {"Default", "ui/Transition/Transition"},
    {"Vorn", "ui/Transition/TransitionVorn"},
    {"QuickLoad", "ui/Transition/TransitionTransparent"},
    {"Battle", "ui/Transition/TransitionBattle"},
    {"UiScene", "ui/Transition/Transition"},
    {"Black", "ui/Transition/TransitionBlack"},
}};

const CurtainKind& KindOf(TransitionType type) {
  return kCurtainKinds.at(static_cast<size_t>(type));
}

FrameRoutine ShowCurtainLater(TransitionType type) {
  co_await Seconds(1);
  Transition::Show(type).Abandon();
}

}  // namespace

std::string_view Name(TransitionType type) {
  return KindOf(type).name;
}

std::string_view Name(TransitionState state) {
  // In the order of TransitionState, whose value is the index.
  constexpr std::array kNames = {"FadedOut", "FadingIn", "FadedIn", "FadingOut"};
  return kNames.at(static_cast<size_t>(state));
}

// ---- Locks ----

Transition::Lock& Transition::Lock::operator=(Lock&& other) noexcept {
  if (this == &other) return *this;
  // The lock held so far is given back before the other is taken over, and the other is left
  // empty, so each id has one holder.
  Release();
  curtain_ = std::exchange(other.curtain_, nullptr);
  id_ = other.id_;
  return *this;
}

void Transition::Lock::Release() {
  // Emptied before the call, so a second Release, even from an action that this one sets off, does
  // nothing.
  if (Transition* curtain = std::exchange(curtain_, nullptr)) curtain->Release(id_);
}

Transition::Lock Transition::Retain() {
  Lock lock;
  lock.curtain_ = this;
  // Ids are counted on and not reused, so a lock left over from a cleared set can't release
  // somebody else's.
  lock.id_ = ++lastLock_;
  locks_.insert(lock.id_);
  Logger::InfoCh(LogChannels::UI, "Transition.Retain. currently has", locks_.size(), "locks");
  return lock;
}

void Transition::Release(int32_t lock) {
  // The id is gone already if all locks were cleared at once; its holder may still release it
  // without effect.
  if (locks_.erase(lock) == 0) return;
  Logger::InfoCh(LogChannels::UI, "Transition.Release now has", locks_.size(),
                 "locks. (will transition out on next update if no new)");
  if (!locks_.empty()) return;
  // The list is taken out before it is run, so an action may safely add further ones while the
  // loop goes on.
  for (const auto& action : std::exchange(onReleaseActions_, {})) {
    if (action) action();
  }
}

// With no curtain, or one that nobody holds, the action runs before this returns.
void Transition::WhenReleased(std::function<void()> action) {
  Transition* curtain = Find();
  if (curtain && !curtain->locks_.empty()) {
    curtain->onReleaseActions_.push_back(std::move(action));
  } else if (action) {
    action();
  }
}

// Starts the fade in this very call instead of waiting for a late frame. Locks that others still
// hold become empty words.
void Transition::ReleaseAllLocks() {
  Transition* curtain = Find();
  if (!curtain) return;
  Logger::InfoCh(LogChannels::UI, "Transition.ReleasedAll. had", curtain->locks_.size(), "locks.");
  curtain->locks_.clear();
  curtain->Out();
}

void Transition::ReleaseInstantly() {
  if (Transition* curtain = Find()) curtain->OnFadedOut();
}

// ---- The present curtain ----

Transition* Transition::Find() {
  return Service<CurrentCurtain>().curtain;
}

TransitionState Transition::State() {
  return Find() ? Find()->state_ : TransitionState::FadedOut;
}

// Asks for the current curtain anew each frame, so the wait also ends when that curtain leaves
// early or there is none.
FrameRoutine Transition::WaitUntilFadedIn() {
  while (State() == TransitionState::FadingIn) co_await NextFrame();
}

Transition& Transition::TryShow(TransitionType type) {
  // A curtain that is up or coming is kept with the look it has, and the type asked for is
  // ignored. During a fade out a second one is created, and the old one finishes its fade beside
  // it.
  if (State() == TransitionState::FadingIn || State() == TransitionState::FadedIn) return *Find();

  Logger::InfoCh(LogChannels::UI, "Transition: Started Fading IN", Name(type));
  const Handle<Transition> curtain =
      RootUI::AddPrefab<Transition>(&Service<Assets>().Load<ObjectTemplate>(KindOf(type).look));
  Service<CurrentCurtain>().curtain = curtain;
  curtain->Object().GetOrAdd<QVUISceneLoadPersisted>();
  return *curtain;
}

void Transition::DelayTransition(TransitionType type) {
  Session::Instance().Start(ShowCurtainLater(type));
}

// ---- What it shows ----

void Transition::SetText(const std::string& text) {
  Transition* curtain = Find();
  if (!curtain) return;
  // Only the log depends on a change; the label is written each time.
  if (std::exchange(curtain->lastText_, text) != text) {
    Logger::InfoCh(LogChannels::UI, "Transition label:", text);
  }
  if (curtain->mainLabel_) curtain->mainLabel_->SetText(text);
}

void Transition::SetProgress(float ratio) {
  if (Transition* curtain = Find()) curtain->ShowProgress(ratio);
}

std::string Transition::Text() {
  return Find() ? Find()->lastText_ : std::string();
}

float Transition::Progress() {
  return Find() ? Find()->ratio_ : -1;
}

// A ratio below 0 stands for no progress and hides both the bar and its label.
void Transition::ShowProgress(float ratio) {
  ratio_ = ratio;
  SceneObjectUtils::SetActiveIfExists(progress_, ratio >= 0);
  SceneObjectUtils::SetActiveIfExists(progressLabel_, ratio >= 0);
  if (progress_) progress_->SetValue(ratio);

  // Halves go to the even number: 0.125 gives 12. The text is looked up again only when the whole
  // percentage changes, so 0.421 and 0.424 share one.
  const int32_t percent = RoundToEvenInt(ratio * 100);
  if (!progressLabel_ || std::exchange(lastPercent_, percent) == percent) return;
  progressLabel_->SetText(
      Lang::Tran("percent", {{"Percent", std::to_string(percent)}}, "[Percent]%"));
}

void Transition::SetFaction(const config::FactionConfig* faction) {
  for (const auto& visuals : factionVisuals_) {
    if (visuals) visuals->SetForFaction(ResolveFaction(faction));
  }
  if (!scanningLabel_) return;
  scanningLabel_->SetText(Lang::TranForFaction("PreBattle_Searching", faction ? faction->id : ""));
}

// ---- Its life ----

void Transition::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("fadeOutClip", fadeOutClip_);
  settings.Add("mainLabel", mainLabel_);
  settings.Add("progress", progress_);
  settings.Add("progressLabel", progressLabel_);
  settings.Add("scanningLabel", scanningLabel_);
  settings.Add("factionSpecificComponents", factionVisuals_);
  settings.Action("OnPrivacyClicked", this, &Transition::OnPrivacyClicked);
  // The fade clips call these two by name. If a name here and in a clip no longer match, the
  // curtain stays in the middle of its fade.
  settings.Action("OnFadedIn", this, &Transition::OnFadedIn);
  settings.Action("OnFadedOut", this, &Transition::OnFadedOut);
}

void Transition::OnPrivacyClicked() {
  PrivacyPolicy::Open();
}

void Transition::OnCreated() {
  ShowProgress(-1);
  fading_ = Object().Get<ClipPlayer>();
  // No clip will report the end of the fade in, so it counts as done at once. Out relies on this
  // too: a curtain still fading in has a player with a default clip.
  if (!fading_ || fading_->DefaultClip().empty()) state_ = TransitionState::FadedIn;
}

void Transition::OnLateFrame() {
  if (state_ == TransitionState::FadingOut || state_ == TransitionState::FadedOut) return;
  // Only the current curtain can be reached through the static functions, so one that was replaced
  // while still up removes itself.
  if (Find() != this) {
    Object().Destroy();
    Logger::WarnCh(LogChannels::UI,
                   "Invalid transition state, Transition object is not the same as the static "
                   "instance. destroying self");
  } else if (locks_.empty()) {
    Out();
  }
}

void Transition::Out() {
  if (state_ == TransitionState::FadingOut || state_ == TransitionState::FadedOut) return;
  const bool wasComing = state_ == TransitionState::FadingIn;
  // The fade out starts as far on as the fade in fell short: at 30 % shown it begins at 0.7, at 5
  // % it is held to 0.9, and a full curtain begins at 0.
  const float shown = wasComing ? fading_->Find(fading_->DefaultClip())->NormalizedTime() : 1;
  state_ = TransitionState::FadingOut;
  Logger::InfoCh(LogChannels::UI,
                 "Transition: Started Fading OUT, animate: True. is shared instance =", IsShared());
  // Without a clip to play nothing would report the end, so the curtain goes at once.
  if (!fading_ || !fading_->Play(fadeOutClip_)) return OnFadedOut();
  // One that was still coming doesn't flash up. The clip's end, which calls OnFadedOut, is left.
  fading_->Find(fadeOutClip_)->SetNormalizedTime(std::min(1 - shown, 0.9f));
}

void Transition::OnFadedIn() {
  Logger::InfoCh(LogChannels::UI, "Transition: Faded IN. is shared instance =", IsShared());
  // A report that comes after Out has begun must not turn the state back.
  if (state_ == TransitionState::FadingIn) state_ = TransitionState::FadedIn;
}

void Transition::OnFadedOut() {
  Logger::InfoCh(LogChannels::UI, "Transition: Faded OUT. is shared instance =", IsShared());
  state_ = TransitionState::FadedOut;
  // Locks still held outside find nothing to erase from here on.
  locks_.clear();
  Object().Destroy();
}

REGISTER_COMPONENT(Transition);

}  // namespace vorn
