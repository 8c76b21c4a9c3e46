// Shows some objects while a requirement is met and others while it isn't, with what is missing;
// see ui/parts/requirement. It looks once, when it is told to. Until then it counts as met.
#pragma once

#include <string>
#include <vector>

#include "engine/scene/component.h"
#include "model/requirements/base_predicate.h"

namespace vorn {

class Label;

// What the player can make up for on the spot, and so needn't lock a button.
struct IgnoredRequirements {
  bool resources = false;
  bool builders = false;
};

class RequirementSymbol : public Component {
 public:
  // Of the user; while there is none, only null changes anything.
  void SetRequirements(const PredicatePtr& predicate, IgnoredRequirements ignored = {});
  void ResetRequirements() { SetMet(true); }
  void SetMet(bool isMet);
  bool IsMet() const { return isMet_; }
  void SetLabelOverride(std::string text);

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override { SetMet(isMet_); }

  std::vector<Handle<SceneObject>> whenMet_, whenNotMet_;
  Handle<Label> requirementLabel_;

  bool isMet_ = true;
};

}  // namespace vorn
