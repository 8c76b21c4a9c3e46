#include "driver/changed_config.h"

#include <fmt/format.h>

#include <filesystem>

#include "records/config/game.h"
#include "records/record.h"
#include "records/support/thinned_database.h"
#include "system/files/packaged_resources.h"

namespace vorn {
namespace {

constexpr char kGameConfig[] = "gameconfig";

config::GameConfig ReadGameConfig() {
  return veskel::FromBytes<config::GameConfig>(PackagedResources().ReadRequired(kGameConfig));
}

void WriteConfig(const Folder& resources, config::GameConfig game, const std::string& version) {
  for (const auto& entry : std::filesystem::directory_iterator(PackagedResourcesPath())) {
    if (entry.path().filename() == kGameConfig) continue;
    std::filesystem::create_symlink(entry.path(),
                                    resources.PathOf(entry.path().filename().string()));
  }
  game.version = version;  // another one than the client has with it
  Folder(resources).Write(kGameConfig, veskel::ToBytes(game));
}

}  // namespace

void WriteHoledConfig(const Folder& resources, uint32_t seed) {
  const std::string whole = PackagedResources().ReadRequired(kGameConfig);
  WriteConfig(
      resources,
      veskel::FromBytes<config::GameConfig>(WithHoles(config::GameConfig::kType, whole, seed)),
      fmt::format("holes-{}", seed));
}

void WriteConfigWithCastle(const Folder& resources, int32_t level) {
  config::GameConfig game = ReadGameConfig();
  for (config::CampaignLevel& village : game.campaignLevels) {
    if (!village.id.starts_with("start-") || !village.layout) continue;
    for (config::LayoutEntity& entity : village.layout->entities) {
      if (entity.entityId == "castle-1") entity.entityId = fmt::format("castle-{}", level);
    }
  }
  WriteConfig(resources, std::move(game), fmt::format("castle-{}", level));
}

void WriteConfigWithSeats(const Folder& resources, uint32_t seats) {
  config::GameConfig game = ReadGameConfig();
  game.globals.Ensure().allianceMaxMembers = seats;
  WriteConfig(resources, std::move(game), fmt::format("seats-{}", seats));
}

}  // namespace vorn
