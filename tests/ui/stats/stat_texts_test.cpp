#include "ui/stats/stat_texts.h"

#include <gtest/gtest.h>

#include "records/support/text_records.h"
#include "session/support/session_scene.h"
#include "ui/stats/stat_descriptions.h"

namespace vorn {
namespace {

config::EntityStat StatOf(std::string_view text) {
  return FromText<config::EntityStat>(text);
}

TEST(StatTexts, Values) {
  const SessionScene scene;
  const std::pair<const char*, const char*> kCases[] = {
      {"value: 1200", "1,200"},
      {"value: 15 maxValue: 30", "15 - 30"},
      {"value: 15 maxValue: 15", "15"},
      {"value: 2.5 type: EntityStatType_Seconds", "2.50 s"},
      {"value: 3 effectModification: EffectModificationType_Increased", "[00FF00]3[-]"},
      {"value: 3 effectModification: EffectModificationType_Decreased", "[FF0000]3[-]"},
      {"value: 3 textValue: 'stats-att-melee'", "Melee"},
      {"value: -1 textValue: 'stats-att-melee'", "stats-att-melee"},
  };
  for (const auto& [stat, text] : kCases) EXPECT_EQ(GetLocalisedValue(StatOf(stat)), text);
  EXPECT_EQ(GetLocalisedValue(StatOf("value: 2.5"), {.round = true}), "2");
}

TEST(StatTexts, Differences) {
  const struct {
    const char *stat, *next, *text;
  } kCases[] = {
      {"value: 10", "value: 12", "10 [F9D385]+2[-]"},
      {"value: 10", "value: 10", "10"},
      {"value: 10", "value: 8", "10 [FF0000]-2[-]"},
      {"value: 10", "value: 8 lessIsBetter: true", "10 [F9D385]-2[-]"},
      {"value: 10 maxValue: 20", "value: 12 maxValue: 24", "10 - 20 [F9D385]+3[-]"},
  };
  for (const auto& each : kCases) {
    const config::EntityStat stat = StatOf(each.stat), next = StatOf(each.next);
    EXPECT_EQ(GenerateDiffValueString(&stat, &next), each.text);
  }
}

TEST(StatTexts, SubStats) {
  const SessionScene scene;
  const config::EntityStat stat = StatOf(R"(name: "stat-damage" value: 1
      subStats { name: "stat-range" value: 2 } subStats { name: "stat-speed" value: 3 })");
  const config::EntityStat next =
      StatOf(R"(name: "stat-damage" value: 5 subStats { name: "stat-speed" value: 3 })");

  EXPECT_EQ(GetTooltipString(&stat, nullptr), "Damage: 1\nRange: 2\nSpeed: 3");
  EXPECT_EQ(GetTooltipString(&stat, &next), "Damage: 1 [F9D385]+4[-]\nSpeed: 3");
  EXPECT_EQ(GetTooltipString(&stat.subStats[0], nullptr), "");
  EXPECT_EQ(GetChangedStatNames({stat}, {next, next.subStats[0], StatOf("name: 'new'")}),
            (std::vector<std::string>{"stat-damage", "new"}));
}

TEST(StatDescriptions, OnlyDamageGrowsWithTheMultiplier) {
  const SessionScene scene;
  auto value = FromText<config::StatValueTemplate>("value: 2.5 unit: StatUnit_Percent");
  EXPECT_EQ(TranValue(value), "2.5%");
  EXPECT_EQ(GetTechniqueStatDisplayValue(value, 3), "2.50");
  value.isDamage = true;
  EXPECT_EQ(GetTechniqueStatDisplayValue(value, 3), "7.5");
  EXPECT_EQ(GetTechniqueStatDisplayValue(value, 35), "88");
}

TEST(StatDescriptions, TheFirstFigureOfATechniqueHasTwoMarks) {
  const SessionScene scene;
  const auto level = FromText<config::TechniqueLevelTemplate>(
      "statValues { value: 40 isDamage: true } statValues { value: 7 }");
  config::TechniqueTemplate technique;
  technique.description = Client::Instance().translator.MakeTemporaryTran(
      "figures", "[StatValue] [StatValue1] [StatValue2]");
  EXPECT_EQ(TranslateDescription(technique, &level, 3), "120 120 7");
  EXPECT_EQ(TranslateDescription(technique, nullptr, 3), "");
}

TEST(StatDescriptions, NoMarkIsLeftInThoseOfTheDemo) {
  const SessionScene scene;
  for (const auto& technique : Data().techniques) {
    for (const auto& level : technique->techniqueLevels) {
      EXPECT_EQ(TranslateDescription(*technique, &level, 1, "vorthane").find('['),
                std::string::npos);
    }
  }
  for (const config::PowerCoreTemplate& core : Data().powerCores) {
    for (const auto& level : core.upgradeLevels) {
      EXPECT_EQ(TranslateDescription(&core, &level).find('['), std::string::npos);
    }
  }
}

}  // namespace
}  // namespace vorn
