/*
 * Supplies what a predicate gets when it doesn't override a method: no texts, a progress of 0 or
 * 1, nothing watched, and a remedy that only shows the short message.
 */
#include "model/requirements/base_predicate.h"

#include "model/context/model_context.h"
#include "model/context/player_ui.h"
#include "model/profile/player_profile.h"

namespace vorn {

// Either answer from `instead` settles the matter; Evaluate runs only when it gives none.
bool BasePredicate::EvaluateWithOverride(const RequirementContext& context,
                                         const Override& instead) const {
  const std::optional<bool> answer = instead(context, *this);
  return answer ? *answer : Evaluate(context);
}

std::string BasePredicate::GetShortMessage(const RequirementContext&) const {
  return {};
}

std::string BasePredicate::GetDescription(const RequirementContext&) const {
  return {};
}

std::vector<std::string> BasePredicate::GetShortMessages(const RequirementContext& context) const {
  std::string message = GetShortMessage(context);
  if (message.empty()) return {};
  return {std::move(message)};
}

void BasePredicate::Act(const RequirementContext& context, Done done) const {
  const std::string message = GetShortMessage(context);
  if (!message.empty()) context.profile.Context().Ui().ShowMessage(message);
  // Showing a message brings the player no nearer, so the remedy counts as given up.
  Report(done, {.cancelled = true});
}

void BasePredicate::ActSuccess(const RequirementContext&, Done done) const {
  Report(done, {.success = true});
}

int32_t BasePredicate::GetCurrentProgress(const RequirementContext& context) const {
  return Evaluate(context) ? 1 : 0;
}

// A predicate whose answer can change must override this, or its watchers never hear of it.
void BasePredicate::Watch(PlayerProfile&, const std::function<void()>&, RequirementWatch&) const {}

}  // namespace vorn
