// The client changes its player by itself, and the service by the client's requests alone. What the
// player is told of it has to be true, too.
#include <gtest/gtest.h>

#include "foundation/time/world_time.h"
#include "gateway/game/served_client.h"
#include "gateway/support/random_player.h"
#include "gateway/testing/player_differences.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/events/user_event_points.h"
#include "net/commands/session/sync_commands.h"
#include "sim/world/tile_world.h"

namespace vorn {
namespace {

using namespace std::chrono_literals;

// What the demo game lacks, or has too seldom.
const std::string kRareThings = R"(
    clientFeatures { id: "PowerCoresTimeLimited" enabledNonDebug: true }
    tutorialGifts { id: "welcome"
        rewards { [com.tavrin.vorn.config.chestReward] { chestId_id: "copper-crystal" } }
        rewards { [com.tavrin.vorn.config.troopUnlockReward] { troopUpgradePath_id: "lum-courier" } }
        rewards { [com.tavrin.vorn.config.playerXPReward] { xp: 120 } } }
    clientChests { id: "oddments" chest: "oddments" }
    shopChests { id: "buy-oddments" chestIds: "oddments" cost { type: ResourceType_Gold amount: 5 } })";
// Six drops of equal weight, so each draw gives any of them with a chance of one in six. The
// chest's name has to match the one that kRareThings sells for 5 gold.
const std::string kRareDrops = R"(
    dropTables { chest: "oddments" draws: 3
        drops { weight: 1 [com.tavrin.vorn.config.buildingReward] { building_id: "combiner-lab-1" } }
        drops { weight: 1 [com.tavrin.vorn.config.playerXPReward] { xp: 300 } }
        drops { weight: 1 [com.tavrin.vorn.config.playerNameChangeReward] { changes: 1 } }
        drops { weight: 1 [com.tavrin.vorn.config.powerCoreReward] { powerCoreTemplate_id: "keystone" quantity: 2 } }
        drops { weight: 1 [com.tavrin.vorn.config.adminTroopXpReward] { troopUpgradePath_id: "lum-beacon" xp: 900 } }
        drops { weight: 1 [com.tavrin.vorn.config.adminTroopXpReward] { troopUpgradePath_id: "vor-cinder" xp: 900 } } })";

// Plays at least `deeds` deeds, and then on until the player is where the session may end: in a
// battle, or busy with nothing. Afterwards it brings the client up to date, so that a new login
// has nothing left to change.
void PlaySession(ServedClient& client, uint32_t seed, int deeds, bool hasFullStores,
                 bool endsInBattle) {
  std::mt19937 random(seed);
  RandomPlayer player(client.Online(), seed);
  player.isRestless = true;
  // The session before may have ended in a battle, which the new player has to finish.
  if (const auto* attack = client.login->ActiveAttack()) player.GoOnWith(*attack);
  const auto mayStop = [&] { return endsInBattle ? player.IsFighting() : !player.IsBusy(); };
  for (int i = 0; (i < deeds || !mayStop()) && !client.Incident(); ++i) {
    if (hasFullStores && !player.IsBusy()) player.FillStores();
    player.Act();
    client.RunFrames();
    // When he isn't busy, about two times in three the requests wait, so that several deeds reach
    // the server in one batch.
    if (player.IsBusy() || random() % 3 == 0) client.Flush();
    // In the midst of a deed the ledger needn't add up. A failure here leaves this function alone,
    // so the caller has to check HasFatalFailure.
    if (!player.IsBusy()) ASSERT_EQ(player.ledger.Settle(), "") << "after " << i << " deeds";
    if (!player.IsBusy() && random() % 10 == 0) {
      client.Pass(random() % 120 * 1min);
      client.Home().Tick(Constants::WORLD_DELTA_TIME);  // only so does a building's charge run out
    }
  }
  client.User().EventPoints().Update();  // as each frame of the game does
  client.Pass(10s);  // or an offer that he has just bought is yet to give way to the next
  client.Home().Tick(Constants::WORLD_DELTA_TIME);
  client.User().PowerCores().RefreshPowerCoresTimeLimited();  // or else the login would
  PollCommand::Request(client.Online());                      // a contest may have moved on
  // A reply can lead to new requests, so one flush may not be enough. An incident ends the loop,
  // as the queue might then never empty.
  do {
    client.Flush();
  } while (!client.Queued().empty() && !client.Incident());  // what the last frame has led to
}

TEST(RandomPlay, ANewLoginBringsTheSamePlayerBack) {
  std::set<ReqRepType> served;
  for (const uint32_t seed : RandomPlaySeeds(12)) {
    SCOPED_TRACE(seed);
    const auto edit = [](config::GameConfig& game) {
      game.globals->initialFreeBattleStoneTopups = 2;
      game.globals->workshopSlots.push_back({config::ResourceType::Premium, 250});
      // An hour for the cores and half an hour for a troop's stage: both can run out in one of the
      // pauses of up to 119 minutes.
      game.powerCores.front().expiryTimeInSecs = 3600;
      for (config::TroopTemplate& troop : game.troops) {
        if (troop.level == 2) troop.troopStage.Ensure().upgradeTimeSeconds = 1800;
      }
      for (config::ContestTemplate& contest : game.contests) {
        if (contest.type == config::ContestType::KingdomLeague) continue;
        contest.displayRequirements_id.clear();
        contest.enrollRequirements_id.clear();
      }
    };
    ServedClient client({.moreConfig = kRareThings, .editConfig = edit}, seed, kRareDrops);
    for (uint32_t session = 0; session < 2; ++session) {
      // Seed 1 plays sessions 2 and 3, seed 2 plays 4 and 5, so no two sessions share their
      // chance. The first ends in battle, and the second has to go on from there.
      PlaySession(client, seed * 2 + session, 400, /*hasFullStores=*/seed % 2 == 0,
                  /*endsInBattle=*/session == 0);
      if (HasFatalFailure()) return;
      ASSERT_EQ(client.TakeComplaints(), "");
      ASSERT_FALSE(client.Incident());

      // Taken and compared before any time passes: after a longer absence others may have attacked
      // him, and a difference would prove nothing.
      const model::PlayerTO before = client.User().PopulateToTO();
      client.LogInAgain();
      ASSERT_EQ(PlayerDifferences(before, client.User().PopulateToTO()), "");
      // By seed he stays away for 0, 10 or 20 hours, and the next session starts from what that
      // has led to.
      client.Pass(seed % 3 * 10h);  // when he stays away for long, others attack him
      client.LogInAgain();
    }
    served.merge(client.served);
  }
  // That chance comes to each of these is expected of the usual seeds alone. With others, a
  // missing one would be no failure.
  if (!HasUsualSeeds()) return;
  for (const ReqRepType rare :
       {ReqRepType::ActivateCombinerLab, ReqRepType::FinishRankUpCombiner, ReqRepType::FuseCores,
        ReqRepType::RemoveExpiredPowerCore, ReqRepType::ChargeBuilding,
        ReqRepType::FinishTroopStage, ReqRepType::PayToSkipTroopStage, ReqRepType::CompleteQuest,
        ReqRepType::MachineLearnedBundle, ReqRepType::ClaimMembership,
        ReqRepType::ApproveMembership, ReqRepType::KickMember, ReqRepType::StartPersonalTournament,
        ReqRepType::PayToSkipContest, ReqRepType::ReconcileEliteStage,
        ReqRepType::StartKingdomLeague, ReqRepType::AttackContestNode,
        ReqRepType::HarvestAllianceRaidTokens, ReqRepType::SaveRaid}) {
    EXPECT_TRUE(served.contains(rare)) << "The random player never came to " << Name(rare);
  }
}

}  // namespace
}  // namespace vorn
