#include "screens/battle/selection/battle_zones_dialog.h"

#include <algorithm>
#include <utility>

#include "config/entities/names.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/army/combiners/player_combiners.h"
#include "model/army/squads/player_squads.h"
#include "model/army/troops/player_troops.h"
#include "model/profile/player_env.h"
#include "records/config/combat.h"
#include "screens/battle/selection/battle_choice.h"
#include "screens/battle/selection/battle_zone_item.h"
#include "session/session.h"
#include "ui/counters/countdown.h"
#include "ui/dialogs/basic_dialog.h"
#include "ui/dialogs/dialog_symbol.h"
#include "ui/labels/populate_util.h"
#include "ui/tables/qv_pooled_ui_table.h"

namespace vorn {

BattleZonesDialog* BattleZonesDialog::Show(const ObjectTemplate* look,
                                           const liveconfig::PointsEvent* event) {
  auto* dialog = RootUI::AddDialogPrefab<BattleZonesDialog>(look);
  if (!dialog) return nullptr;
  if (event) dialog->FollowEvent(*event);
  dialog->Populate();
  return dialog;
}

void BattleZonesDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("grid", grid_);
  settings.Require("powerLabel", powerLabel_);
  settings.Require("powerValue", powerValue_);
  settings.Require("countdown", countdown_);
}

void BattleZonesDialog::FollowEvent(const liveconfig::PointsEvent& event) {
  event_ = event;
  Frame()->SetTitle(Lang::Tran(event.eventName));
  countdown_->Object().SetActive(true);
  countdown_->SetTargetTime(UnixMsToDateTime(static_cast<int64_t>(event.eventEndTime)));
  Listen(countdown_->finished, [this] { EndEvent(); });
  Listen(countdown_->overdue, [this] { EndEvent(); });
}

// Its zones would earn nothing any more, so the usual ones take their place.
void BattleZonesDialog::EndEvent() {
  event_.reset();
  Frame()->SetTitle(Lang::Tran("battlezone-select-title"));
  countdown_->Object().SetActive(false);
  Populate();
}

// He may have met a requirement meanwhile.
void BattleZonesDialog::MovedDialogToTop() {
  BaseDialog::MovedDialogToTop();
  if (Session::HasProfile()) Populate();
}

void BattleZonesDialog::OnFrame() {
  BaseDialog::OnFrame();
  const bool isOnTop = RootUI::Instance().GetCurrentDialog() == this;
  if (giant_ && isOnTop && !User().Combiners().Activated()) Populate();
}

// He has put his squad together with that giant in mind.
void BattleZonesDialog::TellThatTimeIsOver(const Combiner& giant) {
  const std::string name = GetName(GetQueryEnv(User()), giant.LevelTemplate());
  BasicDialog::Show({.body = Lang::Tran("squad-combiner-left", {{"combiner", name}}),
                     .type = BasicDialog::DialogType::Even,
                     .buttons = {{Lang::Tran("squad-combiner-left-back"),
                                  [dialog = Handle<BattleZonesDialog>(this)] {
                                    if (dialog) dialog->Close();
                                  }},
                                 {Lang::Tran("button-continue"), {}}}});
}

// Who chooses his squad after the zone is told what his strongest one could do. The troops alone
// decide how hard a zone is called, so he reads whom that leaves out. The list stays where he has
// scrolled it, unless another zone suits him now.
void BattleZonesDialog::Populate() {
  const bool squadComesLater = IsSquadChosenLast(User());
  const int32_t power =
      squadComesLater ? User().Troops().GetMaxSquadPower() : User().Squads().GetCurrentSquadPower();
  const Combiner* giant = User().Combiners().ActiveCombiner();
  const Combiner* former = std::exchange(giant_, giant);
  if (former && !giant && !squadComesLater) TellThatTimeIsOver(*former);
  powerLabel_->SetText(
      giant ? Lang::Tran("squad-power-without-giant",
                         {{"combiner", GetName(GetQueryEnv(User()), giant->LevelTemplate())}})
            : Lang::Tran(squadComesLater ? "max-squad-power" : "troopSelectCurrentPower"));
  PopulateUtil::Populate(powerValue_, power);

  auto zones = event_ ? GetBattleZones(User(), *event_) : GetBattleZones(User());
  const auto* suggested = FindSuggestedBattleZone(zones, User(), power);
  const bool isSameList = zones == zones_;
  const bool isSameSuggestion = std::exchange(suggested_, suggested) == suggested;
  if (isSameList) {
    grid_->Refresh();
  } else {
    zones_ = std::move(zones);
    grid_->Populate(zones_, [this](BattleZoneItem& cell, const config::BattleZoneTemplate* zone) {
      cell.Populate(*zone);
      cell.SetSuggested(zone == suggested_);
    });
  }
  const auto place = std::ranges::find(zones_, suggested_);
  if (place == zones_.end() || (isSameList && isSameSuggestion)) return;
  grid_->ScrollToIndex(static_cast<int32_t>(place - zones_.begin()), /*strength=*/0);
}

REGISTER_COMPONENT(BattleZonesDialog);

}  // namespace vorn
