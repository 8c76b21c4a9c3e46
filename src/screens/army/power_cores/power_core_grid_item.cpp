/*
 * Shows one core as a cell of a grid, to be chosen, to be fused or just to be looked at. Populate
 * and PopulateForInfo both go through Show, which stores the core and the choice, subscribes to
 * the core's changes and calls Refresh. Refresh redraws the cell from what is stored, and runs
 * again when the core changes or one of the countdowns ends. FindState settles which mark applies,
 * and Refresh derives the marks and the button's state from it.
 */
#include "screens/army/power_cores/power_core_grid_item.h"

#include <utility>

#include "config/game_data.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/sprites/sprite.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/army/power_cores/power_core_rules.h"
#include "model/army/troops/player_troops.h"
#include "model/army/troops/return_times.h"
#include "screens/army/power_cores/power_core_2d.h"
#include "screens/army/power_cores/power_core_owner_panel.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/counters/countdown.h"
#include "ui/counters/limited_time_banner.h"
#include "ui/highlights/action_highlight_ui.h"
#include "ui/highlights/highlights_manager.h"
#include "ui/labels/populate_util.h"

namespace vorn {

using SceneObjectUtils::SetActiveIfExists;

// Only core2D_ is required. The other parts may be missing from a layout, so code that uses them
// must allow for null.
void PowerCoreGridItem::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("button", button_);
  settings.Require("core2D", core2D_);
  settings.Add("nameLabel", nameLabel_);
  settings.Add("coreLevelLabel", coreLevelLabel_);
  settings.Add("xpReleasedLabel", xpReleasedLabel_);
  settings.Add("classIcon", classIcon_);
  settings.Add("owner", owner_);
  settings.Add("selected", selected_);
  settings.Add("fusionSelected", fusionSelected_);
  settings.Add("cannotSelect", cannotSelect_);
  settings.Add("boxGachaOwned", boxGachaOwned_);
  settings.Add("countdown", countdown_);
  settings.Add("countdownLimitedTime", countdownLimitedTime_);
}

void PowerCoreGridItem::OnCreated() {
  // The end of the rest changes what FindState returns, so the cell is worked out anew and can
  // become clickable without being populated again.
  if (countdown_) Listen(countdown_->finished, [this] { Refresh(); });
  if (countdownLimitedTime_) {
    Listen(countdownLimitedTime_->finished, [this] {
      // The player's cores are brought up to date before the cell is redrawn, so that it shows the
      // state after the expiry.
      User().PowerCores().RefreshPowerCoresTimeLimited();
      Refresh();
    });
  }
}

void PowerCoreGridItem::Populate(std::shared_ptr<PowerCore> core, const Choice& choice) {
  Show(std::move(core), choice, /*forInfo=*/false);
  // A cell can be filled again, so a mark left by an earlier PopulateForInfo is cleared here.
  SetActiveIfExists(boxGachaOwned_, false);
}

void PowerCoreGridItem::PopulateForInfo(std::shared_ptr<PowerCore> core, bool isOwned) {
  Show(std::move(core), {}, /*forInfo=*/true);
  SetActiveIfExists(boxGachaOwned_, isOwned);
}

void PowerCoreGridItem::Show(std::shared_ptr<PowerCore> core, const Choice& choice, bool forInfo) {
  core_ = std::move(core);
  choice_ = choice;
  forInfo_ = forInfo;
  // The core must not be null, as it is dereferenced from here on. onCore_ holds one subscription,
  // the one to the core now shown.
  onCore_ = core_->changed.Subscribe([this] { Refresh(); });
  TakeHighlightKey();
  Refresh();
}

// Scripts name a kind, and point at the first of its cells.
void PowerCoreGridItem::TakeHighlightKey() {
  const std::string& kind = core_->Template()->id;
  const HighlightsManager* highlights = HighlightsManager::Find();
  const ActionHighlightUi* first = highlights ? highlights->GetHighlightNamed(kind) : nullptr;
  // A cell that already holds the key doesn't count as another, so it keeps the key when filled
  // again with the same kind. Of three cells filled in turn, the first takes the key and the other
  // two find it held.
  const bool isOther = first && &first->Object() != &Object();
  HighlightsManager::SetHighlightKeyForObject(Object(), isOther ? "" : kind);
}

// ---- Whether it can be chosen ----

bool PowerCoreGridItem::IsCarrierResting() const {
  return Online().Context().IsFeatureEnabled(ClientFeatureType::PowerCoreCooldown) &&
         core_->IsAssignedToTroopOnCooldown(User().Troops());
}

// The order of the checks decides. A fusion target counts as selected even while its carrier
// rests, and resting or expiry outweighs an earlier selection. An equipped core that is selected
// gives kCannotSelect while fusing, but kSelected otherwise.
PowerCoreGridItem::State PowerCoreGridItem::FindState() const {
  if (choice_.isFusionTarget) return State::kSelected;
  if (IsCarrierResting() || core_->HasLimitedTimeExpired(Online().Context())) {
    return State::kCannotSelect;
  }
  // Equipped and unique cores are kept out of a fusion as material; outside fusing this has no
  // effect.
  const bool isKept = core_->IsEquipped() || core_->Template()->isUnique;
  if (choice_.isFusing && isKept) return State::kCannotSelect;
  if (choice_.isSelected) return choice_.isFusing ? State::kFusionSelected : State::kSelected;
  return State::kFree;
}

// ---- What it shows ----

void PowerCoreGridItem::Refresh() {
  const config::PowerCoreTemplate& kind = *core_->Template();
  const config::PowerCoreLevel* level = core_->CurrentLevel();
  PopulateUtil::Tran(nameLabel_, kind.name);
  core2D_->SetUpFromPowerCore(*core_, /*greyOverride=*/forInfo_);
  const config::MavelAsset* classIcon = GetClassIcon(Data(), *core_);
  PopulateUtil::Activate(classIcon_, classIcon ? classIcon->id : "");

  const auto numbered = [](const char* key, const char* mark, int32_t number,
                           const char* fallback) {
    return Lang::Tran(key, {{mark, std::to_string(number)}}, fallback);
  };
  // A cell shows its level or the XP it would release, not both. While fusing, a core that
  // releases 50 reads "+50 XP" in the fallback text, and the target still shows its level. Without
  // level data the cell falls back to the level label.
  const bool showsXp = choice_.isFusing && !choice_.isFusionTarget && level;
  PopulateUtil::Activate(
      coreLevelLabel_,
      forInfo_ || showsXp
          ? ""
          : numbered("powercore-level", "number", core_->LevelTO().powerCoreLevel, "LV [number]"));
  PopulateUtil::Activate(xpReleasedLabel_,
                         showsXp ? numbered("powercore-xpreleased", "amount",
                                            level->xpReleasedForFusion, "+[amount] XP")
                                 : "");

  // Cells for information skip FindState, so they carry none of the three marks even for a resting
  // or expired core.
  const State state = forInfo_ ? State::kFree : FindState();
  SetActiveIfExists(selected_, state == State::kSelected);
  SetActiveIfExists(fusionSelected_, state == State::kFusionSelected);
  SetActiveIfExists(cannotSelect_, state == State::kCannotSelect);
  if (button_) {
    // The fusion target has the state kSelected, which would leave it clickable, so it needs a
    // check of its own.
    button_->SetClickable(!forInfo_ && !choice_.isFusionTarget && state != State::kCannotSelect);
  }
  if (owner_) owner_->Populate(forInfo_ ? nullptr : core_.get());
  ShowTimes();
}

// The carrier's rest goes before the core's own time limit: while it lasts, the limited-time
// countdown is given null in place of the core.
void PowerCoreGridItem::ShowTimes() {
  const config::TroopUpgradePath* carrier = core_->AssignedTroopUpgradePath();
  const bool isResting = !forInfo_ && carrier && IsCarrierResting();
  SetActiveIfExists(countdown_, isResting);
  if (countdown_ && isResting) {
    // The countdown wants a point in time and not a duration: 90 seconds left at 12:00:00 give
    // 12:01:30.
    countdown_->SetTargetTime(Online().Context().Now() +
                              TimeRemainingForTroop(User().Troops(), carrier));
  }
  if (countdownLimitedTime_) {
    countdownLimitedTime_->SetTimerIfRequired(isResting ? nullptr : core_.get());
  }
}

REGISTER_COMPONENT(PowerCoreGridItem);

}  // namespace vorn
