// One record of the language config: a text in all languages.
#pragma once

#include <string>
#include <string_view>

#include "records/forward.h"

namespace vorn {

// Null when it has no entry for that language.
const std::string* FindText(const langconfig::Translation& translation, std::string_view language);
// The same, but then that of the fallback language.
const std::string* FindTextOrFallback(const langconfig::Translation& translation,
                                      std::string_view language);

// Its id shows where a translator has left it out, or empty.
const std::string& GetText(const langconfig::Translation& translation, std::string_view language);
bool HasText(const langconfig::Translation& translation, std::string_view language);

namespace Lang {

// For whoever holds the record and not its key. Null, or one without an id, has no text.
std::string Tran(const langconfig::Translation* translation);  // with its marks left as they are
std::string TranDesc(const langconfig::Translation* translation, bool allowFactionLookup = true);
bool HasTran(const langconfig::Translation* translation);

}  // namespace Lang
}  // namespace vorn
