/*
 * Fills a list with one row per stat of the top level. The stats of that level decide which rows
 * there are and in what order; each row then looks up its current and next figures by name. A stat
 * that the top level lacks therefore has no row, even if the current level has it.
 */
#include "ui/stats/stat_list.h"

#include "config/entities/levels.h"
#include "engine/templates/settings.h"
#include "foundation/collections/lists.h"
#include "session/session.h"
#include "ui/stats/stat_row.h"
#include "ui/stats/stat_texts.h"
#include "ui/symbols/content_filler.h"

namespace vorn {

using config::EntityStat;

void StatList::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("rowTemplate", rowTemplate_);
}

// PopulateStats uses the StatRow on the template's root without a test, so a template without one
// has to fail here.
void StatList::OnRead(Reading& /*reading*/) {
  if (!rowTemplate_ || !rowTemplate_->Root().Get<StatRow>()) {
    throw Mistake("the rowTemplate of a StatList needs a StatRow on its root");
  }
}

void StatList::PopulateStats(const config::EntityTemplate* level,
                             const EntityStatSettings& settings) {
  const ModelContext& context = Online().Context();
  const EntityStats stats = GenerateStats(context, level, settings);
  EntityStats maxima = GenerateStats(context, FindMaxLevel(context.Data(), level), settings);
  // Asks the template's own StatRow, because what can be shown depends on its subclass and the
  // rows are filled only later.
  const StatRow& kind = *rowTemplate_->Root().Get<StatRow>();
  std::erase_if(maxima, [&](const EntityStat& max) { return !kind.CanShow(max); });

  const auto fill = [&](StatRow& row, const EntityStat& max) {
    // FindStat gives null where this level lacks the stat, and the row has to cope with that.
    row.Populate(FindStat(stats, max.name), max);
  };
  ContentFiller::ContentFill(Object(), *rowTemplate_, rows_, maxima, fill);
}

void StatList::PopulateUpgradeStats(const config::EntityTemplate* level, Which which,
                                    const EntityStatSettings& settings) {
  const ModelContext& context = Online().Context();
  const EntityStats stats = GenerateStats(context, level, settings);
  const EntityStats next =
      GenerateStats(context, FindNextLevel(context.Data(), level, /*showHidden=*/false), settings);
  EntityStats maxima = GenerateStats(context, FindMaxLevel(context.Data(), level), settings);
  const std::vector<std::string> changed = GetChangedStatNames(stats, next);
  // NumberStat also sets a `textValue` when a number falls into a named range, so such stats are
  // left out here along with the pure words.
  std::erase_if(maxima, [&](const EntityStat& max) {
    return !max.textValue.empty() || (which == Which::kChangesOnly && !Contains(changed, max.name));
  });

  const auto fill = [&](StatRow& row, const EntityStat& max) {
    row.PopulateUpgrade(FindStat(stats, max.name), FindStat(next, max.name), max);
  };
  ContentFiller::ContentFill(Object(), *rowTemplate_, rows_, maxima, fill);
}

REGISTER_COMPONENT(StatList);

}  // namespace vorn
