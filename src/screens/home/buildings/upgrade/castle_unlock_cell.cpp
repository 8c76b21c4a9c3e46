/*
 * Builds the list of what a castle level opens up and draws each entry of it. PopulateGrid
 * compares two neighbouring castle levels, taking the buildings on sale into account, and hands
 * the resulting unlocks to the grid, which fills a cell with each through Populate.
 */
#include "screens/home/buildings/upgrade/castle_unlock_cell.h"

#include "config/entities/names.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/profile/player_env.h"
#include "model/shop/shop_config_utils.h"
#include "records/config/entity.h"
#include "screens/shared/portraits/portrait_panel_symbol.h"
#include "session/session.h"
#include "sim/home/home_base.h"
#include "sim/world/space/castle_unlocks.h"
#include "ui/labels/populate_util.h"
#include "ui/tables/qv_ui_grid.h"

namespace vorn {

void CastleUnlockCell::PopulateGrid(QVUIGrid& grid, int32_t castleLevel) {
  const auto onSale = ShopConfigUtils::GetBuildingsOnSale(Online().Context());
  // The caller passes the level to be reached, and the step starts one below it: 6 asks what
  // changes between castle levels 5 and 6.
  auto unlocks =
      FindBuildingsUnlocked(*FindHomeTileWorld(User()), onSale, castleLevel - 1, castleLevel);
  grid.Populate(unlocks, &CastleUnlockCell::Populate);
}

void CastleUnlockCell::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("extraCount", extraCount_);
  settings.Require("newLevel", newLevel_);
  settings.Require("unlockName", unlockName_);
  settings.Require("newTag", newTag_);
  settings.Require("portrait", portrait_);
}

void CastleUnlockCell::Populate(const BuildingCastleUnlock& unlock) {
  // An added count of 3 reads "+3"; zero or less passes an empty text instead.
  PopulateUtil::Activate(extraCount_,
                         unlock.addCount > 0 ? "+" + AddCommasToNumber(unlock.addCount) : "");
  newTag_->SetActive(unlock.isNew);
  newLevel_->Object().SetActive(unlock.changedLevel);
  // The portrait, the level text and the name are all read from the building, so an unlock without
  // one ends here, with its count and tags already set.
  if (!unlock.building) return;

  portrait_->SetTemplate(*unlock.building, {.force3d = true});
  newLevel_->SetText(Lang::Tran("castle-unlock-building-level",
                                {{"level", std::to_string(unlock.building->level)}},
                                "Level [level]"));
  unlockName_->SetText(GetName(GetQueryEnv(User()), unlock.building));
}

REGISTER_COMPONENT(CastleUnlockCell);

}  // namespace vorn
