// A scene for lists whose cells are bare widgets, each named after what it shows.
#pragma once

#include <fmt/format.h>

#include <string>
#include <vector>

#include "engine/support/test_hand.h"
#include "engine/support/widget_scene.h"
#include "ui/tables/qv_ui_grid_base.h"

namespace vorn {

struct ListScene : WidgetScene {
  ListScene() { Write("cell.xml", "<widget height='100'/>"); }

  // 600 high, in the middle of the screen.
  template <class List>
  List& ShowList(std::string_view part, std::string_view settings = "cell='cell'") {
    return *Show(fmt::format("<use template='ui/parts/{}' width='400' height='600' gap='10' {}/>",
                             part, settings))
                .template Get<List>();
  }

  TestHand hand{*this};
};

inline void NameCell(SceneObject& cell, int number) {
  cell.name = std::to_string(number);
}

inline std::vector<int> NumbersBelow(int end, int first = 0) {
  std::vector<int> numbers;
  for (int i = first; i < end; ++i) numbers.push_back(i);
  return numbers;
}

inline std::string NamesIn(const QVUIGridBase& list) {
  std::string names;
  for (const SceneObject* cell : list.Cells()) names += (names.empty() ? "" : " ") + cell->name;
  return names;
}

}  // namespace vorn
