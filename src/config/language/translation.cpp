/*
 * Reads the text for a language out of a single translation record, with a fallback language
 * behind it, and builds the record versions of the Lang functions on that. The pointers and
 * references it returns point into the record, so they last no longer than it does.
 */
#include "config/language/translation.h"

#include "foundation/collections/lists.h"
#include "foundation/text/lang.h"
#include "records/config/lang.h"

namespace vorn {

using langconfig::Translation;

namespace {

bool HasKey(const Translation* translation) {
  return translation && !translation->id.empty();
}

}  // namespace

const std::string* FindText(const Translation& translation, std::string_view language) {
  const auto* entry =
      Find(translation.extensions, [&](const auto& each) { return each.key == language; });
  return entry ? &entry->value : nullptr;
}

const std::string* FindTextOrFallback(const Translation& translation, std::string_view language) {
  const std::string* text = FindText(translation, language);
  // Only a missing entry leads to the fallback language. An entry that is there but empty is
  // returned as it is, and GetText then shows the id.
  return text ? text : FindText(translation, Lang::kFallbackLanguage);
}

const std::string& GetText(const Translation& translation, std::string_view language) {
  const std::string* text = FindTextOrFallback(translation, language);
  return text && !text->empty() ? *text : translation.id;
}

bool HasText(const Translation& translation, std::string_view language) {
  // Asks for this very language; a text in the fallback language does not count.
  const std::string* text = FindText(translation, language);
  return text && !text->empty();
}

std::string Lang::Tran(const Translation* translation) {
  return HasKey(translation) ? GetText(*translation, CurrentLanguage()) : "";
}

std::string Lang::TranDesc(const Translation* translation, bool allowFactionLookup) {
  // Passes on only the id, so the text is looked up by key and the record's own entries are not
  // read here.
  return HasKey(translation) ? TranDesc(translation->id, {}, allowFactionLookup) : "";
}

bool Lang::HasTran(const Translation* translation) {
  return HasKey(translation) && HasText(*translation, CurrentLanguage());
}

}  // namespace vorn
