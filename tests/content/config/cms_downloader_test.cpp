/*
 * Runs the config downloader against a local gateway that serves packed config files, with a
 * scripted game service to fall back on. A request downloads a version, applies it to its config
 * handle at once or leaves it pending, and reports the outcome through a callback. The tests
 * damage, delay or withhold files and then look at the outcomes, the number of downloads and the
 * tracked events. Frames must be run for anything to arrive, so they wait through RunUntil. The
 * last test has a whole login use the downloader.
 */
#include "content/config/cms_downloader.h"

#include <gtest/gtest.h>

#include <thread>

#include "gateway/support/test_gateway.h"
#include "net/support/test_client.h"
#include "records/config/bundles.h"
#include "records/config/lang.h"
#include "records/config/news.h"
#include "system/compression/gzip.h"
#include "system/network/http_server.h"

namespace vorn {
namespace {

using Outcomes = std::vector<std::string>;

class CMSDownloaderTest : public testing::Test {
 protected:
  // Without logging in there, the game service stays the scripted one.
  CMSDownloaderTest() {
    // The gateway's certificates have to be known to the client before the downloader makes its
    // first connection.
    client.process.NetworkConfig().trustStore = gateway.TrustStore();
    client.server.answering = true;
    downloader.emplace(client.Online());
  }

  std::string PublishNews(const std::string& headline) {
    newsconfig::NewsConfig database;
    database.stories.emplace_back().id = headline;
    return gateway->Publish(database);
  }
  // Notes the version itself when it was applied and "failed" otherwise, so the outcomes show
  // order as well as success. The doubled slash at the end of the address is deliberate: the
  // downloader has to cope with it.
  void Request(ConfigHandleBase& handle, const std::string& version, bool immediately = true) {
    downloader->RequestCMSUpdate(
        handle, version, gateway.ContentUrl() + "/config//",
        [this, version](bool applied) { outcomes.push_back(applied ? version : "failed"); },
        immediately);
  }
  // The servers answer in real time while the client's clock moves only with its frames, so each
  // turn sleeps a little and then runs one frame. A failed ASSERT leaves only this helper, and the
  // calling test carries on.
  void RunUntil(const std::function<bool()>& holds) {
    for (int frames = 0; !holds(); ++frames) {
      ASSERT_LT(frames, 20'000);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      client.RunFrames(1, TimeSpan(2));
    }
  }
  void AwaitOutcomes(size_t count) {
    // Waits for exactly this number, so a surplus outcome in the same frame ends in the frame
    // limit and a failure.
    RunUntil([&] { return outcomes.size() == count; });
  }

  TestClient client;
  TemporaryFolder content;
  TestGateway gateway{{.content = content.PathOf("")}};
  ConfigHandleBase& news = client.config.newsHandle;
  Outcomes outcomes;
  // Optional because it is made only once the constructor has set the trust store. Being declared
  // last it is destroyed first, while the outcomes that its callbacks write to still exist.
  std::optional<CMSDownloader> downloader;
};

TEST(CMSURL, HasOneSlashAfterTheBaseAndAnEscapedVersion) {
  // Both slashes of the base give way to one. The slashes within the version are escaped, so "../"
  // cannot climb out of the folder, and "ä" becomes its two UTF-8 bytes.
  EXPECT_EQ(GetCMSURL(commands::ReqGetCMS::CMSType::GameConfig, "5.7/../ä?", "https://b//"),
            "https://b/GameConfig/active/5.7%2F..%2F%C3%A4%3F.gz");
}

TEST_F(CMSDownloaderTest, AFileThatItsServerMarksAsPackedIsUnpackedOnce) {
  newsconfig::NewsConfig database;
  database.stories.emplace_back().id = "marked";
  // The body is packed once and also labelled as packed. If the transport and the downloader both
  // unpacked it, the second would find plain bytes and fail.
  const HttpServer server(
      {{"/NewsConfig/active/5.gz",
        HttpAnswer("200 OK", Gzip(veskel::ToBytes(database)), "Content-Encoding: gzip\r\n")}});
  downloader->RequestCMSUpdate(news, "5", server.Url(""), [this](bool applied) {
    outcomes.push_back(applied ? "5" : "failed");
  });
  AwaitOutcomes(1);
  EXPECT_EQ(outcomes, Outcomes{"5"});
  EXPECT_EQ(client.config.newsHandle.Data().stories.at(0).id, "marked");
}

TEST_F(CMSDownloaderTest, VersionsOfOneDatabaseComeOneAfterAnother) {
  const std::string first = PublishNews("first"), second = PublishNews("second");
  // The first version arrives at the third try. The second is asked for meanwhile and must wait,
  // although it already counts as the current version.
  gateway->Content().faults.Add(first, DownloadFault::Cut, /*times=*/2);
  Request(news, first);
  Request(news, second);
  EXPECT_EQ(downloader->GetCurrentVersion(news), second);
  AwaitOutcomes(2);

  EXPECT_EQ(outcomes, (Outcomes{first, second}));
  // The retries sufficed, so the game service was not asked.
  EXPECT_TRUE(client.server.Received().empty());
  EXPECT_EQ(client.Tracked("cms.bytes_apply").at(1),
            (AnalyticsParameters{
                {"cms_type", "NewsConfig"}, {"cms_version", second}, {"cms_old_version", first}}));
  client.config.newsHandle.Reset();  // and so it is read from the cache
  EXPECT_EQ(Config::NewsConfig().stories.at(0).id, "second");
}

TEST_F(CMSDownloaderTest, AFileThatIsNoDatabaseIsAskedOfTheServer) {
  // Unpacking succeeds for "empty" and "undecodable", but neither yields a database. "bomb" is a
  // small file that unpacks to 65 MiB.
  const std::pair<std::string, std::string> files[] = {{"no-gzip", "<html>"},
                                                       {"empty", Gzip("")},
                                                       {"undecodable", Gzip("\x0a\x7f cut")},
                                                       {"bomb", Gzip(std::string(65 << 20, 0))}};
  client.server.replies[ReqRepType::GetCMS] = [](const VornServiceReq& req, VornServiceResp& resp) {
    resp.respGetCMS.Ensure().assetBundlesConfig.Ensure().version = req.reqGetCMS->version;
  };
  for (const auto& [version, bytes] : files) {
    // Written straight into the gateway's folder, at the path that GetCMSURL builds, since Publish
    // would only produce sound files.
    content.Write("config/AssetBundlesConfig/active/" + version + ".gz", bytes);
    outcomes.clear();
    Request(client.config.assetBundlesHandle, version);
    AwaitOutcomes(1);
    EXPECT_EQ(outcomes, Outcomes{version});
    EXPECT_EQ(Config::AssetBundlesConfig().version, version);
    // One download per version: a file that arrived but cannot be used is not fetched again.
    EXPECT_EQ(gateway->Content().TakeRequested().size(), 1u);
  }
  EXPECT_EQ(client.Tracked("cms.rpc_apply").size(), 4u);
}

TEST_F(CMSDownloaderTest, WhoHasWaitedForAFileDoesNotTryItAgain) {
  gateway->Content().faults.Add("slow", DownloadFault::ServerError, /*times=*/3);
  Request(news, "slow");
  // A single frame takes the clock six seconds on. The fault would allow further tries, but after
  // such a wait there must be none.
  client.RunFrames(1, std::chrono::seconds(6));
  AwaitOutcomes(1);
  EXPECT_EQ(gateway->Content().TakeRequested().size(), 1u);
}

TEST_F(CMSDownloaderTest, OnlyTheGameAndItsLanguageAreWorthAnIncident) {
  // The fallback answers too, but with bytes that cannot be decoded, so a version without a file
  // fails for good.
  client.server.replies[ReqRepType::GetCMS] = [](const VornServiceReq&, VornServiceResp& resp) {
    resp.respGetCMS.Ensure().newsConfigCompressedBytes = Gzip("\x0a\x7f cut");
  };
  const std::string next = PublishNews("next");
  Request(news, "missing");
  Request(news, next);
  AwaitOutcomes(2);
  EXPECT_EQ(outcomes, (Outcomes{"failed", next}));
  // Three tries for "missing" and one for "next", which a failure before it does not hold up.
  EXPECT_EQ(gateway->Content().TakeRequested().size(), 4u);
  EXPECT_EQ(client.Tracked("cms.failed").size(), 1u);
  EXPECT_FALSE(client.Incident());

  Request(client.config.gameHandle, "missing");
  AwaitOutcomes(3);
  EXPECT_EQ(outcomes.back(), "failed");
  EXPECT_EQ(client.Incident().value().errorCode, 94);
}

TEST_F(CMSDownloaderTest, OfWhatWaitsOnlyTheNewestIsAppliedAndAllAreTold) {
  const std::string first = PublishNews("first"), second = PublishNews("second");
  Request(news, first, /*immediately=*/false);
  Request(news, second, /*immediately=*/false);
  // Both files have been fetched by now but not applied, which the version check below confirms.
  RunUntil([&] { return client.Tracked("cms.patch_not_attempted").size() == 2; });
  EXPECT_NE(news.Version(), second);

  downloader->ApplyAllPendingUpdates();
  // The first request is told of success though its version was passed over: only one apply is
  // tracked.
  EXPECT_EQ(outcomes, (Outcomes{first, second}));
  EXPECT_EQ(news.Version(), second);
  EXPECT_EQ(client.Tracked("cms.bytes_apply").size(), 1u);
}

TEST_F(CMSDownloaderTest, AHandlerOfTheChangeMayAskForMoreOrStop) {
  const std::string first = PublishNews("first"), second = PublishNews("second");
  news.Version();  // its first use is a change too
  // Applying "first" makes the handler ask for "second". When that is applied, the handler stops
  // the downloader in the middle of the change and asks once more. After the stop neither the
  // outcome of "second" nor the new request may come through, hence one outcome and two downloads.
  const Subscription changed = news.configChanged.Subscribe([&] {
    if (news.Version() == second) downloader->Stop();
    Request(news, news.Version() == first ? second : first);
  });
  Request(news, first);
  RunUntil([&] { return news.Version() == second; });
  // Extra frames give a request that wrongly survived the stop time to show itself.
  client.RunFrames(20);
  EXPECT_EQ(outcomes, Outcomes{first});
  EXPECT_EQ(gateway->Content().TakeRequested().size(), 2u);
}

TEST(CMSDownloader, ALoginBringsTheGatewaysConfigAlsoWhenItsFileIsDamaged) {
  TestClient client({.start = Start::LoggedOut});
  TestGateway gateway;
  langconfig::LangConfig lang = Config::LangConfig();
  // The language is published unchanged, so only its version can show that it came from the
  // gateway.
  const std::string langVersion = gateway->Publish(lang);
  config::GameConfig game = client.Data();
  // The client's own data lacks this asset, so finding it after the login proves that the
  // gateway's game config was applied.
  game.mavelAssets.emplace_back().id = "new-asset";
  gateway->Publish(game);
  gateway->Content().faults.Add("GameConfig", DownloadFault::Damaged);

  gateway.Admit(client.process);
  client.Restart();
  CMSDownloader downloader(client.Online());
  // Login asks for configs through this port, so it has to be connected before the login starts.
  client.Online().ports.requestCMSUpdate = [&](auto& handle, auto& version, auto& url, auto done) {
    downloader.RequestCMSUpdate(handle, version, url, done);
  };
  Login login(client.Online());
  const RoutineHandle running = client.Online().routines.Start(login.Run());
  for (int frames = 0; running.IsRunning() && frames < 10'000; ++frames) {
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    client.RunFrames();
  }
  EXPECT_TRUE(client.Online().commsLoginFinished) << client.log.Lines().back();
  EXPECT_TRUE(client.Data().GetMavelAssetById("new-asset"));
  EXPECT_EQ(client.config.langHandle.Version(), langVersion);
}

}  // namespace
}  // namespace vorn
