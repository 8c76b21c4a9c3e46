/*
 * Fills rows of stat bars with a core's values at one level, each beside its value at another. The
 * two lists are matched by position, not by name.
 */
#include "screens/army/power_cores/power_core_stats.h"

#include <vector>

#include "engine/scene/scene_object.h"
#include "foundation/collections/lists.h"
#include "foundation/text/lang.h"
#include "records/config/entity.h"
#include "ui/stats/simple_stat_bar_symbol.h"
#include "ui/stats/stat_descriptions.h"

namespace vorn {

void ShowCoreStats(std::span<const Handle<SimpleStatBarSymbol>> rows,
                   const config::PowerCoreTemplate& core, int32_t level, int32_t nextLevel) {
  // A level without a record gives an empty list: as `level` that hides all rows, as `nextLevel`
  // it makes each one read "At Max". With three values before and two after, only the third row
  // does.
  const auto statsOf = [&core](int32_t at) {
    const config::PowerCoreLevel* record =
        Find(core.upgradeLevels, [at](const auto& candidate) { return candidate.level == at; });
    return record ? record->statValues : std::vector<config::StatValueTemplate>();
  };
  const std::vector<config::StatValueTemplate> before = statsOf(level), after = statsOf(nextLevel);
  for (size_t i = 0; i < rows.size(); ++i) {
    rows[i]->Object().SetActive(i < before.size());
    if (i >= before.size()) continue;
    rows[i]->SetTitle(Lang::Tran(before[i].name));
    rows[i]->SetValueString(TranValue(before[i]));
    rows[i]->SetSecondaryValueString(
        i < after.size() ? TranValue(after[i]) : Lang::Tran("powercore-statmaxlevel", "At Max"));
    rows[i]->SetNextValueVisibility(nextLevel != level);
  }
}

}  // namespace vorn
