// What a log message is made of: text, characters, flags, numbers, enums (by their Name(e)),
// exceptions, pointers and optionals ("NULL" when empty) and lists of all these. Any other type
// becomes a part by an overload beside it: `void WriteText(CharArray& out, const T& value)`.
#pragma once

#include <concepts>
#include <exception>
#include <iterator>
#include <string>
#include <string_view>
#include <type_traits>

#include "foundation/logging/char_array.h"

namespace vorn {

inline void WriteText(CharArray& out, const CharArray& text) {
  out.Write(text.View());
}

template <class T>
void WritePart(CharArray& out, const T& part) {
  if constexpr (std::same_as<T, bool>) {
    out.Write(part ? "True" : "False");
  } else if constexpr (std::same_as<T, char>) {
    out.Write(part);
  } else if constexpr (WholeNumber<T>) {
    out.WriteRaw(part);
  } else if constexpr (std::floating_point<T>) {
    out.WriteShortest(part);
  } else if constexpr (std::is_enum_v<T>) {
    if constexpr (requires { std::string_view(Name(part)); }) {
      const auto& name = Name(part);
      if (!std::string_view(name).empty()) {
        out.Write(std::string_view(name));
        return;
      }
    }
    out.WriteRaw(static_cast<int64_t>(part));
  } else if constexpr (std::convertible_to<const T&, const char*>) {
    const char* text = part;
    out.Write(text ? text : "NULL");
  } else if constexpr (std::convertible_to<const T&, std::string_view>) {
    out.Write(std::string_view(part));
  } else if constexpr (requires { WriteText(out, part); }) {
    WriteText(out, part);
  } else if constexpr (std::convertible_to<const T&, std::string>) {  // a file's path
    out.Write(std::string_view(std::string(part)));
  } else if constexpr (std::derived_from<T, std::exception>) {
    out.Write(part.what());
  } else if constexpr (requires { std::begin(part) != std::end(part); }) {
    bool first = true;
    for (const auto& element : part) {
      if (!first) out.Write(' ');
      first = false;
      WritePart(out, element);
    }
  } else {
    static_assert(
        requires { part ? *part : *part; },
        "this type needs a WriteText(CharArray&, const T&) beside it");
    if (part) {
      WritePart(out, *part);
    } else {
      out.Write("NULL");
    }
  }
}

// A part of any type on its way to the logger, which is no template. It lives as long as the call.
class LogPart {
 public:
  LogPart(const char* text)
      : value_(text), write_([](CharArray& out, const void* value) {
          WritePart(out, static_cast<const char*>(value));
        }) {}
  template <class T>
  LogPart(const T& part)
      : value_(&part), write_([](CharArray& out, const void* value) {
          WritePart(out, *static_cast<const T*>(value));
        }) {}

  void WriteTo(CharArray& out) const { write_(out, value_); }

 private:
  const void* value_;
  void (*write_)(CharArray& out, const void* value);
};

}  // namespace vorn
