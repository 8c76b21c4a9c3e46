// Rows of text whose columns line up.
#pragma once

#include <string>
#include <vector>

namespace vorn {

class Table {
 public:
  explicit Table(std::vector<std::string> header) { rows_.push_back(std::move(header)); }

  void Add(std::vector<std::string> row) { rows_.push_back(std::move(row)); }

  // Each line is indented by two blanks.
  void Print() const;

 private:
  std::vector<std::vector<std::string>> rows_;
};

}  // namespace vorn
