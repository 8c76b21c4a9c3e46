/*
 * Reads and changes single members of GameFeatures through the member pointer that a Tunable
 * holds, whose type decides how the value is treated. Numbers go through TunableNumber: Step and
 * Parse both end in Set, which refuses what a float can't hold, and Text and Steps start from Get.
 * Switches and choices are handled as indices into the list that ChoicesOf gives. These edits
 * touch only the GameFeatures that is passed in; KeepTunable is what writes one of them to the
 * preferences.
 */
#include "devtools/tools/tunable_editing.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <cmath>
#include <limits>

#include "config/features/packaged_tunables.h"
#include "foundation/logging/char_array.h"
#include "foundation/math/rounding.h"
#include "system/files/preferences.h"

namespace vorn {
namespace {

using config::BooleanOrDontCare;

// Indexed by axis_, so 0, 1 and 2 stand for x, y and z; at() throws for any other.
constexpr std::array kAxes{&Vector3::x, &Vector3::y, &Vector3::z};

std::optional<double> ParseNumber(std::string_view text) {
  double value = 0;
  const char* const end = text.data() + text.size();
  const auto [rest, error] = std::from_chars(text.data(), end, value);
  // The whole text has to be a number: "12" passes, while "12a", " 12" and an empty text give
  // nothing.
  return error == std::errc() && rest == end ? std::optional(value) : std::nullopt;
}

std::string ShortestText(float value) {
  return CharArray().WriteShortest(value).ToString();
}

}  // namespace

std::string_view CategoryOf(std::string_view tunable) {
  const size_t underscore = tunable.find('_');
  if (underscore != tunable.npos) return tunable.substr(0, underscore);
  // Without an underscore the second capital ends the category. The search starts at 1 to pass
  // over the first letter and leaves out the last one: "DispatchMissionsEnabled" stops at the M
  // and gives "Dispatch", but "PlanB" gives nothing.
  for (size_t i = 1; i + 1 < tunable.size(); ++i) {
    if (std::isupper(static_cast<unsigned char>(tunable[i]))) return tunable.substr(0, i);
  }
  return {};
}

std::vector<const Tunable*> TunablesByName() {
  std::vector<const Tunable*> sorted;
  for (const Tunable& tunable : AllTunables()) sorted.push_back(&tunable);
  std::ranges::sort(sorted, {}, &Tunable::name);
  return sorted;
}

// ---- Numbers ----

double TunableNumber::Get(const GameFeatures& features) const {
  if (const auto* whole = std::get_if<int32_t GameFeatures::*>(&tunable_.member)) {
    return features.*(*whole);
  }
  const auto* vector = std::get_if<Vector3 GameFeatures::*>(&tunable_.member);
  const float value = vector ? features.*(*vector).*kAxes.at(axis_)
                             : features.*std::get<float GameFeatures::*>(tunable_.member);
  return ParseNumber(ShortestText(value)).value_or(value);  // 0.1 is meant, not 0.100000001
}

bool TunableNumber::Set(GameFeatures& features, double value) const {
  if (const auto* whole = std::get_if<int32_t GameFeatures::*>(&tunable_.member)) {
    // A fraction is cut off here without complaint; Parse refuses one before it gets this far.
    features.*(*whole) = TruncateToInt(value);
    return true;
  }
  // Written as a negation so that NaN is refused too, as a comparison with it is false. Infinity
  // and doubles beyond the range of a float fail as well, before anything is written.
  if (!(std::fabs(value) <= std::numeric_limits<float>::max())) return false;
  const auto* vector = std::get_if<Vector3 GameFeatures::*>(&tunable_.member);
  (vector ? features.*(*vector).*kAxes.at(axis_)
          : features.*std::get<float GameFeatures::*>(tunable_.member)) = static_cast<float>(value);
  return true;
}

std::string TunableNumber::Text(const GameFeatures& features) const {
  const double value = Get(features);
  return IsWhole() ? std::to_string(TruncateToInt(value)) : ShortestText(static_cast<float>(value));
}

std::array<double, 4> TunableNumber::Steps(const GameFeatures& features) const {
  if (IsWhole()) return {1, 5, 10, 100};
  const double size = std::fabs(Get(features));
  // The power of ten nearest to the value on a logarithmic scale. For 250 the logarithm is about
  // 2.4, so the exponent is 2 and the steps are 1, 10, 100 and 1000. For 0.3 it is about -0.5,
  // which rounds to -1 and gives 0.001, 0.01, 0.1 and 1. Zero has no logarithm and is treated like
  // 1.
  const double exponent = size > 0 ? Round(std::log10(size)) : 0;
  const auto power = [&](int more) { return std::pow(10.0, exponent + more); };
  return {power(-2), power(-1), power(0), power(1)};
}

bool TunableNumber::Step(GameFeatures& features, double by) const {
  return Set(features, Get(features) + by);
}

bool TunableNumber::Parse(GameFeatures& features, std::string_view text) const {
  const std::optional<double> value = ParseNumber(text);
  // For a whole number "2.5" is refused, as cutting it to 2 changes it, while "2.0" is accepted.
  // Set comes last, so a refused text leaves the features untouched.
  return value && (!IsWhole() || *value == TruncateToInt(*value)) && Set(features, *value);
}

// ---- Choices ----

std::vector<std::string> ChoicesOf(const Tunable& tunable) {
  if (std::holds_alternative<bool GameFeatures::*>(tunable.member)) return {"OFF", "ON"};
  std::vector<std::string> names;
  if (std::holds_alternative<BooleanOrDontCare GameFeatures::*>(tunable.member)) {
    for (const auto& member : config::kBooleanOrDontCareType.members)
      names.emplace_back(member.name);
  }
  return names;
}

size_t GetChoice(const GameFeatures& features, const Tunable& tunable) {
  if (const auto* on = std::get_if<bool GameFeatures::*>(&tunable.member)) return features.*(*on);
  const auto value = features.*std::get<BooleanOrDontCare GameFeatures::*>(tunable.member);
  const auto& members = config::kBooleanOrDontCareType.members;
  // The index is a position in the list of members, not the value itself. A value that no member
  // has gives the number of members, one past the last choice.
  return std::ranges::find(members, static_cast<int32_t>(value),
                           [](const auto& member) { return member.value; }) -
         members.begin();
}

// The choice has to be an index into what ChoicesOf gives for the same tunable. For a switch 1 is
// on and anything else is off.
void SetChoice(GameFeatures& features, const Tunable& tunable, size_t choice) {
  if (const auto* on = std::get_if<bool GameFeatures::*>(&tunable.member)) {
    features.*(*on) = choice == 1;
  } else {
    features.*std::get<BooleanOrDontCare GameFeatures::*>(tunable.member) =
        static_cast<BooleanOrDontCare>(config::kBooleanOrDontCareType.members[choice].value);
  }
}

// ---- Keeping ----

void KeepTunable(const GameFeatures& features, const Tunable& tunable, Preferences& preferences,
                 const Folder& packagedResources) {
  // Starts from what is stored, not from the features in use, so that other edits that were only
  // tried out are not stored along with this one.
  GameFeatures stored = KeptTunables(packagedResources, preferences);
  std::visit([&](auto member) { stored.*member = features.*member; }, tunable.member);
  stored.Save(preferences);
  preferences.Save();
}

}  // namespace vorn
