// The real time from the program's start to the home base, at the first start and at a later one:
// a new process each, with its gateway, drawing every frame off screen. The consent is given at
// once. The curtain's fades don't count, and the pauses that the game makes on purpose are told
// apart.
#include <fmt/format.h>

#include <chrono>
#include <cstdlib>
#include <string>

#include "app/game.h"
#include "engine/drawing/drawing.h"
#include "engine/window/frame_pacer.h"
#include "foundation/logging/logger.h"
#include "gateway/testing/in_process_gateway.h"
#include "session/session.h"
#include "ui/dialogs/root_ui.h"
#include "view/travel/scene_transitions.h"

namespace {

using namespace vorn;
using WallClock = std::chrono::steady_clock;  // the same for all processes

// Before the assets are preloaded, and after a consent.
constexpr std::chrono::milliseconds kPause{200}, kPauseAfterConsent{2000};

int StartOnce(const std::string& figure, const Folder& data, uint16_t contentPort,
              WallClock::time_point launched) {
  Logger::Init({});
  InProcessGateway gateway({.data = data.PathOf("gateway"), .contentPort = contentPort});
  Game game({.data = data.PathOf(""),
             .server = ServerAddress{"localhost", gateway->Port(), gateway.ContentUrl()}});
  game.KeepShaderCache();
  Service<Drawing>().Start(Gpu::OpenOffScreen());
  game.Start();

  FramePacer pacer;
  WallClock::duration paused = kPause, fading{};
  while (!Session::Find() || !Scenes().AtHomeLand() ||
         Transition::State() != TransitionState::FadingOut) {
    if (game.process.errors.Pending()) {
      fmt::print(stderr, "{}\n", game.process.errors.Pending()->GetLogString());
      return 1;
    }
    if (RootUI::Instance().HasDialog() && !Session::Find() &&
        !game.settings.gdprDialogCompleted.Get()) {
      game.settings.gdprDialogCompleted.Set(true);
      paused += kPauseAfterConsent;
    }
    const bool waitsForFade = !Session::Find() && Transition::State() == TransitionState::FadingIn;
    const auto before = WallClock::now();
    pacer.RunFrame(game.GetScene());
    if (waitsForFade) fading += WallClock::now() - before;
  }
  const auto taken = WallClock::now() - launched - fading - paused;
  const auto print = [](const std::string& name, WallClock::duration time) {
    fmt::print("{} {}\n", name, time / std::chrono::milliseconds(1));
  };
  print("start." + figure + "_ms", taken);
  print("start." + figure + "_with_pauses_ms", taken + paused);

  while (!game.IsAtHome()) pacer.RunFrame(game.GetScene());
  game.End([&] { pacer.RunFrame(game.GetScene()); });
  return 0;
}

}  // namespace

int main(int argc, char** argv) {
  if (argc == 5) {
    const WallClock::time_point launched{WallClock::duration(std::stoll(argv[4]))};
    return StartOnce(argv[1], Folder(argv[2]), static_cast<uint16_t>(std::stoi(argv[3])), launched);
  }
  const TemporaryFolder data;
  // The same for both, since a bundle is cached by its address.
  const uint16_t contentPort = InProcessGateway()->Content().Port();
  for (const char* figure : {"first", "again"}) {
    const std::string command =
        fmt::format("/proc/{}/exe {} '{}' {} {}", ::getpid(), figure, data.PathOf("").string(),
                    contentPort, WallClock::now().time_since_epoch().count());
    if (std::system(command.c_str()) != 0) return 1;
  }
}
