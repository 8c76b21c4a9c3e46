/*
 * Runs scripts as the game's config would write them and watches what they show, when they go on
 * and when they end. The helpers build the text of actions, Read() parses and links it, and Run()
 * hands the result to the session's action runner. Many scripts end with an action that sets a
 * switch, which tells how far the script has got. Time passes only through RunFrames() and
 * RunSeconds(), so a check right after Run() sees what happens without a frame.
 */
#include "config/game_data.h"
#include "engine/widgets/text/label.h"
#include "model/profile/player_info.h"
#include "records/record.h"
#include "screens/scripts/action_demonstrate_drag.h"
#include "screens/scripts/connect_scripts.h"
#include "screens/scripts/navigation_action_runners.h"
#include "sim/home/home_base.h"
#include "sim/world/buildings/entity_building.h"
#include "ui/prompts/prompts_manager.h"
#include "view/support/world_scene.h"

namespace vorn {
namespace {

class Scripts : public testing::Test, public WorldScene {
 protected:
  Scripts() {
    // The scripts need their runners connected before any test calls Run().
    ConnectScripts(*session);
    RunFrames(4);
  }

  // Parsing leaves references such as prefab_id as mere ids. Linking against the game's data
  // resolves them, so an action must not be run without it.
  static config::ActionItem Read(const std::string& actions) {
    auto item = FromText<config::ActionItem>(actions);
    veskel::Link(item, Data().Root());
    return item;
  }
  SequencePtr Run(const std::string& actions) {
    return session->Actions().Run(Read(actions).actions);
  }
  // Writes one action with its type's full name in brackets. The blank at the end lets several be
  // joined with a plus.
  static std::string Action(std::string_view kind, std::string_view fields = {}) {
    return "actions { [com.tavrin.vorn.config." + std::string(kind) + "] { " + std::string(fields) +
           " } } ";
  }
  static std::string Sets(std::string_view id) {
    return Action("setSwitchAction", "key_id: '" + std::string(id) + "'");
  }
  static bool IsSet(std::string_view id) { return User().Info().HasSwitch(id); }
  bool IsTracked(std::string_view event) const {
    return std::ranges::any_of(tracked, [&](const auto& each) { return each.name == event; });
  }
  // As soon as nothing arrives and nothing types any more.
  void TapPrompt() {
    RunSeconds(4);
    Tap("darkBackground");
    RunSeconds(0.5f);
  }

  // Looked up after the WorldScene base is built but before the constructor's body runs, so the
  // manager has to be in the scene by then.
  PromptsManager& prompts = *PromptsManager::Find();
};

TEST_F(Scripts, APromptHoldsItsScriptUntilThePlayerHasReadIt) {
  const std::string prompt =
      "prefab_id: 'speech-left' strings: 'speech-tap' tappable: true pause: true ";
  // Three steps: a prompt that tracks an event when it closes, a second prompt, and the switch.
  // Each may begin only when the one before it is done.
  Run(Action("promptAction",
             prompt + "onClosed { " + Action("analyticAction", "eventName: 'first-closed'") + "}") +
      Action("promptAction", prompt + "once: true") + Sets("alliancejoined"));
  RunFrames(3);
  EXPECT_TRUE(prompts.GetCurrent()->BlocksDeployment());
  Tap("darkBackground");  // in haste
  Tap("darkBackground");
  // Both hasty taps leave the first prompt open, so a player who is still tapping can't skip it
  // unread.
  EXPECT_EQ(TextOf("text"), "Tap to go on");
  EXPECT_FALSE(IsTracked("first-closed"));

  TapPrompt();
  EXPECT_TRUE(IsTracked("first-closed"));
  // The second prompt is open now and holds the switch back until it is tapped away too.
  EXPECT_FALSE(IsSet("alliancejoined"));
  TapPrompt();
  EXPECT_TRUE(IsSet("alliancejoined"));
  EXPECT_FALSE(prompts.HasOpenPrompt());
}

TEST_F(Scripts, AHintChangesItsTextInPlaceAndNeverHoldsAnythingUp) {
  // None of these asks for a pause, so the switch is set within two frames. The third prompt has
  // no template at all and must not stop the script either.
  Run(Action("promptAction", "prefab_id: 'script-hint' strings: 'speech-tap'") +
      Action("promptAction", "prefab_id: 'script-hint' strings: 'tutorial-castle'") +
      Action("promptAction", "strings: 'a template that is missing'") + Sets("alliancejoined"));
  RunFrames(2);
  EXPECT_TRUE(IsSet("alliancejoined"));

  RunSeconds(1);  // the first two are gone
  const SequencePtr hint =
      Run(Action("promptAction", "prefab_id: 'script-hint' strings: 'tutorial-castle'"));
  RunFrames(2);
  // The sequence is over although its hint is still on the screen.
  EXPECT_TRUE(hint->Ended());
  EXPECT_EQ(TextOf("text"), "Now tap your [FFC53D]castle[-].");
  SceneObject& overlay = Object("Hint");
  Run(Action("promptAction", "prefab_id: 'script-hint' strings: 'speech-tap'"));
  EXPECT_EQ(TextOf("text"), "Tap to go on");
  // The same object shows the new text, which proves that the overlay was kept and not replaced by
  // another.
  EXPECT_EQ(&Object("Hint"), &overlay);
}

// Its template has nothing of its own for taps.
TEST_F(Scripts, AHintThatHoldsItsScriptIsTappedAwayAnywhere) {
  Run(Action("promptAction",
             "prefab_id: 'script-hint' strings: 'speech-tap' tappable: true pause: true") +
      Sets("alliancejoined"));
  RunSeconds(4);
  EXPECT_FALSE(IsSet("alliancejoined"));
  // There is no dark background to tap as in TapPrompt(), so the tap goes to the hint itself.
  Tap("Hint");
  RunSeconds(0.5f);
  EXPECT_TRUE(IsSet("alliancejoined"));
}

TEST_F(Scripts, ADialogueIsSeenOnceItHasBeenHeardToItsEnd) {
  const std::string talk =
      Action("dialogueAction", "dialogueScript { dialogue: 'tutorial-welcome' }") +
      Sets("alliancejoined");
  Run(talk);
  RunFrames(2);
  // Closed from outside, the dialogue has not been heard to its end and must not count as shown.
  prompts.CloseCurrent();  // the player has gone elsewhere
  RunSeconds(1);
  EXPECT_FALSE(prompts.HasBeenShown("tutorial-welcome"));

  Run(talk);
  TapPrompt();
  EXPECT_EQ(TextOf("text"), "First we need gold.");
  // The dialogue has two prompts, so one tap isn't enough to let the script go on.
  EXPECT_FALSE(IsSet("alliancejoined"));
  TapPrompt();
  EXPECT_TRUE(IsSet("alliancejoined"));
  // Now that it has been seen, the whole script runs through at once without showing it again.
  EXPECT_TRUE(Run(talk)->Ended());
}

TEST_F(Scripts, ADialogueOutsideAnyScriptTellsThatItIsOver) {
  int ended = 0;
  const auto talk = [&](std::string_view text) {
    return prompts.RunDialogDirect({.dialogue = std::string(text)}, [&] { ++ended; });
  };
  EXPECT_TRUE(talk(""));  // nothing is said
  // Even an empty dialogue reports its end only later, and until then another one is refused. The
  // refused one never calls back, so the count after the wait is 1 and not 2.
  EXPECT_FALSE(talk("tutorial-done"));
  RunSeconds(0.2f);
  EXPECT_EQ(ended, 1);
  EXPECT_TRUE(talk("tutorial-done"));
  // A new evaluation of the context must not close a dialogue that no script has started.
  session->Context().ReevaluateContext();
  RunFrames(3);
  EXPECT_TRUE(prompts.HasOpenPrompt());
  session->Stop();
  RunSeconds(0.2f);
  // Stopping the session ends the open dialogue, and whoever started it is still told.
  EXPECT_EQ(ended, 2);
}

TEST_F(Scripts, AStoryOfTheNewsIsShownWithoutHoldingAnythingUp) {
  Run(Action("showNewsFeedStoryAction", "storyId: 'none'") +
      Action("showNewsFeedStoryAction", "storyId: 'welcome'") + Sets("alliancejoined"));
  // No frame has run yet: neither the unknown story nor the one that opens delays the next action.
  EXPECT_TRUE(IsSet("alliancejoined"));
  RunSeconds(0.5f);
  EXPECT_EQ(TextOf("header"), "Welcome to Ostvale");
}

TEST_F(Scripts, AWaitGoesByTheTimeOfTheWorldOnTheScreen) {
  TileWorld& world = ShowAttack();
  const SequencePtr wait = Run(Action("waitAction", "seconds: 1"));
  // A wait is bound to the world unless it says otherwise, so only this one goes on while the
  // world is paused.
  const SequencePtr free = Run(Action("waitAction", "seconds: 1 worldBound: false"));
  world.SetPaused(true);
  RunSeconds(2);
  EXPECT_TRUE(free->Ended());
  EXPECT_FALSE(wait->Ended());
  world.SetPaused(false);
  RunSeconds(2);
  EXPECT_TRUE(wait->Ended());
}

TEST_F(Scripts, WhatPlayersTypeCanNotChangeAnAddress) {
  User().SetName("a&b [clide]/?");
  User().clide = "7";
  const config::ActionItem item = Read(
      Action("gotoURLAction", "url { value: 'https://x.example/[clide]?n=[name]&c=[castle]' }"));
  // The name is escaped as a whole, so its own "[clide]" stays text and isn't replaced by 7 like
  // the one in the address.
  EXPECT_EQ(GetAddress(*veskel::As<config::GotoURLAction>(item.actions.at(0).get())),
            "https://x.example/7?n=a%26b%20%5Bclide%5D%2F%3F&c=1");
}

TEST_F(Scripts, AnUpgradeByAScriptEndsByItselfButNotTheNextOneOfThatBuilding) {
  using namespace std::chrono_literals;
  ShowHome();
  // Long frames keep the test short: 490 seconds take 2450 frames.
  frameTime = 200ms;
  // Looks the building up by its id at each use, so that no pointer is kept across an upgrade.
  const auto building = [](int32_t id) { return FindHomeBuilding(User(), id)->Building(); };
  const int32_t skipped = FindEntity("gold-mine-1")->Id();
  const int32_t left = FindEntity("smelter-1")->Id();
  Run(Action("levelUpBuildingAction", "selector { upgradePath_id: 'gold-mine' }") +
      Action("levelUpBuildingAction", "selector { upgradePath_id: 'smelter' }"));
  // Ends the script's upgrade by hand and starts the next one, which the script has nothing to do
  // with.
  building(skipped)->FinishWork();
  building(skipped)->StartUpgrade(building(skipped)->FindNextLevel());
  RunSeconds(490);
  EXPECT_EQ(building(left)->Template().level, 2);
  // Had the script's end hit the later upgrade, this building would be past level 2 by now.
  EXPECT_EQ(building(skipped)->Template().level, 2);
}

TEST_F(Scripts, ADragIsShownForAsLongAsAScriptWantsIt) {
  // The drag begins at a widget of the interface, found by its highlight key, and finishes at a
  // position in the world.
  const std::string drag = Action("demonstrateDragAction", R"(
      start { [com.tavrin.vorn.config.uiHighlightDragPoint] { highlightKey: 'from' } }
      finish { [com.tavrin.vorn.config.worldAbsoluteDragPoint] { position { x: 3 y: 4 } } })");
  Show(R"(<object>
            <widget place="free" position="-200 0 0"><ActionHighlightUi highlightKey="from"/></widget>
          </object>)");
  RunFrames(2);
  Run(drag);
  RunSeconds(0.5f);
  EXPECT_NEAR(Object("DragDemonstration").LocalPosition().x, -200, 1);
  const config::ActionItem item = Read(drag);
  const auto* action = veskel::As<config::DemonstrateDragAction>(item.actions.at(0).get());
  // The target is the middle of the tile: half a tile is added to each of 3 and 4.
  EXPECT_EQ(ActionDemonstrateDrag::GetWorldPosition(action->finish.get()),
            (Vector3{3.5f, 4.5f, 0}));

  // A new evaluation of the context ends the script's demonstration, and its object has to go with
  // it.
  session->Context().ReevaluateContext();
  RunFrames(2);
  EXPECT_EQ(ui.Object().GetInChildren<ActionDemonstrateDrag>(), nullptr);
}

}  // namespace
}  // namespace vorn
