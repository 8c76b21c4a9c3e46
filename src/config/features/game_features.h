// The tunables of the client: budgets, presentation and test aids that live on the device, not in
// the game's design data. Developers change them there, and a prototype session changes some.
#pragma once

#include <cstdint>
#include <limits>
#include <span>
#include <string>
#include <string_view>
#include <variant>

#include "foundation/math/vector3.h"
#include "records/config/enums.h"

namespace vorn {

namespace config {
struct PrototypeConfig;
}
class Preferences;
struct Tunable;

std::span<const Tunable> AllTunables();

struct GameFeatures {
  using BooleanOrDontCare = config::BooleanOrDontCare;

#define TUNABLE(type, name, ...) type name = __VA_ARGS__;
#define UNUSED_TUNABLE(type, name, ...) \
 private:                               \
  type name = __VA_ARGS__;              \
                                        \
 public:
#include "config/features/tunables.inc"
#undef UNUSED_TUNABLE
#undef TUNABLE

  // The one set of the running client, which loads the stored ones at its start. Whoever needs
  // them refers to it; only a world keeps a copy, frozen when it is built.
  static GameFeatures& Instance();
  // What a headless program goes by, so that a battle comes out the same on every machine.
  static const GameFeatures& Defaults();

  // The stored set that the client starts with.
  static constexpr std::string_view kDefaultPreset = "DEFAULT";

  // Takes over a stored set; what that lacks stays as it is. Without a readable one it gives false
  // and changes nothing.
  bool Load(const Preferences& preferences, std::string_view preset = kDefaultPreset);
  void Save(Preferences& preferences, std::string_view preset = kDefaultPreset) const;
  static void Delete(Preferences& preferences, std::string_view preset = kDefaultPreset);

  // Names that are no tunable and values that can't be read are passed over.
  void ProcessProtoConfig(const config::PrototypeConfig& prototypeConfig);

  // What is not as usual, for a developer to read; empty when everything is.
  std::string DescribeChanges(const GameFeatures& usual) const;

  bool operator==(const GameFeatures&) const = default;

 private:
  friend std::span<const Tunable> AllTunables();
};

// For whoever treats the tunables alike, such as an editor.
struct Tunable {
  std::string_view name;
  std::variant<int32_t GameFeatures::*, float GameFeatures::*, bool GameFeatures::*,
               config::BooleanOrDontCare GameFeatures::*, Vector3 GameFeatures::*>
      member;
  bool isUsed;  // or to change it does nothing
};

}  // namespace vorn
