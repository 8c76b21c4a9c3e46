#include "net/client/service_command.h"

#include <gtest/gtest.h>

#include "net/client/request_response_log.h"
#include "net/client/vorn_network.h"
#include "net/support/test_client.h"

namespace vorn {
namespace {

using config::ResourceType;

void Nothing(VornServiceReq&) {}

int32_t GoldIn(const std::vector<config::Resource>& stock) {
  return std::ranges::find(stock, ResourceType::Gold, &config::Resource::type)->amount;
}

TEST(ServiceCommand, TheRequestHasTheTimeAndTheStockAroundTheEffect) {
  TestClient client;
  const int32_t gold = client.User().resources.Get(ResourceType::Gold);

  client.Online().Enqueue(ReqRepType::BuyResource,
                          [&](auto&) { client.User().resources.Spend(ResourceType::Gold, 100); });

  EXPECT_EQ(client.Last().timestamp, client.Online().NowMs());
  EXPECT_EQ(GoldIn(client.Last().preResources), gold);
  EXPECT_EQ(GoldIn(client.Last().postResources), gold - 100);
  EXPECT_EQ(ToString(RequestResponseLogItem(client.Last())), " Request: BuyResource");
}

TEST(ServiceCommand, WhatAnEffectQueuesFollowsAnAuditAndPrecedesARemoteCall) {
  TestClient client({.start = Start::LoggedOut});
  OnlineState& online = client.Online();
  const auto queueAnother = [&](auto&) { online.Enqueue(ReqRepType::FreeTopup, Nothing); };

  online.Enqueue(ReqRepType::BuyResource, queueAnother);
  online.Execute(ReqRepType::Poll, queueAnother);

  EXPECT_EQ(client.QueuedTypes(), (std::vector{ReqRepType::BuyResource, ReqRepType::FreeTopup,
                                               ReqRepType::FreeTopup, ReqRepType::Poll}));
  EXPECT_TRUE(client.Last().preResources.empty());
}

TEST(ServiceCommand, AnAuditWhoseEffectThrowsIsNotSent) {
  TestClient client;
  const auto fail = [](auto&) { throw std::runtime_error("half built"); };
  EXPECT_THROW(client.Online().Enqueue(ReqRepType::BuyResource, fail), std::runtime_error);
  EXPECT_TRUE(client.Queued().empty());
}

FrameRoutine AwaitReply(VornServiceResult result, std::string& heard) {
  co_await result.Wait();
  heard += "routine " + result.Response()->errorMessage;
}

TEST(ServiceCommand, TheReplyReachesTheCommandFirstAndThenWhoeverStillWaits) {
  TestClient client;
  std::string heard;
  const auto hear = [&](std::string who) { return [&heard, who](auto&) { heard += who + ", "; }; };
  const VornServiceResult result = client.Online().Execute(
      ReqRepType::Poll, Nothing, {.onResponse = hear("command"), .curtain = true});
  const Subscription open = result.Then(hear("open dialog"));
  result.Then(hear("closed dialog")).Reset();
  client.Online().routines.Start(AwaitReply(result, heard)).Stop();
  client.Online().routines.Start(AwaitReply(result, heard));
  EXPECT_EQ(client.curtainLocks, 1);

  client.Answer("errorMessage: 'hi'");

  EXPECT_EQ(heard, "command, open dialog, routine hi");
  EXPECT_EQ(client.curtainLocks, 0);
}

TEST(ServiceCommand, InMockedPlayEachEndsOnTheNextFrame) {
  TestClient client({.start = Start::Mocked});
  OnlineState& online = client.Online();
  std::string heard;
  const VornServiceResult plain = online.Execute(
      ReqRepType::Poll, Nothing,
      {.onOffline = [&] { heard += "offline "; }, .onMocked = [&] { heard += "mocked "; }});
  const VornServiceResult madeUp = online.Enqueue(
      ReqRepType::Poll, Nothing,
      {.onResponse = [&](const VornServiceResp& reply) { heard += reply.errorMessage; },
       .mockedReply = [] { return FromText<VornServiceResp>("errorMessage: 'made up'"); }});
  EXPECT_EQ(heard, "");

  client.RunFrames();

  EXPECT_EQ(heard, "offline mocked made up");
  EXPECT_TRUE(plain.Offline() && madeUp.Response() && client.Queued().empty());
  EXPECT_EQ(online.Network().Status(), VornNetworkStatus::Shutdown);
  EXPECT_FALSE(online.OnlineAndReady());
}

TEST(ServiceCommand, TheEndOfTheSessionRaisesTheCurtainEvenIfTheResultIsKept) {
  TestClient client;
  const VornServiceResult kept =
      client.Online().Execute(ReqRepType::Poll, Nothing, {.curtain = true});
  client.Restart();
  EXPECT_EQ(client.curtainLocks, 0);
  EXPECT_FALSE(kept.Finished());
}

}  // namespace
}  // namespace vorn
