// What a frame costs in which a table scrolls, with 100 rows and with 100,000.
#include <algorithm>
#include <chrono>
#include <cstdio>
#include <numeric>

#include "engine/assets/assets.h"
#include "engine/scene/stepped_scene.h"
#include "engine/templates/element.h"
#include "engine/widgets/controls/scroll_view.h"
#include "engine/widgets/text/label.h"
#include "engine/widgets/ui_utils.h"
#include "system/files/packaged_resources.h"
#include "ui/tables/qv_pooled_ui_table.h"

namespace {

using namespace vorn;

// Together these move the view 120 * 40 = 4,800 units a round.
constexpr int kFrames = 120, kRounds = 15;
constexpr float kSpeed = 40;  // [units a frame]

// Heights go round in threes, 64, 80, 96, so the rows average 80 and the table cannot reckon with
// one height for all. The text has six digits for any number below 900,000, so neither list has
// longer names to lay out.
void FillRow(Widget& row, int number) {
  row.SetHeight(64 + number % 3 * 16);
  row.Object().GetInChildren<Label>()->SetText("Player " + std::to_string(100'000 + number));
}

// [ms] for a frame, from the middle of the list on.
double ScrollingFrame(SteppedScene& stepped, QVPooledUITable& table, int rows) {
  std::vector<int> numbers(rows);
  std::iota(numbers.begin(), numbers.end(), 0);
  table.Populate(std::move(numbers), FillRow);
  // With 100 rows this starts at row 10, with 100,000 at row 49,960. The way of 4,800 units is
  // about 60 rows, so even the short list does not run into its end, where scrolling would cost
  // less. Fewer than 80 rows would make the index negative.
  table.ScrollToIndex(rows / 2 - 40, 0);
  // Filling the table and the first layout happen before the clock starts.
  stepped.RunFrames();

  ScrollView& view = *table.View();
  const auto start = std::chrono::steady_clock::now();
  for (int frame = 0; frame < kFrames; ++frame) {
    view.SetOffset(view.Offset() + Vector2{0, kSpeed});
    stepped.RunFrames();
  }
  return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start)
             .count() /
         kFrames;
}

}  // namespace

int main() {
  SteppedScene stepped;
  Assets& assets = Service<Assets>();
  assets.Mount(std::make_unique<AssetFolder>(UnpackedAssets()));
  ObjectTemplate row;
  row.ReadXml(ParseXml(R"(<row style="card"><sprite sprite="gold"/><label style="strong" grow="1"/>
      <label style="hint" text="Level 7"/><use template="ui/parts/button" text="Visit"/></row>)",
                       "row.xml"));
  SceneObject& root = assets.Load<ObjectTemplate>("ui/root").Instantiate();
  SceneObject& shown = UIUtils::AddChild(root, assets.Load<ObjectTemplate>("ui/parts/table"));
  shown.Get<Widget>()->SetSize(900, 600);
  QVPooledUITable& table = *shown.Get<QVPooledUITable>();
  // The table gets the address, so the template has to live through all rounds.
  table.cell = &row;

  // By turns, so that whatever else the machine does falls on both.
  double few = 1e9, many = 1e9;
  for (int round = 0; round < kRounds; ++round) {
    // The fastest round counts, since disturbances can only add time.
    few = std::min(few, ScrollingFrame(stepped, table, 100));
    many = std::min(many, ScrollingFrame(stepped, table, 100'000));
  }
  std::printf("table.rows_100.frame_ms %.3f\n", few);
  std::printf("table.rows_100k.frame_ms %.3f\n", many);
  // Near 1 when the cost of a frame does not depend on the number of rows.
  std::printf("table.rows_100k_vs_100 %.2f\n", many / few);
  // Read after the last round, thus with 100,000 rows.
  std::printf("table.cells %zu\n", table.Cells().size());
}
