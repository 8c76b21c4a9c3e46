/*
 * Checks how the text of a dialogue becomes a list of prompt and camera actions. Read() turns the
 * parsed actions back into one short line, which the first test compares with a table of scripts.
 * The second test feeds the parser thousands of random scripts and checks only what each prompt
 * needs in order to be played.
 */
#include "screens/scripts/dialogue_script.h"

#include <fmt/format.h>

#include "config/game_data.h"
#include "engine/scene/scene.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

class DialogueScripts : public testing::Test, public UiScene {
 protected:
  // The feature is turned on because the table below has camera lines too.
  DialogueScripts()
      : UiScene(
            {.moreConfig =
                 R"(clientFeatures { id: "DialogueCameraActionsEnabled" enabledNonDebug: true })"}) {
  }

  // A word for each action: the type of prompt, who speaks, and his text.
  static std::string Read(std::string_view text) {
    std::string read;
    for (const auto& action : ParseTranslatedDialogue("talk", text)) {
      if (const auto* line = veskel::As<config::PromptAction>(action.get())) {
        // The first string of a prompt is its text and the second is the speaker, so they are read
        // in reverse here.
        read += fmt::format("{} {}: {}{}|", line->prefab() ? line->prefab()->id : "nobody",
                            line->strings.at(1), line->strings.at(0),
                            line->prefabAnimationTrigger.empty() ? "" : " (moves)");
      } else if (const auto* shot = veskel::As<config::DialogCameraAction>(action.get())) {
        read += fmt::format("shot {}{}{}|", shot->cameraToMatch_id, shot->tagToMatch,
                            shot->clearCharacters ? " alone" : "");
      }
    }
    return read;
  }
};

TEST_F(DialogueScripts, EachLineIsSpokenByWhoeverItNames) {
  // A blank line starts a new prompt of the same speaker on the same side, while a new bracket
  // changes the side: left, left, right, left in the first script. Words after a camera's bracket
  // are dropped, and the last two camera lines together yield one empty shot. A missing or unknown
  // speaker is reported in the place of the name, so the prompt is still made.
  const std::pair<std::string_view, std::string_view> kCases[] = {
      {"[NPC-Halden:fistpump, aside] Hi![LineBreak]You!\n\n  And you.  "
       "\r\n[npc-sable]No.\n[npc-sable]No!",
       "speech-left Halden: Hi!\nYou! (moves)|speech-left Halden: And you.|speech-right Sable: No.|"
       "speech-left Sable: No!|"},
      {"[camera:tag=castle, remove-prompts]cut\n[npc-sable]So.\n[camera:id=a,id=b]\n[camera:",
       "shot castle alone|speech-left Sable: So.|shot |"},
      {"Who?", "speech-left Dialogue 'talk': No character specified!: |"},
      {"[nobody]Boo.", "speech-left Dialogue 'talk': Character 'nobody' is missing!: Boo.|"},
      {"[npc-sable:Celebrate:powercore=amber]Look.", "speech-left Sable: Look. (moves)|"},
      {"", ""},
  };
  for (const auto& [script, expected] : kCases) EXPECT_EQ(Read(script), expected) << script;
  EXPECT_TRUE(ParseDialogue("").empty());
}

// Translators write the scripts, and a server sends them.
TEST_F(DialogueScripts, AnyTextCanBePlayed) {
  // The pieces are the script's own signs, known names, bytes that aren't valid UTF-8,
  // placeholders of format strings and a zero byte. That last one needs its explicit length, since
  // a plain literal would end before it.
  const std::string_view kParts[] = {"[",           "]",
                                     ":",           ",",
                                     "=",           "\n",
                                     "*",           " ",
                                     "\t",          "npc",
                                     "-",           "npc-sable",
                                     "powercore",   "[camera:",
                                     "id",          "tag",
                                     "\xff\xc3",    "[-]",
                                     "[LineBreak]", "{}",
                                     "%s",          "lum-vanguard",
                                     "lum-prism",   std::string_view("\0", 1)};
  QVRandom& chance = Scene::Current().chance;
  for (int i = 0; i < 5000; ++i) {
    std::string text;
    for (int length = chance.Range(0, 40); length > 0; --length) {
      // The index relies on Range never returning its upper bound.
      text += kParts[static_cast<size_t>(chance.Range(0, static_cast<int32_t>(std::size(kParts))))];
    }
    SCOPED_TRACE(text);
    // The text is the dialogue's name as well, because the name goes into the messages about a
    // missing speaker and must not upset them either.
    for (const auto& action : ParseTranslatedDialogue(text, text)) {
      ASSERT_TRUE(action);
      const auto* line = veskel::As<config::PromptAction>(action.get());
      // Camera actions have no strings or prefab to check.
      if (!line) continue;
      ASSERT_EQ(line->strings.size(), 2u);
      // Without all three a prompt could not be shown, could not be tapped away, or would not hold
      // the script until it is read.
      ASSERT_TRUE(line->prefab() && line->tappable && line->pause);
    }
  }
}

}  // namespace
}  // namespace vorn
