// Requirements on what the player owns to fight with: troops, combiners, power cores, boosts. Also
// the stories that are told once about each troop.
#pragma once

#include <string>

#include "model/requirements/predicate_cache.h"

namespace vorn {

// Hands over a maker for each kind of requirement that this file knows.
void RegisterArmyPredicates(const PredicateCache::AddMaker& add);

// ---- Troop stories ----
// A story names troops or combiners by the requirements of owning them, and is told once for each
// of them and each faction.

// Whether the player meets the requirement and hasn't been told the story for it.
bool ShouldShowStory(PlayerProfile& profile, const config::RequirementTemplate& requirement,
                     const config::TroopStoryElement& story);

// Which switch marks the story as told; empty when none does.
std::string GetStorySeenSwitch(const PlayerProfile& profile,
                               const config::RequirementTemplate& requirement,
                               const config::TroopStoryElement& story);

struct StoryText {
  std::string key;                    // empty when there is nothing to tell
  bool isOfAlternateFaction = false;  // then the wording of the player's faction must stay out
};
StoryText GetStoryText(const PlayerProfile& profile, const config::RequirementTemplate& requirement,
                       const config::TroopStoryElement& story);

}  // namespace vorn
