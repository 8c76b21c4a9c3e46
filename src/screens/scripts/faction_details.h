// A faction as a player meets it: its name and creed, its colours, and the troops that would be
// his.
#pragma once

#include <vector>

#include "engine/scene/component.h"
#include "records/forward.h"

namespace vorn {

class Label;
class PortraitPanelSymbol;
class Widget;

class FactionDetails : public Component {
 public:
  void Setup(const config::FactionConfig& faction);

  void Declare(Settings& settings) override;

 private:
  Handle<Label> name_, description_;
  std::vector<Handle<PortraitPanelSymbol>> troops_;
  std::vector<Handle<Widget>> tintWithFactionColour_;
};

}  // namespace vorn
