// What a battle has cost the player, on his base or for want of room in his stores.
#include <algorithm>
#include <vector>

#include "engine/templates/component_class.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "model/rewards/user_records.h"
#include "screens/battle/log/battle_log_item.h"
#include "screens/battle/results/battle_result_info.h"
#include "screens/shop/rewards/too_much.h"
#include "session/session.h"
#include "sim/battle/battle_director.h"
#include "ui/symbols/resource_amount_symbol.h"
#include "ui/tables/qv_ui_grid.h"

namespace vorn {

// What the player's base has lost. Hidden where he wasn't robbed.
class BattleResultInfoResources : public BattleResultInfo {
 public:
  void Declare(Settings& settings) override {
    BattleResultInfo::Declare(settings);
    settings.Add("resourceSymbols", resourceSymbols_);
  }

 private:
  void Setup(const BattleDirector& director) override {
    bool wasRobbed = false;
    for (ResourceAmountSymbol* symbol : resourceSymbols_) {
      const int32_t stolen = director.StolenResources().Get(symbol->Type());
      symbol->Object().SetActive(stolen > 0);
      symbol->SetAmount(-stolen);
      wasRobbed |= stolen > 0;
    }
    Object().SetActive(wasRobbed && director.UserOnDefense());
  }

  std::vector<Handle<ResourceAmountSymbol>> resourceSymbols_;
};
REGISTER_COMPONENT(BattleResultInfoResources);

// The caption over the loot, for an attacker who has brought home more than his stores hold.
class BattleResultInfoFullStores : public BattleResultInfo {
 private:
  void Setup(const BattleDirector& director) override {
    const auto filledItsStore = [](const config::Resource& stolen) {
      return stolen.amount > 0 && IsTooMuch({stolen.type, 1});
    };
    if (HasUserJustFought(director) &&
        std::ranges::any_of(director.StolenResources().List(), filledItsStore)) {
      Object().Get<Label>()->SetKey("battle-result-stores-full");
    }
  }
};
REGISTER_COMPONENT(BattleResultInfoFullStores);

// The attacks on the player before the latest one, newest first. Hidden without any.
class BattleResultInfoRecentDefences : public BattleResultInfo {
 public:
  void Declare(Settings& settings) override {
    BattleResultInfo::Declare(settings);
    settings.Require("recentDefencesGrid", recentDefencesGrid_);
    settings.Add("maxRecentDefencesToShow", maxRecentDefencesToShow_);
  }

 private:
  void Setup(const BattleDirector& director) override {
    std::vector<const model::BattleResultTO*> earlier;
    const auto& defences = User().Records().recentDefences;
    for (size_t age = 1; age < defences.size() && std::ssize(earlier) < maxRecentDefencesToShow_;
         ++age) {
      earlier.push_back(&defences[defences.size() - 1 - age]);
    }
    Object().SetActive(director.UserOnDefense() && !earlier.empty());
    recentDefencesGrid_->Populate(earlier,
                                  [](BattleLogItem& cell, const model::BattleResultTO* defence) {
                                    cell.Populate(*defence, /*isAttack=*/false);
                                  });
  }

  Handle<QVUIGrid> recentDefencesGrid_;  // its cells have a BattleLogItem
  int32_t maxRecentDefencesToShow_ = 3;
};
REGISTER_COMPONENT(BattleResultInfoRecentDefences);

}  // namespace vorn
