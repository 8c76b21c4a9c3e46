// Why a troop can't be used, ui/army/troops/page/locked: who it is, and the crystals that may hold
// it.
#pragma once

#include "ui/dialogs/base_dialog.h"

namespace vorn {

class Label;
class PortraitPanelSymbol;
class TroopSources;
class UIScalingSprite;

// What a troop is like, and what its class does.
class BioInfoBox : public Component {
 public:
  void SetTroop(const config::TroopTemplate& troop);

  void Declare(Settings& settings) override;

 private:
  Handle<Label> bioLabel_, classLabel_, classDescLabel_;
  Handle<UIScalingSprite> classSprite_;
};

class TroopLockedDialog : public BaseDialog {
 public:
  // The lists don't open it for a troop in the workshop: they offer to pay for the wait.
  enum class Reason { kMissingInAction, kUsedElsewhere };

  static void Show(const config::TroopTemplate& troop, Reason reason);

  void Declare(Settings& settings) override;

 private:
  void Setup(const config::TroopTemplate& troop, Reason reason);

  Handle<PortraitPanelSymbol> portrait_;
  Handle<BioInfoBox> bioBox_;
  Handle<TroopSources> missingInActionPanel_;
  Handle<SceneObject> usedElsewherePanel_;
};

}  // namespace vorn
