// Gives a widget a tooltip, which a tap on it opens and which stays beside it:
//
//   <sprite sprite="info"><TooltipAnchor tooltipKey="storage"/></sprite>
#pragma once

#include <cstdint>
#include <string>

#include "engine/widgets/touch/control.h"
#include "ui/tooltips/tooltip.h"

namespace vorn {

class ObjectTemplate;

class TooltipAnchor : public Control {
 public:
  std::string tooltipKey;  // the id of a record of the config
  // What it explains where there is no such record.
  PredicatePtr tooltipRequirement;
  std::string requirementTitle;

  bool ctaEnabled = false;           // the tooltip may have a button
  bool ignoreContextForCta = false;  // also in a battle

  virtual void ShowTooltip();  // in the place of the one that it shows
  Tooltip* DisplayedTooltip() const { return displayed_; }

  void Declare(Settings& settings) override;

 protected:
  Tooltip* Open(const ObjectTemplate& look);  // null if it can't be
  void UpdatePosition();

 private:
  void OnClick() override;
  void OnLateFrame() override { UpdatePosition(); }
  void OnDisabled() override { Close(); }
  void Close();

  bool opensOnTap_ = true;
  TooltipPosition position_ = TooltipPosition::Auto;
  bool constrainWithinViewport_ = true;
  int32_t gap_ = 10;  // [units] from the widget, and from the screen's sides
  Handle<Tooltip> displayed_;
};

// The same, with texts that code gives.
class CustomTextTooltipAnchor : public TooltipAnchor {
 public:
  void Set(std::string title, std::string desc);  // with neither, nothing opens
  void SetLook(const config::MavelAsset* look);   // null changes nothing
  void ShowTooltip() override;

  void Declare(Settings& settings) override;

 private:
  Handle<const ObjectTemplate> look_;  // left out: the config's default
  std::string title_, desc_;
};

}  // namespace vorn
