/*
 * Opens a dialog by tapping a button, then ties a separate scene object to it and checks that the
 * object ends with the dialog, unless it was unlinked.
 */
#include <gtest/gtest.h>

#include "ui/dialogs/dialog_scene_handle.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

TEST(DialogHelpers, AButtonOpensADialogWhoseSceneGoesWithIt) {
  for (const bool unlinked : {false, true}) {
    UiScene scene;
    scene.Write("help.xml", "<panel><BaseDialog/></panel>");
    scene.Show(
        "<use name='info' template='ui/parts/icon_button'><DialogOpenerButton "
        "dialog='help'/></use>");
    scene.Tap("info");
    QVBaseDialog* dialog = scene.ui.GetCurrentDialog();
    ASSERT_TRUE(dialog);

    const Handle<SceneObject> stage = &scene.Make("<object active='false'/>");
    auto& handle = dialog->Object().Add<DialogSceneHandle>();
    handle.Setup(*stage, *dialog);
    if (unlinked) handle.Unlink();
    scene.RunSeconds(1);
    dialog->Close();
    scene.RunFrames();
    // The dialog is closing but still fading, so the scene behind it has to remain visible. It
    // goes once the fade is over.
    EXPECT_TRUE(stage && stage->IsActive());
    scene.RunSeconds(1);
    EXPECT_EQ(stage != nullptr, unlinked);
  }
}

}  // namespace
}  // namespace vorn
