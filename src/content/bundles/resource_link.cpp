/*
 * Loads the two asset types behind an asset id: a link from its named settings, a JPEG file as raw
 * bytes.
 */
#include "content/bundles/resource_link.h"

#include "engine/templates/settings.h"
#include "foundation/text/letter_case.h"

namespace vorn {

// Makes a new string and leaves the old one alone, so a worker that still shares it reads on
// undisturbed.
void JpegData::ReadBytes(std::string_view read) {
  bytes = std::make_shared<const std::string>(read);
}

bool ResourceLink::IsJpeg(std::string_view filePath) {
  const std::string path = ToLower(filePath);
  return path.ends_with(".jpg") || path.ends_with(".jpeg");
}

void ResourceLink::Declare(Settings& settings) {
  settings.Add("resource", resource);
  settings.Add("sprite", spriteName);
  settings.Add("jpeg", jpegData);
  settings.Add("alphaJpeg", alphaJpegData);
  settings.Add("jpegWrap", jpegWrapMode);
}

REGISTER_ASSET(JpegData, ".jpegdata");
REGISTER_ASSET(ResourceLink, "link");

}  // namespace vorn
