/*
 * Shows an amount of one resource through whichever of icon, label, bar and pips the template
 * names. Every amount passes through SetAmount, which sets or counts number_ and then updates
 * pips, full look and tooltip; the amount label is written by DrawLabel alone. With auto_ the
 * user's own amount and cap are fetched by ShowUsersAmount, otherwise screens set them. Rewards
 * that are no plain resource are shown by ShowNamed as type Custom, with a fixed text in place of
 * the number.
 */
#include "ui/symbols/resource_amount_symbol.h"

#include <algorithm>
#include <cmath>

#include "config/entities/chests.h"
#include "config/entities/faction_ids.h"
#include "config/entities/factions.h"
#include "config/entities/levels.h"
#include "config/entities/troops.h"
#include "config/game_data.h"
#include "config/language/resource_texts.h"
#include "config/operations/resources.h"
#include "config/operations/rewards.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/sprites/sprite.h"
#include "engine/widgets/text/label.h"
#include "foundation/collections/lists.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/contests/user_contests.h"
#include "model/contests/war_stages.h"
#include "model/profile/player_env.h"
#include "model/profile/player_faction.h"
#include "model/requirements/requirements.h"
#include "model/rewards/reward_details.h"
#include "session/session.h"
#include "ui/bars/bar_symbol.h"
#include "ui/labels/populate_util.h"
#include "ui/symbols/counter_pips.h"
#include "ui/symbols/resource_looks.h"
#include "ui/tooltips/tooltip_anchor.h"

namespace vorn {
namespace {

using config::ResourceType;

// Each half of the turn: 3 seconds the amount, then 3 seconds the text that says it is full.
constexpr float kFullToggleSeconds = 3;
constexpr float kCapShownSeconds = 5;

// Nothing for morale outside a war.
std::optional<int32_t> UsersAmountOf(ResourceType type) {
  if (type != ResourceType::Morale) return User().resources.Get(type);
  const auto* war = dynamic_cast<const WarStageInProgress*>(&User().Contests().War());
  if (!war) return std::nullopt;
  // A user who has no progress in this war yet has 0, which is not the same as nothing: 0 may
  // still be shown.
  const WarProgress::Player* player = war->FindPlayerProgress();
  return player ? player->morale : 0;
}

// Whether the user has come far enough to be shown that he has none.
bool IsKnownToUser(ResourceType type) {
  const auto* entry =
      Find(Data().Globals().resBarVisibility, [&](const auto& each) { return each.type == type; });
  // A type without an entry has no condition and counts as known.
  return !entry || Requirements::Eval(entry->requirement(), {User()});
}

bool IsSwitchedOff(ResourceType type) {
  return type == ResourceType::Stones && Session::Find() && Data().featureFlags &&
         !Data().featureFlags->battleStones;
}

// Premium alone can be out of sale, on devices for which disableIAPs holds.
bool IsForSale(ResourceType type) {
  return type != ResourceType::Premium ||
         !Online().Context().device.resolve(Data().Features().disableIAPs);
}

// What looks different for each faction is explained differently too.
std::string_view FactionSuffixOf(ResourceType type) {
  const config::ResourceTemplate* resource = GetResourceTemplateByType(Data(), type);
  if (!resource || resource->factionPortrait.empty() || resource->factionResourceIcon.empty()) {
    return {};
  }
  const bool isLumarch = ResolveFaction(GetUserFaction(Online().Context())) == Factions::Lumarch;
  return isLumarch ? Constants::FACTION_LUMARCH_SUFFIX : Constants::FACTION_VORTHANE_SUFFIX;
}

}  // namespace

void ResourceAmountSymbol::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("icon", icon_);
  settings.Add("amountLabel", amountLabel_);
  settings.Add("amountBar", bar_);
  settings.Add("counterPips", pips_);
  settings.Add("visibleWhenFull", visibleWhenFull_);
  settings.Add("visibleWhenNotFull", visibleWhenNotFull_);
  settings.Add("fullLabel", fullLabel_);
  settings.Add("tooltipAnchor", tooltipAnchor_);
  settings.Add("resource", type_);
  settings.Add("amount", amount_);
  settings.Add("cap", cap_);
  settings.Add("auto", auto_);
  settings.Add("deactivateIfZero", deactivateIfZero_);
  settings.Add("showCapInValueLabel", showCapInValueLabel_);
  settings.Add("tooltipCTAEnabled", tooltipCTAEnabled_);
  settings.Add("prefix", prefix_);
  settings.Add("postfix", postfix_);
}

// ---- What screens set ----

void ResourceAmountSymbol::Set(ResourceType type, int32_t amount, Animated animated) {
  fixedText_.reset();
  // The exchange stands first so that it always runs: after a changed type, || would skip it and
  // the symbol would stay hidden.
  if (std::exchange(hidden_, false) || type != type_) SetType(type);
  SetAmount(amount, animated);
}

void ResourceAmountSymbol::SetCost(const config::Resource& cost, Animated animated) {
  Set(cost.type, cost.amount, animated);
}

void ResourceAmountSymbol::SetChest(const config::ChestReward* reward) {
  if (!reward) return ShowNamed(nullptr, "");
  const config::ClientChestTemplate* chest = reward->chestId();
  const auto details = RewardDetailsFactory::Create(User(), reward);
  ShowNamed(chest && chest->chip ? chest->icon() : Data().UIConfig().chestIcon(),
            details ? AddXQuantityToString(details->name, details->quantity, /*reverseIt=*/false,
                                           /*evenForOneItem=*/false)
                    : "");
}

void ResourceAmountSymbol::SetChest(const config::ClientChestTemplate* chest) {
  if (!chest) return ShowNamed(nullptr, Lang::Tran("chest-none", "No chest"));
  const QueryEnv env = GetQueryEnv(User());
  const config::ChestFactionOverrides details = GetChestDetails(env, *chest);
  ShowNamed(GetIcon(env, details, GetChestFaction(details)), GetChestTexts(env, details).name);
}

void ResourceAmountSymbol::SetTroop(const config::TroopUnlockReward& reward) {
  const auto* line = GetTroopUpgradePath(reward, User().Faction().Faction());
  // The first level of the path that the user's faction has for this reward stands for the whole
  // troop.
  const auto* identity = GetTroopIdentity(GetTroopLevel(Data(), line, 1));
  const auto* troopClass = identity ? identity->troopClass() : nullptr;
  ShowNamed(troopClass ? troopClass->icon() : nullptr, identity ? Lang::Tran(identity->name) : "");
}

void ResourceAmountSymbol::SetBoosts(const config::BattleBoosterReward& reward) {
  const config::BattleBoost* boost = reward.boost();
  if (!boost) return ShowNamed(nullptr, "");
  ShowNamed(boost->image(), AddXQuantityToString(Lang::Tran(boost->name), reward.quantity,
                                                 /*reverseIt=*/false, /*evenForOneItem=*/false));
}

void ResourceAmountSymbol::SetCores(const config::PowerCoreReward& reward) {
  const config::PowerCoreTemplate* core = reward.powerCoreTemplate();
  if (!core) return ShowNamed(nullptr, "");
  ShowNamed(core->icon(), AddXQuantityToString(Lang::Tran(core->name), reward.quantity,
                                               /*reverseIt=*/false, /*evenForOneItem=*/false));
  // Set after ShowNamed, since a change of type there puts the scale back to 1.
  constexpr float kWithoutFrame = 1.8f;  // its picture leaves room for one
  if (icon_) icon_->Object().SetLocalScale({kWithoutFrame, kWithoutFrame, 1});
}

void ResourceAmountSymbol::ShowNamed(const config::MavelAsset* icon, std::string name) {
  // Set comes first, as it clears the fixed text and may put the type's own icon in place.
  Set(ResourceType::Custom, 0);
  PopulateUtil::Activate(icon_, icon ? icon->id : "");
  SetLabel(std::move(name));
}

void ResourceAmountSymbol::SetType(ResourceType type) {
  type_ = type;
  ShowType();
}

void ResourceAmountSymbol::SetAmount(int32_t amount, Animated animated) {
  // A cap of 0 or less is no cap. With a cap of 100, an amount of 120 is kept as 100.
  amount_ = cap_ > 0 ? std::min(amount, cap_) : amount;
  // The old flash must end and the bar take its own colour before a new flash starts, because
  // FlashBarDuring reads the present colour as the one to return to. Otherwise a second gain
  // during a flash would leave the bar white or half-way.
  barFlash_.Kill();
  if (bar_ && Session::Find()) bar_->SetFillColor(GetResourceColor(type_));
  if (animated == Animated::kYes && Session::Find()) {
    FlashBarDuring(number_.CountTo(amount_, Data().UIConfig().resourceAnimation));
    DrawLabel();
  } else {
    number_.Set(amount);
  }
  if (pips_) pips_->Show(amount, amountLabel_ != nullptr, animated);
  ShowFull(IsFull());
  UpdateTooltip();
}

void ResourceAmountSymbol::FlashBarDuring(const Tween& count) {
  if (!bar_ || bar_->FillColor() == Color()) return;
  // The colour to return to is read here, before the bar turns white below. White lasts through
  // the count, then fades.
  barFlash_ = TweenTo(*bar_, &BarSymbol::FillColor, &BarSymbol::SetFillColor, bar_->FillColor(),
                      Data().UIConfig().resourceAnimation)
                  .With(Ease::kOutQuad)
                  .After(count);
  bar_->SetFillColor(kWhite);
}

void ResourceAmountSymbol::SetCap(int32_t cap) {
  cap_ = cap;
  Draw();
  DrawFull();
  UpdateTooltip();
}

void ResourceAmountSymbol::SetLabel(std::string text) {
  // Stays in place of the amount until Set clears it; SetAmount alone does not.
  fixedText_ = std::move(text);
  DrawLabel();
}

void ResourceAmountSymbol::SetPostfix(std::string text) {
  postfix_ = std::move(text);
  DrawLabel();
}

void ResourceAmountSymbol::Hide() {
  hidden_ = true;
  ShowType();
}

void ResourceAmountSymbol::Show() {
  hidden_ = false;
  // Hide has switched the icon off. ShowType follows, as it may have to hide it again for a type
  // that is switched off.
  SceneObjectUtils::SetActiveIfExists(icon_, true);
  ShowType();
}

void ResourceAmountSymbol::ShowFull(bool isFull) {
  SceneObjectUtils::SetActiveIfExists(visibleWhenFull_, isFull);
  SceneObjectUtils::SetActiveIfExists(visibleWhenNotFull_, !isFull);
  DrawFull();
}

// ---- Its life ----

void ResourceAmountSymbol::OnCreated() {
  SetAmount(amount_);
  // Does nothing without a profile, so OnFirstFrame tries once more.
  FollowUser();
}

void ResourceAmountSymbol::OnFirstFrame() {
  if (IsSwitchedOff(type_)) Object().SetActive(false);
  FollowUser();
}

void ResourceAmountSymbol::OnFrame() {
  // Asked rather than told: caps change with the home base, which may be replaced as a whole.
  if (auto_ && Session::HasProfile() && User().resources.GetCap(type_) != cap_) {
    ShowUsersAmount(Animated::kNo);
  }
  const float seconds = SceneClock().DeltaTime();
  if (IsFull()) {
    // Runs round every 6 seconds: 5.9 and 0.2 more give 0.1, and the amount shows again.
    fullSeconds_ = std::fmod(fullSeconds_ + seconds, 2 * kFullToggleSeconds);
    DrawFull();
  }
  if (capSecondsLeft_ > 0) {
    capSecondsLeft_ -= seconds;
    // Once, when the time has run out, to take the cap out of the label unless it is always shown.
    if (capSecondsLeft_ <= 0) DrawLabel();
  }
}

void ResourceAmountSymbol::OnPress(bool down) {
  if (!down || cap_ <= 0) return;
  // The full label begins again with the amount, and the amount label shows the cap for a while,
  // such as "50/200".
  fullSeconds_ = 0;
  capSecondsLeft_ = kCapShownSeconds;
  DrawLabel();
}

// ---- What the user has ----

void ResourceAmountSymbol::FollowUser() {
  // Called on creation and on the first frame; a list that is not empty keeps it from subscribing
  // twice.
  if (!onUser_.empty() || !Session::HasProfile()) return;
  onUser_.push_back(User().resources.changed.Subscribe([this](ResourceType type, int32_t, int32_t) {
    if (type == type_) ShowUsersAmount(Animated::kYes);
  }));
  // Morale hangs on the war, not on the resources, so a new stage can bring it or take it away.
  onUser_.push_back(User().Contests().stageChanged.Subscribe([this](config::ContestType) {
    if (type_ == ResourceType::Morale) ShowUsersAmount(Animated::kNo);
  }));
  ShowUsersAmount(Animated::kNo);
}

void ResourceAmountSymbol::ShowUsersAmount(Animated animated) {
  if (IsDestroyed() || !Session::HasProfile()) return;
  // The amount is the screen's, but the label of a shard also holds what the user has.
  if (!auto_) return DrawLabel();

  const std::optional<int32_t> amount = UsersAmountOf(type_);
  // An amount of 0 is shown only for a type that the user knows; no amount at all hides the
  // symbol.
  const bool isVisible = amount && (*amount > 0 || IsKnownToUser(type_)) && !IsSwitchedOff(type_);
  Object().SetActive(isVisible);
  if (!isVisible) return;
  // Before SetAmount, which cuts amount_ to it and asks whether it is reached.
  cap_ = User().resources.GetCap(type_);
  SetAmount(*amount, animated);
}

// ---- Drawing ----

bool ResourceAmountSymbol::IsBlank() const {
  return hidden_ || IsSwitchedOff(type_);
}

void ResourceAmountSymbol::ShowType() {
  if (icon_) icon_->Object().SetLocalScale({1, 1, 1});
  if (IsBlank()) {
    SceneObjectUtils::SetActiveIfExists(icon_, false);
  } else if (Session::Find()) {
    ShowResourceIcon(icon_, type_);
  }
  if (bar_ && Session::Find()) bar_->SetFillColor(GetResourceColor(type_));
  DrawLabel();
  UpdateTooltip();
  // Another type has another amount and cap, so with auto_ they are fetched at once.
  ShowUsersAmount(Animated::kNo);
}

void ResourceAmountSymbol::Draw() {
  const int32_t shown = number_.Shown();
  DrawLabel();
  // Without a cap the bar measures the number against itself, such as 30 of 30.
  if (bar_) bar_->SetValue(static_cast<float>(shown), static_cast<float>(cap_ > 0 ? cap_ : shown));
  if (deactivateIfZero_) Object().SetActive(shown > 0);
}

void ResourceAmountSymbol::DrawLabel() {
  PopulateUtil::Activate(amountLabel_, IsBlank() ? "" : fixedText_ ? *fixedText_ : AmountText());
}

std::string ResourceAmountSymbol::AmountText() const {
  const int32_t shown = number_.Shown();
  // Pips that can show the number replace it; beyond them the text is needed.
  if ((pips_ && pips_->CanShow(shown)) || (type_ == ResourceType::NA && shown <= 0)) return {};
  std::string text = AddCommasToNumber(shown);
  if (!auto_ && Session::HasProfile() && IsShard(Data(), type_)) {
    // What the user has against the amount set: 12 shards and an amount of 50 read "12/50". This
    // goes before the cap.
    text = AddCommasToNumber(User().resources.Get(type_)) + "/" + text;
  } else if (cap_ > 0 && (showCapInValueLabel_ || capSecondsLeft_ > 0)) {
    text += "/" + AddCommasToNumber(cap_);
  }
  return prefix_ + text + postfix_;
}

void ResourceAmountSymbol::DrawFull() {
  PopulateUtil::Populate(fullLabel_, [&] {
    return IsFull() && fullSeconds_ >= kFullToggleSeconds ? Lang::Tran("storage-full")
                                                          : AddCommasToNumber(amount_) + postfix_;
  });
}

void ResourceAmountSymbol::UpdateTooltip() {
  if (!tooltipAnchor_ || !Session::Find()) return;
  // A resource at its cap that has a faction look gets its name id, "-full" and the suffix, in
  // that order.
  tooltipAnchor_->tooltipKey = GetResourceNameId(type_) + (IsCapReached() ? "-full" : "") +
                               std::string(FactionSuffixOf(type_));
  tooltipAnchor_->ctaEnabled = tooltipCTAEnabled_ && !IsCapReached() && IsForSale(type_);
}

void ShowCosts(std::span<const Handle<ResourceAmountSymbol>> symbols,
               std::span<const config::Resource> costs) {
  // With three symbols and two costs the third is hidden; costs beyond the symbols are not shown.
  for (size_t i = 0; i < symbols.size(); ++i) {
    SceneObjectUtils::SetActiveIfExists(symbols[i], i < costs.size());
    if (symbols[i] && i < costs.size()) symbols[i]->SetCost(costs[i]);
  }
}

REGISTER_COMPONENT(ResourceAmountSymbol);

}  // namespace vorn
