/*
 * Turns a tap on a shop item into the one purchase flow that fits it. HandlePurchase tries the
 * kinds in a fixed order: building, resources, chest, offer for a limited time, plain bundle.
 * Buildings and resources first go through Requirements, which may ask the player something and
 * answer later, so their callbacks hold the top dialog by a handle. Chests and bundles are handed
 * on to dialogs and services of their own. The shop is closed only once a flow leads out of it.
 */
#include "screens/shop/shop_purchases.h"

#include "config/game_data.h"
#include "config/language/resource_texts.h"
#include "foundation/logging/logger.h"
#include "foundation/text/lang.h"
#include "model/context/player_actions.h"
#include "model/offers/user_recommended_bundles.h"
#include "model/offers/user_scheduled_items.h"
#include "model/offers/user_timeline.h"
#include "model/profile/user_profile.h"
#include "model/requirements/requirements.h"
#include "model/rewards/resource_bundles.h"
#include "model/shop/shop_config_utils.h"
#include "records/config/entity.h"
#include "records/config/live.h"
#include "screens/home/edit/place_in_view.h"
#include "screens/shop/gifts/crystal_gift_option_dialog.h"
#include "screens/shop/offers/time_limited_bundle_dialog.h"
#include "screens/shop/premium/buy_chest.h"
#include "screens/shop/shop_entries.h"
#include "screens/shop/store/vorn_iap.h"
#include "session/session.h"
#include "sim/home/editor/world_editor.h"
#include "sim/world/entity/tile_entity.h"
#include "sim/world/tile_world.h"
#include "ui/dialogs/basic_dialog.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

// Also the dialogs that the shop has covered: the player is to see his base.
void LeaveShop(BaseDialog* topDialog) {
  // The callers keep the dialog by a handle while the player is being asked something, so it may
  // be null by now.
  if (topDialog) topDialog->Close();
  RootUI::Instance().DestroyAllInactiveDialogs();
}

// ---- Buildings ----

bool TryStartPlacement(const config::BuildingTemplate& building) {
  // False covers a missing view, world or editor as well as a lack of room; in each case no
  // placement has been started.
  const WorldView* view = WorldView::Current();
  TileWorld* world = view ? view->World() : nullptr;
  WorldEditor* editor = world ? world->FindComponent<WorldEditor>() : nullptr;
  if (!editor) return false;
  const auto place = FindPlaceInView(*world, view->GetGroundPointFromScreenCenter(), building);
  if (!place) return false;
  // PlacingEntity is asked only after this call, as the entity to bring into view is the one being
  // placed.
  editor->StartPlacement(building, *place);
  if (const TileEntity* placed = editor->PlacingEntity()) BringIntoView(*view, *placed);
  return true;
}

void BuyBuilding(Handle<BaseDialog> topDialog, const config::BuildingTemplate& building) {
  TrackShopButton(building.id);
  // The building is captured by reference and may be used after this function has returned, so it
  // has to be one that the config keeps.
  const auto proceed = [topDialog, &building](RequirementActionResult result) {
    // There are three outcomes. After a cancel the shop stays as it is; with success but no place
    // a message appears over the shop; otherwise the shop closes, also where success is false
    // because a remedy was chosen.
    if (result.cancelled) return;
    if (result.success && !TryStartPlacement(building)) {
      BasicDialog::Show(
          Lang::Tran("buy-building-no-space", "You do not have enough space to build this"));
      return;
    }
    LeaveShop(topDialog);  // to place it, or for a remedy that leads elsewhere
  };
  // Whether he will spend so many diamonds he is asked when he pays, and only then.
  const auto predicate =
      Requirements::GetBuildingPredicate(building, User(), /*includeResourceCosts=*/true);
  // When nothing is lacking, the placement starts at once and Requirements::Act is left out.
  const bool lacksNothing = Requirements::Eval(predicate, {User(), &building}).passed;
  lacksNothing ? proceed({.success = true}) : Requirements::Act(building, User(), proceed);
}

// ---- Resources ----

void ConfirmResourcePurchase(Handle<BaseDialog> topDialog, const config::Resource& bought,
                             const config::Resource& spent) {
  // Both amounts are copied, since the answer comes after the caller's locals are gone. What was
  // shown in the question is thus what is bought.
  const auto buy = [topDialog, bought, spent] {
    Online().Context().Actions().BuyResource(User(), bought, spent, {}, {});
    LeaveShop(topDialog);
  };
  BasicDialog::Show({.body = Lang::Tran("purchase-confirm-text",
                                        {{"buying", GetResourceString(bought.type, bought.amount)},
                                         {"price", GetResourceString(spent.type, spent.amount)}},
                                        "Buy [buying] for [price]?"),
                     .type = BasicDialog::DialogType::Purchase,
                     .buttons = {{Lang::Tran("yes"), buy}, {Lang::Tran("no"), {}}}});
}

void BuyResourceBundle(Handle<BaseDialog> topDialog, const config::ResourceBundle& bundle) {
  TrackShopButton(bundle.id);
  // Both amounts are worked out for this user, and these same values serve the storage check, the
  // question and the command.
  const config::Resource bought = GetPurchaseResource(User(), bundle);
  const config::Resource spent = GetSpendResource(User(), bundle);
  // Room is checked before payment, so nobody is led through getting the price together for
  // something that can't be stored. An amount of zero or less gets the same message.
  if (bought.amount <= 0 || !User().resources.CanAdd(bought)) {
    BasicDialog::Show(Lang::Tran(
        "buy-res-no-space", "You do not have enough free storage space to make this purchase"));
    return;
  }
  // Whether he wants to is asked once, when it's certain that he can.
  const PredicatePtr canPay =
      Requirements::GetCombinedPredicate({}, &spent, /*ignorePremiumConfirmation=*/true, User());
  Requirements::Eval(canPay, {User()})
      .Act([topDialog, bought, spent](RequirementActionResult result) {
        // Without success the flow ends here and the shop stays open.
        if (result.success) ConfirmResourcePurchase(topDialog, bought, spent);
      });
}

// ---- Chests ----

// For whom it is he says in a dialog of its own, and confirms the price there.
void AskForWhom(const ChestPurchase& purchase, const config::FactionConfig* faction) {
  // The gift dialog is what AskToPay runs next, and it takes copies of the purchase and the
  // faction because it may open later.
  AskToPay(
      purchase, [purchase, faction] { CrystalGiftOptionDialog::Show(purchase, faction); },
      /*confirms=*/false);
}

// ---- For money ----

void BuyBundle(const config::InAppPurchaseBundle& bundle) {
  TrackShopButton(bundle.id);
  Service<VornIAP>().StartPurchase(bundle, {.trafficSource = "shop"});
}

// The lookups go in the same order as the condition in HandlePurchase that leads here. The result
// may still be empty, for instance for a machine learned item when the user has no recommendation.
std::optional<Offer> FindOffer(const config::ShopCategoryItem& item) {
  // A machine learned item doesn't fall back to a timeline or live bundle.
  if (item.machineLearned) {
    const RecommendedBundle* recommended = User().RecommendedBundles().GetBundle();
    return recommended ? Offer::Of(*recommended) : std::nullopt;
  }
  if (const UserTimeline* timeline = FindUserTimeline(item)) return Offer::Of(*timeline);
  const std::optional<BundleVariant> live = FindLiveBundle(item);
  return live ? Offer::Of(*live) : std::nullopt;
}

void ShowOffer(const std::optional<Offer>& offer) {
  if (!offer) return;  // it has ended since the shop listed it
  // A live offer is tracked by its own id and others by their bundle's, so two live offers of one
  // bundle can be told apart.
  TrackShopButton(offer->live ? offer->live->offer->id : offer->bundle->id);
  TimeLimitedBundleDialog::ShowInProgress(offer, "shop");
}

}  // namespace

void HandlePurchase(BaseDialog& topDialog, const config::ShopCategoryItem& item,
                    const config::FactionConfig* faction) {
  // An item in cooldown ignores the tap without a message.
  if (IsInCooldown(item)) return;
  if (item.building()) return BuyBuilding(&topDialog, *item.building());
  if (item.resourceBundle()) return BuyResourceBundle(&topDialog, *item.resourceBundle());
  if (const auto purchase = GetChestPurchase(item)) {
    // Only a chest that can be given away needs the faction; the direct purchase goes without it.
    return CanBeGifted(*purchase) ? AskForWhom(*purchase, faction) : BuyOfferedChest(*purchase);
  }
  // This comes before the plain bundle, so an item that has both a running offer and a bundle
  // opens the offer's dialog and doesn't go straight to the store.
  if (item.machineLearned || FindUserTimeline(item) || FindLiveBundle(item)) {
    return ShowOffer(FindOffer(item));
  }
  if (const auto* bundle = item.inAppPurchaseBundle()) return BuyBundle(*bundle);

  // Nothing could be sold. A missing limited chest is worth a warning and an item that names
  // nothing known is an error, while a limited bundle that isn't live passes silently.
  if (!item.timeLimitedChestId.empty()) {
    Logger::WarnCh(LogChannels::LiveEvents, "Time limited chest not found",
                   item.timeLimitedChestId);
  } else if (item.timeLimitedBundleId.empty()) {
    Logger::ErrorCh(LogChannels::Config, 13, "Unknown shop item");
  }
}

std::optional<ChestPurchase> GetChestPurchase(const config::ShopCategoryItem& item) {
  // A chest named directly by the item wins over a live one and carries no timeLimitedChestId.
  if (item.chest()) return ChestPurchase{.chest = *item.chest(), .itemId = item.itemId};
  const liveconfig::TimeLimitedChest* offer = FindLiveChest(item);
  if (!offer) return std::nullopt;
  // With a saleCost of 80 only cost.amount becomes 80, and the rest of the cost stays as it was
  // set up here. Without a sale the cost is untouched.
  ChestPurchase purchase{
      .chest = *offer->shopChest, .itemId = item.itemId, .timeLimitedChestId = offer->id};
  // A sale changes the amount, never the currency.
  if (offer->saleCost) purchase.cost.amount = offer->saleCost->amount;
  return purchase;
}

bool IsInCooldown(const config::ShopCategoryItem& item) {
  // Items without a schedule are never in cooldown; for the others the user's scheduled items
  // decide.
  return ShopConfigUtils::IsScheduled(item) && !User().ScheduledItems().IsItemReady(item);
}

}  // namespace vorn
