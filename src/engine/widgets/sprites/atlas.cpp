/*
 * Keeps sprites by name, filled from an asset's elements or by code, and converts their texel
 * rectangles to texture coordinates.
 */
#include "engine/widgets/sprites/atlas.h"

#include "engine/drawing/drawing.h"
#include "engine/scene/scene.h"
#include "engine/templates/settings.h"

namespace vorn {

void AtlasSprite::Declare(Settings& settings) {
  settings.Require("name", name);
  settings.Require("rect", rect);
  settings.Add("border", border);
}

Atlas::Atlas(Texture& whole, std::string spriteName) : texture(&whole) {
  Add({std::move(spriteName), Rect::Between({}, whole.Size())});
}

void Atlas::SetOwnMaterial(std::unique_ptr<Material> own) {
  // The public handle only points to the material; the atlas owns it here, and a former one is
  // destroyed.
  ownMaterial_ = std::move(own);
  material = ownMaterial_.get();
}

void Atlas::Add(AtlasSprite sprite) {
  // Overwrites in place, so a pointer that Find gave stays valid and shows the new sprite.
  AtlasSprite& entry = sprites_[sprite.name];
  entry = std::move(sprite);
}

const AtlasSprite* Atlas::Find(std::string_view name) const {
  const auto found = sprites_.find(name);
  return found == sprites_.end() ? nullptr : &found->second;
}

Rect Atlas::UvOf(const Rect& texels) const {
  if (!texture) return texels;
  const auto [width, height] = texture->Size();
  // On a texture of 256 by 128, the rectangle at (64, 32) of size 64 by 32 starts at u 0.25 and v
  // 1 - 64/128 = 0.5, and is 0.25 wide and high.
  return {texels.x / width, 1 - texels.Max().y / height, texels.width / width,
          texels.height / height};
}

void Atlas::Declare(Settings& settings) {
  settings.Require("texture", texture);
  settings.Add("material", material);
  settings.Add("unitsPerTexel", unitsPerTexel);
}

bool Atlas::ReadElement(const Element& element, Reading& reading) {
  if (element.name != "sprite") return false;
  AtlasSprite sprite;
  reading.ReadRecord(element, Settings::Of(sprite));
  if (sprite.rect.IsEmpty()) throw Mistake("the sprite has no size");
  Add(std::move(sprite));
  return true;
}

void Atlas::OnRead(Reading& /*reading*/) {
  // Only for atlases finer than two texels per unit; exactly 0.5 isn't halved.
  texture->halved = unitsPerTexel < 0.5f && Service<Drawing>().halvesFineAtlases;
}

REGISTER_ASSET(Atlas, "atlas");

}  // namespace vorn
