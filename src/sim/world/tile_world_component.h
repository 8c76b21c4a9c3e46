// One part of a world, such as its grid, its entities or the referee of its battle.
#pragma once

namespace vorn {

class TileWorld;

class TileWorldComponent {
 public:
  TileWorldComponent() = default;
  TileWorldComponent(const TileWorldComponent&) = delete;
  TileWorldComponent& operator=(const TileWorldComponent&) = delete;
  // A world ends as a whole: no destructor may call another component or an entity.
  virtual ~TileWorldComponent() = default;

  TileWorld& World() const { return *world_; }

  // When it is added; only the components before it are there yet. Overrides call this one first.
  virtual void SetWorld(TileWorld& world);
  // All components and the entities of the layout are there.
  virtual void InitialEntitiesPopulated() {}
  virtual void Tick(float /*deltaTime*/) {}

  // The world comes onto the screen, or leaves it.
  virtual void OnPromotedToPrimaryWorld() {}
  virtual void OnDemotedFromPrimaryWorld() {}

 private:
  TileWorld* world_ = nullptr;
};

}  // namespace vorn
