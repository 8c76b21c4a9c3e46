// What changes materials from within a template or an animator's state. The behaviours of states
// work on copies, of the renderers that were active below the animator at their first entry.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/drawing/renderers/renderer.h"
#include "engine/motion/state_behaviour.h"

namespace vorn {

// Colours its renderers, and no others that share their material.
class MaterialTinter : public Component {
 public:
  void SetColor(Color color);
  void Declare(Settings& settings) override;

 private:
  void OnFirstFrame() override;

  std::vector<Handle<Renderer>> renderers_;
  Color tint_ = kWhite;
  bool setColorOnStart_ = false;
};

// Hands a parameter of the animator on to the materials that have the property.
class SetMaterialPropertyFloat : public StateBehaviour {
 public:
  void OnEnter(Animator& animator, const AnimatorStateInfo& state) override;
  void OnUpdate(Animator& animator, const AnimatorStateInfo& state) override;
  void Declare(Settings& settings) override;

 private:
  std::string targetPropertyName_;
  std::string sourceParameterName_;
  bool invert_ = false;  // 1 minus the parameter

  std::optional<std::vector<Handle<Material>>> materials_;
  std::optional<float> lastValue_;
};

// Once, at the first entry.
class SetMaterialPropertyTexture : public StateBehaviour {
 public:
  void OnEnter(Animator& animator, const AnimatorStateInfo& state) override;
  void Declare(Settings& settings) override;

 private:
  std::string targetPropertyName_;
  Handle<const Texture> texture_;
  bool initialised_ = false;
};

// At each entry.
class SetShader : public StateBehaviour {
 public:
  void OnEnter(Animator& animator, const AnimatorStateInfo& state) override;
  void Declare(Settings& settings) override;

 private:
  Handle<const Shader> shader_;
  std::vector<Handle<Renderer>> renderers_;
};

}  // namespace vorn
