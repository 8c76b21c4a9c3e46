#include "content/images/weak_texture_link.h"

#include "content/images/texture_utils.h"
#include "content/loading/resource_loader.h"
#include "engine/assets/decoder.h"
#include "engine/drawing/renderers/renderer.h"
#include "engine/scene/scene.h"
#include "engine/templates/settings.h"
#include "engine/widgets/sprites/ui_scaling_sprite.h"
#include "foundation/logging/logger.h"

namespace vorn {
namespace {

// So that a load of it has nothing to decode, for as long as `texture` is kept.
FrameRoutine DecodeAhead(std::string assetId, Retained& texture) {
  ResourceLoader& loader = Service<ResourceLoader>();
  const bool isKnown = ResourceLoader::FindRecord(assetId) != nullptr;
  ResourceLink* link = isKnown ? loader.GetResourceLink(assetId) : nullptr;
  if (link && link->HasJpegData()) {
    co_await loader.DecodeJpeg(link, assetId, texture);
  } else {
    co_await Service<Decoder>().Finish();
  }
}

}  // namespace

void WeakTextureLink::Repopulate() {
  if (!mainTextureGUID.empty()) Populate();
}

Retained WeakTextureLink::LoadTexture() const {
  if (Retained combined = Retained::Find(CombinedId())) return combined;
  ResourceLoader& loader = Service<ResourceLoader>();
  Retained colour(loader.Load(mainTextureGUID));
  const Retained alpha(loader.Load(mainTextureAlphaGUID));
  if (!colour || !alpha || colour.Get()->Target() || alpha.Get()->Target()) return colour;
  return Retained::Add(CombinedId(),
                       TextureUtils::CombineTexture2D(*colour.Get(), *alpha.Get(), 1));
}

Texture* WeakTextureLink::TryLoadMainTexture() {
  Retained texture = LoadTexture();
  if (!texture) {
    Logger::ErrorCh(LogChannels::UI, kMissingAssetError,
                    "Failed to load texture resource:", mainTextureGUID, "for", Object().Path());
    return nullptr;
  }
  retainedResource_ = std::move(texture);
  return retainedResource_.Get();
}

void WeakTextureLink::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("texture", mainTextureGUID);
  settings.Add("alpha", mainTextureAlphaGUID);
}

// ---- Renderers ----

void WeakTextureRendererLink::Populate() {
  const Texture* texture = !material_ && materialShader ? TryLoadMainTexture() : nullptr;
  if (!texture) {
    material_.reset();
    CleanLoadedResource();
    return;
  }
  material_ = std::make_unique<Material>(*materialShader);
  material_->Set(kMainTexture, texture);
  if (Renderer* renderer = Object().Get<Renderer>()) renderer->SetSharedMaterial(material_.get());
}

void WeakTextureRendererLink::Declare(Settings& settings) {
  WeakTextureLink::Declare(settings);
  settings.Add("shader", materialShader);
}

REGISTER_COMPONENT(WeakTextureRendererLink);

// ---- Sprites ----

void WeakTextureUISpriteLink::Populate() {
  populating_.Stop();
  needsPopulate_ = !loadAsap;
  if (loadAsap) TryPopulateAtlas();
}

void WeakTextureUISpriteLink::OnFrame() {
  if (!needsPopulate_ || populating_.IsRunning() || mainTextureGUID.empty()) return;
  if (Service<ResourceLoader>().TrySlowLoad()) populating_ = Start(PopulateWhenDecoded());
}

FrameRoutine WeakTextureUISpriteLink::PopulateWhenDecoded() {
  Retained colour, alpha;
  if (CombinedId() != lastCombinedId_ &&
      !Service<ResourceLoader>().Pool().FindRetained(CombinedId())) {
    co_await DecodeAhead(mainTextureGUID, colour);
    co_await DecodeAhead(mainTextureAlphaGUID, alpha);
  }
  if (!IsEnabled()) co_return;  // somebody else fills the sprite now
  needsPopulate_ = false;
  TryPopulateAtlas();
}

bool WeakTextureUISpriteLink::TryPopulateAtlas() {
  constexpr const char* kSpriteName = "Sprite";
  if (std::exchange(lastCombinedId_, CombinedId()) == CombinedId()) return false;
  Texture* texture = TryLoadMainTexture();
  if (!texture) return false;
  atlas_ = AtlasUtils::CreateAtlasForTexture(*texture, kSpriteName);
  if (Sprite* sprite = Object().Get<Sprite>()) {
    sprite->SetSprite(kSpriteName);
    sprite->SetAtlas(atlas_.get());
  }
  if (auto* scaling = Object().Get<UIScalingSprite>()) scaling->ApplyMask();
  return true;
}

void WeakTextureUISpriteLink::Declare(Settings& settings) {
  WeakTextureLink::Declare(settings);
  settings.Add("loadAsap", loadAsap);
}

REGISTER_COMPONENT(WeakTextureUISpriteLink);

}  // namespace vorn
