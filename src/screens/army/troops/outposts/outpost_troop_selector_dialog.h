// A plain choice of an outpost's guard, ui/army/troops/outpost_picker: for a game without the grid
// of troops.
#pragma once

#include <cstdint>
#include <functional>

#include "ui/dialogs/base_dialog.h"

namespace vorn {

class GenericSelectorGrid;

class OutpostTroopSelectorDialog : public BaseDialog {
 public:
  using OnTroopSelected = std::function<void(const config::TroopTemplate*)>;

  // `building` is the outpost's number.
  static OutpostTroopSelectorDialog* Show(int32_t building, const OnTroopSelected& onTroopSelected);

  void Declare(Settings& settings) override;

 private:
  Handle<GenericSelectorGrid> grid_;
};

}  // namespace vorn
