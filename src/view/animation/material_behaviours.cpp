// Behaviours for the states of an animator that change how its models look. Each model gets a
// material of its own by it, and keeps the change when the state is left.

#include <limits>
#include <string>
#include <vector>

#include "engine/drawing/renderers/renderer.h"
#include "engine/drawing/textures/texture.h"
#include "engine/motion/animator.h"
#include "engine/templates/settings.h"

namespace vorn {
namespace {

// The visible models on and below the animator, as they are at the first entry.
class ModelsOfState {
 public:
  void Find(const Animator& animator) {
    if (found_) return;
    found_ = true;
    for (Renderer* renderer : animator.Object().GetAllInChildren<Renderer>()) {
      renderers_.emplace_back(renderer);
    }
  }
  // Of those whose material has the property, if one is named.
  template <class Change>
  void ChangeMaterials(Change change, const std::string& property = "") const {
    for (Renderer* renderer : renderers_) {
      const Material* shared = renderer ? renderer->SharedMaterial() : nullptr;
      if (shared && (property.empty() || shared->Has(property))) change(*renderer->OwnMaterial());
    }
  }

 private:
  bool found_ = false;
  std::vector<Handle<Renderer>> renderers_;
};

// <SetMaterialPropertyFloat targetPropertyName="_Heat" sourceParameterName="heat"/>: while in the
// state, the property is what the animator's float says, or with `invert` what it lacks to 1.
class SetMaterialPropertyFloat : public StateBehaviour {
 public:
  void Declare(Settings& settings) override {
    settings.Require("targetPropertyName", targetPropertyName_);
    settings.Require("sourceParameterName", sourceParameterName_);
    settings.Add("invert", invert_);
  }
  void OnEnter(Animator& animator, const AnimatorStateInfo&) override { models_.Find(animator); }
  void OnUpdate(Animator& animator, const AnimatorStateInfo&) override {
    const float parameter = animator.GetFloat(sourceParameterName_);
    const float value = invert_ ? 1 - parameter : parameter;
    if (value == lastValue_) return;
    lastValue_ = value;
    models_.ChangeMaterials([&](Material& material) { material.Set(targetPropertyName_, value); },
                            targetPropertyName_);
  }

 private:
  std::string targetPropertyName_, sourceParameterName_;
  bool invert_ = false;
  float lastValue_ = std::numeric_limits<float>::quiet_NaN();
  ModelsOfState models_;
};

// <SetMaterialPropertyTexture targetPropertyName="_MainTex" texture="art/frost"/>, once.
class SetMaterialPropertyTexture : public StateBehaviour {
 public:
  void Declare(Settings& settings) override {
    settings.Require("targetPropertyName", targetPropertyName_);
    settings.Add("texture", texture_);
  }
  void OnEnter(Animator& animator, const AnimatorStateInfo&) override {
    if (std::exchange(done_, true)) return;
    models_.Find(animator);
    models_.ChangeMaterials(
        [&](Material& material) { material.Set(targetPropertyName_, texture_.Get()); },
        targetPropertyName_);
  }

 private:
  std::string targetPropertyName_;
  Handle<const Texture> texture_;
  bool done_ = false;
  ModelsOfState models_;
};

// <SetShader shader="shaders/hologram"/>
class SetShader : public StateBehaviour {
 public:
  void Declare(Settings& settings) override { settings.Require("shader", shader_); }
  void OnEnter(Animator& animator, const AnimatorStateInfo&) override {
    models_.Find(animator);
    models_.ChangeMaterials([this](Material& material) { material.shader = shader_; });
  }

 private:
  Handle<const Shader> shader_;
  ModelsOfState models_;
};

REGISTER_STATE_BEHAVIOUR(SetMaterialPropertyFloat);
REGISTER_STATE_BEHAVIOUR(SetMaterialPropertyTexture);
REGISTER_STATE_BEHAVIOUR(SetShader);

}  // namespace
}  // namespace vorn
