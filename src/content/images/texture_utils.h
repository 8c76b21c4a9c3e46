// Textures from the JPEG data of a link, where transparency is a second, grey picture; and the
// atlas by which a sprite shows any texture. What is made here belongs to the caller.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/drawing/textures/texture.h"

namespace vorn {

class Atlas;
class Material;
class ResourceLink;

namespace TextureUtils {

// At once. Null without colour data; one blank pixel if it doesn't decode. Unless a name is given,
// it is named after the link's file. Nobody needs it yet: workers decode.
std::unique_ptr<Texture> CreateTexture2D(const ResourceLink& link, std::string name = {});

// The colours of one at `scale` times its size, as transparent as the other is dark.
std::unique_ptr<Texture> CombineTexture2D(const Texture& colour, const Texture& alpha, float scale);

// Below 1 for a picture with transparency on a device that is both slow and short of memory.
float GetJpgLodScale(const ResourceLink& link);

// ---- The steps of CreateTexture2D ----
// The work, which any thread may do, also after the link is gone. It throws for bad data.
std::function<Image()> DecodingOf(const ResourceLink& link);
std::optional<Image> TryDecode(const std::function<Image()>& decode);  // a failure is logged
std::unique_ptr<Texture> TextureOf(const ResourceLink& link, Image pixels, std::string name);

}  // namespace TextureUtils

namespace AtlasUtils {

// It draws with a copy of the material, or else with the toolkit's own.
std::unique_ptr<Atlas> CreateAtlasForTexture(Texture& texture, std::string spriteName,
                                             const Material* material = nullptr);

}  // namespace AtlasUtils
}  // namespace vorn
