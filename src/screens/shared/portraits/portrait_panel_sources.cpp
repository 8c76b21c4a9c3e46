// What a PortraitPanelSymbol shows for each kind of thing.
#include <utility>

#include "config/entities/chests.h"
#include "config/entities/combiners.h"
#include "config/entities/entity_common.h"
#include "config/entities/techniques.h"
#include "config/entities/troops.h"
#include "config/game_data.h"
#include "config/language/text_fields.h"
#include "config/operations/live_records.h"
#include "foundation/logging/logger.h"
#include "foundation/text/lang.h"
#include "model/army/combiners/combiner.h"
#include "model/army/troops/power_level.h"
#include "model/offers/bundle_contents.h"
#include "model/offers/bundle_view_data.h"
#include "model/offers/time_limited_bundles.h"
#include "model/profile/player_env.h"
#include "model/profile/player_faction.h"
#include "model/profile/user_profile.h"
#include "model/rewards/resource_bundles.h"
#include "model/rewards/reward_details.h"
#include "model/shop/shop_config_utils.h"
#include "records/record.h"
#include "screens/shared/portraits/portrait_panel_symbol.h"
#include "screens/shared/portraits/troop_star_component.h"
#include "session/session.h"
#include "ui/costs/multi_cost_button.h"
#include "ui/labels/populate_util.h"
#include "ui/stats/stat_descriptions.h"

namespace vorn {
namespace {

using TemplateData = PortraitPanelSymbol::TemplateData;

// SetTemplateData shows levels from 0 upwards, so a negative one leaves the level labels
// untouched.
constexpr int32_t kNoLevel = -1;
constexpr int32_t kDeprecatedRewardError = 44;

// Takes the data by value so that a braced list can be completed and handed on in one expression.
// Texts already in the data are kept, as ResolveNameAndDescription fills only what is empty.
TemplateData WithTexts(TemplateData data, std::string_view nameKey,
                       std::string_view descriptionKey = {}, std::string_view factionId = {}) {
  data.ResolveNameAndDescription(nameKey, descriptionKey, factionId);
  return data;
}

// No price becomes an empty list rather than one with a zero amount, so a free item and an
// unpriced one stay distinct.
std::vector<config::Resource> AsCosts(const config::Resource* cost) {
  return cost ? std::vector{*cost} : std::vector<config::Resource>();
}

// False as well when either side is unknown, so the picture for the other faction needs two known
// factions that differ.
bool IsOtherThanUsers(const config::FactionConfig* faction) {
  const config::FactionConfig* own = GetQueryEnv(User()).userFaction;
  return own && faction && own->id != faction->id;
}

const liveconfig::LiveImage* ImageOfOffer(const liveconfig::TimeLimitedChest& offer) {
  const config::FactionConfig* own = GetQueryEnv(User()).userFaction;
  for (const liveconfig::FactionVisual& visual : offer.factionVisualOverrides) {
    // An override for the user's faction with an invalid image is passed over, and the search goes
    // on to later ones and then to the general override.
    if (own && visual.faction == own->id && IsValid(visual.foreground.get())) {
      return visual.foreground.get();
    }
  }
  // Null tells the caller to use the picture from the config instead.
  return IsValid(offer.uiImageOverride.get()) ? offer.uiImageOverride.get() : nullptr;
}

// The order depends on the place. The shop tries its own live image, the bundle's config picture,
// the dialog's live image and last the button portrait. The dialog tries its live image and then
// the config picture.
Portrait PortraitOfBundle(const config::InAppPurchaseBundle* bundle, const BundleViewData& view,
                          bool forShop) {
  const liveconfig::LiveImage* first = forShop ? view.shopImage : view.bundleDialogImage;
  if (IsValid(first)) return PortraitOf(first);
  // In the dialog a bundle always ends here, so without a config picture the portrait is empty. In
  // the shop a missing picture lets the search go on.
  if (bundle && (bundle->uiImage() || !forShop)) return PortraitOf(bundle->uiImage());
  if (IsValid(view.bundleDialogImage)) return PortraitOf(view.bundleDialogImage);
  return bundle ? PortraitOf(bundle->buttonPortrait()) : Portrait();
}

}  // namespace

// A tile that tells the level apart shows the name of the line, which is without one.
std::string_view PortraitPanelSymbol::DecideName(std::string_view name,
                                                 std::string_view lineName) const {
  // With a level label on the tile, "Cannon Level 3" would tell the level twice, so the line's
  // "Cannon" is used if it has a translation. Without such a label the full name stays, unless it
  // is empty.
  const bool showsLevel = levelLabel_ || shortLevelLabel_;
  return name.empty() || (showsLevel && Lang::HasTran(lineName)) ? lineName : name;
}

// ---- The base and the army ----

void PortraitPanelSymbol::SetTemplate(const config::BuildingTemplate& building) {
  // Stands for the default options, so callers that need none can pass the building alone.
  SetTemplate(building, BuildingOptions());
}

void PortraitPanelSymbol::SetTemplate(const config::BuildingTemplate& building,
                                      const BuildingOptions& options) {
  TemplateData data{.id = building.id,
                    .level = building.level,
                    .powerLevel = building.level,
                    .portrait = PortraitOf(&building, options.faction),
                    .model = ModelOf(&building, options.faction),
                    .costs = building.costs,
                    .quantity = options.quantity,
                    .greyedOut = options.greyedOut};
  // A portrait shows its sprite id before its model, so clearing the id makes the loader
  // photograph the model instead.
  if (options.force3d) data.portrait.spriteId.clear();
  const config::BuildingUpgradePath* line = building.buildingUpgradePath();
  data.ResolveNameAndDescription(
      line ? DecideName(GetName(&building), line->name) : GetName(&building),
      GetDescription(&building), options.faction ? options.faction->id : "");
  Fill(building, data);
}

void PortraitPanelSymbol::SetTemplate(const config::TroopTemplate& troop, bool greyedOut,
                                      std::optional<int32_t> power) {
  TemplateData data{.id = troop.id,
                    .level = troop.level,
                    .powerLevel = power ? *power : GetTroopPower(User(), &troop),
                    .portrait = PortraitOf(&troop),
                    .model = ModelOf(&troop),
                    .costs = troop.costs,
                    .faction = GetTroopFaction(&troop),
                    .troopClass = GetTroopClass(&troop),
                    .stars = GetStarRating(&troop),
                    .greyedOut = greyedOut};
  const config::TroopIdentityTemplate* identity = GetTroopIdentity(&troop);
  // This has to come before the class text below, which builds on the resolved name and
  // description.
  data.ResolveNameAndDescription(
      identity ? DecideName(GetName(&troop), identity->name) : GetName(&troop),
      GetDescription(&troop));
  // Puts the class before the troop's own description. The fallback text uses just the class, so a
  // class "Tank" described as "Absorbs fire" reads "Tank -- Absorbs fire" where the translation is
  // missing.
  if (data.troopClass && !data.troopClass->name.empty()) {
    data.description = Lang::Tran("troop-classDescription-line",
                                  {{"ClassName", Lang::Tran(data.troopClass->name)},
                                   {"ClassDescription", Lang::TranDesc(data.troopClass->name)},
                                   {"TroopName", data.name},
                                   {"TroopDesc", data.description}},
                                  "[ClassName] -- [ClassDescription]");
  }
  Fill(troop, data);
}

void PortraitPanelSymbol::SetTemplate(const Combiner& combiner) {
  const config::CombinerLevelTemplate* level = combiner.LevelTemplate();
  // A combiner with no level yet is shown at its lowest one. If there is none either, the tile
  // keeps what it showed before.
  if (!level) level = GetLowestLevelTemplate(Data(), combiner.IdentityTemplate());
  // Locked and not ready are separate things: the first greys the whole tile, the second just the
  // stars.
  if (level) SetTemplate(*level, !combiner.Unlocked(), combiner.ReadyToUse());
}

void PortraitPanelSymbol::SetTemplate(const config::CombinerLevelTemplate& level, bool greyedOut,
                                      bool ready) {
  // No id is given, so the scene object keeps its name. The level's combiner may be null, which
  // leaves portrait, model and faction empty.
  Fill(level, WithTexts({.level = level.level,
                         .powerLevel = level.offensivePower,
                         .portrait = PortraitOf(level.combiner()),
                         .model = ModelOf(level.combiner()),
                         .faction = level.combiner() ? level.combiner()->faction() : nullptr,
                         .stars = level.stars,
                         .greyedOut = greyedOut},
                        GetName(&level), GetDescription(&level)));
  // Must follow the fill, which sets the stars by greyedOut; here readiness decides instead. An
  // unlocked combiner that isn't ready thus keeps its colours but gets the other look for its
  // stars.
  if (stars_) stars_->SetStars(level.stars, !ready);
}

void PortraitPanelSymbol::SetTemplate(const config::TechniqueTemplate& technique,
                                      const config::TroopTemplate& troop, int32_t techniqueLevel) {
  // The troop supplies the faction whose wording the name uses, and is also what the description
  // is worked out for.
  const config::FactionConfig* faction = GetTroopFaction(&troop);
  Fill(technique, {.id = technique.id,
                   .name = Lang::TranForFaction(technique.name, faction ? faction->id : ""),
                   .description = TranslateDescription(
                       Online().Context(), technique,
                       GetTechniqueLevelTemplate(&technique, techniqueLevel), troop),
                   .portrait = PortraitOf(technique.icon())});
}

void PortraitPanelSymbol::SetTemplate(const config::BattleBoost& boost, int32_t quantity) {
  // The user's current level of the boost shapes the description, while the level label gets the
  // rarity.
  const config::BoostLevelTemplate* level = GetCurrentBoostLevel(GetQueryEnv(User()), &boost);
  Fill(boost,
       {.id = boost.id,
        .name = Lang::Tran(boost.name),
        .description = TranslateDescription(&boost, level),
        .level = boost.rarity,
        .powerLevel = boost.rarity,
        .portrait = boost.uiImage() ? PortraitOf(boost.uiImage()) : PortraitOf(boost.image()),
        .quantity = quantity});
}

// ---- Rewards ----

void PortraitPanelSymbol::SetTemplate(const config::BaseReward& reward, int32_t quantity,
                                      bool forceAmount) {
  // Returns before anything is changed, so the tile keeps its former contents and the log tells
  // why.
  if (veskel::As<config::TroopSparkReward>(&reward)) {
    Logger::Error(kDeprecatedRewardError, "TroopSparkReward is deprecated");
    return;
  }
  const std::optional<RewardDetailObject> details = RewardDetailsFactory::Create(
      User(), &reward, {.count = quantity, .forceAmount = forceAmount});
  // A reward without details likewise leaves the tile as it was.
  if (!details) return;

  const auto* boost = veskel::As<config::BattleBoosterReward>(&reward);
  const auto* building = veskel::As<config::BuildingReward>(&reward);
  // Rewards that hold a boost or a building go to the overload for that thing, so they look the
  // same as elsewhere and keep it as the tile's template. If the content doesn't resolve, the
  // general case below still shows the reward.
  if (boost && boost->boost()) return SetTemplate(*boost->boost(), details->quantity);
  if (building && building->building()) {
    return SetTemplate(*building->building(), {.quantity = quantity});
  }
  template_.reset();  // a reward may be a message's, and end with it
  SetTemplateData({.id = details->id,
                   .name = details->name,
                   .description = details->description,
                   .portrait = PortraitOf(&reward, *details),
                   .quantity = details->quantity});
}

// ---- The shop ----

void PortraitPanelSymbol::SetTemplate(const config::ShopCategory& category, bool largeText,
                                      const config::FactionConfig* shownFor) {
  // Without a faction to show for, the category is seen as the user's own.
  if (!shownFor) shownFor = GetQueryEnv(User()).userFaction;
  // A category of no faction belongs to both sides. One of faction A shown for B is the other
  // side's and takes its alternative picture, if it has one.
  const bool isOtherSides = category.faction() && shownFor && shownFor->id != category.faction_id;
  const config::ScalingSprite* other = isOtherSides ? category.uiImageIfAltFaction() : nullptr;
  // The long name needs a translation to be used, so a missing one falls back to the short name
  // and not to a bare key.
  const bool isLong = largeText && Lang::HasTran(category.longName);
  Fill(category, WithTexts({.id = category.id,
                            .level = kNoLevel,
                            .portrait = PortraitOf(other ? other : category.uiImage())},
                           isLong ? category.longName : category.name));
}

void PortraitPanelSymbol::SetTemplate(const config::ResourceBundle& bundle) {
  Fill(bundle, WithTexts({.id = bundle.id,
                          .level = kNoLevel,
                          .portrait = PortraitOf(bundle.uiImage()),
                          .costs = {GetSpendResource(User(), bundle)}},
                         bundle.name));
}

void PortraitPanelSymbol::SetTemplate(const config::ClientChestTemplate& chest) {
  const QueryEnv env = GetQueryEnv(User());
  // The overrides are resolved once, and both the texts and the picture come from them, so the two
  // always match.
  const config::ChestFactionOverrides looks = GetChestDetails(env, chest);
  const config::ShopChestItem* item = ShopConfigUtils::GetShopChestItem(Online().Context(), &chest);
  ChestTexts texts = GetChestTexts(env, looks);
  Fill(chest, {.id = chest.id,
               .name = std::move(texts.name),
               .description = std::move(texts.description),
               .portrait = looks.uiImage() ? PortraitOf(looks.uiImage()) : PortraitOf(looks.icon()),
               .costs = AsCosts(item ? item->cost.get() : nullptr)});
}

void PortraitPanelSymbol::SetTemplate(const config::ShopChestItem& item,
                                      const liveconfig::TimeLimitedChest* offer,
                                      const config::FactionConfig* shownFor) {
  const QueryEnv env = GetQueryEnv(User());
  const config::ShopChestItemFactionOverrides looks = GetChestDetails(env, item, shownFor);
  // The alternative picture is considered just when the item is shown for a faction other than the
  // user's.
  const auto* other = IsOtherThanUsers(shownFor) ? looks.uiImageIfAltFaction() : nullptr;
  const liveconfig::LiveImage* live = offer ? ImageOfOffer(*offer) : nullptr;
  ChestTexts texts = GetChestTexts(env, item, shownFor);
  TemplateData data{
      .id = item.id,
      .name = std::move(texts.name),
      .description = std::move(texts.description),
      .level = kNoLevel,
      .portrait = live ? PortraitOf(live) : PortraitOf(other ? other : looks.uiImage()),
      .costs = AsCosts(item.cost.get())};
  // The sale changes the amount and keeps the resource type. Testing item.cost matters: without a
  // cost the list is empty and has no first element. The list holds a copy, so the config record
  // keeps its regular price.
  if (offer && offer->saleCost && item.cost) data.costs[0].amount = offer->saleCost->amount;
  Fill(item, data);

  // Has to follow the fill, which sets the button up with the costs; here an item with a Premium
  // price of 0 gets a claim button with its own text.
  if (costsButton_ && item.cost && item.cost->type == config::ResourceType::Premium &&
      item.cost->amount == 0) {
    costsButton_->SetupCosts({}, MultiCostButton::ButtonUse::Claim);
    costsButton_->SetText(Lang::Tran("shop-button-claim", "Claim Now"));
  }
}

void PortraitPanelSymbol::SetTemplateForShop(const config::InAppPurchaseBundle* bundle,
                                             const BundleVariant* offer) {
  FillWithBundle(bundle, offer, true);
}

void PortraitPanelSymbol::SetTemplateForDialog(const config::InAppPurchaseBundle* bundle,
                                               const BundleVariant* offer) {
  FillWithBundle(bundle, offer, false);
}

// The shop and the dialog share this and differ only in how the picture is chosen. A null bundle
// is allowed and leaves the view's data to fill the tile.
void PortraitPanelSymbol::FillWithBundle(const config::InAppPurchaseBundle* bundle,
                                         const BundleVariant* offer, bool forShop) {
  const BundleViewData view = offer ? GetViewData(Data(), *offer, bundle) : GetViewData(bundle);
  TemplateData data{.id = view.bundleId, .portrait = PortraitOfBundle(bundle, view, forShop)};
  // Set first, so that the line below keeps it. If it comes out empty, the view's description key
  // is translated instead.
  if (bundle) data.description = DescribeBundle(User(), *bundle, view.description);
  data.ResolveNameAndDescription(view.name, view.description);
  // Stored directly because the bundle may be null, in which case the tile keeps no template.
  template_ = bundle;
  SetTemplateData(data);
  // The details label gets the same text as the description, and is left alone when there is no
  // bundle.
  if (bundle) PopulateUtil::Populate(details_, data.description);
}

// ---- Goals ----

void PortraitPanelSymbol::SetTemplate(const config::CampaignGroup& campaign) {
  // Uses the small icon, while PortraitOf for a campaign gives the large picture of the user's
  // faction.
  Fill(campaign, WithTexts({.id = campaign.id, .portrait = PortraitOf(campaign.uiIcon())},
                           campaign.name, campaign.description));
}

void PortraitPanelSymbol::SetTemplate(const config::LeagueLevelConfig& league) {
  // No description key is passed, so the text is looked up from the name and stays empty if there
  // is none.
  Fill(league, WithTexts({.id = league.id, .portrait = PortraitOf(league.icon())}, league.name));
}

// The project's level also serves as its power level, so the label reads the same number whichever
// of the two the tunables ask for.
void PortraitPanelSymbol::SetTemplate(const config::AllianceProjectTemplate& project) {
  const config::BuildingUpgradePath* line = project.upgradePath();
  Fill(project,
       WithTexts({.id = project.id,
                  .level = project.level,
                  .powerLevel = project.level,
                  .portrait = PortraitOf(project.uiImage()),
                  .costs = AsCosts(project.resourceRequired.get())},
                 line ? DecideName(project.name, line->name) : project.name,
                 line && project.description.empty() ? line->description : project.description));
}

void PortraitPanelSymbol::SetTemplate(const config::QuestTemplate& quest) {
  // The portrait may come from the quest's goal or from a building it highlights, so a quest
  // without an icon can still have a picture.
  Fill(quest, WithTexts({.id = quest.id, .portrait = PortraitOf(&quest)}, quest.name, quest.desc));
}

}  // namespace vorn
