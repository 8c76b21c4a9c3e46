// Every text that the sources ask for by its key exists in every language of the demo game.
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <map>
#include <regex>
#include <set>
#include <sstream>
#include <string>

#include "source_tree.h"

namespace vorn {
namespace {

using Languages = std::set<std::string>;

std::string Read(const std::filesystem::path& file) {
  std::ostringstream text;
  text << std::ifstream(file).rdbuf();
  return text.str();
}

// Goes through the ids and keys in the order in which they are written: an id opens a text, and
// the keys up to the next id are its languages. A text spread over several files is gathered under
// one entry.
std::map<std::string, Languages> ReadTexts() {
  std::map<std::string, Languages> texts;
  for (const auto& file : std::filesystem::directory_iterator(SourceTree() / "demo/language")) {
    const std::string records = Read(file.path());
    const std::regex field(R"re(\b(id|key): "([^"]*)")re");
    // Null until the first id, so that keys before it are passed over. The pointer stays valid
    // while texts are added, since a std::map doesn't move its elements.
    Languages* ofText = nullptr;
    for (std::sregex_iterator at(records.begin(), records.end(), field), end; at != end; ++at) {
      if ((*at)[1] == "id") {
        ofText = &texts[(*at)[2]];
      } else if (ofText) {
        ofText->insert((*at)[2]);
      }
    }
  }
  return texts;
}

// What the call has in quotes, but for the names of replacements, which stand in braces.
std::string WordsOfCall(const std::string& code, size_t openingParenthesis) {
  std::string words;
  int depth = 0, braces = 0;
  for (size_t i = openingParenthesis; i < code.size(); ++i) {
    if (code[i] == '"') {
      const size_t start = i + 1;
      // A backslash skips the character after it, so an escaped quote doesn't end the string.
      // Brackets within the string aren't counted either, because the loop stops on the closing
      // quote.
      for (++i; code[i] != '"'; ++i) i += code[i] == '\\';
      // Depth 1 means the call's own arguments. Strings in calls nested within it are left out.
      if (depth == 1 && braces == 0) words += code.substr(start, i - start) + "\n";
    }
    braces += (code[i] == '{') - (code[i] == '}');
    depth += (code[i] == '(') - (code[i] == ')');
    if (depth == 0) break;
  }
  return words;
}

// A fallback such as "[Min] - [Max]" serves in any language.
bool NeedsNoTranslation(const std::string& fallback) {
  // The example leaves only a dash between spaces, while a fallback such as "[Count] left" keeps
  // its word and needs a translation. An empty fallback counts as needing one.
  return !fallback.empty() &&
         !std::regex_search(std::regex_replace(fallback, std::regex(R"(\[\w+\])"), ""),
                            std::regex("[A-Za-z]"));
}

// The result is a record ready to be filled in, listing just the languages that lack the text. It
// is empty when none does.
std::string Missing(const std::string& key, const Languages& has) {
  std::string extensions;
  for (const char* language : {"en", "de"}) {
    if (has.contains(language)) continue;
    extensions += std::string("  extensions { key: \"") + language + "\" value: \"...\" }\n";
  }
  return extensions.empty() ? "" : "translations {\n  id: \"" + key + "\"\n" + extensions + "}";
}

TEST(Texts, AreInEveryLanguage) {
  for (const auto& [key, languages] : ReadTexts()) {
    if (!languages.empty()) EXPECT_EQ(Missing(key, languages), "");  // else it is no text
  }
}

TEST(Texts, ThoseOfTheSourcesAreInEveryLanguage) {
  const std::map<std::string, Languages> texts = ReadTexts();
  const auto languagesOf = [&](const std::string& key) {
    for (const char* wording : {"", "_L", "_V", "_A", "_D"}) {  // factions may have their own
      // The first wording that exists decides, so a plain key hides those with an ending.
      if (const auto text = texts.find(key + wording); text != texts.end()) return text->second;
    }
    return Languages();
  };
  // Only a key written out in the call and followed by a comma or the closing parenthesis is
  // found. One put together at run time escapes this test.
  const std::regex call(R"re(\bTran(ForFaction)?\(\s*"([^"]+)"\s*[,)])re");
  size_t calls = 0;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(SourceTree() / "src")) {
    if (entry.path().extension() != ".cpp") continue;
    const std::string code = Read(entry.path());
    for (std::sregex_iterator at(code.begin(), code.end(), call), end; at != end; ++at, ++calls) {
      const std::string key = (*at)[2];
      const std::string missing = Missing(key, languagesOf(key));
      const std::string words = WordsOfCall(code, code.find('(', at->position()));
      // The words begin with the key and a line break, so for a key of 4 letters the first 5
      // characters are cut off and the fallback remains.
      if (missing.empty() || NeedsNoTranslation(words.substr(key.size() + 1))) continue;
      ADD_FAILURE() << entry.path().lexically_relative(SourceTree()).string()
                    << " shows a text that players can't read in their language. Write it into a "
                       "file of demo/language:\n"
                    << missing;
    }
  }
  // Guards against a pattern that has stopped matching the calls, which would let the test pass
  // unnoticed.
  EXPECT_GT(calls, 500u);
}

}  // namespace
}  // namespace vorn
