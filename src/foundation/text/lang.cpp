/*
 * Fetches texts by id from the calling thread's translator. The lookups all end in TranIn, which
 * passes on whose wording is wanted, or fills the marks of the fallback itself while no translator
 * is installed. SetTranslator therefore has to run on each thread that wants translated texts.
 */
#include "foundation/text/lang.h"

#include <utility>

namespace vorn::Lang {
namespace {

thread_local const ITranslator* installed = nullptr;

std::string TranIn(Wording wording, std::string_view id, Replacements replacements,
                   std::optional<std::string_view> fallback) {
  return installed ? installed->Tran(id, replacements, fallback, wording)
                   : ReplaceString(fallback.value_or(""), replacements);
}

}  // namespace

std::string Tran(std::string_view id, Replacements replacements,
                 std::optional<std::string_view> fallback, bool allowFactionLookup) {
  return TranIn(allowFactionLookup ? Wording::OfPlayer() : Wording::Common(), id, replacements,
                fallback);
}

std::string TranForFaction(std::string_view id, std::string_view factionId,
                           Replacements replacements, std::optional<std::string_view> fallback) {
  return TranIn(Wording::OfFaction(factionId), id, replacements, fallback);
}

std::string GetDescId(std::string_view id) {
  return std::string(id) + "_desc";
}

std::string TranDesc(std::string_view id, Replacements replacements, bool allowFactionLookup) {
  // The id is a temporary string that lives until the call has returned; a view of it kept in a
  // variable would dangle.
  return Tran(GetDescId(id), replacements, {}, allowFactionLookup);
}

std::string TranDescForFaction(std::string_view id, std::string_view factionId) {
  return TranForFaction(GetDescId(id), factionId);
}

bool HasTran(std::string_view id) {
  return installed && installed->HasTran(id);
}

std::string_view CurrentLanguage() {
  return installed ? installed->CurrentLanguage() : kFallbackLanguage;
}

std::string ReplaceString(std::string_view text, Replacements replacements) {
  std::string result(text);
  // One name at a time over the whole text, so a later name also finds its marks inside values put
  // in before.
  for (const auto& [name, value] : replacements) {
    for (size_t start = 0; (start = result.find('[', start)) != std::string::npos;) {
      const auto rest = std::string_view(result).substr(start + 1);
      if (rest.starts_with(name) && rest.substr(name.size()).starts_with(']')) {
        result.replace(start, name.size() + 2, value);
        // Goes on behind the value, or a value that holds its own mark would be replaced without
        // end.
        start += value.size();
      } else {
        ++start;
      }
    }
  }
  return result;
}

std::string MakeStandardReplacements(std::string text, std::string_view factionId) {
  if (!installed) return text;
  return installed->MakeStandardReplacements(std::move(text), factionId);
}

void SetTranslator(const ITranslator* translator) {
  installed = translator;
}

}  // namespace vorn::Lang
