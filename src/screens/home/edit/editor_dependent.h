// The base of components that work on the editor of the home base that is shown.
#pragma once

#include "sim/home/editor/world_editor.h"
#include "sim/world/tile_world.h"
#include "view/world/world_dependent.h"

namespace vorn {

class EditorDependent : public WorldDependent {
 protected:
  // Null without a view, and in any other world.
  WorldEditor* FindEditor() const {
    return View() && World() ? World()->FindComponent<WorldEditor>() : nullptr;
  }
};

}  // namespace vorn
