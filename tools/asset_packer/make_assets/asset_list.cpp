/*
 * Reads the XML list of places and finds the place that an asset file belongs to. The constructor
 * hands each element to Add, which makes a place or a copy of it and refuses unknown elements and
 * attributes. AddPlace compares each new place with the earlier ones, so that no entry stands in
 * two places. PlaceOf relies on this: the longest entry that matches decides, and there is no tie
 * to settle.
 */
#include "asset_packer/make_assets/asset_list.h"

#include <fmt/format.h>

#include <filesystem>

#include "engine/assets/asset.h"
#include "engine/templates/setting_text.h"
#include "foundation/collections/lists.h"
#include "foundation/text/letter_case.h"

namespace vorn {
namespace {

constexpr std::string_view kTheRest = "*";

// `attributes` is a list of names with spaces between them. An error points at the attribute
// itself, not at its element.
void AllowOnly(const Element& element, std::string_view attributes) {
  for (const Attribute& attribute : element.attributes) {
    if (Contains(Words(attributes), attribute.name)) continue;
    FailAt(attribute.place, fmt::format("<{}> has no \"{}\"", element.name, attribute.name));
  }
}

template <class T>
T ValueOf(const Element& element, std::string_view name) {
  const Attribute* attribute = element.Find(name);
  // A missing attribute gives an empty string or false, so the optional ones need no check at the
  // caller.
  return attribute ? Parsed<T>(attribute->value) : T();
}

// The client finds a scene's bundle by this name.
std::string SceneBundleName(const AssetPlace& place) {
  // "scenes/Home" gives "scene_home", and "scene_home-lod" with variants.
  return "scene_" + ToLower(std::filesystem::path(place.scene).filename().string()) +
         (place.variants ? "-lod" : "");
}

}  // namespace

std::string AssetNameOf(std::string_view file) {
  // Only the last extension goes and the folders stay: "models/keep.low.xml" becomes
  // "models/keep.low".
  return std::filesystem::path(file).replace_extension();
}

AssetList::AssetList(std::string_view xml, const std::string& fileName) : file(fileName) {
  const Element root = ParseXml(xml, fileName);
  // Add throws mistakes without a line; At is given the element's place for them.
  for (const Element& element : root.children) At(element.place, [&] { Add(element); });
}

void AssetList::Add(const Element& element) {
  if (element.name == "bundle") {
    AllowOnly(element, "name scene preload variants holds");
    AddPlace(element, AssetPlace::Kind::kBundle);
  } else if (element.name == "builtIn" || element.name == "leftOut") {
    AllowOnly(element, "holds");
    AddPlace(element,
             element.name == "builtIn" ? AssetPlace::Kind::kBuiltIn : AssetPlace::Kind::kLeftOut);
  } else if (element.name == "copy") {
    AllowOnly(element, "file from");
    copies.push_back({element.Required("file"), element.Required("from")});
  } else {
    throw Mistake(fmt::format("there is no <{}>", element.name));
  }
}

void AssetList::AddPlace(const Element& element, AssetPlace::Kind kind) {
  AssetPlace place{.kind = kind,
                   .scene = ValueOf<std::string>(element, "scene"),
                   .preload = ValueOf<bool>(element, "preload"),
                   .variants = ValueOf<bool>(element, "variants"),
                   .written = element.place};
  if (kind == AssetPlace::Kind::kBundle) {
    // A bundle with a scene is named after it, so a name is required only without one.
    place.name = place.scene.empty() ? element.Required("name") : SceneBundleName(place);
  }
  // The scene counts as an entry of its own bundle, so it can't be held by another place as well.
  const std::string holds = place.scene + " " + ValueOf<std::string>(element, "holds");
  for (const std::string_view entry : Words(holds)) place.holds.emplace_back(entry);

  for (const AssetPlace& other : places) {
    // Places that aren't bundles have no name, so this also limits the list to one <builtIn> and
    // one <leftOut>.
    if (other.kind == kind && other.name == place.name) {
      throw Mistake(fmt::format("line {} has this place already", other.written.line));
    }
    for (const std::string& entry : place.holds) {
      if (!Contains(other.holds, entry)) continue;
      throw Mistake(fmt::format("line {} holds \"{}\" already", other.written.line, entry));
    }
  }
  places.push_back(std::move(place));
}

bool AssetList::Holds(std::string_view entry, std::string_view file) {
  std::string name = AssetNameOf(file);
  // The order matters: "ui/sprites_sheet.low" first loses ".low" and then "_sheet", which leaves
  // "ui/sprites". The other way round "_sheet" would stay.
  for (const std::string_view suffix : {kLowSuffix, kSheetSuffix}) {
    if (name.ends_with(suffix)) name.resize(name.size() - suffix.size());
  }
  // The slash keeps the entry "ui/sprite" from holding "ui/sprites".
  return entry == kTheRest || name == entry || name.starts_with(std::string(entry) + "/");
}

const AssetPlace& AssetList::PlaceOf(std::string_view assetFile) const {
  const AssetPlace* best = nullptr;
  size_t bestLength = 0;
  for (const AssetPlace& place : places) {
    for (const std::string& entry : place.holds) {
      const size_t length = entry == kTheRest ? 0 : entry.size();
      // For "models/keep.xml" the entry "models/keep" with 11 letters beats "models" with 6, and
      // "*" counts as 0, so it wins only when nothing else matches. Two different entries of one
      // length can't both match the same name.
      if (Holds(entry, assetFile) && (!best || length > bestLength)) {
        best = &place;
        bestLength = length;
      }
    }
  }
  if (!best) FailAt({file}, fmt::format("no place holds \"{}\"", assetFile));
  return *best;
}

}  // namespace vorn
