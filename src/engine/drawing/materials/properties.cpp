/*
 * Stores named values and keywords in plain lists that are searched from the front. Names compare
 * fast because equal texts share one string, and a PropertyName is just a pointer to it.
 */
#include "engine/drawing/materials/properties.h"

#include <algorithm>
#include <set>
#include <unordered_map>

#include "engine/drawing/textures/texture.h"

namespace vorn {

PropertyName::PropertyName(std::string_view text) {
  // Nodes of a std::set never move and nothing is erased, so the pointers hold while names are
  // added. std::less<> lets find take a string_view without making a string.
  static std::set<std::string, std::less<>> known;
  const auto found = known.find(text);
  text_ = &*(found == known.end() ? known.emplace(text).first : found);
}

PropertyName TilingOf(PropertyName texture) {
  // The address can be the key, as it is unique to its text. "_MainTex" gives "_MainTex_ST", which
  // is put together only once.
  static std::unordered_map<const std::string*, PropertyName> known;
  const auto found = known.find(&texture.Text());
  if (found != known.end()) return found->second;
  return known.emplace(&texture.Text(), texture.Text() + "_ST").first->second;
}

void Properties::Set(PropertyName name, const Texture* value) {
  Store(name, Handle<const Texture>(value));
}

void Properties::Store(PropertyName name, Value value) {
  // Replaced in place, so that a name occurs once and keeps its position, which operator==
  // compares as well.
  if (const Value* earlier = Find(name)) {
    *const_cast<Value*>(earlier) = std::move(value);
  } else {
    values_.emplace_back(name, std::move(value));
  }
}

const Properties::Value* Properties::Find(PropertyName name) const {
  for (const auto& [key, value] : values_) {
    if (key == name) return &value;
  }
  return nullptr;
}

bool Properties::HasNewPixels() const {
  return std::ranges::any_of(values_, [](const auto& each) {
    const auto* texture = std::get_if<Handle<const Texture>>(&each.second);
    return texture && *texture && (*texture)->gpuCopy && (*texture)->gpuCopy->isStale;
  });
}

void Properties::SetKeyword(PropertyName keyword, bool on) {
  if (!on) {
    // Does nothing if the keyword isn't there.
    std::erase(keywords_, keyword);
  } else if (!HasKeyword(keyword)) {
    keywords_.push_back(keyword);
  }
}

bool Properties::HasKeyword(PropertyName keyword) const {
  return std::ranges::find(keywords_, keyword) != keywords_.end();
}

}  // namespace vorn
