// Plays the game by chance, with every command that one player has. He pays for all that he does,
// but waits for no castle level and no free builder, so that he gets everywhere in a short time.
//
//   RandomPlayer player(client.Online(), seed);  // ends before the session does
//   for (...) { player.Act(); client.RunFrames(3); }
//   while (player.IsBusy()) { player.Act(); client.RunFrames(3); }
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <random>
#include <span>
#include <string>
#include <vector>

#include "gateway/support/ledger.h"
#include "net/client/service_command.h"
#include "records/config/meta.h"
#include "records/net/model.h"

namespace vorn {

class EntityBuilding;
class GameData;
class OnlineState;
class TileWorld;
class UserProfile;

class RandomPlayer {
 public:
  // The online state has a profile.
  RandomPlayer(OnlineState& online, uint32_t seed);
  ~RandomPlayer();

  void Act();  // one thing, or a little more of what he is busy with; it never waits
  // With a battle, or with a reply that he has more to do about.
  bool IsBusy() const { return battle_ || awaited_; }
  bool IsFighting() const { return !!battle_; }
  void GoOnWith(const commands::PlayerToAttackTO& attack);  // a battle of the last session

  // Buys all that his stores have room for, at no price.
  void FillStores();

  // He also puts buildings aside, withdraws guards and abdicates. It makes another game of a seed.
  bool isRestless = false;

  // Of what he does and buys. The result of a battle tells by itself what was lost.
  Ledger ledger;

 private:
  // ---- At home ----
  void Build();
  void WorkOnBuilding();
  void UseBuilding();
  void MoveBuilding();
  void ChangeProfile();
  void ChangeSettings();
  // ---- The army ----
  void TrainTroop();
  void TendWorkshop();
  void TendCombiner();
  void TendCore();
  void ChooseSquad();
  // ---- Rewards ----
  void Shop();
  void BuyWithMoney();
  void TakeRewards();
  void UseInventory();
  // ---- Others ----
  void MeetOthers();
  void LookForAlliance();
  void RunAlliance();
  void Compete();
  void EnterContest(config::ContestType type);
  void GoToWar();
  void GoOnRaid();
  // ---- Battles ----
  void Attack();
  void PlayCampaign();
  void Fight();

  // Buys what he lacks of it. False when that doesn't fit into his stores. He may pay so much then.
  bool Afford(std::span<const config::Resource> costs);
  bool Afford(const config::Resource* cost) { return !cost || Afford({cost, 1}); }
  bool HasRoomFor(const config::Resource& gain) const;
  void Buy(const config::Resource& wanted, int32_t diamonds);
  bool AffordSkipping();
  EntityBuilding& AnyBuilding(const std::function<bool(const EntityBuilding&)>& preferred);
  void Await(VornServiceResult result, std::function<void(const VornServiceResult&)> then);

  int32_t Below(size_t limit) { return static_cast<int32_t>(random_() % limit); }
  bool OneIn(size_t count) { return Below(count) == 0; }
  // Null for an empty list.
  template <class List>
  auto Any(List&& list) {
    return list.empty() ? nullptr : &list[static_cast<size_t>(Below(list.size()))];
  }

  OnlineState& online_;
  UserProfile& user_;
  const GameData& data_;
  std::mt19937 random_;
  std::optional<VornServiceResult> awaited_;
  std::function<void(const VornServiceResult&)> then_;
  Subscription refund_;
  std::unique_ptr<TileWorld> battle_;
};

// The first `usual` ones. For a longer search, RANDOM_PLAY_SEEDS is "500", or "123-500".
std::vector<uint32_t> RandomPlaySeeds(uint32_t usual);
bool HasUsualSeeds();  // so many that something rare has come, too

}  // namespace vorn
