/*
 * Takes the asset list and the folders from the command line, has MakeAssets bring the assets
 * folder up to date, and records the resulting digest in the stamp file.
 */
#include "asset_packer/make_assets/asset_list.h"
#include "asset_packer/make_assets/make_assets.h"
#include "asset_packer/make_assets/output_folder.h"
#include "command_line.h"

int main(int argc, char** argv) {
  using namespace vorn;
  CLI::App app("Turns the sources of the assets into what the engine reads.");
  std::string list, stamp;
  MakeFolders folders;
  app.add_option("--list", list)->required();
  app.add_option("--sources", folders.sources)->required();
  app.add_option("--assets", folders.assets)->required();
  app.add_option("--made", folders.made, "Keeps what takes time to make")->required();
  app.add_option("--stamp", stamp, "A file that changes when any asset has")->required();
  return RunProgram("make_assets: error", app, argc, argv, [&] {
    // The stamp is written last, so a run that throws before leaves the old one in place.
    WriteIfDifferent(stamp, MakeAssets(AssetList(ReadFile(list), list), folders).digest);
    return 0;
  });
}
