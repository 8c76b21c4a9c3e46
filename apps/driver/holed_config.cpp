/*
 * Fills a folder with links to the packaged databases and one real file, the game config thinned
 * by the seed and given its own version.
 */
#include "driver/holed_config.h"

#include <fmt/format.h>

#include <filesystem>

#include "records/config/game.h"
#include "records/record.h"
#include "records/support/thinned_database.h"
#include "system/files/packaged_resources.h"

namespace vorn {

void WriteHoledConfig(const Folder& resources, uint32_t seed) {
  constexpr char kGameConfig[] = "gameconfig";
  for (const auto& entry : std::filesystem::directory_iterator(PackagedResourcesPath())) {
    // Left out, since writing through a link could change the packaged database itself.
    if (entry.path().filename() == kGameConfig) continue;
    // This throws if the name is taken, so the folder must not hold these entries yet.
    std::filesystem::create_symlink(entry.path(),
                                    resources.PathOf(entry.path().filename().string()));
  }
  const std::string whole = PackagedResources().ReadRequired(kGameConfig);
  auto game =
      veskel::FromBytes<config::GameConfig>(WithHoles(config::GameConfig::kType, whole, seed));
  game.version = fmt::format("holes-{}", seed);  // another one than the client has with it
  Folder(resources).Write(kGameConfig, veskel::ToBytes(game));
}

}  // namespace vorn
