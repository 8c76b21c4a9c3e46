/*
 * Finds assets by name in the mounted sources and keeps each under that name until its source is
 * unmounted. Find looks among the loaded ones, then for an XML file, then for a file with each
 * registered extension. What it finds goes through Add, which lists the asset and then has it
 * read. Reading may call Find again for other assets, and loading_ records the names of such a
 * nested load so that a failure can take them back.
 */
#include "engine/assets/assets.h"

#include <fmt/format.h>

#include <system_error>

#include "engine/templates/object_template.h"
#include "engine/templates/settings.h"
#include "engine/templates/theme.h"

namespace vorn {

Assets::Assets() = default;
Assets::~Assets() = default;

const AssetSource& Assets::Mount(std::unique_ptr<AssetSource> source) {
  // Put at the front, as ReadFile asks from the front. The returned reference outlasts later
  // mounts, since the vector moves only the pointers.
  return **sources_.insert(sources_.begin(), std::move(source));
}

void Assets::Unmount(const AssetSource& source) {
  const auto isFromIt = [&](const auto& entry) { return entry.second.source == &source; };
  // The source goes last, so it still exists while the assets that came from it are destroyed.
  std::erase_if(loaded_, isFromIt);
  std::erase_if(xml_, isFromIt);
  std::erase_if(sources_, [&](const auto& mounted) { return mounted.get() == &source; });
}

std::optional<Assets::File> Assets::ReadFile(const std::string& file) const {
  try {
    for (const auto& source : sources_) {
      // The first source that has the file hides those behind it.
      if (auto bytes = source->Read(file)) return File{source.get(), std::move(*bytes)};
    }
    return std::nullopt;
  } catch (const std::system_error& error) {
    throw AssetError(fmt::format("{}: {}", file, error.what()));
  }
}

const Element* Assets::FindXml(std::string_view name) {
  auto found = xml_.find(name);
  if (found == xml_.end()) {
    const std::string fileName = std::string(name) + ".xml";
    const auto file = ReadFile(fileName);
    // A missing file is not remembered, so a source mounted later can still supply it.
    if (!file) return nullptr;
    found = xml_.emplace(name, FromSource<Element>{file->source, ParseXml(file->bytes, fileName)})
                .first;
  }
  // Entries of a map stay where they are when others are added, so the pointer holds until the
  // source is unmounted.
  return &found->second.content;
}

// It is listed before it is read, so that assets can refer to one another in a circle. When it
// fails, all that was loaded for it goes too: some of that may refer to it.
template <class Read>
Asset& Assets::Add(std::string_view name, const AssetSource* source, std::unique_ptr<Asset> asset,
                   Read read) {
  Asset& added = *asset;
  added.SetName(std::string(name));
  loaded_.emplace(name, FromSource<std::unique_ptr<Asset>>{source, std::move(asset)});
  // Marks where this load begins in the list. If A loads B and B fails, B takes back only itself
  // and what it loaded; if the error then goes on through A, whose mark is 0, A goes too.
  const size_t first = loading_.size();
  loading_.emplace_back(name);
  try {
    read(added);
  } catch (...) {
    for (size_t i = first; i < loading_.size(); ++i) loaded_.erase(loading_[i]);
    loading_.resize(first);
    throw;
  }
  // Only the outermost load forgets the names. An inner one leaves them, as the load around it may
  // still fail and has to take them back.
  if (first == 0) loading_.clear();
  return added;
}

Asset* Assets::Find(std::string_view name) {
  // Also finds an asset that is still being read, which is what ends a circle of references.
  if (const auto found = loaded_.find(name); found != loaded_.end()) {
    return found->second.content.get();
  }
  if (const Element* root = FindXml(name)) {
    // XML comes before any file with an extension, so of "a.xml" and "a.png" the first is taken.
    const AssetKind* kind = AssetKind::Find(root->name);
    return &Add(name, xml_.find(name)->second.source,
                kind ? kind->make() : MakeAsset<ObjectTemplate>(),
                [root](Asset& asset) { asset.ReadXml(*root); });
  }
  for (const AssetKind* kind : AssetKind::All()) {
    // Kinds without a dot are named after XML elements, which were dealt with above.
    if (!kind->files.starts_with('.')) continue;
    const std::string fileName = std::string(name).append(kind->files);
    const auto file = ReadFile(fileName);
    if (!file) continue;
    return &Add(name, file->source, kind->make(),
                [&](Asset& asset) { At({fileName}, [&] { asset.ReadBytes(file->bytes); }); });
  }
  return nullptr;
}

Asset& Assets::LoadAny(std::string_view name) {
  if (Asset* asset = Find(name)) return *asset;
  throw AssetError(fmt::format("there is no asset \"{}\"", name));
}

void Assets::ThrowOtherClass(std::string_view name, const std::type_info& wanted) {
  throw AssetError(fmt::format("the asset \"{}\" is no {}", name, PlainNameOf(wanted)));
}

const Theme& Assets::GetTheme() {
  static const Theme kEmpty;
  // Find comes first because Load throws for a missing asset. A theme that is damaged still
  // throws.
  return Find("theme") ? Load<Theme>("theme") : kEmpty;
}

}  // namespace vorn
