// The session's part in the determinism log: which records it takes, and their stamp.
#include <cstdlib>
#include <iterator>

#include "sim/battle/battle_director.h"
#include "sim/battle/setups/world_session.h"
#include "sim/world/factories/entity_factory.h"
#include "sim/world/tile_world.h"

namespace vorn {
namespace {

// Counts the texts from outside; the closing "#capped" line comes on top of it.
constexpr int MAX_INTERACTION_LOG_COUNT = 128;

}  // namespace

bool WorldSession::TakesRecords() const {
  // Within the engine, either the log or the trace is reason enough to format a record. Outside it
  // none is taken, and the error appears only when logs are wanted.
  if (World().WithinEngine()) return RecordDeterminismLogs() || World().Settings().trace;
  if (RecordDeterminismLogs()) {
    Logger::Error(51, "Trying to record log from outside TileWorld engine.");
  }
  return false;
}

void WorldSession::DoRecordLog(std::string_view record) {
  const TileWorld& world = World();
  // A record "hit" at tick 12, after 40 draws, with last id 7 and 35 percent destroyed, becomes
  // "hit @12 s40 i7 d35". Without a director the last part is missing.
  CharArray line;
  line.Write(record).Write(" @").WriteRaw(world.TickNumber());
  line.Write(" s").WriteRaw(world.RandomDrawCount());
  line.Write(" i").WriteRaw(world.Factory().GetLastUniqueIndex());
  if (const BattleDirector* director = world.BattleDirector()) {
    line.Write(" d").WriteRaw(director->GetDestructionDonePercent());
  }
  if (RecordDeterminismLogs()) {
    // The leading '#' alone decides which kind of line it becomes.
    record.starts_with('#') ? log_.AddInteractionLine(line.View()) : log_.AddLine(line.View());
  }
  if (world.Settings().trace) Logger::InfoCh(LogChannels::BattleValidator, line);
}

void WorldSession::RecordInteractionLog(std::string_view text) {
  if (interactionLogCount_ == MAX_INTERACTION_LOG_COUNT) return;
  // Goes past TakesRecords, since such texts may come from outside the engine.
  DoRecordLog(fmt::format("#{} w{}", text, std::abs(World().Factory().GetLastWeakIndex())));
  if (++interactionLogCount_ == MAX_INTERACTION_LOG_COUNT) DoRecordLog("#capped");
}

}  // namespace vorn
