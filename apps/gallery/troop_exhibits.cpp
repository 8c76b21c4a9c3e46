// The choice of a troop, for the squad with one of each kind and for other purposes, and what
// shortens a wait.
#include <array>

#include "config/game_data.h"
#include "engine/assets/assets.h"
#include "engine/templates/object_template.h"
#include "engine/widgets/widget.h"
#include "gallery/gallery.h"
#include "model/army/power_cores/power_core.h"
#include "model/army/troops/player_troops.h"
#include "model/army/troops/troop_upgrades.h"
#include "model/profile/player_info.h"
#include "records/config/reward.h"
#include "screens/army/troops/outposts/outpost_troop_selector_dialog.h"
#include "screens/army/troops/page/troop_locked_dialog.h"
#include "screens/army/troops/page/unlock_troop_dialog.h"
#include "screens/army/troops/selector/troop_selector_dialog.h"
#include "screens/army/troops/selector/troop_selector_grid.h"
#include "screens/army/troops/selector/troop_selector_grid_item.h"
#include "screens/army/troops/waiting/skip_troop_return_time_dialog.h"
#include "screens/army/troops/waiting/skip_troop_upgrade_dialog.h"
#include "screens/army/workshop/upgraded_troop_dialog.h"
#include "screens/shop/rewards/consolidated_reward_dialog.h"
#include "session/session.h"

namespace vorn {
namespace {

// Goes by way of a battle's result, which says that the troop was used just now, so its whole
// return time still lies ahead.
void Rest(const std::string& troopId) {
  model::BattleResultTO battle;
  battle.troopLastUsedTimes.push_back({.troopId = troopId, .lastUsedTime = Online().NowMs()});
  User().Troops().AddReturnTimes(battle);
}

const Exhibit kTroops("troops", [](Gallery& gallery) {
  const auto troop = [](std::string_view id) { return Data().GetTroopById(id); };
  User().Info().SetSwitch("tutorialfinished", true, /*sendToServer=*/false);
  User().Troops().SetNewTroops(
      std::array{troop("lum-vanguard-2"), troop("lum-beacon-1"), troop("lum-courier-2"),
                 troop("lum-mender-4"), troop("lum-kestrel-1"), troop("lum-rampart-1")},
      /*ensureFaction=*/false, /*techniqueLevel=*/1);
  User().Troops().AutoUnlockSlots();
  // This upgrade and the rest below put two of the six troops in a waiting state. The selector
  // then has them among free ones, and the dialogs about skipping further down are about these
  // same two.
  StartUpgradeTroopStage(User(), *troop("lum-vanguard-2"), 0, Online().Context().Now());
  Rest("lum-courier-2");

  // The handlers here and below do nothing, for nobody chooses in an exhibit.
  TroopSelectorDialog::ShowForBattleTroopSelector([](const auto*) {}, troop("lum-kestrel-1"),
                                                  {troop("lum-beacon-1")}, true, nullptr);
  gallery.Shot("for-squad");
  // This selector is kept in a cache, so it is dropped apart from Clear.
  TroopSelectorDialog::KillCachedDialog();
  gallery.Clear();

  TroopSelectorDialog::Show({.dialogDescriptionId = "troopgrid-researchlab-description",
                             .useUpgradeRooster = true,
                             .onGetMore = [](const auto*) {}},
                            [](const auto*) {});
  gallery.Shot("with-more-to-get");
  gallery.Clear();
  // The core is made on the spot and isn't added to the player's own.
  TroopSelectorDialog::ShowForPowerCores(std::make_shared<PowerCore>(Data(), "whetstone", 1), {});
  gallery.Shot("nobody-for-a-core");
  gallery.Clear();

  // As a crystal tells what is in it.
  SceneObject& shown = gallery.Show("ui/army/troops/row");
  shown.Get<Widget>()->SetSize(1000, 208);
  // Each cell gets the next index, 0 to 2. The troop lum-prism-1 isn't among the six given to the
  // player above, so markOwned has both cases to tell apart.
  int32_t place = 0;
  for (const char* id : {"lum-courier-2", "lum-prism-1", "lum-rampart-1"}) {
    shown.Get<TroopSelectorGridSection>()
        ->GetItem(Service<Assets>().Load<ObjectTemplate>("ui/army/troops/cell"), place++)
        .Setup(troop(id), {.forDisplayOnly = true, .markOwned = true}, {});
  }
  gallery.Shot("for-display");
  gallery.Clear();

  // Relies on Rest above, which gave this troop a wait to shorten.
  SkipTroopReturnTimeDialog::Show(*troop("lum-courier-2"));
  gallery.Shot("resting", 1);
  gallery.Clear();
  // Relies on the upgrade started above.
  SkipTroopUpgradeDialog::Show(*troop("lum-vanguard-2"));
  gallery.Shot("in-workshop", 1);
  gallery.Clear();
  // The reason is handed in and not worked out here from the troop's state: this is the troop
  // whose upgrade was started above.
  TroopLockedDialog::Show(*troop("lum-vanguard-2"), TroopLockedDialog::Reason::kUsedElsewhere);
  gallery.Shot("used-elsewhere", 1);
  gallery.Clear();

  // ---- To these no button of this game leads ----
  UnlockTroopDialog::Show("lum-kestrel-1");
  gallery.Shot("unlocked", 1);
  gallery.Clear();
  UpgradedTroopDialog::ShowForTroop(*troop("lum-mender-4"));
  gallery.Shot("upgraded", 1);
  gallery.Clear();
  OutpostTroopSelectorDialog::Show(0, [](const auto*) {});
  gallery.Shot("for-outpost", 1);
  gallery.Clear();

  // The dialog is given its address, so it has to outlast both shots.
  config::CurrencyReward gold;
  gold.resource = config::Resource{config::ResourceType::Gold, 1500};
  ConsolidatedRewardDialog::Show({{.baseReward = &gold},
                                  {.troopXp = {.troopId = "lum-beacon-1", .xpEarned = 40}},
                                  {.troopXp = {.troopId = "lum-mender-4", .xpEarned = 25}}});
  // Both shots are of one dialog with no input between them: it is seen after 1 second and again
  // after 2 more.
  gallery.Shot("gains", 1);
  gallery.Shot("gains-of-troop", 2);
});

}  // namespace
}  // namespace vorn
