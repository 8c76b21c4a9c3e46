// Lets the player switch a building to another of its variants.
#pragma once

#include "records/forward.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class EntityBuilding;
class Label;
class QVUIGrid;

// A variant's title, in the dialog's cells and in a building's panel.
class VariantInfo : public Component {
 public:
  void Setup(const config::EntityVariantTemplate* variant);  // null until the player has chosen one
  void Declare(Settings& settings) override;

 private:
  Handle<Label> titleLabel_;
};

class VariantSelectionDialog : public BaseDialog {
 public:
  static VariantSelectionDialog* Show(const EntityBuilding& building);  // null without a template

  void Declare(Settings& settings) override;

 private:
  void Setup(const EntityBuilding& building);
  void Choose(int32_t buildingId, const std::string& variant);

  Handle<QVUIGrid> variants_;  // a cell has a VariantInfo and a button
};

}  // namespace vorn
