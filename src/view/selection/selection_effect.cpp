/*
 * Switches between two child objects when edit mode starts or ends, and hides the edit look once
 * more than one building is selected.
 */
#include "view/selection/selection_effect.h"

#include "engine/templates/settings.h"
#include "sim/home/edit_mode.h"
#include "sim/home/editor/world_editor.h"
#include "sim/world/tile_world.h"

namespace vorn {

REGISTER_COMPONENT(SelectionEffect);

void SelectionEffect::Declare(Settings& settings) {
  WorldDependent::Declare(settings);
  settings.Require("normalMode", normalMode_);
  settings.Require("editMode", editMode_);
}

void SelectionEffect::OnFirstFrame() {
  if (!World()) return;
  auto* editor = World()->FindComponent<WorldEditor>();
  // Without an editor there is no mode to follow, so the normal look stays for good.
  if (!editor) return Show(false, false);

  const auto showMode = [this, editor](bool editing) {
    Show(editing, editor->Selection().Only() != nullptr);
  };
  Listen(editor->Mode().changed, showMode);
  // This handler only hides; the edit look is switched on through showMode.
  Listen(editor->Selection().changed, [this, editor] {
    if (editMode_ && editor->Selection().Selections().size() > 1) editMode_->SetActive(false);
  });
  // The events tell of changes only, so the present mode is applied by hand.
  showMode(editor->Mode().Active());
}

void SelectionEffect::Show(bool editing, bool alone) {
  normalMode_->SetActive(!editing);
  editMode_->SetActive(editing && alone);
}

}  // namespace vorn
