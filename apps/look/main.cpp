// Draws a template of the demo to a PNG, without a window.

#include "command_line.h"
#include "look/look.h"

int main(int argc, char** argv) {
  CLI::App app("Draws a template of demo/assets to a PNG, without a window.", "look");
  vorn::LookRequest request;
  app.add_option("TEMPLATE", request.name, "Such as models/lumarch/keep")->required();
  app.add_option("--clip", request.clip, "One of its clips, or an asset, as a strip of frames");
  app.add_option("--frames", request.frames, "How many of the clip")->check(CLI::Range(1, 16));
  app.add_option("--out", request.out, "The file to write")->capture_default_str();
  app.add_option("--size", request.size, "Of one frame, such as 1280x720")->delimiter('x');
  app.add_option("--turn", request.turnDegrees, "Degrees to turn a model by, for its other sides");
  app.add_option("--after", request.afterSeconds, "Seconds to let it run first, as for an effect")
      ->check(CLI::Range(0.0, 600.0));
  app.add_flag("--window", request.inWindow, "Runs it in a window instead");
  return vorn::RunProgram("look", app, argc, argv, [&] { return vorn::Look(request); });
}
