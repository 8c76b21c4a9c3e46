/*
 * Explains why a troop cannot be used: the player does not have it, or it is in use elsewhere.
 * Show picks the template and passes it with the reason to Setup, which fills the frame, the
 * portrait and the box with the troop's description and class, and shows the panel for that
 * reason. If the dialog cannot be loaded, a plain message takes its place.
 */
#include "screens/army/troops/page/troop_locked_dialog.h"

#include "config/entities/levels.h"
#include "config/entities/names.h"
#include "config/entities/troops.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "records/config/entity.h"
#include "records/config/ui.h"
#include "screens/army/troops/page/troop_sources.h"
#include "screens/shared/portraits/load_portrait.h"
#include "screens/shared/portraits/portrait_panel_symbol.h"
#include "session/session.h"
#include "ui/dialogs/basic_dialog.h"
#include "ui/dialogs/dialog_symbol.h"
#include "ui/labels/populate_util.h"
#include "ui/symbols/faction_specific_component.h"

namespace vorn {

using SceneObjectUtils::SetActiveIfExists;

// ---- BioInfoBox ----

void BioInfoBox::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("bioLabel", bioLabel_);
  settings.Add("classLabel", classLabel_);
  settings.Add("classDescLabel", classDescLabel_);
  settings.Add("classSprite", classSprite_);
}

void BioInfoBox::SetTroop(const config::TroopTemplate& troop) {
  // The text comes from the line, so it is the same at each level of a troop.
  PopulateUtil::Tran(bioLabel_, GetDescription(troop.troopUpgradePath()));
  const config::TroopClass* troopClass = GetTroopClass(&troop);
  // A troop without a class clears both labels, so that no text stays from a troop shown before.
  PopulateUtil::Activate(classLabel_, troopClass ? Lang::Tran(troopClass->name) : "");
  PopulateUtil::Activate(classDescLabel_, troopClass ? Lang::TranDesc(troopClass->name) : "");
  // The sprite needs a class that has an icon; a class alone is not enough.
  SetActiveIfExists(classSprite_, troopClass && troopClass->icon());
  if (troopClass) LoadPortraitInto(classSprite_, PortraitOf(troopClass->icon()));
}

// ---- TroopLockedDialog ----

void TroopLockedDialog::Show(const config::TroopTemplate& troop, Reason reason) {
  auto* dialog = RootUI::LoadShowDialog<TroopLockedDialog>(&config::UIConfig::troopLockedDialog);
  // A missing one may be named by the level that has no power yet.
  const auto* first = reason == Reason::kMissingInAction
                          ? GetTroopLevel(Data(), troop.troopUpgradePath(), 1)
                          : nullptr;
  // `first` is null for a troop used elsewhere, and also when the line has no level 1; the given
  // template is then shown as it is. For a missing troop named by level 0, level 1 is shown.
  if (dialog) return dialog->Setup(first ? *first : troop, reason);
  BasicDialog::Show(Lang::Tran("placeholder-troop-is-locked", "Troop is locked!"));
}

void TroopLockedDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Add("portrait", portrait_);
  settings.Add("bioBox", bioBox_);
  settings.Add("missingInActionPanel", missingInActionPanel_);
  settings.Add("usedElsewherePanel", usedElsewherePanel_);
}

void TroopLockedDialog::Setup(const config::TroopTemplate& troop, Reason reason) {
  // The frame is optional; without one the dialog has neither title nor subtitle, but the rest is
  // still filled.
  if (Frame()) {
    Frame()->SetTitle(Lang::Tran(GetTroopIdentity(&troop)->name));
    // The empty text clears the subtitle for a troop used elsewhere, since "troop-locked-title" is
    // meant for a missing one.
    Frame()->SetDesc(reason == Reason::kMissingInAction ? Lang::Tran("troop-locked-title") : "");
  }
  if (portrait_) portrait_->SetTemplate(troop, /*greyedOut=*/true);
  if (bioBox_) bioBox_->SetTroop(troop);
  // Each panel belongs to one reason, so at most one of them is shown.
  SetActiveIfExists(missingInActionPanel_, reason == Reason::kMissingInAction);
  SetActiveIfExists(usedElsewherePanel_, reason == Reason::kUsedElsewhere);
  // Filled whatever the reason, though it is visible only for a missing troop.
  if (missingInActionPanel_) missingInActionPanel_->SetTroop(troop);
  SetUpFactionVisuals(Object(), GetTroopFaction(&troop));
}

REGISTER_COMPONENT(BioInfoBox);
REGISTER_COMPONENT(TroopLockedDialog);

}  // namespace vorn
