/*
 * Command line of the packing step: reads the asset list and the two configs, hands them to
 * PackAssets and prints the mistakes that come back. The exit code is 0 if there were none and 1
 * otherwise, so that a build stops on them.
 */
#include "asset_packer/make_assets/asset_list.h"
#include "asset_packer/pack_assets/pack_assets.h"
#include "command_line.h"
#include "config/complete_record.h"
#include "config/game_data.h"
#include "records/config/app.h"

int main(int argc, char** argv) {
  using namespace vorn;
  CLI::App app("Checks the assets and packs them into built-in resources and bundles.");
  std::string list;
  PackFolders folders;
  app.add_option("--list", list)->required();
  app.add_option("--assets", folders.assets, "What make_assets has made")->required();
  app.add_option("--resources", folders.resources, "With gameconfig and appConfig")->required();
  app.add_option("--content", folders.content, "What the content server serves")->required();
  // The options fill `list` and `folders` during parsing, so the files can't be read before this
  // callback runs.
  return RunProgram("pack_assets: error", app, argc, argv, [&] {
    const auto config = GameData::FromBytes(ReadFile(folders.resources / "gameconfig"));
    const auto package =
        CompleteFromBytes<appconfig::AppConfigProto>(ReadFile(folders.resources / "appConfig"));
    const PackedAssets packed =
        PackAssets(AssetList(ReadFile(list), list), *config, package.defaultEnvironment, folders);
    for (const std::string& mistake : packed.mistakes) fmt::print(stderr, "error: {}\n", mistake);
    return packed.mistakes.empty() ? 0 : 1;
  });
}
