/*
 * Puts the user into contests at a chosen stage and reads from the screens what they make of it.
 * Enter builds the state from text and dates the stage back if asked, after which a test opens a
 * dialog or a panel and looks at its titles, buttons, bars and costs. The contests are those of
 * the demo's config, so its stages, thresholds and costs bear on the expected results.
 */
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "config/game_data.h"
#include "engine/widgets/controls/progress_bar.h"
#include "engine/widgets/text/label.h"
#include "model/contests/elite_mode_stages.h"
#include "model/contests/personal_tournament_stages.h"
#include "model/contests/user_contests.h"
#include "model/profile/user_profile.h"
#include "records/config/ui.h"
#include "records/net/contest.h"
#include "records/support/text_records.h"
#include "screens/together/contests/contest_dialogs.h"
#include "screens/together/contests/elite_mode_dialog.h"
#include "session/session.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

class ContestScreens : public testing::Test, public UiScene {
 protected:
  // The standings below name "ada", and this is what makes that entry the user's own.
  ContestScreens() { User().clide = "ada"; }

  // The stage is one of the demo's, and began just now or so long ago.
  void Enter(const std::string& contest, const std::string& stage, const std::string& progress,
             TimeSpan ago = {}) {
    auto state = FromText<model::ContestTO>(progress);
    state.id = "the-" + contest;
    state.contestTemplateId = contest;
    state.contestStage = stage;
    // A start in the past lets a test begin shortly before the stage ends.
    state.stageStartTime = DateTimeToUnixMs(Online().Context().Now() - ago);
    User().Contests().UpdateState(state, ContestStateUpdatePeriod::Load);
  }
};

TEST_F(ContestScreens, ATournamentEndsWithWhatThePlaceHasEarned) {
  const struct {
    int place, points;
    const char* title;
    bool pays;
  } cases[] = {
      {1, 9, "First place!", true},
      {3, 9, "A prize for you!", true},
      {7, 9, "No prize this time", false},
      {1, 0, "No prize this time", false},  // he hasn't won anything, nor has anybody else
  };
  for (const auto& each : cases) {
    std::string standings;
    for (int place = 1; place <= 8; ++place) {
      // The points fall by one from place to place and give the user exactly those of the case:
      // with 9 points at place 3 the first has 11 and the eighth 4. If the case has none,
      // everybody has none.
      const int points = each.points == 0 ? 0 : each.points + each.place - place;
      standings += fmt::format(
          "ptProgressItems {{ player {{ profile {{ clide: '{}' }} }} points: {} fightsRemaining: "
          "{} }} ",
          place == each.place ? "ada" : std::to_string(place), points, 8 - place);
    }
    Enter("tournament", "result", "ptProgress { " + standings + "}");
    ShowContestDialog(Data().UIConfig().contestFinishedDialog(),
                      User().Contests().PersonalTournament());
    EXPECT_EQ(TextOf("victorOrLostTitle"), each.title) << each.place;
    EXPECT_EQ(Object("earnedHolder").IsActive(), each.pays) << each.place;
    // The old dialog must be gone before the next case, for its title and holder have the same
    // names.
    ui.CloseAllDialogs();
    RunSeconds(1);
  }
}

TEST_F(ContestScreens, NobodySetsOutForATournamentThatIsOver) {
  // The stage began 59 minutes and 58 seconds ago, which leaves two seconds of its hour: the
  // button is there after one second and gone after three.
  Enter("tournament", "fight",
        "ptProgress { ptProgressItems { player { profile { clide: 'ada' } } fightsRemaining: 3 } }",
        std::chrono::minutes(60) - std::chrono::seconds(2));
  ShowMainDialog(User().Contests().PersonalTournament());
  RunSeconds(1);
  EXPECT_TRUE(Object("nextBattle").IsActive());
  RunSeconds(2);
  EXPECT_FALSE(Object("nextBattle").IsActive());
}

TEST_F(ContestScreens, TheBarOfAnEliteDayGoesFromTheThresholdToItsGoal) {
  const int32_t threshold = static_cast<int32_t>(Data().Globals().eliteModeHonourThreshold);
  Enter("elite", "day-2", "eliteProgress { currentRound: 2 }");
  const int32_t goal = User().Contests().EliteMode().GetRequiredHonor();
  // Without a stretch between the two, the middle case would mean nothing.
  ASSERT_GT(goal, threshold);
  // The bar stays empty up to the threshold and full beyond the goal. The comparison is exact, so
  // the middle case gives 0.5 only if the threshold and the goal lie an even number apart.
  const struct {
    int32_t honour;
    float share;
  } cases[] = {{0, 0}, {threshold, 0}, {(threshold + goal) / 2, 0.5f}, {goal, 1}, {2 * goal, 1}};
  for (const auto& each : cases) {
    User().resources.Set(config::ResourceType::Honour, each.honour);
    SceneObject& panel = Show("<use template='ui/together/contests/elite_today'/>");
    EXPECT_EQ(panel.GetInChildren<ProgressBar>()->Value(), each.share) << each.honour;
    // Each case gets a new panel, and this one must not linger beside the next.
    panel.DestroyNow();
  }
}

TEST_F(ContestScreens, TheLastEliteDayIsFollowedByItsLike) {
  Enter("elite", "day-3", "eliteProgress { currentRound: 3 }");
  ShowMainDialog(User().Contests().EliteMode());
  // The cost is the last label within the part for that day.
  const auto cost = [this](std::string_view day) {
    return Object(day).GetAllInChildren<Label>().back()->Text();
  };
  EXPECT_EQ(cost("today"), "-40");
  // No day comes after the third, so tomorrow shows the same cost as today.
  EXPECT_EQ(cost("tomorrow"), "-40");
}

}  // namespace
}  // namespace vorn
