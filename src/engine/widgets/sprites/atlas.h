// Named pictures on one texture. The build packs one from each folder of SVG files; code makes one
// for a picture that it has loaded or drawn.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/assets/asset.h"
#include "engine/drawing/materials/material.h"
#include "engine/drawing/textures/texture.h"
#include "engine/widgets/pivot.h"

namespace vorn {

struct AtlasSprite {
  void Declare(Settings& settings);

  std::string name;
  Rect rect;      // [texels], y down
  Insets border;  // [texels] that keep their size when it is sliced
};

class Atlas : public Asset {
 public:
  Atlas() = default;
  Atlas(Texture& whole, std::string spriteName);  // with that one sprite

  void Add(AtlasSprite sprite);  // in the place of one of that name
  const AtlasSprite* Find(std::string_view name) const;

  // From texels with y down to fractions with v up. Without a texture they stay as they are.
  Rect UvOf(const Rect& texels) const;

  Handle<Texture> texture;
  Handle<Material> material;  // instead of the toolkit's own
  float unitsPerTexel = 1;
  void SetOwnMaterial(std::unique_ptr<Material> own);

  void Declare(Settings& settings) override;
  bool ReadElement(const Element& element, Reading& reading) override;
  void OnRead(Reading& reading) override;

 private:
  std::map<std::string, AtlasSprite, std::less<>> sprites_;
  std::unique_ptr<Material> ownMaterial_;
};

}  // namespace vorn
