/*
 * Takes combiners through unlocking, activation, level-up and rank-up, and checks which one is
 * shown, priced or due. Tests build a PlayerTO with MakePlayer and AddCombiner, load it into the
 * user, then act through PlayerCombiners. Each timed step is started with an end time, waits for
 * the player's clock and has to be completed by a separate call. Time moves only when a test adds
 * to player.now.
 */
#include "model/army/combiners/player_combiners.h"

#include <gtest/gtest.h>

#include "foundation/logging/captured_log.h"
#include "model/army/combiners/combiner_rules.h"
#include "model/army/troops/player_troops.h"
#include "model/context/demo_player.h"
#include "records/config/entity.h"
#include "records/config/reward.h"
#include "records/record.h"

namespace vorn {
namespace {

using std::chrono::seconds;

// The player is always a lumarch. His combinerLevels stay unset until AddCombiner creates them.
model::PlayerTO MakePlayer(const std::vector<std::string>& troopIds) {
  model::PlayerTO to;
  to.profile.Ensure().faction = "lumarch";
  for (const std::string& id : troopIds) to.troopLevels.Ensure().levels.emplace_back().troopId = id;
  return to;
}

// Adds an unlocked combiner at rank 2. Use the reference before adding another to the same record,
// as the list may grow.
model::CombinerLevelTO& AddCombiner(model::PlayerTO& to, std::string id) {
  model::CombinerLevelTO& level = to.combinerLevels.Ensure().levels.emplace_back();
  level.combinerId = std::move(id);
  level.playerHasUnlocked = true;
  level.starRank = 2;
  return level;
}

// Records the steps in the order they are shown, so a test can also see that none was shown twice.
class CombinerUi : public PlayerUi {
 public:
  std::vector<CombinerStep> steps;
  void ShowCombinerStep(Combiner&, CombinerStep step) override { steps.push_back(step); }
};

class CombinersTest : public ::testing::Test {
 protected:
  // Read anew at each call, so times built from it follow the moves of player.now.
  int64_t Now() const { return DateTimeToUnixMs(player.now); }

  CapturedLog log;
  DemoPlayer player;
  PlayerCombiners& combiners = player.user.Combiners();
};

TEST_F(CombinersTest, GoFromLockedToTheSecondRank) {
  auto ui = std::make_unique<CombinerUi>();
  // Taken before the pointer is moved away. The object itself does not move, so the reference
  // stays good while the context owns the ui.
  const CombinerUi& shown = *ui;
  player.context.ports.ui = std::move(ui);
  player.user.PopulateFromTO(MakePlayer({"lum-vanguard-1", "lum-beacon-1", "lum-courier-1"}),
                             false);
  ASSERT_EQ(combiners.Combiners().size(), 2u);  // those of the player's faction
  Combiner& zenith = *combiners.Combiners()[0];
  // One of the needed troops, lum-mender, is still missing.
  EXPECT_EQ(zenith.UnlockStatus(), Combiner::UnlockState::Locked);

  // The fourth troop, and a better one in place of the first.
  for (const char* line : {"lum-mender", "lum-vanguard-prime"}) {
    config::TroopUnlockReward reward;
    reward.troopUpgradePath_id = line;
    // The reward carries only an id; linking resolves it against the game's config and has to come
    // before UnlockTroop.
    veskel::Link(reward, DemoGame().Root());
    ASSERT_TRUE(player.user.Troops().UnlockTroop(reward));
  }
  EXPECT_EQ(zenith.UnlockStatus(), Combiner::UnlockState::CanBeUnlocked);
  EXPECT_FALSE(zenith.UsesThisTroop(DemoGame().GetTroopUpgradePathById("lum-vanguard")));
  // Only the prime vanguard reaches three stars; the other three troops have two.
  EXPECT_EQ(zenith.GetNumTroopsUnlocked(3), 1);

  // Nothing has been started, so this is ignored, and the next call can still begin the unlocking.
  combiners.CompleteUnlock("lum-zenith", Now());  // too early
  combiners.StartUnlock("lum-zenith", Now() + 5000);
  EXPECT_EQ(zenith.UnlockStatus(), Combiner::UnlockState::Unlocking);
  // Five seconds bring the clock exactly to the end time, which is enough. Until CompleteUnlock is
  // called the combiner still cannot be activated.
  player.now += seconds(5);
  zenith.CheckIfReadyToUpdateState();
  EXPECT_EQ(zenith.UnlockStatus(), Combiner::UnlockState::CanCompleteUnlock);
  EXPECT_FALSE(combiners.CanBeActivated());
  combiners.CompleteUnlock("lum-zenith", Now());
  EXPECT_TRUE(zenith.ReadyToUse());

  const auto& activation = DemoGame().GetBuildingById("combiner-lab-1")->combinerActivation;
  EXPECT_EQ(ActivationResources(player.user, activation.get(), &zenith)->price.amount, 50);
  // 7,200,000 ms are two hours. The level-up below takes one of them, so an hour is left when it
  // is completed.
  combiners.Activate(Now() + 7'200'000, Now() + 5000, "lum-zenith");
  // The id ends in rank and level: 2-1 here, 2-2 after the level-up, 3-2 after the rank-up.
  EXPECT_EQ(combiners.ActiveCombinerLevelTemplate()->id, "lum-zenith-2-1");
  // The price for Zenith rises from 50 to 75 once it is the active one.
  EXPECT_EQ(ActivationResources(player.user, activation.get(), &zenith)->price.amount, 75);

  combiners.StartLevelUp("lum-zenith", Now());
  EXPECT_FALSE(combiners.Activated());
  EXPECT_EQ(combiners.UpgradingCombiner(), &zenith);
  player.now += seconds(3600);
  zenith.CheckIfReadyToUpdateState();
  EXPECT_EQ(zenith.LevelUpStatus(), Combiner::LevelUpState::ReadyToComplete);
  combiners.CompleteLevelUp("lum-zenith", Now());
  // The repeated message must not raise the level to 3 or show the step again.
  combiners.CompleteLevelUp("lum-zenith", Now());  // sent twice
  EXPECT_EQ(combiners.ActiveCombiner(), &zenith) << "his time is paid for";
  EXPECT_EQ(zenith.LevelTemplate()->id, "lum-zenith-2-2");
  EXPECT_EQ(zenith.LevelUpStatus(), Combiner::LevelUpState::None);

  EXPECT_EQ(zenith.RankUpStatus(), Combiner::RankUpState::None);  // three troops have two stars
  // The start is obeyed although the status is None: the troops' stars decide what is offered, not
  // whether this call works.
  combiners.StartRankUp("lum-zenith", Now());
  player.now += seconds(14400);
  // The status follows the clock here without a call of CheckIfReadyToUpdateState.
  EXPECT_EQ(zenith.RankUpStatus(), Combiner::RankUpState::ReadyToComplete);
  combiners.CompleteRankUp("lum-zenith");
  EXPECT_EQ(zenith.LevelTemplate()->id, "lum-zenith-3-2");
  EXPECT_EQ(zenith.RankUpStatus(), Combiner::RankUpState::MaxRank);

  using Step = PlayerUi::CombinerStep;
  EXPECT_EQ(shown.steps, (std::vector{Step::Unlocked, Step::UpgradeLevel, Step::RankUp}));

  DemoPlayer reloaded;
  // The clock is set before loading, so saved times are judged at the same moment as in the first
  // player.
  reloaded.now = player.now;
  reloaded.user.PopulateFromTO(player.user.PopulateToTO(), false);
  EXPECT_EQ(reloaded.user.Combiners().Combiners()[0]->LevelTemplate()->id, "lum-zenith-3-2");
}

TEST_F(CombinersTest, KeepTheRecordsOfTheOtherFaction) {
  model::PlayerTO to = MakePlayer({});
  AddCombiner(to, "vor-nadir").activationEndTime = Now() + 2000;
  AddCombiner(to, "lum-zenith").activationEndTime = Now() + 1000;
  // The common end time is that of vor-nadir, one second later than Zenith's own.
  to.combinerLevels->activationEndTime = Now() + 2000;
  EXPECT_FALSE(combiners.HasUnlockedACombiner());
  player.user.PopulateFromTO(to, false);
  EXPECT_EQ(combiners.GetUnlockedCombiners().size(), 1u);
  EXPECT_EQ(combiners.ActiveCombiner(), combiners.FindCombiner("lum-zenith"));
  // The other faction's combiner is not offered to the player, but its record has to survive
  // loading and saving unchanged.
  EXPECT_TRUE(veskel::Equal(*player.user.PopulateToTO().combinerLevels, *to.combinerLevels));
  player.now += seconds(1);
  // Zenith's second is over. The one vor-nadir has left does not count for a lumarch.
  EXPECT_FALSE(combiners.Activated());
  EXPECT_EQ(combiners.ActivatedUntil(), kMinDateTime);
}

// Where players can have only one combiner.
TEST_F(CombinersTest, AreChosenForThePlayer) {
  // Set before loading, because the choice of combiners is made from the loaded player.
  player.context.clientFeatures.DebugForceFeatureEnabled(ClientFeatureType::MultipleCombiners,
                                                         false);
  player.user.PopulateFromTO(MakePlayer({}), false);
  ASSERT_EQ(combiners.Combiners().size(), 1u);
  EXPECT_EQ(combiners.Combiners()[0]->IdentityTemplate().id, "lum-zenith");

  model::PlayerTO to = MakePlayer({});
  AddCombiner(to, "vor-nadir");
  DemoPlayer other;
  other.context.clientFeatures.DebugForceFeatureEnabled(ClientFeatureType::MultipleCombiners,
                                                        false);
  other.user.PopulateFromTO(to, false);
  ASSERT_EQ(other.user.Combiners().Combiners().size(), 1u);
  // A combiner the player already has wins over his faction; without one, as above, he gets one of
  // his faction's.
  EXPECT_EQ(other.user.Combiners().Combiners()[0]->IdentityTemplate().id, "vor-nadir");
}

TEST_F(CombinersTest, AreShownOneAfterTheOther) {
  model::PlayerTO to = MakePlayer({});
  AddCombiner(to, "lum-solstice");
  player.user.PopulateFromTO(to, false);
  Combiner* solstice = combiners.FindCombiner("lum-solstice");
  Combiner* zenith = combiners.FindCombiner("lum-zenith");
  EXPECT_EQ(combiners.Combiners(), (std::vector{solstice, zenith}));  // the locked one last
  EXPECT_EQ(combiners.FirstCombiner(), solstice);
  // With two combiners a step either way leads to the other, as the ends are joined. From nullptr
  // the walk begins at the first.
  EXPECT_EQ(combiners.GetCombiner(solstice, true), zenith);
  EXPECT_EQ(combiners.GetCombiner(zenith, true), solstice);
  EXPECT_EQ(combiners.GetCombiner(solstice, false), zenith);
  EXPECT_EQ(combiners.GetCombiner(nullptr, true), solstice);

  // The lab is about who is being put together, though another is ready.
  model::CombinerLevelTO& beginner = AddCombiner(to, "lum-zenith");
  // AddCombiner marks it as unlocked, so that is taken back here to show an unlocking still under
  // way.
  beginner.playerHasUnlocked = false;
  beginner.willUnlockAtTime = Now() + 1000;
  player.user.PopulateFromTO(to, false);
  EXPECT_EQ(combiners.FirstCombiner(), combiners.FindCombiner("lum-solstice"));
  EXPECT_EQ(combiners.CombinerInLab(), combiners.FindCombiner("lum-zenith"));
}

TEST_F(CombinersTest, KeepTheLevelThatIsPaidWhileTheConfigLacksTheirRank) {
  constexpr int32_t kUnknownRank = 9;
  model::PlayerTO to = MakePlayer({});
  model::CombinerLevelTO& level = AddCombiner(to, "lum-zenith");
  level.starRank = kUnknownRank;
  level.level = 3;
  // The time is already over, so the unknown rank is the only thing that holds the completion
  // back.
  level.willFinishUpgradeAtTime = Now() - 1000;
  player.user.PopulateFromTO(to, false);
  combiners.CompleteLevelUp("lum-zenith", Now());
  const model::CombinerLevelTO& kept = *combiners.FindCombiner("lum-zenith")->LevelTO();
  EXPECT_EQ(kept.level, 3);
  // The flag stays false and the level is not raised to 4, so the finished upgrade is still
  // pending.
  EXPECT_FALSE(kept.playerHasFinishedUpgrade);
}

TEST_F(CombinersTest, TellOfAFinishedStepAndOfTheLowestPriceWhoeverIsActive) {
  const auto& activation = DemoGame().GetBuildingById("combiner-lab-1")->combinerActivation;
  // Without a combiner the lowest price on offer is given, and each call works it out anew.
  const auto price = [&] {
    return ActivationResources(player.user, activation.get(), nullptr)->price.amount;
  };
  model::PlayerTO to = MakePlayer({});
  AddCombiner(to, "lum-solstice");
  AddCombiner(to, "lum-zenith");
  player.user.PopulateFromTO(to, false);
  combiners.Activate(Now() + 1000, Now() + 100'000'000, "lum-solstice");
  EXPECT_EQ(price(), 50);  // Zenith's

  combiners.StartLevelUp("lum-zenith", Now());
  // Zenith cannot be activated during its level-up, which leaves the higher price of the active
  // Solstice.
  EXPECT_EQ(price(), 75);
  EXPECT_FALSE(combiners.DueCombiner());
  player.now += seconds(3600);
  // The first activation lasted one second and ended long ago. It is renewed to show that a due
  // combiner is found while another is active.
  combiners.Activate(Now() + 1000, Now() + 100'000'000, "lum-solstice");
  EXPECT_EQ(combiners.DueCombiner(), combiners.FindCombiner("lum-zenith"));
}

TEST_F(CombinersTest, AskForTroopsAndSparksFirst) {
  player.user.PopulateFromTO(MakePlayer({"lum-vanguard-1", "lum-beacon-1", "lum-courier-1"}),
                             false);
  const config::CombinerIdentity& zenith = *DemoGame().GetCombinerIdentityById("lum-zenith");
  const RequirementContext context{player.user};
  player.user.resources.Set(config::ResourceType::CombinerSpark1, 100);
  player.user.resources.Set(config::ResourceType::CombinerSpark2, 150);
  // The sparks are there, but lum-mender is not.
  EXPECT_FALSE(GetUnlockPredicate(player.user, zenith)->Evaluate(context));
  config::TroopUnlockReward reward;
  reward.troopUpgradePath_id = "lum-mender";
  veskel::Link(reward, DemoGame().Root());
  ASSERT_TRUE(player.user.Troops().UnlockTroop(reward));
  const PredicatePtr unlock = GetUnlockPredicate(player.user, zenith);
  EXPECT_TRUE(unlock->Evaluate(context));
  EXPECT_FALSE(GetRankUpPredicate(player.user, zenith, 3)->Evaluate(context));  // two stars
  // One spark short of 100 is enough to fail. The same predicate changes its answer, so it reads
  // the resources at each Evaluate.
  player.user.resources.Set(config::ResourceType::CombinerSpark1, 99);
  EXPECT_FALSE(unlock->Evaluate(context));
}

}  // namespace
}  // namespace vorn
