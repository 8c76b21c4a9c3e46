/*
 * Chooses how to tell what a crystal may hold, and fills the dialog that shows it as a grid.
 * Promoted troops or cores lead to that dialog, a crystal with nothing but odds to
 * CrystalDetailsDialog, and the rest to a plain message. What is promoted depends on the faction,
 * so it is settled first and the same one is used for details, texts and visuals. The dialog keeps
 * plain pointers to the chest and the faction and reads them again when its cells are filled or
 * the odds are asked for, so both records have to outlive it.
 */
#include "screens/army/crystals/crystal_contents_dialog.h"

#include <array>
#include <memory>

#include "config/entities/chests.h"
#include "config/entities/levels.h"
#include "config/game_data.h"
#include "config/operations/rewards.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/army/power_cores/power_core.h"
#include "model/profile/player_env.h"
#include "model/profile/player_faction.h"
#include "records/config/entity.h"
#include "records/config/ui.h"
#include "screens/army/crystals/crystal_details_dialog.h"
#include "screens/army/power_cores/power_core_grid_item.h"
#include "screens/army/troops/selector/troop_selector_grid_item.h"
#include "screens/shared/portraits/load_portrait.h"
#include "session/session.h"
#include "ui/dialogs/basic_dialog.h"
#include "ui/dialogs/dialog_symbol.h"
#include "ui/symbols/faction_specific_component.h"
#include "ui/tables/qv_ui_grid.h"

namespace vorn {

void ShowCrystalContents(const config::ClientChestTemplate* chest,
                         const config::FactionConfig* faction) {
  if (!chest) return;
  const QueryEnv env = GetQueryEnv(User());
  // Should this find none either, CrystalContentsDialog::Show puts the player's own faction in its
  // place.
  if (!faction) faction = GetChestFaction(env, *chest);
  const config::ChestFactionOverrides details = GetChestDetails(env, *chest, faction);
  // Asked before the odds: a crystal that has both opens the grid, and its info symbol leads on to
  // the odds.
  if (!details.promotedTroopUpgradePaths().empty() ||
      !details.promotedPowerCoreTemplates().empty()) {
    CrystalContentsDialog::Show(*chest, faction);
    return;
  }
  const ChestTexts texts = GetChestTexts(env, details);
  if (chest->gachaOdds.empty()) {
    BasicDialog::Show(texts.name + "\n\n" + texts.description);
  } else {
    CrystalDetailsDialog::Show(*chest, texts.name);
  }
}

CrystalContentsDialog* CrystalContentsDialog::Show(const config::ClientChestTemplate& chest,
                                                   const config::FactionConfig* faction) {
  auto* dialog =
      RootUI::LoadShowDialog<CrystalContentsDialog>(&config::UIConfig::crystalContentsDialog);
  // Setup picks details, image, header and visuals by this faction, so a missing one is replaced
  // here, before any of them is looked up.
  if (dialog) dialog->Setup(chest, faction ? faction : User().Faction().Faction());
  return dialog;
}

void CrystalContentsDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("crystalPortrait", crystalPortrait_);
  settings.Require("troops", troops_);
  settings.Require("powerCores", powerCores_);
  settings.Require("descLabel", descLabel_);
  settings.Require("headerLabel", headerLabel_);
  settings.Require("andMoreLabel", andMoreLabel_);
  settings.Require("infoSymbol", infoSymbol_);
  settings.Action("CrystalDetails", this, &CrystalContentsDialog::CrystalDetails);
}

void CrystalContentsDialog::Setup(const config::ClientChestTemplate& chest,
                                  const config::FactionConfig* faction) {
  // Has to be set before the grids and the header are filled, since ShowTroops, ShowPowerCores and
  // HeaderKey read chest_ and not the parameter.
  chest_ = &chest;
  faction_ = faction;
  const QueryEnv env = GetQueryEnv(User());
  const config::ChestFactionOverrides details = GetChestDetails(env, chest, faction);
  const ChestTexts texts = GetChestTexts(env, details);
  LoadPortraitInto(crystalPortrait_, PortraitOf(GetUIImage(env, details, faction)));
  if (DialogSymbol* frame = Frame()) frame->SetTitle(texts.name);
  descLabel_->SetText(texts.description);
  // Without odds there is no way to CrystalDetails, which would have nothing to tell.
  infoSymbol_->SetActive(!chest.gachaOdds.empty());

  // Cores go first: if both lists have entries, the troops are neither shown nor counted.
  const bool holdsCores = !details.promotedPowerCoreTemplates().empty();
  troops_->Object().SetActive(!holdsCores);
  powerCores_->Object().SetActive(holdsCores);
  if (holdsCores) {
    ShowPowerCores(details.promotedPowerCoreTemplates());
  } else {
    ShowTroops(details.promotedTroopUpgradePaths());
  }
  // Counts the same list that is shown, for the header as well as for the label below.
  const size_t count = holdsCores ? details.promotedPowerCoreTemplates().size()
                                  : details.promotedTroopUpgradePaths().size();
  headerLabel_->SetText(
      Lang::TranForFaction(HeaderKey(holdsCores, count), faction ? faction->id : ""));
  // A box gacha never gets the label, and neither does a single entry: an ordinary crystal with 5
  // lines has it, one with 1 line doesn't.
  andMoreLabel_->Object().SetActive(!IsBoxGacha(&chest) && count != 1);
  SetUpFactionVisuals(Object(), faction);
}

void CrystalContentsDialog::ShowTroops(const std::vector<const config::TroopUpgradePath*>& lines) {
  // A line is shown by its troop of level 1. Whether the player owns it is marked only for a box
  // gacha.
  troops_->Populate(lines,
                    [this](TroopSelectorGridItem& cell, const config::TroopUpgradePath* line) {
                      cell.Setup(GetTroopLevel(Data(), line, 1),
                                 {.forDisplayOnly = true, .markOwned = IsBoxGacha(chest_)}, {});
                    });
}

void CrystalContentsDialog::ShowPowerCores(
    const std::vector<const config::PowerCoreTemplate*>& cores) {
  powerCores_->Populate(
      cores, [this](PowerCoreGridItem& cell, const config::PowerCoreTemplate* core) {
        // For other crystals the && stops before the player's cores are searched. GetOwnedCores
        // takes a list, hence the array of one.
        const bool isOwned =
            IsBoxGacha(chest_) && !User().PowerCores().GetOwnedCores(std::array{core}).empty();
        // The cell gets a PowerCore made just for showing it, not one from the player's own.
        cell.PopulateForInfo(std::make_shared<PowerCore>(Data(), core->id, 1), isOwned);
      });
}

// The first match wins, so the order matters. The chest's own bio beats everything, then cores are
// told from troops, and a single troop is asked for before the box gacha: a box with 1 line gets
// "crystal-single-bot", one with 2 gets "crystalinfo-boxgacha".
std::string CrystalContentsDialog::HeaderKey(bool holdsCores, size_t count) const {
  if (!chest_->bio.empty()) return chest_->bio;
  if (holdsCores) return count == 1 ? "powercore-chip-single-core" : "powercore-chip-canunlock";
  if (count == 1) return "crystal-single-bot";
  return IsBoxGacha(chest_) ? "crystalinfo-boxgacha" : "crystalinfo-canunlock";
}

// Looks up the name once more for faction_, so the odds carry the name of the same side as this
// dialog.
void CrystalContentsDialog::CrystalDetails() {
  const QueryEnv env = GetQueryEnv(User());
  CrystalDetailsDialog::Show(*chest_,
                             GetChestTexts(env, GetChestDetails(env, *chest_, faction_)).name);
}

REGISTER_COMPONENT(CrystalContentsDialog);

}  // namespace vorn
