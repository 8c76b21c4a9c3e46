/*
 * Checks the helpers for alliance projects and roles: steps between levels of one upgrade path,
 * the size of a donation, and the optional role colour.
 */
#include "config/operations/alliance_config.h"

#include <gtest/gtest.h>

#include "config/game_data.h"

namespace vorn {
namespace {

TEST(AllianceConfig, WalksTheLevelsOfAProject) {
  config::GameConfig config;
  // Out of order and with another path in between, so neighbours have to be found by path and
  // level and not by position.
  for (const auto& [path, level] : {std::pair("forge", 2), {"wall", 1}, {"forge", 1}}) {
    config::AllianceProjectTemplate& project = config.allianceProjects.emplace_back();
    project.upgradePath_id = path;
    project.level = level;
  }
  const GameData data(std::move(config));
  const auto* projects = data.allianceProjects.data();
  EXPECT_EQ(GetNextLevel(data, projects[2]), &projects[0]);
  EXPECT_EQ(GetPreviousLevel(data, projects[0]), &projects[2]);
  EXPECT_EQ(GetNextLevel(data, projects[1]), nullptr);
  EXPECT_EQ(GetPreviousLevel(data, projects[2]), nullptr);
}

TEST(AllianceConfig, RoundsDonationsUp) {
  config::AllianceProjectTemplate project;
  EXPECT_EQ(DonationChunkAmount(nullptr), 0);
  EXPECT_EQ(DonationChunkAmount(&project), 0);
  project.resourceRequired = config::Resource{config::ResourceType::Gold, 101};
  // 101 doesn't divide evenly into the default number of chunks, and the fraction counts as a
  // whole unit.
  EXPECT_EQ(DonationChunkAmount(&project), 6);
  // No chunks gives 0 instead of a division by zero.
  project.donationChunks = 0;
  EXPECT_EQ(DonationChunkAmount(&project), 0);
}

TEST(AllianceConfig, RoleMayHaveAColour) {
  config::AllianceRole role;
  EXPECT_EQ(GetRoleColor(role), std::nullopt);
  role.color = "ff0000";
  EXPECT_EQ(GetRoleColor(role), (Color{1, 0, 0, 1}));
  // A text that can't be read counts as no colour.
  role.color = "reddish";
  EXPECT_EQ(GetRoleColor(role), std::nullopt);
}

}  // namespace
}  // namespace vorn
