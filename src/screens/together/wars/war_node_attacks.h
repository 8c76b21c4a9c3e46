// How many have attacked a base of a war, and whether one of them has taken it:
// ui/together/wars/attacks. A tap shows who they are, until the next one elsewhere. It is gone
// where nobody has been yet.
#pragma once

#include <cstdint>
#include <string>

#include "engine/widgets/touch/control.h"

namespace vorn {

class Label;
class QVPooledUITable;
class WarContestStage;
class Widget;

class WarNodeAttacks : public Control {
 public:
  void Setup(const WarContestStage& war, const std::string& nodeId);

  void Declare(Settings& settings) override;

 private:
  void OnClick() override;
  void OnSelect(bool selected) override;

  Handle<Label> attacksCounter_;
  Handle<SceneObject> tooltipWonColor_, tooltipLostColor_;  // one of them is shown
  Handle<Widget> replayPanel_;
  Handle<QVPooledUITable> table_;
  int32_t rowHeight_ = 0, panelPadding_ = 0;  // [units]
};

}  // namespace vorn
