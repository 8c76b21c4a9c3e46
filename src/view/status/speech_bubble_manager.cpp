/*
 * Draws a unit's line by weight and limits how many show at once. TryShow first asks HasRoomFor,
 * which also forgets the bubbles that have ended, and then records each new one with its trigger
 * for later counts.
 */
#include "view/status/speech_bubble_manager.h"

#include <algorithm>

#include "config/access/config.h"
#include "engine/scene/scene.h"
#include "foundation/collections/drop_table.h"
#include "foundation/math/rounding.h"
#include "records/config/ui.h"
#include "view/status/speech_bubble.h"

namespace vorn {

Component* SpeechBubbleManager::TryShow(const config::SpeechBubbleGroupTemplate& group,
                                        SceneObject& trackee) {
  using Line = config::SpeechBubbleTemplate;
  // In whole hundredths: a chance of 0.25 weighs 25, and one below 0.01 weighs nothing.
  const auto weightOf = [](const Line& line) { return TruncateToInt(line.chance * 100); };
  const auto mayBeDrawn = [&](const Line& line) { return weightOf(line) > 0; };
  if (!HasRoomFor(group.trigger()) || std::ranges::none_of(group.speechBubbles, mayBeDrawn)) {
    return nullptr;
  }

  const DropTable lines(group.speechBubbles, weightOf);
  // The dereference relies on the check above that some line has weight.
  const Line& line = *lines.Evaluate(
      [](int32_t from, int32_t upTo) { return Scene::Current().chance.Range(from, upTo); });
  // A drawn line without text means silence, and takes no room.
  SpeechBubble* bubble = line.text.empty() ? nullptr : SpeechBubble::Show(line, trackee);
  if (bubble) shown_.push_back({group.trigger(), bubble});
  return bubble;
}

bool SpeechBubbleManager::HasRoomFor(const config::SpeechBubbleTriggerTemplate* trigger) {
  std::erase_if(shown_, [](const Shown& shown) { return !shown.bubble; });
  if (std::ssize(shown_) >= Config::UIConfig().speechBubbleMax) return false;
  // Without a trigger, or with a max of 0, only the total limits it.
  return !trigger || trigger->max <= 0 ||
         std::ranges::count(shown_, trigger, &Shown::trigger) < trigger->max;
}

}  // namespace vorn
