/*
 * Reads a template by expanding its XML and building the tree from that; copying is left to Twins.
 */
#include "engine/templates/object_template.h"

#include "engine/templates/expansion.h"
#include "engine/templates/template_builder.h"
#include "engine/templates/twins.h"

namespace vorn {

SceneObject& Instantiate(const SceneObject& original, SceneObject* parent, const SetUpCopy& setUp) {
  return Twins::CopyInto(original, parent, setUp);
}

const SceneObject& ObjectTemplate::Root() const {
  // Null until the first build is done, so a template that needs itself meanwhile ends here.
  if (!root_) throw Mistake("the template \"" + Name() + "\" is needed to read itself");
  return *root_;
}

void ObjectTemplate::ReadXml(const Element& root) {
  root_ = TemplateBuilder::Build(Expand(root), *this);
}

}  // namespace vorn
