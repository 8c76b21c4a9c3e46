/*
 * Checks how a feature's state comes from its config record, the requirement predicate and debug
 * overrides. The enabled lambda freezes the flags, compares the frozen set with the live answer
 * for each feature, and returns the names of those that are on in enum order.
 */
#include "config/features/client_feature_flags.h"

#include <gtest/gtest.h>

#include "config/game_data.h"

namespace vorn {
namespace {

TEST(ClientFeatureFlags, FollowTheRecordAndItsRequirement) {
  config::GameConfig game;
  config::PlayerLevelRequirement veteran;
  veteran.id = "veteran";
  game.requirements = {veteran};
  const auto add = [&game](std::string id, bool enabled, std::string requirement) {
    config::ClientFeatureTemplate& flag = game.clientFeatures.emplace_back();
    flag.id = std::move(id);
    flag.enabledNonDebug = enabled;
    flag.requirement_id = std::move(requirement);
  };
  add("Conga", true, "");
  // No requirement has this id, and the flag then counts as having none.
  add("Combiners", true, "gone");
  add("PowerCores", true, "veteran");
  add("Leaderboard", false, "");
  const GameData data(game);

  bool isVeteran = false;
  // Captured by reference, so that changing isVeteran later changes the answers of the same flags
  // object.
  ClientFeatureFlags flags([&isVeteran](const auto&) { return isVeteran; });
  const auto enabled = [&flags, &data] {
    std::string names;
    const ClientFeatureSet set = flags.Freeze(data);
    for (int i = 0; i < static_cast<int>(ClientFeatureType::Count); ++i) {
      const auto type = static_cast<ClientFeatureType>(i);
      EXPECT_EQ(set.IsFeatureEnabled(type), flags.IsFeatureEnabled(data, type)) << Name(type);
      if (set.IsFeatureEnabled(type)) names.append(Name(type)).append(" ");
    }
    return names;
  };
  EXPECT_EQ(enabled(), "Conga Combiners ");
  isVeteran = true;
  EXPECT_EQ(enabled(), "Conga Combiners PowerCores ");

  flags.DebugForceFeatureEnabled(ClientFeatureType::SquadSelect, true);
  flags.DebugForceFeatureEnabled(ClientFeatureType::Conga, false);
  // An override works both ways: SquadSelect is on without a record, and Conga is off despite its
  // own.
  EXPECT_EQ(enabled(), "SquadSelect Combiners PowerCores ");
  // Asked by record, the flag ignores the override.
  EXPECT_TRUE(flags.IsEnabled(*data.GetClientFeatureById("Conga")));
}

}  // namespace
}  // namespace vorn
