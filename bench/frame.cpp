// The big battle with all its views and the HUD, at 1280 by 720 with the low device profile and the
// whole base in sight: what a frame costs us, and what it costs with the GL.

#include <GLES3/gl3.h>
#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <ctime>
#include <numeric>
#include <vector>

#include "allocation_count.h"
#include "content/device/vorn_device.h"
#include "counting_gpu.h"
#include "engine/drawing/drawing.h"
#include "foundation/logging/logger.h"
#include "screens/battle/hud/battle_hud.h"
#include "screens/shared/portraits/connect_portraits.h"
#include "session/stepped_client.h"
#include "sim/battle/validation/recorded_battle.h"
#include "sim/battle/world_display_bridge.h"
#include "sim/world/tile_world.h"
#include "ui/connect_ui.h"
#include "view/world/world_preview.h"

namespace vorn {
namespace {

// One figure for each frame.
struct Series : std::vector<double> {
  double Mean() const { return std::accumulate(begin(), end(), 0.0) / static_cast<double>(size()); }
  double Most() const { return *std::max_element(begin(), end()); }
  double Percentile(size_t percent) {
    std::sort(begin(), end());
    return at(size() * percent / 100);
  }
};

// Our own work is one thread's, and so isn't lengthened by whatever else the machine does.
double ThreadMilliseconds() {
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

double WallMilliseconds() {
  const auto now = std::chrono::steady_clock::now().time_since_epoch();
  return std::chrono::duration<double, std::milli>(now).count();
}

// Calls `runFrame(client)` until the battle is over.
template <class RunFrame>
void PlayBigBattle(const std::function<std::unique_ptr<Gpu>()>& openGpu, RunFrame runFrame) {
  SteppedClient client;
  Service<Drawing>().Start(openGpu());
  Service<VornDevice>().GetAndApplyProfile(Data(), {.model = "software graphics"});
  client.PlayMocked("lumarch", [](Session& session) {
    ConnectUi(session);
    WorldPreview::Connect(session);
    ConnectPortraits(session);
    ConnectBattleHud(session);
  });
  WorldPreview preview(client);
  RecordedBattle& battle = preview.ShowBattle("big");
  battle.World().DisplayBridge().SetHud(config::HudType::Battle, /*canExit=*/true,
                                        /*hidden=*/false);
  client.RunFrames();
  while (!battle.IsFinished()) runFrame(client);
}

void MeasureOwnWork() {
  GpuCounts counts;
  Series milliseconds, calls, triangles, allocated;
  PlayBigBattle([&] { return std::make_unique<CountingGpu>(counts); },
                [&](SteppedClient& client) {
                  counts = {};
                  const size_t allocationsBefore = allocations;
                  const double start = ThreadMilliseconds();
                  client.RunFrames();
                  const double spent = ThreadMilliseconds() - start;
                  allocated.push_back(static_cast<double>(allocations - allocationsBefore));
                  milliseconds.push_back(spent);
                  calls.push_back(static_cast<double>(counts.calls));
                  triangles.push_back(static_cast<double>(counts.triangles));
                });
  fmt::print("frame.frames {}\n", milliseconds.size());
  fmt::print("frame.own_ms {:.3f}\n", milliseconds.Mean());
  fmt::print("frame.own_p99_ms {:.3f}\n", milliseconds.Percentile(99));
  fmt::print("frame.draw_calls {:.0f}\n", calls.Most());  // in the busiest frame, like the next
  fmt::print("frame.triangles {:.0f}\n", triangles.Most());
  fmt::print("frame.allocations {:.1f}\n", allocated.Mean());
}

void MeasureWithGl() {
  constexpr int kDrawnEvery = 10;  // no multiple of the three frames from tick to tick
  Series milliseconds;
  int frame = 0;
  PlayBigBattle(Gpu::OpenOffScreen, [&](SteppedClient& client) {
    const bool drawn = frame++ % kDrawnEvery == 0;
    Service<Drawing>().drawsFrames = drawn;
    const double start = WallMilliseconds();
    client.RunFrames();
    glFinish();
    if (drawn) milliseconds.push_back(WallMilliseconds() - start);
  });
  fmt::print("frame.total_ms {:.2f}\n", milliseconds.Mean());
}

}  // namespace
}  // namespace vorn

int main() {
  vorn::Logger::Init({});
  vorn::MeasureOwnWork();
  vorn::MeasureWithGl();
}
