/*
 * Moves one panel, found through a service, by a single number, its visibility. Open, Close and
 * SetLock start a tween or set that number; SetVisibility stores it, has Place turn it into a
 * position and tells the listeners. A pull begins in PressHandle, is followed every frame by
 * FollowPointer, and ends in Open or Close when the handle is let go. The content is made
 * interactable only when the bar is fully out.
 */
#include "screens/together/chat/side_bar.h"

#include <algorithm>
#include <utility>

#include "config/game_data.h"
#include "content/device/vorn_device.h"
#include "engine/templates/settings.h"
#include "engine/widgets/ui_root.h"
#include "records/config/ui.h"
#include "screens/together/chat/side_bar_content.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/dialogs/escape_key.h"
#include "ui/dialogs/root_ui.h"
#include "ui/visibility/hide_on_dialog.h"

namespace vorn {
namespace {

constexpr float kBounding = 0.12f;  // how far it can be pulled beyond either end
constexpr float kSlideSeconds = 0.5f;

// The scene's.
struct CurrentSideBar {
  Handle<SideBar> bar;
};

}  // namespace

SideBar* SideBar::Find() {
  return Service<CurrentSideBar>().bar;
}

SideBar* SideBar::EnsureInit() {
  if (SideBar* present = Find()) return present;
  return RootUI::AddPrefab<SideBar>(Service<ResourceLoader>().LoadWithFallback<ObjectTemplate>(
      [](const GameData& data) { return data.UIConfig().messengerPanel(); }));
}

void SideBar::Remove() {
  SideBar* bar = Find();
  if (!bar) return;
  bar->Object().SetActive(false);
  bar->Object().Destroy();
}

void SideBar::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("slidableContainer", slidableContainer_);
  settings.Require("slideDragger", slideDragger_);
  settings.Require("holder", holder_);
  settings.Require("content", content_);
}

void SideBar::OnCreated() {
  Service<CurrentSideBar>().bar = this;
  context_.dialogClass = ClassName();
  Object().GetOrAdd<QVUISceneLoadPersisted>();
  Object().GetOrAdd<HideOnDialog>();
  Listen(slideDragger_->pressed, [this](bool down) { PressHandle(down); });
  slideDragger_->AddOnClick(*this, [this] { ToggleOpenClose(); });
  if (Session* session = Session::Find()) Listen(session->stopped, [] { Remove(); });
  // The position is reckoned from the root's left edge, so a new size needs a new placing even if
  // the visibility stays.
  if (UiRoot* root = UiRoot::Of(Object())) Listen(root->sizeChanged, [this] { Place(); });
  Place();
}

// Its handle slides in.
void SideBar::OnFirstFrame() {
  constexpr float kFirstVisibility = -0.2f, kFirstSeconds = 2;
  // Whoever locked or opened the bar before its first frame must not have that undone by the slide
  // below. The slide starts at -0.2 but is shown from -0.12, the limit set by WithinReach.
  if (locked_ || opened_) return;
  SetVisibility(kFirstVisibility);
  AnimateTo(0, kFirstSeconds);
}

void SideBar::OnFrame() {
  if (Opened()) AwaitEscape(*this, [this] { Close(); });
  if (!pull_) return;
  // A dialog that has opened meanwhile has kept the release from it.
  Service<Input>().PointerHeld() ? FollowPointer() : PressHandle(false);
}

// ---- Open and closed ----

void SideBar::Open() {
  if (visibility_ == 1) {
    content_->SetInteractable(true);
  } else {
    content_->SetInteractable(false);
    AnimateTo(1, kSlideSeconds, [this] { content_->SetInteractable(true); });
  }
  // The slide above runs on every call, so that a pull let go on an open bar brings it back to 1.
  // The rest happens once per opening.
  if (std::exchange(opened_, true)) return;
  content_->Show();
  TellState(true);
  pushed_.emplace(context_);
}

void SideBar::OpenAt(ChatChannel& channel) {
  content_->GoTo(channel);
  Open();
}

void SideBar::Close() {
  content_->SetInteractable(false);
  // At 0 or locked there is nothing to slide, so the content goes at once; otherwise it stays
  // until the bar is in.
  if (visibility_ == 0 || locked_) {
    content_->Hide();
  } else {
    AnimateTo(0, kSlideSeconds, [this] { content_->Hide(); });
  }
  opened_ = false;
  TellState(false);
  pushed_.reset();
}

void SideBar::TellState(bool opened) {
  // A pull may have announced the state already; remembering what was told keeps listeners from
  // hearing it twice.
  if (std::exchange(toldOpened_, opened) != opened) sideStateChanged.Raise(opened);
}

void SideBar::ToggleOpenClose() {
  if (locked_) return;
  opened_ ? Close() : Open();
}

void SideBar::SetLock(bool locked) {
  if (std::exchange(locked_, locked) == locked) return;
  if (locked) {
    // Without dropping both, the next frame of the pull or the tween would move the bar back out
    // of its locked place.
    pull_.reset();
    tween_.Kill();
    content_->SetInteractable(false);
    SetVisibility(-1);
  } else if (opened_) {
    // The lock leaves opened_ alone, so the bar knows here what to return to: at once to 1 if
    // open, else by Close sliding to 0.
    SetVisibility(1);
    content_->SetInteractable(true);
  } else {
    Close();
  }
}

// ---- Where it is ----

void SideBar::SetVisibility(float visibility) {
  if (std::exchange(visibility_, visibility) == visibility) return;
  Place();
  visibilityChanged.Raise(WithinReach(visibility));
}

void SideBar::AnimateTo(float visibility, float seconds, std::function<void()> arrived) {
  tween_.Kill();
  tween_ = TweenTo(*this, &SideBar::Visibility, &SideBar::SetVisibility, visibility, seconds)
               .With(Ease::kOutCirc)
               .InRealTime()
               .OnComplete(std::move(arrived));
}

float SideBar::WithinReach(float visibility) const {
  if (visibility > 1) {
    const float beyond = std::min(visibility, 2.0f) - 1;
    // Pulling further yields less and less: 1.5 gives 1 + 0.12 * 0.5 * 1.5 = 1.09, and from 2 on
    // it stays at 1.12.
    return 1 + kBounding * beyond * (2 - beyond);
  }
  // Locked, -1 must pass uncut, or the handle would remain in sight.
  return locked_ ? visibility : std::max(visibility, -kBounding);
}

void SideBar::Place() {
  const UiRoot* root = UiRoot::Of(Object());
  if (!root) return;
  const float shown = WithinReach(visibility_);
  const auto* notch = Service<VornDevice>().safeRegion;
  const float offset = notch ? float(notch->leftOffset) - float(notch->sideBarOffset) : 0;
  SceneObject& container = slidableContainer_->Object();
  Vector3 position = container.LocalPosition();
  // With the root's left edge at -640, no offset and a container 400 wide, a bar half out stands
  // at -640 + 0.5 * 400 = -440.
  position.x = root->LocalRect().x + offset + shown * slidableContainer_->Size().x;
  container.SetLocalPosition(position);
  holder_->Object().SetActive(shown > 0);
  if (notch) holder_->SetAlpha(std::min(shown, 1.0f));
}

// ---- Pulling it. A tap comes as a pull of no length, and then as a click ----

float SideBar::PointerX() const {
  const UiRoot* root = UiRoot::Of(Object());
  return root ? root->FromScreen(Service<Input>().PointerPosition(), root->Object()).x : 0;
}

void SideBar::PressHandle(bool down) {
  constexpr float kLeastVelocity = 0.01f;
  if (locked_) return;
  if (down) {
    tween_.Kill();
    content_->SetInteractable(false);
    content_->Show();
    pull_ = {.startX = PointerX(), .startVisibility = visibility_};
  } else if (const auto pull = std::exchange(pull_, std::nullopt)) {
    const bool isStill = std::abs(pull->velocity) < kLeastVelocity;
    // A moving handle decides by its direction, a still one by the nearer end. A tap therefore
    // leaves the bar as it was, and the click after it toggles.
    const bool opens = isStill ? visibility_ >= 0.5f : pull->velocity > 0;
    opens ? Open() : Close();
  }
}

void SideBar::FollowPointer() {
  constexpr float kKeptVelocity = 0.1f, kAlmostClosed = 0.1f;
  const float before = visibility_;
  SetVisibility(pull_->startVisibility +
                (PointerX() - pull_->startX) / slidableContainer_->Size().x);
  // Keeps a tenth of the old speed: 0.05 followed by a step of 0.02 gives 0.005 + 0.02 = 0.025.
  pull_->velocity = pull_->velocity * kKeptVelocity + visibility_ - before;
  TellState(visibility_ > kAlmostClosed);
}

REGISTER_COMPONENT(SideBar);

}  // namespace vorn
