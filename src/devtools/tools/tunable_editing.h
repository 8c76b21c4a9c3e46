// The rules of the tunables screen: how the tunables are grouped, and how one is changed by steps
// and by typing.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "config/features/game_features.h"

namespace vorn {

class Folder;
class Preferences;

// "Deploy" of "Deploy_EdgeWidth", "Dispatch" of "DispatchMissionsEnabled". Some have none.
std::string_view CategoryOf(std::string_view tunable);
std::vector<const Tunable*> TunablesByName();

// A number that can be stepped: a tunable, or one of the three of a vector.
class TunableNumber {
 public:
  explicit TunableNumber(const Tunable& tunable, size_t axis = 0)
      : tunable_(tunable), axis_(axis) {}

  std::string Text(const GameFeatures& features) const;
  // Ever larger ones, to go up or down by. Those of a fraction fit the size of its present value.
  std::array<double, 4> Steps(const GameFeatures& features) const;

  // False for what the tunable can't be, and then nothing changes.
  bool Step(GameFeatures& features, double by) const;
  bool Parse(GameFeatures& features, std::string_view text) const;

 private:
  bool IsWhole() const { return std::holds_alternative<int32_t GameFeatures::*>(tunable_.member); }
  double Get(const GameFeatures& features) const;
  bool Set(GameFeatures& features, double value) const;

  const Tunable& tunable_;
  size_t axis_;
};

// A switch, or a choice that may be left to the game.
std::vector<std::string> ChoicesOf(const Tunable& tunable);  // none for a number
size_t GetChoice(const GameFeatures& features, const Tunable& tunable);
void SetChoice(GameFeatures& features, const Tunable& tunable, size_t choice);

// Has the client start with this value from now on, and leaves the other stored ones as they are.
void KeepTunable(const GameFeatures& features, const Tunable& tunable, Preferences& preferences,
                 const Folder& packagedResources);

}  // namespace vorn
