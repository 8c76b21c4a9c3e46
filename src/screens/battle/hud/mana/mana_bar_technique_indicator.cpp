/*
 * Fills the icon slots of a template one by one, lengthens the stem below them and dims the whole
 * when the mana doesn't suffice.
 */
#include "screens/battle/hud/mana/mana_bar_technique_indicator.h"

#include "engine/templates/settings.h"
#include "records/config/combat.h"
#include "screens/shared/portraits/load_portrait.h"

namespace vorn {

void ManaBarTechniqueIndicator::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("icons", icons_);
  settings.Require("stem", stem_);
  settings.Add("unaffordableAlpha", unaffordableAlpha_);
}

void ManaBarTechniqueIndicator::AddTechnique(const config::TechniqueTemplate* technique) {
  // Null techniques, and those beyond the last slot, are dropped without a trace in Count().
  if (!technique || filledCount_ == icons_.size()) return;
  UIScalingSprite* icon = icons_[filledCount_++];
  icon->Object().SetActive(true);
  LoadPortraitInto(icon, PortraitOf(technique->icon()));
}

void ManaBarTechniqueIndicator::StandAbove(size_t icons) {
  constexpr int32_t kGap = 6;  // [units]
  // Each icon takes its height and the gap: two of 40 units add 92. The stem grows from its
  // present height, so a second call adds to the first. It needs at least one icon in the
  // template.
  const int32_t taken = static_cast<int32_t>(icons) * (icons_.front()->Height() + kGap);
  stem_->SetHeight(stem_->Height() + taken);
}

void ManaBarTechniqueIndicator::SetAffordableState(bool affordable) {
  if (auto* widget = Object().Get<Widget>()) widget->SetAlpha(affordable ? 1 : unaffordableAlpha_);
}

REGISTER_COMPONENT(ManaBarTechniqueIndicator);

}  // namespace vorn
