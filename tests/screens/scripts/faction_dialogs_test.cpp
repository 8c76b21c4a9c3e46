/*
 * Checks the dialog in which the player chooses a faction: both sides are offered, their places
 * can be swapped, and the escape key doesn't close it. The second test follows the change to the
 * details of one side and back, frame by frame, to see that the selection stays opaque while the
 * other dialog comes or goes.
 */
#include "screens/scripts/faction_dialogs.h"

#include <gtest/gtest.h>

#include "engine/assets/assets.h"
#include "engine/widgets/panels/panel.h"
#include "engine/widgets/text/label.h"
#include "session/session.h"
#include "view/support/world_scene.h"

namespace vorn {
namespace {

TEST(FactionSelect, OffersBothAndCanSwapTheirPlaces) {
  for (const bool swapped : {false, true}) {
    WorldScene scene;
    // Set before the dialog is added, so that the dialog finds the feature in its final state.
    Online().Context().clientFeatures.DebugForceFeatureEnabled(ClientFeatureType::SwapFactionSelect,
                                                               swapped);
    scene.ui.AddDialog(Service<Assets>().Load<ObjectTemplate>("ui/scripts/faction_select"));
    scene.RunSeconds(1);

    SceneObject& lumarch = scene.Object("first");
    SceneObject& vorthane = scene.Object("second");
    EXPECT_EQ(lumarch.FindChild("column/row/name")->Get<Label>()->Text(), "Lumarch");
    EXPECT_EQ(vorthane.FindChild("column/row/name")->Get<Label>()->Text(), "Vorthane");
    // The ids stay with their factions, "first" with Lumarch in both rounds. Only the positions on
    // the screen change.
    EXPECT_EQ(lumarch.Position().x > vorthane.Position().x, swapped);

    scene.ui.GetCurrentDialog()->CloseFromEscKey();
    EXPECT_FALSE(scene.ui.GetCurrentDialog()->IsClosed()) << "he has to choose";
  }
}

// Neither way may the base behind both show for a moment.
TEST(FactionSelect, IsThereWhileItsDetailsComeAndGo) {
  WorldScene scene;
  scene.ui.AddDialog(Service<Assets>().Load<ObjectTemplate>("ui/scripts/faction_select"));
  scene.RunSeconds(1);
  // The reference stays usable throughout, because the selection is only made inactive under the
  // details and not destroyed.
  const QVBaseDialog& select = *scene.ui.GetCurrentDialog();
  const auto isWhole = [&] {
    return select.Object().IsActive() && select.Object().Get<Panel>()->Alpha() == 1;
  };

  scene.Tap("first");
  scene.RunFrames(2);
  EXPECT_NE(scene.ui.GetCurrentDialog(), &select);
  // After two frames the details are already the current dialog but may not cover the screen yet.
  // Only after the second that follows may the selection go.
  EXPECT_TRUE(isWhole());
  scene.RunSeconds(1);
  EXPECT_FALSE(select.Object().IsActive());

  scene.Tap("back");
  scene.RunFrames(2);
  EXPECT_EQ(scene.ui.GetCurrentDialog(), &select);
  EXPECT_TRUE(isWhole());
}

}  // namespace
}  // namespace vorn
