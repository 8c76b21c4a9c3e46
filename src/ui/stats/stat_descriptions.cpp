/*
 * Writes configured figures as text and puts them into translated descriptions. For techniques and
 * power cores, NumberFigures writes each value of a level under its numbered mark, and MarksOf
 * hands these to Lang as replacements. Techniques first scale their damage by a multiplier, which
 * comes from the troop, the combiner or the caller. A battle boost has a single figure, which
 * comes ready from GetStatText.
 */
#include "ui/stats/stat_descriptions.h"

#include <map>
#include <vector>

#include "config/entities/techniques.h"
#include "config/entities/troops.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/army/power_cores/power_core_rules.h"
#include "records/config/combat.h"
#include "records/config/entity.h"
#include "records/config/game.h"

namespace vorn {
namespace {

constexpr std::string_view kStatValue = "StatValue";

using Figures = std::map<std::string, std::string>;  // by their marks

// The marks count from 1 and the list from 0, so the values 5 and 10 go under StatValue1 and
// StatValue2. The caller's `write` decides on scaling and decimals.
template <class Write>
Figures NumberFigures(const std::vector<config::StatValueTemplate>& values, Write write) {
  Figures figures;
  for (size_t i = 0; i < values.size(); ++i) {
    figures[std::string(kStatValue) + std::to_string(i + 1)] = write(values[i]);
  }
  return figures;
}

// The marks come in the map's order of text, where StatValue10 stands before StatValue2.
std::vector<Replacement> MarksOf(const Figures& figures) {
  std::vector<Replacement> marks;
  for (const auto& [name, text] : figures) marks.push_back({name, text});
  return marks;
}

}  // namespace

// The number comes already formatted; the unit only picks the words around it. A new unit needs a
// case here, or its figures become the empty text at the end.
std::string TranValue(std::string_view number, config::StatUnit unit) {
  const auto tran = [&](std::string_view key, std::string_view fallback) {
    return Lang::Tran(key, {{"Value", number}}, fallback);
  };
  switch (unit) {
    case config::StatUnit::None:
      return tran("stat-value", "[Value]");
    case config::StatUnit::Seconds:
      return tran("stat-value-seconds", "[Value] sec");
    case config::StatUnit::Damage:
      return tran("stat-value-damage", "[Value] dmg");
    case config::StatUnit::Healing:
      return tran("stat-value-healing", "heal [Value]");
    case config::StatUnit::Percent:
      return tran("stat-value-percent", "[Value]%");
  }
  return {};
}

std::string TranValue(const config::StatValueTemplate& value) {
  return TranValue(GetStatDisplayValue(value), value.unit);
}

// The limit itself belongs to the upper side: 19.5 gets one decimal, 20 gets none.
std::string GetStatDisplayValue(const config::StatValueTemplate& value) {
  return AddCommasToFloat(value.value, value.value < 20 ? 1 : 0);
}

std::string GetTechniqueStatDisplayValue(const config::StatValueTemplate& value,
                                         float damageMultiplier) {
  // The decimals follow the scaled figure, not the configured one. Damage of 2 with a multiplier
  // of 1.5 is 3 and gets one decimal, while an unscaled 2 gets two. Values that are not damage
  // ignore the multiplier.
  const float shown = value.isDamage ? value.value * damageMultiplier : value.value;
  return AddCommasToFloat(shown, shown < 3 ? 2 : shown < 80 ? 1 : 0);
}

std::string TranslateDescription(const ModelContext& context,
                                 const config::TechniqueTemplate& technique,
                                 const config::TechniqueLevelTemplate* level,
                                 const config::TroopTemplate& troop) {
  // A troop without a faction passes an empty id, which leads to the plain translation below.
  const config::FactionConfig* faction = GetTroopFaction(&troop);
  return TranslateDescription(technique, level, DamageMultiplier(context, troop, &technique),
                              faction ? faction->id : "");
}

std::string TranslateDescription(const config::TechniqueTemplate& technique,
                                 const config::TechniqueLevelTemplate* level,
                                 float damageMultiplier, std::string_view factionId) {
  if (!level) return {};
  const auto write = [&](const config::StatValueTemplate& value) {
    return GetTechniqueStatDisplayValue(value, damageMultiplier);
  };
  Figures figures = NumberFigures(level->statValues, write);
  // The first figure also goes under the mark without a number, for descriptions that use that
  // form. The test is needed because front() on an empty list is undefined.
  if (!figures.empty()) figures[std::string(kStatValue)] = write(level->statValues.front());
  return factionId.empty()
             ? Lang::Tran(technique.description, MarksOf(figures))
             : Lang::TranForFaction(technique.description, factionId, MarksOf(figures));
}

// Takes the technique's figures from its level 1 whatever the combiner's level; only the
// combiner's multiplier changes the text, and only for damage.
std::string TranslateDescriptionForCombiner(const config::TechniqueTemplate& technique,
                                            const config::CombinerLevelTemplate* combiner) {
  if (!combiner) return {};
  return TranslateDescription(technique, GetTechniqueLevelTemplate(&technique, 1),
                              combiner->damageMultiplier);
}

std::string TranslateDescription(const config::PowerCoreTemplate* core,
                                 const config::PowerCoreLevel* level) {
  if (!core || !level) return {};
  // Uses the plain format, so no multiplier touches a power core's figures.
  const Figures figures = NumberFigures(level->statValues, GetStatDisplayValue);
  return Lang::Tran(core->description, MarksOf(figures), "", /*allowFactionLookup=*/false);
}

std::string TranslateDescription(const config::BattleBoost* boost,
                                 const config::BoostLevelTemplate* level) {
  if (!boost) return {};
  // Uses the mark without a number, since there is only one figure to place.
  return Lang::Tran(boost->description, {{kStatValue, GetStatText(level)}});
}

}  // namespace vorn
