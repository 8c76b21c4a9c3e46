/*
 * Keeps no record of how far the player has come: whenever the session's context is evaluated or a
 * dialog opens or closes, Refresh works out the next highlight afresh from the dialog on top. Run
 * stores the target and the number owned at the start, then subscribes, and Refresh drops those
 * subscriptions itself once the guidance is no longer wanted. Run has to come before Refresh,
 * which dereferences the building unchecked.
 */
#include "screens/shop/store_direction.h"

#include <algorithm>
#include <optional>

#include "config/entities/buildings.h"
#include "model/context/home_world.h"
#include "model/context/model_context.h"
#include "model/context/player_ui.h"
#include "model/profile/user_profile.h"
#include "model/requirements/requirements.h"
#include "model/shop/shop_config_utils.h"
#include "records/config/action.h"
#include "records/config/entity.h"
#include "screens/shop/shop_category_dialog.h"
#include "screens/shop/shop_dialog.h"
#include "session/session.h"
#include "ui/highlights/highlights_manager.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

int32_t CountOwned(const config::BuildingTemplate& building) {
  const config::BuildingUpgradePath* line = building.buildingUpgradePath();
  return line && User().World() ? User().World()->CountByUpgradePath(*line) : 0;
}

// The newest of the line's that he has, once his castle allows no more of them.
std::optional<HomeBuilding> FindLastAllowed(const config::BuildingTemplate& building) {
  const config::BuildingUpgradePath* line = building.buildingUpgradePath();
  // With a limit of 3, a player who owns 2 gets nothing here and is led through the shop; at 3 the
  // search below runs.
  if (!line || !User().World() ||
      CountOwned(building) < GetMaxBuildingCountAtCastle(*line, User().CastleLevel())) {
    return {};
  }
  std::optional<HomeBuilding> newest;
  // The last match wins, so this relies on Buildings() listing older ones first.
  for (const HomeBuilding& own : User().World()->Buildings()) {
    if (own.building->buildingUpgradePath_id == line->id) newest = own;
  }
  return newest;
}

bool Sells(const config::ShopCategory* category, const config::BuildingTemplate& building) {
  return category && std::ranges::any_of(ShopConfigUtils::GetItems(*category), [&](auto* item) {
           return item->building_id == building.id;
         });
}

}  // namespace

StoreDirection::StoreDirection(Session& session) : session_(session) {
  session.Actions().Register<config::StoreDirectionAction>([this](const auto& action) {
    if (!action.building()) return;
    if (const auto own = FindLastAllowed(*action.building())) {  // perhaps still a site
      return Online().Context().Ui().PointToBuilding(own->id);
    }
    Run(*action.building(), action.requirement());
  });
}

void StoreDirection::Run(const config::BuildingTemplate& building,
                         const config::RequirementTemplate* requirement) {
  building_ = &building;
  requirement_ = requirement;
  // The mark to beat: from 2 owned, the guidance goes on while the count is 2 or less and ends at
  // 3.
  startingBuildingCount_ = CountOwned(building);

  RootUI& ui = RootUI::Instance();
  const auto refresh = [this](auto&&...) { Refresh(); };
  // Without this an earlier run's subscriptions would stay, and one event would refresh several
  // times.
  following_.clear();
  following_.push_back(session_.Context().evaluated.Subscribe(refresh));
  following_.push_back(ui.dialogOpened.Subscribe(refresh));
  following_.push_back(ui.dialogClosed.Subscribe(refresh));
  Refresh();
}

void StoreDirection::Refresh() {
  // At its end a script may be pointing at something else already.
  if (!IsStillWanted()) return following_.clear();
  if (HighlightsManager* highlights = HighlightsManager::Find()) {
    highlights->SetUiActiveHighlightKey(SelectBestElement());
  }
  auto* list = dynamic_cast<ShopCategoryDialog*>(RootUI::Instance().GetCurrentDialog());
  if (list && list->GetCategory()) list->ScrollTo(*building_);
}

bool StoreDirection::IsStillWanted() const {
  // The profile test has to stay ahead of CountOwned and the requirement, as both read User().
  return WorldView::Current() && Session::HasProfile() &&
         CountOwned(*building_) <= startingBuildingCount_ &&
         Requirements::Eval(requirement_, {User()});
}

// Decided by the dialog on top: none gives the shop button, a category without the building gives
// its close button, and the shop gives the first category that sells it.
std::string StoreDirection::SelectBestElement() const {
  const QVBaseDialog* dialog = RootUI::Instance().GetCurrentDialog();
  if (!dialog) return "shop";
  if (const auto* list = dynamic_cast<const ShopCategoryDialog*>(dialog)) {
    return Sells(list->GetCategory(), *building_) ? building_->id : "close";
  }
  if (!dynamic_cast<const ShopDialog*>(dialog)) return {};
  for (const auto* category : ShopConfigUtils::GetShopCategories(Online().Context())) {
    if (Sells(category, *building_)) return category->id;
  }
  return {};
}

}  // namespace vorn
