/*
 * Turns XML text into Element values that carry their file and line, and gives errors a place.
 * ParseXml lets pugixml build its tree and XmlConverter copies that, node by node, into plain
 * values, so nothing refers to the pugixml document afterwards. FailAt throws a type private to
 * this source, by which RethrowAt tells an error that has its place already.
 */
#include "engine/templates/element.h"

#include <fmt/format.h>

#include <algorithm>
#include <pugixml.hpp>

#include "engine/assets/asset.h"

namespace vorn {
namespace {

class PlacedError : public AssetError {
  using AssetError::AssetError;
};

class XmlConverter {
 public:
  XmlConverter(std::string_view text, const std::string& file) : file_(file) {
    for (size_t i = 0; i < text.size(); ++i) {
      if (text[i] == '\n') lineEnds_.push_back(static_cast<ptrdiff_t>(i));
    }
  }

  FilePlace PlaceOf(ptrdiff_t offset) const {
    const auto linesBefore = std::ranges::lower_bound(lineEnds_, offset) - lineEnds_.begin();
    return {file_, static_cast<int>(linesBefore) + 1};
  }

  Element Convert(const pugi::xml_node& node, int depth) const {
    constexpr int kMaxDepth = 64;
    Element element{.name = node.name(), .place = PlaceOf(node.offset_debug())};
    // parse_default drops comments and text of white space alone, so what isn't an element here is
    // real text.
    if (node.type() != pugi::node_element) FailAt(element.place, "text belongs into an attribute");
    if (depth > kMaxDepth) FailAt(element.place, "nested too deeply");
    for (const pugi::xml_attribute& attribute : node.attributes()) {
      // The names lie in one buffer as they did in the text.
      const FilePlace place = PlaceOf(node.offset_debug() + (attribute.name() - node.name()));
      if (element.Find(attribute.name())) {
        FailAt(place, fmt::format("\"{}\" is given twice", attribute.name()));
      }
      element.attributes.push_back({attribute.name(), attribute.value(), place});
    }
    for (const pugi::xml_node& child : node) element.children.push_back(Convert(child, depth + 1));
    return element;
  }

 private:
  const std::string& file_;
  std::vector<ptrdiff_t> lineEnds_;
};

}  // namespace

void FailAt(const FilePlace& place, std::string_view what) {
  throw PlacedError(place.line > 0 ? fmt::format("{}:{}: {}", place.file, place.line, what)
                                   : fmt::format("{}: {}", place.file, what));
}

// Must be called while an exception is being handled, as the bare throw needs one. An error with a
// place passes unchanged, so of nested At() calls the innermost one names the place.
void RethrowAt(const FilePlace& place) {
  try {
    throw;
  } catch (const PlacedError&) {
    throw;
  } catch (const std::runtime_error& error) {
    FailAt(place, error.what());
  }
}

const Attribute* Element::Find(std::string_view attribute) const {
  // Searches from the back, since styles and uses put the stronger value behind the weaker one.
  const auto found =
      std::ranges::find(attributes.rbegin(), attributes.rend(), attribute, &Attribute::name);
  return found == attributes.rend() ? nullptr : &*found;
}

const std::string& Element::Required(std::string_view attribute) const {
  const Attribute* found = Find(attribute);
  if (!found) FailAt(place, fmt::format("<{}> needs \"{}\"", name, attribute));
  return found->value;
}

Element ParseXml(std::string_view text, const std::string& file) {
  const XmlConverter converter(text, file);
  pugi::xml_document document;
  const pugi::xml_parse_result result =
      document.load_buffer(text.data(), text.size(), pugi::parse_default, pugi::encoding_utf8);
  if (!result) FailAt(converter.PlaceOf(result.offset), result.description());
  const pugi::xml_node top = document.document_element();
  if (const pugi::xml_node second = top.next_sibling()) {
    FailAt(converter.PlaceOf(second.offset_debug()), "a file has one top element");
  }
  return converter.Convert(top, 0);
}

}  // namespace vorn
