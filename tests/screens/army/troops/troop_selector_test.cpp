/*
 * Drives the troop selector and its neighbours by taps and checks who is listed, what is answered
 * and which dialog is on top afterwards. SquadPlace opens a plain dialog first, so that
 * "BaseDialog" on top means that the selector has gone. Choices come back through a callback into
 * answers, where a null troop is written as "none". Openings and closings take time, so a second
 * is run after each before the result is read. The later tests build scenes of their own for the
 * team screen, the list of obtainable troops and the workshop.
 */
#include "screens/army/troops/selector/troop_selector_dialog.h"

#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/army/troops/player_troops.h"
#include "model/army/troops/troop_upgrades.h"
#include "model/context/home_world.h"
#include "model/profile/player_faction.h"
#include "model/profile/player_info.h"
#include "records/config/game.h"
#include "records/record.h"
#include "screens/army/troops/selector/missing_troops.h"
#include "screens/army/troops/selector/troop_selector_grid_item.h"
#include "screens/army/troops/waiting/skip_troop_upgrade_dialog.h"
#include "session/session.h"
#include "sim/home/home_base.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/entity/tile_entity.h"
#include "ui/dialogs/basic_dialog.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

const config::TroopTemplate* TroopOf(std::string_view id) {
  return Data().GetTroopById(id);
}

// Takes ids of troop levels, such as "lum-mender-2", so a test decides both who is owned and at
// which level.
void GiveTroops(const std::vector<std::string>& ids) {
  TroopList troops;
  for (const std::string& id : ids) troops.push_back(TroopOf(id));
  User().Troops().SetNewTroops(troops, /*ensureFaction=*/false, /*techniqueLevel=*/1);
}

// Reports a battle in which the troop was last used at this very moment, so its rest has only just
// begun and is still running when the test goes on.
void LetRest(const std::string& troopId) {
  model::BattleResultTO battle;
  battle.troopLastUsedTimes.push_back({.troopId = troopId, .lastUsedTime = Online().NowMs()});
  User().Troops().AddReturnTimes(battle);
}

// Returns whether the core was accepted; a test that relies on the core has to check this. The id
// is fixed, as one core is enough here.
bool AddCore(const std::string& kind) {
  config::PowerCoreReward reward;
  reward.powerCoreTemplate_id = kind;
  reward.powerCoreIds = {"core-1"};
  veskel::Link(reward, Data().Root());
  return User().PowerCores().AddCore(reward);
}

// A dialog that is already closing counts as none, so the result is empty both without a dialog
// and during the closing of the current one.
std::string DialogOnTop() {
  const QVBaseDialog* dialog = RootUI::Instance().GetCurrentDialog();
  return dialog && !dialog->IsClosed() ? dialog->ClassName() : "";
}

// A squad screen with two places, of which the first is asked for.
class SquadPlace : public testing::Test, public UiScene {
 protected:
  SquadPlace() {
    User().Info().SetSwitch("tutorialfinished", true, /*sendToServer=*/false);
    GiveTroops({"lum-vanguard-1", "lum-beacon-1", "lum-mender-1", "lum-courier-1"});
    ShowDialog(R"(<use template="ui/parts/dialog" id="squad"><BaseDialog/></use>)");
  }
  // The selector is cached and would outlast the test, with a callback that points to this
  // fixture. This body runs before the UiScene base is destroyed, so the cached dialog goes while
  // its scene still exists.
  ~SquadPlace() override { TroopSelectorDialog::KillCachedDialog(); }

  // A null current stands for an empty place. It is tested before TroopOf, because a string_view
  // must not be made from a null pointer; other has no such test and must name a troop.
  void Ask(const char* current, const char* other) {
    TroopSelectorDialog::ShowForBattleTroopSelector(
        [this](const config::TroopTemplate* troop) {
          answers.push_back(troop ? troop->id : "none");
        },
        current ? TroopOf(current) : nullptr, {TroopOf(other)}, true, nullptr);
    RunSeconds(1);
  }
  void CloseDialog() {
    ui.CloseCurrentDialog();
    RunSeconds(1);
  }
  void TapAndWait(std::string_view name) {
    Tap(name);
    RunSeconds(1);
  }

  std::vector<std::string> answers;
};

// Asks five times and gets three answers: a tap on a troop and the removal are answers, closing
// the dialog is none. The troop in the other place can't be taken, so the first tap on the beacon
// does nothing, while the last one counts because the mender holds that place by then.
TEST_F(SquadPlace, IsAnsweredByEachChoiceInTheSameDialog) {
  Ask("lum-vanguard-1", "lum-beacon-1");
  const Handle first = &ui.GetCurrentDialog()->Object();
  TapAndWait("lum-beacon-1");  // it has the other place
  EXPECT_EQ(answers, std::vector<std::string>());
  TapAndWait("lum-mender-1");
  EXPECT_EQ(DialogOnTop(), "BaseDialog");

  Ask("lum-mender-1", "lum-beacon-1");
  // The same object is shown again, which proves that the dialog was kept after its first answer
  // and not built anew.
  EXPECT_EQ(&ui.GetCurrentDialog()->Object(), first.Get());
  CloseDialog();
  Ask("lum-mender-1", "lum-beacon-1");
  TapAndWait("removeTroop");
  Ask(nullptr, "lum-mender-1");
  CloseDialog();
  Ask(nullptr, "lum-mender-1");
  TapAndWait("lum-beacon-1");
  EXPECT_EQ(answers, (std::vector<std::string>{"lum-mender-1", "none", "lum-beacon-1"}));
  // The context must be back at the squad screen's own after all these openings, or later events
  // would be tracked under a dialog that is gone.
  EXPECT_EQ(Session::Instance().Context().GetContextTrackingString(),
            "DialogTypeContext_BaseDialog");
}

TEST_F(SquadPlace, TakesATiredTroopOnceItsRestIsPaid) {
  LetRest("lum-courier-1");
  Ask("lum-vanguard-1", "lum-beacon-1");
  TapAndWait("lum-courier-1");
  EXPECT_EQ(DialogOnTop(), "SkipTroopReturnTimeDialog");
  // Declining to pay leads back to the selector, which is still waiting and has given no answer.
  CloseDialog();
  EXPECT_EQ(DialogOnTop(), "TroopSelectorDialog");
  EXPECT_EQ(answers, std::vector<std::string>());

  TapAndWait("lum-courier-1");
  // Read as late as possible, so that the difference of one diamond comes from the skip button
  // alone.
  const int32_t diamonds = User().resources.Get(config::ResourceType::Premium);
  TapAndWait("skipButton");
  EXPECT_EQ(User().resources.Get(config::ResourceType::Premium), diamonds - 1);
  EXPECT_EQ(answers, std::vector<std::string>{"lum-courier-1"});
  EXPECT_EQ(DialogOnTop(), "BaseDialog");
}

TEST_F(SquadPlace, StaysOpenBelowWhatItsAnswerOpens) {
  LetRest("lum-courier-1");
  // In the research lab a resting troop can be chosen without paying: the tap on the courier goes
  // straight to the callback. As the selector stays open under the dialog which that opens, a
  // second troop can be chosen after the first.
  TroopSelectorDialog::ShowForResearchLab([this](const config::TroopTemplate* troop) {
    answers.push_back(troop->id);
    BasicDialog::Show("His weapons");
  });
  RunSeconds(1);
  for (const char* id : {"lum-courier-1", "lum-mender-1"}) {
    TapAndWait(id);
    EXPECT_EQ(DialogOnTop(), "BasicDialog");
    CloseDialog();
    EXPECT_EQ(DialogOnTop(), "TroopSelectorDialog");
  }
  // CloseDialog would wait until the selector has gone. Here the tap has to fall into the closing,
  // where it must bring neither a third answer nor an error in the log.
  ui.CloseCurrentDialog();
  TapAndWait("lum-mender-1");  // while it closes
  for (const std::string& line : log.Lines()) EXPECT_FALSE(line.starts_with("Error")) << line;
  EXPECT_EQ(answers, (std::vector<std::string>{"lum-courier-1", "lum-mender-1"}));
  EXPECT_EQ(DialogOnTop(), "BaseDialog");
}

TEST_F(SquadPlace, TheFirstCellLeadsToMore) {
  std::string leadsTo;
  // The callback receives the player's faction and not a troop, and the selector closes behind it.
  TroopSelectorDialog::Show(
      {.onGetMore = [&](const config::FactionConfig* faction) { leadsTo = faction->id; }}, {});
  RunSeconds(1);
  TapAndWait("getMore");
  EXPECT_EQ(leadsTo, "lumarch");
  EXPECT_EQ(DialogOnTop(), "BaseDialog");
}

TEST_F(SquadPlace, ListsWhoCanCarryACoreOrSaysThatNobodyCan) {
  // The armoury is placed and its work finished before the core is given.
  const PlacedBuilding armoury = User().World()->PlaceReward(*Data().GetBuildingById("armoury-1"));
  FindHomeBuilding(User(), armoury.id)->Building()->FinishWork();
  ASSERT_TRUE(AddCore("red-thirst"));  // for warriors
  // Lists the cells for one level of the vanguard beside a mender, who must not appear as the core
  // isn't for her kind. Without a cell the note has to be visible to count as "nobody"; an empty
  // list without a note gives an empty string and fails.
  const auto names = [this](const char* level) {
    GiveTroops({level, "lum-mender-2"});
    TroopSelectorDialog* dialog =
        TroopSelectorDialog::ShowForPowerCores(User().PowerCores().Cores().front(), {});
    RunSeconds(1);
    std::string shown;
    for (const auto* cell : dialog->Object().GetAllInChildren<TroopSelectorGridItem>()) {
      shown += cell->Object().name + " ";
    }
    if (dialog->Object().GetInChildren<TroopSelectorGridItem>() == nullptr) {
      shown = Object("emptyNote").IsActive() ? "nobody" : "";
    }
    CloseDialog();
    return shown;
  };
  // Level 1 of the vanguard can't carry the core and level 2 can, so the level matters as well as
  // the class.
  EXPECT_EQ(names("lum-vanguard-1"), "nobody");
  EXPECT_EQ(names("lum-vanguard-2"), "lum-vanguard-2 ");
}

// In a crystal's contents, say: a resting troop sells no rest there.
TEST_F(SquadPlace, ACellForDisplayOnlyMarksWhoIsOwned) {
  LetRest("lum-courier-1");
  SceneObject& cell = Show(R"(<use template="ui/army/troops/cell"/>)");
  const struct {
    const char* troop;
    bool marksOwned, isMarked;
  } cases[] = {
      {"lum-courier-1", true, true}, {"lum-courier-1", false, false}, {"lum-prism-1", true, false}};
  // One cell serves all three cases, so a mark from the first has to be cleared by the next Setup.
  // The courier is marked only when that is asked for, and lum-prism isn't marked even then, since
  // she isn't owned.
  for (const auto& [troop, marksOwned, isMarked] : cases) {
    cell.Get<TroopSelectorGridItem>()->Setup(TroopOf(troop),
                                             {.forDisplayOnly = true, .markOwned = marksOwned}, {});
    EXPECT_EQ(Object("owned").IsActive(), isMarked);
    EXPECT_FALSE(Object("lockedDetails").IsActive());
    // A tap on a resting troop would elsewhere offer to end the rest for diamonds; here no dialog
    // may open.
    hand.Tap(cell);
    EXPECT_EQ(DialogOnTop(), "BaseDialog");
  }
}

TEST(Team, OpensFromTheBadgeThatCountsWhoCanGoUp) {
  UiScene scene({.editConfig = [](config::GameConfig& game) {
    // With a price of 200 and no Alloy the troop has the experience for level 2 but stays at level
    // 1, which is the state that the badge counts.
    Find(game.troops, [](const auto& troop) { return troop.id == "lum-vanguard-2"; })->costs = {
        config::Resource{config::ResourceType::Alloy, 200}};
  }});
  User().resources.Set(config::ResourceType::Alloy, 0);  // or the gift would raise the level
  config::AdminTroopXpReward experience;
  experience.troopUpgradePath_id = "lum-vanguard";
  experience.xp = 100;
  veskel::Link(experience, Data().Root());
  User().Troops().AddXpTroopXpReward(experience);
  scene.ui.CloseAllDialogs();  // about what that would cost
  scene.RunSeconds(1);
  scene.Show(R"(<use template="ui/home/buildings/overlays/spaceship"/>)");
  scene.RunFrames(2);
  EXPECT_EQ(scene.TextOf("countLabel"), "1");
  scene.Tap("countLabel");
  EXPECT_EQ(DialogOnTop(), "TroopSelectorDialog");
}

TEST(Team, IsEmptyForAPlayerWithoutAFaction) {
  UiScene scene;
  User().Faction().SetFaction(nullptr);
  TroopSelectorDialog::ShowTeamScreen();
  scene.RunSeconds(1);
  // Makes the open screen refresh its list, so the lack of a faction is met both when it opens and
  // when the troops change.
  User().Troops().troopsChanged.Raise();
  scene.RunFrames(2);
  EXPECT_FALSE(scene.ui.GetCurrentDialog()->Object().GetInChildren<TroopSelectorGridItem>());
}

TEST(MissingTroops, AreThoseThatHeCouldStillGet) {
  // Makes three lines unobtainable in different ways: lum-prism is hidden, lum-kestrel has no
  // chest, and the only chest of lum-rampart is sold under the requirement "never". None of them
  // is in the expected list. The "-prime" lines end differently, so the change of stars passes
  // them by.
  const auto edit = [](config::GameConfig& game) {
    for (config::TroopUpgradePath& line : game.troopUpgradePaths) {
      if (line.id.ends_with("-courier") || line.id.ends_with("-shade")) line.troopStars = 1;
      if (line.id == "lum-prism") line.hidden = true;
      if (line.id == "lum-kestrel") line.sourceChests_id.clear();
      if (line.id == "lum-rampart") line.sourceChests_id = {"dear-crystal"};
    }
  };
  UiScene scene({.moreConfig = R"(
                   clientChests { id: "dear-crystal" chest: "dear-crystal" }
                   shopChests { id: "buy-dear-crystal" chestIds: "dear-crystal" }
                   shopCategories { id: "crystals" items { chest_id: "buy-dear-crystal" requirement_id: "never" } })",
                 .editConfig = edit});
  // Joins the ids in the order in which they are found, so the comparisons below check the order
  // too.
  const auto list = [](std::string_view faction) {
    std::string ids;
    for (const auto* troop : FindMissingTroops(User(), *Data().GetFactionConfigById(faction))) {
      ids += troop->troopUpgradePath_id + " ";
    }
    return ids;
  };
  EXPECT_EQ(list("lumarch"),
            "lum-vanguard-prime lum-beacon-prime lum-courier-prime lum-mender-prime lum-lampwright "
            "lum-courier ");
  EXPECT_EQ(list("vorthane"),
            "vor-marauder-prime vor-cinder-prime vor-shade-prime vor-stitcher-prime vor-corvid "
            "vor-broodwright vor-twinfang vor-tremor vor-marauder vor-cinder vor-stitcher ");
}

TEST(TroopInWorkshop, IsBackForDiamondsOrInTime) {
  const struct {
    int32_t diamonds;
    int hours;
    std::string level;
    int32_t left;
  } cases[] = {
      {8, 0, "lum-vanguard-4", 8}, {9, 0, "lum-vanguard-5", 0}, {0, 1, "lum-vanguard-5", 0}};
  for (const auto& [diamonds, hours, level, left] : cases) {
    UiScene scene;
    GiveTroops({"lum-vanguard-4"});
    User().Troops().AutoUnlockSlots();
    StartUpgradeTroopStage(User(), *TroopOf("lum-vanguard-4"), 0, Online().Context().Now());
    // Set after the upgrade has started, so the balance is that of the case whatever the start did
    // to it.
    User().resources.Set(config::ResourceType::Premium, diamonds);
    scene.Pass(std::chrono::hours(hours));
    SkipTroopUpgradeDialog::Show(*TroopOf("lum-vanguard-4"));
    // The dialog is already open for this troop, so a second call must report that it shows
    // nothing.
    EXPECT_FALSE(SkipTroopUpgradeDialog::Show(*TroopOf("lum-vanguard-4")));
    scene.RunSeconds(1);
    scene.Tap(hours > 0 ? "claimButton" : "skipButton");
    EXPECT_EQ(User().Troops().GetTroopLevelByUpgradePathId("lum-vanguard")->troopId, level);
    EXPECT_EQ(User().resources.Get(config::ResourceType::Premium), left);
  }
}

}  // namespace
}  // namespace vorn
