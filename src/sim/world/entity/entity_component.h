// One aspect of an entity, such as its health, its way of moving or its work. Components find each
// other through their entity. One that was removed stays allocated until the world ends.
#pragma once

#include <cstdint>

#include "sim/world/entity/tile_entity.h"

namespace vorn {

enum class EntityStatusBusyReason : uint8_t { NotBusy, Undefined, Stunned, Hacked };

class EntityComponent {
 public:
  EntityComponent() = default;
  EntityComponent(const EntityComponent&) = delete;
  EntityComponent& operator=(const EntityComponent&) = delete;
  // A world ends as a whole: no destructor may call another component or an entity.
  virtual ~EntityComponent() = default;

  // It is added to an entity in a world, or its entity joins one; again whenever it is added anew.
  // Overrides call this one first. Before that, none of the short cuts below may be used.
  virtual void SetParent(TileEntity& parent);
  bool HasEntity() const { return entity_ != nullptr; }
  virtual void Tick(float /*deltaTime*/) {}
  // It leaves the entity's list, or the entity leaves the world.
  virtual void OnRemoved() {}

  virtual void PopulateFromLayoutTO(const config::LayoutEntity&) {}
  virtual void PopulateToLayoutTO(config::LayoutEntity&) const {}

  // What it means when this component holds a lock on the status.
  virtual bool BlockTechniqueDeploy() const { return true; }
  virtual EntityStatusBusyReason BusyReason() const { return EntityStatusBusyReason::Undefined; }
  virtual EntityStatusBusyReason UserAbilityBusyReason() const {
    return EntityStatusBusyReason::Undefined;
  }

  // ---- Short cuts ----
  TileEntity& Entity() const { return *entity_; }
  TileWorld& World() const { return entity_->World(); }
  TileMap& Tiles() const { return World().Tiles(); }
  EntityOwner& Owner() const { return entity_->Owner(); }
  EntityPosition& Position() const { return entity_->Position(); }
  EntityStatus& Status() const { return entity_->Status(); }
  EntityEffects& Effects() const { return entity_->Effects(); }
  EntityAbilities& Abilities() const { return entity_->Abilities(); }
  EntityNavigation* Navigation() const { return entity_->Navigation(); }
  const Vector3& CenterPosition() const { return entity_->CenterPosition(); }
  TileTask& StartTask(TickRoutine routine) const;

 protected:
  // Most of a base stands still. A component whose Tick would do nothing at all says so, and says
  // so again when that ends; an entity with none that tick costs next to nothing.
  void SetTicking(bool ticking) {
    if (listedIn_) listedIn_->tickingComponents_ += int32_t{ticking} - int32_t{ticking_};
    ticking_ = ticking;
  }

 private:
  friend TileEntity;

  TileEntity* entity_ = nullptr;
  TileEntity* listedIn_ = nullptr;
  bool ticking_ = true;
};

void WriteText(CharArray& out, const EntityComponent& component);  // "[RobotNav scout-1:17] "

}  // namespace vorn
