/*
 * Checks how the record of what a player has looked at is read from stored keys and when it is
 * sent on. Reading goes through PopulateFromTO, and the setters call UpdateRoosters on the actions
 * port, which a counter stands in for here.
 */
#include "model/profile/user_rooster_data.h"

#include <gtest/gtest.h>

#include "model/context/demo_player.h"
#include "model/context/player_actions.h"

namespace vorn {
namespace {

struct CountingActions : PlayerActions {
  // The count lives in the test and is held by reference, because the context takes ownership of
  // the actions object.
  explicit CountingActions(int& sent) : sent_(sent) {}
  void UpdateRoosters(UserProfile&) override { ++sent_; }
  int& sent_;
};

TEST(UserRoosterData, ReadsWhatClientsOfAllAgesHaveStored) {
  DemoPlayer player;
  model::PlayerTO to;
  // A key may be a name or a number: "5" is read as TroopsViewTime. Of the two LogViewTime entries
  // the later wins, which makes five entries of six.
  to.profileExtra.Ensure().roosterData = {
      {"LogViewTime", 100}, {"5", 200},           {"nonsense", 1}, {"99", 1},
      {"vt_lum-beacon", 1}, {"LogViewTime", 300},
  };
  player.user.PopulateFromTO(to, false);
  const UserRoosterData& roosters = player.user.RoosterData();
  EXPECT_EQ(roosters.GetRoosterValue(RoosterType::LogViewTime), 300);
  EXPECT_EQ(roosters.GetRoosterValueAsTime(RoosterType::TroopsViewTime),
            UnixSecondsToDateTime(200));
  EXPECT_EQ(roosters.GetRoosterValue(RoosterType::TitansViewTime), 0);
  EXPECT_TRUE(roosters.HasTroopBeenViewed("lum-beacon"));
  EXPECT_FALSE(roosters.HasTroopBeenViewed("lum-vanguard"));
  EXPECT_EQ(player.user.profileExtra.roosterData.size(), 5u) << "a newer version's stay";
}

TEST(UserRoosterData, SendsOnlyChanges) {
  int sent = 0;
  DemoPlayer player;
  player.context.ports.actions = std::make_unique<CountingActions>(sent);
  UserRoosterData& roosters = player.user.RoosterData();
  roosters.SetTroopViewed("lum-beacon");
  roosters.SetTroopViewed("lum-beacon");
  roosters.SetRoosterCount(RoosterType::TroopsAvailableCount, 4);
  roosters.SetRoosterCount(RoosterType::TroopsAvailableCount, 4);
  // Each value is set twice but sent once, so two values make two calls.
  EXPECT_EQ(sent, 2);
  // A count and a time change together in one call, hence one more and not two.
  roosters.SetCountAndCurrentTime(RoosterType::TroopsAvailableCount, 5,
                                  RoosterType::TroopsViewTime);
  EXPECT_EQ(sent, 3);
}

}  // namespace
}  // namespace vorn
