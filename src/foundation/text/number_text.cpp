/*
 * Writes numbers as text with the player's signs and separators. For floats, Format takes rounded
 * digits from RoundedDigits, pads them and adds sign and separators; AddCommasToLong uses Group
 * directly. The results of the AddCommas functions then pass through the translator, so a language
 * can add to them.
 */
#include "foundation/text/number_text.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "foundation/math/rounding.h"
#include "foundation/text/lang.h"

namespace vorn {
namespace {

NumberFormat playerFormat;

std::string Group(std::string_view digits, const NumberFormat& format) {
  std::string text;
  for (size_t i = 0; i < digits.size(); ++i) {
    // A separator goes where a multiple of three digits is left, so 1234567 gets one before the 2
    // and the 5. A sign would count as a digit and mustn't be passed in.
    if (i > 0 && (digits.size() - i) % 3 == 0) text += format.groupSeparator;
    text += digits[i];
  }
  return text;
}

// The number times 10^decimals, as digits. A float is good for seven digits: 0.35f is 0.34999999,
// but means 0.35 and rounds to 0.4.
std::string RoundedDigits(float number, int decimals) {
  double power = 1;
  for (int i = 0; i < decimals; ++i) power *= 10;
  const double scaled = std::fabs(double{number}) * power;
  // For 0.35f and one decimal, `scaled` is about 3.49999994 and this stops at 1'000'000. The seven
  // digits are 3500000; half of `fraction` added and the division done, 4 is left.
  int64_t fraction = 10'000'000;  // how finely the seven digits divide a whole
  while (fraction > 1 && scaled * static_cast<double>(fraction) >= 1e7) fraction /= 10;
  // The whole part alone has seven digits or more here, and may be too large for an int64_t.
  if (fraction == 1) return fmt::format("{:.0f}", Round(scaled));
  const auto sevenDigits = static_cast<int64_t>(Round(scaled * static_cast<double>(fraction)));
  return fmt::to_string((sevenDigits + fraction / 2) / fraction);
}

std::string Format(float number, int decimals, bool grouped, const NumberFormat& format) {
  if (!std::isfinite(number)) return fmt::to_string(number);
  std::string digits = RoundedDigits(number, decimals);
  const auto places = static_cast<size_t>(decimals);
  // One digit must stand before the separator: 0.05 with two decimals is "5", then "005", and in
  // the end "0.05".
  if (digits.size() <= places) digits.insert(0, places + 1 - digits.size(), '0');
  // What rounds to zero gets no sign, such as -0.04 with one decimal.
  const bool negative = number < 0 && digits.find_first_not_of('0') != std::string::npos;

  const auto whole = std::string_view(digits).substr(0, digits.size() - places);
  std::string text = negative ? format.negativeSign : "";
  text += grouped ? Group(whole, format) : whole;
  if (places > 0) text += format.decimalSeparator + digits.substr(whole.size());
  return text;
}

std::string TranNumber(std::string_view text) {
  return Lang::Tran("number", {{"number", text}}, "[number]");
}

}  // namespace

const NumberFormat& PlayerNumberFormat() {
  return playerFormat;
}
void SetPlayerNumberFormat(NumberFormat format) {
  playerFormat = std::move(format);
}

std::string FormatFixed(float number, int decimals, const NumberFormat& format) {
  return Format(number, decimals, false, format);
}

std::string FormatGrouped(float number, int decimals, const NumberFormat& format) {
  return Format(number, decimals, true, format);
}

std::string AddCommasToLong(int64_t number) {
  const std::string text = fmt::to_string(number);
  if (number >= 0) return TranNumber(Group(text, playerFormat));
  // Cut from the text instead of negating the number, as the smallest int64_t has no positive
  // counterpart.
  const auto digits = std::string_view(text).substr(1);
  return TranNumber(playerFormat.negativeSign + Group(digits, playerFormat));
}

std::string AddCommasToFloat(float number, int numDecimals) {
  const float magnitude = std::fabs(number);
  if (magnitude >= 0.01f && magnitude <= 0.99f) return TranNumber(FormatFixed(number, 1));
  // Above 1, a fraction under 0.06 is dropped: 5.05 gives 5.
  if (numDecimals > 0 && number - std::trunc(number) >= 0.06f) {
    return TranNumber(FormatFixed(number, numDecimals));
  }
  return TranNumber(FormatGrouped(number, 0));
}

std::string AddXQuantityToString(std::string_view text, int32_t quantity, bool reverseIt,
                                 bool evenForOneItem) {
  if (quantity <= 1 && !evenForOneItem) return std::string(text);
  // [Quantity] stands for the text and [Number] for the count: "Sword" and 3 make "Sword x3".
  return Lang::Tran(reverseIt ? "number-x-quantity" : "quantity-x-number",
                    {{"Quantity", text}, {"Number", std::to_string(quantity)}},
                    "[Quantity] x[Number]");
}

std::string AddOrdinalLoc(int32_t number) {
  struct Ordinal {
    std::string_view key, fallback;
  };
  static constexpr Ordinal kOrdinals[] = {{"ordinal-1", "[num]st"},
                                          {"ordinal-2", "[num]nd"},
                                          {"ordinal-3", "[num]rd"},
                                          {"ordinal-4", "[num]th"}};
  // 11 to 13 and 111 to 113 take "th", while 21 takes "st". Zero and negative numbers also get the
  // last entry.
  const bool teen = number / 10 % 10 == 1;
  const int32_t digit = number % 10;
  const auto& [key, fallback] = kOrdinals[!teen && digit >= 1 && digit <= 3 ? digit - 1 : 3];
  return Lang::Tran(key, {{"num", AddCommasToNumber(number)}}, fallback);
}

std::string Percent(float fraction, std::string_view format) {
  const int64_t percent = RoundToEvenInt(fraction * 100);
  // A zero starts without digits, so the zeros in `format` decide whether it shows. With "00", 5
  // becomes "05".
  std::string digits = percent == 0 ? "" : fmt::to_string(std::abs(percent));
  const auto minDigits = static_cast<size_t>(std::count(format.begin(), format.end(), '0'));
  if (digits.size() < minDigits) digits.insert(0, minDigits - digits.size(), '0');
  return percent < 0 ? playerFormat.negativeSign + digits : digits;
}

}  // namespace vorn
