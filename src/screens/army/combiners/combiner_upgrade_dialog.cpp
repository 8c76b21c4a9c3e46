/*
 * Celebrates a finished unlock, level or rank. Show starts a routine that waits until the lab can
 * be seen, finds the combiner again by id, opens the dialog and marks the step as viewed. Setup
 * fills in the texts, new techniques and old figures; the figures begin to count only when the
 * dialog has come in. While open, it also moves the lab's camera and lets the combiner celebrate,
 * and closing undoes both.
 */
#include "screens/army/combiners/combiner_upgrade_dialog.h"

#include "config/access/config.h"
#include "config/entities/combiners.h"
#include "config/features/game_features.h"
#include "config/game_data.h"
#include "content/sound/sound.h"
#include "engine/scene/scene.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/army/combiners/player_combiners.h"
#include "model/profile/user_profile.h"
#include "records/config/entity.h"
#include "records/config/ui.h"
#include "screens/army/combiners/combiner_texts.h"
#include "screens/army/troops/technique_info.h"
#include "screens/shared/portraits/portrait_panel_symbol.h"
#include "screens/shared/showcase/combiner_lab_view.h"
#include "session/client.h"
#include "session/session.h"
#include "ui/curtain/transition.h"
#include "ui/stats/simple_stat_bar_symbol.h"
#include "view/effects/vfx_behaviours.h"
#include "view/travel/scene_transitions.h"

namespace vorn {
namespace {

using Mode = CombinerUpgradeDialog::Mode;

std::string TitleOf(Mode mode) {
  switch (mode) {
    case Mode::Unlocked:
      return Lang::Tran("combiner-unlocked", "Unlocked");
    case Mode::UpgradeLevel:
      return Lang::Tran("combiner-levelled-up", "Leveled Up");
    case Mode::RankUp:
      break;
  }
  return Lang::Tran("combiner-rank-up-complete-title", "Rank Up");
}

// The texts come from the combiner's identity; only the one for a level has a number put in, 0 if
// there is no level template.
std::string TextOf(const Combiner& combiner, Mode mode) {
  const config::CombinerIdentity& identity = combiner.IdentityTemplate();
  if (mode == Mode::Unlocked) return Lang::Tran(identity.unlockText);
  if (mode == Mode::RankUp) return Lang::Tran(identity.rankUpText);
  const config::CombinerLevelTemplate* level = combiner.LevelTemplate();
  return Lang::Tran(identity.levelUpText,
                    {{"CombinerLevel", AddCommasToNumber(level ? level->level : 0)}});
}

}  // namespace

// ---- Opening ----

void CombinerUpgradeDialog::Show(const Combiner& combiner, Mode mode) {
  // The routine outlasts this call, so it is given the id rather than the reference.
  Scenes().Start(ShowInLab(combiner.IdentityTemplate().id, mode));
}

FrameRoutine CombinerUpgradeDialog::ShowInLab(std::string combinerId, Mode mode) {
  // Without a lab view there is nothing to wait for, not even a transition.
  const auto mustWait = [] {
    const CombinerLabView* lab = CombinerLabView::InstanceAsCombinerView();
    return lab && (lab->IsLoading() || Transition::Transitioning());
  };
  // The check follows the wait, so at least one frame always passes before the dialog opens.
  do co_await NextFrame();
  while (mustWait());
  // During the wait the profile may have gone or the combiner's object may have been replaced, so
  // both are checked now.
  Combiner* combiner =
      Session::HasProfile() ? User().Combiners().FindCombiner(combinerId) : nullptr;
  if (!combiner) co_return;
  if (Config::IsFeatureEnabled(ClientFeatureType::Combiners)) {
    auto* dialog =
        RootUI::LoadShowDialog<CombinerUpgradeDialog>(&config::UIConfig::combinerUpgradeDialog);
    if (dialog) dialog->Setup(*combiner, mode);
  }
  // Marked as viewed even if the feature is off or the dialog didn't load.
  combiner->LevelUpViewed();
}

void CombinerUpgradeDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("combinerPortrait", combinerPortrait_);
  settings.Require("combinerStateLabel", combinerStateLabel_);
  settings.Require("powerLabel", powerLabel_);
  settings.Require("text", text_);
  settings.Require("techniqueInfos", techniqueInfos_);
  settings.Require("figures", figures_);
  settings.Require("health", health_);
  settings.Require("damage", damage_);
}

void CombinerUpgradeDialog::Setup(Combiner& combiner, Mode mode) {
  combinerPortrait_->SetTemplate(combiner);
  combinerStateLabel_->SetText(TitleOf(mode));
  text_->SetText(TextOf(combiner, mode));
  powerLabel_->SetText(CombinerTexts::GetPower(combiner));
  ShowTechniques(combiner, mode);
  figures_->SetActive(mode == Mode::UpgradeLevel);
  if (mode == Mode::UpgradeLevel) ShowFigures(combiner);
  Service<Sound>().PostEvent("level_up");

  if (auto* stage = CombinerLabView::InstanceAsCombinerView()) {
    stage->AnimateToTroopLeftPosition(Tunables().UI_CombinerCombineCameraMoveDuration);
    stage->SetCelebrating(true);
    // Tied to the stage as well as to the closing, since the stage is captured as a bare pointer.
    closed.Add(*stage, [stage] { stage->SetCelebrating(false); });
  }
}

// ---- What has changed ----

// Those that the rank before didn't have.
void CombinerUpgradeDialog::ShowTechniques(const Combiner& combiner, Mode mode) {
  // Assumes that a rank's list begins with the techniques of the rank before, so the new ones are
  // those past its length. With 2 before and 3 now, the first place shows index 2, and the second
  // is hidden because 3 isn't below 3.
  const config::CombinerIdentity& identity = combiner.IdentityTemplate();
  const config::CombinerStarLevelTemplate* now = combiner.StarTemplate();
  const auto* before = GetStarLevelTemplate(&identity, combiner.GetStarRating() - 1);
  const size_t known = before ? before->techniques().size() : 0;
  // A level brings no techniques: the count of 0 hides all places.
  const size_t count = now && mode != Mode::UpgradeLevel ? now->techniques().size() : 0;
  const float multiplier =
      combiner.LevelTemplate() ? combiner.LevelTemplate()->damageMultiplier : 1;
  for (size_t i = 0; i < techniqueInfos_.size(); ++i) {
    const bool isNew = known + i < count && now->techniques()[known + i];
    techniqueInfos_[i]->Object().SetActive(isNew);
    if (!isNew) continue;
    techniqueInfos_[i]->Setup(*now->techniques()[known + i], /*techniqueLevel=*/1, multiplier,
                              /*greyedOut=*/false);
  }
}

void CombinerUpgradeDialog::ShowFigures(const Combiner& combiner) {
  const config::CombinerLevelTemplate* now = combiner.LevelTemplate();
  const auto* before =
      now ? GetLevelTemplate(Data(), combiner.IdentityTemplate(), now->stars, now->level - 1)
          : nullptr;
  // With no level below to compare with, the figures are hidden again, which also keeps
  // OnTransitionedIn from counting.
  if (!before) return figures_->SetActive(false);
  health_->SetName("stat-health");
  damage_->SetName("stat-damage");
  health_->SetValue(static_cast<float>(before->hp));
  damage_->SetValueString(CombinerTexts::InPercent(CombinerTexts::GetDamagePercent(*before)));
  // The count starts from the old values, and the new ones are only stored here. The main value of
  // each bar stays the old one, while DrawFigures moves the secondary one.
  shownHealth_.Set(before->hp);
  shownDamage_.Set(CombinerTexts::GetDamagePercent(*before));
  newHealth_ = now->hp;
  newDamage_ = CombinerTexts::GetDamagePercent(*now);
}

// Called by both animated numbers and draws both bars, so either may change alone.
void CombinerUpgradeDialog::DrawFigures() {
  health_->SetSecondaryValue(static_cast<float>(shownHealth_.Shown()));
  damage_->SetSecondaryValueString(CombinerTexts::InPercent(shownDamage_.Shown()));
}

void CombinerUpgradeDialog::OnTransitionedIn() {
  constexpr float kCountSeconds = 1;
  if (auto* effects = Object().GetInChildren<VFXStagger>()) effects->Activate();
  // For an unlock or a rank the targets were never set, so counting is left out.
  if (!figures_->IsActive()) return;
  shownHealth_.CountTo(newHealth_, kCountSeconds);
  shownDamage_.CountTo(newDamage_, kCountSeconds);
}

void CombinerUpgradeDialog::Close() {
  // Fetched only while the dialog is still open, so a second call to Close doesn't move the camera
  // again.
  auto* stage = IsClosed() ? nullptr : CombinerLabView::InstanceAsCombinerView();
  BaseDialog::Close();
  if (stage) stage->AnimateToCentralPosition(CameraKeyframe::kTweenSeconds);
}

REGISTER_COMPONENT(CombinerUpgradeDialog);

}  // namespace vorn
