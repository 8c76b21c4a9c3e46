/*
 * Fills the section from the building's template whenever it is populated. The slots of the
 * shuttles that the present level provides are summed, and the total serves both as the capacity
 * text and as the main value of the bar, with the next level's total beside it. The number of
 * squads comes from the user's squads and does not depend on the building.
 */
#include "screens/home/buildings/panel/canvas_ctx_shuttle.h"

#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/army/squads/player_squads.h"
#include "records/config/entity.h"
#include "screens/battle/setup/battle_shuttle_transition.h"
#include "session/session.h"
#include "sim/world/buildings/entity_building.h"
#include "ui/stats/simple_stat_bar_symbol.h"

namespace vorn {
namespace {

// Adds up the slots of the shuttles that a level provides: two with 10 and 15 slots give 25. Null
// entries are skipped, and a level without shuttles gives 0.
int32_t GetSquadSize(const config::BuildingTemplate& building) {
  int32_t size = 0;
  for (const config::ShuttleTemplate* shuttle : building.providesShuttles()) {
    if (shuttle) size += shuttle->numSlots;
  }
  return size;
}

}  // namespace

void CanvasCtxShuttle::Declare(Settings& settings) {
  CanvasContextBase::Declare(settings);
  settings.Require("capacityLabel", capacityLabel_);
  settings.Require("squadsLabel", squadsLabel_);
  settings.Require("squadSizeIncrease", squadSizeIncrease_);
  settings.Action("ChangeClicked", this, &CanvasCtxShuttle::ChangeClicked);
}

void CanvasCtxShuttle::Populate(TileEntity& entity) {
  CanvasContextBase::Populate(entity);
  const int32_t size = GetSquadSize(entity.Building()->Template());
  capacityLabel_->SetText(Lang::Tran("shuttle-ctx-capacity", {{"count", std::to_string(size)}},
                                     "Holds [count] Zarnites"));
  squadsLabel_->SetText(Lang::Tran("shuttle-ctx-squads",
                                   {{"count", std::to_string(User().Squads().GetSquadSlotCount())}},
                                   "[count] Squads"));

  const config::BuildingTemplate* next = entity.Building()->FindNextLevel();
  squadSizeIncrease_->SetTitle(Lang::Tran("shuttle-ctx-squads-size", "Squad size"));
  squadSizeIncrease_->SetValue(static_cast<float>(size));
  // At the top level there is no next template to measure, so the second value is hidden and not
  // set.
  squadSizeIncrease_->SetNextValueVisibility(next != nullptr);
  if (next) squadSizeIncrease_->SetSecondaryValue(static_cast<float>(GetSquadSize(*next)));
}

void CanvasCtxShuttle::ChangeClicked() {
  BattleShuttleTransition::Show({.showCombiner = false});
}

REGISTER_COMPONENT(CanvasCtxShuttle);

}  // namespace vorn
