// The stats of a level or of its upgrade, a row for each that the top level has:
//
//   <use id="stats" template="ui/parts/stat_list"/>      stats_->PopulateUpgradeStats(&level);
#pragma once

#include <vector>

#include "engine/scene/component.h"
#include "ui/stats/entity_stats.h"

namespace vorn {

class ObjectTemplate;
class StatRow;

class StatList : public Component {
 public:
  enum class Which { kAll, kChangesOnly };

  // Both show nothing for null. The second leaves out the stats that are words.
  void PopulateStats(const config::EntityTemplate* level, const EntityStatSettings& settings = {});
  void PopulateUpgradeStats(const config::EntityTemplate* level, Which which = Which::kAll,
                            const EntityStatSettings& settings = {});

  const std::vector<Handle<StatRow>>& Rows() const { return rows_; }

  void Declare(Settings& settings) override;
  void OnRead(Reading& reading) override;

 private:
  Handle<ObjectTemplate> rowTemplate_;  // its root is a StatRow
  std::vector<Handle<StatRow>> rows_;
};

}  // namespace vorn
