/*
 * Holds what a world is built from: players, layout, ground, the attacker's shuttle and combiner,
 * and rewards. The constructor supplies default players and the default ground; after that the
 * fields may be changed, and the queries read them as they stand at the time of the call. Player
 * entries point to profiles and perks without owning them, so such objects are put in `kept_` to
 * live as long as the setup. Config and user are reached through the host, which must outlive it.
 */
#include "sim/battle/setups/world_setup.h"

#include <algorithm>
#include <utility>

#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/math/rounding.h"
#include "foundation/text/lang.h"
#include "model/alliance/alliance.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/army/troops/player_troops.h"
#include "model/context/model_context.h"
#include "model/profile/player_faction.h"
#include "model/profile/user_profile.h"
#include "sim/battle/resource_distribution.h"
#include "sim/battle/setups/results/battle_result.h"
#include "sim/battle/setups/results/building_health.h"
#include "sim/host/world_host.h"
#include "sim/world/entity/tile_entity.h"

namespace vorn {
namespace {

// GetPlayer finds a player by place in the list, so the order here has to agree with the two index
// constants.
std::vector<WorldPlayerInfo> NamelessPlayers() {
  return {{.index = WorldSetup::DEFENDER_IDX, .color = {0.8f, 0.33f, 0.33f, 1}},
          {.index = WorldSetup::ATTACKER_IDX, .color = {0.33f, 0.33f, 0.8f, 1}}};
}

// Gives null both for a missing player and for one without a profile, so that callers need a
// single check.
PlayerProfile* ProfileOf(const WorldPlayerInfo* player) {
  return player ? player->profile : nullptr;
}

bool NamesPowerCore(const config::LayoutEntity& entity) {
  return entity.building && !entity.building->powerCore.empty();
}

model::PowerCoreLevelTO MakePowerCoreTO(const std::string& templateId, int32_t level) {
  model::PowerCoreLevelTO core;
  core.powerCoreTemplateId = templateId;
  core.powerCoreLevel = level;
  return core;
}

}  // namespace

WorldSetup::WorldSetup(WorldHost& host, config::VillageLayout ofLayout,
                       std::vector<WorldPlayerInfo> ofPlayers)
    : players(ofPlayers.empty() ? NamelessPlayers() : std::move(ofPlayers)),
      layout(std::move(ofLayout)),
      host_(host) {
  // Data() goes through `host_`, which is set by the time the body runs. Without a default layout
  // the ground fields keep their initial values.
  if (const auto* ground = Data().Globals().defaultCanvasLayout()) TakeGround(*ground);
}

WorldSetup::~WorldSetup() = default;

const GameData& WorldSetup::Data() const {
  return host_.Context().Data();
}

UserProfile* WorldSetup::User() const {
  return host_.Context().user;
}

// ---- The kind of world ----

bool WorldSetup::IsPeaceful() const {
  // Each type not named here counts as hostile, which also makes GetWorldFaction look for a rival.
  const config::WorldType type = GetWorldType();
  return type == config::WorldType::CanvasWorldType || type == config::WorldType::VisitWorldType;
}

std::vector<float> WorldSetup::GetPathfinderRadiuses() const {
  return RadiusesOrDefault(Data().WorldConfig().collidableRadiusRanges);
}

// An empty list in the config means the default of 0 and 1, not a pathfinder without radiuses.
std::vector<float> WorldSetup::RadiusesOrDefault(const std::vector<float>& configured) {
  return configured.empty() ? std::vector<float>{0, 1} : configured;
}

// ---- The players ----

const WorldPlayerInfo* WorldSetup::GetPlayer(int32_t index) const {
  // The sign is tested before the cast, as a negative index would turn into a huge one. Out of
  // range gives null.
  return index >= 0 && index < std::ssize(players) ? &players[static_cast<size_t>(index)] : nullptr;
}

const WorldPlayerInfo* WorldSetup::UserPlayer() const {
  const UserProfile* user = User();
  if (!user) return nullptr;
  // Null also when the user is not among the players of this world.
  return Find(players, [user](const auto& player) { return player.clide == user->clide; });
}

const config::FactionConfig* WorldSetup::GetWorldFaction() const {
  // The defender's own faction comes first, then the user's opposite in a hostile world. The
  // user's own is the last resort, for peaceful worlds and when there is no opposite.
  if (Defender() && Defender()->faction) return Defender()->faction;
  const config::FactionConfig* rival = IsPeaceful() ? nullptr : GetOppositeFaction(host_.Context());
  return rival ? rival : GetUserFaction(host_.Context());
}

// Copies only a part. Of the ground just the size goes along, not the canvas layout, the cut
// corners or the fixed positions; shuttle, combiner and building health stay behind too. A new
// field that the target needs has to be added here.
void WorldSetup::CopyTo(WorldSetup& target) const {
  target.width = width;
  target.height = height;
  target.players = players;
  // The copied players point into these objects, so ownership must be shared with the target.
  // Appending leaves alive what the target already kept.
  target.kept_.insert(target.kept_.end(), kept_.begin(), kept_.end());
  target.layout = layout;
  target.rewards.winningRewards = rewards.winningRewards;
  target.rewards.winningResources.SetFrom(rewards.winningResources.List());
  target.rewards.losingResources.SetFrom(rewards.losingResources.List());
  target.raidable = raidable;
  target.isUserHomeworld = isUserHomeworld;
  target.showUIOverlays = showUIOverlays;
  target.boostsAvailable = boostsAvailable;
}

PlayerProfile& WorldSetup::Keep(std::unique_ptr<PlayerProfile> profile) {
  // Taken before the move empties the pointer. The object itself stays where it is, even when
  // `kept_` grows. The profile must not be null.
  PlayerProfile& kept = *profile;
  kept_.push_back(std::move(profile));
  return kept;
}

const Alliance& WorldSetup::KeepAlliance(const model::AllianceTO& alliance) {
  const std::shared_ptr<Alliance> kept = Alliance::MakeSnapshot(host_.Context(), alliance);
  // Stores a second owner, so the returned reference remains valid after the local pointer is
  // gone.
  kept_.push_back(kept);
  return *kept;
}

const PerksCollection& WorldSetup::KeepPerks(const std::vector<std::string>& perkIds) {
  const auto kept = std::make_shared<PerksCollection>(Data(), perkIds);
  kept_.push_back(kept);
  return *kept;
}

// ---- The ground ----

void WorldSetup::TakeGround(const config::CanvasLayoutConfig& ground) {
  // Only the address is held, so the config must outlive the setup. The other fields are copies
  // and can be changed without touching it.
  canvasLayout = &ground;
  width = ground.width;
  height = ground.height;
  cutTopLeft = ground.cutTopLeft;
  cutTopRight = ground.cutTopRight;
  cutBottomLeft = ground.cutBottomLeft;
  cutBottomRight = ground.cutBottomRight;
  walkTopLeft = ground.walkableTopLeft;
  walkTopRight = ground.walkableTopRight;
  walkBottomLeft = ground.walkableBottomLeft;
  walkBottomRight = ground.walkableBottomRight;
  walkTop = ground.walkableTop;
  walkRight = ground.walkableRight;
  walkLeft = ground.walkableLeft;
  walkBottom = ground.walkableBottom;
  for (const config::BuildingPosition& fixed : ground.setBuildingPositions) {
    // Keyed by upgrade path, so the levels of one building share a place. An entry without a path
    // is skipped, and a later one for the same path wins. Positions from ground taken earlier stay
    // unless overwritten.
    if (fixed.upgradePath()) setBuildingPositions[fixed.upgradePath()->id] = {fixed.x, fixed.y};
  }
}

std::span<const config::LandingPadTemplate> WorldSetup::LandingZones() const {
  if (!canvasLayout) return {};
  // A view into the config's list, not a copy.
  return canvasLayout->landingZones;
}

std::optional<Vector2> WorldSetup::GetValidPosition(const TileEntity& entity) const {
  const config::BuildingTemplate* building = entity.TemplateAsBuilding();
  // Something that is no building has no fixed place, nor has a building whose path is not in the
  // map; both give an empty result.
  if (!building) return {};
  const auto fixed = setBuildingPositions.find(building->buildingUpgradePath_id);
  if (fixed == setBuildingPositions.end()) return {};
  return fixed->second;
}

// ---- The defender's base ----

std::shared_ptr<PowerCore> WorldSetup::GetPowerCoreForDefensiveBuilding(
    const TileEntity& entity) const {
  const PlayerProfile* defender = ProfileOf(Defender());
  // Goes by the id of the single entity, unlike the lookup by template below, so the two can
  // differ for buildings of the same kind.
  return defender ? defender->PowerCores().FindPowerCoreAssignedBuilding(entity.Id()) : nullptr;
}

std::optional<model::PowerCoreLevelTO> WorldSetup::GetPowerCoreTOForDefensiveBuilding(
    const TileEntity& entity) const {
  const config::BuildingTemplate* building = entity.TemplateAsBuilding();
  if (!building) return {};
  // By template, not by id: the first of a kind decides for all, and recordings rely on that.
  const config::LayoutEntity* first =
      Find(layout.entities, [building](const auto& to) { return to.entityId == building->id; });
  // If the first of two equal buildings has no core and the second has one, neither gets any.
  if (!first || !NamesPowerCore(*first)) return {};
  return MakePowerCoreTO(first->building->powerCore, first->building->powerCoreLevel);
}

model::TroopLevelsTO WorldSetup::GetTroopLevelsTO() const {
  const PlayerProfile* defender = ProfileOf(Defender());
  // A defender without a profile yields an empty record, not a failure.
  return defender ? defender->Troops().PopulateToTroopTO() : model::TroopLevelsTO();
}

model::PowerCoreLevelsTO WorldSetup::GetPowerCoreLevelsTO() const {
  const PlayerProfile* defender = ProfileOf(Defender());
  return defender ? defender->PowerCores().PopulateToPowerCoresTO() : model::PowerCoreLevelsTO();
}

int32_t WorldSetup::FindTotalResourceGivenToRaid(config::ResourceType type) const {
  // Without raidable data nothing was given.
  if (!raidable) return 0;
  double total = 0;
  for (const model::RaidableBuildingTO& building : raidable->buildings) {
    for (const config::Resource& resource : building.resource) {
      // A type may occur in several buildings, and more than once in one of them: 300 and 200 of
      // it give 500. The sum is cut to a whole number once, at the end.
      if (resource.type == type) total += resource.amount;
    }
  }
  return TruncateToInt(total);
}

// ---- The attack ----

std::optional<model::PowerCoreLevelTO> WorldSetup::GetPowerCoreForOffensiveTroop(
    const config::TroopTemplate& troop) const {
  const model::BattleTroopTO* to = shuttle ? shuttle->Find(&troop) : nullptr;
  // Empty in three cases: no shuttle, a troop that is not aboard, and one that carries no core.
  if (!to || to->powerCoreTemplateId.empty()) return {};
  return MakePowerCoreTO(to->powerCoreTemplateId, to->powerCoreLevel);
}

std::vector<const config::TroopTemplate*> WorldSetup::GetTroops() const {
  if (!shuttle) return {};
  return shuttle->TroopTemplates();
}

std::vector<const config::TroopTemplate*> WorldSetup::GetOffensiveTroops() const {
  return GetTroops();
}

const config::FactionConfig* WorldSetup::GetShuttleFaction() const {
  // Null without a shuttle, and possibly with one, so callers have to check.
  return shuttle ? shuttle->FactionConfig() : nullptr;
}

model::BattleSetupTO WorldSetup::PopulateToTO() const {
  model::BattleSetupTO to;
  // What the setup lacks keeps its default in the record.
  if (shuttle) to.troops = shuttle->BattleTroopTOs();
  if (combiner) to.selectedCombinerLevelTemplateId = combiner->id;
  return to;
}

// ---- What the battle brings ----

int32_t WorldSetup::GetDisplayEventPointsOnWin(const TileWorld& world) const {
  return GetEventPointsOnWin(world);
}

const std::vector<config::Resource>& WorldSetup::GetAttackerRewardResourcesForDisplay(
    bool won) const {
  // Refers to the setup's own rewards, so the result must not be used after the setup is gone.
  return (won ? rewards.winningResources : rewards.losingResources).List();
}

float WorldSetup::GetOffenceBonusResourceMultiplier(config::ResourceType type) const {
  // Gold is the one resource with this bonus. The value is an addition, so 0 means no bonus, also
  // for an attacker without perks.
  if (type != config::ResourceType::Gold || !Attacker() || !Attacker()->perks) return 0;
  return Attacker()->perks->GetAddedValue(config::PerkModifierType::OffensiveGoldBonus, 0.0f);
}

// ---- The result ----

model::BattleResultTO WorldSetup::PopulateToBattleResult(TileWorld& world) const {
  return MakeBattleResult(world);
}

void WorldSetup::AddXpAndReturnTimes(model::BattleResultTO& result, TileWorld& world) const {
  AddXpAndReturnTimesToBattleResult(result, world);
}

int32_t WorldSetup::CalculateDestructionXP(const TileWorld& world, bool attackerWon) const {
  // The qualifier is needed: without it the name would find this member, which would call itself
  // without end.
  return vorn::CalculateDestructionXP(world, attackerWon);
}

float WorldSetup::GetPreBattleHealth() const {
  // Reads the records as they are now, so it gives 0 until they are filled, and they must keep the
  // state from before the battle.
  return SumBuildingHealth(*this, buildingHealth);
}

// ---- For the screen ----

std::string WorldSetup::GetLoadingString() const {
  return Lang::Tran("loading-world");
}

RequiredAssets WorldSetup::GetRequiredAssets() const {
  RequiredAssets assets;
  // Only the attack's combiner, troops and cores are listed; a setup without them asks for
  // nothing.
  if (combiner) assets.combiners.push_back(combiner);
  if (shuttle) {
    assets.troops = shuttle->TroopTemplates();
    assets.powerCores = shuttle->PowerCores(Data());
  }
  return assets;
}

const config::CanvasConfig* WorldSetup::GetCanvasConfig(const QueryEnv& env) const {
  // A level's own canvas wins. Otherwise the choice is between the two general ones, by whether
  // the user is at home.
  if (const config::CampaignLevel* level = GetLevel(); level && level->canvas()) {
    return level->canvas();
  }
  const std::string_view id = IsAtHome() ? "home" : "pvp";
  // The id views a string literal, so the copy in the lambda stays valid wherever it is called.
  return env.GetSharedOrBaked([id](const GameData& data) { return data.GetCanvaseById(id); });
}

}  // namespace vorn
