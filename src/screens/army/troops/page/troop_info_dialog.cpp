/*
 * Presents a troop's profile: details, class, techniques, power core and progress to the next
 * level, or the places to find it when the player lacks it. The pager decides which line is shown,
 * and UpdateAllStats rebuilds everything from it after paging, after a change in the troops and
 * whenever the dialog is enabled. That method works out the troop and its locked state once and
 * hands them to the parts, ending with SetUpProgressBar. Optional widgets are tested before use,
 * so a layout may leave them out.
 */
#include "screens/army/troops/page/troop_info_dialog.h"

#include <algorithm>

#include "config/entities/levels.h"
#include "config/entities/names.h"
#include "config/entities/techniques.h"
#include "config/entities/troop_progress.h"
#include "config/entities/troops.h"
#include "config/game_data.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/controls/progress_bar.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/army/power_cores/power_core_rules.h"
#include "model/army/troops/player_troops.h"
#include "model/army/troops/troop_state.h"
#include "records/config/entity.h"
#include "records/config/ui.h"
#include "records/net/model.h"
#include "screens/army/power_cores/panels/power_core_info_panel.h"
#include "screens/army/troops/page/troop_detail_panel.h"
#include "screens/army/troops/page/troop_locked_dialog.h"
#include "screens/army/troops/page/troop_pager.h"
#include "screens/army/troops/page/troop_sources.h"
#include "screens/army/workshop/ability_upgrade_dialog.h"
#include "screens/army/workshop/upgrade_preview.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/dialogs/dialog_symbol.h"
#include "ui/labels/populate_util.h"
#include "ui/symbols/faction_specific_component.h"

namespace vorn {

TroopInfoDialog* TroopInfoDialog::Show(const config::TroopTemplate& troop,
                                       const TroopList& allTroops) {
  auto* dialog = RootUI::LoadShowDialog<TroopInfoDialog>(&config::UIConfig::troopInfoDialog);
  if (!dialog) return nullptr;
  // Has to come before UpdateAllStats, which returns early while the pager has no line to show.
  dialog->pager_->Setup(TroopPager::LinesOf(allTroops), troop.troopUpgradePath(),
                        [dialog] { dialog->UpdateAllStats(); });
  dialog->UpdateAllStats();
  return dialog;
}

void TroopInfoDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("pager", pager_);
  settings.Require("details", details_);
  settings.Add("troopClass", troopClass_);
  settings.Add("bio", bio_);
  settings.Require("ability", ability_);
  settings.Add("cycleButton", cycleButton_);
  settings.Add("upgradeAbility", upgradeAbility_);
  settings.Add("powercoreRoot", powercoreRoot_);
  settings.Add("currentLevel", currentLevel_);
  settings.Add("nextLevel", nextLevel_);
  settings.Add("progressLabel", progressLabel_);
  settings.Require("bar", bar_);
  settings.Add("sources", sources_);
  settings.Add("whenOwned", whenOwned_);
  settings.Add("whenMissing", whenMissing_);
  settings.Action("GoToAbilityUpgradeScreen", this, &TroopInfoDialog::GoToAbilityUpgradeScreen);
}

void TroopInfoDialog::OnCreated() {
  BaseDialog::OnCreated();
  // Moves on within the preview only; the rest of the dialog does not depend on which technique is
  // shown.
  if (cycleButton_) cycleButton_->ResetOnClick(*this, [this] { ability_->NextTechnique(); });
  Listen(User().Troops().troopsChanged, [this] { UpdateAllStats(); });
}

// The player may be back from raising an ability.
void TroopInfoDialog::OnEnabled() {
  BaseDialog::OnEnabled();
  UpdateAllStats();
}

void TroopInfoDialog::UpdateAllStats() {
  const config::TroopUpgradePath* line = pager_->Shown();
  // OnEnabled and the listener can call this when no line is on show. The profile is tested here
  // because everything below goes through User().
  if (!line || !Session::HasProfile()) return;
  const OwnedTroop owned = User().Troops().GetTroopLevelByUpgradePathId(line->id);
  const bool isLocked = IsLocked(Data(), owned.get());
  const config::TroopTemplate* troop = User().Troops().GetShownLevel(*line);
  if (!troop) return;

  const config::FactionConfig* faction = GetTroopFaction(troop);
  SetUpFactionVisuals(Object(), faction);
  // The title needs both a frame and a faction; without a faction the frame keeps the title it
  // had.
  if (Frame() && faction) {
    Frame()->SetTitle(Lang::Tran("troop-faction-info-title",
                                 {{"ForcedFaction", Lang::Tran(faction->nameSingular)}},
                                 "[ForcedFaction] Profile"));
  }
  // The two groups are opposites, so each update shows one and hides the other, also when a
  // missing troop is won while the dialog is open.
  SceneObjectUtils::SetAllActive(!isLocked, whenOwned_);
  SceneObjectUtils::SetAllActive(isLocked, whenMissing_);
  // The sources are filled only for a locked troop; for an owned one they keep what they had.
  if (sources_ && isLocked) sources_->SetTroop(*troop);
  details_->SetTemplate(*troop);
  if (troopClass_) troopClass_->SetTroop(*troop);
  PopulateUtil::Tran(bio_, GetDescriptionLong(troop));

  // With a single technique there is nothing to cycle to, so the button goes.
  const bool hasSeveral = GetTechniques(troop).size() > 1;
  SceneObjectUtils::SetActiveIfExists(cycleButton_, hasSeveral);
  ability_->ShowTechniques(*troop, User().Troops().GetTechniqueLevelForTemplate(troop));
  const TroopState state = GetTroopState(Online().Context(), owned.get());
  // Three things decide together: the feature must be on, the troop must be owned, and its state
  // must not rule out raising a technique.
  const bool canRaise =
      Online().Context().IsFeatureEnabled(ClientFeatureType::UpgradeAbilityFromInfoScreen) &&
      !isLocked && !HasState(state, TroopState::TechniqueMaximum | TroopState::IsStageUpgrading);
  SceneObjectUtils::SetActiveIfExists(upgradeAbility_, canRaise);
  const bool hasSlot = !isLocked && HasPowerCoreSlots(Online().Context(), troop);
  SceneObjectUtils::SetActiveIfExists(powercoreRoot_, hasSlot);
  // Set up only when the troop has a slot, as the panel is hidden otherwise.
  if (powercoreRoot_ && hasSlot) powercoreRoot_->SetUp(*troop);
  SetUpProgressBar(*troop, owned);
}

void TroopInfoDialog::SetUpProgressBar(const config::TroopTemplate& troop,
                                       const OwnedTroop& owned) {
  const auto levelText = [](int32_t level) {
    return Lang::Tran("level-n", {{"Level", std::to_string(level)}}, "Level [Level]");
  };
  // This label is filled in both cases below; only what concerns the next level may be blank.
  PopulateUtil::Populate(currentLevel_, levelText(troop.level));
  const config::TroopTemplate* next = GetNextLevel(Data(), &troop);
  // The cap counts like a missing next level: even if the data has a higher one, both labels are
  // emptied and the bar stands at 0.
  if (!next || IsTroopAtMaxLevelCap(Data(), troop)) {
    PopulateUtil::Populate(nextLevel_, "");
    PopulateUtil::Populate(progressLabel_, "");
    return bar_->SetValue(0);
  }
  const int32_t xp = GetEffectiveXp(Data(), owned.get());
  PopulateUtil::Populate(nextLevel_, levelText(next->level));
  // A next level that has a stage is reached by research, so the label says that in place of the
  // XP figures. The bar below still follows the XP.
  PopulateUtil::Populate(progressLabel_,
                         next->troopStage
                             ? Lang::Tran("researchlab-needsresearch")
                             : Lang::Tran("xp-number-of-number",
                                          {{"Numerator", AddCommasToNumber(xp)},
                                           {"Denominator", AddCommasToNumber(next->xpRequired)}},
                                          "[Numerator] / [Denominator]"));
  // 30 XP of 120 gives 0.25, and 150 of 120 gives 1, so the bar does not run over. The cast comes
  // before the division, which would otherwise be one of whole numbers and give 0. When 0 XP is
  // required and the troop has 0, the test fails and nothing is divided.
  bar_->SetValue(xp < next->xpRequired ? static_cast<float>(xp) / next->xpRequired : 1);
}

void TroopInfoDialog::GoToAbilityUpgradeScreen() {
  // A tap without a line on show does nothing.
  if (pager_->Shown()) AbilityUpgradeDialog::Show(*pager_->Shown());
}

REGISTER_COMPONENT(TroopInfoDialog);

}  // namespace vorn
