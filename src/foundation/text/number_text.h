// Numbers as the player reads them, with the separators of the player's language. Logs and the
// simulation have fixed ones: see CharArray.
#pragma once

#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>

namespace vorn {

struct NumberFormat {
  std::string groupSeparator = ",";
  std::string decimalSeparator = ".";
  std::string negativeSign = "-";
};

// Set with the language, on the main thread.
const NumberFormat& PlayerNumberFormat();
void SetPlayerNumberFormat(NumberFormat format);

// 1234.5 with two decimals as "1234.50", grouped as "1,234.50". Halves are rounded away from zero.
std::string FormatFixed(float number, int decimals,
                        const NumberFormat& format = PlayerNumberFormat());
std::string FormatGrouped(float number, int decimals,
                          const NumberFormat& format = PlayerNumberFormat());

// The following go through the translation of "number", so that a language can reshape numbers.

// 1234567 as "1,234,567".
std::string AddCommasToLong(int64_t number);

// A number of 0.01 to 0.99, whatever its sign, has one decimal: "0.5". Any other is whole, unless
// it is above zero and its fraction is worth showing (0.06 or more): then it has `numDecimals`, and
// no group separators.
std::string AddCommasToFloat(float number, int numDecimals);

template <std::integral T>
std::string AddCommasToNumber(T number) {
  return AddCommasToLong(static_cast<int64_t>(number));
}
inline std::string AddCommasToNumber(float number) {
  return AddCommasToFloat(number, 0);
}

// "Crystal x3", in one of two word orders that a language can give. A single one is the bare text,
// unless `evenForOneItem`.
std::string AddXQuantityToString(std::string_view text, int32_t quantity, bool reverseIt,
                                 bool evenForOneItem);

// 3 as "3rd".
std::string AddOrdinalLoc(int32_t number);

// The fraction 0.125 as "12", halves rounded to even and without a percent sign. The format is
// made of "#" and "0"; it has one "0" for each digit that is always written, so "###" leaves
// nothing of zero.
std::string Percent(float fraction, std::string_view format);

}  // namespace vorn
