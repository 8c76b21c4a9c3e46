// What it costs to open a dialog, as the journeys meet them, and how much memory a visit of all of
// them and a big battle takes. The GL does nothing here, so its own work and memory don't count;
// those of the gateway, which runs in the same process, do. Arguments name journeys to play instead
// of all that a player could make: developers' tools load every asset there is.
#include <fmt/format.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <map>
#include <sstream>
#include <utility>

#include "counting_gpu.h"
#include "driver/driver.h"
#include "engine/assets/decoder.h"
#include "engine/drawing/drawing.h"
#include "engine/drawing/textures/texture.h"
#include "system/files/temporary_folder.h"
#include "system/memory/share_freed_memory.h"
#include "ui/dialogs/root_ui.h"

namespace vorn {
namespace {

constexpr int kRounds = 3;           // each in a process of its own, all at once
constexpr char kPeak[] = "peak";     // stands among the openings, in megabytes
constexpr int kFramesOfOpening = 3;  // in which it is made, begins, and is first drawn

// Takes the pictures over when they are first drawn, as the GL does.
class BlankGpu : public CountingGpu {
 public:
  using CountingGpu::CountingGpu;
  void Draw(const Call& call) override {
    CountingGpu::Draw(call);
    for (const Properties* properties : call.properties) {
      const Properties::Value* value = properties ? properties->Find(kMainTexture) : nullptr;
      const auto* texture = value ? std::get_if<Handle<const Texture>>(value) : nullptr;
      if (texture && *texture) TakeOver(**texture);
    }
  }
  Image Read(const Texture& target) override {
    return {target.Width(), target.Height(), PixelFormat::kRgba};
  }

 private:
  static void TakeOver(const Texture& texture) {
    if (!texture.gpuCopy) texture.gpuCopy = std::make_unique<GpuCopy>();
    if (!std::exchange(texture.gpuCopy->isStale, false)) return;
    texture.Pixels();  // waits for them, if they are still being decoded
    texture.ForgetPixels();
  }
};

struct Cost {
  double own = 0, wall = 0;  // [ms] of the main thread alone, and until the frame was done

  static Cost Now() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    const auto now = std::chrono::steady_clock::now().time_since_epoch();
    return {static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6,
            std::chrono::duration<double, std::milli>(now).count()};
  }
};

// By the journey, the dialog's class, and the how manieth it is there.
using Openings = std::map<std::string, Cost>;

class Stopwatch {
 public:
  Openings openings;
  std::string journey;

  void RunFrame(Scene& scene) {
    const bool hadRoot = RootUI::Find();
    if (hadRoot && root_.Get() != RootUI::Find()) {
      root_ = RootUI::Find();
      onOpened_ = root_->dialogOpened.Subscribe([this](const QVBaseDialog& dialog) {
        opening_ = fmt::format("{} {} {}", journey, dialog.ClassName(), ++count_);
        framesLeft_ = kFramesOfOpening;
      });
    }
    const Cost before = Cost::Now();
    scene.RunFrame();
    const Cost after = Cost::Now();
    if (framesLeft_ == 0) return;
    --framesLeft_;
    Cost& worst = openings[opening_];
    worst.own = std::max(worst.own, after.own - before.own);
    worst.wall = std::max(worst.wall, after.wall - before.wall);
  }

 private:
  Handle<RootUI> root_;
  Subscription onOpened_;
  std::string opening_;
  int count_ = 0, framesLeft_ = 0;
};

// All in one process, as a long session is: memory that one of them leaves behind counts.
void PlayRound(const std::vector<std::filesystem::path>& journeys, const std::string& result) {
  const TemporaryFolder shots;
  GpuCounts counts;
  Stopwatch stopwatch;
  RigOptions options;
  options.draws = false;
  options.runFrame = [&](Scene& scene) { stopwatch.RunFrame(scene); };
  options.setUp = [&](Game&) {
    Service<Drawing>().Start(std::make_unique<BlankGpu>(counts));
    Service<Drawing>().drawsFrames = true;
    Service<Decoder>().worksAhead = true;
  };
  const auto play = [&](std::istream& script, const std::string& name) {
    stopwatch.journey = name;
    if (!Driver(options, shots.PathOf(""), std::cerr).Play(script, name)) std::_Exit(1);
  };
  for (const auto& file : journeys) {
    std::ifstream script(file);
    play(script, file.stem());
  }
  std::istringstream battle("wait home\nreplay big\nwait 90\n");
  play(battle, "big battle");

  std::ofstream out(result);
  for (const auto& [opening, cost] : stopwatch.openings) {
    out << opening << '\t' << cost.own << '\t' << cost.wall << '\n';
  }
  rusage usage{};
  getrusage(RUSAGE_SELF, &usage);
  out << kPeak << '\t' << usage.ru_maxrss / 1024.0 << "\t0\n";
}

bool UsesConsole(const std::filesystem::path& journey) {
  std::ifstream script(journey);
  for (std::string line; std::getline(script, line);) {
    if (line == "given console") return true;
  }
  return false;
}

int Measure(const std::vector<std::filesystem::path>& journeys) {
  const TemporaryFolder results;
  for (int round = 0; round < kRounds; ++round) {
    if (::fork() != 0) continue;
    PlayRound(journeys, results.PathOf(std::to_string(round)));
    std::_Exit(0);
  }
  bool passed = true;
  for (int round = 0, status = 0; round < kRounds; ++round) {
    ::wait(&status);
    passed &= status == 0;
  }
  if (!passed) return 1;

  Openings best;  // what the machine did beside it is in none of them
  for (const std::string& name : results.Names()) {
    std::istringstream lines(results.ReadRequired(name));
    std::string opening;
    while (std::getline(lines, opening, '\t')) {
      Cost cost;
      lines >> cost.own >> cost.wall >> std::ws;
      const auto [place, isNew] = best.emplace(opening, cost);
      place->second.own = std::min(place->second.own, cost.own);
      place->second.wall = std::min(place->second.wall, cost.wall);
    }
  }
  const double peakMegabytes = best.extract(kPeak).mapped().own;
  std::map<std::string, std::pair<Cost, std::string>> byDialog;  // with where it was slowest
  for (const auto& [opening, cost] : best) {
    std::istringstream words(opening);
    std::string journey, dialog;
    words >> journey >> dialog;
    auto& worst = byDialog[dialog];
    if (cost.own > worst.first.own) worst = {cost, journey};
  }
  std::vector<std::pair<std::string, std::pair<Cost, std::string>>> order(byDialog.begin(),
                                                                          byDialog.end());
  std::ranges::sort(order, std::greater(), [](const auto& each) { return each.second.first.own; });
  if (order.empty()) return 1;

  fmt::print("screens.open_worst_ms {:.1f}\n", order.front().second.first.own);
  fmt::print("screens.peak_mb {:.0f}\n", peakMegabytes);
  order.resize(std::min<size_t>(order.size(), 3));
  fmt::print("# slowest:");
  for (const auto& [dialog, worst] : order) {
    const auto& [cost, journey] = worst;
    fmt::print(" {} {:.1f} ms (wall {:.1f}, {})", dialog, cost.own, cost.wall, journey);
  }
  fmt::print("\n");
  return 0;
}

}  // namespace
}  // namespace vorn

int main(int argc, char** argv) {
  vorn::ShareFreedMemory();  // as the game does
  std::vector<std::filesystem::path> journeys(argv + 1, argv + argc);
  if (journeys.empty()) {
    for (const auto& each : std::filesystem::directory_iterator(JOURNEYS)) {
      const bool isJourney = each.path().extension() == ".journey";
      if (isJourney && !vorn::UsesConsole(each)) journeys.push_back(each);
    }
  }
  std::ranges::sort(journeys);
  return vorn::Measure(journeys);
}
