/*
 * Gives access to the bound entity and its view, and outside a binding throws an error that names
 * the component's class.
 */
#include "view/entities/view_component.h"

#include <stdexcept>

namespace vorn {

TileEntity& ViewComponent::Entity() const {
  if (!entity_) throw std::logic_error(ClassName() + " shows no entity.");
  return *entity_;
}

EntityView& ViewComponent::View() const {
  if (!view_) throw std::logic_error(ClassName() + " belongs to no entity view.");
  return *view_;
}

}  // namespace vorn
