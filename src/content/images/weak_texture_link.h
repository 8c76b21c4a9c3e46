// Links name the texture of a sprite or a renderer by its asset id, so that it is loaded only while
// their object is there:
//
//   <sprite><WeakTextureUISpriteLink texture="portrait-warden" alpha="portrait-mask"/></sprite>
//
// The demo's templates have none: their code loads what a record names.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "content/loading/retained.h"
#include "engine/drawing/materials/material.h"
#include "engine/scene/component.h"
#include "engine/widgets/sprites/atlas.h"

namespace vorn {

class WeakTextureLink : public Component {
 public:
  // Set them, then repopulate. A pair is composed once and shared by all who show it.
  std::string mainTextureGUID;
  std::string mainTextureAlphaGUID;  // a grey picture, if the transparency is stored apart

  void Repopulate();  // nothing happens without a main texture

  void Declare(Settings& settings) override;

 protected:
  std::string CombinedId() const { return mainTextureGUID + "-withalpha-" + mainTextureAlphaGUID; }
  // It holds the result instead of the one before. A failure is logged, and changes nothing.
  Texture* TryLoadMainTexture();
  void CleanLoadedResource() { retainedResource_ = {}; }

 private:
  virtual void Populate() = 0;
  void OnFirstFrame() override { Repopulate(); }
  Retained LoadTexture() const;

  Retained retainedResource_;
};

// Gives the renderer a material of its own. Populating it a second time takes that away again.
class WeakTextureRendererLink : public WeakTextureLink {
 public:
  Handle<const Shader> materialShader;

  void Declare(Settings& settings) override;

 private:
  void Populate() override;

  std::unique_ptr<Material> material_;
};

class WeakTextureUISpriteLink : public WeakTextureLink {
 public:
  bool loadAsap = false;  // otherwise it waits for the loader's budget, and a worker decodes

  // At once. False if it fails, or if the ids are those of the last attempt.
  bool TryPopulateAtlas();

  void Declare(Settings& settings) override;

 private:
  void Populate() override;
  void OnFrame() override;
  FrameRoutine PopulateWhenDecoded();

  bool needsPopulate_ = false;
  RoutineHandle populating_;
  std::string lastCombinedId_;
  std::unique_ptr<Atlas> atlas_;
};

}  // namespace vorn
