#include "screens/together/wars/alliance_league_raid_dialog.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <string>

#include "engine/scene/scene_object_utils.h"
#include "engine/templates/setting_text.h"
#include "engine/widgets/text/label.h"
#include "model/alliance/alliance_registry.h"
#include "model/contests/contest_stage.h"
#include "model/contests/user_contests.h"
#include "model/profile/user_profile.h"
#include "records/net/contest.h"
#include "records/support/text_records.h"
#include "screens/together/contests/contest_dialogs.h"
#include "screens/together/wars/alliance_league_raid_nodes.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

using namespace std::chrono_literals;

// The user's alliance has three bases before it, and he three strikes for each.
struct WarScreen : testing::Test, UiScene {
  WarScreen() {
    User().clide = "ada";
    Alliance& amber = Online().Context().Alliances().GetOrCreate("amber", "Amber");
    amber.info.leagueLevel = 1;
    User().JoinAlliance(amber, nullptr);
  }

  // Of the demo's war, so long after the stage has begun.
  void Open(const std::string& stage, const std::string& ada, std::chrono::seconds age = 1s,
            const std::string& rival = "") {
    Tell(stage, ada, age, rival);
    ui.CloseAllDialogs();
    RunSeconds(1);
    ShowMainDialog(User().Contests().Get(config::ContestType::War));
    RunSeconds(1);
  }
  void Tell(const std::string& stage, const std::string& ada = "", std::chrono::seconds age = 1s,
            const std::string& rival = "") {
    auto state = FromText<model::ContestTO>(R"(id: "w" contestTemplateId: "war" warProgress {
        warProgressItems { alliance { id: "amber" name: "Amber" faction: "lumarch" }
          points: 60 lastScoreChangeTS: 2
          nodes { nodeId: "gate" playerName: "Gus" rewardPoints: 20 }
          nodes { nodeId: "keep" playerName: "Kim" rewardPoints: 40 }
          nodes { nodeId: "crown" playerName: "Cy" rewardPoints: 60 }
          playerProgress { clide: "ada" )" + ada +
                                            R"( } }
        warProgressItems { alliance { id: "basalt" name: "Basalt" faction: "vorthane" } )" +
                                            rival + " } }");
    state.contestStage = stage;
    state.stageStartTime = DateTimeToUnixMs(Online().Context().Now() - age);
    User().Contests().UpdateState(state, ContestStateUpdatePeriod::Load);
    RunSeconds(1);
  }

  static bool Shows(SceneObject& node, const char* part) {
    const SceneObject* found = SceneObjectUtils::FindByName(node, part);
    return found && found->IsActive();
  }
  // "won now later", and behind each the strikes that it shows.
  std::string Way() {
    std::string way;
    for (const auto* each : Object("way").GetAllInChildren<AllianceLeagueRaidMapNode>()) {
      SceneObject& node = each->Object();
      way += way.empty() ? "" : " ";
      way += Shows(node, "fallen") ? "won" : "";
      for (const char* state : {"now", "later", "never"}) way += Shows(node, state) ? state : "";
      SceneObject* strikes = SceneObjectUtils::FindByName(node, "strikes");
      if (!strikes->IsActive()) continue;
      way += std::to_string(std::ranges::count_if(
          strikes->Children(), [](const auto& strike) { return Shows(*strike, "present"); }));
    }
    return way;
  }
};

TEST_F(WarScreen, TellsHowFarTheUserHasComeAndWhatIsLeftToHim) {
  constexpr char kWonGate[] = "progress { nodeId: 'gate' attempts: 2 state: WarNodeState_Won } ";
  const struct {
    const char* what;
    const char* stage;
    std::chrono::seconds age;
    std::string ada;
    const char* way;
    const char* strikesSaved;
    bool canGoOn, isOver, isComplete;
  } cases[] = {
      {"fresh", "fight", 1s, "", "now3 later later", "0", true, false, false},
      {"lost once", "fight", 1s,
       "strikes: 1 progress { nodeId: 'gate' attempts: 1 state: WarNodeState_Lost }",
       "now2 later later", "0", true, false, false},
      {"the server hasn't told of the second attempt", "fight", 1s,
       "strikes: 2 progress { nodeId: 'gate' attempts: 1 }", "now1 later later", "0", true, false,
       false},
      {"won with the second", "fight", 1s, std::string(kWonGate) + "wins: 1", "won2 now3 later",
       "2", true, false, false},
      {"out of strikes", "fight", 1s,
       std::string(kWonGate) + "wins: 1 strikes: 3 progress { nodeId: 'keep' attempts: 3 }",
       "won2 never0 never", "2", false, true, false},
      {"all taken", "fight", 1s, "wins: 3", "won3 won3 won3", "3", false, false, true},
      {"the time is up", "fight", 24h, std::string(kWonGate) + "wins: 1", "won2 never3 never", "2",
       false, true, false},
      {"the war is over", "result", 1s, std::string(kWonGate) + "wins: 1", "won2 never3 never", "2",
       false, true, false},
  };
  for (const auto& each : cases) {
    SCOPED_TRACE(each.what);
    Open(each.stage, each.ada, each.age);
    EXPECT_EQ(Way(), each.way);
    EXPECT_EQ(SceneObjectUtils::FindByName(Object("strikesLeft"), "number")->Get<Label>()->Text(),
              each.strikesSaved);
    EXPECT_EQ(Object("attack").IsActive(), each.canGoOn);
    EXPECT_EQ(Object("failed").IsActive(), each.isOver);
    EXPECT_EQ(Object("complete").IsActive(), each.isComplete);
  }
}

TEST_F(WarScreen, WithoutFuelTheButtonOffersTheRemedy) {
  User().resources.Set(config::ResourceType::Stones, 1);
  Open("fight", "");
  EXPECT_TRUE(Object("battleButton").IsActive());
  User().resources.Set(config::ResourceType::Stones, 0);
  EXPECT_FALSE(Object("battleButton").IsActive());
  hand.Tap(*SceneObjectUtils::FindByName(Object("battleRequireStonesButton"), "normalButton"));
  RunSeconds(1);
  EXPECT_EQ(ui.GetCurrentDialog()->ClassName(), "RequirementDialog");
}

// Its own end and the end of its stage both close it, and nothing else keeps it open.
TEST_F(WarScreen, GivesWayWhenTheWarIsGone) {
  Open("fight", "");
  ASSERT_TRUE(dynamic_cast<AllianceLeagueRaidDialog*>(ui.GetCurrentDialog()));
  User().Contests().ClearContest(config::ContestType::War);
  RunSeconds(1);
  EXPECT_FALSE(ui.GetCurrentDialog());

  Open("fight", "");
  ui.CloseAllDialogs();
  ContestStageBase& war = User().Contests().Get(config::ContestType::War);
  ShowContestDialog(war.StageTemplate().notificationDialog(), war);
  RunSeconds(1);
  ASSERT_EQ(ui.GetCurrentDialog()->ClassName(), "AnnounceWarStartedDialog");
  User().Contests().ClearContest(config::ContestType::War);
  RunSeconds(1);
  EXPECT_FALSE(ui.GetCurrentDialog());
}

TEST_F(WarScreen, ShowsHowItEndedUntilTheNextOneIsFought) {
  Open("result", "");
  const auto* dialog = ui.GetCurrentDialog();
  for (const char* stage : {"waiting", "preparation"}) {
    Tell(stage);
    EXPECT_EQ(ui.GetCurrentDialog(), dialog) << stage;
    EXPECT_TRUE(Object("failed").IsActive()) << stage;
    EXPECT_FALSE(Object("countdown").IsActive()) << stage;
  }
  Tell("fight");
  EXPECT_EQ(ui.GetCurrentDialog(), dialog);
  EXPECT_TRUE(Object("attack").IsActive());
}

TEST_F(WarScreen, TheStripAtHomeIsRedUntilTheWarIsWon) {
  Online().Context().Alliances().GetOrCreate("basalt", "Basalt");
  const struct {
    const char *stage, *rival, *text;
    bool isRed;
  } cases[] = {{"fight", "", "At war", true},
               {"result", "points: 80", "War lost", true},
               {"result", "points: 40", "War won", false}};
  const Color red = Parsed<Color>("bad");
  for (const auto& [stage, rival, text, isRed] : cases) {
    Tell(stage, "", 1s, rival);
    SceneObject& strip = Show(R"(<use template="ui/together/wars/hud_banner"/>)");
    EXPECT_EQ(TextOf("titleLabel"), text);
    EXPECT_EQ(Object("edge").Get<Widget>()->GetColor() == red, isRed) << text;
    strip.DestroyNow();
  }
}

TEST_F(WarScreen, SaysWhyItIsLost) {
  Online().Context().Alliances().GetOrCreate("basalt", "Basalt");
  const struct {
    const char *rival, *why;
  } cases[] = {{"points: 80", "They were ahead"},
               {"points: 60 lastScoreChangeTS: 1", "Equal points"}};
  for (const auto& [rival, why] : cases) {
    Open("result", "", 1s, rival);
    EXPECT_EQ(Object("outcomeTitle").Get<Label>()->Text(), "The war is lost");
    EXPECT_TRUE(Object("outcome").Get<Label>()->Text().starts_with(why)) << rival;
  }
}

}  // namespace
}  // namespace vorn
