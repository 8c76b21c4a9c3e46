/*
 * Stands between the game and its translator, to know the English for what is on the screen. Tran
 * gives the game its text unchanged and notes the English one beside it in texts_. Of later looks
 * a shown text up there, or puts it together from known pieces, and notes that result too. So a
 * text has to pass through Tran before Of can know it.
 */
#include "driver/english_texts.h"

#include <algorithm>
#include <cctype>
#include <vector>

#include "engine/widgets/text/label.h"
#include "foundation/text/letter_case.h"
#include "foundation/text/number_text.h"
#include "session/client.h"

namespace vorn {
namespace {

bool IsDigit(char letter) {
  return letter >= '0' && letter <= '9';
}

// What stands between two digits belongs to their number, and other bytes to a letter of UTF-8.
bool IsInWord(std::string_view text, size_t at) {
  // At either edge a neighbour is missing, so only letters and digits count; past the end the
  // answer is no, which stops the loop in Of.
  if (at == 0 || at + 1 >= text.size()) return at < text.size() && std::isalnum(text[at]);
  return text[at] < 0 || std::isalnum(text[at]) || (IsDigit(text[at - 1]) && IsDigit(text[at + 1]));
}

std::string WithEnglishSeparators(std::string text) {
  const NumberFormat& format = PlayerNumberFormat();
  // A single pass, so a swapped sign isn't swapped back: where the point groups and the comma is
  // decimal, 1.234,5 becomes 1,234.5.
  for (size_t i = 1; i + 1 < text.size(); ++i) {
    if (!IsDigit(text[i - 1]) || !IsDigit(text[i + 1])) continue;
    if (format.groupSeparator.starts_with(text[i])) {
      text[i] = ',';
    } else if (format.decimalSeparator.starts_with(text[i])) {
      text[i] = '.';
    }
  }
  return text;
}

}  // namespace

EnglishTexts::EnglishTexts()
    : game_(Client::Instance().translator),
      english_(Client::Instance().config, Lang::kFallbackLanguage) {
  Lang::SetTranslator(this);
}

std::string EnglishTexts::Tran(std::string_view id, Replacements replacements,
                               std::optional<std::string_view> fallback, Wording wording) const {
  std::string shown = game_.Tran(id, replacements, fallback, wording);
  if (CurrentLanguage() == Lang::kFallbackLanguage) return shown;
  std::vector<std::string> values;
  // A value may be a translated text itself, such as a name put into a sentence, so it is turned
  // into English first.
  for (const Replacement& each : replacements) values.push_back(Of(std::string(each.value)));
  std::vector<Replacement> inEnglish;
  for (const Replacement& each : replacements) {
    inEnglish.push_back({each.name, values[inEnglish.size()]});
  }
  // If there is no English text and no fallback either, the shown one stands for itself.
  const std::string english = english_.Tran(id, inEnglish, fallback.value_or(shown), wording);
  // Written first, so that for a text that is all capitals the exact English wording replaces this
  // one.
  texts_[ToUpper(shown)] = ToUpper(english);
  texts_[shown] = english;
  if (shown.find('*') != shown.npos || shown.starts_with('[')) LearnSpeech(shown, english);
  return shown;
}

// Each line is shown by itself, without its speaker, and what stands between asterisks in a colour.
void EnglishTexts::LearnSpeech(std::string_view shown, std::string_view english) const {
  constexpr std::string_view kEnds = "]*\n";
  while (!shown.empty() && !english.empty()) {
    // Pieces are paired by their order: [Guard] Hallo *Welt* gives "[Guard", " Hallo " and "Welt",
    // each noted with its English counterpart. It stops when either text is used up.
    const size_t end = std::min(shown.find_first_of(kEnds), shown.size());
    const size_t englishEnd = std::min(english.find_first_of(kEnds), english.size());
    texts_[std::string(shown.substr(0, end))] = english.substr(0, englishEnd);
    shown.remove_prefix(std::min(end + 1, shown.size()));
    english.remove_prefix(std::min(englishEnd + 1, english.size()));
  }
}

// Of a text that was put together from several, the longest pieces that are known.
std::string EnglishTexts::Of(const std::string& shown) const {
  const auto known = texts_.find(shown);
  if (known != texts_.end()) return known->second;
  std::string english;
  for (size_t start = 0, end = 0; start < shown.size(); start = end) {
    std::string piece;
    // Tries the longest piece first and cuts only where a word ends. If "Kaserne" is known as
    // "Barracks", then "Kaserne 1.234" becomes "Barracks", a space and "1,234", provided that the
    // point groups digits.
    for (end = shown.size(); end > start + 1; --end) {
      if (IsInWord(shown, end) && IsInWord(shown, end - 1)) continue;
      const auto found = texts_.find(shown.substr(start, end - start));
      if (found == texts_.end()) continue;
      piece = found->second;
      break;
    }
    if (piece.empty()) {
      // Nothing known starts here: one word or one sign is taken over, so the loop always moves
      // on.
      for (end = start + 1; IsInWord(shown, end) && IsInWord(shown, end - 1);) ++end;
      piece = WithEnglishSeparators(shown.substr(start, end - start));
    }
    english += piece;
  }
  return texts_[shown] = english;
}

std::string EnglishTexts::Of(const Label& label) const {
  if (label.Key().empty()) return Of(label.Text());
  const std::string english = english_.Find(label.Key()).value_or(label.Text());
  // Labels may show their text in capitals; the English one then follows suit, to match what is
  // seen.
  return label.Text() == ToUpper(label.Text()) ? ToUpper(english) : english;
}

}  // namespace vorn
