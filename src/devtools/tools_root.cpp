/*
 * Hangs each tool under one shared object, which is made when the first tool is added and kept in
 * the touch router.
 */
#include "devtools/tools_root.h"

#include "engine/assets/assets.h"
#include "engine/widgets/touch/touch_router.h"
#include "engine/widgets/ui_utils.h"
#include "ui/dialogs/root_ui.h"

namespace vorn {

SceneObject& ToolsRoot::Add(std::string_view asset) {
  // A reference, so that the object made below is stored in the router itself and found there by
  // the next call.
  Handle<SceneObject>& root = Service<TouchRouter>().neverDeaf;
  if (!root) {
    // Beside the HUD, which a restart empties.
    root = &SceneObject::Create("Tools", &RootUI::Instance().Object());
  }
  return UIUtils::AddChild(*root, Service<Assets>().Load<ObjectTemplate>(asset));
}

}  // namespace vorn
