/*
 * Chooses a model's controller by where it is shown. The one for a screen may be rebuilt from its
 * own replacements and another base that a tunable picks from a list.
 */
#include "view/animation/animator_controller_alternatives.h"

#include "engine/templates/settings.h"
#include "foundation/logging/logger.h"
#include "session/client.h"

namespace vorn {

void AnimatorControllerAlternatives::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("canvas", canvas_);
  settings.Add("battle", battle_);
  settings.Add("ui", ui_);
  settings.Add("uiBases", uiBases_);
}

const AnimatorController* AnimatorControllerAlternatives::GetController(
    AnimatorControllerType type) {
  switch (type) {
    case AnimatorControllerType::Canvas:
      return canvas_;
    case AnimatorControllerType::Battle:
      return battle_;
    case AnimatorControllerType::UI:
      return GetUiController();
  }
  return nullptr;
}

const AnimatorController* AnimatorControllerAlternatives::GetUiController() {
  if (!ui_ || !ui_->base || uiBases_.empty()) return ui_;
  const int32_t choice = Tunables().TeamScreen_uiControllerAlternative;
  // With three bases, 1 to 3 pick the entries 0 to 2, while 0 or 4 falls back to the first. A list
  // that is not empty therefore replaces the base whatever the tunable says.
  const bool isListed = choice >= 1 && choice <= std::ssize(uiBases_);
  const Handle<const AnimatorController> base = uiBases_[isListed ? choice - 1 : 0];
  if (!base) return ui_;

  // One copy is kept and refilled on each call. Callers get a pointer to it that this component
  // owns, so it must not be used after the component is gone.
  if (!rebasedUi_) rebasedUi_ = std::make_unique<AnimatorController>();
  rebasedUi_->replacements = ui_->replacements;
  rebasedUi_->base = base;
  Logger::InfoCh(LogChannels::Animation, "Changed base controller of", ui_->Name(), "from",
                 ui_->base->Name(), "to", base->Name());
  return rebasedUi_.get();
}

REGISTER_COMPONENT(AnimatorControllerAlternatives);

}  // namespace vorn
