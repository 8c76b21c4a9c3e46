#include "model/alliance/alliance.h"

#include <gtest/gtest.h>

#include "config/game_data.h"
#include "model/context/model_context.h"

namespace vorn {
namespace {

config::GameConfig Projects() {
  config::GameConfig config;
  for (const int32_t level : {1, 2, 3}) {
    config::AllianceProjectTemplate& project = config.allianceProjects.emplace_back();
    project.id = "vault-" + std::to_string(level);
    project.upgradePath_id = "vault";
    project.level = level;
  }
  return config;
}

class AllianceTest : public testing::Test {
 protected:
  const GameData data_{Projects()};
  const ModelContext context_{data_};
  Alliance alliance_{context_, "a", "Amber"};
};

TEST_F(AllianceTest, TakesOnlyNews) {
  model::AllianceTO to;
  to.id = "a";
  to.name = "Amber Hall";
  to.modifyTime = 100;
  to.level = 5;
  to.motdTimestamp = 7;
  alliance_.PopulateFromTO(to);
  to.name = "Old";
  to.modifyTime = 99;
  alliance_.PopulateFromTO(to);
  EXPECT_EQ(alliance_.Name(), "Amber Hall");

  to.name = "New";
  to.modifyTime = 100;
  to.level = 3;  // fame is never lost
  to.motdTimestamp = 0;
  alliance_.PopulateFromTO(to);
  EXPECT_EQ(alliance_.Name(), "New");
  EXPECT_EQ(alliance_.Level(), 5);
  EXPECT_EQ(alliance_.PopulateToTO().motdTimestamp, 7);
}

TEST_F(AllianceTest, CountsItsMembersOnceItKnowsThemAll) {
  model::AllianceTO to;
  to.membersCount = 12;
  alliance_.PopulateFromTO(to);
  AllianceMember& ada = alliance_.FindOrCreateMember("ada");
  EXPECT_EQ(&alliance_.FindOrCreateMember("ada"), &ada);
  EXPECT_EQ(alliance_.GetMemberCount(), 12);
  alliance_.SetMembersLoaded(true);
  EXPECT_EQ(alliance_.GetMemberCount(), 1);

  int told = 0;
  const Subscription subscription = ada.changed.Subscribe([&](AllianceMember&) { ++told; });
  alliance_.RemoveMember(ada);
  alliance_.RemoveMember(ada);
  EXPECT_TRUE(ada.WasRemoved());
  EXPECT_EQ(told, 1);
  EXPECT_EQ(alliance_.FindMember("ada"), nullptr);
}

TEST_F(AllianceTest, KnowsTheHighestProjectOfALine) {
  for (const char* id : {"vault-1", "vault-3", "vault-2", "no-such-project"}) {
    alliance_.SetProject({id, 0, false, {}, {}});
  }
  alliance_.SetProject({"vault-3", 100, true, {}, {}});
  const model::AllianceProjectStatusTO* vault = alliance_.GetProject("vault");
  ASSERT_NE(vault, nullptr);
  EXPECT_EQ(vault->projectTemplateId, "vault-3");
  EXPECT_TRUE(vault->completed);
  EXPECT_EQ(alliance_.GetProject("no-such-project"), nullptr);
}

}  // namespace
}  // namespace vorn
