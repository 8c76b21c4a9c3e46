/*
 * Follows the founding of an alliance from the request and its price to the reply that brings the
 * id, and on to the settings and flag, which go out as commands of their own. The founder starts
 * without an alliance, and the test answers for the server unless a scripted or mocked reply does
 * so. Gold is compared along the way, since it is taken with the request and returned on a
 * refusal.
 */
#include "net/commands/alliance/founding_commands.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "net/commands/alliance/alliance_client.h"

namespace vorn {
namespace {

// The values go by position. The motto "Ever on" and the flag are what the follow-up commands must
// carry.
AllianceCharter VioletCharter() {
  return {"Violet Hall", "Welcome", "Ever on", AllianceType::ByRequest,
          FromText<config::AllianceFlag>(R"(background_id: "violet")")};
}

TEST(CreateAllianceCommand, PaysFoundsAndSendsTheRest) {
  AllianceClient client("");
  client.User().resources.Set(config::ResourceType::Gold, 1500);
  CreateAllianceCommand::Request(client.Online(), VioletCharter());
  EXPECT_EQ(client.Last().createAlliance->name, "Violet Hall");
  // The price of 1000 is gone before any answer: 1500 - 1000 = 500.
  EXPECT_EQ(client.Gold(), 500);

  client.Answer(R"(createAlliance { allianceId: "v1" })");
  // The follow-up commands are queued while the answer is handled, so they need this flush to
  // reach the server.
  client.Flush();

  ASSERT_TRUE(client.User().InAlliance());
  EXPECT_TRUE(client.User().AllianceMembership()->IsKing());
  EXPECT_EQ(client.User().GetAlliance()->Name(), "Violet Hall");
  EXPECT_EQ(client.Tracked("alliance.create").at(0).at("alliance_id"), "v1");
  std::string sent;
  for (const VornServiceReq& req : client.server.Received()) {
    if (req.updateAllianceSettings) sent += req.updateAllianceSettings->moto + " ";
    if (req.setAllianceFlag) sent += req.setAllianceFlag->flag->background_id;
  }
  EXPECT_EQ(sent, "Ever on violet");
}

// Until then it is open to strangers, and has another flag.
TEST(CreateAllianceCommand, SendsTheRestAtOnce) {
  AllianceClient client("");
  client.User().resources.Set(config::ResourceType::Gold, 1500);
  // Lets the server answer unaided, so the frames counted below are the client's own delay.
  client.server.replies[ReqRepType::CreateAlliance] = [](const VornServiceReq&,
                                                         VornServiceResp& response) {
    response = FromText<VornServiceResp>(R"(createAlliance { allianceId: "v1" })");
  };
  client.server.answering = true;
  CreateAllianceCommand::Request(client.Online(), VioletCharter());
  client.RunFrames(30);  // half of what a batch may wait
  EXPECT_TRUE(std::ranges::any_of(client.server.Received(), [](const VornServiceReq& req) {
    return req.type == ReqRepType::SetAllianceFlag;
  }));
}

TEST(CreateAllianceCommand, AReplyWithoutAnAllianceIsAnIncident) {
  // A missing createAlliance and one without an id must end alike, with no alliance joined.
  for (const char* reply : {"", "createAlliance {}"}) {
    AllianceClient client("");
    CreateAllianceCommand::Request(client.Online(), VioletCharter());
    client.Answer(reply);
    EXPECT_EQ(client.Incident().value().errorCode, 11);
    EXPECT_FALSE(client.User().InAlliance());
  }
}

TEST(CreateAllianceCommand, ARefusalCostsNothing) {
  AllianceClient client("");
  client.User().resources.Set(config::ResourceType::Gold, 1500);
  CreateAllianceCommand::Request(client.Online(), VioletCharter());
  // A refusing status is an ordinary answer, not an incident, and it brings the 1000 back.
  client.Answer("createAlliance { status: CreateAllianceStatus_OutOfDate }");
  EXPECT_FALSE(client.Incident());
  EXPECT_EQ(client.Gold(), 1500);
}

TEST(CreateAllianceCommand, WorksInMockedPlay) {
  AllianceClient client("", {.start = Start::Mocked});
  CreateAllianceCommand::Request(client.Online(), VioletCharter());
  // No answer is given by the test here; the mocked reply has to arrive within two frames.
  client.RunFrames(2);
  ASSERT_TRUE(client.User().InAlliance());
  EXPECT_EQ(client.User().GetAlliance()->info.type, AllianceType::ByRequest);
}

TEST(SetAllianceFlagCommand, IsOnlyForThoseWhoMay) {
  AllianceClient client("officer");
  EXPECT_FALSE(SetAllianceFlagCommand::CreateAndEnqueue(client.Online(), {}));
  // Without a membership there is no role to go by, and this must queue nothing either.
  client.User().SetAllianceMembership(nullptr);
  UpdateAllianceSettingsCommand::CreateAndEnqueue(client.Online());
  EXPECT_TRUE(client.Queued().empty());
}

}  // namespace
}  // namespace vorn
