/*
 * Reports a running battle to the host, first its start with the attacker's squad and then the
 * inputs of each call that holds any worth sending. Both reports pass through ShouldReport(), so
 * that the inputs replayed during a restore aren't reported anew.
 */
#include "sim/battle/inputs/audit_input_recorder.h"

#include "sim/battle/battle_director.h"
#include "sim/battle/setups/results/building_health.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/battle/world_attacker_state.h"
#include "sim/host/battle_host.h"
#include "sim/host/world_host.h"
#include "sim/world/tile_world.h"

namespace vorn {
namespace {

bool ShouldSendInput(const model::PlayerInputTO& input) {
  using Type = model::PlayerInputTO::Type;
  return input.type != Type::Ended && input.type != Type::Camera;
}

}  // namespace

void AuditInputRecorder::SetWorld(TileWorld& world) {
  TileWorldComponent::SetWorld(world);
  onStageChanged_ = world.BattleDirector()->stageChanged.Subscribe([this](BattleDirectorStage) {
    // The event's own value is ignored, as ShouldReport() asks the director for its stage. A
    // resumed battle skips only this report, not those of its inputs.
    if (ShouldReport() && !isResumed_) ReportStart();
  });
}

bool AuditInputRecorder::ShouldReport() const {
  const BattleDirector& director = *World().BattleDirector();
  return !battleId_.empty() && !director.isRestoring &&
         director.Stage() == BattleDirectorStage::Started;
}

void AuditInputRecorder::ReportStart() {
  model::BattleReplayTO squad;
  World().AttackerState()->PopulateToSetupTo(squad);
  World().Host().Battle().RecordOngoingBattleStart(battleId_, World().Setup().GetBattleType(),
                                                   squad);
}

void AuditInputRecorder::InputsPostApply(InputList inputs) {
  if (!ShouldReport()) return;
  OngoingBattleInput report;
  for (const model::PlayerInputTO* input : inputs) {
    if (ShouldSendInput(*input)) report.inputs.push_back(*input);
  }
  // A list of nothing but camera moves ends here, before the buildings of a raid are gone through.
  if (report.inputs.empty()) return;

  report.battleId = battleId_;
  report.battleType = World().Setup().GetBattleType();
  if (World().Setup().IsRaid()) {
    report.buildingHealth = PopulateBuildingHealthFromWorld(World());
    report.outpostPops = PopulateOutpostPopsFromWorld(World());
  }
  World().Host().Battle().RecordOngoingBattleInput(report);
}

}  // namespace vorn
