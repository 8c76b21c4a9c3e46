#include "ui/requirements/requirement_status_dialog.h"

#include "config/access/config.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/requirements/false_dummy_predicate.h"
#include "model/requirements/predicate_cache.h"
#include "session/session.h"
#include "ui/symbols/content_filler.h"

namespace vorn {
namespace {

std::vector<PredicatePtr> PredicatesToList(std::span<const std::string> requirementIds) {
  std::vector<PredicatePtr> predicates;
  const auto add = [&](const config::RequirementTemplate* requirement) {
    if (PredicatePtr predicate = Online().Context().Predicates().Create(requirement)) {
      predicates.push_back(std::move(predicate));
    }
  };
  for (const std::string& id : requirementIds) {
    const auto* requirement = Config::Instance().gameHandle.GetRequirementById(id);
    if (!requirement) {
      predicates.push_back(std::make_shared<FalseDummyPredicate>(
          Lang::Tran("requirement-unknown", "Something that your game doesn't know yet")));
    } else if (const auto* combinator = veskel::As<config::RequirementCombinator>(requirement)) {
      for (const config::RequirementTemplate* part : combinator->requirements()) add(part);
    } else {
      add(requirement);
    }
  }
  return predicates;
}

std::string LineFor(const BasePredicate& predicate) {
  std::string text;
  if (Session::HasProfile()) {
    text = predicate.GetDescription({User()});
    if (text.empty()) text = predicate.GetShortMessage({User()});
  }
  return text.empty() && predicate.Template() ? predicate.Template()->id : text;
}

}  // namespace

// ---- RequirementStatus ----

void RequirementStatus::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("requirementText", requirementText_);
  settings.Add("checkMark", checkMark_);
  settings.Add("passedColour", passedColour_);
  settings.Add("failedColour", failedColour_);
}

void RequirementStatus::SetRequirement(std::string text, bool passed) {
  requirementText_->SetText(std::move(text));
  requirementText_->SetColor(passed ? passedColour_ : failedColour_);
  SceneObjectUtils::SetActiveIfExists(checkMark_, passed);
}

REGISTER_COMPONENT(RequirementStatus);

// ---- RequirementStatusDialog ----

std::string DescribeMissing(std::span<const std::string> requirementIds) {
  std::string lines;
  for (const PredicatePtr& predicate : PredicatesToList(requirementIds)) {
    if (Session::HasProfile() && predicate->Evaluate({User()})) continue;
    const std::string need =
        Session::HasProfile() ? predicate->GetShortMessage({User()}) : std::string();
    if (!lines.empty()) lines += "\n";
    lines += need.empty() ? LineFor(*predicate) : need;
  }
  return lines;
}

RequirementStatusDialog* RequirementStatusDialog::Show(
    std::span<const std::string> requirementIds) {
  auto* dialog =
      RootUI::LoadShowDialog<RequirementStatusDialog>(&config::UIConfig::requirementStatusDialog);
  if (dialog) dialog->SetRequirements(requirementIds);
  return dialog;
}

void RequirementStatusDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("list", list_);
  settings.Require("rowTemplate", rowTemplate_);
  settings.Add("showWhenPassed", showWhenPassed_);
  settings.Add("showWhenFailed", showWhenFailed_);
}

void RequirementStatusDialog::SetRequirements(std::span<const std::string> requirementIds) {
  bool allPassed = true;
  const auto fill = [&](RequirementStatus& row, const PredicatePtr& predicate) {
    const bool passed = Session::HasProfile() && predicate->Evaluate({User()});
    row.SetRequirement(LineFor(*predicate), passed);
    allPassed &= passed;
  };
  ContentFiller::ContentFill(*list_, *rowTemplate_, rows_, PredicatesToList(requirementIds), fill);
  SceneObjectUtils::SetActiveIfExists(showWhenPassed_, allPassed);
  SceneObjectUtils::SetActiveIfExists(showWhenFailed_, !allPassed);
}

REGISTER_COMPONENT(RequirementStatusDialog);

}  // namespace vorn
