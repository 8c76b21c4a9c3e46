/*
 * Turns a translated script into actions, line by line. ParseTranslatedDialogue sends camera lines
 * to ParseCameraAction and the rest to SpokenLines, which remembers the last prompt and its type,
 * so that a line without a header can go on with the same speaker. Speakers are looked up in the
 * game data and matched with the troops the player owns. The pieces are views into the text, which
 * must therefore outlive the parsing; what goes into an action is copied.
 */
#include "screens/scripts/dialogue_script.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "config/access/config.h"
#include "config/entities/assets.h"
#include "config/entities/levels.h"
#include "config/entities/query_env.h"
#include "config/entities/same_record.h"
#include "config/entities/troops.h"
#include "config/game_data.h"
#include "content/device/vorn_device.h"
#include "engine/scene/scene.h"
#include "foundation/text/lang.h"
#include "foundation/text/letter_case.h"
#include "foundation/text/split.h"
#include "model/army/troops/player_troops.h"
#include "model/profile/player_faction.h"
#include "model/requirements/army_predicates.h"
#include "records/record.h"
#include "session/session.h"

namespace vorn {
namespace {

constexpr std::string_view kCameraPrefix = "[camera:";
constexpr std::string_view kPowerCore = "powercore";
constexpr std::string_view kNonPlayerCharacter = "npc";

// Keeps empty parts: "a,,b" gives three, and an empty text gives one. Callers rely on that when
// they read the first part unchecked. The parts point into the text.
std::vector<std::string_view> Split(std::string_view text, char separator) {
  std::vector<std::string_view> parts;
  while (true) {
    const size_t end = text.find(separator);
    parts.push_back(text.substr(0, end));
    if (end == std::string_view::npos) return parts;
    text.remove_prefix(end + 1);
  }
}

// What stands between the brackets at the start of the line; nothing if there are none.
std::optional<std::string_view> HeaderOf(std::string_view line) {
  const size_t end = line.find(']');
  // Empty brackets count as no header, so "[]Hello" is spoken as it stands by the last speaker.
  if (!line.starts_with('[') || end == std::string_view::npos || end == 1) return {};
  return line.substr(1, end - 1);
}

// "id=valley, remove-prompts". Nothing, with a warning, if a key is there twice.
std::optional<std::map<std::string_view, std::string_view>> GetDataContents(std::string_view data) {
  std::map<std::string_view, std::string_view> contents;
  // No data is an empty map and not a failure, so a bare "[camera:]" still makes an action.
  if (data.empty()) return contents;
  for (const std::string_view item : Split(data, ',')) {
    const std::vector<std::string_view> pair = Split(item, '=');
    const std::string_view key = Trim(pair[0]);
    // Keys are trimmed, values are not. "id=valley, remove-prompts" gives "id" the value "valley"
    // and "remove-prompts" an empty one, which is why such a flag is asked for with contains.
    if (!contents.try_emplace(key, pair.size() > 1 ? pair[1] : "").second) {
      Logger::WarnCh(LogChannels::Prompts, "A camera line has twice the key", key);
      return {};
    }
  }
  return contents;
}

template <class Action>
veskel::Box<config::BaseAction> Linked(Action action) {
  // An action made here hasn't come with the game data, so it is linked to the data's root by
  // hand.
  veskel::Link(action, Data().Root());
  return action;
}

veskel::Box<config::BaseAction> ParseCameraAction(std::string_view line) {
  const auto header = HeaderOf(line);
  if (!header) return nullptr;
  // The prefix that sent the line here has a colon in it, so there is a second part.
  const auto contents = GetDataContents(Trim(Split(*header, ':')[1]));
  if (!contents) return nullptr;
  const auto valueOf = [&](std::string_view key) {
    const auto found = contents->find(key);
    return std::string(found == contents->end() ? "" : found->second);
  };
  config::DialogCameraAction action;
  action.cameraToMatch_id = valueOf("id");
  action.tagToMatch = valueOf("tag");
  action.clearCharacters = contents->contains("remove-prompts");
  return Linked(std::move(action));
}

// ---- Speakers ----

// Those that the header names after the speaker. What else stands there is none.
std::vector<const config::PowerCoreTemplate*> PowerCoresIn(std::string_view section) {
  std::vector<const config::PowerCoreTemplate*> cores;
  const std::vector<std::string_view> parts = Split(section, ':');
  // Starts behind the speaker's id. In "npc-wick:fistpump:powercore=x" the part "fistpump" has no
  // value and is passed over, then "x" is looked up; an unknown id adds nothing.
  for (size_t i = 1; i < parts.size(); ++i) {
    const std::vector<std::string_view> pair = Split(parts[i], '=');
    if (pair.size() < 2 || Trim(pair[0]) != kPowerCore) continue;
    if (const auto* core = Data().GetPowerCoreById(pair[1])) cores.push_back(core);
  }
  return cores;
}

// As a hologram, if the player hasn't got the troop that speaks. One of the other faction is there
// in person.
bool SpeakingRemotely(const config::FactionConfig* faction, std::string_view characterId,
                      std::string& childTroopTemplate) {
  if (!Session::HasProfile() || !User().Faction().Faction() ||
      Config::IsFeatureEnabled(ClientFeatureType::IgnoreRemoteSpeakingInDialogues)) {
    return false;
  }
  // Leaves childTroopTemplate empty, and the caller falls back to the character's lowest troop.
  if (faction && !SameRecord(faction, User().Faction().Faction())) return false;
  for (const OwnedTroop& owned : User().Troops().GetTroopLevels()) {
    const config::TroopTemplate* troop = Data().GetTroopById(owned->troopId);
    const config::TroopIdentityTemplate* identity = GetTroopIdentity(troop);
    if (!identity || !EqualsIgnoreCase(identity->id, characterId)) continue;
    // Set before the level is checked: a troop at level 0 still tells which template to show, but
    // its speaker stays a hologram. The first match above level 0 ends the search.
    childTroopTemplate = troop->id;
    if (troop->level > 0) return false;
  }
  return true;
}

std::string LowestTroopOf(std::string_view characterId) {
  const auto& identities = Data().troopIdentities;
  const auto identity = std::ranges::find_if(
      identities, [&](const auto& each) { return EqualsIgnoreCase(each.id, characterId); });
  if (identity == identities.end()) return {};
  const auto* line = GetMinimumUpgradePath(Data(), *identity, /*minStars=*/1);
  const auto* troop = line ? GetTroopLevel(Data(), line, /*level=*/1) : nullptr;
  return troop ? troop->id : "";
}

// A real line break ends a line of the script, so writers put [LineBreak] where the spoken text
// itself should break.
std::string SpokenText(std::string_view text) {
  return Lang::ReplaceString(Trim(text), {{"LineBreak", "\n"}});
}

// Reads the lines that are spoken, one after the other.
class SpokenLines {
 public:
  // Keeps a view of the id, so the caller's string has to live as long as this object.
  explicit SpokenLines(std::string_view idForError) : idForError_(idForError) {}

  config::PromptAction Parse(std::string_view line) {
    config::PromptAction prompt;
    // Tappable and pausing together make each line wait for the player's tap.
    prompt.tappable = prompt.pause = prompt.once = true;
    prompt.childScale = 1;
    if (const auto header = HeaderOf(line)) {
      // Each header changes the type, even if it names the same speaker again. With a default A
      // and its opposite B, where B's opposite is A, three headers give A, B, A. A type without an
      // opposite falls back to the default.
      type_ =
          type_ && type_->opposite() ? type_->opposite() : Data().UIConfig().defaultDialogueType();
      const std::string_view section = Trim(Split(*header, ',')[0]);
      // Skips the header and its two brackets: "npc-wick:fistpump" has 17 characters, so the text
      // starts at index 19.
      ReadSpeaker(section, SpokenText(line.substr(header->size() + 2)), prompt);
    } else {
      // Before any header GoOn fails, but its message still needs a type to be shown in.
      if (!type_) type_ = Data().UIConfig().defaultDialogueType();
      GoOn(line, prompt);
    }
    if (type_) prompt.prefab_id = type_->prefab_id;
    veskel::Link(prompt, Data().Root());
    // Failed lines are kept too, so a line without a header that follows one goes on under its
    // message.
    last_ = prompt;
    return prompt;
  }

 private:
  void ReadSpeaker(std::string_view section, std::string text, config::PromptAction& prompt) {
    const std::vector<std::string_view> parts = Split(section, ':');
    if (parts.size() > 1) prompt.prefabAnimationTrigger = parts[1];
    const std::string characterId(parts[0]);
    const auto* character =
        GetCharacterTemplate({.data = Data(), .baked = &Config::SharedBaked()}, characterId);
    if (!character) {
      return Fail(fmt::format("Character '{}' is missing!", characterId), std::move(text), prompt);
    }

    // The text comes first and the name second. GoOn and Fail keep to that order, as GoOn reads
    // the name back from index 1.
    prompt.strings = {std::move(text), Lang::Tran(character->name)};
    prompt.childPrefab_id = GetPrefabId(*character, Service<VornDevice>().isLowPerformance);
    prompt.faction_id = character->faction_id;
    prompt.childOffsetY = character->portraitHeight;
    prompt.childScale = character->portraitScale;
    // An id with "npc" anywhere in it gets no troop, and its speaker is never a hologram.
    if (characterId.find(kNonPlayerCharacter) == std::string::npos) {
      std::string& troop = prompt.childTroopTemplate_id;
      prompt.speakingRemotely = SpeakingRemotely(character->faction(), characterId, troop);
      if (troop.empty()) troop = LowestTroopOf(characterId);
    }
    for (const config::PowerCoreTemplate* core : PowerCoresIn(section)) {
      // Each field is filled by the first core that has it, so attachments and material may come
      // from two different cores.
      if (prompt.attachments.empty()) prompt.attachments = core->attachments;
      if (prompt.troopMaterial_id.empty()) prompt.troopMaterial_id = core->LOD0TroopMaterial_id;
    }
  }

  void GoOn(std::string_view text, config::PromptAction& prompt) {
    if (!last_) return Fail("No character specified!", {}, prompt);
    prompt.strings = {SpokenText(text), last_->strings[1]};
    prompt.childPrefab_id = last_->childPrefab_id;
    prompt.faction_id = last_->faction_id;
    prompt.speakingRemotely = last_->speakingRemotely;
    prompt.childTroopTemplate_id = last_->childTroopTemplate_id;
  }

  void Fail(const std::string& why, std::string text, config::PromptAction& prompt) const {
    const std::string message = fmt::format("Dialogue '{}': {}", idForError_, why);
    Logger::WarnCh(LogChannels::Prompts, message);
    // The reason stands where the speaker's name would, so it can be read on the screen.
    prompt.strings = {std::move(text), message};
  }

  const std::string_view idForError_;
  const config::DialogueActionType* type_ = nullptr;
  std::optional<config::PromptAction> last_;
};

}  // namespace

StoredActions ParseDialogue(std::string_view translationId) {
  if (translationId.empty()) return {};
  return ParseTranslatedDialogue(translationId, Lang::Tran(translationId));
}

StoredActions ParseTranslatedDialogue(std::string_view idForError, std::string_view text) {
  StoredActions actions;
  SpokenLines spoken(idForError);
  bool movesCamera = false;
  for (std::string_view line : Split(text, '\n')) {
    line = Trim(line);
    if (line.empty()) continue;
    // Tested before any header is read, since a camera line has brackets as well. With the feature
    // off such a line is dropped, not spoken.
    if (!line.starts_with(kCameraPrefix)) {
      actions.emplace_back(spoken.Parse(line));
    } else if (Config::IsFeatureEnabled(ClientFeatureType::DialogueCameraActionsEnabled)) {
      // A camera line that can't be read leaves no action, and without any shot the closing action
      // below isn't needed either.
      if (auto shot = ParseCameraAction(line)) {
        actions.push_back(std::move(shot));
        movesCamera = true;
      }
    }
  }
  // Without a shot to take, it gives the world's camera back.
  if (movesCamera) actions.emplace_back(config::DialogCameraAction());
  return actions;
}

StoredActions GetActionsForTroopStory(const config::TroopStoryAction& action, bool compound) {
  StoredActions actions;
  const config::TroopStoryElement* story = action.troopStory();
  if (!Session::HasProfile() || !story || !story->dialogueScript ||
      story->dialogueScript->dialogue.empty()) {
    return actions;
  }
  for (const config::RequirementTemplate* requirement : story->troopRequirements()) {
    if (!requirement || !ShouldShowStory(User(), *requirement, *story)) continue;
    const StoryText text = GetStoryText(User(), *requirement, *story);
    const std::string script = Lang::Tran(text.key, {}, {}, !text.isOfAlternateFaction);
    // The script is translated already, so it goes past ParseDialogue, which would translate it
    // again.
    std::ranges::move(ParseTranslatedDialogue(text.key, script), std::back_inserter(actions));

    // Stands behind the story's own lines, so a dialogue that is cut short before them all were
    // played doesn't count as heard.
    config::SetSwitchAction seen;
    seen.key_id = GetStorySeenSwitch(User(), *requirement, *story);
    if (!seen.key_id.empty()) actions.push_back(Linked(std::move(seen)));
    if (!compound) break;
  }
  return actions;
}

}  // namespace vorn
