/*
 * Runs the combiner lab: one combiner at a time on a 3D stage, with panels for its rank and level
 * and the player's currencies. The dialog remembers whom it shows by identity_ and looks the
 * combiner up through Current() at each use. Signals merely set isStale_; OnFrame first finishes a
 * step that is due and then refreshes. Closing runs as a routine behind a transition, which
 * removes the stage, closes the dialog and then lets a new collection rank be announced.
 */
#include "screens/army/combiners/combiner_lab_dialog.h"

#include <utility>

#include "config/entities/names.h"
#include "content/sound/sound.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/collections/lists.h"
#include "model/army/combiners/player_combiners.h"
#include "model/profile/player_env.h"
#include "model/profile/user_profile.h"
#include "records/config/entity.h"
#include "records/config/ui.h"
#include "screens/army/collections/collections_ranks_dialog.h"
#include "screens/army/combiners/combiner_detail_dialog.h"
#include "screens/army/combiners/combiner_lab_level_panel.h"
#include "screens/army/combiners/combiner_lab_rank_panel.h"
#include "screens/army/combiners/combiner_lab_rules.h"
#include "screens/army/crystals/crystal_shop.h"
#include "screens/shared/portraits/load_portrait.h"
#include "screens/shared/portraits/troop_star_component.h"
#include "screens/shared/showcase/combiner_lab_view.h"
#include "screens/shared/showcase/troop_3d_container.h"
#include "screens/shared/showcase/view_rotater.h"
#include "session/session.h"
#include "ui/symbols/resource_amount_symbol.h"
#include "view/travel/scene_transitions.h"

namespace vorn {
// ---- Opening ----

void CombinerLabDialog::Show() {
  auto* dialog = RootUI::LoadShowDialog<CombinerLabDialog>(&config::UIConfig::combinerLabDialog);
  if (!dialog) return;
  // The dialog opens before its stage is ready; OnStage puts the combiner there once it is.
  Scenes().Start(CombinerLabView::Show(&config::UIConfig::combinerLabBackground, dialog,
                                       [dialog] { dialog->OnStage(); }));
}

void CombinerLabDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("rankPanel", rankPanel_);
  settings.Require("levelPanel", levelPanel_);
  settings.Require("unlockMoreBotsPanel", unlockMoreBotsPanel_);
  settings.Add("requiredBotsPictures", requiredBotsPictures_);
  settings.Require("combinerName", combinerName_);
  settings.Require("starLevel", starLevel_);
  settings.Require("sparkCurrency", sparkCurrency_);
  settings.Require("rankCurrency", rankCurrency_);
  settings.Require("viewRotater", viewRotater_);
  settings.Add("arrows", arrows_);
  settings.Add("showOn360Available", showOn360Available_);
  settings.Action("RightArrow", this, &CombinerLabDialog::RightArrow);
  settings.Action("LeftArrow", this, &CombinerLabDialog::LeftArrow);
  settings.Action("TryShowFull360", this, &CombinerLabDialog::TryShowFull360);
  settings.Action("GetMoreBots", this, &CombinerLabDialog::GetMoreBots);
  settings.Action("LeaveForMoreBots", this, &CombinerLabDialog::LeaveForMoreBots);
}

void CombinerLabDialog::OnCreated() {
  BaseDialog::OnCreated();
  PlayerCombiners& combiners = User().Combiners();
  SceneObjectUtils::SetAllActive(combiners.Combiners().size() > 1, arrows_);
  const Combiner* first = combiners.CombinerInLab();
  // With no combiner in the lab identity_ stays null, Current() gives null, and the refresh below
  // leaves everything untouched.
  if (first) identity_ = &first->IdentityTemplate();
  Listen(combiners.combinerUpdated, [this](const Combiner&) { isStale_ = true; });
  Listen(User().resources.changed,
         [this](config::ResourceType, int32_t, int32_t) { isStale_ = true; });
  RefreshState();
}

// The player may be back with new troops, which needn't change the combiner's state.
void CombinerLabDialog::OnEnabled() {
  BaseDialog::OnEnabled();
  isStale_ = true;
  Service<Sound>().SwitchMusic(Music::Spaceship);
}

void CombinerLabDialog::OnStage() {
  CombinerLabView* stage = CombinerLabView::InstanceAsCombinerView();
  Combiner* combiner = Current();
  // TurnTo calls this too, possibly before the stage is there. Nothing is lost then, since the
  // callback from Show calls it again.
  if (!stage || !combiner) return;
  stage->AnimateToCentralPosition();
  stage->SetCombiner(*combiner);
  viewRotater_->Setup(stage->MainCamera(), stage->TroopContainer().Object(),
                      OrbitDistances::ForCombiners(), /*captureDistance=*/true);
}

// ---- What it shows ----

Combiner* CombinerLabDialog::Current() const {
  return identity_ ? User().Combiners().FindCombiner(identity_->id) : nullptr;
}

void CombinerLabDialog::OnFrame() {
  BaseDialog::OnFrame();
  if (!Session::HasProfile() || IsClosed()) return;
  // Held back during a transition, when the player couldn't see it. It comes before the refresh,
  // so that a change it signals at once is shown in the same frame.
  if (!Transition::Transitioning()) FinishDueStep();
  // The flag is cleared before the refresh, so a change signalled during it is kept for the next
  // frame.
  if (std::exchange(isStale_, false)) RefreshState();
}

// Before the player's eyes, whomever he was looking at.
void CombinerLabDialog::FinishDueStep() {
  const Combiner* due = User().Combiners().DueCombiner();
  if (!due) return;
  // Turns first, so that the combiner is already on the stage and in the panels when its step is
  // finished.
  if (due != Current()) TurnTo(*due);
  CombinerLab::FinishDueStep(*due);
}

void CombinerLabDialog::RefreshState() {
  const Combiner* combiner = Current();
  if (!combiner) return;
  // True for the Locked state alone: a combiner that is still Unlocking gets the level panel, not
  // the one that asks for more bots.
  const bool isLocked = combiner->UnlockStatus() == Combiner::UnlockState::Locked;
  combinerName_->SetText(GetName(GetQueryEnv(User()), combiner->LevelTemplate()));
  starLevel_->SetStars(combiner->GetStarRating());
  ShowSparks(*combiner);
  SceneObjectUtils::SetAllActive(combiner->Unlocked(), showOn360Available_);

  rankPanel_->Setup(*combiner);
  levelPanel_->Object().SetActive(!isLocked);
  unlockMoreBotsPanel_->SetActive(isLocked);
  if (!isLocked) return levelPanel_->Setup(*combiner);
  const config::MavelAsset* picture = combiner->IdentityTemplate().requiredBotsImage();
  // All these sprites show the same picture; without one they keep what they have.
  for (UIScalingSprite* sprite : requiredBotsPictures_) {
    if (picture) LoadPortraitInto(sprite, PortraitOf(picture));
  }
}

void CombinerLabDialog::ShowSparks(const Combiner& combiner) {
  const config::ResourceType forLevels = combiner.SparkCurrency();
  sparkCurrency_->Set(forLevels, User().resources.Get(forLevels));

  const auto* rank = combiner.Unlocked() ? combiner.GetNextStarLevelTemplate() : nullptr;
  // Falls back to the level currency if the combiner isn't unlocked, has no next star level, or
  // that level costs nothing. Equal types hide the second counter, so the same currency is never
  // shown twice. Of several costs the first one counts.
  const config::ResourceType forRank =
      rank && !rank->costs.empty() ? rank->costs.front().type : forLevels;
  rankCurrency_->Object().SetActive(forRank != forLevels);
  if (forRank != forLevels) rankCurrency_->Set(forRank, User().resources.Get(forRank));
}

// ---- What the player does ----

void CombinerLabDialog::SetNewCombiner(bool next) {
  if (const Combiner* other = User().Combiners().GetCombiner(Current(), next)) TurnTo(*other);
}

void CombinerLabDialog::TurnTo(const Combiner& combiner) {
  // Must be set first, because RefreshState and OnStage both find the combiner through Current().
  identity_ = &combiner.IdentityTemplate();
  RefreshState();
  OnStage();
}

void CombinerLabDialog::TryShowFull360() {
  const Combiner* combiner = Current();
  if (combiner && combiner->Unlocked()) CombinerDetailDialog::Show(*combiner);
}

void CombinerLabDialog::GetMoreBots() {
  if (identity_) GoToCrystalShop(identity_->faction());
}

void CombinerLabDialog::LeaveForMoreBots() {
  // While the closing routine runs, further taps are ignored, so the trip to the shop is requested
  // once.
  if (!identity_ || closing_.IsRunning()) return;
  Close();
  // The faction is copied into the callback, since the dialog may be gone by the time the
  // transition is released.
  Transition::WhenReleased([faction = identity_->faction()] { GoToCrystalShop(faction); });
}

// ---- Closing ----

// A travel ends that routine, and then closes all dialogs itself.
void CombinerLabDialog::Close() {
  if (IsClosed() || closing_.IsRunning()) return;
  // During a travel the dialog closes at once, without a curtain or a routine of its own.
  if (Scenes().TravellingOrTransitioning()) return BaseDialog::Close();
  closing_ = Scenes().Start(CloseBehindCurtain(this));
}

// Takes a handle instead of using the dialog directly, because the dialog may disappear at any of
// the waits. The parameter is kept in the coroutine's own frame.
FrameRoutine CombinerLabDialog::CloseBehindCurtain(Handle<CombinerLabDialog> self) {
  // Held until the routine ends, so the curtain also covers the frame after closing.
  const Transition::Lock curtain = Transition::Show(TransitionType::UiScene);
  co_await Transition::WaitUntilFadedIn();
  // Waits for the full fade, so that the player doesn't see the stage vanish.
  CombinerLabView::DestroyInstance();
  // Names the base class on purpose: the dialog's own Close would return at once, as this routine
  // is still running.
  if (self) self->BaseDialog::Close();
  co_await NextFrame();
  // Asked after the dialog has closed and a frame has passed, and even if the dialog was already
  // gone.
  CollectionsRankIncreasedDialog::ShowIfRisen();
}

REGISTER_COMPONENT(CombinerLabDialog);

}  // namespace vorn
