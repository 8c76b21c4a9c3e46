// Boxes that fill cells from left to right and from top to bottom. In a <table> each column is as
// wide and each row as high as its children need; in a <grid> all cells are alike.
#pragma once

#include <cstdint>

#include "engine/widgets/layout/box.h"

namespace vorn {

// Spare width goes to the columns that have a child that grows. With justify="center" a last row
// that isn't full stands in the middle, with justify="spread" it fills the whole width.
class Table : public Box {
 public:
  void SetColumns(int32_t columns);
  void Declare(Settings& settings) override;

 protected:
  using Lengths = SmallVector<float, 16>;

  // Without a width or a height: what the children need.
  virtual Lengths ColumnWidths(const Items& shown, std::optional<float> width) const;
  virtual Lengths RowHeights(const Items& shown, const Lengths& widths,
                             std::optional<float> height) const;

  int32_t columns_ = 0;  // 0: all in one row, or in a grid as many as fit

 private:
  float NaturalWidth() const override;
  float NaturalHeight(float width) const override;
  void Arrange() override;
  Items Shown() const;
  float Total(const Lengths& lengths) const;
};

// A cell is as large as it is set, or else as the largest child; with a number of columns it shares
// the whole width, and if a child grows the whole height.
class Grid : public Table {
 public:
  void Declare(Settings& settings) override;

 private:
  Lengths ColumnWidths(const Items& shown, std::optional<float> width) const override;
  Lengths RowHeights(const Items& shown, const Lengths& widths,
                     std::optional<float> height) const override;

  std::optional<float> cellWidth_, cellHeight_;
};

}  // namespace vorn
