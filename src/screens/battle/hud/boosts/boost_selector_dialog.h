// Lets the player choose which of his boosts he takes into the battle.
#pragma once

#include <functional>

#include "ui/dialogs/base_dialog.h"

namespace vorn {

class QVPooledUITable;

class BoostSelectorDialog : public BaseDialog {
 public:
  using OnBoostSelected = std::function<void(const config::BattleBoost&)>;

  // It calls back before it closes. Without a faction it has the looks of the user's.
  static BoostSelectorDialog* Show(OnBoostSelected onBoostSelected,
                                   const config::FactionConfig* faction);

  void Declare(Settings& settings) override;

 private:
  void Populate(const config::FactionConfig* faction);
  void Choose(const config::BattleBoost& boost);

  Handle<QVPooledUITable> grid_;
  OnBoostSelected onBoostSelected_;
};

}  // namespace vorn
