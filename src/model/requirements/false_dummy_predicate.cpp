/*
 * Acting on a requirement that cannot be met hands over to the given remedy, or else shows the
 * message as a dialog title and reports an unpressed button as a cancel.
 */
#include "model/requirements/false_dummy_predicate.h"

#include "foundation/text/lang.h"
#include "model/context/model_context.h"
#include "model/context/player_ui.h"
#include "model/profile/player_profile.h"

namespace vorn {

void FalseDummyPredicate::Act(const RequirementContext& context, Done done) const {
  if (act_) return act_(context, std::move(done));
  RequirementDialogData dialog;
  dialog.title = message_;
  dialog.callToAction = Lang::Tran("button-ok");
  context.profile.Context().Ui().ShowRequirement(
      dialog, [done = std::move(done)](bool pressed) { Report(done, {.cancelled = !pressed}); });
}

}  // namespace vorn
