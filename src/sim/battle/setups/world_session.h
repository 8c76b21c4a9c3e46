// The first component of every world, and its tie to the game around it: what happens when the
// world comes onto the screen, ends and is left. It also keeps the world's determinism log.
#pragma once

#include <fmt/core.h>

#include <functional>
#include <string>
#include <string_view>
#include <utility>

#include "sim/world/determinism_log.h"
#include "sim/world/tile_task.h"
#include "sim/world/tile_world_component.h"

namespace vorn {

class WorldPresenter;

class WorldSession : public TileWorldComponent {
 public:
  // ---- On the screen, in this order. The caller steps each routine frame by frame ----
  virtual TickRoutine OnBeforeWorldViewLoaded();
  virtual TickRoutine OnAfterWorldViewLoaded();
  virtual TickRoutine OnWorldViewArrival();  // the loading curtain is up
  virtual void ShowPostBattleScreen();
  virtual void OnEndOfSession();  // the player leaves for the next scene
  virtual TickRoutine OnWorldViewDeparture();

  // ---- The determinism log ----
  virtual bool RecordDeterminismLogs() const { return false; }

  // A decisive event, stamped with the tick, the draws and the ids so far. Only from within the
  // world's engine. Fractions go in as LogNumber.
  template <class... Args>
  void RecordLog(fmt::format_string<Args...> format, Args&&... args) {
    if (TakesRecords()) DoRecordLog(fmt::format(format, std::forward<Args>(args)...));
  }
  // Something from outside the simulation, which is left out when two logs are compared.
  void RecordInteractionLog(std::string_view text);
  DeterminismLog& Log() { return log_; }
  const std::string& GetDebugLog() const { return log_.Text(); }

 protected:
  WorldPresenter& Presenter() const;
  // Ends the session that way or, for an empty one, as usual.
  void LeaveBy(std::function<void()> exit);

 private:
  bool TakesRecords() const;
  void DoRecordLog(std::string_view record);

  DeterminismLog log_;
  int interactionLogCount_ = 0;
};

// The base of a session that knows which kind of setup made it.
template <class Setup>
class WorldSessionTyped : public WorldSession {
 public:
  explicit WorldSessionTyped(const Setup& setup) : setup_(setup) {}
  const Setup& TypedSetup() const { return setup_; }

 private:
  const Setup& setup_;
};

}  // namespace vorn
