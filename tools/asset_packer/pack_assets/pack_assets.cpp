/*
 * Sorts the assets into the places of the asset list, checks each group by loading it, and writes
 * the built-in files, the published bundles with their manifest, and links for use without
 * bundles. Packer::Run reads first, then resolves links, then gathers one package for a place, or
 * a low and a high one if it has variants. These steps share `result_.mistakes`, and nothing is
 * written unless it is still empty, so a failed run leaves the last output as it was.
 */
#include "asset_packer/pack_assets/pack_assets.h"

#include <fmt/format.h>

#include "asset_packer/make_assets/asset_list.h"
#include "asset_packer/pack_assets/config_links.h"
#include "content/bundles/bundle_archive.h"
#include "content/bundles/bundle_manifest.h"
#include "content/bundles/bundle_names.h"
#include "content/bundles/resource_link.h"
#include "content/bundles/zip.h"
#include "foundation/collections/lists.h"
#include "records/record.h"
#include "system/digest/md5.h"
#include "system/files/folder.h"

namespace vorn {
namespace {

using assetbundlesconfig::Bundle;
using PlaceKind = AssetPlace::Kind;

enum class Detail { kLow, kHigh };

std::string BundleNameOf(const AssetPlace& place, Detail detail) {
  const std::string name = place.name + std::string(kBundleExtension);
  // Without variants both details give the same name, so low and high packages depend on the same
  // bundle.
  if (!place.variants) return name;
  return fmt::format("{}.{}", name,
                     detail == Detail::kLow ? kAssetBundleVariantLow : kAssetBundleVariantHigh);
}

// Of "a.low.xml" it is "a.xml"; empty for a file that is no low variant.
std::string FileReplacedBy(const std::string& file) {
  // The name loses one extension at a time: "a.low.xml" gives "a.low", then "a", to which ".xml"
  // is added again.
  const std::string name = AssetNameOf(file);
  if (!name.ends_with(kLowSuffix)) return {};
  return AssetNameOf(name) + file.substr(name.size());
}

// As the loader looks for them when they are in no bundle.
Files BuiltInFilesOf(const AssetLink& link, const Files& assets) {
  // A link with LODs is written three times: under its plain id, under "high/" with the same
  // target, and under "low/" with the low variant, if there is one.
  const auto name = [&](std::string_view folder) {
    return fmt::format("{}/{}{}", kManagedPath, folder, link.id);
  };
  Files files = link.FilesAs(name(""), assets);
  if (link.hasLODs) {
    files.merge(link.FilesAs(name("high/"), assets));
    files.merge(link.ToLowVariant(assets).FilesAs(name("low/"), assets));
  }
  return files;
}

// The files of one place, and for a bundle its entry in the manifest.
struct Package {
  const AssetPlace& place;
  Files files;
  Bundle entry;
};

class Packer {
 public:
  Packer(const AssetList& list, const std::string& environment, const PackFolders& folders)
      : list_(list), environment_(environment), folders_(folders) {}

  PackedAssets Run(const GameData& config) {
    // The order matters: the list and the links are checked against `assets_`, and Gather needs
    // `links_`.
    ReadAssets();
    CheckList();
    links_ = FindLinks(config, list_, assets_, result_.mistakes);

    std::vector<Package> packages;
    const Files low = AssetsAt(Detail::kLow), high = AssetsAt(Detail::kHigh);
    for (const AssetPlace& place : list_.places) {
      if (place.variants) packages.push_back(Gather(place, Detail::kLow, low));
      packages.push_back(Gather(place, Detail::kHigh, high));
    }
    if (result_.mistakes.empty()) {
      WriteBuiltIn(packages);
      WriteBundles(packages);
      WriteUnpackedLinks(high);
    }
    return result_;
  }

 private:
  void ReadAssets() {
    for (const std::string& file : FilesBelow(folders_.assets)) {
      // WriteUnpackedLinks puts its output here. Read back in, the links of an earlier run would
      // pass for assets.
      if (*std::filesystem::path(file).begin() == kManagedPath) continue;
      assets_[file] = ReadFile(folders_.assets / file);
    }
  }

  template <class... Values>
  void Complain(const FilePlace& place, fmt::format_string<Values...> text, Values&&... values) {
    result_.mistakes.insert(fmt::format("{}:{}: {}", place.file, place.line,
                                        fmt::format(text, std::forward<Values>(values)...)));
  }

  void CheckList() {
    for (const AssetPlace& place : list_.places) {
      for (const std::string& entry : place.holds) {
        // An entry that matches no file is most likely misspelt or out of date, so it is a
        // mistake.
        const auto isHeld = [&](const auto& file) { return AssetList::Holds(entry, file.first); };
        if (!Find(assets_, isHeld)) Complain(place.written, "there is no \"{}\"", entry);
      }
    }
    for (const auto& [file, bytes] : assets_) {
      const std::string replaced = FileReplacedBy(file);
      if (replaced.empty()) continue;
      const AssetPlace& place = list_.PlaceOf(file);
      // A low variant needs something to replace. In a bundle it also needs variants, as these are
      // what tells low from high there; built-in assets keep both files side by side.
      if (!assets_.contains(replaced)) {
        result_.mistakes.insert(fmt::format("{}: there is no {}", file, replaced));
      } else if (place.kind == PlaceKind::kBundle && !place.variants) {
        Complain(place.written, "{} needs a bundle with variants", file);
      }
    }
  }

  // In a bundle a low variant has the name of what it replaces.
  Files AssetsAt(Detail detail) const {
    // With "a.xml" and "a.low.xml" in a place with variants, the low set has the bytes of
    // "a.low.xml" under "a.xml", and the high set keeps "a.xml" as it is. Neither has "a.low.xml"
    // any more, so references work unchanged in both. The loop runs over `assets_` because it
    // erases from the copy.
    Files files = assets_;
    for (const auto& [file, bytes] : assets_) {
      const std::string replaced = FileReplacedBy(file);
      if (replaced.empty() || !list_.PlaceOf(file).variants) continue;
      if (detail == Detail::kLow) files[replaced] = bytes;
      files.erase(file);
    }
    return files;
  }

  Package Gather(const AssetPlace& place, Detail detail, const Files& assets) {
    Package package{place};
    Bundle& entry = package.entry;
    entry.id = BundleNameOf(place, detail);
    entry.preload = place.preload;
    for (const auto& file : assets) {
      // Places are told apart by address, so `list_.places` must not be copied or grow while
      // packing.
      if (&list_.PlaceOf(file.first) == &place) package.files.insert(file);
    }
    for (const AssetLink& link : links_) {
      // A link travels with its target, so whoever has the package with the id has the file too.
      if (!package.files.contains(link.file)) continue;
      entry.assetGUIDs.push_back(link.id);
      package.files.merge(place.kind == PlaceKind::kBundle
                              ? link.FilesAs(BundleArchive::LinkName(entry.id, link.id), assets)
                              : BuiltInFilesOf(link, assets));
    }
    if (!place.scene.empty()) package.files.emplace(BundleArchive::kScenesFile, place.scene + "\n");

    // Runs after the links are added, so that they are checked as well. What was read from outside
    // the package becomes a dependency or a mistake.
    for (const auto& [file, neededBy] : CheckAssets(package.files, assets, result_.mistakes)) {
      AddDependency(package, detail, file, neededBy);
    }
    return package;
  }

  // Loading has followed the references to their ends, so one level of dependencies is all.
  void AddDependency(Package& package, Detail detail, const std::string& file,
                     const std::string& neededBy) {
    const AssetPlace& own = package.place;
    const AssetPlace& other = list_.PlaceOf(file);
    // What is left out may need anything, as it isn't shipped, and what is built in is there
    // without a dependency.
    if (own.kind == PlaceKind::kLeftOut || other.kind == PlaceKind::kBuiltIn) return;
    if (other.kind == PlaceKind::kLeftOut) {
      Complain(own.written, "{} needs {}, which is left out", neededBy, file);
    } else if (own.kind == PlaceKind::kBuiltIn) {
      Complain(own.written, "{} is built in and needs {}, which is in the bundle {}", neededBy,
               file, other.name);
    } else if (other.variants && !own.variants) {
      // A package without variants would have to settle for either the low or the high bundle.
      // With variants, low depends on low and high on high.
      Complain(own.written, "{} needs {} of the bundle {}, and so needs variants too", neededBy,
               file, other.name);
    } else if (std::string name = BundleNameOf(other, detail);
               !Contains(package.entry.bundleDependencies, name)) {
      package.entry.bundleDependencies.push_back(std::move(name));
    }
  }

  void WriteBuiltIn(const std::vector<Package>& packages) const {
    OutputFolder folder(folders_.resources / "assets");
    for (const Package& package : packages) {
      if (package.place.kind != PlaceKind::kBuiltIn) continue;
      for (const auto& [file, bytes] : package.files) folder.Write(file, bytes);
    }
    folder.DeleteTheRest();
  }

  void WriteBundles(const std::vector<Package>& packages) {
    const Folder resources(folders_.resources);
    // Read before the manifest is overwritten below. Without one, no earlier bundle is found and
    // all are zipped anew.
    const AssetBundlesDescription earlier = resources.Has(AssetBundlesDescription::kBakedFile)
                                                ? AssetBundlesDescription::LoadBaked(resources)
                                                : AssetBundlesDescription();
    const std::filesystem::path top = "AssetBundles";
    OutputFolder published(folders_.content / top);
    assetbundlesconfig::AssetBundlesConfig config;
    for (const Package& package : packages) {
      if (package.place.kind != PlaceKind::kBundle) continue;
      Bundle& entry = config.bundles_Android.emplace_back(package.entry);
      // The hash is of the files and must be set before ZipOf compares it. The CRC and the size
      // are of the finished zip. PublishedPath is given the entry once all three are filled in.
      entry.mavelHash = DigestOf(package.files);
      const std::string zip = ZipOf(package.files, entry, earlier.Find(entry.id));
      entry.mavelCRC = Crc32(zip);
      entry.bundleSize = std::ssize(zip);
      const std::filesystem::path path = PublishedPath(environment_, entry);
      // The published path begins with `top`, where `published` already is, so that part is taken
      // off.
      published.Write(path.lexically_relative(top), zip);
    }
    // Must wait until the loop is done, since ZipOf reads archives of the last build from this
    // folder.
    published.DeleteTheRest();

    const std::string manifest = veskel::ToBytes(config);
    WriteIfDifferent(resources.PathOf(AssetBundlesDescription::kBakedFile), manifest);
    // The version is the first 8 hex digits of the manifest's own MD5, so it changes with the
    // content. It is set after the baked file is written, as a digest can't cover itself; the
    // baked copy thus lacks it.
    config.version = Md5Hex(manifest).substr(0, 8);
    WriteIfDifferent(resources.PathOf("AssetBundlesConfig"), veskel::ToBytes(config));
  }

  // That of the last build, if its files were the same.
  std::string ZipOf(const Files& files, const Bundle& entry, const Bundle* earlier) {
    // An equal hash says that the files are the same, and the CRC that the archive on disk is
    // still the one described. If it is gone or altered, it is made again and listed as repacked.
    if (earlier && earlier->mavelHash == entry.mavelHash) {
      auto zip = Folder(folders_.content).Read(PublishedPath(environment_, *earlier));
      if (zip && Crc32(*zip) == earlier->mavelCRC) return std::move(*zip);
    }
    result_.repacked.push_back(entry.id);
    return Zip(files);
  }

  // With these a tool or a test finds every asset id without any bundle.
  void WriteUnpackedLinks(const Files& assets) const {
    OutputFolder folder(folders_.assets / kManagedPath);
    for (const AssetLink& link : links_) {
      for (const auto& [file, bytes] : BuiltInFilesOf(link, assets)) {
        // The names start with the managed path and a slash, and `folder` is already there, so
        // both are cut off.
        folder.Write(file.substr(kManagedPath.size() + 1), bytes);
      }
    }
    folder.DeleteTheRest();
  }

  // The Packer keeps references, so the caller's list, environment and folders must outlive it.
  const AssetList& list_;
  const std::string& environment_;
  const PackFolders& folders_;
  Files assets_;
  std::vector<AssetLink> links_;
  PackedAssets result_;
};

}  // namespace

PackedAssets PackAssets(const AssetList& list, const GameData& config,
                        const std::string& environment, const PackFolders& folders) {
  return Packer(list, environment, folders).Run(config);
}

}  // namespace vorn
