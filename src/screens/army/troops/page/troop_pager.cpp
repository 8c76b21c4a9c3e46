/*
 * Steps through a list of upgrade paths and writes the place of the shown one. Setup gives the
 * selector the list, a getter and a callback; each turn stores the new line, rewrites the position
 * and only then calls the owner, who can read Shown() by that time.
 */
#include "screens/army/troops/page/troop_pager.h"

#include <algorithm>

#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "records/config/entity.h"
#include "ui/tabs/panel_selector.h"

namespace vorn {

// One entry for each troop, in the same order, so two troops of one line give it twice.
TroopPager::Lines TroopPager::LinesOf(const TroopList& troops) {
  Lines lines;
  for (const config::TroopTemplate* troop : troops) lines.push_back(troop->troopUpgradePath());
  return lines;
}

void TroopPager::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("selector", selector_);
  settings.Require("scrollPositionLabel", scrollPositionLabel_);
}

void TroopPager::Setup(Lines lines, const config::TroopUpgradePath* shown,
                       std::function<void()> onTurned) {
  lines_ = std::move(lines);
  shown_ = shown;
  Object().SetActive(lines_.size() > 1);
  selector_->Setup(
      lines_, [this] { return shown_; },
      [this, onTurned](int32_t, const config::TroopUpgradePath* line) {
        shown_ = line;
        ShowPosition();
        onTurned();
      });
  ShowPosition();
}

void TroopPager::ShowPosition() {
  // A line that isn't in the list gives an index equal to the size, which hides the label. Index 0
  // of 5 is written as 1 of 5.
  const auto index = std::ranges::find(lines_, shown_) - lines_.begin();
  scrollPositionLabel_->Object().SetActive(index < std::ssize(lines_));
  scrollPositionLabel_->SetText(
      Lang::Tran("number-of-number", {{"Numerator", AddCommasToNumber(index + 1)},
                                      {"Denominator", AddCommasToNumber(std::ssize(lines_))}}));
}

REGISTER_COMPONENT(TroopPager);

}  // namespace vorn
