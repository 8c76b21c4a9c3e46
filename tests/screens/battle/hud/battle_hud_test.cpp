/*
 * Plays attacks through the battle HUD and checks that taps, buttons and orders do what the player
 * would expect. The fixture shows an attack and offers two ways in: Deploy hands an order straight
 * to the world's input provider, while TapAt and scene.Tap go through the screen as a finger does.
 * Orders take effect in a tick, so pausing the world lets several meet in the same one, and
 * running it on carries them out. What the setup offers, a combiner or boosts, is set before
 * ShowHud.
 */
#include "screens/battle/hud/battle_hud.h"

#include <gtest/gtest.h>

#include <array>
#include <cmath>

#include "config/entities/troops.h"
#include "engine/drawing/cameras/camera.h"
#include "engine/widgets/text/label.h"
#include "engine/widgets/touch/touch_area.h"
#include "engine/widgets/ui_root.h"
#include "screens/battle/hud/deploy/deploy_troop_button.h"
#include "screens/battle/hud/mana/mana_bar_technique_indicator.h"
#include "screens/battle/hud/techniques/deploy_technique_button.h"
#include "screens/shared/portraits/connect_portraits.h"
#include "sim/battle/inputs/input_provider.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/battle/world_attacker_state.h"
#include "sim/battle/world_display_bridge.h"
#include "sim/combat/entity_technique.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/tile_world.h"
#include "sim/world/world_entities.h"
#include "ui/buttons/button_symbol.h"
#include "view/cameras/iso_camera.h"
#include "view/grids/world_deployability_asset.h"
#include "view/support/world_scene.h"
#include "view/world/tile_view_utils.h"

namespace vorn {
namespace {

class BattleHudTest : public testing::Test {
 protected:
  // The members below are initialised before this body, so the attack is already shown when the
  // HUD and the portraits are connected; the HUD itself comes only with ShowHud.
  BattleHudTest() {
    ConnectPortraits(Session::Instance());
    ConnectBattleHud(Session::Instance());
  }

  void ShowHud(bool canExit = true) {
    world.DisplayBridge().SetHud(config::HudType::Battle, canExit, /*hidden=*/false);
    // Waits for as long as the HUD takes to appear, so that taps meet it in its final state.
    scene.RunSeconds(BaseHudUi::HudVisibleAnimationTime);
  }
  const config::TroopTemplate& Troop(size_t index) const {
    return *attacker.Shuttle()->Troops()[index].troop;
  }
  // Goes past the HUD and its selection, so it also works before the HUD is shown. Half a second
  // gives the world time for a tick that lands the troop.
  void Deploy(size_t index) {
    world.InputProvider()->AddTroopDeploy(44, 4, Troop(index), 1);
    scene.RunSeconds(0.5f);
  }

  // The first troop, once its technique can be chosen.
  TileEntity& LandReady() {
    ShowHud();
    Deploy(0);
    // Having landed isn't enough: the technique may not be ready yet, and a click on it would be
    // lost.
    scene.RunUntil([] { return Technique().CanSelectTechnique(); });
    return *world.GetOffensiveUnitById(Troop(0).id);
  }
  static DeployTechniqueButton& Technique() {
    // Inactive buttons are included, because the button is there before its troop is.
    return *Hud().GetInChildren<DeployTechniqueButton>(Inactive::kInclude);
  }

  std::array<DeployTechniqueButton*, 2> LandTwoBeforeTheCastle() {
    ShowHud();
    Deploy(0);
    Deploy(1);
    const auto buttons = Hud().GetAllInChildren<DeployTechniqueButton>();
    DeployTechniqueButton *first = buttons.at(0), *second = buttons.at(1);
    // Fills the mana, so that neither technique has to wait for its price.
    attacker.AddMana(attacker.MaxMana(), nullptr);
    scene.RunUntil([=] { return first->CanSelectTechnique() && second->CanSelectTechnique(); });
    const Vector3 castle = scene.FindEntity("castle")->CenterPosition();
    // They are moved only after the wait, in which the battle runs on and could carry them
    // elsewhere. They end up on two sides of the castle, 4 tiles off along both axes.
    first->TroopEntity()->Position().SetCenterPosition(castle + Vector3{4, -4, 0});
    second->TroopEntity()->Position().SetCenterPosition(castle + Vector3{-4, -4, 0});
    return {first, second};
  }

  // On what is seen at that point [tiles].
  void TapAt(Vector3 point) {
    const Camera& camera = *WorldScene::View().EngineCamera();
    // The point goes from the model to the view and from there to the screen, so its height
    // counts. Press and release get a frame each, as one frame for both could hide the tap.
    const Vector3 at = camera.WorldToScreen(TileViewUtils::ModelToView(point));
    scene.hand.input.Press({at.x, at.y});
    scene.RunFrames();
    scene.hand.input.Release({at.x, at.y});
    scene.RunFrames();
  }

  static SceneObject& Hud() { return WorldScene::View().hud->Object(); }
  // A letter for each troop: selected, gone, or neither.
  static std::string Bar() {
    // "xS." says that the first troop is gone, the second selected and the third free. Inactive
    // buttons must be included, or those who are gone would drop out and shift the letters.
    std::string bar;
    for (auto* button : Hud().GetAllInChildren<DeployTroopButton>(Inactive::kInclude)) {
      bar += button->Selected() ? 'S' : button->Object().IsActive() ? '.' : 'x';
    }
    return bar;
  }

  // The order of these members matters: the world comes from the scene, and the attacker and the
  // director from the world.
  WorldScene scene;
  TileWorld& world = scene.ShowAttack();
  WorldAttackerState& attacker = *world.AttackerState();
  BattleDirector& director = *world.BattleDirector();
};

TEST_F(BattleHudTest, SelectsNeitherASpentTroopNorOneOfAClassThatAScriptForbids) {
  Deploy(0);  // as in a restored battle
  ShowHud();
  // The first troop landed before the HUD existed, so the HUD has to pass over it and choose the
  // second.
  EXPECT_EQ(Bar(), "xS.");

  // Now only the third troop's class is allowed, so the selection moves on to it, and a tap on the
  // second changes nothing. With the class of the first, who is spent, nobody is left to select.
  director.SetClassList({GetTroopClass(&Troop(2))->id});
  EXPECT_EQ(Bar(), "x.S");
  scene.Tap(Troop(1).id);
  EXPECT_EQ(Bar(), "x.S");
  director.SetClassList({GetTroopClass(&Troop(0))->id});
  EXPECT_EQ(Bar(), "x..");
}

TEST_F(BattleHudTest, IsKeptWhenAScriptHidesItAndHasNoExitWhereThatSaysSo) {
  ShowHud(/*canExit=*/false);
  EXPECT_FALSE(scene.Object("exitButton").IsActive());

  // The handle turns null if the HUD is destroyed, which tells being hidden from being removed.
  const Handle<BattleHud> hud = Hud().Get<BattleHud>();
  world.DisplayBridge().SetHud(config::HudType::Battle, false, /*hidden=*/true);
  scene.RunSeconds(2);
  ASSERT_TRUE(hud);
  EXPECT_EQ(hud->Visibility(), 0);
}

TEST_F(BattleHudTest, ShowsTheClockInAnotherColourOnceADeadlineCutsItShort) {
  // This deadline is an hour away and doesn't shorten the battle, so the colour read below is the
  // usual one even though a limit is set.
  director.SetRealtimeMaximumTimeLimit(world.Now() + std::chrono::hours(1));
  ShowHud();
  Deploy(0);
  scene.RunSeconds(2);
  const Color usual = scene.Get<Label>("time").GetColor();

  director.SetRealtimeMaximumTimeLimit(world.Now() + std::chrono::seconds(30));
  scene.RunFrames(2);
  EXPECT_NE(scene.Get<Label>("time").GetColor(), usual);
}

TEST_F(BattleHudTest, MarksThePriceOfATechniqueAsSoonAsItsTroopIsIn) {
  ShowHud();
  EXPECT_FALSE(Hud().GetInChildren<ManaBarTechniqueIndicator>());
  Deploy(0);
  const auto markers = Hud().GetAllInChildren<ManaBarTechniqueIndicator>();
  ASSERT_EQ(markers.size(), 1u);
  const SceneObject& marker = markers[0]->Object();
  const SceneObject& slot = *marker.Parent();
  const int32_t price = Troop(0).troopUpgradePath()->techniques()[0]->techniqueCost;
  // Slots are counted from 0, so the marker for a price of 3 sits in slot 2, the last one that
  // must be filled.
  EXPECT_EQ(slot.SiblingIndex() + 1, static_cast<size_t>(price));

  // Leaves exactly the price, which lights the slot. One less puts it out and dims the marker.
  attacker.SpendMana(attacker.Mana() - price);
  scene.RunFrames(2);
  EXPECT_TRUE(slot.FindChild("lit")->IsActive());
  EXPECT_EQ(marker.Get<Widget>()->Alpha(), 1);
  attacker.SpendMana(1);
  scene.RunFrames(2);
  EXPECT_FALSE(slot.FindChild("lit")->IsActive());
  EXPECT_LT(marker.Get<Widget>()->Alpha(), 1);
}

TEST_F(BattleHudTest, ATapFindsATroopInTheAirButIsForTheTargetThatItStandsBeside) {
  TileEntity& troop = LandReady();
  // The pause keeps the troop where it is put, at a height of 4 tiles, until the tap has been
  // made.
  world.SetPaused(true);
  const EntityPosition& castle = scene.FindEntity("castle")->Position();
  const Vector3 inTheAir = castle.Center() + Vector3{5, -5, 4};
  troop.Position().SetCenterPosition(inTheAir);
  TapAt(inTheAir);
  EXPECT_TRUE(Technique().Selected());

  const Vector3 edge = castle.Center() + Vector3{castle.PhysicalRadius(), 0, 0};
  // The troop stands 0.6 tiles outside the castle's edge and the tap falls 0.1 inside it, so both
  // are in reach. The technique is selected since the first tap, so this one has to be an order at
  // the castle and not another choice of the troop.
  troop.Position().SetCenterPosition(edge + Vector3{0.6f, 0, 0});
  const int32_t mana = attacker.Mana();
  TapAt(edge - Vector3{0.1f, 0, 0});
  // The order is carried out in a tick, so the mana can fall only once the world runs again.
  world.SetPaused(false);
  scene.RunSeconds(0.5f);
  EXPECT_LT(attacker.Mana(), mana);
}

TEST_F(BattleHudTest, ATechniqueAimedByABusyTroopFollowsAsSoonAsItCan) {
  TileEntity& troop = LandReady();
  const EntityPosition& castle = scene.FindEntity("castle")->Position();
  troop.Position().SetCenterPosition(castle.Center() + Vector3{5, -5, 0});
  // The status serves as the key of its own lock, and the same key has to be given to take the
  // lock off.
  troop.Status().AddUserAbilityBusyLocker(troop.Status());
  Technique().onClick(Technique());
  // Aiming slows the battle. The tap on a target ends that at once, though the technique itself
  // still has to wait.
  EXPECT_LT(scene.View().GetTickRate(), 1);

  const int32_t mana = attacker.Mana();
  TapAt(castle.Center());
  EXPECT_EQ(scene.View().GetTickRate(), 1);
  scene.RunSeconds(0.5f);
  // No mana is taken while the order waits; it is paid when the troop is free and the technique
  // begins.
  EXPECT_EQ(attacker.Mana(), mana);
  troop.Status().RemoveUserAbilityBusyLocker(troop.Status());
  scene.RunSeconds(0.5f);
  EXPECT_LT(attacker.Mana(), mana);
}

TEST_F(BattleHudTest, EachTechniqueFollowsThatWasAimedByABusyTroop) {
  const auto techniques = LandTwoBeforeTheCastle();
  const Vector3 castle = scene.FindEntity("castle")->CenterPosition();
  // Both orders are given while their troops are busy, and only then are the locks removed. A
  // single place for a waiting order would lose the first when the second is aimed.
  for (DeployTechniqueButton* each : techniques) {
    EntityStatus& status = each->TroopEntity()->Status();
    status.AddUserAbilityBusyLocker(status);
    each->onClick(*each);
    TapAt(castle);
  }
  for (DeployTechniqueButton* each : techniques) {
    EntityStatus& status = each->TroopEntity()->Status();
    status.RemoveUserAbilityBusyLocker(status);
  }
  for (const DeployTechniqueButton* each : techniques) {
    const EntityTechnique& technique = *each->TroopEntity()->Technique();
    // RunUntil throws if the technique never comes, and the name then tells which of the two was
    // lost.
    EXPECT_NO_THROW(scene.RunUntil([&] { return technique.NumTimesTechniqueDone() == 1; }))
        << each->Object().name;
  }
}

TEST_F(BattleHudTest, WhoAimsIsToldOfHisTechniqueAlsoWhenAnotherFollows) {
  const auto techniques = LandTwoBeforeTheCastle();
  const EntityTechnique& waiting = *techniques[0]->TroopEntity()->Technique();
  EntityStatus& status = techniques[0]->TroopEntity()->Status();
  status.AddUserAbilityBusyLocker(status);
  techniques[0]->onClick(*techniques[0]);
  TapAt(scene.FindEntity("castle")->CenterPosition());
  // The second troop begins to aim while the first one's order waits. When that order is carried
  // out, it must not take away the second's selection or its description.
  techniques[1]->onClick(*techniques[1]);
  status.RemoveUserAbilityBusyLocker(status);
  scene.RunUntil([&] { return waiting.NumTimesTechniqueDone() == 1; });
  EXPECT_TRUE(techniques[1]->Selected());
  EXPECT_TRUE(scene.Object("techniqueInfoTip").IsActive());
}

TEST_F(BattleHudTest, TheManaForOneTechniquePaysForNoOtherInTheSameTick) {
  const auto techniques = LandTwoBeforeTheCastle();
  world.SetPaused(true);  // so that both come in one tick
  int32_t price = 0;
  for (const DeployTechniqueButton* each : techniques) {
    price += each->TroopEntity()->Technique()->GetManaCost(each->Technique()->id);
  }
  // Leaves one less than both cost together. With prices of 3 and 4, say, 6 remain: enough for the
  // first, but then 3 are left for the second. As no tick has passed, the mana still reads 6, so
  // the order already given has to be counted in.
  attacker.SpendMana(attacker.Mana() - price + 1);
  const Vector2 castle = ToVector2(scene.FindEntity("castle")->CenterPosition());
  EXPECT_EQ(techniques[0]->TryDeploy(castle), TryDeployResult::Success);
  EXPECT_NE(techniques[1]->TryDeploy(castle), TryDeployResult::Success);
}

TEST_F(BattleHudTest, ATargetBehindTheTechniquesDescriptionCanBeTapped) {
  TileEntity& troop = LandReady();
  world.SetPaused(true);
  const Vector3 castle = scene.FindEntity("castle")->CenterPosition();
  troop.Position().SetCenterPosition(castle + Vector3{5, -5, 0});
  Technique().onClick(Technique());
  const auto& description = scene.Get<Widget>("techniqueInfoTip");
  IsoCamera& camera = *WorldScene::View().camera;
  // Looks at the castle first, to find which ground lies under the middle of the description at
  // this zoom.
  camera.JumpTo({castle.x, castle.y}, camera.HeightAtZoom(0));
  scene.RunFrames(2);
  const Vector3 behind = WorldScene::View().GetGroundPointFromScreen(
      UiRoot::Of(description.Object())
          ->ToScreen(description.LocalRect().Center(), description.Object()));
  // Moves the view by the same distance the other way, which brings the castle under the
  // description. With the castle at 40 and the ground behind at 46 the camera goes to 2 * 40 - 46
  // = 34.
  camera.JumpTo({2 * castle.x - behind.x, 2 * castle.y - behind.y}, camera.HeightAtZoom(0));
  scene.RunFrames(2);
  const Vector3 at =
      WorldScene::View().EngineCamera()->WorldToScreen(TileViewUtils::ModelToView(castle));
  const auto point = PointAtPixel(description.Object(), {at.x, at.y});
  // Makes sure that the castle really is covered, or the tap would prove nothing.
  ASSERT_TRUE(point && description.LocalRect().Contains(*point));
  EXPECT_LT(description.Alpha(), 1);
  TapAt(castle);
  // A technique is deselected once its order is accepted, so the tap went through the description
  // to the castle.
  EXPECT_FALSE(Technique().Selected());
}

TEST_F(BattleHudTest, AHealerBeginsWithTheOneWhomATapWasOn) {
  ShowHud();
  for (const size_t index : {0, 1, 2}) Deploy(index);
  DeployTechniqueButton& healing = *Hud().GetAllInChildren<DeployTechniqueButton>().back();
  scene.RunUntil([&] { return healing.CanSelectTechnique(); });
  // The last troop's button is taken for the healer's, and this stops the test if the order of the
  // troops should change.
  ASSERT_TRUE(healing.Technique()->canTargetAllies);
  const Vector3 healer = healing.TroopEntity()->CenterPosition();
  // Puts a troop at a distance along one axis from the healer and sets its health to a share of
  // its maximum. The two stand 4 tiles off on opposite sides, so nearness favours neither.
  const auto wound = [&](size_t index, float distance, float health) -> EntityStatus& {
    TileEntity& troop = *world.GetOffensiveUnitById(Troop(index).id);
    troop.Position().SetCenterPosition(healer + Vector3{0, distance, 0});
    troop.Status().SetHealth(troop.Status().MaxHealth() * health);
    return troop.Status();
  };
  world.SetPaused(true);
  EntityStatus &meant = wound(0, -4, 0.5f), &other = wound(1, 4, 0.8f);
  const float before = meant.Health(), othersBefore = other.Health();
  healing.onClick(healing);
  TapAt(healer + Vector3{0, -4, 0});
  world.SetPaused(false);
  // Stops at the first healing of either troop. If the other one came first, the health of the one
  // who was tapped would be unchanged here.
  scene.RunUntil([&] { return meant.Health() > before || other.Health() > othersBefore; });
  EXPECT_GT(meant.Health(), before);
}

TEST_F(BattleHudTest, ADialogOverTheCombinersArrivalLeavesNoSlowBattle) {
  world.Setup().combiner = Data().GetCombinerLevelTemplateById("lum-zenith-2-1");
  ShowHud();
  world.InputProvider()->AddCombinerDeploy(44, 4, *world.Setup().combiner);
  scene.RunUntil([&] { return WorldScene::View().GetTickRate() < 1; });
  // Takes the HUD away in the middle of the slow motion, as a dialog does. The usual pace has to
  // return although the HUD is no longer active to bring it back.
  Hud().SetActive(false);
  scene.RunSeconds(6);
  EXPECT_EQ(WorldScene::View().GetTickRate(), 1);
}

TEST_F(BattleHudTest, ARestoredBattleHasControlsForTheCombinerThatIsOnItsWay) {
  world.Setup().combiner = Data().GetCombinerLevelTemplateById("lum-zenith-2-1");
  world.InputProvider()->AddCombinerDeploy(44, 4, *world.Setup().combiner);
  // Stops between the order and the arrival: the combiner is neither waiting to be sent nor there
  // yet when the HUD first appears.
  scene.RunUntil([&] { return attacker.CombinerSpawning(); });
  world.SetPaused(true);  // while the player is told of it
  ShowHud();
  world.SetPaused(false);
  scene.RunSeconds(2);
  EXPECT_TRUE(scene.Object("combinerHud").IsActive());
  EXPECT_FALSE(scene.Object("bar").IsActive());
}

TEST_F(BattleHudTest, ASecondTapBeforeTheCombinerIsThereCostsNoTroop) {
  world.Setup().combiner = Data().GetCombinerLevelTemplateById("lum-zenith-2-1");
  ShowHud();
  const Vector3 shore{44, 4, 0};
  scene.LookAt(ToVector2(shore), 50);
  scene.RunSeconds(1);
  scene.Tap("deployCombinerButton");
  world.SetPaused(true);  // so that both come in one tick
  TapAt(shore);
  TapAt(shore);
  world.SetPaused(false);
  scene.RunSeconds(0.5f);
  EXPECT_TRUE(attacker.CombinerActive());
  // The first tap used up the combiner and left a troop selected. The second must not land that
  // troop, so the bar is still full.
  EXPECT_EQ(Bar(), "S..");
}

TEST_F(BattleHudTest, TheChosenBoostMarksWhomItWouldReachFromTheMouse) {
  world.Setup().boostsAvailable = {{Data().GetBoostById("sunfall"), 1}};
  ShowHud();
  Deploy(0);
  TileEntity& castle = *scene.FindEntity("castle");
  // Keeps the last mode that the castle was told. The subscription is held to the end of the test,
  // so that the later changes arrive too.
  auto marked = EntityStatus::HighlightMode::None;
  const Subscription onMark = castle.Status().targetedFromUIChanged.Subscribe(
      [&](TileEntity&, EntityStatus::HighlightMode mode, auto) { marked = mode; });
  scene.Tap("deployBoostButton");
  scene.RunFrames(2);
  EXPECT_EQ(marked, EntityStatus::HighlightMode::Targetable) << "the mouse is elsewhere";
  const Camera& camera = *WorldScene::View().EngineCamera();
  const Vector3 at = camera.WorldToScreen(TileViewUtils::ModelToView(castle.CenterPosition()));
  scene.hand.input.Move({at.x, at.y});
  scene.RunFrames(3);
  EXPECT_EQ(marked, EntityStatus::HighlightMode::Targeted);
  // The second tap on the button puts the boost away, and the mark has to go although the mouse is
  // still on the castle.
  scene.Tap("deployBoostButton");
  scene.RunFrames(3);
  EXPECT_EQ(marked, EntityStatus::HighlightMode::None);
}

TEST_F(BattleHudTest, ABoostStrikesSomebodyWhereverItsTapIsAccepted) {
  world.Setup().boostsAvailable = {{Data().GetBoostById("sunfall"), 1}};
  ShowHud();
  Deploy(0);
  // Adds up the health of the buildings only, so that what happens to troops doesn't count as a
  // hit.
  const auto health = [this] {
    float sum = 0;
    for (const TileEntity* entity : world.Entities().All()) {
      if (entity->TemplateAsBuilding()) sum += entity->Status().Health();
    }
    return sum;
  };
  const float before = health();
  const Vector3 castle = scene.FindEntity("castle")->CenterPosition();
  scene.Tap("deployBoostButton");
  // Starts far out on the diagonal and comes nearer in steps of 0.1, so the boost is spent at
  // about the outermost place where a tap is accepted. It must do harm even there.
  for (float away = 12; away > 0 && attacker.CanSpendBoost(); away -= 0.1f) {
    TapAt(castle + Vector3{away, away, 0});
  }
  // If no tap was accepted, the boost was never used and the comparison below would have no
  // meaning.
  ASSERT_FALSE(attacker.CanSpendBoost());
  scene.RunSeconds(0.5f);
  EXPECT_LT(health(), before);
}

TEST_F(BattleHudTest, ATechniqueIsOrderedOnceInATick) {
  TileEntity& troop = LandReady();
  const Vector3 castle = scene.FindEntity("castle")->CenterPosition();
  troop.Position().SetCenterPosition(castle + Vector3{5, -5, 0});
  world.SetPaused(true);  // as by a script
  EXPECT_EQ(Technique().TryDeploy(ToVector2(castle)), TryDeployResult::Success);
  Technique().SetSelection(false);  // as any other choice does
  // The world is paused, so this time brings no tick and the order is still waiting. The technique
  // has to be barred by the order itself, since neither its selection nor the mana shows that it
  // was used.
  scene.RunSeconds(0.5f);
  EXPECT_FALSE(Technique().CanSelectTechnique());
  EXPECT_NE(Technique().TryDeploy(ToVector2(castle)), TryDeployResult::Success);
}

TEST_F(BattleHudTest, WhoDragsOrZoomsWithTwoFingersLandsNobody) {
  ShowHud();
  const Vector3 shore{44, 4, 0};
  scene.LookAt(ToVector2(shore), 50);
  scene.RunFrames(2);
  const Vector3 at =
      WorldScene::View().EngineCamera()->WorldToScreen(TileViewUtils::ModelToView(shore));
  Input& input = scene.hand.input;
  const Vector2 start{std::round(at.x), std::round(at.y)};
  input.Press(start);
  scene.RunFrames();
  // A move of 20 pixels makes this a drag, so the release must not land the selected troop.
  input.Move(start + Vector2{20, 0});
  scene.RunFrames();
  input.Release(start + Vector2{20, 0});
  scene.RunSeconds(0.5f);
  EXPECT_EQ(Bar(), "S..");

  // The second finger comes and goes while the first stays down. The release of the first, at the
  // place where it was pressed, would look like a tap if the second were forgotten.
  input.Press({at.x, at.y}, 0);
  scene.RunFrames();
  input.Press({at.x + 100, at.y}, 1);
  scene.RunFrames();
  input.Release({at.x + 100, at.y}, 1);
  scene.RunFrames();
  input.Release({at.x, at.y}, 0);
  scene.RunSeconds(0.5f);
  EXPECT_EQ(Bar(), "S..");
  // The same place accepts a plain tap, so it was the gesture and not the ground that kept the
  // troop from landing before.
  TapAt(shore);
  scene.RunSeconds(0.5f);
  EXPECT_EQ(Bar(), "xS.");
}

TEST_F(BattleHudTest, ATapWithABoostInHandChoosesNoTechnique) {
  world.Setup().boostsAvailable = {{Data().GetBoostById("old-friends"), 1}};
  TileEntity& troop = LandReady();
  world.SetPaused(true);
  const Vector3 outsideTheZone = scene.FindEntity("castle")->CenterPosition() + Vector3{5, -5, 0};
  troop.Position().SetCenterPosition(outsideTheZone);
  const auto* boost = scene.Object("deployBoostButton").Get<BattleDeployButton>();
  scene.Tap("deployBoostButton");
  // The boost can't be used here, so the tap has no effect for it. It must not fall through to the
  // troop that stands at this point either, and the boost stays in hand.
  TapAt(outsideTheZone);
  EXPECT_TRUE(boost->Selected());
  EXPECT_FALSE(Technique().Selected());

  scene.Tap("deployBoostButton");  // which puts it away
  TapAt(outsideTheZone);
  EXPECT_TRUE(Technique().Selected());
}

// The ground that is seen there lies far behind it, where others stand.
TEST_F(BattleHudTest, ATapOnTheMarkOverATargetIsForThat) {
  // The technique belongs to the combiner here, so its button is looked for in the combiner's own
  // controls, which are there once he has arrived.
  world.Setup().combiner = Data().GetCombinerLevelTemplateById("vor-umbra-2-1");
  ShowHud();
  world.InputProvider()->AddCombinerDeploy(44, 4, *world.Setup().combiner);
  scene.RunSeconds(8);
  world.SetPaused(true);
  const Vector3 castle = scene.FindEntity("castle")->CenterPosition();
  scene.FindEntity("vor-umbra")->Position().SetCenterPosition(castle + Vector3{2, -2, 0});
  auto* technique = scene.Object("combinerHud").GetInChildren<DeployTechniqueButton>();
  ASSERT_TRUE(technique);
  IsoCamera& camera = *WorldScene::View().camera;
  // Tries two heights above the castle at both ends of the zoom, since how far the ground seen at
  // the mark lies behind the castle depends on height and view.
  for (const float zoom : {0.0f, 1.0f}) {
    camera.JumpTo({castle.x, castle.y}, camera.HeightAtZoom(zoom));
    for (const float height : {2.5f, 4.0f}) {
      // A technique accepts one order in a tick, and a paused world has no ticks of its own.
      // Without this step the second round would be refused for that reason.
      world.SetTickNumber(world.TickNumber() + 1);  // one order a tick
      scene.RunFrames(2);
      scene.Tap(technique->Object().name);
      ASSERT_TRUE(technique->Selected());
      TapAt({castle.x, castle.y, height});
      // The selection ends when an order is accepted, so a technique that is still selected means
      // a refused tap.
      EXPECT_FALSE(technique->Selected()) << "refused at " << height << " from " << zoom;
    }
  }
}

TEST_F(BattleHudTest, TheLandingZoneIsShownAgainForWhateverIsChosen) {
  world.Setup().boostsAvailable = {{Data().GetBoostById("old-friends"), 1}};
  world.Setup().combiner = Data().GetCombinerLevelTemplateById("lum-zenith-2-1");
  // All three troops are down before the HUD appears, so nothing is selected and the zone starts
  // hidden.
  for (size_t troop = 0; troop < 3; ++troop) Deploy(troop);
  ShowHud();
  const SceneObject& zone = *WorldScene::View().deployabilityAsset->Object().FindChild("zone");
  EXPECT_FALSE(zone.IsActive());
  // The second button is tapped while the first one's boost is still chosen, so the zone also has
  // to survive the change from one to the other.
  for (const char* button : {"deployBoostButton", "deployCombinerButton"}) {
    scene.Tap(button);
    scene.RunFrames(3);
    EXPECT_TRUE(zone.IsActive()) << button;
  }
  scene.Tap("deployCombinerButton");  // which puts it away
  scene.RunFrames(3);
  EXPECT_FALSE(zone.IsActive());
}

TEST_F(BattleHudTest, FastForwardClimbsToItsCeilingAndEndsWithTheHud) {
  ShowHud();
  Deploy(0);
  scene.Get<ButtonSymbol>("fastForward").pressed.Raise(true);
  // Pressing gives double pace at once, and holding on raises it to 3 and no further: three
  // seconds later it stands exactly there.
  EXPECT_EQ(WorldScene::View().GetTickRate(), 2);
  scene.RunSeconds(3);
  EXPECT_EQ(WorldScene::View().GetTickRate(), 3);
  Hud().SetActive(false);  // as under a dialog, which takes the release
  // No release is ever raised, so switching off the HUD has to end the fast pace by itself, and
  // without waiting for a frame.
  EXPECT_EQ(WorldScene::View().GetTickRate(), 1);
}

TEST_F(BattleHudTest, ABattleWaitsForTheCombinerAtItsOwnPaceAndPointsAtHim) {
  world.Setup().combiner = Data().GetCombinerLevelTemplateById("lum-zenith-2-1");
  ShowHud();
  // Every troop of the shuttle is landed, so that the combiner is all that the player has left
  // once they fall.
  const size_t count = attacker.Shuttle()->Troops().size();
  for (size_t i = 0; i < count; ++i) Deploy(i);
  scene.Get<ButtonSymbol>("fastForward").pressed.Raise(true);
  scene.RunFrames(2);
  EXPECT_GT(WorldScene::View().GetTickRate(), 1);
  EXPECT_FALSE(scene.Object("combinerIsLeftTip").IsActive());

  for (size_t i = 0; i < count; ++i) {
    world.GetOffensiveUnitById(Troop(i).id)->Status().SetHealth(0);
  }
  scene.RunFrames(2);
  // The button is still held down, yet the pace is back to normal: nobody is fighting, and the
  // time that passes is the player's own.
  EXPECT_EQ(WorldScene::View().GetTickRate(), 1);
  EXPECT_TRUE(scene.Object("combinerIsLeftTip").IsActive());
  scene.Tap("deployCombinerButton");
  // No frame is run in between, so the hint has to vanish with the tap itself.
  EXPECT_FALSE(scene.Object("combinerIsLeftTip").IsActive());
}

}  // namespace
}  // namespace vorn
