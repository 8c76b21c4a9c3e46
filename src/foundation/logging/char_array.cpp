/*
 * Turns numbers and texts into characters at the end of a CharArray. Whole numbers become digits
 * in a small local array and are then copied with commas or padding, and a float is split into a
 * whole part and decimals that go through those same writers. All of them reach the buffer through
 * Extend, which calls Grow when the room is used up, so chars_ must point at inside_ or at the
 * memory that outside_ owns.
 */
#include "foundation/logging/char_array.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstring>

namespace vorn {
namespace {

constexpr int kMaxDecimalPlaces = 9;
constexpr uint32_t kPowTens[kMaxDecimalPlaces + 1] = {
    1, 10, 100, 1'000, 10'000, 100'000, 1'000'000, 10'000'000, 100'000'000, 1'000'000'000};

struct Digits {
  explicit Digits(uint64_t number)
      : count(static_cast<int>(std::to_chars(text, text + sizeof(text), number).ptr - text)) {}

  char text[20];  // enough for 64 bits
  int count;
};

// The commas count as well: 1234567 has 7 digits and 2 commas, which gives 9.
int GroupedLength(uint64_t number) {
  const int digits = Digits(number).count;
  return digits + (digits - 1) / 3;
}

template <class T>
void WriteDefaultForm(CharArray& out, T number) {
  char text[32];
  const char* end = fmt::format_to(text, "{}", number);
  out.Write(std::string_view(text, static_cast<size_t>(end - text)));
}

}  // namespace

CharArray& CharArray::operator=(const CharArray& other) {
  // Without this test Clear would empty the very text that is to be copied.
  if (this == &other) return *this;
  if (other.length_ <= kInlineCapacity && outside_) {
    // A ring slot that once held a long text must not keep its memory for good.
    outside_.reset();
    chars_ = inside_;
    capacity_ = kInlineCapacity;
  }
  Clear();
  return Write(other.View());
}

void CharArray::Grow(size_t count) {
  capacity_ = std::max(2 * capacity_, length_ + count);
  std::unique_ptr<char[]> grown(new char[capacity_]);
  std::memcpy(grown.get(), chars_, length_);
  // The text has to be copied before this line, which frees the block that chars_ may still point
  // into.
  outside_ = std::move(grown);
  chars_ = outside_.get();
}

CharArray& CharArray::Write(std::string_view text) {
  if (!text.empty()) std::memcpy(Extend(text.size()), text.data(), text.size());
  return *this;
}

CharArray& CharArray::WriteGrouped(bool negative, uint64_t magnitude) {
  const Digits digits(magnitude);
  if (negative) Write('-');
  for (int i = 0; i < digits.count; ++i) {
    // A comma goes in where the digits left are a multiple of three: in 1234 that is at i = 1,
    // with 3 left.
    if (i > 0 && (digits.count - i) % 3 == 0) Write(',');
    Write(digits.text[i]);
  }
  return *this;
}

CharArray& CharArray::WritePlain(bool negative, uint64_t magnitude, int leadingZeroes) {
  const Digits digits(magnitude);
  if (negative) Write('-');
  for (int written = digits.count; written < leadingZeroes; ++written) Write('0');
  return Write(std::string_view(digits.text, static_cast<size_t>(digits.count)));
}

CharArray& CharArray::Write(float number, int maxDecimalPlaces, int minDecimalPlaces) {
  if (number < 0) Write('-');
  const float magnitude = std::fabs(number);
  // The cast below is defined only for values that fit the integer, so huge numbers, infinity and
  // NaN leave here.
  if (!(magnitude < 0x1p63f)) return WriteShortest(magnitude);  // also what is no number

  auto whole = static_cast<uint64_t>(magnitude);
  // 1234 takes 5 places with its comma, so the fraction is rounded to 8 - 5 = 3 decimals.
  const double precision = kPowTens[std::max(0, 8 - GroupedLength(whole))];
  const float exactFraction = magnitude - static_cast<float>(whole);
  const auto fraction = static_cast<float>(std::nearbyint(exactFraction * precision) / precision);

  int places = 0;
  uint32_t decimals = 0;
  if (maxDecimalPlaces > 0 && (fraction > 0.000001f || minDecimalPlaces > 0)) {
    // At most nine places, so that unit and decimals fit in 32 bits.
    places = std::min(std::max(maxDecimalPlaces, minDecimalPlaces), kMaxDecimalPlaces);
    const uint32_t unit = kPowTens[places];
    const float scaled = fraction * static_cast<float>(unit);
    decimals = static_cast<uint32_t>(std::nearbyint(scaled));
    // 9.999 at two places gives 100 hundredths, which carry over and make the whole part 10.
    if (decimals >= unit) {
      decimals -= unit;
      ++whole;
    }
  }
  while (places > std::max(0, minDecimalPlaces) && decimals % 10 == 0) {
    decimals /= 10;
    --places;
  }
  Write(whole);
  // The padding keeps zeros right after the point: 1.05 has decimals 5 and places 2, written as
  // 05.
  if (places > 0) Write('.').WriteRaw(decimals, places);
  return *this;
}

CharArray& CharArray::WriteShortest(float number) {
  WriteDefaultForm(*this, number);
  return *this;
}

CharArray& CharArray::WriteShortest(double number) {
  WriteDefaultForm(*this, number);
  return *this;
}

CharArray& CharArray::WriteVector(float x, float y, float z) {
  return Write('[').Write(x).Write(',').Write(y).Write(',').Write(z).Write("] ");
}

}  // namespace vorn
