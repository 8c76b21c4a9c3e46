// One simulated world: a home base, a battle, a replay or a visit. It is a list of components that
// advance together, 0.1 s at a time, and it owns everything that is made in it. One thread at a
// time may use it; worlds share nothing that changes.
#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string_view>
#include <utility>
#include <vector>

#include "foundation/collections/arena.h"
#include "foundation/collections/event.h"
#include "foundation/logging/logger.h"
#include "foundation/time/date_time.h"
#include "foundation/time/deadline.h"
#include "sim/battle/setups/battle_rules.h"
#include "sim/host/sim_settings.h"
#include "sim/world/entity/tag_table.h"
#include "sim/world/space/tile_position.h"
#include "sim/world/tile_random.h"
#include "sim/world/tile_world_component.h"

namespace vorn {

class AbilityCaster;
class BattleDirector;
class DeployabilityMap;
class EffectsFactory;
class EntityFactory;
class EntityOwner;
class InputProcessor;
class InputProvider;
class TileEntity;
class TileMap;
class TileWorldEntityDecollider;
class WorldAttackerState;
class WorldDeterminism;
class WorldDisplayBridge;
class WorldEntities;
class WorldEntityOwners;
class WorldInputs;
class WorldLineOfSightTracker;
class WorldSession;
class WorldSetup;
class WorldTasksRunner;
class WorldTriggers;

class TileWorld {
 public:
  // Builds the world and fills it with the setup's layout.
  explicit TileWorld(std::unique_ptr<WorldSetup> setup);
  ~TileWorld();
  TileWorld(const TileWorld&) = delete;
  TileWorld& operator=(const TileWorld&) = delete;

  // ---- Its end ----
  // Raised once, while all in it is still alive: whoever points into it lets go now.
  Event<> ending;
  // Raises that and takes the world off the screen. The destructor does it, unless an owner who
  // would be half gone by then has done it before.
  void End();

  // ---- What it was built from ----
  WorldSetup& Setup() const { return *setup_; }
  WorldHost& Host() const { return host_; }
  const BattleRules& Rules() const { return rules_; }
  const SimSettings& Settings() const { return settings_; }
  const GameData& Data() const { return settings_.env.data; }
  const GameFeatures& Tunables() const { return settings_.tunables; }
  bool IsFeatureEnabled(ClientFeatureType type) const {
    return settings_.clientFeatures.IsFeatureEnabled(type);
  }

  // ---- Time ----
  // One step; nothing while the world is paused.
  void Tick(float deltaTime);
  uint32_t TickNumber() const { return tickNumber_; }  // the ticks completed
  // Before the first tick, to begin part way into a recorded battle.
  void SetTickNumber(uint32_t tickNumber) { tickNumber_ = tickNumber; }
  float TickDeltaTime() const { return tickDeltaTime_; }  // [s] of this tick or the last
  DateTime ServerTimeAtTick() const { return serverTimeAtTick_; }
  float AppTimeAtTick() const { return appTimeAtTick_; }  // [s], for views
  // The server's clock as it is now, by which buildings work and produce.
  DateTime Now() const;
  // While it is being built or ticks. Only then does the determinism log take records.
  bool WithinEngine() const { return withinEngine_; }
  // For each round of a loop that a config can make long; see WorldHost::deadline.
  void CheckDeadline() const { deadline_.Check(); }

  // Whether a base still waits for the first input or, where a script sends them, for the first
  // troops. Nobody who was there from the start stirs after his first tick, so it doesn't matter
  // how long that takes.
  bool AwaitsAttack() const;

  bool Paused() const { return paused_; }
  void SetPaused(bool paused);
  bool PausedForDialog() const { return pausedForDialog_; }
  void SetPausedForDialog(bool paused);
  Event<bool> pauseChanged;  // whether either holds

  // ---- Components ----
  // Makes one and appends it. One that is added during a tick first ticks in the next.
  template <class T, class... Args>
  T& Add(Args&&... args) {
    T& component = New<T>(std::forward<Args>(args)...);
    NoteRole(component);
    Append(component);
    return component;
  }
  // Likewise, but it takes no role: a second input provider does not replace the first.
  template <class T, class... Args>
  T& AddWithoutHelpers(Args&&... args) {
    T& component = New<T>(std::forward<Args>(args)...);
    Append(component);
    return component;
  }
  const std::vector<TileWorldComponent*>& Components() const { return components_; }

  // Both search the list: for setting up, not for every tick.
  template <class T>
  T* FindComponent() const {
    for (TileWorldComponent* component : components_) {
      if (auto* found = dynamic_cast<T*>(component)) return found;
    }
    return nullptr;
  }
  template <class T, class Visit>
  void ForEachComponent(Visit visit) const {
    for (size_t i = 0, count = components_.size(); i < count; ++i) {
      if (auto* found = dynamic_cast<T*>(components_[i])) visit(*found);
    }
  }

  // Those of every world.
  vorn::WorldSession& WorldSession() const { return *session_; }
  WorldDeterminism& Determinism() const { return *determinism_; }
  EntityFactory& Factory() const { return *factory_; }
  TileMap& Tiles() const { return *tiles_; }
  WorldInputs& Inputs() const { return *inputs_; }
  AbilityCaster& AbilitiesCaster() const { return *abilitiesCaster_; }
  EffectsFactory& EffectsCaster() const { return *effectsCaster_; }
  WorldEntities& Entities() const { return *entities_; }
  WorldEntityOwners& Owners() const { return *owners_; }
  TileWorldEntityDecollider& Decollider() const { return *decollider_; }
  vorn::InputProcessor& InputProcessor() const { return *inputProcessor_; }
  WorldDisplayBridge& DisplayBridge() const { return *displayBridge_; }
  DeployabilityMap& DeployMap() const { return *deployMap_; }
  WorldTasksRunner& TaskRunner() const { return *taskRunner_; }
  WorldTriggers& Triggers() const { return *triggers_; }

  // Null in a peaceful world.
  WorldLineOfSightTracker* LineOfSightTracker() const { return lineOfSightTracker_; }
  WorldAttackerState* AttackerState() const { return attackerState_; }
  vorn::InputProvider* InputProvider() const { return inputProvider_; }
  vorn::BattleDirector* BattleDirector() const { return battleDirector_; }

  void OnPromotedToPrimaryWorld();
  void OnDemotedFromPrimaryWorld();

  // ---- What is made in it ----
  // The object lasts until the world ends, so a plain pointer to it never dangles.
  template <class T, class... Args>
  T& New(Args&&... args) {
    CheckDeadline();
    return arena_.New<T>(std::forward<Args>(args)...);
  }
  template <class T>
  std::span<T> NewArray(size_t count) {
    return arena_.NewArray<T>(count);
  }
  size_t BytesOwned() const { return arena_.BytesReserved(); }
  TagTable& Tags() { return tags_; }

  // ---- Chance ----
  // For all that must replay. `site`, a literal "Class::Method", names who draws next: the
  // determinism log tells by it where two runs of a battle parted.
  TileRandom& Random(std::string_view site) {
    drawSite_ = site;
    return random_;
  }
  uint32_t RandomDrawCount() const { return random_.DrawCount(); }
  // For ambience and looks.
  TileRandom& UnSyncedRandom() { return unSyncedRandom_; }

  // ---- The running commentary ----
  // A line on the channel "tileworld" for whoever follows a world step by step. It costs one test
  // while nobody does, so pass parts, not finished texts. Warnings and errors go to the Logger.
  template <class... Parts>
  void Trace(const Parts&... parts) const {
    if (settings_.trace) [[unlikely]]
      Logger::LogCh(LogChannels::TileWorld, parts...);
  }

  // ---- The two sides ----
  EntityOwner* DefensiveOwner() const;
  EntityOwner* OffensiveOwner() const;  // null where nobody attacks
  bool HasOffensiveOwner() const { return OffensiveOwner() != nullptr; }
  // The attacker's first troop or combiner of that template.
  TileEntity* GetOffensiveUnitById(std::string_view templateId) const;
  float GetBattleTimeModifier() const;

  // ---- Techniques, during which everybody else may be slowed ----
  bool MayDeployTechnique() const;
  bool IsTechniqueActive() const { return techniqueEntity_ != nullptr; }
  void EntityStartedTechnique(TileEntity& entity);
  void EntityEndedTechnique(const TileEntity& entity);
  void SetTickRateForAllEntitiesExcept(float tickRate, const TileEntity* entity);
  void ResetTickRateForAllEntities() { SetTickRateForAllEntitiesExcept(1, nullptr); }
  float EntityTickRate() const { return entityTickRate_; }

  // ---- Damage to the base ----
  // The castle loses a share of its health with every defence that falls.
  void DoDamageToStrongholdForDestroyedBuilding();
  // Shows at home what the last attack left of each building; they repair themselves.
  void NotifyBuildingsOfLastAttack(const model::BattleReplayTO& replay);

 private:
  friend WorldDeterminism;
  class EngineScope;

  void Append(TileWorldComponent& component);
  void NoteRole(TileWorldComponent&) {}
  void NoteRole(WorldAttackerState& state) { attackerState_ = &state; }
  void NoteRole(vorn::InputProvider& provider) { inputProvider_ = &provider; }
  void NoteRole(vorn::BattleDirector& director) { battleDirector_ = &director; }

  void AddFixedComponents();
  void TraceDraws();
  void RecordHeaderInLog();
  void RecordRaidablesInLog();
  void CalculateNumberOfBuildingsThatContributeToStrongholdDamage();
  void UpdatePreTickInfo(float deltaTime);

  const std::unique_ptr<WorldSetup> setup_;
  WorldHost& host_;
  const BattleRules rules_;
  const SimSettings settings_;
  mutable Deadline deadline_;
  TagTable tags_;
  Arena arena_;

  std::vector<TileWorldComponent*> components_;
  vorn::WorldSession* session_ = nullptr;
  WorldDeterminism* determinism_ = nullptr;
  EntityFactory* factory_ = nullptr;
  TileMap* tiles_ = nullptr;
  WorldInputs* inputs_ = nullptr;
  AbilityCaster* abilitiesCaster_ = nullptr;
  EffectsFactory* effectsCaster_ = nullptr;
  WorldEntities* entities_ = nullptr;
  WorldEntityOwners* owners_ = nullptr;
  TileWorldEntityDecollider* decollider_ = nullptr;
  vorn::InputProcessor* inputProcessor_ = nullptr;
  WorldDisplayBridge* displayBridge_ = nullptr;
  DeployabilityMap* deployMap_ = nullptr;
  WorldTasksRunner* taskRunner_ = nullptr;
  WorldTriggers* triggers_ = nullptr;
  WorldLineOfSightTracker* lineOfSightTracker_ = nullptr;
  WorldAttackerState* attackerState_ = nullptr;
  vorn::InputProvider* inputProvider_ = nullptr;
  vorn::BattleDirector* battleDirector_ = nullptr;

  TileRandom random_;
  TileRandom unSyncedRandom_;
  std::string_view drawSite_;

  uint32_t tickNumber_ = 0;
  float tickDeltaTime_ = 0;
  DateTime serverTimeAtTick_;
  float appTimeAtTick_ = 0;
  bool withinEngine_ = false;
  bool promoted_ = false;
  bool ended_ = false;
  bool paused_ = false;
  bool pausedForDialog_ = false;

  const TileEntity* techniqueEntity_ = nullptr;
  float entityTickRate_ = 1;
  float ratioDamageToStronghold_ = 0;
};

}  // namespace vorn
