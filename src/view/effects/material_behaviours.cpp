/*
 * Writes colours, numbers, textures and shaders into the renderers' own materials, so that others
 * who share a material keep their look. The tinter gets its renderers from the template, while the
 * behaviours of states search below the animator when a state is entered. What they find is kept
 * for later entries where they need it again.
 */
#include "view/effects/material_behaviours.h"

#include "engine/drawing/textures/texture.h"
#include "engine/motion/animator.h"
#include "engine/templates/settings.h"

namespace vorn {
namespace {

std::vector<Handle<Material>> OwnMaterialsWith(PropertyName property, const SceneObject& root) {
  std::vector<Handle<Material>> materials;
  for (Renderer* renderer : root.GetAllInChildren<Renderer>()) {
    // The shared material is asked first, so that only renderers with the property are given a
    // material of their own.
    const Material* shared = renderer->SharedMaterial();
    if (shared && shared->Has(property)) materials.emplace_back(renderer->OwnMaterial());
  }
  return materials;
}

}  // namespace

// ---- MaterialTinter ----

REGISTER_COMPONENT(MaterialTinter);

void MaterialTinter::SetColor(Color color) {
  // Kept even before the first frame: OnFirstFrame may apply the tint again, and would otherwise
  // undo an earlier call.
  tint_ = color;
  for (Renderer* renderer : renderers_) {
    if (Material* material = renderer ? renderer->OwnMaterial() : nullptr) {
      material->Set(kMainColor, color);
    }
  }
}

void MaterialTinter::OnFirstFrame() {
  if (setColorOnStart_) SetColor(tint_);
}

void MaterialTinter::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("renderers", renderers_);
  settings.Add("tint", tint_);
  settings.Add("setColorOnStart", setColorOnStart_);
}

// ---- SetMaterialPropertyFloat ----

REGISTER_STATE_BEHAVIOUR(SetMaterialPropertyFloat);

void SetMaterialPropertyFloat::OnEnter(Animator& animator, const AnimatorStateInfo& /*state*/) {
  // An empty list counts as found too, so the search isn't repeated when nothing has the property.
  if (!materials_) materials_ = OwnMaterialsWith(targetPropertyName_, animator.Object());
  lastValue_.reset();  // another state may have written the property meanwhile
}

void SetMaterialPropertyFloat::OnUpdate(Animator& animator, const AnimatorStateInfo& /*state*/) {
  const float parameter = animator.GetFloat(sourceParameterName_);
  const float value = invert_ ? 1 - parameter : parameter;
  // Writes only when the value changes. After OnEnter there is no last value, so the first update
  // of each entry writes in any case.
  if (!materials_ || std::exchange(lastValue_, value) == value) return;
  for (Material* material : *materials_) {
    if (material) material->Set(targetPropertyName_, value);
  }
}

void SetMaterialPropertyFloat::Declare(Settings& settings) {
  settings.Require("targetPropertyName", targetPropertyName_);
  settings.Require("sourceParameterName", sourceParameterName_);
  settings.Add("invert", invert_);
}

// ---- SetMaterialPropertyTexture ----

REGISTER_STATE_BEHAVIOUR(SetMaterialPropertyTexture);

void SetMaterialPropertyTexture::OnEnter(Animator& animator, const AnimatorStateInfo& /*state*/) {
  // The flag is set before the search, so later entries do nothing even if no material had the
  // property.
  if (std::exchange(initialised_, true)) return;
  for (Material* material : OwnMaterialsWith(targetPropertyName_, animator.Object())) {
    material->Set(targetPropertyName_, texture_.Get());
  }
}

void SetMaterialPropertyTexture::Declare(Settings& settings) {
  settings.Require("targetPropertyName", targetPropertyName_);
  settings.Require("texture", texture_);
}

// ---- SetShader ----

REGISTER_STATE_BEHAVIOUR(SetShader);

void SetShader::OnEnter(Animator& animator, const AnimatorStateInfo& /*state*/) {
  // Unlike the list of SetMaterialPropertyFloat, an empty one is searched for again at the next
  // entry.
  if (renderers_.empty()) {
    const auto found = animator.Object().GetAllInChildren<Renderer>();
    renderers_.assign(found.begin(), found.end());
  }
  for (Renderer* renderer : renderers_) {
    if (Material* own = renderer ? renderer->OwnMaterial() : nullptr) own->shader = shader_;
  }
}

void SetShader::Declare(Settings& settings) {
  settings.Require("shader", shader_);
}

}  // namespace vorn
