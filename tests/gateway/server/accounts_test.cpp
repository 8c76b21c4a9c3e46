#include <gtest/gtest.h>
#include <netinet/in.h>
#include <sys/socket.h>

#include <algorithm>
#include <thread>

#include "foundation/logging/captured_log.h"
#include "foundation/time/driven_device_clock.h"
#include "gateway/support/raw_line.h"
#include "system/files/folder_lock.h"
#include "system/files/temporary_folder.h"

namespace vorn {
namespace {

using commands::RespStatus;

// One who has logged in, and who counts what is applied by spending one diamond with each batch.
class Spender {
 public:
  explicit Spender(TestGateway& gateway, const std::string& pelno = {})
      : line(gateway), login(line.LogIn(pelno)) {}

  commands::BatchReq Batch(commands::ReqRepType type) {
    commands::BatchReq batch;
    batch.id = ++lastId_;
    batch.authenticationTicket = login.authenticationTicket;
    commands::VornServiceReq& request = batch.requests.emplace_back();
    request.type = type;
    request.timestamp = DateTimeToUnixMs(DeviceClock::Now());
    return batch;
  }

  commands::BatchReq Spending() {
    commands::BatchReq batch = Batch(commands::ReqRepType::BuyResource);
    commands::ReqBuyResource& exchange = batch.requests[0].buyResource.Ensure();
    exchange.spendResource = config::Resource{.type = config::ResourceType::Premium, .amount = 1};
    exchange.purchaseResource = config::Resource{.type = config::ResourceType::Gold, .amount = 1};
    return batch;
  }

  commands::BatchReq Sync() {
    commands::BatchReq batch = Batch(commands::ReqRepType::Sync);
    batch.requests[0].reqSync.Ensure();
    return batch;
  }

  int32_t Diamonds() {
    const commands::BatchResp reply = line.Ask(Sync());
    for (const auto& resource : reply.responses.at(0).respSync->player->profile->resources) {
      if (resource.type == config::ResourceType::Premium) return resource.amount;
    }
    return 0;
  }

  RawLine line;
  const userservice::RespAllInOneLogin login;

 private:
  int32_t lastId_ = 0;
};

class GatewayAccounts : public testing::Test {
 protected:
  std::string Recover(const std::string& code) {
    userservice::BaseReq request;
    request.type = userservice::ReqRepType::RecoverLogin;
    request.reqRecoverLogin.Ensure().recoveryCode = code;
    return RawLine(gateway).Ask(request).respRecoverLogin.Ensure().pelno;
  }

  CapturedLog log;
  DrivenDeviceClock clock;
  TestGateway gateway;
  Spender first{gateway};
  const int32_t diamonds = first.Diamonds();
};

TEST_F(GatewayAccounts, OnlyTheDevicesTokenOpensAnAccount) {
  first.line.Ask(first.Spending());
  EXPECT_EQ(RawLine(gateway).LogIn(first.login.clide).authenticationTicket, "");
  EXPECT_EQ(RawLine(gateway).LogIn(first.login.authenticationTicket).authenticationTicket, "");

  Spender stranger(gateway);
  EXPECT_NE(stranger.login.clide, first.login.clide);
  EXPECT_EQ(stranger.Diamonds(), diamonds);

  Spender again(gateway, first.login.pelno);
  EXPECT_EQ(again.login.clide, first.login.clide);
  EXPECT_EQ(again.login.pelno, first.login.pelno);
  EXPECT_EQ(again.Diamonds(), diamonds - 1);
}

TEST_F(GatewayAccounts, TheSeedGivesTheSameIdsButOtherSecrets) {
  TestGateway twin;
  const auto login = RawLine(twin).LogIn();
  EXPECT_EQ(login.clide, first.login.clide);
  EXPECT_NE(login.pelno, first.login.pelno);
  EXPECT_NE(login.authenticationTicket, first.login.authenticationTicket);

  twin.Stop();
  twin.Start();
  EXPECT_NE(RawLine(twin).LogIn().clide, login.clide);
}

TEST_F(GatewayAccounts, ABatchWithoutAValidTicketChangesAndReadsNothing) {
  const Spender between(gateway, first.login.pelno);
  Spender second(gateway, first.login.pelno);
  const commands::BatchReq answered = second.Sync();
  second.line.Ask(answered);

  const std::pair<std::string, RespStatus> cases[] = {
      {"", RespStatus::NOT_AUTHORIZED},
      {second.login.authenticationTicket.substr(1), RespStatus::NOT_AUTHORIZED},
      {second.login.pelno, RespStatus::NOT_AUTHORIZED},
      {second.login.clide, RespStatus::NOT_AUTHORIZED},
      {"' OR ''='", RespStatus::NOT_AUTHORIZED},
      {first.login.authenticationTicket, RespStatus::PLAYING_ON_ANOTHER_DEVICE},
      {between.login.authenticationTicket, RespStatus::PLAYING_ON_ANOTHER_DEVICE}};
  for (const auto& [ticket, status] : cases) {
    for (commands::BatchReq batch : {answered, second.Spending(), second.Sync()}) {
      batch.authenticationTicket = ticket;
      commands::BatchResp reply = second.line.Ask(batch);  // on the very line that has logged in
      reply.errorMessage.clear();
      EXPECT_TRUE(veskel::Equal(reply, {.status = status})) << ticket;
    }
  }
  EXPECT_EQ(second.Diamonds(), diamonds);
}

TEST_F(GatewayAccounts, ARepeatedBatchIsAnsweredAndNotApplied) {
  const commands::BatchReq batch = first.Spending();
  const commands::BatchResp reply = first.line.Ask(batch);
  EXPECT_EQ(reply.status, RespStatus::OK);
  EXPECT_TRUE(veskel::Equal(RawLine(gateway).Ask(batch), reply));
  gateway.Stop();
  gateway.Start();
  RawLine line(gateway);
  EXPECT_TRUE(veskel::Equal(line.Ask(batch), reply));

  // Nor when it turns up after its successor.
  EXPECT_EQ(line.Ask(first.Spending()).status, RespStatus::OK);
  EXPECT_EQ(line.Ask(batch).status, RespStatus::SERVER_ERROR);

  // Nor by the ticket of the next login.
  commands::BatchReq last = first.Spending();
  const commands::BatchResp lost = line.Ask(last);
  last.authenticationTicket = RawLine(gateway).LogIn(first.login.pelno).authenticationTicket;
  EXPECT_TRUE(veskel::Equal(line.Ask(last), lost));
  EXPECT_EQ(Spender(gateway, first.login.pelno).Diamonds(), diamonds - 3);
}

TEST_F(GatewayAccounts, ABatchIsKeptWholeOrNotAtAll) {
  commands::BatchReq batch = first.Spending();
  batch.requests.push_back(batch.requests[0]);
  batch.requests[1].buyResource = nullptr;
  EXPECT_EQ(first.line.Ask(batch).status, RespStatus::SERVER_ERROR);
  EXPECT_EQ(first.Diamonds(), diamonds);
}

TEST_F(GatewayAccounts, WhatCannotBeStoredIsNotConfirmed) {
  Database file(gateway.Data().PathOf("accounts.sqlite"));
  file.Run("CREATE TRIGGER full BEFORE UPDATE ON accounts BEGIN SELECT RAISE(ABORT, 'full'); END");
  const auto reply =
      first.line.Exchange(RawLine::Frame("gameservice", veskel::ToBytes(first.Spending())));
  EXPECT_EQ(reply.value().header.status, network::GatewayStatus::GW_ERROR);
  EXPECT_EQ(reply.value().payload, "");

  file.Run("DROP TRIGGER full");
  EXPECT_EQ(first.Diamonds(), diamonds);
}

TEST_F(GatewayAccounts, ClientsAtOnceKeepToTheirOwnAccounts) {
  std::vector<std::jthread> clients;
  for (int count = 1; count <= 5; ++count) {
    clients.emplace_back([this, count] {
      Spender spender(gateway);
      for (int i = 0; i < count; ++i) spender.line.Ask(spender.Spending());
      EXPECT_EQ(spender.Diamonds(), diamonds - count);
    });
  }
}

TEST_F(GatewayAccounts, ARecoveryCodeLetsOneOtherDeviceInWithinADay) {
  EXPECT_EQ(gateway->IssueRecoveryCode("nobody"), std::nullopt);
  EXPECT_EQ(Recover(""), "");
  const std::string replaced = gateway->IssueRecoveryCode(first.login.clide).value();
  const std::string code = gateway->IssueRecoveryCode(first.login.clide).value();
  EXPECT_EQ(Recover(replaced), "");

  clock.Advance(std::chrono::hours(23));
  const std::string lost = Recover(code);  // its answer never came
  EXPECT_EQ(RawLine(gateway).LogIn(Recover(code)).clide, first.login.clide);
  EXPECT_EQ(RawLine(gateway).LogIn(lost).clide, "");
  EXPECT_EQ(Recover(code), "");
  EXPECT_EQ(RawLine(gateway).LogIn(first.login.pelno).clide, first.login.clide);
  const std::string late = gateway->IssueRecoveryCode(first.login.clide).value();
  clock.Advance(std::chrono::hours(24));
  EXPECT_EQ(Recover(late), "");
}

TEST_F(GatewayAccounts, OldDevicesCanBeShutOut) {
  AccountStore(gateway.Data()).ShutOutDevices(first.login.clide);  // as the program does
  EXPECT_EQ(first.line.Ask(first.Sync()).status, RespStatus::NOT_AUTHORIZED);
  EXPECT_EQ(RawLine(gateway).LogIn(first.login.pelno).clide, "");
}

TEST_F(GatewayAccounts, OneThatIsDamagedOrHugeCostsNobodyElse) {
  Spender other(gateway);
  other.line.Ask(other.Spending());
  using Type = commands::ReqRepType;
  commands::BatchReq start = first.Batch(Type::StartCampaignBattle);
  start.requests[0].startCampaignBattle.Ensure() = {.campaignGroupId = "first-light",
                                                    .campaignNodeId = "first-light-1"};
  EXPECT_EQ(first.line.Ask(start).status, RespStatus::OK);
  const auto fight = [&] {
    commands::BatchReq tick = first.Batch(Type::RecordOngoingBattleInput);
    model::PlayerInputTO input;
    input.deployTroop.Ensure().troopId.assign(1'000, 'x');
    tick.requests[0].recordOngoingBattleInput.Ensure().inputs.assign(3'500, input);
    return first.line.Ask(tick).status;
  };
  EXPECT_EQ(fight(), RespStatus::OK);
  EXPECT_EQ(fight(), RespStatus::OK);
  EXPECT_EQ(fight(), RespStatus::SERVER_ERROR);

  Database(gateway.Data().PathOf("accounts.sqlite"))
      .Run("UPDATE accounts SET account = substr(account, 1, 99) WHERE clide = ?",
           {first.login.clide});
  commands::BatchReq rankings = other.Batch(Type::Leaderboard);
  rankings.requests[0].leaderboard.Ensure().type = config::LeaderboardType::PlayerHonour;
  EXPECT_EQ(other.line.Ask(rankings).status, RespStatus::OK);
}

TEST_F(GatewayAccounts, NoSecretIsOnTheDiskOrInTheLog) {
  const std::string code = gateway->IssueRecoveryCode(first.login.clide).value();
  const std::string secrets[] = {first.login.pelno, first.login.authenticationTicket, code,
                                 Recover(code)};
  std::string kept;
  for (const std::string& name : gateway.Data().Names()) kept += gateway.Data().ReadRequired(name);
  for (const std::string& line : log.Lines()) kept += line;
  EXPECT_NE(kept.find(first.login.clide), std::string::npos);
  for (const std::string& secret : secrets) EXPECT_EQ(kept.find(secret), std::string::npos);

  using std::filesystem::perms;
  EXPECT_EQ(std::filesystem::status(gateway.Data().PathOf("key.pem")).permissions(),
            perms::owner_read | perms::owner_write);
  EXPECT_EQ(gateway.Data().ReadRequired(Gateway::kCertificateFile).find("PRIVATE"),
            std::string::npos);
}

// Its clients would get the certificate of the one that has to leave.
TEST(GatewayFolder, IsLeftAloneByASecondGateway) {
  const TemporaryFolder folder;
  const FileDescriptor first = LockFolder(folder.PathOf(""), "");
  EXPECT_THROW(Gateway({.data = folder.PathOf("")}), std::runtime_error);
  EXPECT_EQ(folder.Names(), std::vector<std::string>{"lock"});
}

TEST_F(GatewayAccounts, GarbageEndsItsOwnConnectionOnly) {
  const std::string batch = veskel::ToBytes(first.Spending());
  const std::string garbage[] = {
      "GET / HTTP/1.1\r\n\r\n",
      std::string("\0\0\0\5noise", 9),
      RawLine::Frame("otherservice", ""),
      RawLine::Frame("userservice", "\xff\xff\xff"),
      RawLine::Frame("gameservice", batch.substr(0, batch.size() - 1)),
  };
  ClientStream mute;  // which never begins its handshake
  mute.Connect("127.0.0.1", gateway->Port());
  for (const std::string& bytes : garbage) EXPECT_FALSE(RawLine(gateway).Exchange(bytes)) << bytes;

  ClientStream plain;
  plain.Connect("127.0.0.1", gateway->Port());
  plain.Write(RawLine::Frame("gameservice", batch));
  for (char alert[64]; plain.Read(alert, sizeof alert) > 0;) continue;

  const auto pong = first.line.Exchange(RawLine::Frame("ping", "", "ping"));
  EXPECT_EQ(pong.value().header.tokenid, "ping");
  EXPECT_EQ(pong.value().header.status, network::GatewayStatus::GW_OK);
  EXPECT_EQ(first.Diamonds(), diamonds);
}

TEST_F(GatewayAccounts, ItListensOnOneLoopbackAddressAndSharesNoPort) {
  const uint16_t ports[] = {gateway->Port(), gateway->Content().Port()};
  for (const uint16_t port : ports) {
    EXPECT_THROW(ClientStream().Connect("127.0.0.2", port), SocketError);
  }
  EXPECT_THROW(TestGateway({.port = ports[0]}), std::runtime_error);
  EXPECT_THROW(TestGateway({.contentPort = ports[1]}), std::runtime_error);
}

TEST_F(GatewayAccounts, AStoppedOneKeepsItsPortsFromOtherPrograms) {
  TestGateway stopped;
  const uint16_t ports[] = {stopped->Port(), stopped->Content().Port()};
  stopped.Stop();
  for (const uint16_t port : ports) {
    const FileDescriptor other(::socket(AF_INET, SOCK_STREAM, 0));
    sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(port)};
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    EXPECT_NE(::bind(other.Get(), reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
  }
  stopped.Start();
  EXPECT_EQ(stopped->Port(), ports[0]);
}

}  // namespace
}  // namespace vorn
