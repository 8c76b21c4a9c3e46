// What some questions about entities depend on besides the records: in whose eyes they are asked.
// Screens fill it in from the player as he is. A battle keeps the one that it began with, so that
// it goes the same way wherever it is played again.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "foundation/text/lang.h"
#include "records/forward.h"

namespace vorn {

class GameData;

// Texts in the player's language. This one has none of them.
class EntityTexts {
 public:
  static const EntityTexts& None();

  virtual ~EntityTexts() = default;

  virtual bool HasTran(std::string_view id) const;

  // With `allowFactionLookup` the wording of the player's faction goes first. A text that doesn't
  // exist gives the fallback or, without one, its id between stars.
  virtual std::string Tran(std::string_view id, Replacements replacements,
                           std::optional<std::string_view> fallback, bool allowFactionLookup) const;

  // The code of the language, such as "en".
  virtual std::string_view CurrentLanguage() const;
};

struct QueryEnv {
  const GameData& data;
  const GameData* baked = nullptr;  // the packaged copy, for what `data` lacks

  bool hasProfile = false;  // there is a player
  const config::FactionConfig* userFaction = nullptr;
  int32_t castleLevel = 0;  // of the player or, in a battle, of the attacker

  // The client features BoostHQScaling and UseSpaceBridgeArrivalForm.
  bool boostScaling = false;
  bool spaceBridgeArrivalForm = false;

  const EntityTexts* texts = &EntityTexts::None();

  // What `find` gives of the game config or, when that is null, of its packaged copy.
  template <class Find>
  auto GetSharedOrBaked(Find find) const {
    const auto* found = find(data);
    return found || !baked ? found : find(*baked);
  }
};

}  // namespace vorn
