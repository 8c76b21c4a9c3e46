// For the state in which a form has folded itself away: shows the one that "nextForm" names. That
// one's bool "enterAsOther" can have it begin by unfolding.

#include "engine/motion/animator.h"
#include "engine/templates/settings.h"
#include "view/troops/troop_view_component.h"

namespace vorn {
namespace {

class ToggleSubview : public StateBehaviour {
 public:
  void Declare(Settings& settings) override {
    settings.Add("enterAsOther", enterAsOther_);
    settings.Add("toTransformingView", toTransformingView_);
  }

  void OnEnter(Animator& animator, const AnimatorStateInfo&) override {
    auto* troop = animator.Object().GetInParents<TroopViewComponent>();
    if (!troop) return;
    const TroopForm form = GetFormFromFormNumber(animator.GetInt(kNextFormParameter));
    troop->SetActiveSubview(form, /*restartAnimator=*/false, toTransformingView_);
    troop->SetAnimationParameter("enterAsOther", enterAsOther_);
    if (TroopSubViewComponent* shown = troop->ActiveSubView()) shown->StartAnimation();
  }

 private:
  bool enterAsOther_ = false;
  bool toTransformingView_ = true;  // the form that has the animations of all changes, instead
};

REGISTER_STATE_BEHAVIOUR(ToggleSubview);

}  // namespace
}  // namespace vorn
