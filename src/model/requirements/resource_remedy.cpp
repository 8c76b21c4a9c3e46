/*
 * Finds out why a price can't be paid and shows one dialog with a way out. OfferMissingResources
 * keeps the costs that the player can't afford, lets one of them decide the kind of remedy, and
 * has a helper build it: the dialog's data and a closure for the answer. The dialog is shown last,
 * so purchases happen in the closure, after the call has returned; it therefore carries its own
 * copies of the costs and the callback it needs. An Exchange takes the resources and their premium
 * prices from the offer to the purchase.
 */
#include "model/requirements/resource_remedy.h"

#include <algorithm>
#include <optional>

#include "config/entities/assets.h"
#include "config/entities/buildings.h"
#include "config/game_data.h"
#include "config/language/resource_texts.h"
#include "config/operations/resource_cost.h"
#include "config/operations/resources.h"
#include "foundation/collections/lists.h"
#include "foundation/math/rounding.h"
#include "foundation/text/lang.h"
#include "model/context/home_world.h"
#include "model/context/model_context.h"
#include "model/context/player_actions.h"
#include "model/context/player_ui.h"
#include "model/events/points_event_config.h"
#include "model/profile/player_env.h"
#include "model/profile/user_profile.h"
#include "model/requirements/insufficient_event.h"
#include "model/requirements/requirements.h"
#include "model/requirements/resource_predicate.h"
#include "model/shop/shop_config_utils.h"

namespace vorn {
namespace {

using config::Resource;
using config::ResourceType;

// Subtracts in 64 bits and clamps to 32, so extreme amounts can't wrap around. With a cost of 500
// and 100 in stock it gives 400; with 700 in stock it gives -200, so a result of zero or less
// means that nothing is missing.
int32_t GetMissing(const Resource& cost, const PlayerProfile& profile) {
  return Saturate(int64_t{cost.amount} - profile.resources.Get(cost.type));
}

// The flag is resolved for the device at each call, so an answer may find it changed since its
// dialog was built.
bool IsPremiumForSale(const ModelContext& model) {
  return !model.device.resolve(model.Data().Features().disableIAPs);
}

// A negative cap counts as no limit. A cap equal to the cost is enough: 1000 holds a price of 1000
// but not one of 1001.
bool IsStorageTooSmall(const Resource& cost, const PlayerProfile& profile) {
  const int32_t cap = profile.resources.GetCap(cost.type);
  return cap >= 0 && cap < cost.amount;
}

// ---- Building storage ----

bool Stores(const config::BuildingTemplate& building, ResourceType type) {
  // A building that names the resource but holds an amount of 0 doesn't count.
  return building.resourceStorageAmount > 0 && building.resourceStorageType == type;
}

// The limit applies to the whole upgrade path, not to the single template, and grows with the
// castle level. Without a path or a world there is nothing to count, and the answer is yes.
bool CanHaveAnother(const PlayerProfile& profile, const config::BuildingTemplate& building) {
  const config::BuildingUpgradePath* line = building.buildingUpgradePath();
  return !line || !profile.World() ||
         profile.World()->CountByUpgradePath(*line) <
             GetMaxBuildingCountAtCastle(*line, profile.CastleLevel());
}

// The dearest that the shop sells and the castle still allows; null when there is none.
const config::BuildingTemplate* FindStorageToBuild(const RequirementContext& context,
                                                   ResourceType type) {
  const config::BuildingTemplate* dearest = nullptr;
  // Only the first cost is compared, whatever its resource; a building without costs ranks as 0.
  const auto price = [](const config::BuildingTemplate& building) {
    return building.costs.empty() ? 0 : building.costs.front().amount;
  };
  for (const auto* building : ShopConfigUtils::GetBuildingsOnSale(context.profile.Context())) {
    if (!Stores(*building, type)) continue;
    // A building must be strictly dearer to replace the choice, so of equal prices the first
    // stays. The limit is checked last and only for a dearer one: with prices 100, 300 and 200,
    // where the 300 has reached its limit, the choice goes from 100 to 200.
    if (dearest && price(*building) <= price(*dearest)) continue;
    if (CanHaveAnother(context.profile, *building)) dearest = building;
  }
  return dearest;
}

// The one to upgrade first. Of equal ones it is the newest.
std::optional<HomeBuilding> FindSmallestStorage(const HomeWorld& world, ResourceType type) {
  std::optional<HomeBuilding> smallest;
  for (const HomeBuilding& candidate : world.Buildings()) {
    const config::BuildingTemplate& building = *candidate.building;
    // Other types of building may hold the resource too, but only those of type Storage are
    // offered for an upgrade.
    if (!Stores(building, type) || GetBuildingType(building) != config::BuildingType::Storage) {
      continue;
    }
    // The comparison includes equality, so a later building of the same size replaces an earlier
    // one.
    if (!smallest || building.resourceStorageAmount <= smallest->building->resourceStorageAmount) {
      smallest = candidate;
    }
  }
  return smallest;
}

// ---- The remedies: each is a dialog and what follows from the player's answer ----

struct Remedy {
  RequirementDialogData dialog;
  std::function<void(bool pressed)> answer;
};

// Starts with a plain dialog that only informs, and turns it into one that leads somewhere if the
// player has a storage building for the resource.
Remedy OfferStorage(const RequirementContext& context, ResourceType type,
                    const BasePredicate::Done& done) {
  const std::string name = GetResourceName(type);
  Remedy remedy;
  remedy.dialog.title = Lang::Tran("increase-resource-storage", {{"ResourceName", name}},
                                   "Increase [ResourceName] Storage");
  remedy.dialog.desc =
      Lang::Tran("need-to-upgrade-storage", {{"ResourceName", name}},
                 "You need to upgrade [ResourceName] storage before you can afford.");
  remedy.dialog.callToAction = Lang::Tran("button-ok", "OK");
  // Stands only while no storage is found; any answer then reports an empty result.
  remedy.answer = [done](bool) { done({}); };

  const HomeWorld* world = context.profile.World();
  const auto storage = world ? FindSmallestStorage(*world, type) : std::nullopt;
  if (!storage) return remedy;
  ModelContext& model = context.profile.Context();
  remedy.dialog.building = storage->building;
  remedy.dialog.dialog = model.Data().UIConfig().imageResourceRequirementDialog();
  if (model.Ui().CanPointToBuilding()) {
    remedy.dialog.callToAction = Lang::Tran("showme", "Show Me");
  }
  // Keeps the id of the building and looks for something to build only when the button is pressed,
  // so that the choice fits the shop, castle and world of that moment.
  remedy.answer = [context, type, id = storage->id, done](bool pressed) {
    if (pressed) {
      PlayerUi& ui = context.profile.Context().Ui();
      // A new storage building comes before an upgrade; the smallest existing one is shown only if
      // the shop has none that is still allowed.
      if (const auto* building = FindStorageToBuild(context, type)) {
        ui.DirectToShop(*building);
      } else {
        ui.PointToBuilding(id);
      }
    }
    // Pressing leads the player towards more storage but pays for nothing, so success isn't
    // reported here.
    done({.cancelled = !pressed});
  };
  return remedy;
}

// The answer doesn't report to anyone, so each caller must do that itself: OfferMissingResources
// reports before the dialog is shown, and TryBuy returns false.
Remedy OfferPremium(const RequirementContext& context, int32_t needed) {
  const ModelContext& model = context.profile.Context();
  const std::string name = GetResourceName(ResourceType::Premium);
  Remedy remedy;
  // TryBuy shows this dialog directly, without passing through the end of OfferMissingResources,
  // where the others get their image.
  remedy.dialog.image = GetResourceIcon(GetQueryEnv(context.profile), ResourceType::Premium);
  remedy.dialog.title =
      Lang::Tran("not-enough-resource", {{"ResourceName", name}}, "Not Enough [ResourceName]");
  remedy.dialog.desc = Lang::Tran("you-need-number-resource",
                                  {{"ResourceName", name}, {"Amount", std::to_string(needed)}},
                                  "You need [Amount] [ResourceName].");
  remedy.dialog.callToAction = IsPremiumForSale(model)
                                   ? Lang::Tran("button-visit-shop", "Visit shop")
                                   : Lang::Tran("button-ok", "OK");
  // Where premium currency isn't for sale the button says OK and only closes the matter. The sale
  // is checked again because the answer comes later than the label.
  remedy.answer = [&model](bool pressed) {
    if (pressed && IsPremiumForSale(model)) model.Ui().OpenPremiumShop();
  };
  return remedy;
}

// What the player is about to buy for premium currency.
struct Exchange {
  RequirementContext context;
  std::string transactionId;
  // The two lists run in parallel: resources[i] costs prices[i]. Add is the way to fill them, as
  // it extends both.
  std::vector<Resource> resources;
  std::vector<int32_t> prices;

  void Add(const Resource& resource) {
    resources.push_back(resource);
    // The price is fixed when the offer is made, so the player pays what the dialog showed.
    prices.push_back(
        GetCostToBuyResource(context.profile.Context().Data(), resource.type, resource.amount));
  }

  // The total of all prices, summed in 64 bits and clamped at the end: 30 and 20 give 50 premium.
  Resource Price() const {
    int64_t sum = 0;
    for (const int32_t price : prices) sum += price;
    return {ResourceType::Premium, Saturate(sum)};
  }

  // Compares pair by pair, so the costs must have the order and number in which they were added.
  // If 400 was offered and the player now lacks 500, the offer no longer covers the cost; if he
  // now lacks only 300 it does, and the full 400 is still bought.
  bool IsEnoughFor(const std::vector<Resource>& costs) const {
    return std::ranges::equal(costs, resources, [this](const Resource& cost, const Resource& more) {
      return GetMissing(cost, context.profile) <= more.amount;
    });
  }

  // All of it or, when that is too dear, nothing but a way to the shop.
  bool TryBuy() const {
    UserProfile* user = context.profile.User();
    // Without a user there is no one to charge, so nothing is bought and no dialog follows.
    if (!user) return false;
    ModelContext& model = user->Context();
    // The total is checked before the first purchase. Checking each price alone would let a player
    // with 45 premium pay 30 for the first resource and then fail at 20 for the second; here he is
    // told that he lacks 5.
    if (!user->resources.CanAfford(Price())) {
      Remedy remedy = OfferPremium(context, GetMissing(Price(), *user));
      model.Ui().ShowRequirement(remedy.dialog, std::move(remedy.answer));
      return false;
    }
    // Each resource is a purchase of its own, and the shared transaction id ties them together.
    for (size_t i = 0; i < resources.size(); ++i) {
      model.Actions().BuyResource(*user, resources[i], {ResourceType::Premium, prices[i]},
                                  transactionId, GetItemId(context));
    }
    return true;
  }
};

// Offers a full load rather than the bare lack. With room for 5, 1 in stock and a cost of 3, it
// offers 4 although 2 would do. While free refills are left, the answer uses one of them instead
// of premium currency.
Remedy OfferStones(Exchange exchange, const Resource& cost, const BasePredicate::Done& done) {
  const PlayerProfile& profile = exchange.context.profile;
  const GameData& data = profile.Context().Data();
  const int32_t toTheFull = profile.resources.GetCap(ResourceType::Stones, true) -
                            profile.resources.Get(ResourceType::Stones);
  const int32_t amount = std::max(toTheFull, GetMissing(cost, profile));
  const int32_t topups = profile.profileExtra.freeBattleStoneTopups;
  exchange.Add({ResourceType::Stones, amount});

  Remedy remedy;
  remedy.dialog.dialog = data.UIConfig().battleStoneRequirementDialog();
  remedy.dialog.title =
      Lang::Tran("not-enough-resource", {{"ResourceName", GetResourceName(ResourceType::Stones)}},
                 "Not Enough [ResourceName]");
  remedy.dialog.body = Lang::Tran(
      "battlestonesreqs-maincopy-noxml",
      {{"stoneRechargeTimeMinutes", std::to_string(data.Globals().stoneRechargeTimeSeconds / 60)}},
      "Fuel Cells are used to battle against your enemies -- you spend them every time you attack. "
      "You'll get a new Fuel Cell every [stoneRechargeTimeMinutes] minutes up to the maximum "
      "number. They can also be found in the Shop.");
  // The count still includes the refill on offer, so at 1 this is the last, and at 3 the text says
  // that 2 remain.
  if (topups == 1) {
    remedy.dialog.desc = Lang::Tran("battlestonesreqs-status-lastfree",
                                    "This is your LAST FREE REFILL, go forth and destroy your "
                                    "enemies!");
  } else if (topups > 1) {
    remedy.dialog.desc = Lang::Tran("battlestonesreqs-status-free",
                                    {{"NumRefillsAfterThis", std::to_string(topups - 1)}},
                                    "This refill is free, go forth and destroy your enemies! "
                                    "[NumRefillsAfterThis] remaining after this!");
  }
  // A free one always brings a full load.
  const int64_t refill = topups > 0 ? int64_t{data.Globals().stonesCap} : amount;
  remedy.dialog.callToAction =
      Lang::Tran("get-more-battlestones", {{"ResourceAmount", std::to_string(refill)}});
  remedy.dialog.freeTopup = topups > 0;
  remedy.dialog.resourceCost = exchange.Price();
  // The price and the labels are read before this line, because the exchange is moved into the
  // closure here.
  remedy.answer = [exchange = std::move(exchange), isFree = topups > 0, done](bool pressed) {
    if (!pressed) return done({.cancelled = true});
    UserProfile* user = exchange.context.profile.User();
    // A profile without a user also comes this way, even with a free refill; TryBuy then returns
    // false and the result is no success.
    if (!isFree || !user) return done({.success = exchange.TryBuy()});
    user->Context().Actions().FreeTopup(*user);
    done({.success = true});
  };
  return remedy;
}

// Only tells the player to wait, since there is nothing to buy here. The time is cut to whole
// minutes, so 90 seconds read as 1. Every answer counts as cancelled.
Remedy ExplainRaidTokens(const RequirementContext& context, const BasePredicate::Done& done) {
  const int32_t seconds = context.profile.Context().PointsEvents().SecondsToRaidTokenRegen();
  Remedy remedy;
  remedy.dialog.title = Lang::Tran(
      "not-enough-resource", {{"ResourceName", GetResourceName(ResourceType::AllianceRaidToken)}},
      "Not Enough [ResourceName]");
  remedy.dialog.body =
      Lang::Tran("allianceRaidToken-maincopy-noxml",
                 {{"raidTokenRechargeTimeMinutes", std::to_string(seconds / 60)}},
                 "Raid Battle Tokens are used to battle against your enemies -- you spend them "
                 "every time you attack. You'll get a new Raid Battle Token every "
                 "[raidTokenRechargeTimeMinutes] minutes up to the maximum number.");
  remedy.answer = [done](bool) { done({.cancelled = true}); };
  return remedy;
}

// Asks once for everything that is missing. The costs must not be empty, as the last one is named
// separately, and each should be something the player lacks.
Remedy OfferToBuy(Exchange exchange, const std::vector<Resource>& costs,
                  const BasePredicate::Done& done) {
  for (const Resource& each : costs) {
    exchange.Add({each.type, GetMissing(each, exchange.context.profile)});
  }
  const std::string price = std::to_string(exchange.Price().amount);
  const std::string lastName = GetResourceName(costs.back().type);
  // What he gets for the price: "400 Gold".
  const auto missing = [&exchange](size_t i) {
    return GetResourceString(exchange.resources[i].type, exchange.resources[i].amount);
  };
  const std::string lastMissing = missing(costs.size() - 1);

  Remedy remedy;
  if (costs.size() == 1) {
    remedy.dialog.title = Lang::Tran("not-enough-resource", {{"ResourceName", lastName}},
                                     "Not Enough [ResourceName]");
    remedy.dialog.desc =
        Lang::Tran("buy-missing-resource-for",
                   {{"ResourceName", lastName}, {"Missing", lastMissing}, {"DiamondCost", price}},
                   "Buy the missing [ResourceName] for [DiamondCost] diamonds?");
  } else {
    // The last resource stays apart for the translated "or" and "and". Gold, Wood and Iron make
    // "Gold, Wood" and "Iron", and so "Not Enough Gold, Wood or Iron".
    std::string names;  // but the last
    std::string firstMissing;
    for (size_t i = 0; i + 1 < costs.size(); ++i) {
      names += (i > 0 ? ", " : "") + GetResourceName(costs[i].type);
      firstMissing += (i > 0 ? ", " : "") + missing(i);
    }
    remedy.dialog.title = Lang::Tran("not-enough-resource-multiple",
                                     {{"ResourceName1", names}, {"ResourceName2", lastName}},
                                     "Not Enough [ResourceName1] or [ResourceName2]");
    remedy.dialog.desc = Lang::Tran(
        "buy-missing-resource-for-multiple",
        {{"ResourceName1", names},
         {"ResourceName2", lastName},
         {"Missing1", firstMissing},
         {"Missing2", lastMissing},
         {"DiamondCost", price}},
        "Buy the missing [ResourceName1] and [ResourceName2] for [DiamondCost] diamonds?");
  }
  remedy.dialog.callToAction = Lang::Tran("button-agree-yes", "Yes");
  remedy.dialog.resourceCost = exchange.Price();
  // The `missing` helper above refers to the exchange, so it must not be called after this move.
  remedy.answer = [exchange = std::move(exchange), costs, done](bool pressed) {
    // Others may have robbed him while he made up his mind.
    if (pressed && !exchange.IsEnoughFor(costs)) {
      // Makes a new offer with new amounts and prices and hands `done` on to it, so this answer
      // doesn't report. The message can be empty because it serves only resources that can't be
      // bought.
      return OfferMissingResources(exchange.context, costs, {}, done);
    }
    done({.success = pressed && exchange.TryBuy(), .cancelled = !pressed});
  };
  return remedy;
}

// The last resort: the caller's message, and below it where the resource is found if a text for
// that exists. No answer leads to a purchase, so the result is empty.
Remedy Explain(const GameData& data, ResourceType type, std::string message,
               const BasePredicate::Done& done) {
  const std::string name = GetResourceName(type);
  Remedy remedy;
  remedy.dialog.title = IsShard(data, type)
                            ? Lang::Tran("not-enough-shard-resource", {{"ResourceName", name}},
                                         "You need more [ResourceName]")
                            : Lang::Tran("not-enough-resource", {{"ResourceName", name}},
                                         "Not Enough [ResourceName]");
  remedy.dialog.desc = std::move(message);
  const std::string source = GetResourceDescId(type);  // it can't be bought, so say where it is
  if (Lang::HasTran(source)) remedy.dialog.body = Lang::Tran(source);
  remedy.dialog.callToAction = Lang::Tran("button-ok");
  remedy.answer = [done](bool) { done({}); };
  return remedy;
}

}  // namespace

// May report at once, when nothing is missing or when it sends the player to the premium shop;
// otherwise `done` is called from the player's answer.
void OfferMissingResources(const RequirementContext& context, const std::vector<Resource>& costs,
                           const std::string& message, BasePredicate::Done done) {
  const PlayerProfile& profile = context.profile;
  ModelContext& model = profile.Context();
  // The remedies call `done` without a check, so an empty one is replaced here.
  if (!done) done = [](RequirementActionResult) {};

  // Keeps the order of the costs; the first one left decides the remedy unless another is too
  // large for its storage.
  std::vector<Resource> unaffordable;
  std::copy_if(costs.begin(), costs.end(), std::back_inserter(unaffordable),
               [&](const Resource& each) { return !profile.resources.CanAfford(each); });
  if (unaffordable.empty()) return done({.success = true});
  // No money helps where the storage is too small.
  const Resource* tooLarge =
      Find(unaffordable, [&](const Resource& each) { return IsStorageTooSmall(each, profile); });
  const Resource& cost = tooLarge ? *tooLarge : unaffordable.front();

  // An id already set in the model is carried on. The same one goes to the tracking below and to
  // any purchases, which links them.
  const std::string transactionId =
      model.transactionId.empty() ? NewTransactionId(context) : model.transactionId;
  const Exchange exchange{context, transactionId, {}, {}};
  const int32_t needed = GetMissing(cost, profile);

  Remedy remedy;
  // The order matters. Storage comes first, and stones and raid tokens come before the general
  // purchase because they have dialogs of their own. Only the general purchase covers all that is
  // missing; the other branches deal with this one cost.
  if (IsStorageTooSmall(cost, profile)) {
    remedy = OfferStorage(context, cost.type, done);
  } else if (cost.type == ResourceType::Premium && IsPremiumForSale(model)) {
    remedy = OfferPremium(context, needed);
    done({});  // the shop takes the player elsewhere
  } else if (cost.type == ResourceType::Stones) {
    remedy = OfferStones(exchange, cost, done);
  } else if (cost.type == ResourceType::AllianceRaidToken) {
    remedy = ExplainRaidTokens(context, done);
  } else if (CanBeTransferedFromPremium(model.Data(), cost.type)) {
    remedy = OfferToBuy(exchange, unaffordable, done);
  } else {
    remedy = Explain(model.Data(), cost.type, message, done);
  }
  remedy.dialog.image = GetResourceIcon(GetQueryEnv(profile), cost.type);
  // Tracks the price of what is missing from this one cost, even where the dialog offers more,
  // such as a full load of stones.
  TrackInsufficient(context, Name(cost.type), GetCostToBuyResource(model.Data(), cost.type, needed),
                    transactionId);
  model.Ui().ShowRequirement(remedy.dialog, std::move(remedy.answer));
}

}  // namespace vorn
