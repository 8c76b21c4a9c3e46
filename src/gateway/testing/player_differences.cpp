#include "gateway/testing/player_differences.h"

#include <fmt/format.h>

#include <algorithm>
#include <nlohmann/json.hpp>

#include "records/record.h"

namespace vorn {
namespace {

nlohmann::json FieldsOf(model::PlayerTO player) {
  player.profile.Ensure().lastLoginTimestamp = 0;
  player.profile->previousOnlineTime = 0;
  player.profile->lastPollTime = 0;
  player.profile->nextAllowedAllianceWarStartTime = 0;  // he hears of it when he joins another
  // Others change it too, and the client hears of it late. Where he is must be the same.
  if (player.alliance) player.alliance = model::AllianceTO{.id = player.alliance->id};
  player.membershipRequest = nullptr;
  player.profileExtra.Ensure().country.clear();
  player.collections = nullptr;
  // Each stamps it by a clock of his own.
  for (model::InventoryItemTO& item : player.inventory.Ensure().items) item.updatedTime = 0;
  // These are in the order in which each first came up, which means nothing.
  std::ranges::sort(player.stats, {}, &model::StatTO::id);
  std::ranges::sort(player.villageLayout.Ensure().entities, {}, &config::LayoutEntity::id);
  for (model::PlayedCampaignGroupTO& group : player.campaignGroups) {
    for (auto& node : group.playedNodes)
      std::ranges::sort(node.raided, {}, &config::Resource::type);
  }
  // Only campaigns read it. At home it is a copy of the guard's level, as of his assignment.
  for (config::LayoutEntity& entity : player.villageLayout.Ensure().entities) {
    entity.building.Ensure().campaignAssignedTroopId.clear();
  }
  return nlohmann::json::parse(veskel::ToJson(player)).flatten();
}

}  // namespace

std::string PlayerDifferences(model::PlayerTO before, model::PlayerTO after) {
  const nlohmann::json was = FieldsOf(std::move(before));
  const nlohmann::json is = FieldsOf(std::move(after));
  nlohmann::json all = was;
  all.update(is);
  std::string lines;
  for (const auto& field : all.items()) {
    const nlohmann::json old = was.value(field.key(), nlohmann::json());
    const nlohmann::json now = is.value(field.key(), nlohmann::json());
    if (old != now) lines += fmt::format("{}: {} became {}\n", field.key(), old.dump(), now.dump());
  }
  return lines;
}

}  // namespace vorn
