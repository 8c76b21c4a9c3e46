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
  bool empty() const { return pairs_.empty(); }

 private:
  std::span<const Replacement> pairs_;
};

// Factions may have their own wording of a text. This says whose is wanted.
struct Wording {
  static Wording OfPlayer() { return {.ofPlayer = true}; }
  static Wording Common() { return {}; }
  static Wording OfFaction(std::string_view id) { return {.factionId = id}; }

  bool ofPlayer = false;
  std::optional<std::string_view> factionId;
};

// What stands behind the functions of the same names below.
class ITranslator {
 public:
  virtual ~ITranslator() = default;
  virtual std::string Tran(std::string_view id, Replacements replacements,
                           std::optional<std::string_view> fallback, Wording wording) const = 0;
  virtual bool HasTran(std::string_view id) const = 0;
  virtual std::string MakeStandardReplacements(std::string text,
                                               std::string_view factionId) const = 0;
  virtual std::string_view CurrentLanguage() const = 0;
};

namespace Lang {

// It stands in where the player's language lacks a text.
inline constexpr std::string_view kFallbackLanguage = "en";

// With `allowFactionLookup` the wording of the player's faction goes first.
std::string Tran(std::string_view id, Replacements replacements,
                 std::optional<std::string_view> fallback = {}, bool allowFactionLookup = true);
inline std::string Tran(std::string_view id) {
  return Tran(id, Replacements());
}
inline std::string Tran(std::string_view id, std::string_view fallback) {
  return Tran(id, Replacements(), fallback);
}
// As a player of that faction would read it.
std::string TranForFaction(std::string_view id, std::string_view factionId,
                           Replacements replacements = {},
                           std::optional<std::string_view> fallback = {});

// The description that goes with a name.
std::string GetDescId(std::string_view id);
std::string TranDesc(std::string_view id, Replacements replacements = {},
                     bool allowFactionLookup = true);
std::string TranDescForFaction(std::string_view id, std::string_view factionId);

// Whether there is a text in the player's own language; one in the fallback language doesn't count.
bool HasTran(std::string_view id);

// A code such as "en" or "zh_CN".
std::string_view CurrentLanguage();

// The text with its "[name]" marks replaced, everywhere they occur.
std::string ReplaceString(std::string_view text, Replacements replacements);

// Fills in the marks that every translation may hold: [UserFaction], [UserRivalFaction], both also
// with "Singular" at the end, and [EventPointsName]. The faction is the player's unless one is
// named.
std::string MakeStandardReplacements(std::string text, std::string_view factionId = {});

// For the calling thread alone, since a translator reads the player as he is; others go on with
// fallbacks. It must live until another one, or nullptr, takes its place.
void SetTranslator(const ITranslator* translator);

}  // namespace Lang
}  // namespace vorn
