/*
 * Shows the result of an alliance's league and checks how the open dialog takes up news about it.
 * The fixture puts the user into an alliance at level 2 with one star and a finished contest, and
 * StarsIn turns the stars on the screen into text. One test sends league changes and compares
 * scenes and stars, the other sends new standings and counts the lines.
 */
#include <gtest/gtest.h>

#include "model/alliance/alliance_registry.h"
#include "model/contests/kingdom_league_stages.h"
#include "model/contests/user_contests.h"
#include "records/config/ui.h"
#include "records/net/social_ops.h"
#include "records/support/text_records.h"
#include "screens/together/contests/contest_dialogs.h"
#include "screens/together/leagues/alliance_league_stars.h"
#include "screens/together/rankings/leaderboard_item.h"
#include "session/session.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

using commands::AllianceLeagueChangeTO;

class LeagueResult : public testing::Test, public UiScene {
 protected:
  LeagueResult() {
    User().clide = "ada";
    Alliance& alliance = Online().Context().Alliances().GetOrCreate("lamps", "The Lamplighters");
    alliance.info.leagueLevel = 2;
    alliance.info.leagueLevelProgress = 1;
    // The member has the user's own clide, so the membership and the contest are about the same
    // player and alliance.
    User().SetAllianceMembership(
        &alliance.Members().PopulateFromTO(model::AllianceMemberTO{.clide = "ada"}));
    User().Contests().UpdateState(
        FromText<model::ContestTO>(
            "id: 'league' contestTemplateId: 'league-2' contestStage: 'result' "
            "klProgress { klProgressItems { alliance { id: 'lamps' } wins: 3 } }"),
        ContestStateUpdatePeriod::Load);
  }

  // From left to right: won, lighting up, going out, open.
  std::string StarsIn(std::string_view scene) {
    // One group for each league shown, with a space between: "*++ ...." is a league of three stars
    // followed by one of four.
    std::string stars;
    for (const AllianceLeagueStars* league :
         Object(scene).GetAllInChildren<AllianceLeagueStars>()) {
      if (!stars.empty()) stars += ' ';
      for (const auto& star : league->Object().Children()) {
        // The stars are told apart by the names of their objects, and any other name counts as
        // open.
        stars += star->name == "star_won"      ? '*'
                 : star->name == "star_rising" ? '+'
                 : star->name == "star_fading" ? '-'
                                               : '.';
      }
    }
    return stars;
  }
};

TEST_F(LeagueResult, TurnsIntoAPromotionWhenTheNewsOfItComes) {
  // A rise from level 2 with one star lights its two others and shows level 3 still open. A fall
  // puts out that star and both of level 1. In the last case the level stays 1, and only
  // newLeaguePromotionEarned makes it a promotion.
  const struct {
    const char* scene;
    AllianceLeagueChangeTO change;
    const char* stars;
  } cases[] = {
      {"leaguePromotion",
       {.newLeague = 3, .previousLeague = 2, .previousLeagueProgress = 1, .contestId = "league"},
       "*++ ...."},
      {"leagueDemotion",
       {.newLeague = 1, .previousLeague = 2, .previousLeagueProgress = 1, .contestId = "league"},
       "-.. --"},
      {"leagueSameLevel",
       {.newLeague = 2,
        .previousLeague = 2,
        .newLeagueProgress = 2,
        .previousLeagueProgress = 1,
        .contestId = "league"},
       "*+."},
      // The leader has taken it up meanwhile.
      {"leaguePromotion",
       {.newLeague = 1,
        .previousLeague = 1,
        .newLeagueProgress = 2,
        .previousLeagueProgress = 1,
        .contestId = "league",
        .newLeaguePromotionEarned = true},
       "*+ +.."},
  };
  ContestStageBase& league = User().Contests().Get(config::ContestType::KingdomLeague);
  for (const auto& each : cases) {
    SCOPED_TRACE(each.scene);
    ShowContestDialog(league.StageTemplate().notificationDialog(), league);
    RunSeconds(1);
    // News of another contest must leave the dialog as it is, though it would be a demotion.
    User().Contests().ProcessLeagueChangeNotification(
        {.newLeague = 1, .previousLeague = 3, .contestId = "another"});
    EXPECT_TRUE(Object("leagueSameLevel").IsActive());
    // Expected again in each round, so the news of the round before must not have changed the
    // level and the star that the constructor has set.
    EXPECT_EQ(StarsIn("leagueSameLevel"), "*..");

    User().Contests().ProcessLeagueChangeNotification(each.change);
    RunSeconds(1);
    for (const char* scene : {"leaguePromotion", "leagueDemotion", "leagueSameLevel"}) {
      // Exactly one of the three scenes may be active, so the one shown before the news has to
      // give way.
      EXPECT_EQ(Object(scene).IsActive(), scene == std::string_view(each.scene)) << scene;
    }
    EXPECT_EQ(StarsIn(each.scene), each.stars);
    ui.CloseAllDialogs();
    RunSeconds(1);
  }
}

TEST_F(LeagueResult, TheStandingsFollowTheNews) {
  KingdomLeagueStage& league = User().Contests().KingdomLeague();
  ShowContestDialog(Data().UIConfig().kingdomLeaguePostDialog(), league);
  RunSeconds(1);
  // The constructor's state names one alliance only.
  EXPECT_EQ(Object("table").GetAllInChildren<LeaderboardItem>().size(), 1u);
  // It has the id of the contest already shown, so it takes the place of that state and doesn't
  // add a second contest.
  const auto news = FromText<model::ContestTO>(
      "id: 'league' contestTemplateId: 'league-2' contestStage: 'result' klProgress { "
      "klProgressItems { alliance { id: 'lamps' name: 'The Lamplighters' } wins: 1 } "
      "klProgressItems { alliance { id: 'bells' name: 'The Bells' } wins: 2 } }");
  User().Contests().UpdateState(news, ContestStateUpdatePeriod::Live);
  RunSeconds(1);
  // The line for the second alliance has to come while the dialog stays open.
  EXPECT_EQ(Object("table").GetAllInChildren<LeaderboardItem>().size(), 2u);
}

}  // namespace
}  // namespace vorn
