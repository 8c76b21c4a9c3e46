/*
 * Checks which facts a player's card lists, in which order, for another player and for the user.
 */
#include "screens/player/profile/player_profile_dialog.h"

#include <gtest/gtest.h>

#include "model/alliance/alliance_registry.h"
#include "model/profile/user_profile.h"
#include "records/support/text_records.h"
#include "session/session.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

constexpr int64_t kNow = 1'700'000'000'000, kHour = 3'600'000;

// Joins the names with bars, so that one comparison covers both the choice of facts and their
// order.
std::string NamesOf(const PlayerProfile& profile) {
  std::string names;
  for (const ProfileFact& fact : ListProfileFacts(profile, kNow)) names += fact.name + "|";
  return names;
}

TEST(PlayerCard, KeepsToOneselfWhatOthersNeedNotKnow) {
  UiScene scene;
  PlayerProfile other(Online().Context());
  other.PopulateFromTO(
      FromText<model::PlayerTO>("profile { clide: 'juno' name: 'Juno' level: 3 faction: 'lumarch' }"
                                " alliance { id: 'choir' name: 'Choir' }"),
      /*snapshot=*/true);
  other.lastLoginTime = kNow - 5 * kHour;
  EXPECT_EQ(NamesOf(other), "Alliance|Player level|Since last login|");
  // Index 2 is the third name above, the time since the last login: five hours before kNow gives
  // "5h".
  EXPECT_EQ(ListProfileFacts(other, kNow)[2].value, "5h");
  other.lastLoginTime = kNow + kHour;  // by another clock
  // A login that lies in the future drops the fact instead of showing a negative time.
  EXPECT_EQ(NamesOf(other), "Alliance|Player level|");

  User().registrationTime = kNow - 49 * kHour;
  EXPECT_EQ(NamesOf(User()),
            "Player level|Player for|XP|Win streak|Troops|Attacks won|Attacks repelled|"
            "Longest streak|Most elite days|Gold taken|");
}

}  // namespace
}  // namespace vorn
