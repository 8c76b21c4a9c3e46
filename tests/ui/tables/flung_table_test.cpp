// A table is flung, dragged, sent somewhere, resized and refilled at random. After every frame
// what the layout shows is held against the list itself.
#include <gtest/gtest.h>

#include <deque>
#include <random>

#include "engine/widgets/bounds.h"
#include "engine/widgets/controls/scroll_view.h"
#include "ui/tables/list_scene.h"
#include "ui/tables/qv_pooled_ui_table.h"

namespace vorn {
namespace {

// The parameters are the direction and the inversion. The deque of entries mirrors what the table
// was given, so a change has to go to both. Check runs in the layout phase and adds what it finds
// to problem, which the test reads after each step.
class FlungTable : public testing::TestWithParam<std::tuple<bool, bool>> {
 protected:
  static constexpr float kGap = 10, kSlack = 0.6f;
  struct Entry {
    int id;
    int length;  // 0: it has no cell
  };
  struct Extent {
    float start, end;  // from the view's first edge
  };

  FlungTable() {
    scene.frameTime = std::chrono::milliseconds(33);
    // Two templates, picked by the parity of the id, so a pooled cell must not come back for an
    // entry of the other kind.
    scene.Write("even.xml", "<widget/>");
    scene.Write("odd.xml", "<stack pivot='topLeft' grow='1'/>");
    table.inverted = std::get<1>(GetParam());
    onLayout = Scene::Current().phases.layout.Subscribe([this] { problem += Check(); });
    Refill();
  }

  int Between(int low, int high) { return low + random() % (high - low + 1); }
  // One entry in six gets no cell. Ids are not used twice, not even over a refill, so a stale cell
  // cannot pass for a new entry.
  Entry NewEntry() { return {nextId++, Between(0, 5) == 0 ? 0 : Between(20, Between(40, 400))}; }
  std::vector<Entry> NewEntries() {
    std::vector<Entry> made(Between(0, std::array{3, 20, 200, 5000}[Between(0, 3)]));
    for (Entry& entry : made) entry = NewEntry();
    entries.assign(made.begin(), made.end());
    return made;
  }

  void Refill() {
    list = table.Populate(NewEntries(), [this](CellSlot& slot, const Entry& entry) {
      if (entry.length == 0) return;
      auto& cell =
          slot.Take<Widget>(Service<Assets>().Load<ObjectTemplate>(entry.id % 2 ? "odd" : "even"));
      NameCell(cell.Object(), entry.id);
      across ? cell.SetWidth(entry.length) : cell.SetHeight(entry.length);
    });
  }

  void Act() {
    const float way = Between(-500, 500);
    switch (Between(0, 11)) {
      case 0:
        return Refill();
      case 1:
        return list->Replace(NewEntries());
      case 2:
        return list->Append(entries.emplace_back(NewEntry()));
      case 3:
        return list->InsertAtBeginning(entries.emplace_front(NewEntry()));
      case 4:
        // The index may be one before the list or one behind it; the strength is 0 or 20.
        return table.ScrollToIndex(Between(-1, entries.size()), Between(0, 1) * 20);
      case 5:
        return table.Object().Get<Widget>()->SetSize(Between(200, 900), Between(200, 700));
      case 6:
        return scene.hand.Tap(scene.Object("bar"), Axis() * (way / 5));
      case 7:
        return scene.hand.MoveTo(table.Object()), scene.hand.input.TurnWheel(way / 40);
      case 8:
        return scene.hand.Release();  // what follows may come in the middle of a drag
      // Values 9 to 11 end here, so a quarter of the steps are drags; one drag in four is not let
      // go and runs on into later steps.
      default:
        scene.hand.Release();
        scene.hand.MoveTo(table.Object());
        scene.hand.Press();
        scene.hand.MoveBy(Axis() * way, Between(1, 4));
        if (Between(0, 3) > 0) scene.hand.Release();
    }
  }

  Vector2 Axis() const { return across ? Vector2{1, 0} : Vector2{0, 1}; }
  const SceneObject& Frame() const { return *table.View()->Object().Parent(); }
  // Y falls down the screen, so distances are taken from the upper edge: in a frame from -300 to
  // 300, a cell from 200 to 300 gives 0 to 100.
  Extent ExtentOf(const SceneObject& object) const {
    const Rect frame = Frame().Get<Widget>()->LocalRect(), rect = WidgetBounds(object, Frame());
    return across ? Extent{rect.x - frame.x, rect.Max().x - frame.x}
                  : Extent{frame.Max().y - rect.Max().y, frame.Max().y - rect.y};
  }

  // Empty if all is well.
  std::string Check() const {
    std::vector<Entry> due;
    // A length of 0 counts as false, which leaves out the entries that have no cell.
    std::ranges::copy_if(entries, std::back_inserter(due), &Entry::length);
    if (table.inverted) std::ranges::reverse(due);
    const ScrollView& view = *table.View();
    const bool settled = !view.IsDragging() && !view.IsSpringing();
    // The margin is how far cells must reach beyond each edge: a view of 600 gives max(200, 300) /
    // 2 = 150.
    const float length = ExtentOf(Frame()).end, margin = std::max(200.0f, length / 2) / 2;

    std::vector<const SceneObject*> cells;
    for (const auto& child : scene.Object("content").Children()) cells.push_back(child.get());
    if (cells.empty()) return due.empty() || !settled ? "" : "nothing is shown";

    // If the first cell is not due, the search gives the end, and the loop below reports it.
    auto entry = std::ranges::find(due, std::stoi(cells.front()->name), &Entry::id);
    const bool hasFirst = entry == due.begin();
    const Extent first = ExtentOf(*cells.front()), last = ExtentOf(*cells.back());
    float expected = first.start;
    for (const SceneObject* cell : cells) {
      if (entry == due.end() || cell->name != std::to_string(entry->id)) return "a wrong entry";
      const Extent extent = ExtentOf(*cell);
      if (std::abs(extent.start - expected) > kSlack) return "a cell is out of place";
      if (std::abs(extent.end - extent.start - entry->length) > kSlack) return "a wrong length";
      expected += entry++->length + kGap;
    }
    const bool hasLast = entry == due.end();

    // The entry before would end at first.start - kGap; if that lies within the margin, it should
    // have a cell. The next line asks the same of the other end.
    if (!hasFirst && first.start - kGap > kSlack - margin) return "a cell is missing in front";
    if (!hasLast && last.end + kGap < length + margin - kSlack) return "a cell is missing behind";
    // While it is dragged or springs back, the list may stand off its ends and hold more cells
    // than it needs.
    if (!settled) return "";
    if (first.end < -margin - kSlack || last.start > length + margin + kSlack)
      return "one too many";
    if (first.start > kSlack) return "room before the first";
    // Room behind is right just for a short list whose first cell sits at the edge.
    if (last.end < length - kSlack && !(hasFirst && first.start > -kSlack)) return "room behind";
    return "";
  }

  const bool across = std::get<0>(GetParam());
  ListScene scene;
  QVPooledUITable& table = scene.ShowList<QVPooledUITable>(across ? "table_across" : "table", "");
  // The seed is fixed for each of the four variants, so a failing step comes again.
  std::mt19937 random{static_cast<uint32_t>(2 * across + std::get<1>(GetParam()))};
  int nextId = 0;
  std::deque<Entry> entries;
  std::shared_ptr<QVTableScalablePopulator<Entry>> list;
  std::string problem;
  // Declared last and so destroyed first: no layout can call Check once the other members are
  // going.
  Subscription onLayout;
};

TEST_P(FlungTable, AlwaysShowsExactlyTheRowsInView) {
  for (int step = 0; step < 600; ++step) {
    Act();
    scene.RunFrames(Between(0, 12));
    ASSERT_EQ(problem, "") << "in step " << step << ", with " << NamesIn(table);
  }
  // Hidden widgets count too, so a pool that grew with the steps or with the thousands of entries
  // would fail here.
  EXPECT_LT(table.Object().GetAllInChildren<Widget>(Inactive::kInclude).size(), 120u);
  EXPECT_EQ(scene.log.Lines(), std::vector<std::string>());
}

INSTANTIATE_TEST_SUITE_P(AcrossAndInverted, FlungTable,
                         testing::Combine(testing::Bool(), testing::Bool()));

}  // namespace
}  // namespace vorn
