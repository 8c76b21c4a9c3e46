// A troop has its new weapon, or masters its abilities better: ui/army/workshop/done, before a
// stage of its own. A tap anywhere goes on; the Escape key doesn't.
#pragma once

#include "ui/dialogs/base_dialog.h"

namespace vorn {

class Label;
class TroopDetailPanel;
class UpgradePreview;

class UpgradeTroopCompleteDialog : public BaseDialog {
 public:
  static void Show(const config::TroopTemplate& troop, bool weaponUpgrade);

  void Close() override;
  void CloseFromEscKey() override {}
  bool HasBlurredBackground() const override { return false; }

  void Declare(Settings& settings) override;

 private:
  void Setup(const config::TroopTemplate& troop, bool weaponUpgrade);
  void OnStage(const config::TroopTemplate& troop);
  FrameRoutine TriggerLevelUpEffect();

  Handle<TroopDetailPanel> troop_;
  Handle<UpgradePreview> preview_;
  Handle<Label> headline_;
  Handle<const ObjectTemplate> stage_;
};

}  // namespace vorn
