// A troop's own page, ui/troops/page/dialog: it stands on a stage, where the player turns it and
// changes its form, beside all there is to know about it.
#pragma once

#include <vector>

#include "model/army/troops/troop_roster.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class ButtonSymbol;
class Label;
class PortraitPanelSymbol;
class TroopDetailPanel;
class TroopStatusEnabler;
class ViewRotater;

class CharacterDetailDialog : public BaseDialog {
 public:
  // The player can page through all those troops, which may be none.
  static void Show(const config::TroopTemplate& troop, const TroopList& allTroops);

  void Close() override;
  bool HasBlurredBackground() const override { return false; }

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void OnStage();
  void UpdateTroopStatus();
  void SetTroopFromOffset(int32_t delta);
  void TroopViewTapped();

  std::vector<Handle<PortraitPanelSymbol>> portraits_;
  std::vector<Handle<TroopStatusEnabler>> enablers_;
  Handle<TroopDetailPanel> details_;
  Handle<ViewRotater> viewRotater_;
  Handle<SceneObject> pager_;
  Handle<ButtonSymbol> leftButton_, rightButton_;
  Handle<Label> scrollPositionLabel_;

  // By their lines, for each level is another troop.
  const config::TroopUpgradePath* line_ = nullptr;
  std::vector<const config::TroopUpgradePath*> allLines_;
};

}  // namespace vorn
