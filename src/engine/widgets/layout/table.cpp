/*
 * Lays the shown children out in rows, from left to right and top to bottom. Widths come first,
 * since the height of a row depends on the widths of its cells; natural sizes and Arrange use the
 * same two steps, ColumnWidths and RowHeights. Grid replaces just these two, to make all its cells
 * alike, and leaves the placing to Table. Both steps get no size while the natural one is sought,
 * and then nothing is fitted.
 */
#include "engine/widgets/layout/table.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "engine/templates/settings.h"

namespace vorn {

// With 0 or less a table puts everything in one row, and a grid takes as many columns as fit.
void Table::SetColumns(int32_t columns) {
  columns_ = columns;
  Resize();
}

// Hidden children are dropped, so an index alone tells the column and the row.
Table::Items Table::Shown() const {
  Items shown;
  for (const Item& item : Children()) {
    if (item.shown) shown.push_back(item);
  }
  return shown;
}

float Table::Total(const Lengths& lengths) const {
  // Without the check, size() - 1 would wrap around when there are no lengths. Three of 50 with a
  // gap of 10 make 170.
  return lengths.empty() ? 0
                         : std::reduce(lengths.begin(), lengths.end(), gap_ * (lengths.size() - 1));
}

Table::Lengths Table::ColumnWidths(const Items& shown, std::optional<float> width) const {
  const size_t columns = columns_ > 0 ? columns_ : shown.size();
  Lengths widths, shares;
  for (size_t i = 0; i < shown.size(); ++i) {
    // There are never more columns than children, so dividing by widths.size() elsewhere matches
    // `columns` here.
    if (i < columns) widths.push_back(0), shares.push_back(0);
    widths[i % columns] = std::max(widths[i % columns], WidthOf(*shown[i].widget));
    shares[i % columns] = std::max(shares[i % columns], shown[i].widget->Wishes().grow);
  }
  const float allShares = std::reduce(shares.begin(), shares.end());
  if (!width || allShares <= 0) return widths;
  const float spare = *width - Total(widths);
  for (size_t i = 0; i < widths.size(); ++i) {
    // Widths 50 and 50 with shares 1 and 3 in 200, without a gap, become 75 and 125. If spare is
    // below 0, the growing columns shrink and the others hold.
    widths[i] = std::max(std::floor(widths[i] + spare * shares[i] / allShares), 0.0f);
  }
  return widths;
}

Table::Lengths Table::RowHeights(const Items& shown, const Lengths& widths,
                                 std::optional<float> /*height*/) const {
  Lengths heights;
  for (size_t i = 0; i < shown.size(); ++i) {
    // `widths` is empty only when nothing is shown, and then the loop doesn't run.
    const size_t column = i % widths.size(), row = i / widths.size();
    if (column == 0) heights.push_back(0);
    heights[row] = std::max(heights[row], HeightInCell(*shown[i].widget, widths[column]));
  }
  return heights;
}

float Table::NaturalWidth() const {
  return Total(ColumnWidths(Shown(), std::nullopt)) + padding_.Sum().x;
}

float Table::NaturalHeight(float width) const {
  const Items shown = Shown();
  return Total(RowHeights(shown, ColumnWidths(shown, width - padding_.Sum().x), std::nullopt)) +
         padding_.Sum().y;
}

void Table::Arrange() {
  const Rect inner = Inset(RectAsLaidOut(), padding_);
  const Items shown = Shown();
  const Lengths widths = ColumnWidths(shown, inner.width);
  const Lengths heights = RowHeights(shown, widths, inner.height);
  Vector2 corner{inner.x, inner.Max().y};
  float wider = 0;  // in a last row that isn't full
  for (size_t i = 0; i < shown.size(); ++i) {
    const size_t column = i % widths.size(), row = i / widths.size();
    if (column == 0 && row > 0) corner = {inner.x, corner.y - heights[row - 1] - gap_};
    if (column == 0) {
      const size_t count = std::min(shown.size() - i, widths.size());
      float left = 0;
      // Adds up the columns that the last row leaves empty. With four of 50, a gap of 10 and two
      // children, left is 120: kCenter moves the row by 60, kSpread makes both cells 60 wider. In
      // a full row it is 0.
      for (size_t free = count; free < widths.size(); ++free) left += widths[free] + gap_;
      if (justify_ == Justify::kCenter) corner.x += left / 2;
      if (justify_ == Justify::kSpread) wider = std::floor(left / count);
    }
    const float width = widths[column] + wider;
    PutInCell(*shown[i].widget, {corner.x, corner.y - heights[row], width, heights[row]});
    corner.x += width + gap_;
  }
  // Hidden children take no cell. Each is measured in the first column's width and put at the top
  // left.
  for (const Item& item : Children()) {
    if (item.shown) continue;
    const float width = widths.empty() ? WidthOf(*item.widget) : widths.front();
    const float height = HeightInCell(*item.widget, width);
    PutInCell(*item.widget, {inner.x, inner.Max().y - height, width, height});
  }
}

void Table::Declare(Settings& settings) {
  Box::Declare(settings);
  settings.Add("columns", columns_);
}

Grid::Lengths Grid::ColumnWidths(const Items& shown, std::optional<float> width) const {
  float cell = 0;
  for (const Item& item : shown) cell = std::max(cell, WidthOf(*item.widget));
  cell = cellWidth_.value_or(cell);
  size_t columns = columns_ > 0 ? columns_ : shown.size();
  if (width && columns_ > 0 && !cellWidth_) {
    // One gap is added since there is one fewer than columns: 320 with a gap of 10 and three
    // columns gives 330 / 3 - 10 = 100.
    cell = std::max(std::floor((*width + gap_) / columns - gap_), 0.0f);
  } else if (width && columns_ <= 0 && cell + gap_ > 0) {
    // Cells of 100 with a gap of 10 fit 330 / 110 = 3 times into 320. At least one column is kept,
    // even if it is too wide, and no more than there are children.
    columns = std::min<float>(columns, std::max((*width + gap_) / (cell + gap_), 1.0f));
  }
  Lengths widths;
  while (widths.size() < columns) widths.push_back(cell);
  return widths;
}

Grid::Lengths Grid::RowHeights(const Items& shown, const Lengths& widths,
                               std::optional<float> height) const {
  Lengths heights = Table::RowHeights(shown, widths, height);
  // The maximum below needs at least one row.
  if (heights.empty()) return heights;
  float cell = cellHeight_.value_or(std::ranges::max(heights));
  const auto grows = [](const Item& item) { return item.widget->Wishes().grow > 0; };
  // One growing child is enough for all rows to share the height: 210 with a gap of 10 and two
  // rows gives 100 each.
  if (height && !cellHeight_ && std::ranges::any_of(shown, grows)) {
    cell = std::max(std::floor((*height + gap_) / heights.size() - gap_), 0.0f);
  }
  std::ranges::fill(heights, cell);
  return heights;
}

void Grid::Declare(Settings& settings) {
  Table::Declare(settings);
  settings.Add("cellWidth", cellWidth_);
  settings.Add("cellHeight", cellHeight_);
}

REGISTER_ELEMENT(Table, "table");
REGISTER_ELEMENT(Grid, "grid");

}  // namespace vorn
