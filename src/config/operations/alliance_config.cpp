/*
 * Finds the neighbouring levels of an alliance project, sizes one donation and reads a role's
 * colour. The level records aren't linked to each other: both neighbour lookups go through
 * FindLevel, which searches the project list for the same upgrade path and a level one higher or
 * lower.
 */
#include "config/operations/alliance_config.h"

#include <cmath>

#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/math/rounding.h"
#include "foundation/text/color_text.h"

namespace vorn {
namespace {

const config::AllianceProjectTemplate* FindLevel(const GameData& data,
                                                 const std::string& upgradePathId, int64_t level) {
  return Find(data.allianceProjects, [&](const config::AllianceProjectTemplate& project) {
    return project.level == level && project.upgradePath_id == upgradePathId;
  });
}

}  // namespace

const config::AllianceProjectTemplate* GetNextLevel(
    const GameData& data, const config::AllianceProjectTemplate& project) {
  // Widened before the addition, so that a 32-bit level can't overflow.
  return FindLevel(data, project.upgradePath_id, int64_t{project.level} + 1);
}

const config::AllianceProjectTemplate* GetPreviousLevel(
    const GameData& data, const config::AllianceProjectTemplate& project) {
  return FindLevel(data, project.upgradePath_id, int64_t{project.level} - 1);
}

int32_t DonationChunkAmount(const config::AllianceProjectTemplate* project) {
  if (!project || !project->resourceRequired || project->donationChunks == 0) return 0;
  const auto amount = static_cast<float>(project->resourceRequired->amount);
  // Rounded up, so that the chunks together cover the whole need: 100 in 3 chunks makes 34 each.
  return TruncateToInt(std::ceil(amount / static_cast<float>(project->donationChunks)));
}

std::optional<Color> GetRoleColor(const config::AllianceRole& role) {
  if (role.color.empty()) return {};
  return ParseColorText(role.color);
}

}  // namespace vorn
