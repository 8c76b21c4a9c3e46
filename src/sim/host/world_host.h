// What a world needs of the program around it. The client fills it in; as it stands it serves a
// headless program: the rules apply, nothing is shown or sent. It outlives its worlds, and like
// them belongs to one thread.
#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>

#include "foundation/time/deadline.h"

namespace vorn {

class BattleHost;
class HomeActions;
class ModelContext;
class TileWorld;
class WorldPresenter;

class WorldHost {
 public:
  explicit WorldHost(ModelContext& context);
  ~WorldHost();
  WorldHost(const WorldHost&) = delete;
  WorldHost& operator=(const WorldHost&) = delete;

  // The config, the server's clock, the user if there is one, sounds and analytics.
  ModelContext& Context() const { return context_; }

  bool headless = true;
  // Whether new worlds tell the log of every step, hit and search: see TileWorld::Trace.
  bool trace = false;
  // A new world that would own more than this throws std::length_error, and is then of no use.
  size_t maxBytesOwned = SIZE_MAX;
  // Likewise one that is still being built or ticked after this throws DeadlinePassed.
  Deadline deadline;
  // The client's scaled clock [s], by which views move things between two ticks.
  std::function<float()> appTime = [] { return 0.0f; };
  std::function<float()> frameTime = [] { return 0.0f; };  // [s] of the frame that is being drawn
  // The world on the screen, if any. For requirements and screens; no rule of a world reads it.
  TileWorld* primary = nullptr;

  HomeActions& Home() const { return *home_; }
  void SetHome(std::unique_ptr<HomeActions> home);
  BattleHost& Battle() const { return *battle_; }
  void SetBattle(std::unique_ptr<BattleHost> battle);
  WorldPresenter& Presenter() const { return *presenter_; }
  void SetPresenter(std::unique_ptr<WorldPresenter> presenter);

 private:
  ModelContext& context_;
  std::unique_ptr<HomeActions> home_;
  std::unique_ptr<BattleHost> battle_;
  std::unique_ptr<WorldPresenter> presenter_;
};

}  // namespace vorn
