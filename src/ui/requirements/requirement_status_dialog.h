// Lists what it takes to join in something, and ticks off what the user has.
#pragma once

#include <span>
#include <string>
#include <vector>

#include "foundation/math/color.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class Label;

// One line of the list.
class RequirementStatus : public Component {
 public:
  void SetRequirement(std::string text, bool passed);

  void Declare(Settings& settings) override;

 private:
  Handle<Label> requirementText_;
  Handle<SceneObject> checkMark_;
  Color passedColour_ = kWhite, failedColour_ = kWhite;
};

// What the user lacks of them, a line each.
std::string DescribeMissing(std::span<const std::string> requirementIds);

class RequirementStatusDialog : public BaseDialog {
 public:
  // A combinator is listed as its parts. What the config lacks is listed as missing, for nobody can
  // say that he has it. Null if there is no template.
  static RequirementStatusDialog* Show(std::span<const std::string> requirementIds);
  void SetRequirements(std::span<const std::string> requirementIds);

  void Declare(Settings& settings) override;

 private:
  Handle<SceneObject> list_;
  Handle<ObjectTemplate> rowTemplate_;
  Handle<SceneObject> showWhenPassed_, showWhenFailed_;

  std::vector<Handle<RequirementStatus>> rows_;
};

}  // namespace vorn
