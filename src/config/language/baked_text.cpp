/*
 * Picks one text for each listed entry when constructed, in the given language or else the
 * fallback one, and copies it into a map. Lookups then need neither the config nor the language
 * again.
 */
#include "config/language/baked_text.h"

#include <set>

#include "config/language/translation.h"
#include "foundation/logging/logger.h"
#include "records/config/lang.h"

namespace vorn {
namespace {

void ReportRepeatedLanguages(const langconfig::Translation& entry) {
  std::set<std::string_view> languages;
  for (const auto& item : entry.extensions) {
    // Only logs and drops nothing: three entries for one language give two errors.
    if (item.key.empty() || languages.insert(item.key).second) continue;
    Logger::Error(0, "Error -", entry.id, "has multiple entries for", item.key);
  }
}

}  // namespace

BakedText::BakedText(const langconfig::LangConfig& packaged, std::string_view language) {
  if (!packaged.settings) return;
  std::set<std::string_view> keys;
  for (const langconfig::Translation* entry : packaged.settings->bakedTexts()) {
    if (!entry || entry->id.empty() || entry->extensions.empty()) continue;
    // The id is claimed before a text is sought, so a later duplicate is skipped even if the first
    // has no usable language.
    if (!keys.insert(entry->id).second) {
      Logger::Error(0, "Error - PreObbText already contains", entry->id);
      continue;
    }
    ReportRepeatedLanguages(*entry);
    if (const std::string* text = FindTextOrFallback(*entry, language)) texts_[entry->id] = *text;
  }
}

std::string BakedText::GetBakedText(std::string_view id, std::string_view backup) const {
  // An entry with no text in either language was not stored, so it gets the backup too.
  const auto found = texts_.find(id);
  return found == texts_.end() ? std::string(backup) : found->second;
}

}  // namespace vorn
