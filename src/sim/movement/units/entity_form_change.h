// Changes a troop or a combiner between robot and vehicle: it tells the view, holds the entity
// still for as long as that takes, and gives it the vehicle's effects. It doesn't remember the
// form.
#pragma once

#include "sim/world/entity/entity_component.h"

namespace vorn {

class EntityEffect;

struct FormChange {
  const config::FormChangeTemplate* changeTemplate = nullptr;
  config::TransformedFormType fromForm = {};
  config::TransformedFormType toForm = {};
  bool forTechnique = false;
  bool forEntrance = false;
};

class EntityFormChange : public EntityComponent {
 public:
  EntityFormChange() { SetTicking(false); }
  void Tick(float deltaTime) override;
  void OnRemoved() override { removed_ = true; }

  bool CanChangeForm() const;
  // Nothing unless it can. A change that is still running is replaced.
  void ChangeForm(const config::FormChangeTemplate* changeTemplate,
                  config::TransformedFormType fromForm, config::TransformedFormType toForm,
                  bool forTechnique, bool forEntrance);
  bool ChangingForm() const { return formChangeTimer_ > 0; }

  // With the seconds that the animation takes. Silent once the entity has left the world.
  Event<const FormChange&, float> changedForm;

 private:
  void UpdatePause();
  void ReplaceEffects(const FormChange& change);

  float formChangeTimer_ = 0;  // [s]
  bool removed_ = false;
  SmallVector<EntityEffect*, 2> effects_;
};

// How a combiner changes in battle; null for any other entity, and for one that doesn't.
const config::FormChangeTemplate* GetBattleFormChange(const TileEntity& entity);

}  // namespace vorn
