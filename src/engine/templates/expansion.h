// The first step from a template's XML to its objects: puts in the templates that it uses, their
// parameters, slots and overrides, and the theme's styles. The engine's README has the language.
#pragma once

#include <string_view>

#include "engine/templates/element.h"

namespace vorn {

bool NamesComponent(const Element& element);  // it begins with a capital

// What is left are objects, components and the elements of their settings. Throws AssetError.
Element Expand(const Element& written);

// The element that has this id in this scope, or null. "frame.title" is the "title" of the template
// that "frame" uses. `findPlain(scope, id)` finds an id without a dot.
template <class FindPlain>
const Element* FindById(const FindPlain& findPlain, IdScope scope, std::string_view id) {
  const size_t dot = id.find('.');
  const Element* found = findPlain(scope, id.substr(0, dot));
  if (!found || dot == id.npos) return found;
  for (const IdScope inner : found->scopes) {
    if (inner <= scope) continue;
    if (const Element* within = FindById(findPlain, inner, id.substr(dot + 1))) return within;
  }
  return nullptr;
}

}  // namespace vorn
