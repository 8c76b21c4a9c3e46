/*
 * Puts a copy of a power core's model under a parent and changes its look through material
 * properties. Load makes the copy and calls Setup, which sets the colours and starts loading the
 * emblem's texture. Locked and SetAppearanceProgress both write the shell's _Timeline, so the
 * later call wins.
 */
#include "screens/shared/showcase/power_core_3d_object.h"

#include <utility>

#include "content/loading/load_into.h"
#include "content/loading/resource_loader.h"
#include "engine/scene/scene.h"
#include "engine/templates/component_class.h"
#include "engine/templates/object_template.h"
#include "engine/templates/settings.h"
#include "foundation/text/color_text.h"
#include "records/config/entity.h"

namespace vorn {
namespace {

// Takes null for a renderer, so that its callers needn't check the two that the settings may leave
// out.
void SetOn(MeshRenderer* renderer, PropertyName property, float value) {
  Material* material = renderer ? renderer->OwnMaterial() : nullptr;
  if (material) material->Set(property, value);
}

}  // namespace

PowerCore3DObject* PowerCore3DObject::Load(const config::PowerCoreTemplate& core,
                                           SceneObject& parent) {
  const auto* model = Service<ResourceLoader>().Load<ObjectTemplate>(core.prefab3D());
  if (!model) return nullptr;
  SceneObject& copy = model->Instantiate(&parent);
  // The whole copy goes to the parent's layer, so that a camera drawing that layer draws the copy
  // too.
  copy.SetLayerOfSubtree(parent.layer);
  auto* object = copy.Get<PowerCore3DObject>();
  // A model without this component is of no use here: the copy goes, and the caller gets null as
  // for a missing model.
  object ? object->Setup(core) : copy.Destroy();
  return object;
}

void PowerCore3DObject::Setup(const config::PowerCoreTemplate& core) {
  Material* material = rendererForColoring_ ? rendererForColoring_->OwnMaterial() : nullptr;
  const config::PowerCoreColourTemplate* colours = core.colourTemplate();
  if (material && colours) {
    material->Set("_OverallColor", GetColorFromHexString(colours->materialOverallColor));
    material->Set("_FresnelColor", GetColorFromHexString(colours->materialFresnelColor));
    material->Set("_BGColor", GetColorFromHexString(colours->materialBGColor));
  }
  for (Renderer* emblem : emblems_) {
    if (!emblem) continue;
    // Hidden until the load has ended, so that it isn't seen with an unfinished picture.
    emblem->Object().SetActive(false);
    // The emblem may be gone by the time the texture arrives, hence the handle and the test of it.
    // It shows only if its material has a main texture by then.
    LoadTextureIntoMaterial(core.texture3D(), emblem->OwnMaterial(), {}, [emblem = Handle(emblem)] {
      if (emblem) emblem->Object().SetActive(emblem->SharedMaterial()->GetTexture(kMainTexture));
    });
  }
}

void PowerCore3DObject::GreyScale(bool on) {
  for (MeshRenderer* renderer : {externalRenderer_.Get(), internalRenderer_.Get()}) {
    SetOn(renderer, "_GrayscaleAmount", on ? 1 : 0);
  }
}

void PowerCore3DObject::Locked(bool locked) {
  // Unlocking returns to the remembered progress, not to 1: at 0.4 the shell comes back at 0.4.
  SetOn(externalRenderer_, "_Timeline", locked ? 0 : appearanceProgress_);
}

void PowerCore3DObject::SetAppearanceProgress(float progress) {
  appearanceProgress_ = progress;
  SetOn(externalRenderer_, "_Timeline", progress);
  // The inside runs the other way and over a wider range: progress 0 gives 10, 0.75 gives 2.5, and
  // 1 gives 0.
  SetOn(internalRenderer_, "_Timeline", (1 - progress) * 10);
}

void PowerCore3DObject::DoAppearAnimation(float delaySeconds, float seconds) {
  appearing_.Kill();
  // Set at once, because during the delay the core would otherwise still show its former progress.
  SetAppearanceProgress(0);
  appearing_ = TweenTo(*this, &PowerCore3DObject::AppearanceProgress,
                       &PowerCore3DObject::SetAppearanceProgress, 1, seconds);
  appearing_.With(Ease::kOutQuad).Delayed(delaySeconds);
}

void PowerCore3DObject::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("rendererForColoring", rendererForColoring_);
  settings.Add("externalRenderer", externalRenderer_);
  settings.Add("internalRenderer", internalRenderer_);
  settings.Add("emblems", emblems_);
}

REGISTER_COMPONENT(PowerCore3DObject);

}  // namespace vorn
