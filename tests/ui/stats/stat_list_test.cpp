#include "ui/stats/stat_list.h"

#include <gtest/gtest.h>

#include "engine/widgets/text/label.h"
#include "ui/bars/bar_symbol.h"
#include "ui/stats/stat_bar_symbol.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

constexpr char kHutLevels[] = R"(
  buildingUpgradePaths { id: "hut" }
  buildings { id: "hut-1" buildingUpgradePath_id: "hut" resourceStorageAmount: 50 base_entity { level: 1 hp: 1000 } }
  buildings { id: "hut-2" buildingUpgradePath_id: "hut" resourceStorageAmount: 50 base_entity { level: 2 hp: 1500 } }
  buildings { id: "hut-3" buildingUpgradePath_id: "hut" resourceStorageAmount: 80 base_entity { level: 3 hp: 2000 } })";

std::vector<std::string> LinesOf(const StatList& list) {
  std::vector<std::string> lines;
  for (const StatRow* row : list.Rows()) {
    std::string& line = lines.emplace_back();
    for (const Label* label : row->Object().GetAllInChildren<Label>()) line += label->Text() + "|";
  }
  return lines;
}

TEST(StatList, RowsFollowTheLevelThatIsShown) {
  UiScene scene({.moreConfig = kHutLevels});
  auto& list = *scene.Show(R"(<use template="ui/parts/stat_list"/>)").Get<StatList>();

  list.PopulateStats(Data().GetBuildingById("hut-1"));
  EXPECT_EQ(LinesOf(list), (std::vector<std::string>{"Health|0|1,000|", "Storage|0|50|"}));
  list.PopulateUpgradeStats(Data().GetBuildingById("hut-1"), StatList::Which::kChangesOnly);
  EXPECT_EQ(LinesOf(list), (std::vector<std::string>{"Health|1,000|1,500|"}));
  list.PopulateUpgradeStats(Data().GetBuildingById("hut-3"));
  EXPECT_EQ(LinesOf(list), (std::vector<std::string>{"Health|2,000|", "Storage|80|"}));
  list.PopulateUpgradeStats(nullptr);
  EXPECT_EQ(LinesOf(list), std::vector<std::string>());
}

TEST(StatList, BarsGrowToTheNextLevel) {
  UiScene scene({.moreConfig = kHutLevels});
  SceneObject& object =
      scene.Show(R"(<use template="ui/parts/stat_list" rowTemplate="ui/parts/stat_bar"/>)");
  object.Get<StatList>()->PopulateUpgradeStats(Data().GetBuildingById("hut-1"));
  const BarSymbol& bar = scene.Get<BarSymbol>("bar");
  EXPECT_EQ(scene.TextOf("valueLabel"), "1,000 [F9D385]+500[-]");
  EXPECT_EQ(bar.Value() / bar.Cap(), 0.5f);
  object.GetInChildren<StatBarSymbol>()->AnimateToNextStat();
  scene.RunSeconds(1);
  EXPECT_EQ(bar.Value() / bar.Cap(), 0.75f);
}

TEST(StatList, EveryStatOfTheDemoHasItsTextAndItsIcon) {
  UiScene scene;
  const auto check = [](const config::EntityTemplate& level) {
    for (const config::EntityStat& stat : GenerateStats(Online().Context(), &level)) {
      EXPECT_TRUE(Lang::HasTran(stat.name)) << stat.name;
      EXPECT_TRUE(stat.icon() || Data().GetMavelAssetById("icon-" + stat.name)) << stat.name;
    }
  };
  std::ranges::for_each(Data().buildings, check);
  std::ranges::for_each(Data().troops, check);
  std::ranges::for_each(Data().combinerLevelTemplates, check);
}

}  // namespace
}  // namespace vorn
