/*
 * Runs a replay for the screen and judges it at its end. Once the view has loaded, the camera goes
 * where the recording first had it, or else to a spot worked out from the first landing and the
 * castle. When the battle has run its full course, its destruction and debug log are compared with
 * those of the stored result, and a difference is logged as an error with both reports.
 */
#include "sim/battle/setups/replays/replay_world_session.h"

#include <fmt/format.h>

#include <algorithm>

#include "foundation/collections/lists.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/setups/replays/replay_world_setup.h"
#include "sim/battle/setups/results/battle_result.h"
#include "sim/host/world_presenter.h"
#include "sim/world/entity/tile_entity.h"
#include "sim/world/tile_world.h"
#include "sim/world/world_entities.h"

namespace vorn {
namespace {

constexpr int32_t kReplayOutOfSync = 52;

}  // namespace

bool ReplayWorldSession::RecordDeterminismLogs() const {
  return World().Settings().headless;
}

TickRoutine ReplayWorldSession::OnBeforeWorldViewLoaded() {
  Presenter().RemoveChatSideBar();
  co_return;
}

TickRoutine ReplayWorldSession::OnAfterWorldViewLoaded() {
  Presenter().ShowReplayHud(World());
  if (const model::PlayerInputCameraTO* first = TypedSetup().FindFirstCamera()) {
    Presenter().PlaceCamera({first->x, first->y}, first->fov);
  } else {
    // Recordings without a camera input have no view to restore, so one is derived from the
    // battle.
    LookAtLanding();
  }
  if (TypedSetup().recordScreen) Presenter().StartScreenRecording();
  co_return;
}

// With the castle near the middle, and the first troop on its way there, clear of the HUD.
void ReplayWorldSession::LookAtLanding() {
  constexpr float kHeight = 70;  // above that of the fight, even on a 4:3 screen: the view moves in
  constexpr float kTowardsCastle = 0.8f;
  constexpr float kFarthestInFront = 14;  // [tiles] beyond that the HUD covers the ground
  // This is the first deployment in the order of the list, and it gives the shore from which the
  // camera's path is measured.
  const model::PlayerInputTO* landing =
      Find(TypedSetup().Replay().inputs, [](const auto& input) { return input.deployTroop; });
  const TileEntity* castle = World().Entities().FindCastle();
  // Without a landing or a castle there is no line to place the camera on, and it stays where it
  // is.
  if (!landing || !castle) return;
  const Vector2 shore{landing->deployTroop->x, landing->deployTroop->y};
  const Vector2 middle = ToVector2(castle->CenterPosition());
  const Vector2 way = middle - shore;
  const bool landsInFront = way.y > way.x;
  // In front, the camera goes at most 14 tiles from the shore. With the castle 20 tiles away the
  // share is min(0.8, 14 / 20) = 0.7, which is 14 tiles; at 10 tiles it is min(0.8, 1.4) = 0.8,
  // which is 8 tiles. The limit takes hold beyond 17.5 tiles.
  const float share =
      landsInFront ? std::min(kTowardsCastle, kFarthestInFront / Magnitude(way)) : kTowardsCastle;
  Presenter().PlaceCamera(shore + way * share, kHeight);
}

void ReplayWorldSession::ShowPostBattleScreen() {
  WorldSession::ShowPostBattleScreen();
  Presenter().StopScreenRecording();
}

void ReplayWorldSession::OnEndOfSession() {
  const BattleDirector& director = *World().BattleDirector();
  // A replay that was left early can show less destruction than its source without being out of
  // sync, so only a finished one is compared.
  if (director.Stage() == BattleDirectorStage::Finished && !director.UserRetreated()) {
    CompareWithSource();
  }
  // This also ends the recording of a session that never came to the post-battle screen.
  Presenter().StopScreenRecording();
  LeaveBy(TypedSetup().endedReplayOverride);
}

void ReplayWorldSession::CompareWithSource() const {
  const model::BattleResultTO& source = TypedSetup().Result();
  // Counted by the rules of this world, which come from the same stored result, so that both
  // numbers mean the same thing.
  const int32_t destruction = GetDestructionForResult(World());
  // An empty log on either side counts as agreement, and then the destruction alone decides.
  // Otherwise the parts that may differ from run to run are stripped from both before they are
  // compared.
  const bool logsAgree =
      source.debugInfo.empty() || GetDebugLog().empty() ||
      StripNonDeterministicLog(source.debugInfo) == StripNonDeterministicLog(GetDebugLog());
  if (destruction != source.destruction || !logsAgree) {
    Logger::Error(kReplayOutOfSync, DescribeMismatch(destruction));
  } else if (source.debugInfo.empty()) {
    Logger::InfoCh(
        LogChannels::TileWorld,
        "There was no debug info in source, so we are not too sure if replay exactly matched.");
  } else {
    Logger::InfoCh(LogChannels::TileWorld, "Replay matched up to source! WELL DONE!");
  }
}

std::string ReplayWorldSession::DescribeMismatch(int32_t destruction) const {
  const model::BattleResultTO& source = TypedSetup().Result();
  std::string report = fmt::format(
      "Battle replay out of sync: destruction in replay {} vs  {} from original.\nbattleId {}",
      destruction, source.destruction, source.battleId);
  // The ids are added only where the source has them, so their presence tells a war or a campaign
  // battle apart from others.
  if (!source.contestNodeId.empty()) report += ", contestNodeId " + source.contestNodeId;
  if (!source.campaignId.empty()) report += ", campaignId " + source.campaignId;
  report += fmt::format("\nCanHaveUpgradingState {}\nREPLAY REPORT:\n{}\nSOURCE REPORT:\n{}",
                        World().Rules().canHaveUpgradingState ? "True" : "False", GetDebugLog(),
                        source.debugInfo);
  if (!source.defenderPerkIds.empty()) {
    report += fmt::format("\ndefenderPerkIds {}", fmt::join(source.defenderPerkIds, ", "));
  }
  if (!source.attackerPerkIds.empty()) {
    report += fmt::format("\nattackerPerkIds {}", fmt::join(source.attackerPerkIds, ", "));
  }
  return report;
}

}  // namespace vorn
