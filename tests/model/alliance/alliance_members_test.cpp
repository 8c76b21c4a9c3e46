/*
 * Checks how an alliance's member list is replaced, updated and questioned about roles. The
 * fixture is itself an AlliancePlayer, so each test starts as ada in Amber Hall and works on the
 * same alliance and members. Tests feed the list through Load, Update or Remove, then read it back
 * through Find, Clides and the role queries. The clock is moved by hand where the age of the list
 * matters.
 */
#include "model/alliance/alliance_members.h"

#include <gtest/gtest.h>

#include "model/alliance/alliance_player.h"

namespace vorn {
namespace {

using namespace std::chrono_literals;

class AllianceMembersTest : public testing::Test, public AlliancePlayer {
 protected:
  // Players' ids with their roles.
  void Load(const std::vector<std::pair<std::string, std::string>>& roles) {
    std::vector<model::AllianceMemberTO> list;
    for (const auto& [clide, role] : roles) list.push_back({.clide = clide, .role = role});
    members.PopulateFromTO(list);
  }
  // Each id is followed by a space, and the order of All() is part of what is compared.
  std::string Clides() const {
    std::string clides;
    for (const AllianceMember* member : members.All()) clides += member->clide + " ";
    return clides;
  }
};

TEST_F(AllianceMembersTest, AFullListReplacesWhatWasKnown) {
  alliance.info.memberCount = 12;
  EXPECT_EQ(alliance.GetMemberCount(), 12);
  Load({{"bo", "jester"}, {"ada", "officer"}, {"cy", "no-such-role"}});
  EXPECT_EQ(Clides(), "ada bo cy ");
  EXPECT_EQ(alliance.GetMemberCount(), 3);
  // The jester role is disabled and "no-such-role" is not in the config, so bo and cy both count
  // under the default role, member.
  EXPECT_EQ(members.GetRoleCount(Role("member")), 2);

  AllianceMember& bo = *members.Find("bo");
  int told = 0;
  const Subscription subscription = bo.changed.Subscribe([&](AllianceMember&) { ++told; });
  Load({{"ada", "officer"}});
  // The second list has already dropped bo, so removing him again must not notify a second time.
  members.Remove(bo);
  EXPECT_TRUE(bo.WasRemoved());
  EXPECT_EQ(told, 1);
  // The old bo still exists here, so a different address proves that a new member was made.
  EXPECT_NE(&members.FindOrCreate("bo"), &bo);
}

TEST_F(AllianceMembersTest, AListWithoutTheUserEndsHisMembership) {
  Load({{"bo", "member"}, {"ada", "officer"}, {"cy", "member"}});
  // This handler changes the list while Load is still at work. It removes cy although the new list
  // names him, which leaves dee alone.
  const Subscription meddler =
      user.allianceMembershipChanged.Subscribe([&] { members.Remove(*members.Find("cy")); });
  Load({{"dee", "king"}, {"cy", "member"}});
  EXPECT_FALSE(user.InAlliance());
  EXPECT_EQ(Clides(), "dee ");
}

TEST_F(AllianceMembersTest, AsksTheServerOnlyForAListThatIsTooOld) {
  // The result is true only if the callback runs before Load returns.
  const auto isFresh = [&](int32_t seconds) {
    bool fresh = false;  // there is no server
    const Subscription load = members.Load([&](bool online) { fresh = online; }, seconds);
    return fresh;
  };
  EXPECT_FALSE(isFresh(-1));
  Load({{"ada", "officer"}});
  now += 60s;
  // The limit is inclusive: a list exactly 60 seconds old is fresh, one a millisecond older is
  // not.
  EXPECT_TRUE(isFresh(60));
  now += 1ms;
  EXPECT_FALSE(isFresh(60));
  // With 0 the age does not count, but a role change, as below, still makes the list stale.
  EXPECT_TRUE(isFresh(0));

  members.Update({.timestamp = DateTimeToUnixMs(now),
                  .clide = "bo",
                  .status = MembershipStatus::Joined,
                  .role = "member",
                  .playerFlag = config::PersonalFlag()});
  EXPECT_TRUE(isFresh(0));
  EXPECT_TRUE(members.Find("bo")->flag) << "his face comes with the news";
  EXPECT_EQ(members.Find("bo")->lastActivity, now);
  members.Update({.clide = "bo", .status = MembershipStatus::RoleChanged, .role = "officer"});
  EXPECT_FALSE(isFresh(0));
  EXPECT_EQ(members.Find("bo")->Role(), Role("officer"));
}

TEST_F(AllianceMembersTest, RolesSayWhoMayChangeWhom) {
  Load({{"ada", "officer"}, {"bo", "member"}, {"cy", "king"}});
  const AllianceMember &ada = *members.Find("ada"), &bo = *members.Find("bo"),
                       &cy = *members.Find("cy");
  const AllianceMember& stranger =
      context.Alliances().GetOrCreate("violet", "").Members().FindOrCreate("dee");
  EXPECT_TRUE(ada.CanKickOrChangeRole(bo));
  EXPECT_FALSE(ada.CanKickOrChangeRole(cy));
  EXPECT_FALSE(cy.CanKickOrChangeRole(cy));
  // The stranger belongs to another alliance, so even a king has no power over her.
  EXPECT_FALSE(cy.CanKickOrChangeRole(stranger));
  EXPECT_EQ(cy.GetChangableRolesToMember(ada).size(), 3u);
  EXPECT_TRUE(bo.GetChangableRolesToMember(ada).empty());
  // In the config officer stands one place before member, which gives -1.
  EXPECT_EQ(GetRoleLevelDifference(ada.Role(), bo.Role()), -1);
  EXPECT_EQ(members.GetSuccessorCandidates(cy).size(), 2u);
  EXPECT_TRUE(members.GetSuccessorCandidates(ada).empty());

  // The limit is one officer and ada is that one, so there is no room for bo, while ada's own
  // place is not counted against her.
  EXPECT_TRUE(members.IsRoleFullForMember(bo, Role("officer")));
  EXPECT_FALSE(members.IsRoleFullForMember(ada, Role("officer")));
  EXPECT_FALSE(members.IsRoleFullForMember(ada, Role("member")));  // it has no limit
  // The perk adds 1 to the limit of 1, which leaves a place for bo.
  alliance.Perks().Add(Data(), {"hall-1"});
  EXPECT_FALSE(members.IsRoleFullForMember(bo, Role("officer")));

  EXPECT_TRUE(ShouldShowRole(Data(), Role("member"), &alliance));
  EXPECT_FALSE(ShouldShowRole(Data(), Role("jester"), &alliance));
}

}  // namespace
}  // namespace vorn
