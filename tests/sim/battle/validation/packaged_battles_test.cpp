// The demo's battles. That they stay the same to the bit is the business of tools/same_bits.sh.
#include "sim/battle/validation/packaged_battles.h"

#include <gtest/gtest.h>

#include "foundation/logging/captured_log.h"
#include "model/army/troops/player_troops.h"
#include "sim/battle/live_battle.h"
#include "sim/battle/troop_preview.h"
#include "sim/battle/validation/recorded_battle.h"
#include "system/files/packaged_resources.h"

namespace vorn {
namespace {

// Built on the first call and then shared by the tests in this process, so the packaged data is
// loaded once. It is const, and a test that needs a changed request alters its own copy from Load.
const PackagedBattles& Demo() {
  static const PackagedBattles demo{PackagedResources()};
  return demo;
}

TEST(PackagedBattles, EachTakesAllItsInputsAndEndsAsItIsMeantTo) {
  const std::pair<const char*, bool> battles[] = {
      {"big", true}, {"campaign", true}, {"raid", false}, {"small", true}};
  ASSERT_EQ(Demo().Names().size(), std::size(battles));
  for (const auto& [name, attackerWins] : battles) {
    SCOPED_TRACE(name);
    // Has to be in place before Load and the play, because the check on the last line of the loop
    // looks for errors from both.
    const CapturedLog log;
    const validator::ReqValidateBattle request = Demo().Load(name);
    const model::BattleResultTO result = PlayRecordedBattle(Demo().Data(), request)->Result();
    EXPECT_EQ(result.attackerWon, attackerWins);
    EXPECT_GT(result.destruction, 10);
    // The play writes a recording of its own, which ends up one input longer than the one it was
    // fed.
    EXPECT_EQ(result.replay->inputs.size(), request.battleResult->replay->inputs.size() + 1);
    for (const std::string& line : log.Lines()) EXPECT_FALSE(line.starts_with("Error")) << line;
  }
}

TEST(PackagedBattles, TheBigOnePlayedLiveComesOutTheSameFromItsRecording) {
  const CapturedLog log;
  validator::ReqValidateBattle request = Demo().Load("big");
  const model::BattleReplayTO script = *request.battleResult->replay;

  LiveBattle live;
  live.host.headless = false;
  PlayerProfile defender(live.context);
  defender.Troops().PopulateFromTroopsTO(*request.troopLevels);
  live.setup.players[WorldSetup::DEFENDER_IDX].profile = &defender;
  live.setup.layout = *request.villageLayout;
  live.setup.raidable = request.battleResult->raidable;
  live.setup.shuttle = RecreateShuttleForReplay(*live.data, script, false);
  live.setup.combiner = live.data->GetCombinerLevelTemplateById(script.combinerUsed);
  TileWorld& world = live.World();
  // The world is ticked up to an input's tick before that input is played. Several inputs with the
  // same tick are played without a tick between them, in their recorded order.
  for (const model::PlayerInputTO& input : script.inputs) {
    while (world.TickNumber() < input.tickNumber) live.Tick();
    Play(input, world);
  }
  ASSERT_GT(live.TicksUntilFinished(), 0);
  const model::BattleResultTO played = live.setup.PopulateToBattleResult(world);

  // Only the result is exchanged: layout and troop levels stay those of the request, so the second
  // play starts from the same village but follows the recording that the live battle made.
  request.battleResult = played;
  const model::BattleResultTO again = PlayRecordedBattle(Demo().Data(), request)->Result();
  EXPECT_EQ(again.debugInfo, played.debugInfo);
  EXPECT_EQ(veskel::ToJson(*again.replay), veskel::ToJson(*played.replay));
  EXPECT_EQ(veskel::ToJson(*again.raided), veskel::ToJson(*played.raided));
}

TEST(PackagedBattles, PreviewsOfItsTroopsBetweenAllTicksChangeNoDigest) {
  // Two previews a tick slow the play down, so it gets an hour. The plain play at the end gets the
  // same limits.
  const ValidationLimits limits{.maxDuration = std::chrono::hours(1)};
  for (const std::string& name : Demo().Names()) {
    SCOPED_TRACE(name);
    const validator::ReqValidateBattle request = Demo().Load(name);
    const auto& squad = request.battleResult->replay->troops;
    RecordedBattle battle(Demo().Data(), request, limits);
    int paths = 0, targets = 0;
    for (uint32_t tick = 0; !battle.IsFinished(); ++tick) {
      const auto& troop = *Demo().Data().GetTroopById(squad[tick % squad.size()].troopConfigId);
      // x runs through 4 to 40 and y through 4 to 34. As 37 and 31 share no factor, a pair comes
      // back only after 1147 ticks; tick 40, for instance, gives (7, 13).
      const Vector2 point{static_cast<float>(4 + tick % 37), static_cast<float>(4 + tick % 31)};
      paths += !PreviewEntrancePath(battle.World(), troop, point, 0.8f).empty();
      targets += PreviewFirstTarget(battle.World(), troop, point) != nullptr;
      battle.Tick();
    }
    // Without these two the test would also pass if the previews found nothing and so did no work.
    EXPECT_GT(paths, 0);
    EXPECT_GT(targets, 0);
    EXPECT_EQ(DigestOf(battle.Result()),
              DigestOf(PlayRecordedBattle(Demo().Data(), request, limits)->Result()));
  }
}

}  // namespace
}  // namespace vorn
