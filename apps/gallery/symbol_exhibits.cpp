// Resources, prices, bars, counters and stats, and the dialogs about requirements.
#include "config/entities/levels.h"
#include "config/game_data.h"
#include "gallery/gallery.h"
#include "model/events/user_event_points.h"
#include "model/profile/player_info.h"
#include "model/requirements/predicate_cache.h"
#include "model/requirements/requirements.h"
#include "model/rewards/user_records.h"
#include "records/record.h"
#include "session/session.h"
#include "ui/bars/progress_bar_chunker.h"
#include "ui/costs/multi_cost_button.h"
#include "ui/counters/change_emphasis_label.h"
#include "ui/counters/countdown.h"
#include "ui/counters/limited_time_banner.h"
#include "ui/counters/number_ticker_label.h"
#include "ui/requirements/requirement_status_dialog.h"
#include "ui/requirements/requirement_symbol.h"
#include "ui/stats/stat_list.h"
#include "ui/symbols/faction_specific_component.h"
#include "ui/symbols/max_level_label.h"
#include "ui/symbols/resource_amount_symbol.h"
#include "ui/tooltips/tooltip_anchor.h"

namespace vorn {
namespace {

using config::ResourceType;

template <class T>
T& Named(const SceneObject& sample, std::string_view id) {
  // Returns the first match and throws if there is none, so a sample whose names have changed
  // stops the exhibit at once instead of handing on a null.
  for (T* each : sample.GetAllInChildren<T>()) {
    if (each->Object().name == id) return *each;
  }
  throw std::logic_error("The sample has no " + std::string(id));
}

void ShowResources(Gallery& gallery) {
  const SceneObject& sample = gallery.Show("samples/symbols/resources");
  User().resources.Set(ResourceType::Alloy, User().resources.GetCap(ResourceType::Alloy));
  User().resources.Set(ResourceType::Shard3Star, 3);
  User().EventPoints().SetPoints(2450);
  config::ChestReward chest;
  chest.chestId_id = "silver-crystal";
  chest.quantity = 2;
  // Ties the chest's id to the loaded data before the symbol gets the chest. The symbol is given a
  // pointer, and the chest stays in scope through both shots.
  veskel::Link(chest, Data().Root());
  Named<ResourceAmountSymbol>(sample, "chest").SetChest(&chest);

  using Use = MultiCostButton::ButtonUse;
  // With plain auto the lambda would return a button by value, and setting up a copy would leave
  // the sample as it was.
  const auto button = [&](const char* id) -> auto& {
    return Named<MultiCostButton>(sample, id);
  };
  const config::Resource gold{ResourceType::Gold, 1500}, alloy{ResourceType::Alloy, 400};
  for (const char* id : {"one", "off", "allowed"}) button(id).SetupCost(gold);
  button("off").SetButtonEnabled(Use::Regular, false);
  button("two").SetupCosts(std::array{gold, alloy});
  button("sale").SetupSale({ResourceType::Premium, 80}, {ResourceType::Premium, 120});
  button("skip").SetupCost({ResourceType::Premium, 12}, Use::Skip);
  // The braces are for the std::array, for the plain array inside it, and for each resource. Both
  // entries are of one resource, 7 and 10.
  button("cap").SetupCosts(
      std::array<config::Resource, 2>{{{ResourceType::Stones, 7}, {ResourceType::Stones, 10}}},
      Use::Cap);
  button("dear").SetupCost({ResourceType::Gold, 18'000});
  // Neither this button nor the next has a cost, so only the use tells them apart.
  button("free").SetupCosts({}, Use::Free);
  button("claim").SetupCosts({}, Use::Claim);
  Named<RequirementSymbol>(sample, "barred")
      .SetRequirements(
          Online().Context().Predicates().Create(Data().GetRequirementById("castle-level-3")));
  gallery.Shot("resources", 1);

  // Opened after the first shot, so that one shows the symbols uncovered.
  sample.GetInChildren<TooltipAnchor>()->ShowTooltip();
  gallery.Shot("full-and-tooltip", 2.5f);
}

void ShowCounters(Gallery& gallery) {
  using namespace std::chrono_literals;
  User().SetName("Ada");
  User().SetNameId(42);
  const SceneObject& sample = gallery.Show("samples/symbols/counters");
  Named<ProgressBarChunker>(sample, "chunks").Setup(2, 5);

  // One reading of the clock for all targets keeps their distances exact. They cover several
  // magnitudes: 81 seconds are 1 minute and 21 seconds, 51 hours and 5 minutes are 2 days, 3 hours
  // and 5 minutes.
  const DateTime now = Online().Context().Now();
  Named<Countdown>(sample, "soon").SetTargetTime(now + 81s);
  Named<Countdown>(sample, "later").SetTargetTime(now + 51h + 5min);
  Named<Countdown>(sample, "exact").SetTargetTime(now + 3h + 5min + 20s);
  Named<LimitedTimeBanner>(sample, "limited").SetTimerDynamic(now + 26h + 5min);
  User().Records().shieldExpiryTime = now + 150min;

  for (const auto& [id, value] : {std::pair{"weak", 150}, {"strong", 1400}}) {
    auto& ticker = Named<NumberTickerLabel>(sample, id);
    ticker.SetDesiredValue(1000);
    // 900 is set at once as the starting point, and only the second value is animated. With 1000
    // desired, weak falls from 900 to 150 and strong climbs past the mark to 1400.
    ticker.SetValue(900, Animated::kNo);
    ticker.SetValue(value, Animated::kYes);
  }
  Named<ChangeEmphasisLabel>(sample, "emphasis").SetValue(12, Animated::kYes);
  Named<MaxLevelLabel>(sample, "level").SetLevel(3);
  // The maximum comes first, so that level 5 is already the top when it is set.
  Named<MaxLevelLabel>(sample, "topLevel").SetMax(5);
  Named<MaxLevelLabel>(sample, "topLevel").SetLevel(5);
  Named<FactionSpecificComponent>(sample, "rival").SetForFaction(Factions::Vorthane);
  gallery.Shot("counters", 1.2f);
}

void ShowStats(Gallery& gallery) {
  const SceneObject& sample = gallery.Show("samples/symbols/stats");
  const auto list = [&](const char* id) -> auto& {
    return Named<StatList>(sample, id);
  };
  list("newBuilding").PopulateStats(Data().GetBuildingById("gold-mine-1"));
  list("troopUpgrade").PopulateUpgradeStats(Data().GetTroopById("lum-vanguard-1"));
  // The highest level has no next one, so this is an upgrade list with nothing to upgrade to.
  list("topLevel").PopulateUpgradeStats(FindMaxLevel(Data(), Data().GetBuildingById("vault-1")));
  list("troopBars")
      .PopulateUpgradeStats(Data().GetTroopById("lum-beacon-2"), StatList::Which::kAll,
                            {.substatDisplay = EntityStatSettings::SubstatDisplay::kToolTip});
  list("towerBars").PopulateStats(Data().GetBuildingById("mortar-2"));
  gallery.Shot("stats");

  for (auto* anchor : sample.GetAllInChildren<CustomTextTooltipAnchor>()) anchor->ShowTooltip();
  gallery.Shot("stats-tooltip");
}

const Exhibit kSymbols("symbols", [](Gallery& gallery) {
  for (const auto show : {ShowResources, ShowCounters, ShowStats}) {
    show(gallery);
    gallery.Clear();
  }
});

const Exhibit kRequirements("requirements", [](Gallery& gallery) {
  const auto shoot = [&](const std::string& name) {
    gallery.Shot(name);
    gallery.Clear();
  };
  // Emptying the resource first makes sure that the price can't be met, whatever the player had:
  // 900 gold are asked for and 0 are there. Act then has to deal with the lack, and that is what
  // gets shot.
  const auto pay = [](ResourceType type, int32_t amount) {
    User().resources.Set(type, 0);
    Requirements::Act(config::Resource{type, amount}, {User()}, {});
  };
  pay(ResourceType::Gold, 900);
  shoot("gold");
  pay(ResourceType::Alloy, 900'000);
  shoot("storage");
  // The lack is the same one stone both times. Only the number of free refills changes, and the
  // shot's name follows it: fuel at 0, fuel-free at 3.
  for (const int32_t freeRefills : {0, 3}) {
    User().profileExtra.freeBattleStoneTopups = freeRefills;
    pay(ResourceType::Stones, 1);
    shoot(freeRefills > 0 ? "fuel-free" : "fuel");
  }
  Requirements::Act(Data().GetRequirementById("castle-level-3"), {}, {User()}, {});
  shoot("castle");

  // Set on this side only, and before the list below asks about the tutorial.
  User().Info().SetSwitch("tutorialfinished", true, /*sendToServer=*/false);
  RequirementStatusDialog::Show(
      std::array<std::string, 3>{"tutorial-done", "castle-level-3", "player-level-4"});
  shoot("status");
});

}  // namespace
}  // namespace vorn
