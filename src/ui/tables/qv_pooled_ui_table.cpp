/*
 * Shows a long list with cells for just a stretch of it, the entries from first_ up to but without
 * end_. UpdateCells follows the view: it fills entries at either end of the stretch and releases
 * cells that have left the region around the view, to be used again for the same template. An
 * entry whose fill takes no cell is in the stretch but not in cells_. The cells' holder starts at
 * start_, and the rest of the list is estimated from the average step. Changes to the cells run
 * inside ChangeCells, which cannot be nested.
 */
#include "ui/tables/qv_pooled_ui_table.h"

#include <algorithm>
#include <stdexcept>

#include "engine/templates/settings.h"
#include "engine/widgets/controls/scroll_view.h"
#include "engine/widgets/layout/box.h"
#include "foundation/math/rounding.h"

namespace vorn {
namespace {

// To go further than so many entries, the table begins anew there and doesn't fill all between.
constexpr int32_t kLongestWalk = 32;

class CountedPopulator : public QVTablePopulatorInterface {
 public:
  // A negative count makes an empty list.
  CountedPopulator(int32_t count, std::function<void(CellSlot&)> fill)
      : count_(std::max(count, 0)), fill_(std::move(fill)) {}

 private:
  int32_t Count() const override { return count_; }
  void PopulateCell(CellSlot& slot) override { fill_(slot); }

  int32_t count_;
  std::function<void(CellSlot&)> fill_;
};

}  // namespace

// Listeners hear of it afterwards, and may then do as they like.
void QVPooledUITable::ChangeCells(const std::function<void()>& work) {
  // A fill that changed its own table would alter cells_ while the loops here are walking through
  // it.
  ExpectIdle();
  changing_ = true;
  try {
    work();
  } catch (...) {
    // Otherwise each later change would be refused. cellsChanged_ stays set, so the next change
    // that succeeds tells the listeners of this one too.
    changing_ = false;
    throw;
  }
  changing_ = false;
  // The mark is cleared before the event is raised, so a listener that changes the cells again
  // causes an event of its own.
  if (std::exchange(cellsChanged_, false)) visibleCellsChanged.Raise();
}

void QVPooledUITable::ExpectIdle() const {
  if (changing_) throw std::logic_error(Object().Path() + " was changed by one of its own cells.");
}

void QVPooledUITable::Declare(Settings& settings) {
  QVUIGridBase::Declare(settings);
  settings.Add("header", header);
  settings.Add("keepInvisible", keepInvisible);
  settings.Add("generateAllCellsFromStart", generateAllCellsFromStart);
  settings.Add("customPopulateRegionBounding", customPopulateRegionBounding_);
  settings.Add("canPool", canPool_);
}

void QVPooledUITable::OnRead(Reading& reading) {
  QVUIGridBase::OnRead(reading);
  // SetStart places the cells by the holder's margin at this edge, so the holder must be anchored
  // there.
  const bool fits =
      View() && Holder().Object().Parent() == &View()->Object() &&
      Holder().Wishes().place == (IsHorizontal() ? Place::kLeftEdge : Place::kTopEdge);
  if (!fits) throw Mistake("a table's cells must be in a box at the first edge of a scroll view");
}

const ObjectTemplate& QVPooledUITable::HeaderTemplate() const {
  if (!header) throw Mistake(Object().Path() + " doesn't say what its \"header\" is");
  return *header;
}

// ---- The list ----

void QVPooledUITable::Populate(int32_t count, std::function<void(CellSlot&)> fill) {
  SetPopulator(std::make_shared<CountedPopulator>(count, std::move(fill)));
}

void QVPooledUITable::RemoveAll() {
  SetPopulator(nullptr);
}

void QVPooledUITable::SetPopulator(std::shared_ptr<QVTablePopulatorInterface> populator) {
  ChangeCells([&] {
    // The old list must no longer point to this table, as others may still hold on to it.
    if (populator_) populator_->table_ = nullptr;
    // A cell's handler that is running may point into the old list.
    Scene::Current().Retire(std::exchange(populator_, std::move(populator)));
    if (populator_) populator_->table_ = this;
    RestartAt(0);
    DestroyCells();
    EstimateBounds();
    ShowEmptyNote(false);
  });
}

// Distances count from there, so that they stay small enough for a float in the longest list.
void QVPooledUITable::RestartAt(int32_t position) {
  for (PresentCell& present : cells_) Release(present);
  cells_.clear();
  // The stretch is empty now, and its entry starts at distance 0. Entries before it will get
  // negative distances as they are added.
  first_ = end_ = position;
  SetStart(0);
  View()->SetOffset({});
}

// An entry is about to come before all others.
void QVPooledUITable::ShiftPositions() {
  ExpectIdle();
  // Nothing has been filled from the top yet, so the new entry will simply be the first to come.
  if (end_ == 0) return;
  // The cells stay where they are and only their numbers change: a stretch from 0 to 5 becomes 1
  // to 6, and entry 0 is filled when the view needs it.
  ++first_, ++end_;
  for (PresentCell& present : cells_) ++present.position;
}

// ---- Following the view ----

void QVPooledUITable::UpdateCells() {
  if (!populator_) return;
  ChangeCells([&] {
    // The list may have become shorter since the last time.
    DropBeyondList();
    Cover();
    // The ends may not be where they were thought to be; and going back uncovers other entries.
    ScrollView& view = *View();
    // While the user drags, a spring runs or a child is being centred, the offset is not corrected
    // here.
    const bool isFree = !view.IsDragging() && !view.IsSpringing() && !view.centerOnChild;
    constexpr int kMostRounds = 4;
    // Each return may bring in cells whose real lengths move the ends again, hence several rounds,
    // but a limited number of them.
    for (int round = 0; isFree && round < kMostRounds; ++round) {
      if (Distance(view.Within(view.Offset()), view.Offset()) < 0.5f) break;
      view.ReturnWithin(true);
      Cover();
    }
    // The note appears once the whole list has been gone through without a cell: it is empty, or
    // no fill took one.
    ShowEmptyNote(cells_.empty() && first_ == 0 && end_ == NumberOfCells());
  });
}

void QVPooledUITable::Refresh() {
  if (!populator_) return;
  ChangeCells([&] {
    DropBeyondList();
    size_t place = 0;
    // The place advances only past entries that have a cell. If the second of three takes none,
    // the places are 0, 1 and 1.
    for (int32_t position = first_; position < end_; ++position) place += FillCell(place, position);
  });
  // The new contents may have other lengths, so the region is covered again. This comes after the
  // block because ChangeCells refuses to be nested.
  UpdateCells();
}

void QVPooledUITable::PrePopulateCells(int32_t count) {
  // Grows from the present end, wherever the view is. A later UpdateCells may release those that
  // lie outside its region.
  ChangeCells([&] {
    while (end_ < std::min(count, NumberOfCells())) GrowAtEnd();
  });
}

// Drops as it goes, so that a cell that has left is there for the next one that comes.
void QVPooledUITable::Cover() {
  JumpIfFar();
  // Set by ScrollToCell, and over as soon as the spring has stopped.
  tweening_ &= View()->IsSpringing();
  // During a drag or a scroll to a cell nothing is dropped, so the cells already filled at the
  // target are still there on arrival.
  const bool mayDrop = !KeepsAllCells() && !tweening_ && !View()->IsDragging();
  const Span region = RegionAt(Scrolled());
  do {
    if (mayDrop) DropOutside(region);
  } while (GrowInto(region));
  EstimateBounds();
}

// As when the scroll bar is pulled.
void QVPooledUITable::JumpIfFar() {
  if (KeepsAllCells()) return;
  const float scrolled = Scrolled();
  // Roughly how many entries lie between the last cell and the view. With a step of 50, an end at
  // 1000 and a view at 6000 it is 100; it is negative while the cells reach past the start of the
  // view.
  const int64_t ahead = FloorToInt((scrolled - EndCursor()) / averageStep_);
  const int64_t behind = RoundToInt((start_ - scrolled) / averageStep_);
  const int32_t count = NumberOfCells();
  // What counts is the number of entries really left: if the list ends 20 further on, walking
  // there is short enough.
  if (std::min<int64_t>(ahead, count - end_) > kLongestWalk) {
    // At the very end the table restarts behind the last entry and fills backwards, so that the
    // estimate cannot leave it short of the end.
    const bool isAtEnd = scrolled + ViewLength() + 1 >= SpanOf(View()->ContentBounds()).end;
    RestartAt(isAtEnd ? count : Saturate(std::min<int64_t>(end_ + ahead, count)));
  } else if (std::min<int64_t>(behind - CeilToInt(ViewLength() / averageStep_), first_) >
             kLongestWalk) {
    // With first_ at 200, 150 entries behind and a view 10 entries long, 140 would have to be
    // walked, so the table restarts at 50.
    RestartAt(Saturate(std::max<int64_t>(first_ - behind, 0)));
  }
}

// By one entry, if any is missing.
bool QVPooledUITable::GrowInto(Span region) {
  // These tests are the opposites of those in DropOutside. If they overlapped, Cover would drop
  // and refill the same entry without end.
  if (end_ < NumberOfCells() && (generateAllCellsFromStart || EndCursor() < region.end)) {
    GrowAtEnd();
  } else if (first_ > 0 && (generateAllCellsFromStart || start_ - Holder().Gap() > region.start)) {
    GrowAtBeginning();
  } else {
    return false;
  }
  return true;
}

void QVPooledUITable::GrowAtEnd() {
  // The end moves on even if the fill takes no cell, so that the entry counts as done and is not
  // asked for again at once.
  FillCell(cells_.size(), end_++);
}

void QVPooledUITable::GrowAtBeginning() {
  // The start moves back by the length of the new cell, which leaves the others where they were.
  // An entry without a cell moves nothing.
  if (FillCell(0, --first_)) SetStart(start_ - StepOf(cells_.front()));
}

void QVPooledUITable::DropOutside(Span region) {
  while (!cells_.empty() && EndCursor() - StepOf(cells_.back()) >= region.end) {
    // Entries after this one that took no cell leave the stretch with it, and are asked again when
    // the view comes back.
    end_ = cells_.back().position;
    Release(cells_.back());
    cells_.pop_back();
  }
  while (!cells_.empty()) {
    const float next = start_ + StepOf(cells_.front());
    if (next - Holder().Gap() > region.start) break;
    first_ = cells_.front().position + 1;
    Release(cells_.front());
    cells_.pop_front();
    // Makes up for the cell that has gone, so that those behind it don't jump.
    SetStart(next);
  }
}

void QVPooledUITable::DropBeyondList() {
  end_ = std::min(end_, NumberOfCells());
  // After end_, so that the stretch is never turned round: one from 60 to 70 in a list cut to 50
  // becomes an empty one at 50.
  first_ = std::min(first_, end_);
  for (; !cells_.empty() && cells_.back().position >= end_; cells_.pop_back()) {
    Release(cells_.back());
  }
}

void QVPooledUITable::ScrollToCell(int32_t position, float point, float strength) {
  if (position < 0 || position >= NumberOfCells()) return;
  ChangeCells([&] {
    // Worked out before RestartAt changes first_: 1 when the entry lies before the present cells,
    // so that the view arrives from behind it.
    const float comesFrom = position < first_ ? 1 : -1;
    const bool isFar =
        !KeepsAllCells() && std::max(first_ - position, position - end_) > kLongestWalk;
    if (isFar) RestartAt(position);
    while (first_ > position) GrowAtBeginning();
    while (end_ <= position) GrowAtEnd();

    // For an entry without a cell, the place where that would be.
    const auto next = std::ranges::find_if(cells_, [&](const PresentCell& present) {
      return present.position >= position && present.object;
    });
    // If no cell follows the entry either, the end of the cells is brought to the middle of the
    // view.
    const float target = next != cells_.end() ? ScrolledToCentre(*next->object, point)
                                              : EndCursor() - ViewLength() / 2;
    // The surroundings of the target are filled beforehand, so that the bounds there are known
    // when the scrolling starts.
    for (const Span region = RegionAt(target); GrowInto(region);) continue;
    EstimateBounds();
    // After a restart the old distances mean nothing. The view is put one length away from the
    // target, and scrolls the rest of the way from the side it would have come from.
    if (isFar) ScrollWithin(target + comesFrom * ViewLength(), 0);
    ScrollWithin(target, strength);
    tweening_ = strength > 0;
  });
}

// ---- Distances ----

QVPooledUITable::Span QVPooledUITable::RegionAt(float scrolled) const {
  const float length = ViewLength();
  // The margin is for both sides together. A view 600 long at 1000 gets 300, so its region runs
  // from 850 to 1750.
  const float margins = customPopulateRegionBounding_ > 0 ? customPopulateRegionBounding_
                                                          : std::max(200.0f, length / 2);
  return {scrolled - margins / 2, scrolled + length + margins / 2};
}

// From its start to that of the next cell.
float QVPooledUITable::StepOf(const PresentCell& present) const {
  // An inactive cell takes up no room, not even the gap after it.
  if (!present.object || !present.object->IsActive()) return 0;
  const Widget& widget = *present.object->Get<Widget>();
  return Along(widget.Size() + widget.Wishes().margin.Sum()) + Holder().Gap();
}

// Where the next cell would begin.
float QVPooledUITable::EndCursor() const {
  // The gap after the last cell is included: from 100, two cells of 50 with gaps of 10 end at 220.
  float cursor = start_;
  for (const PresentCell& present : cells_) cursor += StepOf(present);
  return cursor;
}

void QVPooledUITable::SetStart(float start) {
  start_ = start;
  LayoutWishes wishes = Holder().Wishes();
  (IsHorizontal() ? wishes.margin.left : wishes.margin.top) = start;
  Holder().SetWishes(wishes);
}

// For the view and its bar. An end is exact as soon as its cell is present.
void QVPooledUITable::EstimateBounds() {
  const float length = Along(Holder().Size());
  if (!cells_.empty()) {
    // Entries without a cell count too, which lowers the average. It is at least 1 because
    // JumpIfFar divides by it. Five entries 240 long with gaps of 10 give 50; if they are 10 to 14
    // of 100 and start at 0, the bounds run from -500 to 4490.
    averageStep_ = std::max(Round((length + Holder().Gap()) / (end_ - first_)), 1.0f);
  }
  View()->SetContentBounds(RectOf(
      {start_ - averageStep_ * first_, start_ + length + averageStep_ * (NumberOfCells() - end_)}));
}

// ---- Cells ----

std::vector<SceneObject*> QVPooledUITable::CellObjects() const {
  std::vector<SceneObject*> objects;
  for (const PresentCell& present : cells_) {
    if (present.object) objects.push_back(present.object);
  }
  return objects;
}

// Gives whether the entry has a cell afterwards, which is then `cells_[place]`.
bool QVPooledUITable::FillCell(size_t place, int32_t position) {
  // When an entry is filled again its record is already here and keeps its cell, which TakeCell
  // can then reuse.
  if (place == cells_.size() || cells_[place].position != position) {
    cells_.insert(cells_.begin() + place, {position});
  }
  CellSlot slot(*this, place, Mirrored(position));
  populator_->PopulateCell(slot);
  cellsChanged_ = true;
  if (slot.taken_) return true;
  // The fill took nothing, so a cell from an earlier fill goes as well.
  Release(cells_[place]);
  cells_.erase(cells_.begin() + place);
  return false;
}

SceneObject& QVPooledUITable::TakeCell(size_t place, const ObjectTemplate& from) {
  PresentCell& present = cells_[place];
  // The same template lets the entry keep its object, and with it its place among the siblings.
  if (present.object && present.from == &from) {
    present.object->SetActive(true);
    return *present.object;
  }
  Release(present);
  SceneObject& object = PooledInstance(from);
  present.object = &object;
  present.from = &from;
  const auto next = std::find_if(cells_.begin() + place + 1, cells_.end(),
                                 [](const PresentCell& other) { return other.object != nullptr; });
  // Keeps the holder's children in the order of cells_, also when a cell is added at the beginning
  // or replaced in the middle.
  if (next != cells_.end()) object.SetSiblingIndex(next->object->SiblingIndex());
  return object;
}

SceneObject& QVPooledUITable::PooledInstance(const ObjectTemplate& from) {
  auto& pool = pools_[&from];
  while (!pool.empty()) {
    SceneObject* waiting = pool.front();
    pool.pop_front();
    // An object that was destroyed while it waited leaves an empty handle behind.
    if (!waiting) continue;
    waiting->SetActive(true);
    waiting->SetParent(&Holder().Object(), Keep::kLocalPose);
    return *waiting;
  }
  SceneObject& made = NewCell(from);
  // Cells that grow would be as long as the longest that happens to be present.
  Widget& widget = *made.Get<Widget>();
  LayoutWishes wishes = widget.Wishes();
  wishes.grow = 0;
  widget.SetWishes(wishes);
  return made;
}

void QVPooledUITable::Release(PresentCell& present) {
  // Cleared first, so that releasing the same record again does nothing.
  SceneObject* object = std::exchange(present.object, nullptr);
  if (!object) return;
  cellsChanged_ = true;
  if (!idle_) {
    idle_ = &SceneObject::Create("idle", &Object());
    // Whatever is put under an inactive parent is not shown.
    idle_->SetActive(false);
  }
  // A cell that is to be destroyed is moved as well, so that it is out of the holder at once.
  object->SetParent(idle_, Keep::kLocalPose);
  canPool_ ? void(pools_[present.from].emplace_back(object)) : object->Destroy();
}

REGISTER_COMPONENT(QVPooledUITable);

}  // namespace vorn
