/*
 * Fills one entry of the power core categories and keeps its count up to date. Populate gives it a
 * category, after which each change of the player's cores refreshes the count, the bar and whether
 * it can be tapped. The picture and the carrier are set by Populate alone. A tap opens the
 * selector for the same category.
 */
#include "screens/army/power_cores/selector/power_core_category_item.h"

#include "config/entities/troops.h"
#include "config/game_data.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/sprites/sprite.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/profile/player_faction.h"
#include "model/profile/user_profile.h"
#include "model/requirements/requirement_context.h"
#include "records/config/entity.h"
#include "screens/army/power_cores/power_core_2d.h"
#include "screens/army/power_cores/selector/power_core_selector_dialog.h"
#include "screens/shared/portraits/load_portrait.h"
#include "screens/shared/portraits/qv_ui_camera_widget.h"
#include "session/session.h"
#include "ui/bars/bar_symbol.h"
#include "ui/buttons/button_symbol.h"
#include "ui/highlights/highlights_manager.h"
#include "ui/labels/populate_util.h"

namespace vorn {

void PowerCoreCategoryItem::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("button", button_);
  settings.Require("nameLabel", nameLabel_);
  settings.Require("coreCount", coreCount_);
  settings.Add("classIcon", classIcon_);
  settings.Add("picture", picture_);
  settings.Add("unavailable", unavailable_);
  settings.Add("collectionBar", collectionBar_);
  settings.Add("carrier", carrier_);
  settings.Add("carriersCore", carriersCore_);
  settings.Action("Select", this, &PowerCoreCategoryItem::Select);
}

void PowerCoreCategoryItem::OnCreated() {
  // Only the count follows such a change; the carrier stays as it was when the category was set.
  Listen(User().PowerCores().coresChanged, [this] { ShowCount(); });
}

void PowerCoreCategoryItem::Populate(const PowerCoreCategory* category) {
  // Only the pointer is kept, and both later refreshes and taps use it, so the category must
  // outlive its use here.
  category_ = category;
  nameLabel_->SetText(category->TranslatedName());
  HighlightsManager::SetHighlightKeyForObject(Object(), category->record.name);
  PopulateUtil::Activate(classIcon_, category->record.icon_id);
  LoadPortraitInto(picture_, PortraitOf(category->record.uiImage()));
  ShowCount();
  // Only some templates have a carrier. One that does has to name carriersCore_ too, as
  // ShowCarrier uses it without a test.
  if (carrier_) ShowCarrier();
}

// An empty collection can still be looked at.
void PowerCoreCategoryItem::ShowCount() {
  // The player's cores can change before this entry has been given a category.
  if (!category_) return;
  const bool isCollection = category_->Type() && category_->Type()->collection;
  const auto count = static_cast<int32_t>(category_->cores.size());
  const int32_t total = User().PowerCores().GetTotalPowerCores(*category_);
  // With 3 of 8 cores a collection reads "3/8 COLLECTED" in the default text, and any other
  // category "x 3".
  coreCount_->SetText(
      isCollection ? Lang::Tran("power-cores-collected",
                                {{"coreCount", std::to_string(count)},
                                 {"totalCoreCount", std::to_string(total)}},
                                "[coreCount]/[totalCoreCount] COLLECTED")
                   : Lang::Tran("x-number", {{"Number", std::to_string(count)}}, "x [Number]"));
  if (collectionBar_)
    collectionBar_->SetValue(static_cast<float>(count), static_cast<float>(total));
  // With no cores, an ordinary category cannot be tapped and shows its unavailable mark, while a
  // collection stays open.
  const bool isOpen = isCollection || count > 0;
  button_->SetClickable(isOpen);
  SceneObjectUtils::SetActiveIfExists(unavailable_, !isOpen);
}

// The first of the player's people who may carry the best of these cores.
void PowerCoreCategoryItem::ShowCarrier() {
  const PowerCoreList cores = User().PowerCores().GetAllSortedCoresForCategory(*category_);
  if (cores.empty()) return;
  // The core is shown before anybody is looked for, so it appears even if no troop may carry it.
  carriersCore_->SetUpFromPowerCore(cores.front()->Template());
  const config::FactionConfig* faction = User().Faction().Faction();
  // The order of the game data decides between several troops that would do: the first of the
  // player's faction who is eligible is taken, and the search ends.
  for (const config::TroopTemplate& troop : Data().troops) {
    if (GetTroopFaction(&troop) != faction) continue;
    if (!cores.front()->IsEligible({.profile = User(), .target = &troop})) continue;
    return carrier_->Show(ModelOf(&troop));
  }
}

void PowerCoreCategoryItem::Select() {
  if (category_) PowerCoreSelectorDialog::Show(*category_);
}

REGISTER_COMPONENT(PowerCoreCategoryItem);

}  // namespace vorn
