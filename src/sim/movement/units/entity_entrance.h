// How a deployed unit comes into the battle: a troop drives in as a vehicle and only then takes up
// its own navigation; a combiner just takes its main form.
#pragma once

#include <optional>

#include "foundation/math/vector2.h"
#include "sim/world/entity/entity_component.h"

namespace vorn {

class EntranceNavigation;

class EntityEntrance : public EntityComponent {
 public:
  EntityEntrance() { SetTicking(false); }
  void Tick(float deltaTime) override;

  // Towards that point, from the entity's next tick on.
  void StartEntrance(float x, float y);
  // Begins the queued entrance now: a preview does so to learn its path.
  void DoStartEntrance();
  bool IsEntering() const { return queuedStartEntrance_ || entranceNavigation_; }
  EntranceNavigation* RunningEntrance() const { return entranceNavigation_; }  // or null

 private:
  void EndEntrance();
  void ChangeForm(bool toAlt);

  std::optional<Vector2> queuedStartEntrance_;
  EntranceNavigation* entranceNavigation_ = nullptr;
  EntityNavigation* prevNavigation_ = nullptr;
  bool couldAutoCast_ = false;
};

class EntityEntranceCombiner : public EntityComponent {
 public:
  EntityEntranceCombiner() { SetTicking(false); }
  void Tick(float deltaTime) override;

  void StartEntrance();  // it changes in its next tick
  bool IsEntering() const { return triggerEntrance_; }
  void CompleteEntrance() { ChangeForm(false); }
  void ChangeForm(bool toAlt);

 private:
  bool triggerEntrance_ = false;
};

}  // namespace vorn
