// What a real window takes, on a display without a monitor: memory at the first home base, and back
// there after all kinds of screens were opened, once and twice; processor time at the home base,
// and below a dialog that stands still. The gateway runs in the same process, and so counts too.
#include <fmt/format.h>
#include <unistd.h>

#include <ctime>
#include <fstream>
#include <iostream>
#include <sstream>

#include "driver/driver.h"
#include "engine/assets/decoder.h"
#include "engine/drawing/drawing.h"
#include "engine/support/virtual_display.h"
#include "engine/window/window.h"
#include "system/memory/share_freed_memory.h"

namespace vorn {
namespace {

constexpr int kWidth = 1280, kHeight = 720;  // [pixels]
constexpr int kDrawnEvery = 5;               // frames, on the tour

constexpr char kStart[] = R"(
wait home
skip tutorial
wait edit
wait 10
)";

// From the home base and back there. It leaves the player as he is.
constexpr char kTour[] = R"(
tap hub
tap inventory
wait dialog InventoryDialog
key Escape
tap quests
wait 1
tap close
tap battleLog
wait "Nothing to tell yet"
tap close
tap team
wait dialog TroopSelectorDialog
wait 1
tap "Vanguard"
wait dialog CharacterDetailDialog
wait ready
wait 1
tap story
wait 1
tap close
tap prevButton
wait 1
tap back
tap close
tap collections
wait dialog CollectionsOverviewDialog
wait 1
tap ranks
wait 1
tap close
tap "Teams"
tap "The Front Line"
wait dialog CollectionsTeamDialog
wait ready
wait 1
tap rightButton
wait 1
tap back
tap close
tap "Elite mode"
wait dialog EliteModeDialog
wait 1
tap close
tap rankings
wait "The Regent"
wait 1
tap close
tap avatarButton
wait dialog AvatarDialog
wait 2
tap close
tap settings
wait 1
tap accountTab
wait 1
tap close
tap contactUs
wait 1
tap close
tap close
tap shop
wait dialog ShopDialog
wait 1
tap defences
wait 1
tap back
tap economy
wait 1
tap back
tap army
wait 1
tap back
tap resources
wait 1
tap back
tap crystals
wait 1
tap back
tap close
tap newsTile
wait dialog NewsFeed
wait 2
tap closeNews
tap alliance
wait dialog JoinAllianceDialog
wait 1
tap joinButton
tap "The Lamplighters"
wait dialog AllianceProfileDialog
wait 1
key Escape
key Escape
key Escape
wait edit
tap battle
tap campaigns
wait "The Lone Watch"
wait 1
tap normalButton
wait "Your squad"
wait 2
tap backButton
wait home
wait edit
tap building castle-1
wait 1
tap upgradeButton
tap "Continue"
tap building gold-mine
visit opponent-halcyon
wait "Return home"
wait 3
tap "Return home"
wait home
replay big
wait ReplayHud
wait 20
tap exitButton
tap "Exit" number 2
wait home
wait edit
wait 5
)";

// A service of the scene, so that it ends before that does.
struct GameWindow {
  Window window{"Ostvale", kWidth, kHeight};
};

double ResidentMegabytes() {
  std::ifstream file("/proc/self/statm");
  double whole = 0, resident = 0;  // [pages]
  file >> whole >> resident;
  return resident * ::getpagesize() / (1 << 20);
}

double ProcessSeconds() {
  timespec time{};
  clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

class Play {
 public:
  Play() : driver_(Options(), shots_.PathOf(""), std::cerr) {}

  void Do(const std::string& script) {
    std::istringstream lines(script);
    for (std::string line; std::getline(lines, line);) {
      if (!driver_.PlayLine(line, "the tour")) std::_Exit(1);
    }
  }

  // For thirty frames a second, however many a busy machine can do.
  double Cores() {
    constexpr int kSeconds = 4;
    drawnEvery_ = 1;
    Do("wait 1");
    const double before = ProcessSeconds();
    Do(fmt::format("wait {}", kSeconds));
    const double spent = ProcessSeconds() - before;
    drawnEvery_ = kDrawnEvery;
    return spent / kSeconds;
  }

 private:
  RigOptions Options() {
    RigOptions options;
    options.draws = false;  // but into the window
    options.setUp = [](Game&) {
      Service<GameWindow>();
      Service<Decoder>().worksAhead = true;
    };
    options.runFrame = [this](Scene& scene) {
      scene.Service<Drawing>().drawsFrames = frame_++ % drawnEvery_ == 0;
      scene.RunFrame();
    };
    return options;
  }

  const VirtualDisplay display_{kWidth, kHeight};
  const TemporaryFolder shots_;
  int frame_ = 0, drawnEvery_ = kDrawnEvery;
  Driver driver_;
};

}  // namespace
}  // namespace vorn

int main() {
  vorn::ShareFreedMemory();  // as the game does
  vorn::Play play;
  const auto print = [](const char* figure, double value, int digits) {
    fmt::print("window.{} {:.{}f}\n", figure, value, digits);
    std::fflush(stdout);
  };
  play.Do(vorn::kStart);
  print("home_mb", vorn::ResidentMegabytes(), 0);
  print("home_cores", play.Cores(), 2);
  play.Do("tap hub\nwait dialog HubDialog\nwait 1");
  print("below_dialog_cores", play.Cores(), 2);
  play.Do("tap close\nwait no dialog HubDialog\nwait edit\nwait 1");
  for (const char* figure : {"toured_mb", "toured_twice_mb"}) {
    play.Do(vorn::kTour);
    print(figure, vorn::ResidentMegabytes(), 0);
  }
}
