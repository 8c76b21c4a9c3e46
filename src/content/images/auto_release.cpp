/*
 * Ties a texture's reference to the place that shows it. Set stores the texture and puts it on the
 * container; each frame then compares what the container shows with what is held, and a mismatch
 * ends the holder. Sprites add a small state machine that hides them while loading and fades them
 * in.
 */
#include "content/images/auto_release.h"

#include "content/images/texture_utils.h"
#include "engine/drawing/renderers/renderer.h"
#include "engine/scene/scene.h"
#include "engine/widgets/sprites/picture.h"
#include "engine/widgets/sprites/sprite.h"

namespace vorn {

void BaseAutoRelease::Set(Retained texture) {
  held_ = std::move(texture);
  if (held_) SetOnContainer(*Held());
}

// At once, or a load that starts later in the frame would hand its texture to a doomed holder.
void BaseAutoRelease::OnFrame() {
  if (ShouldDestroy()) DestroyNow();
}

// ---- Renderers ----

void AutoReleaseTexture::SetOnContainer(Texture& texture) {
  Renderer* renderer = Object().Get<Renderer>();
  Material* material = renderer ? renderer->OwnMaterial() : nullptr;
  if (material) material->Set(kMainTexture, &texture);
}

// Without a renderer it stays; a renderer without a material counts as showing something else.
bool AutoReleaseTexture::ShouldDestroy() const {
  const Renderer* renderer = Object().Get<Renderer>();
  if (!renderer) return false;
  const Material* material = renderer->SharedMaterial();
  return !material || material->GetTexture(kMainTexture) != Held();
}

// ---- Pictures ----

void AutoReleaseUITexture::SetOnContainer(Texture& texture) {
  if (Picture* picture = Object().Get<Picture>()) picture->SetTexture(&texture);
}

bool AutoReleaseUITexture::ShouldDestroy() const {
  const Picture* picture = Object().Get<Picture>();
  return picture && picture->GetTexture() != Held();
}

// ---- Sprites ----

Sprite* AutoReleaseTextureSprite::GetSprite() const {
  return Object().Get<Sprite>();
}

void AutoReleaseTextureSprite::StartLoading() {
  // In kNotYet the holder can't end itself, though the sprite still shows something else.
  if (Sprite* sprite = GetSprite()) {
    sprite->SetAlpha(0);
    shown_ = Shown::kNotYet;
  }
}

void AutoReleaseTextureSprite::FinishLoading(Retained texture, bool wasInstant) {
  Set(std::move(texture));
  // Set has just moved kNotYet on to kFadingIn; this skips the fade, which OnFrame would otherwise
  // carry out.
  if (wasInstant) ShowFully();
}

void AutoReleaseTextureSprite::StopLoading() {
  if (shown_ == Shown::kNotYet) ShowFully();
}

void AutoReleaseTextureSprite::ShowFully() {
  // Acts only on the change to kFully, so an alpha that others set later isn't overwritten.
  if (std::exchange(shown_, Shown::kFully) == Shown::kFully) return;
  if (Sprite* sprite = GetSprite()) sprite->SetAlpha(1);
}

void AutoReleaseTextureSprite::SetOnContainer(Texture& texture) {
  constexpr const char* kSpriteName = "auto";
  Sprite* sprite = GetSprite();
  if (!sprite) return;
  const Material* material = sprite->GetAtlas() ? sprite->GetAtlas()->material.Get() : nullptr;
  // The material may belong to the former atlas_. It is copied before the assignment destroys that
  // atlas.
  atlas_ = AtlasUtils::CreateAtlasForTexture(texture, kSpriteName, material);
  sprite->SetAtlas(atlas_.get());
  sprite->SetSprite(kSpriteName);
  if (shown_ == Shown::kNotYet) shown_ = Shown::kFadingIn;
}

bool AutoReleaseTextureSprite::ShouldDestroy() const {
  const Sprite* sprite = GetSprite();
  // Without an atlas of its own, as after StopLoading when nothing came, there is nothing to keep
  // and it goes.
  return sprite && shown_ != Shown::kNotYet && (!atlas_ || sprite->GetAtlas() != atlas_.get());
}

void AutoReleaseTextureSprite::OnFrame() {
  constexpr float kFadeSeconds = 0.2f;
  if (Sprite* sprite = shown_ == Shown::kFadingIn ? GetSprite() : nullptr) {
    // A frame of 0.05 s adds 0.25, so the fade from 0 takes four such frames.
    sprite->SetAlpha(sprite->Alpha() + SceneClock().DeltaTime() / kFadeSeconds);
    if (sprite->Alpha() >= 1) ShowFully();
  }
  // Last, since it may destroy this holder.
  BaseAutoRelease::OnFrame();
}

}  // namespace vorn
