// The referee of a battle: it keeps the stage and the clock, counts the destruction and says who
// won. It ends a battle by adding an input, so that the end is recorded like all that a player
// does.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "foundation/collections/event.h"
#include "foundation/time/date_time.h"
#include "model/profile/stored_resources.h"
#include "records/config/event.h"
#include "sim/battle/staged_destruction.h"
#include "sim/world/tile_world_component.h"

namespace vorn {

class EntityOwner;
class TileEntity;
struct WorldPlayerInfo;

using BattleDirectorStage = config::BattleDirectorStage;

enum class BattleSaveState : uint8_t { None, Saving, Saved };

class BattleDirector : public TileWorldComponent {
 public:
  // Without a length the battle lasts as long as the config says.
  explicit BattleDirector(float secondsGiven = 0) : timeGiven_(secondsGiven) {}

  void SetWorld(TileWorld& world) override;  // throws for one without two players
  void Tick(float deltaTime) override;
  void OnPromotedToPrimaryWorld() override;
  void OnDemotedFromPrimaryWorld() override;

  // ---- The stage ----
  BattleDirectorStage Stage() const { return stage_; }
  // Its first input starts a battle, unless that is a look around; so may a script.
  void DebugStart();
  // Both take effect with the next inputs.
  void Retreat();
  void SendEndInput();
  // Finishes the battle now and pauses its world.
  void OnEndedInput();

  // None of the three is raised again once the battle has ended, which may be in its first tick:
  // whoever listens later asks Stage(), too.
  Event<BattleDirectorStage> stageChanged;
  Event<> onRetreat;
  Event<> onCastleDestroyed;

  // ---- The rules, which scripts may change ----
  bool loseIfNoTroops = false;  // worked out anew whenever an attacking troop arrives
  bool winFromCastleDestroy = true;

  // ---- The clock ----
  float TimeSinceStart() const { return timeSinceStart_; }  // [s]
  float TimeRemaining() const;                              // [s], within the hard limit
  // A battle without a result screen is left to its script to end.
  bool ShouldCareAboutTime() const;
  bool FinishImminent() const { return timeSincePotentialFinish_ > 0; }
  float TimeSincePotentialFinish() const { return timeSincePotentialFinish_; }  // [s]
  DateTime ServerTimeFinished() const { return serverTimeFinished_; }  // kMinDateTime until then

  // By the server's clock, which doesn't wait for the battle to start. It doesn't cut short what a
  // battle that is being restored did in time.
  void SetRealtimeMaximumTimeLimit(DateTime timeWhenFinished) {
    hardBattleFinishTime_ = timeWhenFinished;
  }
  bool HasHardTimeLimit() const { return !isRestoring && hardBattleFinishTime_ != kMinDateTime; }
  TimeSpan TimeUntilHardLimit() const;
  bool IsHardLimitEngaged() const;  // whether it comes before the battle's own time is up

  // ---- The outcome ----
  bool attackerWon = false;
  bool UserRetreated() const { return userRetreated_; }
  bool UserOnAttack() const;
  bool UserOnDefense() const;
  bool UserWon() const { return attackerWon ? UserOnAttack() : UserOnDefense(); }
  // Null until the battle is finished.
  EntityOwner* GetWinnerEntityOwner() const;
  EntityOwner* GetLoserEntityOwner() const;
  bool DidUserOrAllyWin() const;

  // Each building counts as much as its mana.
  int64_t DestructionAvailable() const { return destructionAvailable_; }
  int64_t DestructionDone() const { return destructionDone_; }
  int32_t GetDestructionDonePercent() const;
  // What the castle's fall is yet to bring down, the next one last.
  std::span<TileEntity* const> EntitiesStagedForDestruction() const {
    return stagedDestruction_.Entities();
  }
  const StoredResources& StolenResources() const { return stolenResources_; }
  auto& StolenResourcesChanged() { return stolenResources_.changed; }
  // Before the end, those of a win. `running`: none unless their event ran when the battle ended.
  int32_t GetEventPointsOrPotentialEventPoints(bool running) const;

  // ---- The attacker's troops ----
  bool HasDeployedTroops() const { return !deployedTroops_.empty(); }
  bool AreAllTroopsDeployed() const { return allTroopsDeployed_; }
  void RecalculateHasDeployedAll();  // after the squad was changed
  // Null unless the camera can follow it.
  TileEntity* GetDeployedTroop(const config::TroopTemplate* troop) const;
  TileEntity* GetDeployedCombiner(const config::CombinerLevelTemplate* combiner) const;

  // The classes that a script lets the player deploy; empty for all.
  const std::vector<std::string>& DeployableClassIds() const { return deployableClassIds_; }
  void SetClassList(std::vector<std::string> classIds);
  Event<> onDeployableClassIdsSet;

  // ---- Kept here for the client ----
  bool isRestoring = false;  // an interrupted battle is racing through its recorded inputs
  BattleSaveState saveState = BattleSaveState::None;
  int32_t selectedSquadPower = 0;  // the user's, when the world was built
  int32_t maxSquadPower = 0;
  void DraggingSpellChange(bool draggingSpell);
  bool IsDraggingSpell() const;

 private:
  void Listen();
  void SetStage(BattleDirectorStage targetStage);
  void OnStarted();
  void OnFinished();
  void AddEndInput();

  void TickNotStarted();
  void TickStarted(float deltaTime);
  void TickEnded();
  void AdvanceClock(float deltaTime);
  float OwnTimeRemaining() const { return timeGiven_ - timeSinceStart_; }
  void RecordTimeInLog();
  bool MayFinish() const;
  bool IsCastleDown() const;
  // The attacker's combiner, which he has paid for, or the troops that have made way for it.
  bool IsAnybodyToCome() const;

  void DefensiveEntityAdded(const TileEntity& entity);
  void DefensiveEntityRemoved(const TileEntity& entity);
  void OffensiveEntityAdded(TileEntity& entity);
  void WinByCastle(const TileEntity& castle);
  bool HasTroopsInShuttle() const;
  bool IsUserAgainst(const WorldPlayerInfo& player, const WorldPlayerInfo& opponent) const;

  BattleDirectorStage stage_ = BattleDirectorStage::NotStarted;
  bool ended_ = false;  // and everybody has been told
  bool userRetreated_ = false;

  // All in seconds.
  float timeGiven_;
  float timeSinceStart_ = 0;
  float timeSincePotentialFinish_ = 0;
  int32_t lastRecordedSeconds_ = 0;
  DateTime serverTimeFinished_ = kMinDateTime;
  DateTime hardBattleFinishTime_ = kMinDateTime;

  int64_t destructionAvailable_ = 0;
  int64_t destructionDone_ = 0;
  StagedDestruction stagedDestruction_;
  StoredResources stolenResources_;

  std::vector<TileEntity*> deployedTroops_;
  TileEntity* deployedCombiner_ = nullptr;
  bool allTroopsDeployed_ = false;
  std::vector<std::string> deployableClassIds_;

  std::optional<config::InBattleContext> context_;  // while the world is on the screen
  std::vector<Subscription> subscriptions_;
};

}  // namespace vorn
