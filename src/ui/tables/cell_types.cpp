/*
 * Throws a Mistake that names the cell's path and the component it lacks.
 */
#include "ui/tables/cell_types.h"

#include "engine/templates/settings.h"

namespace vorn {

void FailForCellWithout(const SceneObject& cell, const std::type_info& component) {
  throw Mistake("the cell " + cell.Path() + " has no " + PlainNameOf(component));
}

}  // namespace vorn
