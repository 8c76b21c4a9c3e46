// Turns what happens in a world into scripted reactions, and keeps the numbers by which its scripts
// remember things. A trigger stays after it has fired.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/collections/event.h"
#include "model/requirements/requirement_world.h"
#include "records/config/event.h"
#include "sim/world/tile_world_component.h"

namespace vorn {

class EntitySelectable;
class TileEntity;

class WorldTriggers : public TileWorldComponent, public RequirementWorld {
 public:
  static constexpr float TICK_TRIGGER_INTERVAL = 5;  // [s]

  // Installs the setup's triggers.
  void SetWorld(TileWorld& world) override;
  void Tick(float deltaTime) override;
  // The shown world answers the requirements that no world asks.
  void OnPromotedToPrimaryWorld() override;
  void OnDemotedFromPrimaryWorld() override;

  // ---- Triggers, which fire in the order in which they were added ----
  using Action = std::function<void(const config::WorldEvent& matched)>;
  enum class TriggerId : uint32_t {};
  TriggerId AddTrigger(Action action, std::span<const veskel::Box<config::WorldEvent>> events);
  void RemoveTrigger(TriggerId id);
  void ClearTriggers() { triggers_.clear(); }

  // ---- What happens ----
  void TriggerGameEvent(config::WorldGameEventType type);
  // Spells are boosts and techniques. What the player does is not `inModel`.
  void TriggerDeployEvent(bool isSpell, std::string_view id, bool inModel);
  void TriggerSelectedEvent(const EntitySelectable* selectable);
  void TriggerDefensiveSpawnedEvent(const TileEntity* entity);
  void TriggerBackFromBattleEvent(bool won);
  void TriggerBuildingCompleteEvent();
  void OnContextEvaluated();
  Event<std::string_view> entityDeployed;  // the id, before any trigger fires

  // ---- Variables ----
  float GetVariable(std::string_view key) const override;
  void WorldVariableAction(const config::WorldVariableAction& action);

  // ---- What else requirements ask ----
  std::optional<int32_t> AttackerMana() const override;
  std::optional<int32_t> TroopCount(bool ofAttacker) const override;
  int32_t CountBuildings(const config::BuildingSelector& selector) const override;

 private:
  struct Trigger {
    TriggerId id;
    Action action;
    std::vector<veskel::Box<config::WorldEvent>> events;
  };

  template <class Kind, class Matches>
  void RunMatching(Matches matches);
  template <class Kind>
  void RunAll();
  void TriggerEntityEvent(config::EntityEventType type, const TileEntity& entity);
  void TryTrigger(size_t index);
  bool RequirementsHold(const config::WorldTrigger& trigger) const;
  void AnnounceStart();
  void ListenForKills();

  std::vector<const Trigger*> triggers_;  // the world's: one may remove itself while it fires
  uint32_t triggersAdded_ = 0;
  std::map<std::string, float, std::less<>> variables_;
  float timeLeftForTickTrigger_ = TICK_TRIGGER_INTERVAL;
  bool initTriggered_ = false;
  std::vector<Subscription> onKilled_;
};

}  // namespace vorn
