// The game service as a client meets it: checks a batch's ticket, has the game apply it, and stores
// what that has changed before it answers. It also holds the configs by which that game is played:
// each batch is judged by the one that its client had.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "gateway/game/game_service.h"
#include "system/files/folder.h"

namespace vorn {

class AccountStore;
class PublishedConfigs;

// One call at a time.
class GameHost {
 public:
  // Publishes the databases of `resources`, hastened by the pace. The store and the configs outlive
  // it. The files in `storeKeys` are named by the public keys of the stores whose receipts count.
  // In `gameConfigs` it keeps each game config that it has used, under its version.
  GameHost(const Folder& resources, Folder storeKeys, Folder gameConfigs, AccountStore& accounts,
           PublishedConfigs& configs, const std::string& contentUrl, std::function<DateTime()> now,
           int32_t pace);
  ~GameHost();

  // Gives the encoded BatchResp. A batch that comes again gets the same reply, and is not applied.
  std::string Answer(const commands::BatchReq& batch, const std::string& tokenId);
  static std::string Refusal(commands::RespStatus status, std::string why);

  bool Give(const std::string& clide, RewardList rewards);
  // One of the gateway's own players sends it, right before the next batch of anybody is applied.
  void LetAct(const std::string& clide, commands::VornServiceReq request);
  // As he would be told. None for one who has never played.
  std::optional<model::PlayerTO> FindPlayer(const std::string& clide) const;

  // For whoever logs in from now on, and from tomorrow on for everybody.
  void UseGameConfig(const config::GameConfig& game);
  // Gives its version.
  std::string PublishLive(liveconfig::LiveConfig live);
  // On which day of the live config the offers and the events are.
  std::string DescribeLive() const;

 private:
  struct Edition;  // the game by one version of its config

  Edition* FindEdition(const std::string& version);  // null for one that was never used
  Edition& ChooseEdition(const gateway::Society& society, const commands::BatchReq& batch);
  void AdvanceLive();
  gateway::Society LoadSociety() const;
  commands::BatchResp Apply(gateway::Account& account, gateway::Society& society,
                            const commands::BatchReq& batch);
  bool IsSignedByStore(const std::string& record, const std::string& signature) const;

  const Folder storeKeys_;
  Folder gameConfigs_;
  AccountStore& accounts_;
  PublishedConfigs& configs_;
  const std::string configBaseUrl_;
  const std::function<DateTime()> now_;
  const gateway::GatewayData own_;
  liveconfig::LiveConfig live_;  // as it was written, with its times counted from publication
  std::map<std::string, std::unique_ptr<Edition>> editions_;  // those that were needed so far
  Edition* newest_ = nullptr;
};

}  // namespace vorn
