/*
 * Lists the user's recent attacks or defences in a table and shows one chosen battle in full
 * beside it. A tab change filters and sorts the records, selects the newest battle and then fills
 * the table, whose rows call back to change the selection. Rows and detail share showsAttacks_ and
 * selectedId_, so both must be set before the table is filled. While the log is open it holds the
 * primary world paused, unless that was paused already.
 */
#include "screens/battle/log/battle_log_dialog.h"

#include <algorithm>
#include <utility>

#include "config/game_data.h"
#include "config/operations/battle_results.h"
#include "engine/templates/settings.h"
#include "model/profile/user_rooster_data.h"
#include "model/rewards/user_records.h"
#include "records/config/ui.h"
#include "screens/battle/log/battle_log_detail.h"
#include "screens/battle/log/battle_log_item.h"
#include "session/session.h"
#include "sim/world/tile_world.h"
#include "ui/symbols/rooster_symbol.h"
#include "ui/tables/qv_pooled_ui_table.h"
#include "ui/tabs/qv_tabbed_ui.h"
#include "ui/visibility/boolean_switcher.h"

namespace vorn {
namespace {

// These are tab indices as the tab control reports them, so their order must match the tabs in the
// template.
enum LogTab { kAttacks, kDefences };

// Wars, events and raids have logs of their own, and a campaign's level can be played again.
bool IsListed(const model::BattleResultTO& battle) {
  using Type = config::BattleType;
  const bool isElsewhere = battle.type == Type::BTWar || battle.type == Type::BTPointEvent ||
                           battle.type == Type::BTAllianceRaid;
  // The replay can be absent, so it is tested before its inputs are read.
  return !isElsewhere && battle.campaignId.empty() && battle.replay &&
         !battle.replay->inputs.empty();
}

}  // namespace

std::vector<model::BattleResultTO> ListLoggedBattles(std::vector<model::BattleResultTO> battles) {
  std::erase_if(battles, [](const auto& battle) { return !IsListed(battle); });
  // Stable, so battles of the same time keep the order of the records: times 5, 9, 5 become 9, 5,
  // 5, with the two fives as they stood.
  std::ranges::stable_sort(battles, std::greater(), &model::BattleResultTO::timestamp);
  return battles;
}

BattleLogDialog* BattleLogDialog::Show(bool startWithDefence) {
  auto* dialog = RootUI::LoadShowDialog<BattleLogDialog>(&config::UIConfig::battleLogDialog);
  // Only noted here; OnFirstFrame opens the tab.
  if (dialog && startWithDefence) dialog->initialTab_ = kDefences;
  return dialog;
}

int32_t BattleLogDialog::CountNewDefences() {
  if (!Session::HasProfile()) return 0;
  const DateTime lastView = User().RoosterData().GetRoosterValueAsTime(RoosterType::LogViewTime);
  return static_cast<int32_t>(
      std::ranges::count_if(User().Records().recentDefences, [lastView](const auto& battle) {
        // The same filter as the list's, so the badge doesn't count a battle that the list leaves
        // out. Strictly later: one stamped exactly at the last look isn't new.
        return IsListed(battle) && GetTimestamp(battle) > lastView;
      }));
}

void BattleLogDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("table", table_);
  settings.Require("detail", detail_);
  settings.Require("battleLogPanel", battleLogPanel_);
  settings.Require("tabs", tabs_);
  settings.Require("defencesRooster", defencesRooster_);
}

void BattleLogDialog::OnFirstFrame() {
  BaseDialog::OnFirstFrame();
  PausePrimaryWorld();
  // Listening comes before SetActiveTab below, so that the change it brings about reaches ShowTab
  // and fills the table.
  Listen(tabs_->tabChanged, [this](int32_t tab) { ShowTab(tab); });
  // Counted before the view time is moved to now further down; after that the same battles would
  // no longer be new.
  defencesRooster_->Refresh(CountNewDefences());
  tabs_->SetActiveTab(initialTab_);
  if (Session::HasProfile()) {
    User().RoosterData().SetRoosterToCurrentTime(RoosterType::LogViewTime);
  }
}

// By then another world may be the primary one, such as that of a replay, which the player travels
// to. Its pauses are not the log's to end.
void BattleLogDialog::OnDestroyed() {
  // Null if the world was paused before the log opened, or has ended since; then there is nothing
  // to resume.
  if (TileWorld* world = std::exchange(pausedWorld_, nullptr)) world->SetPaused(false);
  BaseDialog::OnDestroyed();
}

void BattleLogDialog::PausePrimaryWorld() {
  TileWorld* world = PrimaryWorld();
  // A pause that was there before belongs to someone else. It isn't noted, so closing the log
  // leaves it in place.
  if (!world || world->Paused()) return;
  pausedWorld_ = world;
  // The pointer doesn't own the world, so it is cleared when the world ends and OnDestroyed won't
  // touch a dead one.
  onWorldEnding_ = world->ending.Subscribe([this] { pausedWorld_ = nullptr; });
  world->SetPaused(true);
}

void BattleLogDialog::ShowTab(int32_t tab) {
  showsAttacks_ = tab == kAttacks;
  if (!showsAttacks_) defencesRooster_->Refresh(0);
  selectedId_.clear();
  const UserRecords* records = Session::HasProfile() ? &User().Records() : nullptr;
  auto battles = !records ? std::vector<model::BattleResultTO>()
                          : ListLoggedBattles(showsAttacks_ ? records->recentAttacks
                                                            : records->recentDefences);
  battleLogPanel_->SetSwitch(!battles.empty());
  if (battles.empty()) return table_->RemoveAll();
  // Before the table is filled, for two reasons: the rows compare themselves with selectedId_, and
  // the list is moved away in the next statement.
  Select(battles.front());
  table_->Populate(
      std::move(battles),
      [this](BattleLogItem& item, const model::BattleResultTO& battle) { FillItem(item, battle); });
}

void BattleLogDialog::FillItem(BattleLogItem& item, const model::BattleResultTO& battle) {
  item.Populate(battle, showsAttacks_);
  // The click keeps its own copy of the battle, as it may come long after the reference passed in
  // here has gone. It refreshes the table so that the rows are marked by the new selectedId_.
  item.ShowSelected(battle.battleId == selectedId_, [this, battle] {
    Select(battle);
    table_->Refresh();
  });
}

void BattleLogDialog::Select(const model::BattleResultTO& battle) {
  selectedId_ = battle.battleId;
  detail_->Populate(battle, showsAttacks_);
}

REGISTER_COMPONENT(BattleLogDialog);

}  // namespace vorn
