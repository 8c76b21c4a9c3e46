// Why a troop can't be used, ui/troops/page/locked: who it is, and the crystals that may hold it.
#pragma once

#include <vector>

#include "ui/dialogs/base_dialog.h"

namespace vorn {

class Label;
class PortraitPanelSymbol;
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
  enum class Reason { kMissingInAction, kUsedElsewhere };

  static void Show(const config::TroopTemplate& troop, Reason reason);

  void Declare(Settings& settings) override;

 private:
  void Setup(const config::TroopTemplate& troop, Reason reason);
  void ShowCrystals(const config::TroopTemplate& troop);

  Handle<PortraitPanelSymbol> portrait_;
  Handle<BioInfoBox> bioBox_;
  std::vector<Handle<UIScalingSprite>> crystalPortraits_;
  Handle<Label> crystalLabel_, infoLabel_;
  Handle<SceneObject> missingInActionPanel_, usedElsewherePanel_;
};

}  // namespace vorn
