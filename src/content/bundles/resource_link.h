// What an asset id of the config stands for. The asset packer writes one link for each MavelAsset:
//
//   <link resource="models/buildings/lumarch/castle"/>
//   <link resource="ui/sprites" sprite="gold"/>
//   <link jpeg="Managed/sunrise-color" alphaJpeg="Managed/sunrise-alpha" jpegWrap="repeat"/>
//
// A built-in one is the asset "Managed/ID", or "Managed/low/ID" and "Managed/high/ID". Those in
// bundles come from the BundleLoader.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/assets/asset.h"
#include "engine/drawing/textures/texture.h"

namespace vorn {

inline constexpr std::string_view kManagedPath = "Managed";

constexpr std::string_view NamesOf(TextureWrap) {
  return "clamp repeat";
}

// A JPEG file that isn't decoded yet: NAME.jpegdata.
class JpegData : public Asset {
 public:
  void ReadBytes(std::string_view read) override;

  // Shared with the worker that decodes them, whom the bundle need not wait for.
  std::shared_ptr<const std::string> bytes = std::make_shared<const std::string>();
};

class ResourceLink : public Asset {
 public:
  static bool IsJpeg(std::string_view filePath);
  bool HasJpegData() const { return jpegData && !jpegData->bytes->empty(); }

  Handle<Asset> resource;  // loaded with the link
  std::string spriteName;  // not empty: that sprite of the atlas in `resource`
  Handle<JpegData> jpegData;
  Handle<JpegData> alphaJpegData;
  TextureWrap jpegWrapMode = TextureWrap::kClamp;

  void Declare(Settings& settings) override;
};

}  // namespace vorn
