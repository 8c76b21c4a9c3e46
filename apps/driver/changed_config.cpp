/*
 * Makes variants of the configs in a folder of resources, which LinkPackagedResources fills first.
 * Each change reads a whole config, alters the record and writes it back under the same name with
 * a longer version. The next change starts from that result, so changes and version suffixes add
 * up.
 */
#include "driver/changed_config.h"

#include <fmt/format.h>

#include <filesystem>

#include "foundation/collections/lists.h"
#include "records/config/game.h"
#include "records/config/news.h"
#include "records/record.h"
#include "records/support/thinned_database.h"
#include "system/files/packaged_resources.h"

namespace vorn {
namespace {

constexpr char kGameConfig[] = "gameconfig";

config::GameConfig ReadConfig(const Folder& resources) {
  return veskel::FromBytes<config::GameConfig>(resources.ReadRequired(kGameConfig));
}

// The client fetches it, for `change` makes its version another one than that which it has with it.
void WriteConfig(Folder& resources, config::GameConfig game, const std::string& change) {
  // Suffixes pile up: version 7 becomes 7-castle-5, and after a limit of ten seats
  // 7-castle-5-seats-10.
  game.version += "-" + change;
  resources.Write(kGameConfig, veskel::ToBytes(game));
}

}  // namespace

void LinkPackagedResources(const Folder& resources) {
  for (const auto& entry : std::filesystem::directory_iterator(PackagedResourcesPath())) {
    // Throws if the name is already taken, hence the need for an empty folder.
    std::filesystem::create_symlink(entry.path(),
                                    resources.PathOf(entry.path().filename().string()));
  }
}

void CutHolesIntoConfig(Folder& resources, uint32_t seed) {
  const std::string whole = resources.ReadRequired(kGameConfig);
  WriteConfig(
      resources,
      veskel::FromBytes<config::GameConfig>(WithHoles(config::GameConfig::kType, whole, seed)),
      fmt::format("holes-{}", seed));
}

bool RaiseCastleInConfig(Folder& resources, int32_t level) {
  config::GameConfig game = ReadConfig(resources);
  const std::string castle = fmt::format("castle-{}", level);
  // Looked up before anything is altered: on false the folder is as it was.
  if (!Find(game.buildings, [&](const auto& building) { return building.id == castle; })) {
    return false;
  }
  for (config::CampaignLevel& village : game.campaignLevels) {
    if (!village.id.starts_with("start-") || !village.layout) continue;
    for (config::LayoutEntity& entity : village.layout->entities) {
      if (entity.entityId == "castle-1") entity.entityId = castle;
    }
  }
  WriteConfig(resources, std::move(game), castle);
  return true;
}

void LimitSeatsInConfig(Folder& resources, uint32_t seats) {
  config::GameConfig game = ReadConfig(resources);
  game.globals.Ensure().allianceMaxMembers = seats;
  WriteConfig(resources, std::move(game), fmt::format("seats-{}", seats));
}

void PopUpStoryInNews(Folder& resources, const std::string& id) {
  constexpr char kNews[] = "NewsConfig";
  auto news = veskel::FromBytes<newsconfig::NewsConfig>(resources.ReadRequired(kNews));
  // Stories that already pop up go on doing so, for the flag is only ever added.
  for (newsconfig::NewsFeedStory& story : news.stories) story.popup |= story.id == id;
  news.version += "-popup-" + id;
  resources.Write(kNews, veskel::ToBytes(news));
}

}  // namespace vorn
