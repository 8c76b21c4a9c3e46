/*
 * Runs entities in a small TestWorld and checks tags, tick order, removal, pausing, the effect of
 * destruction and selector matching. The components used here append a letter to one string shared
 * by the fixture, so the text after a tick shows both who ticked and in which order. The text is
 * cleared before each measured tick, so every expected string covers one tick alone.
 */
#include "sim/world/entity/tile_entity.h"

#include <gtest/gtest.h>

#include <functional>
#include <string>

#include "foundation/logging/captured_log.h"
#include "records/support/text_records.h"
#include "sim/movement/entity_navigation.h"
#include "sim/support/test_world.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/world_determinism.h"
#include "sim/world/world_entities.h"

namespace vorn {
namespace {

// Writes its letter whenever it ticks.
template <class Base>
struct Writing : Base {
  Writing(char ofLetter, std::string& into) : letter(ofLetter), text(into) {}
  void Tick(float) override {
    text += letter;
    // The action is taken out of the member before it runs, so it fires in one tick only, and the
    // local copy stays alive while the action changes the component list.
    if (auto action = std::exchange(once, nullptr)) action();
  }

  char letter;
  std::string& text;
  std::function<void()> once;
};
using Letter = Writing<EntityComponent>;
using LetterNavigation = Writing<EntityNavigation>;

class Entities : public testing::Test {
 protected:
  std::string OneTick() {
    text.clear();
    field.Tick();
    return text;
  }

  // The crate has level 2, two tags of its own and an ability that spawns a troop when it is
  // destroyed; the tests below lean on all three.
  TestWorld field{R"(
      entityCommonTemplates { id: "crate" tags: ["wooden", "small"] }
      buildingUpgradePaths { id: "crate" entityCommon_id: "crate" }
      abilities { id: "spill" spawnTroops_id: "lum-mote-1" }
      entityCombatAbilitiesTemplates { id: "crate" abilitiesOnDestroy_id: "spill" }
      buildings { id: "crate-2" buildingUpgradePath_id: "crate" width: 1 height: 1
                  combatAbilities_id: "crate" base_entity { hp: 10 level: 2 } })"};
  TileEntity& crate = field.AddBuilding("crate-2", {10, 10});
  std::string text;
};

// Three hundred names are looked up before one is added. A lookup that ran out of room would show
// here as "298" matching along with "299".
TEST_F(Entities, TellTheirTagsApartHoweverManyThereAre) {
  std::vector<std::string> tags;
  for (int i = 0; i < 300; ++i) tags.push_back(std::to_string(i));
  for (const std::string& tag : tags) EXPECT_FALSE(crate.HasTag(tag));
  crate.AddEffectAddedTag(tags.back());
  EXPECT_TRUE(crate.HasTag("299") && crate.HasTag("wooden") && !crate.HasTag("298"));
  EXPECT_TRUE(crate.HasAnyTag(std::span(tags)));
}

// The entity added last ticks first. In the first tick 'c' has already been written when 'b'
// removes the third entity, so nothing more happens to it. In the second tick the walk reaches it
// first and raises its removed event in place of its tick, which gives "-ba".
TEST_F(Entities, TickFromTheLastToTheFirstAndLeaveWhenTheWalkReachesThem) {
  TileEntity& second = field.AddBuilding("vault-1", {20, 10});
  TileEntity& third = field.AddBuilding("vault-1", {30, 10});
  crate.Add<Letter>('a', text);
  second.Add<Letter>('b', text).once = [&] { third.Remove(); };
  third.Add<Letter>('c', text);
  const Subscription onRemoved = third.removed.Subscribe([&](TileEntity&) { text += '-'; });
  EXPECT_EQ(OneTick(), "cba");
  EXPECT_EQ(OneTick(), "-ba");
}

// Adding a navigation replaces the one in place and puts the new one at the end. In the first tick
// 's' swaps out 'o' behind it, and 'z' must still get its turn. In the second 's' puts the old one
// back before 'n' was ever reached, so 'n' never writes, and 'o' ticks last from the third tick
// on. The replaced component has to stay alive, since it is added again by reference.
TEST_F(Entities, ASwappedNavigationWaitsForTheNextTickAndNoNeighbourIsSkipped) {
  auto& old = crate.Add<LetterNavigation>('o', text);
  auto& swapper = crate.Add<Letter>('s', text);
  crate.Add<Letter>('z', text);
  swapper.once = [&] { crate.Add<LetterNavigation>('n', text); };
  EXPECT_EQ(OneTick(), "osz");
  swapper.once = [&] { crate.AddComponent(old); };
  EXPECT_EQ(OneTick(), "sz");
  EXPECT_EQ(OneTick(), "szo");
}

// Pauses stack: b pauses, then a, so only a ticks. Once a lets go, b's pause holds again, and all
// three tick when that ends too.
TEST_F(Entities, OnlyTheComponentThatPausedLastTicks) {
  auto& a = crate.Add<Letter>('a', text);
  auto& b = crate.Add<Letter>('b', text);
  crate.Add<Letter>('c', text);
  crate.PauseForComponent(b);
  crate.PauseForComponent(a);
  EXPECT_EQ(OneTick(), "a");
  crate.UnpauseForComponent(a);
  EXPECT_EQ(OneTick(), "b");
  crate.UnpauseForComponent(b);
  EXPECT_EQ(OneTick(), "abc");
}

TEST_F(Entities, CastWhenTheyAreDestroyedButNotInAPreview) {
  const EntityOwner& owner = crate.Owner();
  crate.Remove();
  // A second removal must not cast again, so the count stays at one troop.
  crate.Remove();
  EXPECT_EQ(owner.TroopCount(), 1);

  field.World().Determinism().PauseAndSaveDeterminism();
  field.AddBuilding("crate-2", {20, 20}).Remove();
  EXPECT_EQ(owner.TroopCount(), 1);
}

// During a tick an immediate removal is refused and the vault can still be found by its id.
// Between ticks the crate is gone as soon as the call returns.
TEST_F(Entities, LeaveAtOnceOnlyBetweenTicks) {
  const CapturedLog errors;
  TileEntity& vault = field.AddBuilding("vault-1", {20, 10});
  vault.Add<Letter>('v', text).once = [&] { vault.RemoveImmediately(); };
  field.Tick();
  EXPECT_EQ(field.World().Entities().GetEntityById(vault.Uid()), &vault);
  crate.RemoveImmediately();
  EXPECT_EQ(field.World().Entities().GetEntityById(crate.Uid()), nullptr);
}

// Added tags are counted: two additions less one removal still leave "burning". Hiding works on
// that tag but not on "wooden", which comes from the template.
TEST_F(Entities, EffectsHideOnlyTagsThatEffectsAdded) {
  crate.AddEffectAddedTag("burning");
  crate.AddEffectAddedTag("burning");
  crate.RemoveEffectAddedTag("burning");
  EXPECT_TRUE(crate.HasTag("burning"));
  crate.AddEffectRemovedTag("burning");
  crate.AddEffectRemovedTag("wooden");
  EXPECT_FALSE(crate.HasTag("burning"));
  EXPECT_TRUE(crate.HasTag("wooden"));
  crate.RemoveEffectRemovedTag("burning");
  EXPECT_TRUE(crate.HasTag("burning"));
}

TEST_F(Entities, MatchSelectors) {
  // Both states are left open so that the condition appended decides the result. The block is not
  // closed here; each case brings the closing brace.
  const std::string any =
      "building { underConstruction: BooleanOrDontCare_DontCare "
      "readyToFinish: BooleanOrDontCare_DontCare ";
  // An entityId decides alone: "2" matches in spite of a foreign templateId, and "3" fails in
  // spite of the right one. An empty selector matches nothing. Inside a building block every
  // condition has to hold, and a level range includes both ends.
  const std::pair<std::string, bool> cases[] = {
      {"", false},
      {R"(entityId: "2" templateId: "other")", true},
      {R"(entityId: "3" templateId: "crate-2")", false},
      {R"(templateId: "crate-2")", true},
      {any + R"(upgradePath_id: "crate" tag: "small" levelRange { min: 2 max: 2 } })", true},
      {any + R"(upgradePath_id: "vault" })", false},
      {any + R"(tag: "large" })", false},
      {any + "levelRange { min: 3 max: 9 } }", false},
      {"building { underConstruction: BooleanOrDontCare_True }", false},
  };
  for (const auto& [asText, matches] : cases) {
    auto selector = FromText<config::EntitySelector>(asText);
    // The upgrade path is given as an id, so the selector is linked to the loaded data before it
    // is matched.
    veskel::Link(selector, field.data->Root());
    EXPECT_EQ(crate.Matches(&selector), matches) << asText;
  }
}

}  // namespace
}  // namespace vorn
