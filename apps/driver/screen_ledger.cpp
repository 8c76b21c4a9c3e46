#include "driver/screen_ledger.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

#include "config/game_data.h"
#include "driver/target.h"
#include "engine/scene/scene.h"
#include "model/contests/user_contests.h"
#include "model/profile/player_info.h"
#include "model/rewards/user_inventory.h"
#include "model/rewards/user_records.h"
#include "net/client/vorn_network.h"
#include "screens/army/crystals/missed_prizes.h"
#include "screens/home/buildings/overlays/collected_overlays.h"
#include "screens/shop/rewards/player_level_increased_dialog.h"
#include "screens/shop/rewards/reward_dialog.h"
#include "screens/shop/rewards/reward_info.h"
#include "screens/shop/shop_category_dialog.h"
#include "screens/shop/shop_dialog.h"
#include "session/session.h"
#include "ui/dialogs/root_ui.h"
#include "ui/symbols/resource_amount_symbol.h"
#include "view/travel/scene_transitions.h"

namespace vorn {
namespace {

using config::Resource;
using config::ResourceType;

// What a battle costs is paid when it begins, and experience when it suffices for a level.
bool IsPaidByHand(ResourceType type) {
  return type != ResourceType::Stones && type != ResourceType::AllianceRaidToken &&
         type != ResourceType::Honour && type != ResourceType::PlayerXp;
}

const QVBaseDialog* FindRewardWindow() {
  const QVBaseDialog* top = DialogOnTop();
  const bool isOne = dynamic_cast<const RewardDialog*>(top) ||
                     dynamic_cast<const PlayerLevelIncreasedDialog*>(top);
  return isOne ? top : nullptr;
}

// Its id; empty without any.
std::string FindLastDefence() {
  const auto& defences = User().Records().recentDefences;
  return defences.empty() ? "" : defences.back().battleId;
}

std::string Describe(const Resource& resource) {
  return fmt::format("{} {}", resource.amount, Name(resource.type));
}

}  // namespace

// How a league has ended comes first, and only at home.
bool ScreenLedger::IsPurchaseOnItsWay() {
  const QVBaseDialog* top = DialogOnTop();
  return (dynamic_cast<const ShopDialog*>(top) || dynamic_cast<const ShopCategoryDialog*>(top)) &&
         Session::HasProfile() && !User().Records().rewardQueue.Waiting().empty() &&
         !User().Contests().HasUnshownLeagueChange();
}

void ScreenLedger::Follow(Session& session) {
  std::optional<Holdings> held = std::move(heldLast_);
  *this = ScreenLedger();
  heldLast_ = std::move(held);
  session_ = &session;
  ReadGains();
  arrived_ = told_;  // what is told already has come before
  std::ranges::copy(inWindow_, std::back_inserter(arrived_));
  // So have the rewards of levels whose windows may still wait.
  const config::PlayerLevel* present = User().Info().CurrentLevel();
  for (const config::PlayerLevel& level : Data().playerLevels) {
    if (!present || level.level > present->level) continue;
    for (const auto& reward : level.levelupRewards) {
      const auto* currency = veskel::As<config::CurrencyReward>(reward.get());
      if (currency && currency->resource) arrived_.push_back(*currency->resource);
    }
  }
  subscriptions_.push_back(session.saving.Subscribe([this] { NotePossessions(); }));
  subscriptions_.push_back(
      User().resources.changed.Subscribe([this](ResourceType type, int32_t, int32_t change) {
        change > 0 ? arrived_.push_back({type, change}) : paid_.push_back({type, -change});
        if (const auto found = missing_.find(std::string(Name(type)));
            found != missing_.end() && change < 0) {
          found->second += change;
        }
      }));
  subscriptions_.push_back(
      User().Inventory().rewardAdded.Subscribe([this](const config::BaseReward& reward) {
        const auto* currency = veskel::As<config::CurrencyReward>(&reward);
        if (currency && currency->resource) arrived_.push_back(*currency->resource);
      }));
}

// One that ends before the player is there leaves it at what the last one had.
void ScreenLedger::NotePossessions() {
  if (!secondsAtHome_) return;
  // What he has asked for when the line was lost may never have reached the gateway.
  const VornNetwork& line = Online().Network();
  heldLast_ = Holdings{.clide = User().clide,
                       .isConfirmed = line.Queue().Count() == 0 && line.IsOnline(),
                       .lastDefence = FindLastDefence(),
                       .possessions = FindPossessions(User().PopulateToTO())};
  for (const auto& [thing, count] : missing_) heldLast_->possessions[thing] = count;
}

void ScreenLedger::ExpectKill() {
  subscriptions_.clear();
  if (!secondsAtHome_) return;
  heldLast_.reset();
  if (Session::HasProfile() && Online().Network().Queue().Count() == 0) NotePossessions();
}

// What comes for him while he is away he has to take first. Of what is there a part may go at once,
// as work on a building ends.
void ScreenLedger::ExpectPossessions() {
  const std::optional<Holdings> held = std::exchange(heldLast_, {});
  if (!held || held->clide != User().clide) return;
  missing_ = held->possessions;
  for (const auto& [thing, count] : FindPossessions(User().PopulateToTO())) {
    const auto found = held->possessions.find(thing);
    const int64_t before = found == held->possessions.end() ? 0 : found->second;
    if (count >= before) missing_.erase(thing);
    if (held->isConfirmed && count > before) {
      doubled_ +=
          fmt::format("he had {} {}, and has {} when he comes back\n", before, thing, count);
    }
  }
  if (FindLastDefence() == held->lastDefence) return;
  for (const config::ResourceTemplate& kind : Data().resourceTemplates) {
    if (kind.raidable) missing_.erase(std::string(Name(kind.type)));
  }
}

// A reward that he had taken in the last moment may come once more, as news: at home.
std::string ScreenLedger::FindLosses() {
  constexpr double kMostSeconds = 100;
  if (missing_.empty()) return {};
  const Possessions present = FindPossessions(User().PopulateToTO());
  std::erase_if(missing_, [&](const auto& thing) {
    const auto found = present.find(thing.first);
    return found != present.end() && found->second >= thing.second;
  });
  if (missing_.empty() || *secondsAtHome_ < kMostSeconds) return {};
  std::string losses;
  for (const auto& [thing, count] : std::exchange(missing_, {})) {
    const auto found = present.find(thing);
    losses += fmt::format("he had {} {}, and has {}\n", count, thing,
                          found == present.end() ? 0 : found->second);
  }
  return losses;
}

// What has come before and is yet to be told.
void ScreenLedger::CountUntold() {
  std::vector<veskel::Box<config::BaseReward>> untold = FindMissedPrizes();
  for (const auto& waiting : User().Records().rewardQueue.Waiting()) {
    for (const auto& group : waiting->Counts()) {
      if (group.claimMode != RewardClaimMode::NoClaim) continue;
      for (const GrantedReward& each : group.rewards) untold.push_back(each->rewardTemplate);
    }
  }
  for (const auto& reward : untold) {
    const auto* currency = veskel::As<config::CurrencyReward>(reward.get());
    if (currency && currency->resource) arrived_.push_back(*currency->resource);
  }
}

void ScreenLedger::Read() {
  if (!Session::HasProfile()) return;
  if (session_ != Session::Find()) Follow(Session::Instance());
  if (User().IsFilled() && !secondsAtHome_) {
    secondsAtHome_ = 0;
    CountUntold();
    ExpectPossessions();
  }
  constexpr size_t kLooksInMind = 10;
  // However long a question stays open, he knows the price on the button that led to it.
  std::set<int64_t> numbers = NumbersOnScreen();
  if (numbers_.empty() || numbers_.back() != numbers) numbers_.push_back(std::move(numbers));
  if (numbers_.size() > kLooksInMind) numbers_.pop_front();
  ReadGains();
}

void ScreenLedger::ReadGains() {
  if (!window_ || window_->IsClosed()) {
    // One that has vanished without being closed comes again.
    if (window_) std::ranges::move(inWindow_, std::back_inserter(told_));
    inWindow_.clear();
    window_ = FindRewardWindow();
  }
  if (window_) {
    inWindow_.clear();
    for (const RewardInfo* tile : window_->Object().GetAllInChildren<RewardInfo>()) {
      if (tile->Currency()) inWindow_.push_back(*tile->Currency());
    }
  }
  for (ResourceFloatingOverlay* overlay : Scene::Current().FindAll<ResourceFloatingOverlay>()) {
    const auto* amount = overlay->Object().GetInChildren<ResourceAmountSymbol>();
    if (!amount || !overBuildings_.insert(overlay).second) continue;
    told_.push_back({amount->Type(), amount->Amount()});
  }
}

// What is told as one sum has come one by one, and what was too much for the stores in two parts.
bool ScreenLedger::TakeArrival(const Resource& told) {
  std::vector<size_t> ofType;
  for (size_t i = 0; i < arrived_.size(); ++i) {
    if (arrived_[i].type == told.type) ofType.push_back(i);
  }
  for (size_t first = 0; first < ofType.size(); ++first) {
    int64_t sum = 0;
    size_t end = first;
    while (end < ofType.size() && sum < told.amount) sum += arrived_[ofType[end++]].amount;
    if (sum != told.amount) continue;
    while (end > first) arrived_.erase(arrived_.begin() + ofType[--end]);
    return true;
  }
  return false;
}

// The price of a wait falls while he makes up his mind.
bool ScreenLedger::HasRead(int32_t price) const {
  const int64_t most = int64_t{price} + 1 + price / 50;
  return std::ranges::any_of(numbers_, [&](const std::set<int64_t>& numbers) {
    const auto found = numbers.lower_bound(price);
    return found != numbers.end() && *found <= most;
  });
}

std::string ScreenLedger::FindUnreadPrices() const {
  StoredResources sums;  // one price may be for several things
  sums.Add(paid_);
  std::string faults;
  for (const Resource& price : paid_) {
    if (!IsPaidByHand(price.type) || HasRead(price.amount) || HasRead(sums.Get(price.type)))
      continue;
    faults += "he has paid " + Describe(price) + ", and has read no such price\n";
  }
  return faults;
}

// What a new session gives the player in its first moments counts as well.
void ScreenLedger::OnFrame() {
  if (!Session::HasProfile()) return;
  if (session_ != Session::Find() || !secondsAtHome_) Read();
  if (secondsAtHome_ && Scenes().AtHomeLand(/*allowInactive=*/true)) {
    *secondsAtHome_ += SceneClock().DeltaTime();
  }
}

bool ScreenLedger::IsPurchaseHeldBack() {
  constexpr double kMostSeconds = 10;
  if (!IsPurchaseOnItsWay()) {
    purchaseSince_.reset();
  } else if (!purchaseSince_) {
    purchaseSince_ = SceneClock().Time();
  }
  return purchaseSince_ && SceneClock().Time() - *purchaseSince_ > kMostSeconds;
}

std::string ScreenLedger::Settle(bool hasActed) {
  Read();
  if (!Session::HasProfile()) return {};
  const size_t defences = User().Records().recentDefences.size();
  const bool wasRobbed = std::exchange(defences_, defences) != defences;

  std::string faults = std::exchange(doubled_, {});
  if (secondsAtHome_) faults += FindLosses();
  if (hasActed && !wasRobbed) faults += FindUnreadPrices();
  paid_.clear();
  for (const Resource& gain : std::exchange(told_, {})) {
    if (!TakeArrival(gain)) faults += "he has read of " + Describe(gain) + " that didn't come\n";
  }
  if (IsPurchaseHeldBack()) faults += "what he has bought is held back\n";
  return faults;
}

}  // namespace vorn
