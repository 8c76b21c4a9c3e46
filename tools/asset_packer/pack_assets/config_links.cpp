/*
 * Resolves the paths in the game config to asset files and writes the small XML documents that
 * lead from an asset id to its file. FindLinks makes the links; FilesAs turns one into files under
 * a given name, if need be after ToLowVariant has pointed it at the reduced asset. Wrong paths are
 * added to `mistakes` and the search goes on, so that one run tells of them all.
 */
#include "asset_packer/pack_assets/config_links.h"

#include <fmt/format.h>

#include <filesystem>
#include <optional>
#include <pugixml.hpp>
#include <sstream>

#include "asset_packer/make_assets/asset_list.h"
#include "config/broken_references.h"
#include "config/game_data.h"
#include "content/bundles/resource_link.h"

namespace vorn {
namespace {

// With any extension.
std::optional<std::string> FindFile(const Files& assets, const std::string& name) {
  const std::string start = name + ".";
  for (auto file = assets.lower_bound(start);
       file != assets.end() && file->first.starts_with(start); ++file) {
    // The prefix alone isn't enough: "a." also begins "a.low.xml", which sorts before "a.xml" but
    // is the asset "a.low".
    if (AssetNameOf(file->first) == name) return file->first;
  }
  return std::nullopt;
}

bool HasSprite(const std::string& xml, const std::string& sprite) {
  pugi::xml_document document;
  document.load_string(xml.c_str());
  // pugixml answers with null nodes where something is missing, so a document without an atlas
  // simply gives false.
  return document.child("atlas").find_child_by_attribute("sprite", "name", sprite.c_str());
}

// A path names an asset or, as "ui/sprites/gold" does, a sprite. An extension is left aside.
std::optional<AssetLink> FindTarget(const Files& assets, const std::string& path) {
  // For "ui/sprites/gold" an asset of that name comes first. Failing that, the sprite "gold" is
  // looked up in the atlas "ui/sprites.xml".
  const std::filesystem::path name = AssetNameOf(path);
  if (auto file = FindFile(assets, name)) {
    // The client tells by the path whether it gets a texture that it must give back.
    if (ResourceLink::IsJpeg(*file) != ResourceLink::IsJpeg(path)) return std::nullopt;
    return AssetLink{.file = *file};
  }
  const auto atlas = assets.find(name.parent_path().string() + ".xml");
  if (atlas == assets.end() || !HasSprite(atlas->second, name.filename())) return std::nullopt;
  return AssetLink{.file = atlas->first, .sprite = name.filename()};
}

}  // namespace

// A JPEG linked as "x" gives "x-color.jpegdata", perhaps "x-alpha.jpegdata", and "x.xml", which
// names them. Other assets aren't copied: "x.xml" refers to them by name.
Files AssetLink::FilesAs(const std::string& linkName, const Files& assets) const {
  Files files;
  pugi::xml_document document;
  pugi::xml_node link = document.append_child("link");
  const auto carry = [&](const char* setting, const std::string& jpeg, std::string_view suffix) {
    const std::string name = linkName + std::string(suffix);
    link.append_attribute(setting) = name.c_str();
    // The bytes come from the `assets` passed in, so the same link carries smaller images when
    // given the low set. The file must be in there, or at() throws.
    files[name + ".jpegdata"] = assets.at(jpeg);
  };
  if (ResourceLink::IsJpeg(file)) {
    carry("jpeg", file, "-color");
    // The alpha channel is a separate asset: for "a" it is "a_alpha". Without one the image has no
    // alpha link.
    if (const auto alpha = FindFile(assets, AssetNameOf(file) + "_alpha")) {
      carry("alphaJpeg", *alpha, "-alpha");
    }
  } else {
    link.append_attribute("resource") = AssetNameOf(file).c_str();
    if (!sprite.empty()) link.append_attribute("sprite") = sprite.c_str();
  }
  std::ostringstream text;
  document.save(text, "", pugi::format_no_declaration);
  files[linkName + ".xml"] = text.str();
  return files;
}

AssetLink AssetLink::ToLowVariant(const Files& assets) const {
  AssetLink low = *this;
  // An asset without a low variant stands in for itself.
  low.file = FindFile(assets, AssetNameOf(file) + std::string(kLowSuffix)).value_or(file);
  return low;
}

std::vector<AssetLink> FindLinks(const GameData& config, const AssetList& list, const Files& assets,
                                 Mistakes& mistakes) {
  for (const auto& [record, field, id] : FindBrokenReferences(config)) {
    mistakes.insert(fmt::format("{}: {} names \"{}\", which is no record", record, field, id));
  }

  const auto find = [&](const std::string& record, const std::string& path) {
    auto target = FindTarget(assets, path);
    if (!target) {
      mistakes.insert(fmt::format("{}: there is no asset \"{}\"", record, path));
    } else if (list.PlaceOf(target->file).kind == AssetPlace::Kind::kLeftOut) {
      mistakes.insert(fmt::format("{}: \"{}\" is left out of the game", record, path));
    }
    // A target that is left out is returned all the same. Its mistake is already recorded, and
    // that keeps PackAssets from writing anything.
    return target;
  };

  std::vector<AssetLink> links;
  for (const config::MavelAsset& asset : config.mavelAssets) {
    if (const auto target = find("mavelAssets " + asset.id, asset.path)) {
      links.push_back({asset.id, asset.hasLODs, target->file, target->sprite});
    }
  }
  for (const config::CanvasConfig& canvas : config.canvases) {
    // Scenes are looked up just for the mistakes this may add; they get no link.
    for (const auto& entry : canvas.sceneBundle) find("canvases " + canvas.id, entry.scene);
  }

  return links;
}

}  // namespace vorn
