/*
 * Keeps one handle per entry in index order, and reverses only the order of the children when the
 * list is inverted. Filling and clearing raise a flag, which the next late frame spends on
 * bringing the view back within its content.
 */
#include "ui/tables/qv_ui_grid.h"

#include <algorithm>
#include <utility>

#include "engine/templates/component_class.h"
#include "engine/widgets/controls/scroll_view.h"

namespace vorn {

SceneObject& QVUIGrid::AddCell(const ObjectTemplate& from) {
  SceneObject& added = NewCell(from);
  // A new cell starts as the last child, so here it takes the place of the newest: B A becomes C B
  // A.
  if (inverted && !cells_.empty() && cells_.back()) {
    added.SetSiblingIndex(cells_.back()->SiblingIndex());
  }
  cells_.emplace_back(&added);
  changed_ = true;
  ShowEmptyNote(false);
  return added;
}

void QVUIGrid::RemoveAll() {
  cells_.clear();
  changed_ = true;
  DestroyCells();
}

std::vector<SceneObject*> QVUIGrid::CellObjects() const {
  std::vector<SceneObject*> objects(cells_.begin(), cells_.end());
  std::erase(objects, nullptr);
  if (inverted) std::ranges::reverse(objects);
  return objects;
}

void QVUIGrid::OnLateFrame() {
  if (!std::exchange(changed_, false)) return;
  ScrollView* view = View();
  if (view && !view->IsDragging() && !view->IsSpringing()) view->ReturnWithin(true);
}

void QVUIGrid::ScrollToCell(int32_t position, float point, float strength) {
  if (!View() || position < 0 || position >= NumberOfCells()) return;
  if (const SceneObject* target = cells_[Mirrored(position)]) {
    ScrollWithin(ScrolledToCentre(*target, point), strength);
  }
}

REGISTER_COMPONENT(QVUIGrid);

}  // namespace vorn
