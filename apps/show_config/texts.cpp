/*
 * Links a language config once on construction, then finds a key's English text by scanning its
 * translation's extensions for the first one under "en".
 */
#include "texts.h"

#include <utility>

#include "records/record.h"

namespace vorn {

Texts::Texts(langconfig::LangConfig config) : config_(std::move(config)) {
  veskel::VeskelRoot root;
  root.Register(config_);
  veskel::Link(config_, root);
}

std::string Texts::Get(std::string_view key) const {
  if (const langconfig::Translation* translation = config_.GetTranslationById(key)) {
    for (const auto& text : translation->extensions) {
      if (text.key == "en") return text.value;
    }
  }
  return std::string(key);
}

}  // namespace vorn
