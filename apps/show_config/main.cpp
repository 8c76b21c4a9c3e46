// Tells what is in the packaged game config.
#include <fmt/format.h>

#include <string>

#include "command_line.h"
#include "config/game_data.h"
#include "config/language/translator.h"
#include "details.h"
#include "overview.h"
#include "records/config/lang.h"
#include "records/record.h"
#include "system/files/packaged_resources.h"

int main(int argc, char** argv) {
  CLI::App app("Tells what is in the game config: everything on one page, or one thing in detail.");
  // CLI11 keeps references to these variables and writes the parsed options into them, so they
  // must outlive the parsing. Their first values are the defaults, and an id that stays empty
  // counts as not asked for.
  std::string path = vorn::PackagedResourcesPath(), troop, building, base;
  app.add_option("--resources", path, "The folder of the packaged resources")
      ->capture_default_str();
  app.add_option("--troop", troop, "A troop line");
  app.add_option("--building", building, "A building line");
  app.add_option("--base", base, "A base, as a map");

  return vorn::RunProgram("show_config", app, argc, argv, [&] {
    const vorn::Folder resources(path);
    const auto data = vorn::GameData::FromBytes(resources.ReadRequired("gameconfig"));
    const vorn::Translator translator(
        veskel::FromBytes<vorn::langconfig::LangConfig>(resources.ReadRequired("langconfig")));
    bool found = true;
    // `&=` evaluates its right side even when `found` is already false. So with --troop and --base
    // both given, both are looked up and told, and one unknown id is enough for exit code 1.
    if (!troop.empty()) found &= PrintTroop(troop, *data);
    if (!building.empty()) found &= PrintBuilding(building, *data);
    if (!base.empty()) found &= PrintBase(base, *data);
    if (troop.empty() && building.empty() && base.empty()) PrintOverview(*data);
    return found ? 0 : 1;
  });
}
