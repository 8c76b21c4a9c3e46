/*
 * Plays through the work on a home base, from buying and upgrading to charging and harvesting, and
 * compares the user's state with the requests queued for the server. HomeClient sets up a small
 * base with known building ids. Commands take effect locally as soon as they are enqueued, while
 * Pass moves the clock and RunFrames or RunUntil let slower steps, such as loading a model, come
 * to their end. The last tests check a whole session: its requests, applied to a second client,
 * must give the same base and stock, and mocked play must not apply them twice.
 */
#include <gtest/gtest.h>

#include <chrono>

#include "model/army/troops/player_troops.h"
#include "model/context/player_actions.h"
#include "model/profile/player_stats.h"
#include "net/commands/home/building_setting_commands.h"
#include "net/commands/home/building_work_commands.h"
#include "net/support/test_client.h"
#include "sim/battle/setups/visits/visit_world_setup.h"
#include "sim/home/effects/home_effects.h"
#include "sim/home/test_home.h"
#include "sim/world/buildings/entity_building_charges.h"
#include "sim/world/buildings/stores/resource_harvest_entity.h"
#include "sim/world/buildings/troop_assignable_building.h"

namespace vorn {
namespace {

using namespace std::chrono_literals;
using config::ResourceType;
using ReqRepType::BuyBuilding;
using ReqRepType::FinishBuilding;
using ReqRepType::UpgradeBuilding;

// The tests count on these numbers: 60 seconds of work, two kinds of cost, a reward of 3 XP and
// two charge levels of 100 and 200 seconds. The quest needs two shrines, which the one that stands
// in the base and a bought one make up.
constexpr char kShrine[] = R"(
  requirements {
    id: "has-shrine" [com.tavrin.vorn.config.buildingRequirement] {
      selector { upgradePath_id: "shrine" } quantityRequired { min: 2 max: 9 }
    }
  }
  quests { id: "shrine" [com.tavrin.vorn.config.requirementQuest] { requirement_id: "has-shrine" } }
  entityCommonTemplates { id: "shrine" }
  buildingUpgradePaths { id: "shrine" entityCommon_id: "shrine" }
  buildings {
    id: "shrine-1" buildingUpgradePath_id: "shrine" width: 2 height: 2
    factionPrefab { faction_id: "lumarch" prefab_id: "lum-castle" }
    upgradeRewards { [com.tavrin.vorn.config.playerXPReward] { xp: 3 } }
    charges { durationSeconds: 100 costs { type: ResourceType_Alloy amount: 1 } }
    charges { durationSeconds: 200 costs { type: ResourceType_Alloy amount: 10 } }
    base_entity {
      level: 1 hp: 10 upgradeSecs: 60
      costs { type: ResourceType_Gold amount: 100 } costs { type: ResourceType_Alloy amount: 20 }
    }
  })";

// These are the ids of the standing buildings, 1 to 8. kBought is 9, the id that the first
// purchase receives, so it must stay last when a building is added to the base.
enum Building { kCastle = 1, kMine, kBoulder, kWall, kOutpost, kLamp, kOldShrine, kYard, kBought };

TestClientOptions WithSmallBase(Start start = Start::LoggedIn) {
  const auto edit = [](model::PlayerTO& player) {
    player.villageLayout = FromText<config::VillageLayout>(
        Standing(kCastle, "castle-2", 20, 20) + Standing(kMine, "gold-mine-1", 10, 10) +
        Standing(kBoulder, "boulder-1", 30, 10) + Standing(kWall, "wall-1", 10, 30) +
        Standing(kOutpost, "outpost-1", 30, 30) + Standing(kLamp, "chill-lamp-1", 20, 10) +
        Standing(kOldShrine, "shrine-1", 20, 30) + Standing(kYard, "alloy-yard-1", 30, 20));
  };
  return {.moreConfig = kShrine, .editPlayer = edit, .start = start};
}

struct HomeClient : TestClient {
  explicit HomeClient(Start start = Start::LoggedIn) : TestClient(WithSmallBase(start)) {}

  // Both lookups are dereferenced unchecked, so the id must belong to a building that still stands
  // and has the component.
  template <class Component = EntityBuilding>
  Component& At(int32_t id) {
    return *FindHomeBuilding(User(), id)->FindComponent<Component>();
  }
  const config::BuildingTemplate* Kind(std::string_view id) { return Data().GetBuildingById(id); }
  int32_t Has(ResourceType type) { return User().resources.Get(type); }
  // Every purchase goes to the same tile. A test that buys twice has to move the first building
  // away in between.
  EntityBuilding& Buy(std::string_view id) {
    return *StartBuildingCommand::CreateAndEnqueue(Online(), *Kind(id), {14, 14}).Building();
  }
};

struct HomeCommands : testing::Test, HomeClient {};

TEST_F(HomeCommands, APurchasePaysStartsTheWorkAndCountsTheItemOnce) {
  Context().transactionId = "t";
  const EntityBuilding& shrine = Buy("shrine-1");

  EXPECT_EQ(QueuedTypes(), std::vector{BuyBuilding});
  EXPECT_EQ(Last().buyBuilding->buildingId, kBought);
  EXPECT_EQ(Last().buyBuilding->costs.size(), 2u);
  // The bought shrine has its full 60 seconds ahead, since no time has passed since the purchase.
  EXPECT_EQ(shrine.GetTimeRemainingToFinish(), 60s);
  EXPECT_EQ(Has(ResourceType::Gold), 900);
  const auto events = Tracked("ig.buy");
  ASSERT_EQ(events.size(), 2u);
  // The quantities are strings, so the sum joins them: one event carries "1" and the other "0".
  // The purchase is reported once for each kind of cost, yet the item counts once in total.
  EXPECT_EQ(events[0].at("ig_item_quantity") + events[1].at("ig_item_quantity"), "10");
  EXPECT_EQ(events[1].at("transaction_id"), "t");
}

// A wall needs no building time, so both the purchase and the upgrade queue their finish directly
// behind the start, without waiting for a frame or a press.
TEST_F(HomeCommands, WorkThatTakesNoTimeIsFinishedRightBehindItsStart) {
  int dialogs = 0;
  Online().ports.showUpgradedBuilding = [&](EntityBuilding&) { ++dialogs; };
  Buy("wall-1");
  StartUpgradeBuildingCommand::CreateAndEnqueue(Online(), At(kWall), Kind("wall-2"));

  EXPECT_EQ(QueuedTypes(),
            (std::vector{BuyBuilding, FinishBuilding, UpgradeBuilding, FinishBuilding}));
  EXPECT_FALSE(At(kBought).WorkInProgress());
  EXPECT_EQ(At(kWall).Template().id, "wall-2");
  // The second completion is that of the upgrade, and it names the template the wall had before,
  // not wall-2.
  EXPECT_EQ(Tracked("ig.complete").at(1).at("ig_item"), "wall-1");
  // Frames have to run before the count is read, or a dialog that opens later would go unnoticed.
  RunFrames(10);
  EXPECT_EQ(dialogs, 0);  // not for walls
}

TEST_F(HomeCommands, OnlyAnIdleObstacleIsRemoved) {
  // A null target template means removal. The wall is refused because it is no obstacle, and the
  // second try on the boulder because its removal is already under way, so one start is queued and
  // 100 gold is paid once.
  for (const int32_t id : {kWall, kBoulder, kBoulder}) {
    StartUpgradeBuildingCommand::CreateAndEnqueue(Online(), At(id), nullptr);
  }
  Pass(30s);
  // The 30 seconds have used up the time of the removal, so this queues the finish and the boulder
  // leaves the base.
  At(kBoulder).TryAutoFinishWork();

  EXPECT_EQ(QueuedTypes(), (std::vector{UpgradeBuilding, FinishBuilding}));
  EXPECT_EQ(Has(ResourceType::Gold), 900);
  EXPECT_FALSE(FindHomeBuilding(User(), kBoulder));
  EXPECT_EQ(Tracked("ig.complete").at(0).at("ig_item_group"), "removeObstacle");
}

// Stands in for a model that takes a second to arrive, which opens a gap between the finish of the
// work and the change of the building.
FrameRoutine LoadSlowly(const config::MavelAsset&) {
  co_await Seconds(1);
}

TEST_F(HomeCommands, ABuildingOfAVisitedBaseIsNotTakenForTheUsersOfTheSameId) {
  // The visited world is built from the user's own base, so its boulder has the same id as the one
  // at home. A command that looked up the id alone would start work on the wrong building.
  TileWorld visited(VisitWorldSetup::CreateForOwnBase(Online().Host(), User()));
  EntityBuilding& boulder = *visited.Entities().FindStandingBuilding(kBoulder)->Building();

  StartUpgradeBuildingCommand::CreateAndEnqueue(Online(), boulder, nullptr);
  SwitchBuildingVariantCommand::Enqueue(Online(), boulder, "mossy");

  EXPECT_TRUE(Queued().empty());
  EXPECT_FALSE(At(kBoulder).WorkInProgress());
}

// A finish has two halves. The request, the reward and the XP display come at once with the press,
// whereas the building stays in progress, and the curtain locked, until the model has loaded.
TEST_F(HomeCommands, AFinishRewardsOnceAndChangesTheBuildingWhenItsModelIsThere) {
  Online().ports.loadAsset = LoadSlowly;
  const EntityBuilding* shown = nullptr;
  Online().ports.showUpgradedBuilding = [&](EntityBuilding& building) { shown = &building; };
  std::vector<std::pair<int32_t, int32_t>> xp;
  const Subscription display = User().buildingXpEarned.Subscribe(
      [&](int32_t amount, int32_t id) { xp.emplace_back(amount, id); });
  EntityBuilding& shrine = Buy("shrine-1");
  Pass(60s);

  shrine.PressedOnCanvasView();
  // The second press falls into the time of loading. It must not queue another finish or pay the
  // reward again, and the skip below is refused for the same reason.
  shrine.PressedOnCanvasView();
  EXPECT_FALSE(PayToSkipBuildingWorkCommand::Enqueue(Online(), shrine, ""));
  EXPECT_EQ(QueuedTypes(), (std::vector{BuyBuilding, FinishBuilding}));
  EXPECT_EQ(Last().finishBuilding->rewards.size(), 1u);
  EXPECT_EQ(Has(ResourceType::PlayerXp), 3);
  EXPECT_EQ(xp, (decltype(xp){{3, kBought}}));
  EXPECT_TRUE(shrine.WorkInProgress());
  EXPECT_EQ(curtainLocks, 1);

  ASSERT_TRUE(RunUntil([&] { return shown == &shrine; }));
  EXPECT_FALSE(shrine.WorkInProgress());
  EXPECT_EQ(curtainLocks, 0);
  // The finished shrine is the second one beside kOldShrine, which fulfils the quest's minimum of
  // 2.
  EXPECT_TRUE(RunUntil([&] { return !Tracked("ig.quest.complete").empty(); }));
}

// The skip is paid while the model is still loading, so the castle shows level 2 when the game is
// closed. What was saved must already hold the finished work, or the player would lose the premium
// spent and still have to wait.
TEST(HomeCommandsWithoutAServer, WorkThatIsPaidForIsKeptAsDoneBeforeItsModelIsThere) {
  HomeClient client(Start::Mocked);
  client.Online().ports.loadAsset = LoadSlowly;
  StartUpgradeBuildingCommand::CreateAndEnqueue(client.Online(), client.At(kCastle),
                                                client.Kind("castle-3"));
  ASSERT_TRUE(PayToSkipBuildingWorkCommand::Enqueue(client.Online(), client.At(kCastle), ""));
  ASSERT_EQ(client.User().World()->CastleLevel(), 2);

  client.Restart(TestClient::Ending::Closed);
  client.Online().StartPlayingMocked();
  EXPECT_LT(client.Has(ResourceType::Premium), 100);
  EXPECT_EQ(client.User().World()->CastleLevel(), 3);
  EXPECT_FALSE(client.At(kCastle).WorkInProgress());
}

TEST_F(HomeCommands, ASkipCostsWhatIsLeftOfTheTime) {
  StartUpgradeBuildingCommand::CreateAndEnqueue(Online(), At(kCastle), Kind("castle-3"));
  Pass(500ms);
  // The price has to be read before the skip, because it belongs to the time that is left and
  // there is none afterwards.
  const int32_t price = At(kCastle).GetSkipWorkCost();
  ASSERT_GT(price, 0);

  Context().Actions().PayToSkipBuildingWork(User(), kCastle, "t");

  // The castle upgrade takes 1800 seconds, or 1,800,000 ms. After half a second 1,799,500 ms are
  // left, and the request carries this exact rest.
  EXPECT_EQ(Last().payToSkipBuilding->timeRemaining, 1'799'500);
  EXPECT_EQ(Has(ResourceType::Premium), 100 - price);
  EXPECT_EQ(User().World()->CastleLevel(), 3);
  EXPECT_EQ(Tracked("ig.skip").at(0).at("ig_progress"), "1800");
  // Work that was paid for is tracked as a skip and not as a completion too.
  EXPECT_TRUE(Tracked("ig.complete").empty());
  EXPECT_EQ(trackedFB, std::vector<std::string>{"HeadquarterLevel3"});
}

TEST_F(HomeCommands, AChargeRisesFromNowAndIsRenewedFromItsEnd) {
  auto& charges = At<EntityBuildingCharges>(kOldShrine);
  // Traced: the first charge gives level 1 for 100 s. After 10 s level 2 replaces it and counts
  // 200 s from now, dropping the 90 s left. After another 50 s a renewal adds 200 s to the
  // remaining 150 s, giving 350 s. A further try at once changes nothing. After an hour the charge
  // has run out, and level 2 starts again with 200 s.
  const struct {
    TimeSpan wait;
    int32_t level;
    TimeSpan left;
  } steps[] = {{0s, 1, 100s}, {10s, 2, 200s}, {50s, 2, 350s}, {0s, 2, 350s}, {1h, 2, 200s}};
  for (const auto& step : steps) {
    Pass(step.wait);
    ChargeBuildingCommand::TryAndEnqueue(Online(), charges);
    EXPECT_EQ(Last().chargeBuilding->newCharge, step.level);
    EXPECT_EQ(charges.GetChargeTimeRemaining(), step.left);
  }
  // Four charges were paid: 1 for level 1 and three times 10 for level 2. The try that changed
  // nothing cost nothing.
  EXPECT_EQ(Has(ResourceType::Alloy), 300 - 31);

  Pass(1s);
  // One alloy less than the price of 10, so the queue stays at the four charges from above.
  User().resources.Set(ResourceType::Alloy, 9);
  ChargeBuildingCommand::TryAndEnqueue(Online(), charges);
  EXPECT_EQ(Queued().size(), 4u);
}

TEST_F(HomeCommands, AHarvestLeavesInTheMineWhatFindsNoRoom) {
  const int32_t cap = User().resources.GetCap(ResourceType::Gold);
  // Leaves room for exactly 7 gold. The mine is full at the start, so 7 move to the stock, the
  // request and the statistic, and the mine keeps its cap minus 7.
  User().resources.Set(ResourceType::Gold, cap - 7);
  auto& mine = At<ResourceHarvestEntity>(kMine);

  ASSERT_TRUE(mine.PressedOnCanvasView());

  EXPECT_EQ(Queued().at(0).harvestResource->harvested->amount, 7);
  EXPECT_EQ(Has(ResourceType::Gold), cap);
  EXPECT_EQ(User().Stats().GetStat("gold-harvested"), 7);
  EXPECT_EQ(mine.GetResourceAmountForTime(Context().Now()), mine.ResourceCap() - 7);
}

TEST(HarvestStonesCommand, CollectsWholePeriodsAsFarAsThereIsRoom) {
  // 1500 s hold two whole periods of 600 s, so 2 stones come in if there is room, 1 if one is
  // missing and 0 at a full stock. 599 s are short of a period. A last harvest in the future
  // (-900) and a period of 0 must give nothing, the latter without a division by zero.
  const struct {
    int32_t periodSeconds, missing, secondsSince, harvested;
  } cases[] = {{600, 3, 1500, 2}, {600, 1, 1500, 1}, {600, 0, 1500, 0},
               {600, 3, 599, 0},  {600, 3, -900, 0}, {0, 3, 1500, 0}};
  for (const auto& c : cases) {
    TestClient client({.editConfig = [&](config::GameConfig& game) {
      game.globals->stoneRechargeTimeSeconds = c.periodSeconds;
    }});
    UserProfile& user = client.User();
    const int32_t held = user.resources.GetCap(ResourceType::Stones, true) - c.missing;
    user.resources.Set(ResourceType::Stones, held);
    const int64_t last = client.Online().NowMs() - c.secondsSince * 1000;
    user.profileExtra.stonesHarvestTime = last;

    client.Online().FixedUpdate();
    // The second update checks that the same periods are not collected again.
    client.Online().FixedUpdate();

    EXPECT_EQ(client.Queued().size(), c.harvested > 0 ? 1u : 0u);
    EXPECT_EQ(user.resources.Get(ResourceType::Stones), held + c.harvested);
    // The time moves on by the periods collected and not up to now, so a started period is kept:
    // after 2 stones from 1500 s, 300 s already count towards the next.
    EXPECT_EQ(user.profileExtra.stonesHarvestTime, last + c.harvested * 600'000);
  }
}

TEST(HarvestStonesCommand, LeavesABattleInPeaceAndCollectsAllAfterIt) {
  TestClient client;
  UserProfile& user = client.User();
  user.resources.Set(ResourceType::Stones, 1);
  user.profileExtra.stonesHarvestTime = client.Online().NowMs();
  bool atBattle = true;
  client.Online().ports.atBattle = [&] { return atBattle; };
  // Two periods go by during the battle. They are not lost: the first update after it collects
  // both, and 1 stone becomes 3.
  client.Pass(std::chrono::seconds(client.Data().Globals().stoneRechargeTimeSeconds) * 2);
  client.Online().FixedUpdate();
  EXPECT_TRUE(client.Queued().empty());
  atBattle = false;
  client.Online().FixedUpdate();
  EXPECT_EQ(user.resources.Get(ResourceType::Stones), 3);
}

TEST(HarvestStonesCommand, CollectsThemAlsoWithoutAServer) {
  TestClient client({.start = Start::Mocked});
  UserProfile& user = client.User();
  user.resources.Set(ResourceType::Stones, 1);
  user.profileExtra.stonesHarvestTime = client.Online().NowMs();
  client.Pass(std::chrono::seconds(client.Data().Globals().stoneRechargeTimeSeconds));
  client.Online().FixedUpdate();
  // Lets the mocked reply come in before the stock is read, so that a stone added a second time
  // would show as 3.
  client.RunFrames();
  EXPECT_EQ(user.resources.Get(ResourceType::Stones), 2);
}

// Causes one request or more of each kind that ApplyAsServer handles. A new kind should be added
// to both, or the comparison will not cover it.
void PlayAtHome(HomeClient& client) {
  OnlineState& online = client.Online();
  WorldEditor& editor = *FindWorldEditor(client.User());
  editor.TryBuy(*client.Kind("wall-1"), {14, 14});
  // Moving the wall off its tile frees {14, 14} for the shrine that is bought further down.
  editor.Mover().StartMoving({});
  editor.Mover().UpdateMoving({2, 1, 0});
  editor.CommitEditMode();
  client.Context().Actions().BuyResource(client.User(), {ResourceType::Gold, 500},
                                         {ResourceType::Premium, 5}, "", "");
  client.At<ResourceHarvestEntity>(kMine).PressedOnCanvasView();
  SwitchBuildingVariantCommand::Enqueue(online, client.At(kLamp), "Heat");
  ChargeBuildingCommand::TryAndEnqueue(online, client.At<EntityBuildingCharges>(kOldShrine));
  AssignTroopToBuildingCommand::Enqueue(online, client.At<TroopAssignableBuilding>(kOutpost),
                                        client.Data().GetTroopById("lum-vanguard-1"));
  PayToSkipBuildingWorkCommand::Enqueue(online, client.Buy("shrine-1"), "");
  StartUpgradeBuildingCommand::CreateAndEnqueue(online, client.At(kBoulder), nullptr);
}

void ApplyAsServer(UserProfile& user, const VornServiceReq& req) {
  // Takes the optional bodies of a request and applies those that are set, in the order of the
  // arguments. The void casts give both branches of the conditional the same type.
  const auto apply = [&](const auto&... bodies) {
    ((bodies ? void(HomeEffects::Apply(user, *bodies)) : void()), ...);
  };
  apply(req.buyBuilding, req.upgradeBuilding, req.finishBuilding, req.payToSkipBuilding,
        req.editVillage, req.switchBuildingVariant, req.assignTroopToBuilding, req.chargeBuilding,
        req.harvestResource);
  if (const auto& bought = req.buyResource) {
    PlayerActions().BuyResource(user, *bought->purchaseResource, *bought->spendResource, "", "");
  }
}

// Covers the layout and the held resources as text, so two users can be compared without an
// equality operator. What lies outside both, such as an assigned troop, has to be checked
// separately.
std::string BaseAndStock(UserProfile& user) {
  std::string text = veskel::ToJson(user.World()->WriteLayout());
  for (const config::Resource& held : user.resources.List()) text += veskel::ToJson(held);
  return text;
}

TEST(HomeRequests, AppliedByAServerGiveTheClientsBaseAndStock) {
  std::vector<VornServiceReq> sent;
  std::string ofClient;
  {
    HomeClient client;
    PlayAtHome(client);
    // What is still queued has to be sent first, or it would be missing from Received().
    client.Flush();
    sent = client.server.Received();
    ofClient = BaseAndStock(client.User());
    EXPECT_EQ(client.At(kLamp).Entity().VariantName(), "Heat");
  }

  HomeClient server;
  // Puts this clock 3 seconds away from that of the client. The texts can then match only if the
  // effects do not depend on the moment at which they are applied.
  server.Pass(3s);
  for (const VornServiceReq& req : sent) ApplyAsServer(server.User(), req);
  EXPECT_EQ(BaseAndStock(server.User()), ofClient);
  EXPECT_EQ(server.User().Troops().GetTroopAssignedToBuilding(kOutpost),
            server.Data().GetTroopById("lum-vanguard-1"));
}

TEST(HomeRequests, InMockedPlayTakeEffectOnce) {
  HomeClient client(Start::Mocked);
  PlayAtHome(client);
  // Taken before any mocked reply has come in. If a reply applied its request again, the text
  // after the queue has emptied would differ.
  const std::string atOnce = BaseAndStock(client.User());
  ASSERT_TRUE(client.RunUntil([&] { return client.Queued().empty(); }));
  EXPECT_EQ(BaseAndStock(client.User()), atOnce);
}

}  // namespace
}  // namespace vorn
