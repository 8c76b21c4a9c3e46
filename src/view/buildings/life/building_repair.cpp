/*
 * Shows a mending effect on a building's model while its health is below full. Construction and
 * each health change test the health and begin the effect; the frame update then fades it and
 * takes it down. The sprites and particles gathered at the beginning are what the update writes
 * to, so both lists live and end with the effect.
 */
#include "view/buildings/life/building_repair.h"

#include "content/loading/load_into.h"
#include "engine/drawing/renderers/sprite_renderer.h"
#include "engine/particles/particles.h"
#include "engine/scene/scene.h"
#include "records/config/entity.h"
#include "records/config/view.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/entity/tile_entity.h"
#include "view/buildings/building_overlays.h"
#include "view/buildings/life/building_damage.h"

namespace vorn {

BuildingRepair::BuildingRepair(TileEntity& building, SceneObject& model)
    : building_(building), model_(&model) {
  onHealthChanged_ =
      building.Status().healthChanged.Subscribe([this](EntityStatus&) { BeginIfHurt(); });
  BeginIfHurt();
}

bool BuildingRepair::IsHurt() const {
  const EntityStatus& status = building_.Status();
  // A building at 995 of 1000 counts as whole.
  return status.HealthRatio() < 0.99f && status.MaxHealth() > 0.1f;
}

void BuildingRepair::BeginIfHurt() {
  // The flag is set even if no effect loads, so the overlay is raised once per repair and not
  // again on each health change.
  if (repairing_ || !IsHurt()) return;
  repairing_ = true;
  const config::BuildingFxGroup* fx = building_.TemplateAsBuilding()->fxGroup();
  if (fx && fx->repairing()) effect_ = LoadInto(model_, fx->repairing(), {});
  if (effect_) {
    // Loaded before the sprites are gathered, so that those of the rubble fade too.
    if (const config::MavelAsset* rubble = GetRubble(building_)) LoadInto(effect_, rubble, {});
    for (auto* sprite : effect_->GetAllInChildren<SpriteRenderer>()) sprites_.emplace_back(sprite);
    for (Particles* particles : effect_->GetAllInChildren<Particles>()) {
      Material* own = particles->OwnMaterial();
      // Update uses OwnMaterial() untested, so particles without one stay out of the list.
      if (!own) continue;
      own->SetKeyword("INTENSITY_ON", true);
      particles_.emplace_back(particles);
    }
  }
  Service<BuildingOverlays>().repairing.Raise(building_);
}

void BuildingRepair::Update() {
  if (!repairing_) return;
  if (!IsHurt()) return End();
  // At a health ratio of 0.7 the effect is drawn at 0.3.
  const float missing = 1 - building_.Status().HealthRatio();
  for (SpriteRenderer* sprite : sprites_) {
    if (sprite) sprite->tint.a = missing;
  }
  for (Particles* particles : particles_) {
    if (particles) particles->OwnMaterial()->Set("_Intensity", missing);
  }
}

void BuildingRepair::End() {
  repairing_ = false;
  sprites_.clear();
  particles_.clear();
  if (effect_) effect_->Destroy();
  effect_ = nullptr;
}

}  // namespace vorn
