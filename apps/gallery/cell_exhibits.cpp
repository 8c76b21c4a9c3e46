// Cells that several screens list: what an offer holds, and power cores in all their states.
#include <array>

#include "config/game_data.h"
#include "gallery/gallery.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/offers/bundle_contents.h"
#include "records/record.h"
#include "screens/army/power_cores/power_core_grid_item.h"
#include "screens/shop/offers/bundle_item.h"
#include "session/session.h"
#include "ui/tables/qv_ui_grid.h"

namespace vorn {
namespace {

const Exhibit kOffers("offers", [](Gallery& gallery) {
  const auto* bundle = Data().GetInAppPurchaseBundleById("market-basket");
  // Fills the first grid of the sample with one cell for each distinct item and its count.
  gallery.Show("samples/offers/contents")
      .GetInChildren<QVUIGrid>()
      ->Populate(MakeDistinctItems(*bundle),
                 [](BundleItem& item, const ItemCounts& entry) { item.Setup(entry); });
  gallery.Shot("contents");
});

void GiveCores(const std::string& kind, std::vector<std::string> ids) {
  config::PowerCoreReward reward;
  reward.powerCoreTemplate_id = kind;
  // Has to stay above the move, which leaves ids without its contents; the quantity must match the
  // ids.
  reward.quantity = ids.size();
  reward.powerCoreIds = std::move(ids);
  veskel::Link(reward, Data().Root());
  User().PowerCores().AddCore(reward);
}

const Exhibit kPowerCores("power_cores", [](Gallery& gallery) {
  // The ids name the states that the cells below are to show, so they must match the ones compared
  // there.
  GiveCores("whetstone", {"free", "chosen", "carried"});
  GiveCores("red-thirst", {"target", "picked", "spent"});
  PlayerPowerCores& owned = User().PowerCores();
  // This state comes from the model and not from a flag of the cell, and the core must have been
  // given before.
  owned.AssignCoreToTroop("carried", "lum-vanguard");

  const auto grids = gallery.Show("samples/power_cores").GetAllInChildren<QVUIGrid>();
  // The grids go by their order in the sample, which needs at least two.
  grids[0]->Populate(owned.Cores(),
                     [](PowerCoreGridItem& cell, const std::shared_ptr<PowerCore>& core) {
                       const std::string& id = core->Id();
                       // So chosen is only selected, picked is selected and fusing, target is
                       // fusing and the target, spent is only fusing, and free has no flag.
                       cell.Populate(core, {.isSelected = id == "chosen" || id == "picked",
                                            .isFusing = core->Template()->id == "red-thirst",
                                            .isFusionTarget = id == "target"});
                     });
  grids[1]->Populate(
      std::array{"mentor", "second-chance"}, [](PowerCoreGridItem& cell, const std::string& kind) {
        // These cores are made for the cell alone and the player doesn't own them. Only mentor
        // sets the last argument, so both of its values are on show.
        cell.PopulateForInfo(std::make_shared<PowerCore>(Data(), kind, 1), kind == "mentor");
      });
  gallery.Shot("cells");
});

}  // namespace
}  // namespace vorn
