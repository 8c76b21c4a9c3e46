// A player of the Lumarch, whose first troops are lum-vanguard-1, lum-beacon-1 and lum-mender-1,
// and a hangar with room for four.
#pragma once

#include <string>
#include <vector>

#include "config/language/translator.h"
#include "config/language/written_texts.h"
#include "foundation/logging/captured_log.h"
#include "foundation/text/lang.h"
#include "model/army/troops/player_troops.h"
#include "model/context/demo_player.h"
#include "model/profile/player_faction.h"

namespace vorn {

// The members are built after the DemoPlayer base and before the constructor's body, so troops can
// bind to user, and log already exists when the faction and the hangar are set.
struct DemoArmy : DemoPlayer {
  explicit DemoArmy(const GameData& data = DemoGame()) : DemoPlayer(data) {
    user.Faction().SetFaction(data.GetFactionConfigById("lumarch"));
    // The result is dereferenced at once, so data must contain hangar-1.
    World().Build(*data.GetBuildingById("hangar-1"));
  }

  // In place of the first troops.
  void SetTroops(const std::vector<std::string>& ids) {
    // The records carry nothing but an id, so the other fields keep their defaults. Loading them
    // replaces what the player had.
    model::TroopLevelsTO to;
    for (const std::string& id : ids) to.levels.emplace_back().troopId = id;
    troops.PopulateFromTroopsTO(to);
  }

  // Takes the id of a line, such as lum-vanguard, not of a level, such as lum-vanguard-1. The
  // result is empty for a line the player lacks.
  OwnedTroop Get(const std::string& line) { return troops.GetTroopLevelByUpgradePathId(line); }

  // Goes the way of a battle's result, and adds to what the troop has: 99 and then 1 make 100.
  void AddXp(const std::string& troopId, int32_t xp) {
    model::BattleResultTO result;
    model::TroopExperienceEarnedTO& earned = result.troopsExperienceEarned.emplace_back();
    earned.troopId = troopId;
    earned.xpEarned = xp;
    troops.AddExperience(result);
  }

  int32_t Stock(config::ResourceType type) { return user.resources.Get(type); }

  CapturedLog log;
  PlayerTroops& troops = user.Troops();
};

// Gives the key of a text that has no fallback.
class KeysAsTexts : public Translator {
 public:
  explicit KeysAsTexts(langconfig::LangConfig texts = {}) : Translator(std::move(texts)) {}

  // A fallback that the caller gives still wins over the key.
  std::string Tran(std::string_view id, Replacements replacements,
                   std::optional<std::string_view> fallback, Wording wording) const override {
    return Translator::Tran(id, replacements, fallback.value_or(id), wording);
  }
};

inline const config::TroopTemplate* Troop(std::string_view id) {
  return DemoGame().GetTroopById(id);
}

inline std::vector<std::string> Ids(const TroopList& troops) {
  std::vector<std::string> ids;
  for (const config::TroopTemplate* troop : troops) ids.push_back(troop->id);
  return ids;
}

}  // namespace vorn
