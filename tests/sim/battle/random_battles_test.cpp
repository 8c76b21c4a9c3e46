// Battles at random on every base of the demo, with all that a player and a server can bring into
// one. Each is computed again by the validator, in a replay, and from where it was interrupted.
#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <optional>
#include <random>

#include "config/entities/buildings.h"
#include "config/operations/entity_levels.h"
#include "foundation/collections/lists.h"
#include "model/alliance/alliance_registry.h"
#include "model/army/squads/troop_shuttle.h"
#include "records/gateway/game.h"
#include "records/net/validator.h"
#include "sim/battle/live_battle.h"
#include "sim/battle/restored_battle.h"
#include "sim/battle/setups/attacks/campaign_world_setup.h"
#include "sim/battle/setups/attacks/pvp_world_setup.h"
#include "sim/battle/setups/attacks/raid_world_setup.h"
#include "sim/battle/setups/replays/replay_world_setup.h"
#include "sim/battle/setups/results/building_health.h"
#include "sim/battle/troop_preview.h"
#include "sim/battle/validation/recorded_battle.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/movement/entity_navigation.h"
#include "sim/movement/units/robot_targeting.h"
#include "sim/world/entity/entity_position.h"
#include "system/files/packaged_resources.h"

namespace vorn {
namespace {

using config::LayoutEntityType;

// BATTLES in the environment makes the run longer or shorter. For text that isn't a number atoi
// returns 0, and then no battle is fought.
int BattlesForEachBase() {
  const char* wish = std::getenv("BATTLES");
  return wish ? std::atoi(wish) : 5;
}

// Draws straight from mt19937, whose sequence the standard fixes; the library's distributions may
// differ from one implementation to the next. The same seed gives the same choices as long as the
// calls come in the same order: one draw more or less shifts all that follow.
class Chance {
 public:
  explicit Chance(uint32_t seed) : random_(seed) {}
  // The count must be above 0, as it divides: a raw 17 with a count of 5 gives 2.
  int Below(int count) { return static_cast<int>(random_() % static_cast<uint32_t>(count)); }
  bool OneIn(int count) { return Below(count) == 0; }
  float Within(float from, float to) {
    // Moves in thousandths of the range and stops short of its end: from 2 to 42, the highest draw
    // of 999 gives 41.96.
    return from + (to - from) * static_cast<float>(Below(1000)) / 1000;
  }
  template <class List>
  const auto& Pick(const List& list) {
    // The result refers into the list, which must not be empty and has to outlive its use.
    return list[static_cast<size_t>(Below(static_cast<int>(std::size(list))))];
  }

 private:
  std::mt19937 random_;
};

// Rules that the demo leaves out.
constexpr std::string_view kMoreRules = R"(
    battleConfig { castleDistFactor: 0.3 }
    leagueLevels { id: "first" level: 1 additionalEffects {
      additionalPassiveEffects_id: "hardened" targetableFlags: "troop" } })";

// A phone on which somebody of that people plays.
struct Device : TestHost {
  // The context is given the address of this object's own user, so a Device has to be built in
  // place, as in the test's array, and must not be moved. The alliance's league 1 matches the
  // level for which kMoreRules adds passive effects.
  explicit Device(const std::string& people) : TestHost(kMoreRules) {
    host.headless = false;
    context.user = &user;
    user.SetWorld(std::make_unique<FakeHomeWorld>());
    user.PopulateFromTO(FromText<model::PlayerTO>("alliance { id: 'us' league: 1 } profile { "
                                                  "clide: 'me' name: 'Ada' faction: '" +
                                                  people + "' }"),
                        false);
  }
  UserProfile user{context};
};

enum class Kind { Campaign, Player, War, Raid };

// What the server and the level say of a battle.
struct Attack {
  Kind kind = Kind::Player;
  const config::CampaignLevel* level = nullptr;
  commands::PlayerToAttackTO opponent;
  std::vector<commands::BuildingHealthTO> buildingHealth;
  DateTime start;
  DateTime lockExpiry;  // of a raid's base
};

// Called once for the fight and again by Resume(), so it takes all that varies from the attack and
// draws nothing at random; otherwise the resumed battle would start from another base. A war is a
// player's battle with one more step of setup.
std::unique_ptr<BattleWorldSetup> MakeSetup(Device& device, const Attack& attack) {
  const commands::PlayerToAttackTO& opponent = attack.opponent;
  if (attack.kind == Kind::Campaign) {
    auto setup =
        std::make_unique<CampaignWorldSetup>(device.host, *attack.level, nullptr, true, &opponent);
    // FitOutBase() has changed the opponent's copy of the layout and not the level's, so the copy
    // has to replace what the setup took from the level.
    setup->layout = *opponent.player->villageLayout;
    return setup;
  }
  if (attack.kind == Kind::Raid) {
    return RaidWorldSetup::Create(
        device.host, opponent,
        {.buildingHealth = attack.buildingHealth, .lockExpiry = attack.lockExpiry});
  }
  auto setup = PVPWorldSetup::Create(device.host, opponent);
  if (attack.kind == Kind::War) setup->SetUpForWar("node");
  return setup;
}

// ---- What comes into it ----

void ChooseSquad(Attack& attack, const GameData& data, Chance& chance) {
  // One people for the whole squad, told by the prefix of the troop ids. It is drawn apart from
  // the device's, so a phone may attack with the other side's troops.
  const std::string_view people = chance.OneIn(2) ? "lum-" : "vor-";
  std::vector<const config::TroopTemplate*> choice;
  for (const config::TroopTemplate& troop : data.troops) {
    if (troop.id.starts_with(people) && troop.level > 0 && troop.offensivePower > 0) {
      choice.push_back(&troop);
    }
  }
  auto& squad = attack.opponent.initialBattleSetup.Ensure();
  std::vector<std::string> lines;
  // Draws until five troops of different upgrade paths are found; a path drawn twice is passed
  // over. The loop can end only if the chosen people has at least five such paths.
  while (squad.troops.size() < 5) {
    const config::TroopTemplate& troop = *chance.Pick(choice);
    if (Contains(lines, troop.troopUpgradePath_id)) continue;
    lines.push_back(troop.troopUpgradePath_id);
    model::BattleTroopTO& to = squad.troops.emplace_back();
    to.troopConfigId = troop.id;
    to.shuttleId = "shuttle-3";
    to.techniqueLevel = 1 + chance.Below(3);
    if (chance.OneIn(2)) {
      to.powerCoreTemplateId = chance.Pick(data.powerCores).id;
      to.powerCoreLevel = 1;
    }
  }
  squad.selectedCombinerLevelTemplateId = chance.Pick(data.combinerLevelTemplates).id;
}

void AddGarrison(config::VillageLayout& base, const GameData& data, Chance& chance) {
  // Guards are numbered from 5001, which must stay clear of the ids that the layout already uses.
  uint32_t id = 5000;
  for (int i = chance.Below(4); i > 0; --i) {
    const config::TroopTemplate& troop = chance.Pick(data.troops);
    // A troop without offensive power uses up its turn, so a draw of 3 means three guards at most.
    if (troop.offensivePower <= 0) continue;
    config::LayoutEntity& guard = base.entities.emplace_back();
    guard.type = LayoutEntityType::Troop;
    guard.id = ++id;
    guard.entityId = troop.id;
    guard.x = chance.Within(10, 34);
    guard.y = chance.Within(10, 34);
  }
}

void FitOutBase(Attack& attack, const Device& device, Chance& chance) {
  model::PlayerTO& defender = *attack.opponent.player;
  config::VillageLayout& base = *defender.villageLayout;
  // The kind is tested first, so battles other than raids spend no draw here. One decision holds
  // for the whole base: either each building gets an entry in buildingHealth or the list stays
  // empty.
  const bool isDamaged = attack.kind == Kind::Raid && chance.OneIn(2);
  for (config::LayoutEntity& to : base.entities) {
    const auto* building = device.data->GetBuildingById(to.entityId);
    if (!building) continue;
    // A dynamo, freshly charged or long since run out, in the place of what is as large.
    if (chance.OneIn(12) && building->width == 2 && building->height == 2) {
      // Counted back from the device's own clock, which earlier battles have moved on, so the age
      // of 0 to 47 hours is right at the start of this one.
      const auto age = std::chrono::hours(chance.Below(48));
      to.entityId = "dynamo-2";
      to.building.Ensure().charges = 2;
      to.building->chargedTime = DateTimeToUnixMs(device.now - age);
    } else if (chance.OneIn(6) && building->defensiveValue > 0 && !IsWall(building)) {
      model::PowerCoreLevelTO core;
      core.powerCoreId = std::to_string(to.id);
      core.powerCoreTemplateId = chance.Pick(device.data->powerCores).id;
      core.assignedBuildingId = static_cast<int32_t>(to.id);
      // In a campaign the layout names the core on the building itself. For the other kinds the
      // cores are listed with the defender, and each points to its building by id.
      if (attack.kind == Kind::Campaign) {
        to.building.Ensure().powerCore = core.powerCoreTemplateId;
      } else {
        defender.powerCores.Ensure().levels.push_back(core);
      }
    }
    if (isDamaged) {
      const auto full = static_cast<float>(building->hp);
      // A quarter of the buildings have fallen, three eighths are whole, and three eighths lie in
      // between. The castle is entered as whole below, whatever was drawn for it.
      const float left = chance.OneIn(4) ? 0 : chance.OneIn(2) ? full : chance.Within(1, full);
      const bool isCastle = building->type == config::BuildingType::Castle;
      attack.buildingHealth.push_back({static_cast<int32_t>(to.id), isCastle ? full : left, full});
    }
  }
  // Comes after the loop, because adding entities while it runs could move the list from under its
  // references.
  AddGarrison(base, *device.data, chance);
}

// Works on its own copy of the attack and returns it, so the base handed in stays as it was.
Attack MakeAttack(const Device& device, Attack attack, Chance& chance) {
  attack.opponent.battleId = "b1";
  attack.opponent.battleType = config::BattleType::BTPvP;
  attack.opponent.villageSnapshotTimestamp = DateTimeToUnixMs(device.now);
  // Kept because the fight and the replay push device.now forward; Resume() winds the clock back
  // from this value.
  attack.start = device.now;
  attack.lockExpiry = device.now + std::chrono::seconds(60 + chance.Below(200));
  if (attack.kind != Kind::Campaign && chance.OneIn(2)) {
    attack.opponent.defenderPerkIds = {"thick-walls"};
  }
  ChooseSquad(attack, *device.data, chance);
  FitOutBase(attack, device, chance);
  return attack;
}

// ---- The fight ----

constexpr int kLongestBattle = 3000;  // [ticks]

bool IsOver(const TileWorld& world) {
  return world.BattleDirector()->Stage() == BattleDirectorStage::Finished;
}

void TickOnce(Device& device, TileWorld& world) {
  world.Tick(Constants::WORLD_DELTA_TIME);
  // The clock moves a tenth of a second with each tick, so times such as a raid's lockExpiry come
  // up at the same tick whenever a battle is computed again from the same start.
  device.now += std::chrono::milliseconds(100);
}

// Gives one order at most. A member who hasn't been sent yet is deployed first; after that boosts,
// the combiner, a rare retreat and techniques are tried in this order, each reached only when
// those before it were passed over.
void TapAtRandom(TileWorld& world, Chance& chance) {
  InputProvider& taps = *world.InputProvider();
  const TroopShuttle& squad = *world.AttackerState()->Shuttle();
  const ShuttleTroop& member = chance.Pick(squad.Troops());
  // Braces evaluate from left to right. As two arguments of a plain call, the draws for x and y
  // could swap with the compiler, and the seed would give another battle.
  const Vector2 point{chance.Within(2, 42), chance.Within(2, 42)};
  const TileEntity* unit = world.GetOffensiveUnitById(member.troop->id);
  if (!world.AttackerState()->HasSpentTroop(member.troop)) {
    // Either at x 43 with a random y, or at y 1 with a random x.
    const bool fromTheRight = chance.OneIn(2);
    taps.AddTroopDeploy(fromTheRight ? 43 : point.x, fromTheRight ? point.y : 1, *member.troop,
                        member.to.techniqueLevel);
  } else if (chance.OneIn(15)) {
    taps.AddBoostDeploy(static_cast<int32_t>(point.x), static_cast<int32_t>(point.y),
                        chance.Pick(world.Data().boosts));
  } else if (chance.OneIn(15) && world.AttackerState()->Combiner()) {
    taps.AddCombinerDeploy(point.x, point.y, *world.AttackerState()->Combiner());
  } else if (chance.OneIn(150)) {
    world.BattleDirector()->Retreat();
  } else if (unit && !unit->IsEntering() && !IsTechniqueInProgress(unit) &&
             !member.troop->troopUpgradePath()->techniques().empty()) {
    taps.AddTechnique(member.troop->id, point.x, point.y,
                      member.troop->troopUpgradePath()->techniques().front()->id);
  }
}

// The player looks where a troop would go, and thinks better of it.
void AimAtRandom(TileWorld& world, Chance& chance) {
  const ShuttleTroop& member = chance.Pick(world.AttackerState()->Shuttle()->Troops());
  // The recomputed battles have no such looks, so a preview that changed the fight or used up one
  // of the world's random draws would show as a difference in Describe().
  PreviewFirstTarget(world, *member.troop, {chance.Within(2, 42), chance.Within(2, 42)});
}

// Finds whoever stands still for ten seconds although there is somebody left whom he could fight.
class IdlersWatch {
 public:
  void Look(const TileWorld& world) {
    constexpr uint32_t kPatience = 100;  // [ticks]
    constexpr float kStep = 0.5f;        // [tiles] less is treading on the spot
    if (world.BattleDirector()->Stage() != BattleDirectorStage::Started) return;
    for (const TileEntity* unit : world.Entities().All()) {
      if (!unit->IsUnit()) continue;
      // A map's nodes stay where they are as it grows, so the callback below can keep a reference
      // to its Stand. A container that moves its elements would leave it dangling.
      const auto [entry, isNew] = stands_.try_emplace(unit);
      Stand& stand = entry->second;
      if (isNew) {
        stand.onCast = unit->Abilities().onStartCast.Subscribe(
            [&stand](const config::AbilityTemplate&, CastData&) { stand.acted = true; });
      }
      const uint32_t ticks = world.TickNumber() - stand.since;
      // The exchange stands first so that the flag is cleared at each look; further along, an
      // earlier condition could skip it and an old cast would count later. As `acted` starts out
      // true, the first look always records time and place.
      if (std::exchange(stand.acted, false) || unit->Status().Busy() || unit->IsEntering() ||
          Distance(unit->CenterPosition(), stand.place) > kStep ||
          (ticks % 10 == 0 && (!HasOpponent(*unit) || IsHeldUp(*unit)))) {
        stand.since = world.TickNumber();
        stand.place = unit->CenterPosition();
      } else if (ticks == kPatience) {
        ADD_FAILURE() << unit->DeterministicString() << " stands still at tick "
                      << world.TickNumber();
      }
    }
  }

 private:
  struct Stand {
    uint32_t since = 0;  // [ticks]
    Vector3 place;
    bool acted = true;  // since the last look
    Subscription onCast;
  };

  static bool HasOpponent(const TileEntity& unit) {
    // An opponent belongs to somebody other than the side for which the unit now acts, poses a
    // threat, and can be hit by at least one of the unit's abilities. Against units the defensive
    // abilities count, against the rest the ordinary ones.
    return Find(unit.World().Entities().All(), [&](const TileEntity* other) {
             if (&other->Owner() == &unit.AssumedOwner() || !(other->Status().threat > 0))
               return false;
             const EntityAbilities& abilities = unit.Abilities();
             return std::ranges::any_of(other->IsUnit() ? abilities.DefensiveTroopAbilityStates()
                                                        : abilities.AbilityStates(),
                                        [&](const AbilityState* state) {
                                          return abilities.CanCastToTarget(other,
                                                                           &state->Ability());
                                        });
           }) != nullptr;
  }

  // Another unit stands right in his way, a decoy has him under its spell, or he can't move at all.
  static bool IsHeldUp(const TileEntity& unit) {
    const EntityNavigation* navigation = unit.Navigation();
    if (!navigation || navigation->OverridePreferences()) return true;
    // A unit of either side counts, as long as the gap between the two outlines is below 0.3.
    return Find(unit.World().Entities().All(), [&](const TileEntity* other) {
             return other != &unit && other->IsUnit() &&
                    unit.Position().GetDistanceFromOuterToOuter(*other) < 0.3f;
           }) != nullptr;
  }

  std::map<const TileEntity*, Stand> stands_;
};

void FightAtRandom(Device& device, TileWorld& world, Chance& chance) {
  IdlersWatch idlers;
  // In a quarter of the battles the first order comes within the first four ticks, in the others
  // up to 40 seconds in. At 0 there is one for certain, and from then on one in ten ticks brings
  // another.
  int wait = chance.OneIn(4) ? chance.Below(4) : chance.Below(400);
  for (int ticks = 0; !IsOver(world) && ticks < kLongestBattle; ++ticks, --wait) {
    if (wait == 0 || (wait < 0 && chance.OneIn(10))) TapAtRandom(world, chance);
    TickOnce(device, world);
    idlers.Look(world);
    if (chance.OneIn(50)) AimAtRandom(world, chance);
  }
}

// ---- How it came out ----

std::string Describe(TileWorld& world) {
  // Gathers what has to agree between two computations. The count of random draws betrays a
  // different course even if the outcome is the same, and fmt prints a float so that it reads back
  // exactly, so a difference in the last bit shows too.
  const model::BattleResultTO result = world.Setup().PopulateToBattleResult(world);
  std::string text = fmt::format("won {} destruction {} draws {} tick {}\n", result.attackerWon,
                                 result.destruction, world.RandomDrawCount(), world.TickNumber());
  for (const TileEntity* entity : world.Entities().All()) {
    // Passing ids are negative, and a preview uses some up.
    text += fmt::format("{} {} {}\n", GetId(&entity->Template()), std::max(entity->Id(), 0),
                        entity->Status().Health());
  }
  return text;
}

std::string LogOf(const TileWorld& world) {
  return StripNonDeterministicLog(world.WorldSession().GetDebugLog());
}

// The result screen's replay, on the same phone.
std::string Replay(Device& device, TileWorld& fought) {
  const WorldSetup& source = fought.Setup();
  auto setup = std::make_unique<ReplayWorldSetup>(
      device.host, source.layout, source.PopulateToBattleResult(fought), source.GetTroopLevelsTO(),
      source.GetPowerCoreLevelsTO());
  // The constructor isn't given the earlier damage, so a raid's replay would otherwise begin with
  // whole buildings.
  setup->buildingHealth = source.buildingHealth;
  // Runs at most one tick longer than the fight did. A replay that fails to end in time therefore
  // shows up as a different tick in the description and doesn't run on for ever.
  TileWorld world(std::move(setup));
  while (!IsOver(world) && world.TickNumber() <= fought.TickNumber()) TickOnce(device, world);
  return Describe(world);
}

// On a machine that knows the request alone.
std::pair<std::string, std::string> Validate(Device& device, TileWorld& fought) {
  const WorldSetup& source = fought.Setup();
  // Filled from the fought world's setup and result alone; apart from the config, the validator
  // gets nothing of the device.
  validator::ReqValidateBattle request;
  request.battleResult = source.PopulateToBattleResult(fought);
  request.battleResult->replay->roostLevel = device.user.CastleLevel();  // as the server does
  request.villageLayout = source.layout;
  request.troopLevels = source.GetTroopLevelsTO();
  request.powerCoreLevels = source.GetPowerCoreLevelsTO();
  const auto battle = PlayRecordedBattle(*device.data, request);
  return {Describe(battle->World()), LogOf(battle->World())};
}

// The game has stopped at some point, and the player goes on as he did.
std::string Resume(Device& device, const Attack& attack, TileWorld& fought, Chance& chance) {
  const model::BattleReplayTO whole = *fought.Setup().PopulateToBattleResult(fought).replay;
  const std::vector<model::PlayerInputTO>& inputs = whole.inputs;
  // Cuts between 1 and one less than the number of inputs, of which there must be at least two.
  // Orders of one tick stay together: with ticks 5, 9, 9, 20 a cut at 2 becomes 3. With 5, 20, 20
  // it becomes 3 as well and then falls back to 1, as the last tick is left out.
  size_t known = 1 + static_cast<size_t>(chance.Below(static_cast<int>(inputs.size()) - 1));
  while (known < inputs.size() && inputs[known].tickNumber == inputs[known - 1].tickNumber) ++known;
  // What was ordered in the last tick never reached the server.
  while (known > 1 && inputs[known - 1].tickNumber == inputs.back().tickNumber) --known;

  auto setup = MakeSetup(device, attack);
  setup->previousProgress = whole;
  setup->previousProgress->inputs.resize(known);
  std::erase_if(setup->previousProgress->inputs, [](const auto& input) {
    return input.type == model::PlayerInputTO::Type::Ended;  // which the server isn't told
  });
  const std::unique_ptr<TileWorld> world = CreateRestoredWorld(std::move(setup));
  // The fight and the replay have moved the clock on, so it is set to where the restored world
  // stands: tick 250 is 25 seconds after the start.
  device.now = attack.start + std::chrono::milliseconds(100) * world->TickNumber();
  // The remaining orders are given as in the fight: the world is brought up to an input's tick,
  // and the order is placed before that tick is computed.
  for (; known < inputs.size() && !IsOver(*world); ++known) {
    while (world->TickNumber() < inputs[known].tickNumber && !IsOver(*world)) {
      TickOnce(device, *world);
    }
    const bool ends = inputs[known].type == model::PlayerInputTO::Type::Ended;
    // A battle that ended by itself must do so again unaided. A retreat was the player's doing and
    // has to be repeated, since Play() doesn't cover it.
    if (ends && fought.BattleDirector()->UserRetreated()) world->BattleDirector()->Retreat();
    Play(inputs[known], *world);
  }
  while (!IsOver(*world) && world->TickNumber() <= fought.TickNumber()) TickOnce(device, *world);
  return Describe(*world);
}

// Fights once, describes the outcome, and holds the three other computations against it. The seed
// settles the squad, the base, the orders and the point of interruption, and its number appears
// with a failure.
void FightAndCompare(Device& device, const Attack& base, uint32_t seed) {
  SCOPED_TRACE(testing::Message() << "battle " << seed);
  Chance chance(seed);
  const Attack attack = MakeAttack(device, base, chance);
  TileWorld world(MakeSetup(device, attack));
  FightAtRandom(device, world, chance);
  // A battle cut off at kLongestBattle has no end to compare, so the test stops here instead of
  // reporting differences that follow from it.
  ASSERT_TRUE(IsOver(world));

  const std::string live = Describe(world);
  EXPECT_EQ(Replay(device, world), live);
  EXPECT_EQ(Resume(device, attack, world, chance), live);
  if (!attack.buildingHealth.empty()) return;  // a request can't tell of earlier damage
  const auto [outcome, log] = Validate(device, world);
  EXPECT_EQ(outcome, live);
  if (attack.kind != Kind::Campaign) {  // which keeps none
    EXPECT_EQ(log, LogOf(world));
  }
}

TEST(RandomBattles, ComeOutTheSameHoweverOftenTheyAreComputed) {
  const CapturedLog quiet;
  Device devices[] = {Device("lumarch"), Device("vorthane")};
  // Counts on across all bases, so no two battles share a seed, and its parity makes the two
  // devices take turns.
  uint32_t seed = 0;
  const auto fightAt = [&](const std::string& name, Kind kind, Kind otherKind,
                           const config::VillageLayout& base, const model::PlayerTO& defender,
                           const std::string& levelId) {
    SCOPED_TRACE(name);
    // After the first failure no further battle is fought, on the later bases either, so the
    // report stays with one seed.
    for (int i = 0; i < BattlesForEachBase() && !HasFailure(); ++i) {
      Device& device = devices[seed % 2];
      // The two kinds alternate: five battles on a level's base are three campaigns and two raids.
      // Only the campaign reads the level.
      Attack attack{.kind = i % 2 == 0 ? kind : otherKind,
                    .level = device.data->GetCampaignLevelById(levelId)};
      attack.opponent.player = defender;
      // Copied for each battle, since FitOutBase() alters the layout; the next one on this base
      // starts again from the original.
      attack.opponent.player->villageLayout = base;
      FightAndCompare(device, attack, ++seed);
    }
  };
  for (const config::CampaignLevel& level : DemoGame().campaignLevels) {
    fightAt(level.id, Kind::Campaign, Kind::Raid, *level.layout, {}, level.id);
  }
  const auto own =
      veskel::FromBytes<gateway::GatewayData>(*PackagedResources().Read("gatewaydata"));
  for (const gateway::Opponent& opponent : own.opponents) {
    const model::PlayerTO& player = *opponent.player;
    if (!player.villageLayout) continue;
    fightAt(player.profile->clide, Kind::Player, Kind::War, *player.villageLayout, player, "");
  }
}

}  // namespace
}  // namespace vorn
