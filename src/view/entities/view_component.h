// The view of one aspect of an entity: a troop's forms, a building's states, its health bar. It
// sits on the root of a model, and a pooled model serves one entity after another: OnInit sets up
// all that belongs to one binding, OnRelease takes it down. A view only reads the simulation.
#pragma once

#include <utility>
#include <vector>

#include "engine/scene/component.h"

namespace vorn {

class EntityView;
class TileEntity;

class ViewComponent : public Component {
 public:
  // From before OnInit until after OnRelease. The engine's own callbacks come outside that too.
  bool IsBound() const { return entity_ != nullptr; }
  // Both throw unless it is bound.
  TileEntity& Entity() const;
  EntityView& View() const;

  // One that says no keeps the view alive after the entity's removal, and owes it a Release.
  virtual bool Removable() const { return true; }

 protected:
  // Subscribes until the release.
  template <class... Args, class Handler>
  void ListenWhileBound(Event<Args...>& event, Handler handler) {
    whileBound_.push_back(event.Subscribe([this, handler = std::move(handler)](Args... args) {
      if (!IsDestroyed()) handler(args...);
    }));
  }

  // ---- From its entity view, in the order of the components. All of them are bound before the
  // first OnInit ----
  virtual void OnInit() {}
  virtual void OnUpdate() {}   // each frame while it is active and enabled
  virtual void OnKilled() {}   // inside the world's tick
  virtual void OnRelease() {}  // once for each OnInit; the entity and its world are still there

 private:
  friend EntityView;

  TileEntity* entity_ = nullptr;
  EntityView* view_ = nullptr;
  std::vector<Subscription> whileBound_;
};

}  // namespace vorn
