/*
 * Lists the bases of a raid event and keeps their figures fresh while the dialog is open. Show
 * copies the event in, starts listening for new figures and fills the grid. From then on, each
 * frame checks that the event is still the running one and counts down to the next request for
 * figures. Their arrival comes back through ShowNews, which either refreshes the cells or fills
 * the grid anew.
 */
#include "screens/together/raids/raid_bases_dialog.h"

#include <algorithm>
#include <vector>

#include "config/game_data.h"
#include "engine/scene/scene.h"
#include "engine/templates/settings.h"
#include "foundation/text/lang.h"
#include "model/events/points_event_config.h"
#include "model/events/user_event_points.h"
#include "records/config/meta.h"
#include "screens/together/raids/raid_battle_zone_item.h"
#include "screens/together/raids/start_raid.h"
#include "session/session.h"
#include "ui/counters/countdown.h"
#include "ui/dialogs/dialog_symbol.h"
#include "ui/tables/qv_pooled_ui_table.h"

namespace vorn {

RaidBasesDialog* RaidBasesDialog::Show(const ObjectTemplate* look,
                                       const liveconfig::PointsEvent& event) {
  auto* dialog = RootUI::AddDialogPrefab<RaidBasesDialog>(look);
  if (!dialog) return nullptr;
  // Must precede Populate, which reads the bases and the id from this copy.
  dialog->event_ = event;
  dialog->Frame()->SetTitle(Lang::Tran(event.eventName));
  dialog->countdown_->SetTargetTime(UnixMsToDateTime(static_cast<int64_t>(event.eventEndTime)));
  dialog->Listen(User().EventPoints().raidBaseStatsChanged, [dialog] { dialog->ShowNews(); });
  dialog->Populate();
  return dialog;
}

void RaidBasesDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("grid", grid_);
  settings.Require("countdown", countdown_);
  settings.Require("colliderBlockInput", colliderBlockInput_);
}

void RaidBasesDialog::OnFrame() {
  BaseDialog::OnFrame();
  if (!Session::HasProfile()) return;
  const auto* running = Online().Context().PointsEvents().GetCurrentRunningPointsEvent();
  // Closes when no event is running, and also when another has taken this one's place. An empty id
  // means that Show hasn't set the event yet.
  if (!event_.id.empty() && (!running || running->id != event_.id)) return Close();
  colliderBlockInput_->SetActive(Online().raids.isLocking);
  secondsUntilRefresh_ -= SceneClock().DeltaTime();
  if (secondsUntilRefresh_ > 0) return;
  // At least one second, so that a configured 0 doesn't lead to a request every frame. An interval
  // of 30 stays 30.
  secondsUntilRefresh_ =
      std::max(static_cast<float>(Data().Globals().raidBattleZoneRefreshInterval), 1.0f);
  User().EventPoints().RefreshRaidBaseStats();
}

// One without a price or a reward is none. The list begins at the first that can be attacked.
void RaidBasesDialog::Populate() {
  // A copy, so that the filter leaves the event's own list whole for the next call.
  std::vector<liveconfig::AllianceRaidBase> bases = event_.allianceRaidBases;
  std::erase_if(bases, [](const auto& base) { return !base.cost || !base.reward; });
  // One base with known figures is enough. From then on ShowNews leaves the list where the player
  // has scrolled it.
  hasFigures_ = std::ranges::any_of(
      bases, [](const auto& base) { return User().EventPoints().KnowsRaidBase(base.id); });
  const auto open = std::ranges::find_if(bases, CanRaidNow);
  // If the third base is the first that can be attacked, this gives 2. If none can, the list
  // starts at 0.
  const auto first = open == bases.end() ? 0 : static_cast<int32_t>(open - bases.begin());
  // The id is captured by value, since the grid may fill cells after this method has returned.
  grid_->Populate(std::move(bases), [id = event_.id](RaidBattleZoneItem& cell,
                                                     const liveconfig::AllianceRaidBase& base) {
    cell.Populate(id, base);
  });
  grid_->ScrollToIndex(first, /*strength=*/0);
}

// Where the list begins can't be told before the first.
void RaidBasesDialog::ShowNews() {
  // The first figures can change which bases are open, so the starting place is worked out again.
  // Later ones only update the cells and don't scroll.
  hasFigures_ ? grid_->Refresh() : Populate();
}

REGISTER_COMPONENT(RaidBasesDialog);

}  // namespace vorn
