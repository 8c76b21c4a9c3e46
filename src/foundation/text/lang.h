// The way to a text in the player's language:
//
//   Lang::Tran("minute-second", {{"minute", "5"}, {"second", "20"}}, "[minute]m [second]s");
//
// The fallback serves while no translator is installed, or when the translator knows no such text.
#pragma once

#include <initializer_list>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace vorn {

// What takes the place of "[name]" in a text.
struct Replacement {
  std::string_view name;
  std::string_view value;
};

// Replacements in the order in which they apply. A view, made to be a parameter.
class Replacements {
 public:
  Replacements() = default;
  Replacements(std::initializer_list<Replacement> pairs) : pairs_(pairs) {}
  Replacements(const std::vector<Replacement>& pairs) : pairs_(pairs) {}

  auto begin() const { return pairs_.begin(); }
  auto end() const { return pairs_.end(); }

 private:
  std::span<const Replacement> pairs_;
};

class ITranslator {
 public:
  virtual ~ITranslator() = default;
  virtual std::string Tran(std::string_view id, Replacements replacements,
                           std::optional<std::string_view> fallback) const = 0;
};

namespace Lang {

std::string Tran(std::string_view id, Replacements replacements,
                 std::optional<std::string_view> fallback = {});
inline std::string Tran(std::string_view id) {
  return Tran(id, Replacements());
}
inline std::string Tran(std::string_view id, std::string_view fallback) {
  return Tran(id, Replacements(), fallback);
}

// The text with its "[name]" marks replaced, everywhere they occur.
std::string ReplaceString(std::string_view text, Replacements replacements);

// The translator must live until another one, or nullptr, takes its place.
void SetTranslator(const ITranslator* translator);

}  // namespace Lang
}  // namespace vorn
