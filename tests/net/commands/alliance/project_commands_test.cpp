/*
 * Covers donating to alliance projects, loading their state and paying to skip the wait between
 * donations. Requests go out through a ProjectClient, replies are given as text or, in mocked
 * play, arrive as frames run, and the results are read from the alliance's project states and the
 * player's gold. Loading and donating are linked: once the projects have loaded, a project that
 * costs nothing is completed without the player asking.
 */
#include "net/commands/alliance/project_commands.h"

#include <gtest/gtest.h>

#include "model/alliance/alliance_projects.h"
#include "net/commands/alliance/alliance_client.h"

namespace vorn {
namespace {

// A plain member whose game has one project without a price and one that takes 500 gold. The 100
// gold set here is the base for the sums in the tests.
class ProjectClient : public AllianceClient {
 public:
  explicit ProjectClient(Start start = Start::LoggedIn)
      : AllianceClient("member", {.moreConfig = kProjects, .start = start}) {
    User().resources.Set(config::ResourceType::Gold, 100);
  }
  // Creates the state when there is none yet, so a test may ask for a project before anything was
  // loaded.
  AllianceProjectStatus& Status(std::string_view id) {
    return *amber.Projects().FindOrCreateStateByTemplateId(id);
  }

 private:
  // It has to be static, because the base class is constructed from it before any member of this
  // class exists.
  static constexpr char kProjects[] = R"(
    allianceProjects { id: "free" level: 1 }
    allianceProjects { id: "dear" level: 2 resourceRequired { type: ResourceType_Gold amount: 500 } })";
};

// The curtain must not stay down when the connection breaks. The 30 gold are taken when the
// request is made and stay spent: 100 - 30 = 70.
TEST(ContributeToAllianceProjectCommand, SpendsAtOnceAndLiftsTheCurtainAlsoOffline) {
  ProjectClient client;
  const auto result = ContributeToAllianceProjectCommand::Request(
      client.Online(), client.Status("dear").Template(), 30, 77);
  EXPECT_EQ(veskel::ToJson(*client.Last().contributeToAllianceProject),
            R"({"projectTemplateId":"dear","amount":30,"contributionTime":77})");
  EXPECT_EQ(client.curtainLocks, 1);
  client.GoOffline();
  EXPECT_TRUE(result.Offline());
  EXPECT_EQ(client.curtainLocks, 0);
  EXPECT_EQ(client.Gold(), 70);
}

TEST(ContributeToAllianceProjectCommand, CompletesAFreeProjectOnce) {
  ProjectClient client;
  using ContributeToAllianceProjectCommand::TryAutoComplete;
  // The dear project has a price and is never completed this way. The free one is taken once, and
  // the second try is turned down even before the server has answered.
  EXPECT_FALSE(TryAutoComplete(client.Online(), client.Status("dear")));
  EXPECT_TRUE(TryAutoComplete(client.Online(), client.Status("free")));
  EXPECT_FALSE(TryAutoComplete(client.Online(), client.Status("free")));
  client.Flush();
  EXPECT_NE(client.Status("free").FindDonation(client.User().clide), nullptr);
}

TEST(GetAllianceProjectsCommand, LoadsThem) {
  ProjectClient client;
  GetAllianceProjectsCommand::Request(client.Online(), client.amber, "dear");
  // Naming a project in the request asks for its leaderboard as well.
  EXPECT_TRUE(client.Last().getAllianceProjects->leaderboard);
  client.Answer(
      R"(getAllianceProjects { projects { projectTemplateId: "dear" totalDonated: 9 } })");
  EXPECT_TRUE(client.amber.Projects().Loaded());
  EXPECT_EQ(client.Status("dear").TotalDonated(), 9);
}

TEST(GetAllianceProjectsCommand, CompletesAFreeOneWhoseTurnItIs) {
  ProjectClient client;
  GetAllianceProjectsCommand::Request(client.Online(), client.amber);
  // The reply lists no projects at all, and still the free one gets the player's donation.
  client.Answer("getAllianceProjects {}");
  EXPECT_NE(client.Status("free").FindDonation(client.User().clide), nullptr);
}

TEST(ProjectCommands, MockedPlayMakesProjectsUpAndPaysOnce) {
  ProjectClient client(Start::Mocked);
  GetAllianceProjectsCommand::Request(client.Online(), client.amber);
  client.RunFrames(2);
  EXPECT_TRUE(client.Status("free").Complete());
  AllianceProjectStatus& dear = client.Status("dear");
  // A donation stamped with the present moment starts the cooldown, so the project is not ready
  // until the player pays.
  dear.PopulateFromTO({.donations = {{.clide = client.User().clide,
                                      .cooldownTimestamp = client.Online().NowMs()}}});
  EXPECT_FALSE(client.amber.Projects().IsReadyForDonation(dear.Template()));

  PayToSkipAllianceProjectCooldownCommand::CreateAndEnqueue(
      client.Online(), dear.Template(),
      FromText<config::Resource>("type: ResourceType_Gold amount: 10"), 60);
  client.RunFrames(2);
  // 100 - 10 = 90 after the mocked reply too, so the reply does not charge a second time.
  EXPECT_EQ(client.Gold(), 90);
  EXPECT_TRUE(client.amber.Projects().IsReadyForDonation(dear.Template()));
}

}  // namespace
}  // namespace vorn
