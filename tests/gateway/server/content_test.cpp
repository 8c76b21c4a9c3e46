#include <fmt/format.h>
#include <gtest/gtest.h>

#include "gateway/support/test_gateway.h"
#include "net/commands/session/settings_commands.h"
#include "net/commands/session/sync_commands.h"
#include "net/support/test_client.h"
#include "system/compression/gzip.h"
#include "system/network/client_stream.h"
#include "system/network/http_get.h"

namespace vorn {
namespace {

using namespace std::chrono_literals;

class GatewayContent : public testing::Test {
 protected:
  GatewayContent() {
    folder.Write("served/pictures/a b.png", picture);
    folder.Write("secret", "the secret");
    folder.Write("served-too/secret", "the secret");
  }

  std::string Get(const std::string& url, int timeoutMs = 30'000) {
    return HttpGet(url, {.timeout = std::chrono::milliseconds(timeoutMs)}, gateway.TrustStore());
  }

  // The whole response to a target that no library has tidied up.
  std::string GetAsWritten(const std::string& target) {
    ClientStream stream;
    stream.Connect("127.0.0.1", gateway->Content().Port());
    stream.StartTls("localhost", gateway.TrustStore());
    stream.Write("GET " + target + " HTTP/1.1\r\nAccept-Encoding: gzip\r\n\r\n");
    std::string response;
    for (char block[4096]; const size_t count = stream.Read(block, sizeof block);) {
      response.append(block, count);
    }
    return response;
  }

  // Logs in, with a downloader that tells which databases it was asked for.
  std::vector<std::string_view> LogInAndDownload() {
    gateway.Admit(client.process);
    client.Restart();
    std::vector<std::string_view> downloaded;
    client.Online().ports.requestCMSUpdate = [&](ConfigHandleBase& handle, const auto& version,
                                                 const auto& baseUrl, const auto& done) {
      downloaded.push_back(Name(static_cast<commands::ReqGetCMS::CMSType>(handle.CMSType())));
      handle.SetAndSave(
          Gunzip(Get(fmt::format("{}/{}/active/{}.gz", baseUrl, downloaded.back(), version))));
      done(true);
    };
    EXPECT_EQ(client.LogIn(), Login::Outcome::Loaded);
    return downloaded;
  }

  template <class Record>
  Record Packaged(std::string_view name) {
    return veskel::FromBytes<Record>(PackagedResources().ReadRequired(name));
  }

  const std::string picture = std::string(5000, 'x') + '\0' + "end";
  TestClient client{{.start = Start::LoggedOut}};
  TemporaryFolder folder;
  TestGateway gateway{{.content = folder.PathOf("served")}};
};

TEST_F(GatewayContent, NoRequestReachesAFileOutsideTheFolder) {
  std::filesystem::create_symlink(folder.PathOf("secret"), folder.PathOf("served/link"));
  std::filesystem::create_symlink(folder.PathOf(""), folder.PathOf("served/door"));
  EXPECT_TRUE(GetAsWritten("/pictures/a%20b.png").ends_with("\r\n\r\n" + picture));

  const std::string absolute = folder.PathOf("secret");
  for (const std::string& target : std::vector<std::string>{
           "/../secret", "../secret", "/%2e%2e/secret", "/pictures/..%2f..%2fsecret",
           "/../served-too/secret", "/config/../../secret", absolute, "/" + absolute, "/link",
           "/door/secret", "/pictures/a%20b.png%00", "/pictures", "/",
           "/" + std::string(5000, 'a')}) {
    EXPECT_TRUE(GetAsWritten(target).starts_with("HTTP/1.1 404")) << target;
  }
}

TEST_F(GatewayContent, WhatItHasServedOutlastsTheVersionThatHadIt) {
  const std::string url = gateway.ContentUrl() + "/pictures/a%20b.png";
  Get(url);
  folder.Delete("served/pictures/a b.png");
  gateway.Stop();
  gateway.Start();
  EXPECT_EQ(Get(url), picture);
}

TEST_F(GatewayContent, ADownloadFailsAsOftenAsAsked) {
  const std::string url = gateway.ContentUrl() + "/pictures/a%20b.png";
  Faults<DownloadFault>& faults = gateway->Content().faults;
  faults.Add("another.png", DownloadFault::NotFound, faults.kAlways);
  for (const DownloadFault fault :
       {DownloadFault::NotFound, DownloadFault::ServerError, DownloadFault::Cut}) {
    faults.Add("b.png", fault, /*times=*/2);
    EXPECT_THROW(Get(url), HttpError);
    EXPECT_THROW(Get(url), HttpError);
    EXPECT_EQ(Get(url), picture);
  }
  EXPECT_EQ(gateway->Content().TakeRequested(), std::vector<std::string>(9, "/pictures/a b.png"));

  faults.Add("b.png", DownloadFault::Damaged);
  const std::string damaged = Get(url);
  EXPECT_EQ(damaged.size(), picture.size());
  EXPECT_NE(damaged, picture);
  faults.Add("b.png", DownloadFault::Stall);
  EXPECT_THROW(Get(url, /*timeoutMs=*/200), HttpError);
}

TEST_F(GatewayContent, ALoginFetchesJustTheDatabasesThatHaveChanged) {
  using Names = std::vector<std::string_view>;
  EXPECT_EQ(LogInAndDownload(), Names{"NewsConfig"}) << "which says where its pictures are";
  EXPECT_EQ(client.Data().version.find("DIGEST"), std::string::npos);

  auto game = Packaged<config::GameConfig>("gameconfig");
  game.globals->networkBatchSize = 7;
  const std::string version = gateway->Publish(game);
  gateway->Publish(newsconfig::NewsConfig());
  EXPECT_EQ(LogInAndDownload(), (Names{"GameConfig", "NewsConfig"}));
  EXPECT_EQ(client.Data().version, version);
  EXPECT_EQ(client.Data().Globals().networkBatchSize, 7);

  gateway->Publish(Packaged<langconfig::LangConfig>("langconfig"));
  EXPECT_EQ(LogInAndDownload(), Names{"LangConfig"});
  EXPECT_EQ(LogInAndDownload(), Names());
}

TEST_F(GatewayContent, GetCMSGivesTheSameFileAndTheNextBatchANewLiveConfig) {
  LogInAndDownload();
  const std::string news = gateway->Publish(newsconfig::NewsConfig());
  const std::string live = gateway->Publish(liveconfig::LiveConfig());
  const auto ask = [&](const std::string& version) {
    const VornServiceResult result = GetCMSCommand::CreateAndEnqueue(
        client.Online(), commands::ReqGetCMS::CMSType::NewsConfig, version);
    client.Flush();
    return result.Response()->respGetCMS->newsConfigCompressedBytes;
  };
  EXPECT_EQ(ask(news), Get(gateway.ContentUrl() + "/config/NewsConfig/active/" + news + ".gz"));
  EXPECT_EQ(ask("unknown"), "");
  EXPECT_EQ(client.config.liveHandle.Version(), live);
}

TEST_F(GatewayContent, TimeGoesOnWhenTheMachinesClockWasAheadAndIsRightAgain) {
  LogInAndDownload();
  DateTime last = client.Context().Now();
  client.Pass(-24h);  // already while the gateway runs
  LogInAndDownload();
  const std::pair<std::chrono::hours, std::chrono::hours> absences[] = {
      {-365 * 24h, 0h}, {48h, 48h}, {48h, 48h}};  // by the clock, and in the game
  for (const auto& [byClock, passed] : absences) {
    gateway.Stop();
    client.Pass(byClock);
    gateway.Start();
    LogInAndDownload();
    const TimeSpan since = client.Context().Now() - last;
    EXPECT_TRUE(since >= passed && since < passed + 1min) << since.count();
    last = client.Context().Now();
  }
}

TEST_F(GatewayContent, EventsGoOnWhenTheGatewayStartsAgain) {
  const auto poll = [&] {
    PollCommand::Request(client.Online());
    client.Flush();
    return client.config.liveHandle.Version();
  };
  LogInAndDownload();
  const std::string version = poll();
  client.Pass(std::chrono::hours(5));
  gateway.Stop();
  gateway.Start();
  LogInAndDownload();
  EXPECT_EQ(poll(), version);
}

}  // namespace
}  // namespace vorn
