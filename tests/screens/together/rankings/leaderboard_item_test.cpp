#include "screens/together/rankings/leaderboard_item.h"

#include "engine/widgets/sprites/ui_scaling_sprite.h"
#include "model/alliance/alliance_registry.h"
#include "model/profile/user_profile.h"
#include "records/net/contest.h"
#include "records/support/text_records.h"
#include "session/session.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

using config::LeaderboardType;

class RankingRow : public testing::Test, public UiScene {
 protected:
  RankingRow() {
    User().clide = "ada";
    std::vector<model::AllianceMemberTO> members{{.clide = User().clide, .name = "Ada"},
                                                 {.clide = "sedge", .name = "Sedge", .honor = 70}};
    members[0].role = "officer";
    members[1].role = "member";
    alliance.Members().PopulateFromTO(members);
    User().SetAllianceMembership(alliance.Members().Find(User().clide));
  }

  std::string Shown() const {
    std::string texts;
    for (const char* label : {"number", "nameLabel", "roleLabel", "scoreLabel", "amountLabel"}) {
      if (Object(label).IsActiveInHierarchy()) texts += TextOf(label) + "|";
    }
    return texts;
  }

  Alliance& alliance = Online().Context().Alliances().GetOrCreate("lamps", "The Lamplighters");
  LeaderboardItem& row =
      *Show(
           R"(<widget width="800" height="65"><Panel/><use template="ui/together/rankings/row"/></widget>)")
           .GetInChildren<LeaderboardItem>();
};

TEST_F(RankingRow, ShowsAPlayerAsHisBoardCounts) {
  const struct {
    LeaderboardType board;
    const char* item;
    bool ofMembers;
    const char* shown;
  } cases[] = {
      {LeaderboardType::PlayerHonour, "playerName: 'Juno' score: 1200", false, "5|Juno|1,200|"},
      {LeaderboardType::PlayerHonour, "playerName: 'Juno' position: 12 alliance { name: 'Choir' }",
       false, "12|Juno|Choir|0|"},
      {LeaderboardType::EliteLeaderboardByStreak, "playerName: 'Juno' score: 9 score2: 4", false,
       "5|Juno|4|9|"},
      {LeaderboardType::PlayerHonour, "clide: 'sedge' playerName: 'Sedge'", true,
       "5|Sedge|Member|0|"},
      {LeaderboardType::PlayerHonour, "clide: 'gone' playerName: 'Juno'", true,
       "5|Juno|Has left the alliance|0|"},
  };
  for (const auto& each : cases) {
    row.SetLeaderboardType(each.board);
    row.Populate(FromText<model::PlayerLeaderBoardItemTO>(each.item), 4,
                 {.ofMembers = each.ofMembers});
    EXPECT_EQ(Shown(), each.shown) << each.item;
  }
}

TEST_F(RankingRow, HasTheUsersPresentBadgeAsACollector) {
  const auto badgeFor = [this](auto&& item) {
    row.Populate(item, 0);
    RunSeconds(0.5f);
    return Object("collectionsTierSprite").Get<UIScalingSprite>()->SpriteName();
  };
  const auto badgeIn = [&](const char* item) {
    return badgeFor(FromText<model::PlayerLeaderBoardItemTO>(item));
  };
  const std::string present = badgeIn("clide: 'ada'");
  EXPECT_NE(present, "");
  EXPECT_EQ(badgeIn("clide: 'ada' player { collections { points: 5000 } }"), present)
      << "a record of him is as of the login";
  EXPECT_EQ(badgeFor(*alliance.Members().Find("ada")), present) << "so is the list of members";
}

TEST_F(RankingRow, MarksTheUsersOwnAlsoInMockedPlayWhereHeHasNoId) {
  const struct {
    const char *user, *shown;
    bool isOwn;
  } cases[] = {{"ada", "ada", true}, {"ada", "", false}, {"", "", true}, {"", "sedge", false}};
  for (const auto& each : cases) {
    User().clide = each.user;
    row.Populate({.clide = each.shown}, 0);
    EXPECT_EQ(Object("myObj").IsActive(), each.isOwn) << each.user << ", " << each.shown;
  }
}

TEST_F(RankingRow, LetsAnOfficerThrowAMemberOut) {
  AllianceMember& sedge = *alliance.Members().Find("sedge");
  row.Populate(sedge, 0);
  EXPECT_EQ(Shown(), "1|Sedge|Member|70|");
  Tap("button");
  RunSeconds(0.5f);
  Tap("second");
  RunSeconds(0.5f);
  EXPECT_EQ(alliance.Members().Find("sedge"), &sedge) << "not before he has confirmed";
  Tap("submit");
  RunSeconds(0.5f);
  EXPECT_EQ(alliance.Members().Find("sedge"), nullptr);
  EXPECT_EQ(TextOf("nameLabel"), "Sedge (thrown out)");

  Tap("button");
  RunSeconds(0.5f);
  EXPECT_EQ(TextOf("body"), "Do you want to visit Sedge?");
}

TEST_F(RankingRow, AnswersNoTapOnTheUsersOwn) {
  row.Populate(*alliance.Members().Find(User().clide), 1);
  EXPECT_FALSE(Object("marker").IsActive());
  Tap("button");
  RunSeconds(0.5f);
  EXPECT_EQ(ui.GetCurrentDialog(), nullptr);
}

}  // namespace
}  // namespace vorn
