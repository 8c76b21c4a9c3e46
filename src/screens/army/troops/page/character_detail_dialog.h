// A troop's own page, ui/army/troops/page/dialog: it stands on a stage, where the player turns it
// and changes its form, beside all there is to know about it.
#pragma once

#include <vector>

#include "model/army/troops/troop_roster.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class PortraitPanelSymbol;
class TroopDetailPanel;
class TroopPager;
class TroopStatusEnabler;
class ViewRotater;

class CharacterDetailDialog : public BaseDialog {
 public:
  // The player can page through all those troops, which may be none.
  static void Show(const config::TroopTemplate& troop, const TroopList& allTroops);

  void Close() override;
  bool IsBlocking() const override { return false; }  // what was in a crystal appears over it
  bool HasBlurredBackground() const override { return false; }

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void OnStage();
  void UpdateTroopStatus();
  void TroopViewTapped();

  std::vector<Handle<PortraitPanelSymbol>> portraits_;
  std::vector<Handle<TroopStatusEnabler>> enablers_;
  Handle<TroopDetailPanel> details_;
  Handle<ViewRotater> viewRotater_;
  Handle<TroopPager> pager_;
};

}  // namespace vorn
