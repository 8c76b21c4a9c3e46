// What a dialog of 300 widgets costs: to open, to draw, and to stand still.
#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <cstdio>

#include "allocation_count.h"
#include "engine/assets/assets.h"
#include "engine/drawing/drawing.h"
#include "engine/scene/stepped_scene.h"
#include "engine/templates/element.h"
#include "engine/templates/object_template.h"
#include "engine/widgets/text/label.h"
#include "engine/widgets/ui_utils.h"
#include "engine/widgets/widget_system.h"
#include "system/files/packaged_resources.h"

namespace {

using namespace vorn;

// A list of offers below a row of pictures.
std::string DialogXml() {
  // The one argument fills each {0}: the first row reads "Offer number 1", "1h 20m" and "1,500",
  // the last one 24. So the texts differ from row to row.
  std::string rows;
  for (int i = 0; i < 24; ++i) {
    rows += fmt::format(R"(<row style="card"><sprite sprite="alloy"/>
        <column grow="1"><label style="strong" text="Offer number {0}"/>
          <label style="hint" text="It holds [3ecf6e]{0} more[-] than the last, and won't wait."/></column>
        <label style="small" text="{0}h 20m"/>
        <use template="ui/parts/button" style="confirm" icon="gold" amount="{0},500"/></row>)",
                        i + 1);
  }
  // The rows are put inside the list's element, so both closing tags have to follow them.
  return R"(<use template="ui/parts/dialog" title="Offers" width="900" height="640">
      <row><sprite atlas="samples/buildings" sprite="mortar" height="64"/>
        <sprite atlas="samples/buildings" sprite="arc_coil" height="64"/></row>
      <use template="ui/parts/list">)" +
         rows + "</use></use>";
}

// Runs the work once, on this thread, and gives the wall-clock time it took.
template <class Work>
double Milliseconds(Work work) {
  const auto start = std::chrono::steady_clock::now();
  work();
  return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start)
      .count();
}

}  // namespace

int main() {
  SteppedScene stepped;
  Assets& assets = Service<Assets>();
  assets.Mount(std::make_unique<AssetFolder>(UnpackedAssets()));
  SceneObject& root = assets.Load<ObjectTemplate>("ui/root").Instantiate();
  ObjectTemplate dialog;
  dialog.ReadXml(ParseXml(DialogXml(), "dialog.xml"));

  Handle<SceneObject> shown;
  const auto open = [&] {
    // Empty at the first call. Later the old dialog goes and a frame runs before the clock starts,
    // so that closing is not counted as opening.
    if (shown) shown->DestroyNow();
    stepped.RunFrames();
    return Milliseconds([&] {
      // The time covers both the making of the objects and the first frame with them.
      shown = &UIUtils::AddChild(root, dialog);
      stepped.RunFrames();
    });
  };
  std::printf("widgets.first_open_ms %.2f\n", open());  // with the drawing of its glyphs
  double best = 1e9;
  // Each round replaces the dialog of the one before. The last one stays open, and all figures
  // below are taken from it.
  for (int round = 0; round < 50; ++round) best = std::min(best, open());
  std::printf("widgets.open_ms %.2f\n", best);
  std::printf("widgets.count %zu\n", shown->GetAllInChildren<Widget>().size());
  // Kept as a reference, because the loop at the end reads it anew after each frame.
  const WidgetSystem::Figures& figures = Service<WidgetSystem>().LastFrame();
  std::printf("widgets.draw_calls %d\n", figures.drawCalls);

  // Used again, now for frames in which the dialog merely stands there.
  best = 1e9;
  for (int frame = 0; frame < 100; ++frame)
    best = std::min(best, Milliseconds([&] { stepped.RunFrames(); }));
  std::printf("widgets.still.ms %.3f\n", best);

  // These two count the drawing as well.
  Service<Drawing>().Start(Gpu::OpenOffScreen());
  // What the first drawn frames allocate and build stays out of the count, which starts after
  // them.
  stepped.RunFrames(3);
  // The counter runs on from the start of the process, so the difference is what matters. Both
  // results are totals over the ten frames, not figures for one.
  const size_t before = allocations;
  int rebuilt = 0;
  for (int frame = 0; frame < 10; ++frame) {
    stepped.RunFrames();
    // The figures tell of one frame, so they are added up.
    rebuilt += figures.panelsRebuilt;
  }
  std::printf("widgets.still.allocs %zu\n", allocations - before);
  std::printf("widgets.still.rebuilds %d\n", rebuilt);
}
