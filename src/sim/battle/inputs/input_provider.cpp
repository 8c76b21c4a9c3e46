/*
 * Turns what the player does into input records and, once a tick, has the due ones carried out. A
 * deployment or technique is announced to the triggers first, then filled in through Aim and
 * passed to Add, which gives the record to the world and a reference to the subclass's AddInput.
 * Tick asks the subclass for the due inputs through GetInputs and sends them to the processor one
 * by one, between two calls to the recorders.
 */
#include "sim/battle/inputs/input_provider.h"

#include "records/config/combat.h"
#include "records/config/entity.h"
#include "records/net/model.h"
#include "sim/battle/inputs/input_processor.h"
#include "sim/battle/inputs/input_recorder.h"
#include "sim/battle/triggers/world_triggers.h"
#include "sim/world/tile_world.h"

namespace vorn {
namespace {

using model::PlayerInputTO;
using Type = PlayerInputTO::Type;

// An input of that type that points at (x, y), and its record of details.
template <class Detail, class Number>
Detail& Aim(PlayerInputTO& input, Type type, veskel::Box<Detail> PlayerInputTO::*field, Number x,
            Number y) {
  // Nothing here ties the type to the field, so each caller has to name a matching pair.
  input.type = type;
  Detail& detail = (input.*field).Ensure();
  detail.x = x;
  detail.y = y;
  return detail;
}

}  // namespace

void InputProvider::Tick(float) {
  TileWorld& world = World();
  const InputList inputs = GetInputs(world.TickNumber());
  if (inputs.empty()) return;
  // The recorders get the whole batch before the first input is processed, so an input is kept
  // even if the processor then drops it.
  world.ForEachComponent<BaseInputRecorder>([&](auto& each) { each.InputsPreApply(inputs); });
  for (const PlayerInputTO* input : inputs) world.InputProcessor().Process(*input);
  world.ForEachComponent<BaseInputRecorder>([&](auto& each) { each.InputsPostApply(inputs); });
}

void InputProvider::AddTroopDeploy(float x, float y, const config::TroopTemplate& troop,
                                   int32_t techniqueLevel) {
  World().Triggers().TriggerDeployEvent(false, troop.id, false);
  PlayerInputTO input;
  // `deploy` refers into `input`, so its fields have to be set before the record is moved into
  // Add.
  auto& deploy = Aim(input, Type::DeployTroop, &PlayerInputTO::deployTroop, x, y);
  deploy.troopId = troop.id;
  deploy.techniqueLevel = techniqueLevel;
  Add(std::move(input));
}

void InputProvider::AddCombinerDeploy(float x, float y,
                                      const config::CombinerLevelTemplate& combiner) {
  World().Triggers().TriggerDeployEvent(false, combiner.id, false);
  PlayerInputTO input;
  Aim(input, Type::DeployCombiner, &PlayerInputTO::deployCombiner, x, y).combinerId = combiner.id;
  Add(std::move(input));
}

void InputProvider::AddBoostDeploy(int32_t x, int32_t y, const config::BattleBoost& boost) {
  World().Triggers().TriggerDeployEvent(true, boost.id, false);
  PlayerInputTO input;
  Aim(input, Type::DeployBoost, &PlayerInputTO::deployBoost, x, y).boostId = boost.id;
  Add(std::move(input));
}

void InputProvider::AddTechnique(std::string_view troopId, float x, float y,
                                 std::string_view techniqueId) {
  World().Triggers().TriggerDeployEvent(true, troopId, false);
  PlayerInputTO input;
  auto& technique = Aim(input, Type::UnitTechnique, &PlayerInputTO::unitTechnique, x, y);
  technique.troopId = troopId;
  technique.techniqueId = techniqueId;
  Add(std::move(input));
}

void InputProvider::AddCombinerTechnique(std::string_view combinerId, float x, float y,
                                         std::string_view techniqueId) {
  World().Triggers().TriggerDeployEvent(true, combinerId, false);
  PlayerInputTO input;
  auto& technique = Aim(input, Type::CombinerTechnique, &PlayerInputTO::combinerTechnique, x, y);
  technique.combinerLevelTemplateId = combinerId;
  technique.techniqueId = techniqueId;
  Add(std::move(input));
}

void InputProvider::AddBattleEnded() {
  PlayerInputTO input;
  input.type = Type::Ended;
  Add(std::move(input));
}

// The caller fills in the whole record, its type included. Later writes through the returned
// reference reach the recording because the world owns the record and InputRecorder holds a
// pointer to it, copying it only when the replay is written.
PlayerInputTO& InputProvider::TrackCamera(PlayerInputTO tracking) {
  return Add(std::move(tracking));
}

PlayerInputTO& InputProvider::Add(PlayerInputTO input) {
  PlayerInputTO& kept = World().New<PlayerInputTO>(std::move(input));
  AddInput(kept);
  return kept;
}

}  // namespace vorn
