/*
 * Checks where a config comes from and how it is replaced. A handle loads on first use, from the
 * cache file or else the packaged copy, and tells its subscribers once for each change. New data
 * is served at once and saved for the next start, while references to the old data stay valid.
 * Each test works on its own pair of temporary folders, and a second Config over the same folders
 * stands for a restart.
 */
#include "config/access/config_handle.h"

#include <gtest/gtest.h>

#include "config/access/config_fixture.h"
#include "foundation/codec/wire_error.h"
#include "foundation/logging/captured_log.h"
#include "records/config/bundles.h"
#include "records/config/lang.h"
#include "records/config/news.h"

namespace vorn {
namespace {

using std::string_literals::operator""s;

const std::string kNewer = veskel::ToBytes(GameVersion("newer"));
const std::string kOlder = veskel::ToBytes(GameVersion("older"));

TEST(ConfigHandle, LoadsTheCacheFileElseThePackagedCopyElseNothing) {
  // A missing file and an empty one differ only in the optional; both are passed over without a
  // warning. Damaged data costs one warning per file, hence 2 when both are damaged.
  const struct {
    const char* what;
    std::optional<std::string> cached, packaged;
    const char* version;
    size_t warnings;
  } cases[] = {
      {"both", kNewer, kOlder, "newer", 0},
      {"no cache file", {}, kOlder, "older", 0},
      {"empty cache file", "", kOlder, "older", 0},
      {"cut cache file", kNewer.substr(0, kNewer.size() - 1), kOlder, "older", 1},
      {"cache file cut in an unknown field", kNewer + "\xba\x3e\x64 text"s, kOlder, "older", 1},
      {"neither", {}, {}, "", 0},
      {"both damaged", "\xff"s, "\xff"s, "", 2},
  };
  for (const auto& [what, cached, packaged, version, warnings] : cases) {
    SCOPED_TRACE(what);
    ConfigFixture device;
    if (cached) device.cache.Write("GameConfig.bytes", *cached);
    if (packaged) device.packaged.Write("gameconfig", *packaged);
    Config config = device.Start();
    int changes = 0;
    const Subscription subscription =
        config.gameHandle.configChanged.Subscribe([&changes] { ++changes; });
    // Nothing has been read yet. The call to Version below does the loading, so the subscription
    // and the log have to be in place before it.
    EXPECT_FALSE(config.gameHandle.HasData());

    const CapturedLog log;
    EXPECT_EQ(config.gameHandle.Version(), version);
    EXPECT_TRUE(config.gameHandle.HasData());
    // One change even if neither file can be used: the empty config then counts as loaded.
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(log.Lines().size(), warnings);
  }
}

TEST(ConfigHandle, KeepsWhatTheServersSendForTheNextStart) {
  ConfigFixture device;
  const std::string bytes = kNewer + "\xb8\x3e\x07"s;  // with a field of a later client
  {
    Config config = device.Start();
    // Loads the empty config and keeps a reference to it, to show below that new data doesn't
    // overwrite what others are still reading.
    const GameData& packaged = config.gameHandle.Data();
    int changes = 0;
    const Subscription subscription =
        config.gameHandle.configChanged.Subscribe([&changes] { ++changes; });

    config.gameHandle.SetAndSave(bytes);
    EXPECT_EQ(Config::Shared().version, "newer");
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(packaged.version, "");  // still there for whoever uses it

    // Bytes that can't be read throw before anything is touched: the version, the count of changes
    // and the file stay as they were.
    EXPECT_THROW(config.gameHandle.SetAndSave("\xff"), veskel::WireError);
    EXPECT_EQ(Config::Shared().version, "newer");
    EXPECT_EQ(changes, 1);
  }
  // The file holds the bytes as they came and not a new encoding of them, so a field this client
  // doesn't know is kept.
  EXPECT_EQ(device.cache.Read("GameConfig.bytes"), bytes);
  {
    Config config = device.Start();
    EXPECT_EQ(Config::Shared().version, "newer");
    config.gameHandle.SetAndSave(GameVersion("older"));
  }
  EXPECT_EQ(device.cache.Read("GameConfig.bytes"), kOlder);
}

TEST(ConfigHandle, ServesNewDataThatCannotBeSaved) {
  ConfigFixture device;
  // Makes a folder where the cache file should go, so that saving fails.
  device.cache.Write("GameConfig.bytes/taken", "");
  Config config = device.Start();
  const CapturedLog log;
  config.gameHandle.SetAndSave(kNewer);
  EXPECT_EQ(Config::Shared().version, "newer");
  // ASSERT, since the next line reads the first entry.
  ASSERT_EQ(log.Lines().size(), 1u);
  EXPECT_EQ(log.Lines()[0].find("Warn config: Error saving to "), 0u);
}

// The cache holds both configs, but after an update only the packaged copies count. There is one
// for the game and none for the texts, which therefore come out empty.
TEST(ConfigHandle, DropsTheCachedGameConfigAndTextsAfterAnUpdateOfTheApplication) {
  ConfigFixture device;
  langconfig::LangConfig lang;
  lang.version = "cached";
  device.cache.Write("GameConfig.bytes", kNewer);
  device.cache.Write("LangConfig.bytes", veskel::ToBytes(lang));
  device.packaged.Write("gameconfig", kOlder);
  Config config = device.Start(/*appVersionChanged=*/true);
  EXPECT_EQ(Config::Shared().version, "older");
  EXPECT_EQ(Config::LangConfig().version, "");
}

TEST(ConfigHandle, LoadsAgainAfterAReset) {
  ConfigFixture device;
  Config config = device.Start();
  // Even an empty config that has been set counts as data, so the cache file written afterwards is
  // ignored until the reset.
  config.assetBundlesHandle.Set({});
  assetbundlesconfig::AssetBundlesConfig bundles;
  bundles.version = "7";
  device.cache.Write("AssetBundlesConfig.bytes", veskel::ToBytes(bundles));
  EXPECT_EQ(config.assetBundlesHandle.Version(), "");
  config.assetBundlesHandle.Reset();
  EXPECT_FALSE(config.assetBundlesHandle.HasData());
  EXPECT_EQ(config.assetBundlesHandle.Version(), "7");
}

TEST(ConfigHandle, PointsTheNewsAtTheLatestGameConfig) {
  const auto gameWithLevel = [](std::string name) {
    config::GameConfig game = GameVersion(std::move(name));
    game.campaignLevels.emplace_back().id = "ruins";
    return game;
  };
  // Follows the first story's button to the level it resolves to; null while the game config has
  // no such level.
  const auto levelOf = [](const newsconfig::NewsConfig& config) {
    const auto* action =
        veskel::As<config::GotoCampaignAction>(config.stories[0].ctaActions[0].get());
    return action->level();
  };
  newsconfig::NewsConfig news;
  config::GotoCampaignAction action;
  action.level_id = "ruins";
  news.stories.emplace_back().ctaActions.emplace_back(action);

  ConfigFixture device;
  Config config = device.Start();
  config.newsHandle.Set(news);
  const newsconfig::NewsConfig& before = Config::NewsConfig();
  EXPECT_EQ(levelOf(before), nullptr);

  // Twice, because each new game config has its own levels, and a pointer kept from the first
  // would miss the second.
  for (const char* version : {"1", "2"}) {
    config.gameHandle.Set(gameWithLevel(version));
    EXPECT_EQ(levelOf(Config::NewsConfig()), &Config::Shared().campaignLevels[0]);
  }
  // The news read earlier isn't changed behind its reader's back; each game config gives rise to a
  // new copy.
  EXPECT_EQ(levelOf(before), nullptr);
}

}  // namespace
}  // namespace vorn
