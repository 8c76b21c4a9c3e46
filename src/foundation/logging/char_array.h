// A text buffer (UTF-8) for log lines. Numbers and texts are written straight into it, and short
// texts live inside it, so that composing a message on the stack allocates nothing. The separators
// are "," and "." on every device.
#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

namespace vorn {

// The integers that are numbers, not characters or flags.
template <class T>
concept WholeNumber = std::integral<T> && !std::same_as<T, bool> && !std::same_as<T, char> &&
                      !std::same_as<T, wchar_t> && !std::same_as<T, char8_t> &&
                      !std::same_as<T, char16_t> && !std::same_as<T, char32_t>;

class CharArray {
 public:
  static constexpr size_t kInlineCapacity = 256;  // [bytes]; only longer texts allocate

  CharArray() {}  // not defaulted: the bytes inside stay unset
  CharArray(const CharArray& other) { Write(other.View()); }
  CharArray& operator=(const CharArray& other);

  size_t Length() const { return length_; }
  std::string_view View() const { return {chars_, length_}; }
  std::string ToString() const { return std::string(View()); }
  void Clear() { length_ = 0; }
  bool operator==(const CharArray& other) const { return View() == other.View(); }

  CharArray& Write(char character) {
    *Extend(1) = character;
    return *this;
  }
  CharArray& Write(std::string_view text);
  CharArray& Write(const char* text) { return text ? Write(std::string_view(text)) : *this; }

  // 1234567 as "1,234,567".
  template <WholeNumber T>
  CharArray& Write(T number) {
    return WriteGrouped(number < T{}, Magnitude(number));
  }

  // 1234567 as "1234567"; 7 with two leading zeroes as "07".
  template <WholeNumber T>
  CharArray& WriteRaw(T number, int leadingZeroes = 0) {
    return WritePlain(number < T{}, Magnitude(number), leadingZeroes);
  }

  // 1234.5 as "1,234.5": about eight significant places, rounded half to even, and no more trailing
  // zeros than `minDecimalPlaces` asks for. With a maximum of 0 the fraction is cut off.
  CharArray& Write(float number, int maxDecimalPlaces = 2, int minDecimalPlaces = 0);

  // The fewest digits that read back as the same number.
  CharArray& WriteShortest(float number);
  CharArray& WriteShortest(double number);

  // A position or direction as "[3.5,0,12.25] ", with the blank.
  CharArray& WriteVector(float x, float y, float z);

 private:
  template <WholeNumber T>
  static uint64_t Magnitude(T number) {
    return number < T{} ? 0 - static_cast<uint64_t>(number) : static_cast<uint64_t>(number);
  }

  CharArray& WriteGrouped(bool negative, uint64_t magnitude);
  CharArray& WritePlain(bool negative, uint64_t magnitude, int leadingZeroes);

  // Makes the text `count` bytes longer and gives their start.
  char* Extend(size_t count) {
    if (capacity_ - length_ < count) Grow(count);
    char* start = chars_ + length_;
    length_ += count;
    return start;
  }
  void Grow(size_t count);

  char* chars_ = inside_;
  size_t length_ = 0;
  size_t capacity_ = kInlineCapacity;
  std::unique_ptr<char[]> outside_;
  char inside_[kInlineCapacity];
};

}  // namespace vorn
