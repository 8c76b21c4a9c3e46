// Shows its object only while the user meets a requirement of the config:
//
//   <RequirementSwitchActive requirementId="castle-level-2" alphaTweenTime="0.2"/>
#pragma once

#include <string>

#include "engine/scene/component.h"
#include "model/requirements/base_predicate.h"

namespace vorn {

class RequirementSwitchActive : public Component {
 public:
  void Declare(Settings& settings) override;

 private:
  void OnFirstFrame() override;
  void Switch(float fadeSeconds);

  std::string requirementId_;  // one that the config lacks counts as met
  bool inverted_ = false;      // only while he doesn't meet it
  float alphaTweenTime_ = 0;   // [s]

  PredicatePtr predicate_;
  RequirementWatch watch_;
  bool isShown_ = true;
};

}  // namespace vorn
