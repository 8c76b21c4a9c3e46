// Something that objects share: a template, a mesh, a material, a clip, a texture, a font. One that
// was loaded belongs to its source (see assets.h); one made at run time to whoever made it.
#pragma once

#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/handle.h"
#include "engine/templates/declared.h"

namespace vorn {

struct Element;

// A file that is missing or wrong. The text names it, and the line if it has lines.
class AssetError : public std::runtime_error {
 public:
  using runtime_error::runtime_error;
};

class Asset : public Tracked, public Declared {
 public:
  // For a loaded one its path without the extension: "ui/parts/button".
  const std::string& Name() const { return name_; }
  void SetName(std::string name) { name_ = std::move(name); }

  // A subclass is read in one of two ways, and throws for what is wrong. As it stands, XML is read
  // into the declared settings.
  virtual void ReadXml(const Element& root);
  virtual void ReadBytes(std::string_view bytes);

 private:
  friend class Reading;

  std::string name_;
  std::vector<std::unique_ptr<Asset>> inner_;  // those that were written inside its file
};

template <class T>
std::unique_ptr<Asset> MakeAsset() {
  return std::make_unique<T>();
}

// A class of assets, and the files that it reads: ".png" for an extension, "material" for the top
// element of an .xml file. XML with any other top element is an ObjectTemplate.
struct AssetKind {
  using Maker = std::unique_ptr<Asset> (*)();

  AssetKind(std::string_view filesOfKind, Maker maker);  // registers it
  static const std::vector<const AssetKind*>& All();
  static const AssetKind* Find(std::string_view files);

  std::string_view files;
  Maker make;
};

// In the class's source file: REGISTER_ASSET(Texture, ".png");
#define REGISTER_ASSET(Class, files) \
  const ::vorn::AssetKind REGISTERED_NAME(__COUNTER__)(files, &::vorn::MakeAsset<Class>)

}  // namespace vorn
