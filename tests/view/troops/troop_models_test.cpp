// The demo's models against the demo's config: nothing but a look would show these mistakes.

#include <gtest/gtest.h>

#include "config/entities/assets.h"
#include "config/entities/forms.h"
#include "config/entities/techniques.h"
#include "config/entities/troops.h"
#include "content/loading/resource_loader.h"
#include "engine/drawing/renderers/mesh_renderer.h"
#include "engine/motion/animator.h"
#include "session/support/session_scene.h"
#include "view/animation/animator_controller_alternatives.h"
#include "view/effects/vfx_nodes.h"
#include "view/troops/troop_view_component.h"

namespace vorn {
namespace {

// Gives null both when the asset does not load and when its object has no TroopViewComponent, so
// callers have one thing to assert.
TroopViewComponent* InstantiateTroop(const config::MavelAsset* asset) {
  const auto* model = Service<ResourceLoader>().Load<ObjectTemplate>(asset);
  return model ? model->Instantiate().Get<TroopViewComponent>() : nullptr;
}

size_t TrianglesOf(const TroopSubViewComponent& form) {
  return form.Object().Get<MeshRenderer>()->mesh->indices.size() / 3;
}

// Switches to the form, gives it the battle animator and pulls the trigger that ends the ability's
// wind-up. A prefix of "Strike" asks for "StrikePreCastEndT". The order matters, as the trigger
// goes to the animator that InitModelAnimation has just set up.
void ExpectAnimates(TroopViewComponent& troop, TroopForm form,
                    const config::AbilityTemplate& ability) {
  troop.SetActiveSubview(form);
  TroopSubViewComponent& shown = *troop.GetSubView(form);
  shown.InitModelAnimation(AnimatorControllerType::Battle);
  EXPECT_TRUE(shown.SetAnimationTrigger(ability.animatorParameterPrefix + "PreCastEndT"))
      << ability.id;
}

// Goes through the config and not through a list of names, so a new troop line or combiner is
// covered as soon as it is there. The trace and the ids in the messages tell which one failed.
TEST(TroopModels, EachHasItsFormsAndAMotionForAllThatItCastsAndKeepsToTheBudget) {
  SessionScene scene;
  int lines = 0;
  for (const config::TroopUpgradePath& line : Data().troopUpgradePaths) {
    // Lines without a faction are passed over and not counted.
    if (!line.troopIdentity()->faction()) continue;
    SCOPED_TRACE(line.id);
    ++lines;
    TroopViewComponent* troop = InstantiateTroop(line.troopPrefab());
    ASSERT_TRUE(troop);
    // A troop without listed model types still has its one main form.
    ASSERT_EQ(troop->GetNumForms(), std::max<int>(1, line.troopIdentity()->modelTypes.size()));
    // Form numbers begin at -1: three forms are -1, 0 and 1, and a single form is just -1.
    for (int32_t number = -1; number < troop->GetNumForms() - 1; ++number) {
      const TroopSubViewComponent& form = *troop->GetSubView(GetFormFromFormNumber(number));
      EXPECT_LE(TrianglesOf(form), 400u) << number;
      EXPECT_TRUE(form.NodeHolder()->GetNodeOfType(config::VFXNodeType::ProjectileSpawn)) << number;
    }
    for (const auto* ability : line.combatAbilities()->abilities()) {
      ExpectAnimates(*troop, TroopForm::Main, *ability);
    }
    for (const config::TechniqueTemplate* technique : GetTechniques(&line)) {
      // A technique that changes the form is cast in the new form, so it is that model which needs
      // the motion.
      const TroopForm form =
          technique->changeForm() ? GetTransformedForm(technique) : TroopForm::Main;
      ExpectAnimates(*troop, form, *technique->abilityToCast());
    }
  }
  // Guards against a filter or a config that leaves the loop with next to nothing to check.
  EXPECT_GE(lines, 20);

  for (const config::CombinerIdentity& combiner : Data().combinerIdentities) {
    TroopViewComponent* giant = InstantiateTroop(combiner.troopPrefab());
    ASSERT_TRUE(giant) << combiner.id;
    // A combiner may have twice the 400 triangles of a troop's form.
    EXPECT_LE(TrianglesOf(*giant->MainSubView()), 800u) << combiner.id;
    // Just the first combat ability is tried, and below it the techniques of the last star level.
    ExpectAnimates(*giant, TroopForm::Main, *combiner.combatAbilities()->abilities()[0]);
    for (const auto* technique : combiner.starLevels.back().techniques()) {
      ExpectAnimates(*giant, TroopForm::Main, *technique->abilityToCast());
    }
  }
}

}  // namespace
}  // namespace vorn
