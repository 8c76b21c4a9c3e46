// An account while a batch is applied to it: its player, alive in a model of his own whose clock
// stands at the time of each request, and what the server knows around him.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "foundation/collections/event.h"
#include "foundation/random/qv_random.h"
#include "gateway/game/game_service.h"
#include "model/context/model_context.h"
#include "model/profile/user_profile.h"
#include "sim/host/world_host.h"

namespace vorn {

inline constexpr std::string_view kGameLog = "game";  // the channel of refusals and differences

// The same each time for the same id.
QVRandom RandomOf(const std::string& id);

class ServedPlayer {
 public:
  // Both records are linked, and outlive this.
  ServedPlayer(const GameService& service, gateway::Account& ofAccount,
               gateway::Society& ofSociety);

  gateway::Account& account;  // its player is behind User() until Store
  gateway::Society& society;  // he is put into his alliance by User() and by Store
  int64_t nowMs = 0;          // of the request [Unix ms]
  DateTime Now() const { return UnixMsToDateTime(nowMs); }
  std::string language;  // his device's; see BatchReq

  // He does nothing on his own account here: the client sends a request for each such step.
  UserProfile& User();
  // Writes him into the account, which may then be edited. The next User() reads him from there.
  model::PlayerTO& Store();

  const std::string& Clide() const { return account.player->profile->clide; }
  std::string MakeId(std::string_view kind);  // unique among all accounts
  QVRandom MakeRandom();  // another each time, but the same for the same account

  // Its user is he, as the attacker in battles.
  WorldHost& Host();
  const GameService& Service() const { return service_; }
  const GameData& Data() const { return service_.Data(); }
  // The gateway's own players, who have nothing but their player, then the stored ones; not he
  // himself. Each has his alliance. All accounts are read for it, so ask once for all you need.
  void ForEachOther(const std::function<void(const gateway::Account&)>& visit) const;
  std::optional<model::PlayerTO> FindOther(const std::string& clide) const;

 private:
  const GameService& service_;
  ModelContext context_;
  WorldHost host_;
  std::unique_ptr<UserProfile> user_;
  Subscription onResourceChanged_, onRewardLeftOut_;
};

}  // namespace vorn
