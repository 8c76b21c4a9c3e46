/*
 * Turns away requests and bases that lack a needed part or would cost too much. The helpers throw
 * ValidatorException at the first rule broken: BadRequest for what is missing or senseless,
 * OverLimit for what is too big. CheckRequest lets it through to its caller, while CanBePlayed
 * runs the same base checks with the default limits and turns it into false.
 */
#include "sim/battle/validation/validation_limits.h"

#include <fmt/core.h>

#include <algorithm>
#include <set>

#include "config/game_data.h"
#include "foundation/logging/logger.h"
#include "records/net/battle_ops.h"
#include "records/net/validator.h"
#include "sim/battle/validation/validator_exception.h"

namespace vorn {
namespace {

void Require(bool holds, const char* otherwise) {
  if (!holds) throw ValidatorException(ValidatorStatus::BadRequest, otherwise);
}

// The limit itself is allowed: with 200, a count of 200 passes and 201 throws. Both numbers must
// have one type, so callers with a signed count from std::ranges name size_t explicitly.
template <class Number>
void RequireAtMost(Number count, Number limit, std::string_view what) {
  if (count <= limit) return;
  throw ValidatorException(ValidatorStatus::OverLimit,
                           fmt::format("{} {} are more than {}.", count, what, limit));
}

// An empty id passes. An unknown one is quoted up to 80 characters, so that a long id can't swell
// the message.
void CheckFaction(const GameData& data, const std::string& id) {
  if (id.empty() || data.GetFactionConfigById(id)) return;
  throw ValidatorException(ValidatorStatus::BadRequest,
                           fmt::format("The config has no faction \"{:.80}\".", id));
}

// A config without a default layout passes. Each side is tested alone, so the default limit of 128
// allows up to 16,384 tiles.
void CheckMap(const GameData& data, const ValidationLimits& limits) {
  const config::CanvasLayoutConfig* ground = data.Globals().defaultCanvasLayout();
  if (!ground) return;
  for (const int32_t side : {ground->width, ground->height}) {
    Require(side > 0, "The config's map has no tiles.");
    RequireAtMost(side, limits.maxMapSide, "tiles along the map");
  }
}

bool IsDeployment(const model::PlayerInputTO& input) {
  return input.deployTroop || input.deployCombiner;
}

void CheckLoot(const model::RaidableTO& loot, const ValidationLimits& limits) {
  RequireAtMost(loot.buildings.size(), limits.maxLayoutEntities, "raidable buildings");
  std::set<config::ResourceType> types;
  for (const model::RaidableBuildingTO& building : loot.buildings) {
    for (const config::Resource& resource : building.resource) {
      // A repeated type leaves the set as it is. Testing after each insertion stops at the first
      // type too many, so the set never holds more than the limit plus one.
      types.insert(resource.type);
      RequireAtMost(types.size(), limits.maxResourceTypes, "types of resource");
    }
  }
}

// Null stands for a part that isn't there and passes, which lets CanBePlayed ask about a host
// without a layout.
void CheckBase(const config::VillageLayout* layout, const model::TroopLevelsTO* troopLevels,
               const model::PowerCoreLevelsTO* powerCores, const ValidationLimits& limits) {
  if (layout) {
    RequireAtMost(layout->entities.size(), limits.maxLayoutEntities, "entities");
    RequireAtMost<size_t>(std::ranges::count(layout->entities, config::LayoutEntityType::Troop,
                                             &config::LayoutEntity::type),
                          limits.maxSquadTroops, "troops in the layout");
  }
  if (troopLevels) {
    RequireAtMost(troopLevels->levels.size(), limits.maxDefenderRecords, "troop levels");
  }
  if (powerCores) {
    RequireAtMost(powerCores->levels.size(), limits.maxDefenderRecords, "power cores");
  }
}

}  // namespace

void CheckRequest(const validator::ReqValidateBattle& request, const GameData& data,
                  const ValidationLimits& limits) {
  // These come first and in this order because the lines after them dereference the pointers.
  Require(request.battleResult.get(), "The request has no battle result.");
  Require(request.villageLayout.get(), "The request has no layout.");
  const model::BattleResultTO& result = *request.battleResult;
  Require(result.replay.get(), "The battle result has no replay.");
  Require(!result.replay->inputs.empty(), "The replay has no inputs, so its battle never starts.");
  CheckFaction(data, result.attackerFaction);
  CheckFaction(data, result.defenderFaction);
  CheckMap(data, limits);

  CheckBase(request.villageLayout.get(), request.troopLevels.get(), request.powerCoreLevels.get(),
            limits);
  RequireAtMost(result.replay->troops.size(), limits.maxSquadTroops, "troops");
  RequireAtMost(result.replay->inputs.size(), limits.maxInputs, "inputs");
  // An input with both a troop and a combiner counts as one landing.
  RequireAtMost<size_t>(std::ranges::count_if(result.replay->inputs, IsDeployment),
                        limits.maxSquadTroops, "landings");
  if (result.raidable) CheckLoot(*result.raidable, limits);
}

bool CanBePlayed(const model::PlayerTO& host) {
  const ValidationLimits limits;
  try {
    CheckBase(host.villageLayout.get(), host.troopLevels.get(), host.powerCores.get(), limits);
    if (host.profile) {
      RequireAtMost(host.profile->resources.size(), limits.maxResourceTypes, "types of resource");
    }
    return true;
  } catch (const ValidatorException& excess) {
    Logger::WarnCh(LogChannels::Loading, "A base is too large to be played:", excess);
    return false;
  }
}

bool CanBePlayed(const commands::PlayerToAttackTO& attack) {
  return !attack.player || CanBePlayed(*attack.player);
}

}  // namespace vorn
