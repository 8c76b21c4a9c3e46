/*
 * Turns each recorded or live input into its effect on the world. Process() lets listeners see it
 * first, drops it if the battle is over, and hands it to the method for its type. Those for
 * troops, boosts, combiners and techniques write to the log, check the point, look up what is
 * meant and then take the price from the attacker's state before anything is created or cast.
 * Ending the battle and moving the camera need no attacker's state.
 */
#include "sim/battle/inputs/input_processor.h"

#include <cmath>

#include "config/entities/techniques.h"
#include "config/game_data.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/setups/world_session.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/battle/world_attacker_state.h"
#include "sim/combat/abilities/cast_data.h"
#include "sim/combat/battle_boosts.h"
#include "sim/combat/entity_technique.h"
#include "sim/movement/units/entity_entrance.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/factories/entity_factory.h"
#include "sim/world/space/landing.h"
#include "sim/world/world_entities.h"

namespace vorn {
namespace {

// Well beyond where any control lets a player aim.
constexpr float kMaxTilesOffMap = 100;
// Each dummy target gets this same id, not one from GenerateId().
constexpr int32_t kDummyTargetId = -1;

template <class... Parts>
void ReportBadInput(const Parts&... parts) {
  Logger::ErrorCh(LogChannels::TileWorld, 20, parts...);
}

Vector2 MapSize(const TileWorld& world) {
  return TilePosition{world.Setup().width, world.Setup().height}.ToVector2();
}

// False, with an error, for a point that is far away or no number.
bool CheckPoint(const TileWorld& world, Vector2 point) {
  const auto isNear = [](float coordinate, float side) {
    // A comparison with NaN is false, so asking whether the point is inside, not outside, also
    // turns away what is no number. For a side of 50 the range is -100 to 150.
    return coordinate >= -kMaxTilesOffMap && coordinate <= side + kMaxTilesOffMap;
  };
  const Vector2 size = MapSize(world);
  if (isNear(point.x, size.x) && isNear(point.y, size.y)) return true;
  ReportBadInput("Input at", point.x, point.y, "is far off the map.");
  return false;
}

// What comes in the very tick of its end is too late: the result and the log are saved.
bool IsBattleOver(const TileWorld& world) {
  const BattleDirector* director = world.BattleDirector();
  // Both conditions must hold: a finished battle whose world still runs goes on taking inputs.
  return director && world.Paused() && director->Stage() == BattleDirectorStage::Finished;
}

// Not yet in the world.
TileEntity& CreateAttacker(const TileWorld& world, const config::EntityTemplate& unit,
                           Vector3 position, Vector3 facing) {
  EntityFactory& factory = world.Factory();
  // Callers come here only after their checks, so a refused input uses up no id.
  TileEntity& entity = factory.Create(unit, *world.OffensiveOwner(), factory.GenerateId());
  entity.Position().SetCenterPosition(position);
  entity.Position().FaceVector(facing);
  return entity;
}

}  // namespace

void InputProcessor::Process(const model::PlayerInputTO& input) {
  using Type = model::PlayerInputTO::Type;
  // Raised even for an input that is then dropped, so a listener can't take it as a sign that
  // something happened.
  onPreProcess.Raise(input);
  if (IsBattleOver(World())) return;
  // Ending the battle doesn't leave this method, but the type matches none of the branches below.
  // Inputs that follow are stopped by IsBattleOver() once the world is paused.
  if (input.type == Type::Ended) EndBattle();
  if (input.type == Type::Camera && input.camera) MoveCamera(*input.camera);

  WorldAttackerState* attacker = World().AttackerState();
  if (!attacker) return;
  // Here as in the other branches, an input without the part that belongs to its type is passed
  // over silently.
  if (input.type == Type::DeployTroop && input.deployTroop) {
    DeployTroop(*attacker, *input.deployTroop);
  } else if (input.type == Type::DeployBoost && input.deployBoost) {
    DeployBoost(*attacker, *input.deployBoost);
  } else if (input.type == Type::DeployCombiner && input.deployCombiner) {
    DeployCombiner(*attacker, *input.deployCombiner);
  } else if (input.type == Type::UnitTechnique && input.unitTechnique) {
    const auto& use = *input.unitTechnique;
    StartTechnique(*attacker, use.troopId, use.techniqueId, {use.x, use.y});
  } else if (input.type == Type::CombinerTechnique && input.combinerTechnique) {
    const auto& use = *input.combinerTechnique;
    StartTechnique(*attacker, use.combinerLevelTemplateId, use.techniqueId, {use.x, use.y});
  }
}

void InputProcessor::DeployTroop(WorldAttackerState& attacker,
                                 const model::PlayerInputDeployTroopTO& deploy) {
  // Logged ahead of the checks, so that the log also shows inputs that are refused.
  World().WorldSession().RecordLog("TROOP {}", deploy.troopId);
  const Vector2 target{deploy.x, deploy.y};
  if (!CheckPoint(World(), target)) return;
  const config::TroopTemplate* troop = attacker.GetDeployableTroop(deploy.troopId);
  if (!troop) return ReportBadInput("Input for troop id:", deploy.troopId, "can not be found.");
  // Spending comes after the point and the id have been checked: a bad input costs the attacker no
  // troop.
  if (!attacker.SpendTroop(*troop)) {
    return ReportBadInput("Tried to deploy troop:", deploy.troopId, "more than once.");
  }

  // The troop starts at the shuttle's landing place, not at the point aimed at. It faces from
  // there to the target, which is then given to its entrance.
  const Vector3 landing = CalculateLandingPositionForShuttle(target.x, target.y, World()).position;
  TileEntity& entity = CreateAttacker(World(), *troop, landing, ToVector3(target) - landing);
  World().Entities().Add(entity);
  if (entity.Technique()) entity.Technique()->SetTechniqueLevel(deploy.techniqueLevel);
  if (entity.Entrance()) entity.Entrance()->StartEntrance(target.x, target.y);
}

void InputProcessor::DeployBoost(WorldAttackerState& attacker,
                                 const model::PlayerInputDeployBattleBoostTO& deploy) {
  World().WorldSession().RecordLog("BOOST {}", deploy.boostId);
  // A boost is aimed at a whole tile, so its centre is used, whereas troops and combiners take the
  // exact point.
  const Vector2 target = TilePosition{deploy.x, deploy.y}.ToCentreVector2();
  if (!CheckPoint(World(), target)) return;
  const config::BattleBoost* boost = World().Data().GetBoostById(deploy.boostId);
  if (!boost) {
    return Logger::WarnCh(LogChannels::TileWorld, "Could not find boost template:", deploy.boostId,
                          "to be casted from input.");
  }
  // Unlike a troop, a boost that can't be spent is dropped without an error.
  if (!attacker.SpendBoost(*boost)) return;

  // There is no unit to cast a boost, so the attacking owner's own entity stands in as the caster.
  TileEntity& caster = World().OffensiveOwner()->Entity();
  CastData& cast = CastData::Create(caster, &caster, ToVector3(target));
  const config::BoostLevelTemplate* level = GetCurrentBoostLevel(World().Settings().env, boost);
  // The cast only borrows the modifier, which the level goes on owning. Without one, the cast
  // stays as it was created.
  if (level && level->modifier) cast.modifier = level->modifier.get();
  CastBattleBoost(cast, *boost);
}

void InputProcessor::DeployCombiner(WorldAttackerState& attacker,
                                    const model::PlayerInputDeployCombinerTO& deploy) {
  World().WorldSession().RecordLog("CMBNR {}", deploy.combinerId);
  const Vector2 target{deploy.x, deploy.y};
  if (!CheckPoint(World(), target)) return;
  const auto* combiner = World().Data().GetCombinerLevelTemplateById(deploy.combinerId);
  if (!combiner) {
    return ReportBadInput("Input for combiner id:", deploy.combinerId, "can not be found.");
  }
  if (!attacker.SpendCombiner()) {
    return ReportBadInput("Tried to deploy combiner:", deploy.combinerId, "more than once.");
  }

  // On a map of 40 by 40, a combiner put at (50, 20) gets (20, 20) - (50, 20) = (-30, 0), hence
  // the direction (-1, 0).
  const Vector2 toMiddle = Normalized(MapSize(World()) * 0.5f - target);
  TileEntity& entity = CreateAttacker(World(), *combiner, ToVector3(target), ToVector3(toMiddle));
  // The combiner isn't added to the world here, as a troop is, but handed over to the attacker's
  // queue.
  attacker.QueueCombinerTroop(entity);
}

void InputProcessor::StartTechnique(WorldAttackerState& attacker, std::string_view unitId,
                                    std::string_view techniqueId, Vector2 target) {
  World().WorldSession().RecordLog("TT:{} {} {},{}", unitId, techniqueId, LogNumber(target.x, 2),
                                   LogNumber(target.y, 2));
  if (!CheckPoint(World(), target)) return;
  // The id is a troop's or that of a combiner's level, as both kinds of input end up here. If no
  // such unit is found, or it has no technique, nothing is spent.
  const TileEntity* unit = World().GetOffensiveUnitById(unitId);
  EntityTechnique* technique = unit ? unit->Technique() : nullptr;
  if (!technique) return;
  if (!technique->SetCurrentTechnique(techniqueId)) {
    ReportBadInput("Technique", techniqueId, "for troop id:", unitId, "is not valid.");
  }

  const config::TechniqueTemplate* current = technique->GetTechniqueTemplate();
  if (current && current->dummyTarget()) {
    // The dummy belongs to the defender and is placed at the aimed point before the technique
    // starts.
    World().Factory().Add(*current->dummyTarget(), *World().DefensiveOwner(), kDummyTargetId,
                          ToVector3(target));
  }
  // It starts even without the mana: a recording doesn't say what the attacker's home base gave.
  attacker.SpendMana(technique->GetManaCost(techniqueId));
  technique->StartTechnique(target.x, target.y);
}

void InputProcessor::MoveCamera(const model::PlayerInputCameraTO& camera) {
  if (!trackCamera || camera.tickCount == 0) return;
  const Vector2 target{camera.x, camera.y};
  if (!CheckPoint(World(), target)) return;
  // CheckPoint() looks only at the position, so the third number needs its own test before
  // listeners get it.
  if (!std::isfinite(camera.fov)) return ReportBadInput("Camera input has no height.");
  // A move of a single tick is a jump and takes no time. With ticks of 0.05 s, a count of 10 lasts
  // 0.5 s, but a count of 1 lasts 0.
  const float ticks = camera.tickCount == 1 ? 0 : static_cast<float>(camera.tickCount);
  cameraMoved.Raise({target, camera.fov, World().TickDeltaTime() * ticks});
}

void InputProcessor::EndBattle() {
  BattleDirector* director = World().BattleDirector();
  if (!director) return;
  // Has to come before OnEndedInput(), since the log is saved when the battle ends and a later
  // line would be missing from it.
  World().WorldSession().RecordLog("END d:{}", director->GetDestructionDonePercent());
  director->OnEndedInput();
}

}  // namespace vorn
