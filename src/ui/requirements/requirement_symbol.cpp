#include "ui/requirements/requirement_symbol.h"

#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "model/requirements/free_builder_predicate.h"
#include "model/requirements/resource_predicate.h"
#include "session/session.h"
#include "ui/labels/populate_util.h"

namespace vorn {

void RequirementSymbol::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("whenMet", whenMet_);
  settings.Add("whenNotMet", whenNotMet_);
  settings.Add("requirementLabel", requirementLabel_);
}

void RequirementSymbol::SetRequirements(const PredicatePtr& predicate,
                                        IgnoredRequirements ignored) {
  if (!predicate) return SetMet(true);
  if (!Session::HasProfile()) return;

  const auto passIgnored = [ignored](const RequirementContext&, const BasePredicate& part) {
    const bool isIgnored = (ignored.resources && dynamic_cast<const ResourcePredicate*>(&part)) ||
                           (ignored.builders && dynamic_cast<const FreeBuilderPredicate*>(&part));
    return isIgnored ? std::optional(true) : std::nullopt;
  };
  const RequirementContext context{User()};
  SetMet(predicate->EvaluateWithOverride(context, passIgnored));
  if (isMet_) return;
  PopulateUtil::Populate(requirementLabel_, [&] { return predicate->GetShortMessage(context); });
}

void RequirementSymbol::SetMet(bool isMet) {
  isMet_ = isMet;
  SceneObjectUtils::SetAllActive(isMet, whenMet_);
  SceneObjectUtils::SetAllActive(!isMet, whenNotMet_);
}

void RequirementSymbol::SetLabelOverride(std::string text) {
  PopulateUtil::Populate(requirementLabel_, std::move(text));
}

REGISTER_COMPONENT(RequirementSymbol);

}  // namespace vorn
