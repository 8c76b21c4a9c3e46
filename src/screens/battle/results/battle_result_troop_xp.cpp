// What a battle has taught the player's troops.
#include <algorithm>
#include <string>
#include <vector>

#include "config/entities/levels.h"
#include "config/game_data.h"
#include "engine/templates/component_class.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/army/troops/player_troops.h"
#include "model/army/troops/return_times.h"
#include "records/config/entity.h"
#include "screens/army/troops/troop_xp_gain.h"
#include "screens/battle/results/battle_result_info.h"
#include "session/session.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/setups/results/battle_result.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/world/tile_world.h"
#include "ui/counters/countdown.h"
#include "ui/labels/populate_util.h"
#include "ui/tables/qv_ui_grid.h"

namespace vorn {
namespace {

// All that were deployed, also when the battle taught them nothing. But for troops that a level
// has lent: they are gone.
std::vector<model::TroopExperienceEarnedTO> GetExperienceEarned(TileWorld& world) {
  const model::BattleResultTO result = world.Setup().PopulateToBattleResult(world);
  if (!result.troopsExperienceEarned.empty()) return result.troopsExperienceEarned;
  std::vector<model::TroopExperienceEarnedTO> earned;
  if (!world.Setup().CanGiveXP()) return earned;
  for (const std::string_view id : GetDeployedTroopIds(result)) {
    earned.emplace_back().troopId = id;
  }
  return earned;
}

// Else it is at the top, or waits for a better weapon.
bool CanLearn(const model::TroopExperienceEarnedTO& earned) {
  const config::TroopTemplate* next = GetNextLevel(Data(), Data().GetTroopById(earned.troopId));
  return next && !next->troopStage;
}

// A power core may have taught some more than the others.
std::string DescribeGain(const std::vector<model::TroopExperienceEarnedTO>& earned) {
  const auto [least, most] =
      std::ranges::minmax(earned, {}, &model::TroopExperienceEarnedTO::xpEarned);
  if (most.xpEarned == 0) return {};
  return Lang::Tran(least.xpEarned == most.xpEarned ? "result-xp-gain" : "result-xp-gain-most",
                    {{"xp", AddCommasToNumber(most.xpEarned)}}, "Gained [xp] XP");
}

}  // namespace

// What the player's troops have learnt, and for how long they rest now. Hidden for the battles of
// others and for old ones.
class BattleResultInfoTroopXP : public BattleResultInfo {
 public:
  void Declare(Settings& settings) override {
    BattleResultInfo::Declare(settings);
    settings.Require("troopExperienceGrid", troopExperienceGrid_);
    settings.Add("xpLabel", xpLabel_);
  }

 private:
  void Setup(const BattleDirector& director) override {
    std::vector<model::TroopExperienceEarnedTO> earned;
    if (HasUserJustFought(director)) earned = GetExperienceEarned(director.World());
    Object().SetActive(!earned.empty());
    if (earned.empty()) return;
    const bool canLearn = std::ranges::any_of(earned, CanLearn);
    PopulateUtil::Activate(xpLabel_, canLearn ? DescribeGain(earned) : std::string());
    troopExperienceGrid_->Populate(
        earned, [this](TroopXpGain& cell, const model::TroopExperienceEarnedTO& troop) {
          cell.Setup(troop);
          auto* rest = cell.Object().GetInChildren<Countdown>(Inactive::kInclude);
          if (rest) ShowRestTime(*rest, Data().GetTroopById(troop.troopId));
        });
  }

  void ShowRestTime(Countdown& rest, const config::TroopTemplate* troop) {
    const PlayerTroops& troops = User().Troops();
    const bool rests = troop && !CanTroopBeUsed(troops, troop->troopUpgradePath());
    rest.Object().SetActive(rests);
    if (!rests) return;
    rest.SetTargetTime(EndTimeForTroop(troops, *troop));
    Listen(rest.finished, [&rest] { rest.Object().SetActive(false); });
  }

  Handle<QVUIGrid> troopExperienceGrid_;
  Handle<Label> xpLabel_;
};
REGISTER_COMPONENT(BattleResultInfoTroopXP);

}  // namespace vorn
