// Draws a template or a world of the demo to a PNG, without a window.

#include "command_line.h"
#include "engine/drawing/textures/image.h"
#include "look/look.h"
#include "view/buildings/level_model.h"

namespace {

// What a shell completes, demo/assets/ui/home/hub.xml, is the asset ui/home/hub.
std::string AssetOfFile(std::string name) {
  // Each cut has its own condition, so a name that is already an asset's, such as ui/home/hub,
  // comes out as it went in.
  constexpr std::string_view kFolder = "demo/assets/", kEnding = ".xml";
  if (name.starts_with(kFolder)) name.erase(0, kFolder.size());
  if (name.ends_with(kEnding)) name.resize(name.size() - kEnding.size());
  return name;
}

}  // namespace

int main(int argc, char** argv) {
  CLI::App app("Draws a template of demo/assets, a battle or a base to a PNG, without a window.",
               "look");
  vorn::LookRequest request;
  vorn::WorldLookRequest& world = request.world;
  // Two are possible only as --battle with --home, since each of them excludes the template.
  auto* subject = app.add_option_group("What to draw")->require_option(1, 2);
  auto* name =
      subject->add_option("TEMPLATE", request.name, "Such as models/buildings/lumarch/castle")
          ->transform(AssetOfFile, "");
  subject->add_option("--battle", world.battle, "One of demo/battles, such as big")->excludes(name);
  subject->add_option("--home", world.home, "A new player's base; with --battle, that one's as his")
      ->check(CLI::IsMember({"lumarch", "vorthane"}))
      ->excludes(name);
  app.add_option("--clip", request.clip, "One of its clips, or an asset, as a strip of frames");
  app.add_option("--frames", request.frames, "How many of the clip")->check(CLI::Range(1, 16));
  app.add_option("--out", request.out, "The file to write")->capture_default_str();
  // The delimiter splits 1280x720 into the two numbers of the pair, and the range is checked for
  // each of them.
  app.add_option("--size", request.size, "Of one frame, such as 1280x720")
      ->delimiter('x')
      ->check(CLI::Range(1, vorn::Image::kMaxSide));
  app.add_option("--turn", request.turnDegrees, "Degrees to turn a model by, for its other sides");
  // Tied to a template because WorldLookRequest has no level, so a battle or a base couldn't heed
  // it.
  app.add_option("--level", request.level, "Of a building")
      ->check(CLI::Range(1, vorn::LevelModel::kTopLevel))
      ->needs(name);
  app.add_option("--after", request.afterSeconds, "Seconds to let it run first, as for an effect")
      ->check(CLI::Range(0.0, 600.0));
  // Look() asks for the window before it asks for a world, so with --battle the battle would be
  // passed over; hence the tie to a template.
  app.add_flag("--window", request.inWindow, "Runs a template in a window instead")->needs(name);

  auto* ofWorld = app.add_option_group("For a battle or a base");
  // The values given replace the default moment of 1 second. Three of them make a sheet of two
  // columns and two rows.
  ofWorld->add_option("--at", world.moments, "Seconds into it; several make a sheet")
      ->check(CLI::Range(0.0, 600.0))
      ->expected(1, 16);
  ofWorld->add_option("--on", world.on, "The tile to look at, such as 20,14")->delimiter(',');
  ofWorld->add_option("--follow", world.follow, "Or the first entity whose id starts so: mortar");
  ofWorld->add_option("--height", world.height, "The camera's distance in tiles; 25 is close")
      ->check(CLI::Range(2.0, 300.0));
  ofWorld->add_flag("--low", world.low, "As a weak device shows it");
  // The request is captured by reference and read only when this is called, so it holds what the
  // parser has written into the variables bound above.
  return vorn::RunProgram("look", app, argc, argv, [&] { return vorn::Look(request); });
}
