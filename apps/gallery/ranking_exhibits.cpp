// Rankings of alliances and members, from the made-up boards of mocked play.
#include "config/operations/flags.h"
#include "gallery/gallery.h"
#include "model/alliance/alliance_registry.h"
#include "screens/together/rankings/alliance_leaderboard_loader.h"
#include "screens/together/rankings/member_leaderboard_loader.h"
#include "session/session.h"

namespace vorn {
namespace {

using config::LeaderboardType;

// With the user as its officer.
Alliance& MakeAlliance() {
  std::vector<model::AllianceMemberTO> members{
      {.clide = User().clide, .name = "Ada", .honor = 162}};
  members.back().role = "officer";
  // The honour halves with each name: 1980, 990, 495, 247, 123, 61. Ada's 162 thus falls between
  // Halcyon and Linnet and makes her fifth of seven, although she comes first in the list.
  int32_t honour = 1980, seed = 0;
  for (const char* name : {"Aurel", "Sedge", "Isolde", "Halcyon", "Linnet", "Juno"}) {
    members.push_back({.clide = name, .name = name, .honor = honour});
    honour /= 2;
  }
  // Index 0 is the user, who has to be pushed first, so this is Aurel, the one with the most
  // honour.
  members[1].role = "commander";
  for (model::AllianceMemberTO& member : members) {
    member.flag = RandomPersonalFlag(Data(), ++seed);
  }
  Alliance& alliance = Online().Context().Alliances().GetOrCreate("lamps", "The Lamplighters");
  alliance.Members().PopulateFromTO(members);
  // Find goes by the user's id, so the members have to be filled in before.
  User().SetAllianceMembership(alliance.Members().Find(User().clide));
  return alliance;
}

const Exhibit kRankings("rankings", [](Gallery& gallery) {
  // MakeAlliance reads this id for the user's own entry and again to find it, so it is set first.
  User().clide = "ada";
  User().SetName("Ada");
  const SceneObject& sample = gallery.Show("samples/rankings/alliances");
  sample.GetInChildren<AllianceLeaderboardLoader>()->ShowBoard(LeaderboardType::AllianceWarsWon);
  sample.GetInChildren<MemberLeaderboardLoader>()->ShowMembersOf(MakeAlliance());
  gallery.Shot("alliances_and_members");
});

}  // namespace
}  // namespace vorn
