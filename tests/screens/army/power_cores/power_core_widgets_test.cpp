/*
 * Tests the widgets that show a power core on menus, in grids, on a troop's pages and over a
 * building. They are put into a scene and filled directly or through the user's cores; then the
 * tests read which objects are active and which text, sprite or model they have. Some changes are
 * expected to reach a widget without its being filled again, and where this takes time the tests
 * run two frames before they look.
 */
#include <gtest/gtest.h>

#include "config/game_data.h"
#include "engine/widgets/sprites/sprite.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/army/power_cores/power_core.h"
#include "model/army/troops/player_troops.h"
#include "model/profile/user_profile.h"
#include "records/record.h"
#include "screens/army/power_cores/panels/power_core_research_lab_panel.h"
#include "screens/army/power_cores/power_core_2d.h"
#include "screens/army/power_cores/power_core_building_overlay.h"
#include "screens/army/power_cores/power_core_grid_item.h"
#include "screens/army/power_cores/power_core_menu_item.h"
#include "screens/army/power_cores/power_core_owner_panel.h"
#include "screens/shared/portraits/qv_ui_camera_widget.h"
#include "session/session.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/entity/tile_entity.h"
#include "ui/buttons/button_symbol.h"
#include "ui/counters/limited_time_banner.h"
#include "view/support/world_scene.h"

namespace vorn {
namespace {

// The core gets the fixed id "mine", by which the tests then assign it or look it up. The
// reference is to the user's own core, not to a copy.
const PowerCore& GiveCore(const std::string& kind) {
  config::PowerCoreReward reward;
  reward.powerCoreTemplate_id = kind;
  reward.powerCoreIds = {"mine"};
  reward.quantity = 1;
  veskel::Link(reward, Data().Root());
  User().PowerCores().AddCore(reward);
  return *User().PowerCores().FindPowerCoreFromId("mine");
}

TEST(PowerCoreItem, ShowsOneLookAndTheButtonThatFitsIt) {
  UiScene scene;
  auto& item = *scene
                    .Show(R"(
      <use template="ui/parts/core_item" changeButton="change" installButton="install">
        <widget id="change"/><widget id="install"/>
      </use>)")
                    .Get<PowerCoreMenuItem>();
  // Names all active objects in a fixed order, so a look that stays on beside the right one fails
  // the test as well as one that is absent.
  const auto seen = [&scene] {
    std::string ids;
    for (const std::string id : {"equipped", "unequipped", "foreshadowing", "change", "install"}) {
      if (scene.Object(id).IsActive()) ids += id + ' ';
    }
    return ids;
  };
  // Made from the game data alone: the item shows a core whether or not the user has it.
  const PowerCore core(Data(), "whetstone", 1);
  // The core, whether it can be changed, and the level that opens the place, with -1 for none. A
  // level to wait for outweighs the rest: with 5 there is no install button although changing is
  // allowed. The last row must leave a core in the item, for the step with the banner below.
  const std::tuple<const PowerCore*, bool, int32_t, std::string> cases[] = {
      {&core, false, -1, "equipped "},
      {nullptr, true, -1, "unequipped install "},
      {nullptr, false, -1, "unequipped "},
      {nullptr, true, 5, "foreshadowing "},
      {&core, true, -1, "equipped change "}};
  for (const auto& [shown, canChange, unlocksAt, expected] : cases) {
    item.Populate(shown, canChange, unlocksAt);
    EXPECT_EQ(seen(), expected);
  }
  // The text is still that of the row with level 5, though later rows have hidden the label.
  EXPECT_EQ(scene.TextOf("foreshadowingLabel"), "Room for a power core from level 5 on");

  // The end of the time is raised by hand. The item drops the core but remembers from the last row
  // that it can be changed, so it offers to install another.
  scene.Get<LimitedTimeBanner>("limitedTime").finished.Raise();
  EXPECT_EQ(seen(), "unequipped install ");
}

TEST(PowerCoreCell, CanBeChosenUnlessItIsInUse) {
  UiScene scene;
  auto& cell =
      *scene
           .Show(R"(<stack width="160"><Panel/><use template="ui/army/power_cores/cell"/></stack>)")
           .GetInChildren<PowerCoreGridItem>();
  GiveCore("whetstone");
  PlayerPowerCores& cores = User().PowerCores();
  // Begins with "shut" if the button cannot be clicked, so what is seen and what can be done are
  // compared in one text.
  const auto seen = [&] {
    std::string ids = scene.Get<ButtonSymbol>("button").IsClickable() ? "" : "shut ";
    for (const std::string id : {"selected", "fusionSelected", "owner", "xpReleasedLabel"}) {
      if (scene.Object(id).IsActive()) ids += id + ' ';
    }
    return ids;
  };
  // During a fusion a picked core has its own mark and tells the experience it releases. The
  // target keeps the plain mark and cannot be clicked. A carrier alone does not shut a cell; only
  // together with a fusion does it.
  const std::tuple<const char*, PowerCoreGridItem::Choice, std::string> cases[] = {
      {"", {}, ""},
      {"", {.isSelected = true}, "selected "},
      {"", {.isSelected = true, .isFusing = true}, "fusionSelected xpReleasedLabel "},
      {"", {.isFusing = true, .isFusionTarget = true}, "shut selected "},
      {"lum-vanguard", {}, "owner "},
      {"lum-vanguard", {.isFusing = true}, "shut owner xpReleasedLabel "}};
  for (const auto& [carrier, choice, expected] : cases) {
    // The carrier is set before the cell is filled, so each row starts from its own state.
    cores.AssignCoreToTroop("mine", carrier);
    cell.Populate(cores.FindPowerCoreFromId("mine"), choice);
    EXPECT_EQ(seen(), expected);
  }
  // The cell is not filled again here. It has to notice by itself that its core is free, while it
  // keeps the choice of the last row: "shut" and "owner" go, and the label stays.
  cores.AssignCoreToTroop("mine", "");
  EXPECT_EQ(seen(), "xpReleasedLabel ") << "it follows its core";
}

TEST(PowerCoreItem, DropsTheModelOfACoreThatItNoLongerShows) {
  UiScene scene;
  auto& item = *scene.Show(R"(<widget><PowerCoreMenuItem/><cameraWidget id="coreModel"/></widget>)")
                    .Get<PowerCoreMenuItem>();
  auto& widget = scene.Get<QVUICameraWidget>("coreModel");
  const PowerCore core(Data(), "whetstone", 1);
  item.Populate(&core);
  EXPECT_TRUE(widget.Model());

  item.Object().SetActive(false);  // so its model is still to come
  item.Populate(&core);
  // The core is taken away while its model is still awaited. A model that came in later would
  // belong to a core no longer shown.
  item.Populate(nullptr);
  item.Object().SetActive(true);
  // Gives a late model the time to appear; a look straight away could pass too early.
  scene.RunFrames(2);
  EXPECT_FALSE(widget.Model());
}

// On the troop's page and in the research lab.
TEST(TroopsPowerCore, CanBeChangedUnlessTheTroopRests) {
  UiScene scene;
  const config::TroopTemplate& vanguard = *Data().GetTroopById("lum-vanguard-2");
  auto& page =
      *scene.Show(R"(<use template="ui/army/power_cores/info_panel"/>)").Get<PowerCoreInfoPanel>();
  auto& lab =
      *scene.Show(R"(<use template="ui/army/workshop/core"/>)").Get<PowerCoreResearchLabPanel>();
  page.SetUp(vanguard);
  lab.SetUp(vanguard);
  EXPECT_TRUE(scene.Object("install").IsActive());
  EXPECT_TRUE(scene.Object("empty").IsActive());
  GiveCore("whetstone");
  User().PowerCores().AssignCoreToTroop("mine", "lum-vanguard");
  // Both are set up again, now that the troop's line has a core.
  page.SetUp(vanguard);
  lab.SetUp(vanguard);
  EXPECT_TRUE(scene.Object("change").IsActive());
  EXPECT_EQ(scene.TextOf("coreName"), "Whetstone");

  model::BattleResultTO battle;
  // The battle names level 1 while both panels show level 2, so the rest has to count for the
  // whole line of troops.
  battle.troopLastUsedTimes.push_back(
      {.troopId = "lum-vanguard-1", .lastUsedTime = Online().NowMs()});
  User().Troops().AddReturnTimes(battle);
  // No new setup this time: the page must find out by itself, within these frames, that the troop
  // rests, and put the return time where the change button was.
  scene.RunFrames(2);
  EXPECT_FALSE(scene.Object("change").IsActive());
  EXPECT_TRUE(scene.Object("returnTime").IsActive());
}

TEST(PowerCorePicture, IsGreyUnlessTheUserHasTheCore) {
  UiScene scene;
  auto& picture = *scene.Show(R"(<use template="ui/parts/core_picture"/>)").Get<PowerCore2D>();
  // This core was never given to the user, hence grey. The same picture is filled again below with
  // one that he has, so the grey must also be taken back.
  picture.SetUpFromPowerCore(PowerCore(Data(), "mentor", 1));
  EXPECT_TRUE(scene.Get<Sprite>("core").IsGrey());
  picture.SetUpFromPowerCore(GiveCore("whetstone"));
  EXPECT_FALSE(scene.Get<Sprite>("core").IsGrey());
  EXPECT_EQ(scene.Get<Sprite>("core").SpriteName(), "core_whetstone");
}

TEST(PowerCoreOnABuilding, HasAnOverlayUntilItIsTakenOutOrWorkStarts) {
  WorldScene scene;
  ConnectPowerCoreOverlays(*scene.session);
  WorldScene::BuildHomeLike("big");
  scene.ShowHome();
  TileEntity& tower = *WorldScene::FindEntity("bolt-tower");
  // Runs two frames before it counts, so that overlays have had time to come or go.
  const auto overlays = [&scene] {
    scene.RunFrames(2);
    return WorldScene::View().OverlayUi().GetAllInChildren<PowerCoreBuildingOverlay>().size();
  };
  // Counted before any core is assigned, and later counts are compared with it, so overlays that
  // are already there do not matter.
  const size_t others = overlays();
  const PowerCore& core = GiveCore("keystone");
  const auto assignTo = [](int32_t id) { User().PowerCores().AssignCoreToBuilding("mine", id); };

  assignTo(tower.Id());
  EXPECT_EQ(overlays(), others + 1);
  auto& owner = *scene.Show(R"(<use template="ui/parts/core_owner"/>)").Get<PowerCoreOwnerPanel>();
  owner.Populate(&core);
  EXPECT_EQ(scene.TextOf("ownerName"), "Bolt Tower");

  // Building 0 takes the core out of the tower.
  assignTo(0);
  EXPECT_EQ(overlays(), others);

  // The core goes back in first, as the upgrade needs an overlay that it can remove. This time the
  // core stays assigned, so it is the work alone that makes the overlay go.
  assignTo(tower.Id());
  tower.Building()->StartUpgrade(Data().BuildingLevels("bolt-tower").back());
  EXPECT_EQ(overlays(), others);
}

}  // namespace
}  // namespace vorn
