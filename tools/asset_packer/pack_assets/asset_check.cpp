/*
 * Mounts two sets of files as asset sources and loads the first set through the engine's Assets
 * service. A read from the second set is noted together with the asset being checked at that
 * moment, which is how the caller learns of dependencies. What goes wrong is collected, so one bad
 * asset doesn't hide the mistakes in the next.
 */
#include "asset_packer/pack_assets/asset_check.h"

#include <algorithm>
#include <filesystem>
#include <functional>
#include <vector>

#include "asset_packer/make_assets/asset_list.h"
#include "content/bundles/resource_link.h"
#include "engine/assets/assets.h"
#include "engine/scene/stepped_scene.h"

namespace vorn {
namespace {

class WatchedFiles : public AssetSource {
 public:
  using OnRead = std::function<void(const std::string& file)>;

  // Keeps a reference to the files, which must therefore outlive this source.
  WatchedFiles(const Files& files, OnRead onRead) : files_(files), onRead_(std::move(onRead)) {}

  std::optional<std::string> Read(std::string_view file) const override {
    const auto found = files_.find(file);
    if (found == files_.end()) return std::nullopt;
    onRead_(found->first);
    return found->second;
  }

 private:
  const Files& files_;
  OnRead onRead_;
};

// A <part> is only parsed: it is whole where it is used, and is checked there.
void Check(const std::string& name) {
  const Element* xml = Service<Assets>().FindXml(name);
  if (!xml || xml->name != "part") Service<Assets>().LoadAny(name);
}

}  // namespace

std::map<std::string, std::string> CheckAssets(const Files& files, const Files& others,
                                               Mistakes& mistakes) {
  std::map<std::string, std::string> needed;
  std::string name;
  // Declared after `needed` and `name`, so it is destroyed before them; the callback mounted below
  // refers to both.
  const SteppedScene stepped;
  // The callback sees `name` as it is at the time of the read. As emplace keeps an existing entry,
  // the first asset to need a file is the one recorded.
  Service<Assets>().Mount(std::make_unique<WatchedFiles>(
      others, [&](const auto& file) { needed.emplace(file, name); }));
  Service<Assets>().Mount(std::make_unique<WatchedFiles>(files, [](const auto&) {}));

  // The links come last, so that a need is told of the asset that somebody has written.
  std::vector<std::string> inOrder;
  for (const auto& [file, bytes] : files) inOrder.push_back(file);
  std::stable_partition(inOrder.begin(), inOrder.end(),
                        [](auto& file) { return !file.starts_with(kManagedPath); });

  std::set<std::string> names;
  for (const std::string& file : inOrder) {
    const std::string extension = std::filesystem::path(file).extension();
    if (extension != ".xml" && !AssetKind::Find(extension)) continue;
    name = AssetNameOf(file);
    try {
      // Names have no extension, so two files that differ in nothing else clash here.
      if (!names.insert(name).second) throw AssetError(name + ": two files have this name");
      Check(name);
    } catch (const std::exception& error) {
      mistakes.insert(error.what());
    }
  }
  return needed;
}

}  // namespace vorn
