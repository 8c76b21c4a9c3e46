/*
 * Runs the game from the lock on its data folder to its orderly end. Play sets up the log, takes
 * the lock, starts a gateway unless a host is given, and hands the address to PlayOn. That makes
 * the game and plays it in a window or, where there is no display, off screen until it has a
 * picture of the home base. The lock and the gateway are locals of Play, so both are still there
 * while the game ends.
 */
#include "ostvale/play.h"

#include <fmt/format.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>
#include <filesystem>
#include <optional>
#include <random>
#include <system_error>

#include "app/app.h"
#include "app/game.h"
#include "engine/assets/assets.h"
#include "engine/audio/audio.h"
#include "engine/drawing/drawing.h"
#include "engine/drawing/screen.h"
#include "engine/drawing/textures/image_file.h"
#include "engine/widgets/sprites/atlas.h"
#include "engine/window/frame_pacer.h"
#include "engine/window/window.h"
#include "foundation/logging/console_logger.h"
#include "foundation/logging/logger.h"
#include "foundation/math/rounding.h"
#include "ostvale/own_gateway.h"
#include "session/diagnostics/vorn_logging.h"
#include "system/files/folder_lock.h"
#include "system/logging/call_stack.h"

namespace vorn {
namespace {

constexpr char kPictureFile[] = "home.png";
constexpr double kPatienceSeconds = 120;
constexpr double kCameraIntroSeconds = 3;

ServerAddress GivenAddress(const PlayRequest& request) {
  return {.host = request.host,
          .port = request.port,
          .assetsRoot = fmt::format("https://{}:{}", request.host, request.port + 1),
          .trustStore = request.trust};
}

// The island of the title.
Image Icon() {
  constexpr int kMaxWidth = 128;  // [pixels]
  const Atlas& atlas = Service<Assets>().Load<Atlas>("ui/Transition/art");
  const AtlasSprite* island = atlas.Find("island");
  if (!island || !atlas.texture) throw std::runtime_error("the title has no island");
  const Image& whole = atlas.texture->Pixels();
  const int left = FloorToInt(island->rect.x), width = FloorToInt(island->rect.width);
  const int height = FloorToInt(island->rect.height);
  // The image's rows count from the bottom, so the rect is turned over. In an atlas 1024 high, a
  // sprite at y 100 that is 300 high begins at row 1024 - 100 - 300 = 624.
  const int bottom = whole.height - FloorToInt(island->rect.y) - height;  // rects are y down
  Image icon(width, height);
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) icon.Set(x, y, whole.At(left + x, bottom + y));
  }
  while (icon.width > kMaxWidth) icon = icon.Halved();
  return icon;
}

void PlayInWindow(Game& game, Window& window) {
  Service<Audio>().SetDevice(SoundDevice::Open());
  const Subscription onQuit = game.quitWanted.Subscribe([&window] { window.Close(); });
  game.Start();
  window.SetIcon(Icon());
  window.Run();
  Service<Audio>().SetDevice(nullptr);
}

void PlayForPicture(Game& game, const PlayRequest& request) {
  Drawing& drawing = Service<Drawing>();
  drawing.Start(Gpu::OpenOffScreen());
  fmt::print("There is no display, so the game goes to the home base off screen.\n");
  // Shows the message at once even when the output is a pipe, since the way home may take a while.
  std::fflush(stdout);
  // The frames on the way home needn't be drawn, as only the one asked for at the end goes into
  // the picture.
  drawing.drawsFrames = false;
  Service<Screen>().Resize(request.size.first, request.size.second);
  Service<App>().isWatched = false;
  Service<App>().hasTutorial = false;
  game.Start();

  FramePacer pacer;
  const FrameClock& clock = game.machine.clock;
  while (!game.IsAtHome()) {
    // Looked at before each frame, so an error ends the run with its own message rather than as a
    // start that got stuck.
    if (const auto& incident = game.process.errors.Pending()) {
      throw std::runtime_error(incident->friendlyMessage.empty() ? incident->debugMessage
                                                                 : incident->friendlyMessage);
    }
    if (clock.UnscaledTime() > kPatienceSeconds) throw std::runtime_error("the start got stuck");
    pacer.RunFrame(game.GetScene());
  }
  // The end is worked out once, on arrival: a game that gets home at 40 s runs on until 43 s, so
  // that the camera has come to rest in the picture.
  for (const double end = clock.UnscaledTime() + kCameraIntroSeconds; clock.UnscaledTime() < end;) {
    pacer.RunFrame(game.GetScene());
  }

  drawing.samples = 4;
  drawing.DrawFrame();
  game.machine.persistentData.Write(kPictureFile, EncodePng(drawing.ReadScreen()));
  fmt::print("Its picture is {}\n", game.machine.persistentData.PathOf(kPictureFile).string());
}

void PlayOn(const ServerAddress& server, const PlayRequest& request) {
  Game game({.data = request.data,
             .offline = request.offline,
             .console = request.console,
             .server = server,
             .link = request.link});
  game.KeepShaderCache();
  // Else every newcomer would be offered the same name.
  game.GetScene().chance.SetSeed(static_cast<int32_t>(std::random_device()()));
  // Stays empty when there is no display, which is how the lines below know that the picture has
  // been made instead.
  std::optional<Window> window;
  try {
    window.emplace(game.app.appName, request.size.first, request.size.second);
  } catch (const NoDisplay&) {
    PlayForPicture(game, request);
  }
  if (window && request.fitsDisplay) window->FitToDisplay();
  if (window) PlayInWindow(game, *window);

  Service<Drawing>().drawsFrames = false;  // nobody sees them
  FramePacer pacer;
  // Ending takes frames too, so the game gets a function that runs one. The window is still open
  // as an object here, since it is destroyed only when this function returns.
  game.End([&] { pacer.RunFrame(game.GetScene()); });
}

// Those of who has played with root's rights once are root's. Without them he would be a newcomer.
void RequireReadable(const std::filesystem::path& folder) {
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
    // Only a refusal counts. A link that leads nowhere fails with another error and is passed
    // over.
    if (::access(entry.path().c_str(), R_OK) != 0 && errno == EACCES)
      throw std::system_error(errno, std::generic_category(), entry.path().string());
  }
}

}  // namespace

// Gives 1 only when the gateway has already said why it didn't start. Other failures leave as
// exceptions, for the caller to report.
int Play(const PlayRequest& request) {
  // Static because the logger is given its address, and may be used after this function has
  // returned.
  static ConsoleLogger log(/*toErrorFrom=*/LogLevel::Debug);
  log.from = request.verbose ? LogLevel::Debug : LogLevel::Error;
  CaptureStack = CaptureCallStack;
  Logger::Init({&log, &VornLogging::Relay()});

  // Two games would overwrite each other's files. One whose window has just been closed still sends
  // what it has, for 10 s if nobody answers.
  constexpr std::chrono::seconds kLongestEnd(12);
  // Declared before the gateway and so released after it: the next game can't get at the folder
  // while this one's gateway still runs on it.
  const FileDescriptor lock =
      LockFolder(request.data, "the game runs already, with the files in", kLongestEnd);
  RequireReadable(request.data);
  std::optional<OwnGateway> gateway;
  try {
    // An empty host means that no server was given, so the game starts its own, whose files go
    // into a folder within the player's.
    if (request.host.empty()) {
      gateway.emplace(request.data / "gateway", request.port, /*quiet=*/!request.verbose);
    }
  } catch (const GatewayDidNotStart&) {
    return 1;
  }
  PlayOn(gateway ? gateway->Address() : GivenAddress(request), request);
  return 0;
}

}  // namespace vorn
