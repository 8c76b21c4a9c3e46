// What is shown over the field: the numbers of hits, and the mana that buildings hold.
#include <gtest/gtest.h>

#include <set>

#include "engine/widgets/text/label.h"
#include "screens/battle/hud/combat_text/combat_text_overlays.h"
#include "screens/battle/hud/scouting/mana_target_overlay.h"
#include "sim/combat/abilities/attack_data.h"
#include "sim/home/editor/world_editor.h"
#include "sim/world/entity/entity_owner.h"
#include "view/support/world_scene.h"

namespace vorn {
namespace {

using OverlayTexts = std::multiset<std::string>;

template <class Overlay>
OverlayTexts TextsOf() {
  OverlayTexts texts;
  for (Overlay* overlay : WorldScene::View().OverlayUi().GetAllInChildren<Overlay>()) {
    const Label* label = overlay->Object().template GetInChildren<Label>();
    if (label) texts.insert(label->Text());
  }
  return texts;
}

TEST(CombatTexts, HitsOfOneKindOnOneTargetAddUpForAWhileAndFadedTextsAreUsedAgain) {
  WorldScene scene;
  const CombatTextOverlays overlays;
  scene.ShowAttack();
  const auto hit = [&scene](std::string_view id, float damage, bool allowed = true) {
    AttackData attack(nullptr, scene.FindEntity(id), damage, {}, 0);
    attack.combatTextAllowed = allowed;
    attack.target->Owner().ownedEntityReceivedAttack.Raise(attack);
    return TextsOf<FloatingCombatTextOverlay>();
  };

  EXPECT_EQ(hit("castle", 0), OverlayTexts());
  EXPECT_EQ(hit("castle", 999999), OverlayTexts());
  EXPECT_EQ(hit("castle", 10, /*allowed=*/false), OverlayTexts());
  EXPECT_EQ(hit("castle", 10.5f), OverlayTexts({"10"}));
  EXPECT_EQ(hit("castle", 1000), OverlayTexts({"1,010"}));
  EXPECT_EQ(hit("castle", -10.5f), OverlayTexts({"1,010", "11"}));
  EXPECT_EQ(hit("mortar", 7), OverlayTexts({"1,010", "11", "7"}));
  scene.RunSeconds(1.3f);
  EXPECT_EQ(hit("castle", 5), OverlayTexts({"1,010", "11", "7", "5"}));

  scene.RunSeconds(2);
  hit("mortar", 1);
  hit("castle", 2);
  EXPECT_EQ(hit("castle", 2), OverlayTexts({"1", "4"}));
  const SceneObject& panel = scene.View().OverlayUi();
  EXPECT_EQ(panel.GetAllInChildren<FloatingCombatTextOverlay>(Inactive::kInclude).size(), 5u);
}

TEST(ManaBadges, AtHomeTheyShowOnlyWithTheInformationOfEditMode) {
  WorldScene scene;
  ConnectManaTargetOverlays(*scene.session);
  scene.ShowHome();
  EXPECT_EQ(TextsOf<ManaTargetOverlay>(), OverlayTexts());

  WorldEditor& editor = *scene.World().FindComponent<WorldEditor>();
  editor.StartEditMode();
  editor.SetShowEditModeInfo(true);
  EXPECT_TRUE(TextsOf<ManaTargetOverlay>().contains("+3"));
  EXPECT_FALSE(TextsOf<ManaTargetOverlay>().contains("+1"));
  editor.CancelEditMode();
  scene.RunFrames();
  EXPECT_EQ(TextsOf<ManaTargetOverlay>(), OverlayTexts());
}

}  // namespace
}  // namespace vorn
