/*
 * Keeps the colours, layers and styles that templates refer to by name. ReadElement fills one map
 * for each kind, and the lookups throw Mistake for a missing name, except FindStyle, which returns
 * null. A style copies its bases while it is read, so these must be defined before it.
 */
#include "engine/templates/theme.h"

#include <fmt/format.h>

#include <cctype>

#include "engine/templates/setting_text.h"

namespace vorn {
namespace {

template <class Map>
const auto& Named(const Map& map, std::string_view what, std::string_view name) {
  const auto found = map.find(name);
  if (found == map.end()) throw Mistake(fmt::format("the theme has no {} \"{}\"", what, name));
  return found->second;
}

template <class Map, class Value>
void Define(Map& map, const Element& element, Value value) {
  // emplace leaves an existing entry alone, so a second definition is reported and the first one
  // stays.
  if (!map.emplace(element.Required("name"), std::move(value)).second) {
    throw Mistake(fmt::format("\"{}\" is defined twice", element.Required("name")));
  }
}

int LayerNumbered(std::string_view text) {
  const int32_t layer = Parsed<int32_t>(text);
  if (layer < 0 || layer >= kLayerCount) throw Mistake(fmt::format("there is no layer {}", layer));
  return layer;
}

}  // namespace

Color Theme::ColorNamed(std::string_view name) const {
  return Named(colors_, "colour", name);
}

int Theme::LayerNamed(std::string_view name) const {
  // A leading digit decides: "5" is parsed and checked against kLayerCount, anything else is
  // looked up. The cast is needed because isdigit is undefined for negative values.
  const bool isNumber = !name.empty() && std::isdigit(static_cast<unsigned char>(name[0]));
  return isNumber ? LayerNumbered(name) : Named(layers_, "layer", name);
}

Theme::Style Theme::StylesNamed(std::string_view names) const {
  Style all;
  for (const std::string_view name : Words(names)) {
    const Style& style = Named(styles_, "style", name);
    all.insert(all.end(), style.begin(), style.end());
  }
  return all;
}

const Theme::Style* Theme::FindStyle(std::string_view name) const {
  const auto found = styles_.find(name);
  return found == styles_.end() ? nullptr : &found->second;
}

bool Theme::ReadElement(const Element& element, Reading& /*reading*/) {
  if (element.name == "color") {
    Define(colors_, element, Parsed<Color>(element.Required("value")));
  } else if (element.name == "layer") {
    Define(layers_, element, LayerNumbered(element.Required("index")));
  } else if (element.name == "style") {
    const Attribute* bases = element.Find("style");
    // The attributes of the bases go first and the style's own after them, so its own hold. A base
    // with color="text" and a style with color="dim" leave both in the list, "dim" last.
    Style style = bases ? StylesNamed(bases->value) : Style();
    for (const Attribute& attribute : element.attributes) {
      if (attribute.name != "name" && attribute.name != "style") style.push_back(attribute);
    }
    Define(styles_, element, std::move(style));
  } else {
    return false;
  }
  return true;
}

REGISTER_ASSET(Theme, "theme");

}  // namespace vorn
