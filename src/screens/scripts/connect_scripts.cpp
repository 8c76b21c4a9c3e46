/*
 * Gives scripts their ways to reach the player's screen. CreatePrompt turns an action into the
 * overlay that shows it. ConnectScripts sets it and three other functions as hooks on the prompts
 * manager and the bundle loader, then registers runners for further actions with the session.
 */
#include "screens/scripts/connect_scripts.h"

#include "content/bundles/bundle_loader.h"
#include "engine/scene/scene.h"
#include "screens/scripts/action_demonstrate_drag.h"
#include "screens/scripts/action_prompt_overlay.h"
#include "screens/scripts/dialog_action_runners.h"
#include "screens/scripts/dialogue_prompt_overlay.h"
#include "screens/scripts/dialogue_script.h"
#include "screens/scripts/navigation_action_runners.h"
#include "screens/scripts/player_action_runners.h"
#include "session/session.h"

namespace vorn {
namespace {

// The action's runtime type picks the overlay. Null for an action of another type or if a prompt's
// template doesn't load, so the caller has to expect it.
IActionPrompt* CreatePrompt(const config::BaseAction& action, const SequencePtr& sequence) {
  if (const auto* prompt = veskel::As<config::PromptAction>(&action)) {
    return ActionPromptOverlay::Create(*prompt, sequence);
  }
  if (const auto* dialogue = veskel::As<config::DialogueAction>(&action)) {
    return DialoguePromptOverlay::Create(*dialogue, sequence);
  }
  if (const auto* story = veskel::As<config::TroopStoryAction>(&action)) {
    return DialoguePromptOverlay::CreateForStory(*story, sequence);
  }
  return nullptr;
}

}  // namespace

void ConnectScripts(Session& session) {
  PromptsManager& prompts = *session.Get<PromptsManager>();
  prompts.createPrompt = CreatePrompt;
  prompts.createDialogue = [](const config::DialogScript& script, std::function<void()> done) {
    return DialoguePromptOverlay::Create(script, std::move(done));
  };
  BundlePorts& bundles = Service<BundleLoader>().ports;
  bundles.parseDialogue = [](const auto& script) { return ParseDialogue(script.dialogue); };
  // Takes every story that is due, where CreateForStory plays just the first.
  bundles.actionsForTroopStory = [](const auto& action) {
    return GetActionsForTroopStory(action, /*compound=*/true);
  };

  // Its registrations capture the object itself, so it has to live as long as they can run.
  session.Keep<DialogActionRunners>(session);
  RegisterPlayerActions(session);
  RegisterNavigationActions(session);
  session.Actions().Register<config::DemonstrateDragAction>(ActionDemonstrateDrag::Show);
}

}  // namespace vorn
