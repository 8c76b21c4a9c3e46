/*
 * Adds the veil to the dialog stack and keeps the one root where static calls can find it. The
 * hooks of QVRootUI drive the veil: it fades in at the first opening and out after the last
 * closing. Speech outside the stack goes through the same hooks, with a count to tell its first
 * opening and last closing. The lock and the alpha override change how the veil appears, not when
 * the hooks run.
 */
#include "ui/dialogs/root_ui.h"

#include <algorithm>
#include <utility>

#include "config/game_data.h"
#include "engine/assets/assets.h"
#include "engine/drawing/textures/texture.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/tweens/tweeners.h"
#include "engine/widgets/text/font.h"
#include "engine/widgets/widget.h"
#include "foundation/text/letter_case.h"
#include "session/session.h"
#include "ui/buttons/button_symbol_message.h"

namespace vorn {
namespace {

// Being a handle, it reads as null once the root is destroyed, and Instance() then makes another.
struct CurrentRoot {
  Handle<RootUI> root;
};

}  // namespace

RootUI* RootUI::Find() {
  return Service<CurrentRoot>().root;
}

RootUI& RootUI::Instance() {
  // The result of Instantiate() isn't needed: OnCreated() enters the new root in CurrentRoot, and
  // the next line relies on that having happened.
  if (!Find()) Service<Assets>().Load<ObjectTemplate>("ui/RootUI").Instantiate();
  return *Service<CurrentRoot>().root;
}

void RootUI::Declare(Settings& settings) {
  QVRootUI::Declare(settings);
  settings.Add("genericBackground", genericBackground);
  settings.Add("background", background_);
  settings.Add("preloadedFonts", preloadedFonts_);
  settings.Add("backgroundFadeIn", fades.backgroundIn);
  settings.Add("backgroundFadeOut", fades.backgroundOut);
  settings.Add("backgroundAlpha", fades.backgroundAlpha);
  settings.Add("dialogFadeIn", fades.dialogIn);
  settings.Add("dialogFadeInScale", fades.dialogInScale);
  settings.Add("dialogFadeOut", fades.dialogOut);
  settings.Add("dialogFadeOutScale", fades.dialogOutScale);
}

void RootUI::OnCreated() {
  Service<CurrentRoot>().root = this;
  QVRootUI::OnCreated();
  SetBackgroundVisible(false);
  if (!background_) return;
  background_->Object().GetOrAdd<ButtonSymbolMessage>().clicked.Add(*this, [this] {
    // There may be no current dialog, as the veil can still be tapped while it fades out or during
    // a speech.
    if (QVBaseDialog* dialog = GetCurrentDialog()) dialog->CloseFromBackground();
  });
}

void RootUI::RemoveElementsForSceneLoad() {
  SetTouchControlsEnabled(true);
  QVRootUI::RemoveElementsForSceneLoad();
}

// Uses Find(), so that a restart doesn't make a root just to empty it. Dialogs that persist over
// scene loads get their Close() before the holder is emptied of whatever remains, persistent HUDs
// included.
void RootUI::RemoveElements() {
  RootUI* root = Find();
  if (!root) return;
  root->RemoveElementsForSceneLoad();
  root->CloseAllDialogs();
  SceneObjectUtils::DestroyChildren(root->hudsHolder_);
}

bool RootUI::IsTouchBlockedByUI(bool ignorePassThrough) {
  // The ports are asked only when there is a session.
  if (Session::Find() && Online().ports.travellingOrTransitioning()) return true;
  return IsTouchHittingUI(ignorePassThrough);
}

// ---- The veil ----

void RootUI::SetBackgroundVisible(bool visible) {
  // The lock holds back showing alone; hiding always goes through.
  if (!visible || !backgroundLock_) SceneObjectUtils::SetActiveIfExists(background_, visible);
}

void RootUI::SetBackgroundLock(bool locked, bool refreshBackground) {
  backgroundLock_ = locked;
  // While the last dialog closes, its veil fades by itself if there is one. Hidden or shown at once
  // it would make the world flash.
  const bool isLastClosing = HasRealDialog() && !GetCurrentDialog();
  if (refreshBackground && !isLastClosing) SetBackgroundVisible(!locked);
}

void RootUI::SetBackgroundAlpha(std::optional<float> alpha) {
  // An unchanged value starts no new fade. Without a current dialog the value is just kept for the
  // next fade in. Going from 0.7 to none fades back to fades.backgroundAlpha, which is 0.4 unless
  // the template sets another.
  if (std::exchange(backgroundAlpha_, alpha) != alpha && GetCurrentDialog()) FadeBackgroundIn();
}

void RootUI::FadeBackgroundIn() {
  if (!background_) return;
  TweenAlpha::Begin(background_->Object(), fades.backgroundIn,
                    backgroundAlpha_.value_or(fades.backgroundAlpha), Ease::kOutQuad);
}

void RootUI::OnFirstDialogQueue() {
  if (background_) {
    // One that is still there goes on from where it is, and doesn't flicker.
    if (!background_->Object().IsActive()) background_->SetAlpha(0);
    SetBackgroundVisible(!backgroundLock_);
    FadeBackgroundIn();
  }
  // Comes last, so handlers of firstDialogOpened find the veil already on its way.
  QVRootUI::OnFirstDialogQueue();
}

void RootUI::OnLastDialogQueueClosed() {
  if (background_) {
    constexpr float kAlmostGone = 0.01f;
    Tweener& fade = TweenAlpha::Begin(background_->Object(), fades.backgroundOut, kAlmostGone);
    // Until the fade ends the veil stays active, which OnFirstDialogQueue() takes as a sign to go
    // on from its present alpha.
    fade.whenFinished = [this] { SetBackgroundVisible(false); };
  }
  QVRootUI::OnLastDialogQueueClosed();
}

void RootUI::OpeningDialogOutside() {
  // Only the first speech over an empty stack brings the veil. With two of them the count goes 1,
  // 2, 1, 0: the veil fades in at the first 1 and out at 0.
  if (++outsideDialogCount_ == 1 && !HasRealDialog()) OnFirstDialogQueue();
}

void RootUI::ClosingDialogOutside() {
  --outsideDialogCount_;
  // With dialogs on the stack, the veil goes when the last of those does.
  if (!HasOutsideDialog() && !HasRealDialog()) OnLastDialogQueueClosed();
}

void RootUI::PreloadFonts() const {
  for (const config::FontConfig& record : Data().fonts) {
    const auto font = std::ranges::find_if(
        preloadedFonts_, [&](const Font* each) { return each && each->Name() == record.fontName; });
    // A configured font that isn't among the template's preloaded ones is skipped.
    if (font == preloadedFonts_.end()) continue;
    // Ignores case and looks at the start of the name: "Bold" and "BoldItalic" count, "SemiBold"
    // doesn't. One such style is enough for every size, so sizes 24 and 32 are preloaded four
    // times in all.
    const bool alsoBold = std::ranges::any_of(
        record.styles, [](const std::string& style) { return ToLower(style).starts_with("bold"); });
    for (const int32_t size : record.sizes) {
      (*font)->Preload(record.characters, size);
      if (alsoBold) (*font)->Preload(record.characters, size, /*bold=*/true);
    }
  }
}

REGISTER_COMPONENT(RootUI);

}  // namespace vorn
