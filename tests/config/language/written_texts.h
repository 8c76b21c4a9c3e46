// A language config that a test writes in place:
//
//   const Translator translator(WrittenTexts({{"attack", "Attack"}, {"attack", "Attaque", "fr"}}));
#pragma once

#include <initializer_list>
#include <string_view>

#include "foundation/collections/lists.h"
#include "records/config/lang.h"

namespace vorn {

struct WrittenText {
  std::string_view id;
  std::string_view text;
  std::string_view language = "en";
};

inline langconfig::LangConfig WrittenTexts(std::initializer_list<WrittenText> texts) {
  langconfig::LangConfig config;
  for (const WrittenText& written : texts) {
    auto* record = Find(config.translations, [&](auto& each) { return each.id == written.id; });
    if (!record) record = &config.translations.emplace_back();
    record->id = written.id;
    auto& entry = record->extensions.emplace_back();
    entry.key = written.language;
    entry.value = written.text;
  }
  return config;
}

}  // namespace vorn
