// The recent attacks and defences, each with its replay: ui/battle/log/dialog.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "records/net/model.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class BattleLogDetail;
class BattleLogItem;
class BooleanSwitcher;
class QVPooledUITable;
class QVTabbedUI;
class RoosterSymbol;
class TileWorld;

// Those of a kind that the log lists, and that can be watched; the newest first.
std::vector<model::BattleResultTO> ListLoggedBattles(std::vector<model::BattleResultTO> battles);

class BattleLogDialog : public BaseDialog {
 public:
  static BattleLogDialog* Show(bool startWithDefence);
  // The defences since the player last looked here, for the badge of a button that leads here.
  static int32_t CountNewDefences();

  void Declare(Settings& settings) override;

 private:
  void OnFirstFrame() override;
  void OnDestroyed() override;
  std::string GetTrackingAppFunnelPage() const override { return "battle_log"; }

  void PausePrimaryWorld();
  void ShowTab(int32_t tab);
  void FillItem(BattleLogItem& item, const model::BattleResultTO& battle);
  void Select(const model::BattleResultTO& battle);

  Handle<QVPooledUITable> table_;
  Handle<BattleLogDetail> detail_;
  Handle<BooleanSwitcher> battleLogPanel_;  // on if there is a battle to list
  Handle<QVTabbedUI> tabs_;
  Handle<RoosterSymbol> defencesRooster_;  // what the badge that leads here has counted

  int32_t initialTab_ = 0;
  bool showsAttacks_ = true;
  std::string selectedId_;  // of the battle

  TileWorld* pausedWorld_ = nullptr;
  Subscription onWorldEnding_;
};

}  // namespace vorn
