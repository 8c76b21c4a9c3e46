// The scene's service that loads assets by name, each once, from the sources that are mounted:
//
//   Service<Assets>().Load<ObjectTemplate>("ui/shop").Instantiate(&parent);
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/assets/asset_source.h"
#include "engine/templates/element.h"

namespace vorn {

class Theme;

class Assets {
 public:
  Assets();
  ~Assets();

  // Later sources are asked first. Unmounting one destroys the assets that came from it.
  const AssetSource& Mount(std::unique_ptr<AssetSource> source);
  void Unmount(const AssetSource& source);

  // Throws AssetError if it is missing, damaged or of another class.
  template <class T>
  T& Load(std::string_view name) {
    T* asset = dynamic_cast<T*>(&LoadAny(name));
    if (!asset) ThrowOtherClass(name, typeid(T));
    return *asset;
  }
  Asset& LoadAny(std::string_view name);
  Asset* Find(std::string_view name);  // null if it is missing; a damaged one throws too
  size_t LoadedCount() const { return loaded_.size(); }
  template <class T>
  std::vector<T*> AllLoaded() const {
    std::vector<T*> found;
    for (const auto& [name, asset] : loaded_) {
      if (T* match = dynamic_cast<T*>(asset.content.get())) found.push_back(match);
    }
    return found;
  }

  const Theme& GetTheme();  // the asset "theme", or an empty one

  // The XML of that name as it is written, parsed once; null if there is none.
  const Element* FindXml(std::string_view name);

 private:
  struct File {
    const AssetSource* source;
    std::string bytes;
  };
  template <class T>
  struct FromSource {
    const AssetSource* source;
    T content;
  };

  std::optional<File> ReadFile(const std::string& file) const;
  template <class Read>
  Asset& Add(std::string_view name, const AssetSource* source, std::unique_ptr<Asset> asset,
             Read read);
  [[noreturn]] static void ThrowOtherClass(std::string_view name, const std::type_info& wanted);

  std::vector<std::unique_ptr<AssetSource>> sources_;
  std::map<std::string, FromSource<Element>, std::less<>> xml_;
  std::map<std::string, FromSource<std::unique_ptr<Asset>>, std::less<>> loaded_;
  std::vector<std::string> loading_;  // since the outermost load began
};

}  // namespace vorn
