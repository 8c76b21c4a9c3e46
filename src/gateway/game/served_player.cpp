/*
 * Holds one player in two forms: the record in his account, and a live profile that User() builds
 * from it on demand. Store() writes the live profile back and destroys it, so references into it
 * end there, and changes made to the record while it exists are lost. While it lives, its signals
 * keep the platinum tally and the honour record up to date and grant rewards that were left out.
 * Other players are shown as accounts with their present membership.
 */
#include "gateway/game/served_player.h"

#include <fmt/format.h>

#include <algorithm>

#include "gateway/game/grants.h"
#include "gateway/game/platinum_tally.h"
#include "gateway/game/society/alliances.h"
#include "model/army/troops/player_troops.h"
#include "model/collections/player_collections.h"
#include "model/context/player_actions.h"
#include "model/context/player_ui.h"
#include "model/rewards/user_records.h"
#include "sim/home/home_base.h"

namespace vorn {
namespace {

// Those that loading a player or applying another request can set off.
class NoActions : public PlayerActions {
  void RefreshSquadSlotUnlocks(UserProfile&, int32_t) override {}
  void SetPersonalFlag(UserProfile&, const config::PersonalFlag&) override {}
  void UpdatePlayerLevel(UserProfile&, const config::PlayerLevel&,
                         const config::PlayerLevel&) override {}
  void StartNewRaidEvent(UserProfile&, const std::string&, int32_t) override {}
  void FinishUpgradeTroopStage(UserProfile&, const std::string&, int64_t) override {}
  void UnlockWorkshopSlot(UserProfile&, int32_t) override {}
  void UpgradeTroopInstant(UserProfile&, const std::string&) override {}
  void RemoveExpiredPowerCore(UserProfile&, std::shared_ptr<PowerCore>) override {}
};

// The gateway's own players come by every hour, each at his minute.
int64_t LastLookIn(const model::PlayerTO& player, int64_t nowMs) {
  constexpr int64_t kHourMs = 3'600'000;
  const auto minute =
      static_cast<int64_t>(std::hash<std::string>()(player.profile->clide) % kHourMs);
  // With an offset of 1,000,000 and a time of 10,000,000, the remainder of 11,000,000 is 200,000,
  // so he was here at 9,800,000. The result is never ahead of now and always less than an hour
  // old.
  return nowMs - (nowMs + minute) % kHourMs;
}

}  // namespace

QVRandom RandomOf(const std::string& id) {
  return QVRandom(static_cast<int32_t>(std::hash<std::string>()(id)));
}

ServedPlayer::ServedPlayer(const GameService& service, gateway::Account& ofAccount,
                           gateway::Society& ofSociety)
    : account(ofAccount),
      society(ofSociety),
      service_(service),
      context_(service.Data()),
      host_(context_) {
  context_.now = [this] { return Now(); };
  context_.ports.actions = std::make_unique<NoActions>();
  context_.SetLive(service.Live());
  InstallHomeBases(host_);
}

UserProfile& ServedPlayer::User() {
  if (!user_) {
    user_ = std::make_unique<UserProfile>(context_);
    context_.user = user_.get();
    ShowMembership(society, *account.player);
    user_->PopulateFromTO(*account.player, /*snapshot=*/false);
    // Subscribed only after the profile is filled, so that loading his stored resources doesn't
    // count as winning them.
    onResourceChanged_ = user_->resources.changed.Subscribe(
        [this](config::ResourceType type, int32_t total, int32_t change) {
          if (type == config::ResourceType::Platinum) CountPlatinum(*this, change);
          if (type != config::ResourceType::Honour) return;
          // total - change is what he had before, so a fall from 500 to 450 still records 500.
          account.honourRecord = std::max({account.honourRecord, total, total - change});
        });
    onRewardLeftOut_ = user_->Records().rewardLeftOut.Subscribe(
        [this](const veskel::Box<config::BaseReward>& reward, const RewardOrigin& origin) {
          const bool isDuplicate = user_->Troops().FindDuplicate(*reward);
          if (isDuplicate && !LacksRewardForDuplicate(*this, *reward)) {
            GrantInPlaceOfDuplicate(*this, *reward);
          } else {  // chests, cores, and what the config lacks just now
            Grant(*this, {&reward, 1}, {origin.type, origin.id});
          }
        });
  }
  return *user_;
}

WorldHost& ServedPlayer::Host() {
  User();
  return host_;
}

model::PlayerTO& ServedPlayer::Store() {
  if (user_) {
    user_->collectionPoints = user_->Collections().Points();
    account.player = user_->PopulateToTO();
    user_.reset();
  }
  // The alliance's entry for him is brought up to date from the record first, then the record is
  // made to show his membership.
  if (const Membership own = FindMembership(society, Clide())) {
    UpdateMember(*own.member, *account.player);
  }
  ShowMembership(society, *account.player);
  return *account.player;
}

std::string ServedPlayer::MakeId(std::string_view kind) {
  // The serial is stored with the account and goes up with each id, so none comes twice: after 7,
  // the kind "war" gives war, his clide and 8. MakeRandom draws on it too and so gets a new seed
  // each time.
  return fmt::format("{}-{}-{}", kind, Clide(), ++account.serial);
}

QVRandom ServedPlayer::MakeRandom() {
  return RandomOf(MakeId("draw"));
}

void ServedPlayer::ForEachOther(const std::function<void(const gateway::Account&)>& visit) const {
  const auto show = [&](gateway::Account& other) {
    ShowMembership(society, *other.player);
    visit(other);
  };
  for (const model::PlayerTO& player : service_.OwnPlayers()) {
    if (player.profile->clide == Clide()) continue;
    // A temporary account around a copy of the player, gone after this turn of the loop. A visitor
    // must copy what it wants to keep, as FindOther does.
    gateway::Account own{.player = player};
    own.player->profile->previousOnlineTime = LastLookIn(player, nowMs);
    own.player->profile->lastLoginTimestamp = own.player->profile->previousOnlineTime;
    show(own);
  }
  service_.Ports().forEachAccount([&](gateway::Account& other) {
    if (other.player->profile && other.player->profile->clide != Clide()) show(other);
  });
}

std::optional<model::PlayerTO> ServedPlayer::FindOther(const std::string& clide) const {
  std::optional<model::PlayerTO> found;
  ForEachOther([&](const gateway::Account& other) {
    if (other.player->profile->clide == clide) found = *other.player;
  });
  return found;
}

}  // namespace vorn
