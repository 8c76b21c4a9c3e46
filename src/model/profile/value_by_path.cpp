/*
 * Reads a number by walking from record to field along a dotted path. GetValueByPath chooses the
 * starting record by the first part, and FollowPath goes down the rest. Each failure is logged and
 * gives 0, which a caller can't tell from a real 0.
 */
#include "model/profile/value_by_path.h"

#include <algorithm>
#include <optional>

#include "config/game_data.h"
#include "foundation/logging/logger.h"
#include "model/context/model_context.h"
#include "model/profile/player_profile.h"
#include "records/member.h"
#include "records/net/model.h"

namespace vorn {
namespace {

// `root` is what the path's first part names.
float FollowPath(veskel::Member root, std::string_view path) {
  std::optional<veskel::Member> member = root;
  // Index 1 is the first part after the root: for "CONFIG.globals.maxPlayerName" that is
  // "globals". A path without a dot skips the loop and asks the root itself for a number.
  for (size_t dot = path.find('.'), index = 1; dot != std::string_view::npos; ++index) {
    const size_t start = dot + 1;
    dot = path.find('.', start);
    // For the last part dot is npos, so the minimum cuts it at the path's end.
    const std::string_view part = path.substr(start, std::min(dot, path.size()) - start);
    member = member->Find(part);
    if (!member) {
      Logger::WarnCh(LogChannels::Config, path, "path failure at", index, part);
      return 0;
    }
  }
  const std::optional<double> number = member->AsNumber();
  if (!number) Logger::WarnCh(LogChannels::Config, path, "is not IConvertible");
  return static_cast<float>(number.value_or(0));
}

}  // namespace

float GetValueByPath(const PlayerProfile& player, std::string_view path) {
  const std::string_view root = path.substr(0, path.find('.'));
  if (root == "PROFILE") return FollowPath(veskel::Member::Of(player.PopulateToTO()), path);
  if (root == "CONFIG") {
    return FollowPath(veskel::Member::Of<config::GameConfig>(player.Context().Data()), path);
  }
  Logger::WarnCh(LogChannels::Config, path, "invalid path root");
  return 0;
}

}  // namespace vorn
