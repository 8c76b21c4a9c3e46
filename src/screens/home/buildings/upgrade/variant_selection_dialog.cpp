/*
 * Fills a grid with one clickable cell for each variant of a building's template, and sends the
 * player's pick as a command. Show loads the dialog and has it filled before returning it. A click
 * reaches Choose, which queues the switch and closes the dialog.
 */
#include "screens/home/buildings/upgrade/variant_selection_dialog.h"

#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/letter_case.h"
#include "net/commands/home/building_setting_commands.h"
#include "records/config/entity.h"
#include "records/config/ui.h"
#include "session/session.h"
#include "sim/home/home_base.h"
#include "sim/world/buildings/entity_building.h"
#include "ui/buttons/button_symbol.h"
#include "ui/tables/qv_ui_grid.h"

namespace vorn {

void VariantInfo::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("titleLabel", titleLabel_);
}

void VariantInfo::Setup(const config::EntityVariantTemplate* variant) {
  // Null goes by the name "Standard", which gives the key "variant-standard-title". The plain name
  // is the text to fall back on.
  const std::string name = variant ? variant->name : "Standard";
  titleLabel_->SetText(Lang::Tran("variant-" + ToLower(name) + "-title", name));
}

VariantSelectionDialog* VariantSelectionDialog::Show(const EntityBuilding& building) {
  auto* dialog =
      RootUI::LoadShowDialog<VariantSelectionDialog>(&config::UIConfig::variantSelectionDialog);
  if (dialog) dialog->Setup(building);
  return dialog;
}

void VariantSelectionDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("variants", variants_);
}

void VariantSelectionDialog::Setup(const EntityBuilding& building) {
  const int32_t id = building.Entity().Id();
  for (const config::EntityVariantTemplate& variant : building.Template().variants) {
    VariantInfo& cell = variants_->Add<VariantInfo>();
    cell.Setup(&variant);
    // The click keeps the building's id and its own copy of the name, not references into a
    // building that may change while the dialog is open.
    cell.Object().GetOrAdd<ButtonSymbol>().ResetOnClick(
        *this, [this, id, name = variant.name] { Choose(id, name); });
  }
}

void VariantSelectionDialog::Choose(int32_t buildingId, const std::string& variant) {
  // The building is looked up again by id. If it is gone, the dialog just closes.
  if (const TileEntity* building = FindHomeBuilding(User(), buildingId)) {
    SwitchBuildingVariantCommand::Enqueue(Online(), *building->Building(), variant);
  }
  Close();
}

REGISTER_COMPONENT(VariantInfo);
REGISTER_COMPONENT(VariantSelectionDialog);

}  // namespace vorn
