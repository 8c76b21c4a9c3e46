#include "config/access/live_config_handle.h"

#include <gtest/gtest.h>

#include "config/access/config_fixture.h"
#include "foundation/logging/captured_log.h"
#include "foundation/time/manual_clock.h"

namespace vorn {
namespace {

using liveconfig::LiveConfig;
using liveconfig::LiveStatus;
using liveconfig::TimeLimitedChest;

LiveConfig Published(uint64_t time) {
  LiveConfig config;
  config.publishTimestamp = time;
  config.version = std::to_string(time);
  return config;
}

TEST(LiveConfigHandle, TakesOnlyLaterCopies) {
  ConfigFixture device;
  Config config = device.Start();
  LiveConfigHandle& handle = config.liveHandle;
  const CapturedLog log;

  handle.ReceiveUpdate(Published(0));
  EXPECT_EQ(handle.Version(), "0");
  handle.ReceiveUpdate(Published(1'000));
  handle.ReceiveUpdate(Published(1'000));
  handle.ReceiveUpdate(Published(999));
  EXPECT_EQ(handle.Version(), "1000");
  EXPECT_EQ(log.Lines(), (std::vector<std::string>{"Info config: Received Live Config TO: 0",
                                                   "Info config: Received Live Config TO: 1000"}));
  handle.Reset();
  handle.ReceiveUpdate(Published(5));
  EXPECT_EQ(handle.Version(), "5");
  EXPECT_TRUE(device.cache.Names().empty());
}

TEST(LiveConfigHandle, WaitsForTheEndOfABattle) {
  ConfigFixture device;
  Config config = device.Start();
  std::vector<std::function<void()>> queue;
  config.player.whenOutOfBattle = [&queue](auto callback) { queue.push_back(std::move(callback)); };
  const CapturedLog log;

  for (const uint64_t time : {2'000, 4'000, 3'000})
    config.liveHandle.ReceiveUpdate(Published(time));
  EXPECT_FALSE(config.liveHandle.HasData());
  EXPECT_EQ(config.liveHandle.VersionForServer(), "3000");
  std::vector<std::string> versions;
  for (const auto& callback : queue) {
    callback();
    versions.push_back(config.liveHandle.Version());
  }
  EXPECT_EQ(versions, (std::vector<std::string>{"2000", "4000", "4000"}));

  config.liveHandle.ReceiveUpdate(Published(5'000));
  config.liveHandle.Reset();  // the session ends before it is taken
  EXPECT_EQ(config.liveHandle.VersionForServer(), "");
}

TEST(LiveConfigHandle, OffersTheChestsThatThePlayerCanBuyNow) {
  config::GameConfig game;
  for (const char* id : {"lumarch", "vorthane"}) game.factionConfigs.emplace_back().id = id;
  config::PlayerLevelRequirement veteran;
  veteran.id = "veteran";
  game.requirements = {veteran};
  config::ClientChestTemplate& box = game.clientChests.emplace_back();
  box.id = "box";
  box.rewardSetType = config::RewardSetType::BoxGacha;
  config::ClientFeatureTemplate& feature = game.clientFeatures.emplace_back();
  feature.id = "AutoCheckBoxGachaRewardsForTimeLimitedChests";
  feature.enabledNonDebug = true;

  ConfigFixture device;
  Config config = device.Start();
  config.gameHandle.Set(game);
  const GameData& data = Config::Shared();
  const config::FactionConfig* const lumarch = data.GetFactionConfigById("lumarch");
  const config::FactionConfig* const vorthane = data.GetFactionConfigById("vorthane");

  const TimeLimitedChest base = [] {
    TimeLimitedChest chest;
    chest.shopChest.Ensure();
    chest.startTime = 5'000;
    chest.endTime = 9'000;
    chest.liveStatus = LiveStatus::Live;
    return chest;
  }();
  const struct {
    const char* what;
    bool shown;
    std::function<void(TimeLimitedChest& chest)> change;
    int64_t now = 5'000;
    const config::FactionConfig* shop = nullptr;
    const config::FactionConfig* player = nullptr;
  } cases[] = {
      {"first moment", true, {}, 5'000},
      {"last moment", true, {}, 8'999},
      {"too early", false, {}, 4'999},
      {"over", false, {}, 9'000},
      {"draft", false, [](auto& chest) { chest.liveStatus = LiveStatus::Draft; }},
      {"without a chest", false, [](auto& chest) { chest.shopChest = nullptr; }},
      {"own faction's shop", true, {}, 5'000, lumarch, lumarch},
      {"other faction's shop", false, {}, 5'000, vorthane, lumarch},
      {"before the player has a faction", true, {}, 5'000, vorthane, nullptr},
      {"for one faction", false, [](auto& chest) { chest.shopFactionRequired = "lumarch"; }, 5'000,
       vorthane, vorthane},
      {"for both", true, [](auto& chest) { chest.shopFactionRequired = "any"; }, 5'000, vorthane,
       lumarch},
      {"requirement not met", false,
       [](auto& chest) { chest.shopChest->showRequirements_id = {"veteran"}; }},
      {"unknown requirement", true,
       [](auto& chest) { chest.shopChest->showRequirements_id = {"gone"}; }},
      {"nothing left in the box", false,
       [](auto& chest) { chest.shopChest->clientChest_id = "box"; }},
  };
  config.player.passes = [](const auto&) { return false; };
  config.player.chestHasRewards = [](const auto&) { return false; };
  const config::FactionConfig* chosen = nullptr;
  config.player.faction = [&chosen] { return chosen; };
  // The switch itself has no requirement, so it is on for this player too.
  for (const auto& each : cases) {
    LiveConfig live;
    live.timeLimitedChests = {base};
    if (each.change) each.change(live.timeLimitedChests[0]);
    config.liveHandle.Set(live);
    chosen = each.player;
    const ManualClock clock{DateTime(TimeSpan(each.now))};
    EXPECT_EQ(config.liveHandle.GetChestsToShow(each.shop).size(), each.shown ? 1u : 0u)
        << each.what;
  }
}

TEST(LiveConfigHandle, NeedsADialogForTimeLimitedBundles) {
  config::GameConfig game;
  config::ClientFeatureTemplate& feature = game.clientFeatures.emplace_back();
  feature.id = "TimeLimitedBundles";
  feature.enabledNonDebug = true;
  game.mavelAssets.emplace_back().id = "dialog";

  ConfigFixture device;
  Config config = device.Start();
  config.gameHandle.Set(game);
  EXPECT_FALSE(config.liveHandle.TimeLimitedBundlesEnabled());
  game.uiConfig.Ensure().timeLimitedBundleDialog_id = "dialog";
  config.gameHandle.Set(game);
  EXPECT_TRUE(config.liveHandle.TimeLimitedBundlesEnabled());
}

}  // namespace
}  // namespace vorn
