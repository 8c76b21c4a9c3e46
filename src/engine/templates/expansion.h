// The first step from a template's XML to its objects: puts in the templates that it uses, their
// parameters, slots and overrides, and the theme's styles. The engine's README has the language.
#pragma once

#include <string_view>

#include "engine/templates/element.h"

namespace vorn {

bool NamesComponent(const Element& element);  // it begins with a capital

// What is left are objects, components and the elements of their settings. Throws AssetError.
Element Expand(const Element& written);

// The element below `root`, or itself, that has this id in this scope, or null. "frame.title" is
// the "title" of the template that "frame" uses.
const Element* FindById(const Element& root, IdScope scope, std::string_view id);

}  // namespace vorn
