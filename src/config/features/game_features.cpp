/*
 * Carries the tunables between GameFeatures, JSON and plain text by way of one table that pairs
 * each name with a pointer to its member. AllTunables holds that table, and std::visit picks the
 * ToJson, FromJson or Parse that suits the member's type. PackagedTunables starts from the
 * built-in values, and KeptTunables lays the saved preset over the result. Bad values are treated
 * by source: in the package they throw, in a saved preset they are logged and the whole preset is
 * dropped, and in the prototype config they are skipped.
 */
#include "config/features/game_features.h"

#include <charconv>
#include <cmath>
#include <nlohmann/json.hpp>
#include <optional>
#include <stdexcept>

#include "config/features/packaged_tunables.h"
#include "foundation/logging/log_part.h"
#include "foundation/text/letter_case.h"
#include "records/config/game.h"
#include "system/files/folder.h"
#include "system/files/preferences.h"
#include "system/logging/engine_log.h"

namespace vorn {
namespace {

using config::BooleanOrDontCare;
using Json = nlohmann::json;

std::string KeyOf(std::string_view preset) {
  return "FeatureFlags_" + std::string(preset);
}

// The name has to match exactly, case included.
std::optional<BooleanOrDontCare> ParseBooleanOrDontCare(std::string_view text) {
  for (const auto& member : config::kBooleanOrDontCareType.members) {
    if (member.name == text) return static_cast<BooleanOrDontCare>(member.value);
  }
  return {};
}

template <class T>
Json ToJson(const T& value) {
  return value;
}
Json ToJson(BooleanOrDontCare value) {
  return Name(value);
}
Json ToJson(const Vector3& value) {
  // Becomes an array of three numbers, the form that FromJson reads back by position.
  return {value.x, value.y, value.z};
}

// These throw for a value of another type.
template <class T>
void FromJson(const Json& json, T& value) {
  value = json.get<T>();
}
void FromJson(const Json& json, BooleanOrDontCare& value) {
  const auto parsed = ParseBooleanOrDontCare(json.get<std::string>());
  if (!parsed) throw std::invalid_argument("unknown value " + json.dump());
  value = *parsed;
}
void FromJson(const Json& json, Vector3& value) {
  // A missing element makes at() throw; elements after the third are ignored.
  value = {json.at(0).get<float>(), json.at(1).get<float>(), json.at(2).get<float>()};
}

Json ToJson(const GameFeatures& features) {
  Json json = Json::object();
  for (const Tunable& tunable : AllTunables()) {
    std::visit([&](auto member) { json[std::string(tunable.name)] = ToJson(features.*member); },
               tunable.member);
  }
  return json;
}

// The following leave the value alone when the text is none of its type.

template <class Number>
void Parse(std::string_view text, Number& value) {
  Number parsed;
  const char* const end = text.data() + text.size();
  const auto [rest, error] = std::from_chars(text.data(), end, parsed);
  // The whole text must be one finite number. "12" passes, while "12px", " 12" and "+12" don't,
  // and neither does "1.5" for an integer. `parsed` has no value until the error check succeeds,
  // so that check must come first.
  if (error == std::errc() && rest == end && std::isfinite(static_cast<double>(parsed))) {
    value = parsed;
  }
}
void Parse(std::string_view text, bool& value) {
  if (EqualsIgnoreCase(text, "true")) value = true;
  if (EqualsIgnoreCase(text, "false")) value = false;
}
void Parse(std::string_view text, BooleanOrDontCare& value) {
  value = ParseBooleanOrDontCare(text).value_or(value);
}
void Parse(std::string_view, Vector3&) {}  // has no text form

}  // namespace

std::span<const Tunable> AllTunables() {
  // Static storage keeps the returned span valid for the whole run. The last field only marks an
  // entry as used or not; saving and loading here treat both alike.
  static constexpr Tunable kTunables[] = {
#define TUNABLE(type, name, ...) {#name, &GameFeatures::name, true},
#define UNUSED_TUNABLE(type, name, ...) {#name, &GameFeatures::name, false},
#include "config/features/tunables.inc"
#undef UNUSED_TUNABLE
#undef TUNABLE
  };
  return kTunables;
}

GameFeatures& GameFeatures::Instance() {
  static GameFeatures instance;
  return instance;
}

const GameFeatures& GameFeatures::Defaults() {
  static const GameFeatures defaults;
  return defaults;
}

bool GameFeatures::Load(const Preferences& preferences, std::string_view preset) {
  const std::string text = preferences.GetString(KeyOf(preset));
  if (text.empty()) return false;
  try {
    const auto json = Json::parse(text).get<Json::object_t>();
    // Values go into a copy first, so one that throws halfway leaves this object as it was.
    // Tunables that the preset doesn't mention keep their present values, and names that no
    // tunable has are ignored.
    GameFeatures loaded = *this;
    for (const Tunable& tunable : AllTunables()) {
      const auto value = json.find(tunable.name);
      if (value == json.end()) continue;
      std::visit([&](auto member) { FromJson(value->second, loaded.*member); }, tunable.member);
    }
    *this = loaded;
    return true;
  } catch (const std::exception& error) {
    WriteEngineLog(EngineLogType::Error,
                   std::string("Error deserializing feature config: ") + error.what());
    return false;
  }
}

GameFeatures PackagedTunables(const Folder& packagedResources) {
  GameFeatures features;
  // A package without the resource counts as an empty object, which leaves the built-in values.
  // Comments are allowed in the JSON.
  const Json json = Json::parse(packagedResources.Read("tunables").value_or("{}"), /*cb=*/nullptr,
                                /*allow_exceptions=*/true, /*ignore_comments=*/true);
  for (const auto& entry : json.items()) {
    const auto tunable = std::ranges::find(AllTunables(), entry.key(), &Tunable::name);
    // Unlike in Load, an unknown name is an error here.
    if (tunable == AllTunables().end()) throw std::invalid_argument("no tunable " + entry.key());
    std::visit([&](auto member) { FromJson(entry.value(), features.*member); }, tunable->member);
  }
  return features;
}

GameFeatures KeptTunables(const Folder& packagedResources, const Preferences& preferences) {
  GameFeatures features = PackagedTunables(packagedResources);
  // The result can be ignored: if nothing usable is saved, the packaged values stand.
  features.Load(preferences);
  return features;
}

void GameFeatures::Save(Preferences& preferences, std::string_view preset) const {
  // Every tunable is written, not just the changed ones, so a saved preset later covers the
  // packaged value of each.
  const Json json = ToJson(*this);
  WriteEngineLog(EngineLogType::Log, "serialized config: " + json.dump(2));
  preferences.SetString(KeyOf(preset), json.dump());
}

void GameFeatures::Delete(Preferences& preferences, std::string_view preset) {
  preferences.DeleteKey(KeyOf(preset));
}

void GameFeatures::ProcessProtoConfig(const config::PrototypeConfig& prototypeConfig) {
  for (const auto& extension : prototypeConfig.extensions) {
    for (const Tunable& tunable : AllTunables()) {
      if (tunable.name != extension.key) continue;
      // When a key occurs twice, the last value that parses wins. Vectors can't be set this way.
      std::visit([&](auto member) { Parse(extension.value, this->*member); }, tunable.member);
    }
  }
}

std::string GameFeatures::DescribeChanges(const GameFeatures& usual) const {
  CharArray lines;
  for (const Tunable& tunable : AllTunables()) {
    std::visit(
        [&](auto member) {
          // Vectors are left out at compile time, so a difference in one of them alone gives an
          // empty text.
          if constexpr (!std::is_same_v<decltype(member), Vector3 GameFeatures::*>) {
            if (this->*member == usual.*member) return;
            lines.Write(tunable.name);
            lines.Write(" is ");
            WritePart(lines, this->*member);
            lines.Write(" instead of ");
            WritePart(lines, usual.*member);
            lines.Write('\n');
          }
        },
        tunable.member);
  }
  return lines.Length() == 0 ? "" : "Feature Flags are non default:\n" + lines.ToString();
}

}  // namespace vorn
