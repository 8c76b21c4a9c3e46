/*
 * Prints in two passes, as a column's width is known only after all rows, the header among them,
 * have been measured.
 */
#include "table.h"

#include <fmt/format.h>

#include <algorithm>

namespace vorn {

void Table::Print() const {
  std::vector<size_t> widths;
  for (const auto& row : rows_) {
    widths.resize(std::max(widths.size(), row.size()));
    for (size_t i = 0; i < row.size(); ++i) widths[i] = std::max(widths[i], row[i].size());
  }
  for (const auto& row : rows_) {
    std::string line;
    for (size_t i = 0; i < row.size(); ++i) line += fmt::format("  {:<{}}", row[i], widths[i]);
    // Cuts the padding after the last cell. If the line is all blanks, the search gives npos, and
    // npos + 1 wraps to 0, so the whole line is erased.
    line.erase(line.find_last_not_of(' ') + 1);
    fmt::print("{}\n", line);
  }
}

}  // namespace vorn
