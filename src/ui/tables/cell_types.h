// How lists know the class of their cells: from the function that fills one.
#pragma once

#include <concepts>
#include <functional>
#include <type_traits>
#include <typeinfo>

#include "engine/scene/scene_object.h"

namespace vorn {

template <class Fill>
struct FilledBy {
  template <class Result, class Cell, class... Rest>
  static Cell* FirstParameter(std::function<Result(Cell&, Rest...)>);

  using Type = std::remove_pointer_t<decltype(FirstParameter(std::function(std::declval<Fill>())))>;
};
template <class Member, class Cell>
struct FilledBy<Member Cell::*> {
  using Type = Cell;
};

// The first parameter of a lambda (a reference, and not `auto`), or the class of a member function.
template <class Fill>
using CellOf = typename FilledBy<Fill>::Type;

[[noreturn]] void FailForCellWithout(const SceneObject& cell, const std::type_info& component);

// The object itself, or that component of it. Throws if it has none.
template <class Cell>
Cell& AsCell(SceneObject& object) {
  if constexpr (std::same_as<Cell, SceneObject>) {
    return object;
  } else {
    Cell* cell = object.Get<Cell>();
    if (!cell) FailForCellWithout(object, typeid(Cell));
    return *cell;
  }
}

}  // namespace vorn
