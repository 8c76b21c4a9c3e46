// For components that write into one label, which a template needn't name.
#pragma once

#include "engine/templates/element.h"
#include "engine/widgets/text/label.h"

namespace vorn {

// For OnRead: one that is left out becomes the first on or below the component's object.
inline void BindOwnLabel(Handle<Label>& label, const Component& component) {
  if (!label) label = component.Object().GetInChildren<Label>(Inactive::kInclude);
  if (!label) throw Mistake("a " + component.ClassName() + " needs a label");
}

}  // namespace vorn
