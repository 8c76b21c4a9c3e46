// Writers write dialogues as scripts inside the translations: a line of text for each thing that is
// said or shown. This turns such a text into the actions that play it.
//
//   [npc-wick:fistpump]Well *done*!       who speaks, and how he moves meanwhile
//   There is more[LineBreak]to do.        he goes on
//   [camera:tag=castle,remove-prompts]    a shot of the world, without the speakers
//
// A line that can't be read becomes a prompt that tells why, so that no text stops a dialogue.
#pragma once

#include <string_view>

#include "session/actions/action_sequence.h"

namespace vorn {

// None for an empty id.
StoredActions ParseDialogue(std::string_view translationId);
StoredActions ParseTranslatedDialogue(std::string_view idForError, std::string_view text);

// The first story that the player should hear now, and that he has heard it; with `compound` all of
// them. None without a player.
StoredActions GetActionsForTroopStory(const config::TroopStoryAction& action, bool compound);

}  // namespace vorn
