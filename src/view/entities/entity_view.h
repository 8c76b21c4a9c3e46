// What shows one entity: it takes a model for it, drives the model's view components, and gives the
// model back when the entity is removed. The world view makes and pools them.
#pragma once

#include <vector>

#include "engine/scene/scene_object.h"
#include "records/forward.h"
#include "view/entities/model.h"
#include "view/entities/view_component.h"

namespace vorn {

class WorldView;

class EntityView : public Component {
 public:
  // For an entity that is already removed the view is released at once.
  void SetEntity(TileEntity& entity, WorldView& worldView);
  TileEntity* Entity() const { return entity_; }  // null once it is released

  // Ends the binding, and gives back the model and the view itself. It happens at the entity's
  // removal if all view components are Removable, and in any case before the world is left.
  void Release();

  template <class T>
  T* FindViewComponent() const {
    for (ViewComponent* component : viewComponents_) {
      if (T* found = dynamic_cast<T*>(component)) return found;
    }
    return nullptr;
  }
  // What carries the view components: the model or, without one, the view's own object.
  SceneObject& ModelObject() const { return model_ ? model_->Object() : Object(); }
  // In whose look a projectile comes: that of the troop that fired it, else the owner's.
  const config::FactionConfig* GetFaction() const;

 private:
  void OnFrame() override;
  void OnDestroyed() override { Cleanup(); }

  void TakeModel();
  void PopulateModel(SceneObject& model) const;
  void BindViewComponents();
  template <class Visit>
  void ForEachViewComponent(Visit visit);
  void HandleKilled();
  void HandleRemoved();
  void Cleanup();

  TileEntity* entity_ = nullptr;
  Handle<WorldView> worldView_;
  Handle<Model> model_;
  std::vector<Handle<ViewComponent>> viewComponents_;
  Subscription onKilled_, onRemoved_;
};

}  // namespace vorn
