// Offers to pay for the rest that a troop takes after a battle, for as long as that lasts.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>

#include "ui/dialogs/base_dialog.h"

namespace vorn {

class Label;
class MultiCostButton;
class PortraitPanelSymbol;

class SkipTroopReturnTimeDialog : public BaseDialog {
 public:
  // `onSkip` comes before `onClose`, which comes once however it closes.
  static SkipTroopReturnTimeDialog* Show(const config::TroopTemplate& troop,
                                         std::function<void()> onSkip = {},
                                         std::function<void()> onClose = {});

  void Close() override;

  void Declare(Settings& settings) override;

 private:
  void SetTroop(const config::TroopTemplate& troop);
  void OnFrame() override;
  void UpdateCountdown();
  void SkipClicked();
  void Skip();

  Handle<PortraitPanelSymbol> face_;
  Handle<Label> description_, countdownLabel_;
  Handle<MultiCostButton> payToSkipButton_;

  const config::TroopTemplate* troop_ = nullptr;
  std::function<void()> onSkip_, onClose_;
  std::optional<int32_t> shownPrice_;
};

}  // namespace vorn
