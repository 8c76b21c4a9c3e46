/*
 * Shows a count in a badge, either given directly or worked out by a formula. Both ways end in
 * Refresh(int32_t), which stores the count, writes the label and switches the badge on or off.
 */
#include "ui/symbols/rooster_symbol.h"

#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "ui/labels/populate_util.h"

namespace vorn {

void RoosterSymbol::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("countLabel", countLabel_);
  settings.Add("rooster", rooster_);
  settings.Add("count", count_);
  settings.Add("capValue", capValue_);
  settings.Add("refreshEveryFrame", refreshEveryFrame_);
}

void RoosterSymbol::Refresh(int32_t count) {
  count_ = count;
  // With the default cap of 9, a count of 0 gives an empty text, 9 reads "9", and 10 gives the
  // translated text.
  PopulateUtil::Populate(countLabel_, [&] {
    if (count < 1) return std::string();
    return count > capValue_ ? Lang::Tran("RoosterNonNumeric", "!") : std::to_string(count);
  });
  SceneObjectUtils::SetActiveIfExists(rooster_, count > 0);
}

void RoosterSymbol::SetRoosterFormula(std::function<int32_t()> formula) {
  formula_ = std::move(formula);
  Refresh();
}

void RoosterSymbol::Refresh() {
  if (formula_) Refresh(formula_());
}

void RoosterSymbol::OnFrame() {
  if (refreshEveryFrame_) Refresh();
}

REGISTER_COMPONENT(RoosterSymbol);

}  // namespace vorn
