#include "gateway/game/served_player.h"

#include <fmt/format.h>

#include "model/collections/player_collections.h"
#include "model/context/player_actions.h"
#include "model/context/player_ui.h"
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

}  // namespace

ServedPlayer::ServedPlayer(const GameService& service, gateway::Account& ofAccount)
    : account(ofAccount), service_(service), context_(service.Data()), host_(context_) {
  context_.now = [this] { return Now(); };
  context_.ports.actions = std::make_unique<NoActions>();
  context_.SetLive(service.Live());
  InstallHomeBases(host_);
}

UserProfile& ServedPlayer::User() {
  if (!user_) {
    user_ = std::make_unique<UserProfile>(context_);
    context_.user = user_.get();
    user_->PopulateFromTO(*account.player, /*snapshot=*/false);
  }
  return *user_;
}

model::PlayerTO& ServedPlayer::Store() {
  if (user_) {
    user_->collectionPoints = user_->Collections().Points();
    account.player = user_->PopulateToTO();
    user_.reset();
  }
  return *account.player;
}

std::string ServedPlayer::MakeId(std::string_view kind) {
  return fmt::format("{}-{}-{}", kind, Clide(), ++account.serial);
}

QVRandom ServedPlayer::MakeRandom() {
  return QVRandom(static_cast<int32_t>(std::hash<std::string>()(MakeId("draw"))));
}

void ServedPlayer::ForEachOther(const std::function<void(const model::PlayerTO&)>& visit) const {
  for (const gateway::Opponent& opponent : service_.Own().opponents) visit(*opponent.player);
  service_.Ports().forEachPlayer([&](const model::PlayerTO& player) {
    if (player.profile && player.profile->clide != Clide()) visit(player);
  });
}

}  // namespace vorn
