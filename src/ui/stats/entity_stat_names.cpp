/*
 * Makes the stat names that depend on a level's type or on what it stores, by adding a lower-case
 * suffix to a fixed stem.
 */
#include "ui/stats/entity_stat_names.h"

#include "foundation/text/letter_case.h"
#include "records/config/entity.h"

namespace vorn::EntityStatNames {

// Without "Template" in the name, rfind gives npos and substr keeps the whole of it.
std::string HealthOf(const config::EntityTemplate& level) {
  const std::string_view kind = level.Type().name;
  return "stat-health-" + ToLower(kind.substr(0, kind.rfind("Template")));
}

std::string StorageOf(const config::BuildingTemplate& level) {
  const bool isOfAny = level.resourceStorageType == config::ResourceType::NA;
  return std::string(kStorage) + (isOfAny ? "" : "-" + ToLower(Name(level.resourceStorageType)));
}

std::vector<std::string> GetDefaultStats(const config::EntityTemplate& level) {
  return {HealthOf(level), std::string(kHealPerSec), std::string(kDps), std::string(kRange),
          std::string(kWalkSpeed)};
}

}  // namespace vorn::EntityStatNames
