/*
 * Drives a player by chance, one step per call of Act. A pending reply comes first, then a running
 * battle, and only without either is a new deed drawn. Deeds pay through Afford, which tells the
 * ledger each price and buys what is short. All draws come from one generator, so that a seed
 * repeats its choices as long as the game answers alike.
 */
#include "gateway/support/random_player.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <numeric>
#include <utility>

#include "config/game_data.h"
#include "net/commands/home/resource_commands.h"
#include "net/online_state.h"
#include "sim/home/home_base.h"
#include "sim/world/buildings/entity_building.h"

namespace vorn {
namespace {

constexpr char kAskedSeeds[] = "RANDOM_PLAY_SEEDS";

}  // namespace

RandomPlayer::RandomPlayer(OnlineState& online, uint32_t seed)
    : ledger(online.User()),
      online_(online),
      user_(online.User()),
      data_(online.Data()),
      random_(seed) {}

// Defined here because the header only declares TileWorld, which battle_ has to delete.
RandomPlayer::~RandomPlayer() = default;

void RandomPlayer::Act() {
  if (awaited_) {
    // Both members are emptied before the callback runs, so it can call Await again without its
    // new reply being wiped out.
    if (awaited_->Finished()) std::exchange(then_, {})(*std::exchange(awaited_, {}));
    return;
  }
  if (battle_) return Fight();

  using Self = RandomPlayer;
  // A deed's weight is the number of times it is listed: WorkOnBuilding comes up in about 3 of 26
  // draws.
  static const std::vector<void (Self::*)()> deeds = {
      &Self::Build,          &Self::WorkOnBuilding, &Self::WorkOnBuilding, &Self::WorkOnBuilding,
      &Self::UseBuilding,    &Self::UseBuilding,    &Self::MoveBuilding,   &Self::ChangeProfile,
      &Self::ChangeSettings, &Self::TrainTroop,     &Self::TrainTroop,     &Self::TendWorkshop,
      &Self::TendCombiner,   &Self::TendCore,       &Self::ChooseSquad,    &Self::Shop,
      &Self::Shop,           &Self::TakeRewards,    &Self::TakeRewards,    &Self::UseInventory,
      &Self::UseInventory,   &Self::Attack,         &Self::PlayCampaign,   &Self::MeetOthers,
      &Self::Compete,        &Self::Compete};
  (this->**Any(deeds))();
}

// ---- For all of them ----

bool RandomPlayer::Afford(std::span<const config::Resource> costs) {
  // With 300 in store and a cost of 500 he buys 200, for one diamond or for none if he has none.
  // Costs handled before a failure stay told and bought.
  for (const config::Resource& cost : costs) {
    ledger.TellPrice(cost);
    const int32_t missing = cost.amount - user_.resources.Get(cost.type);
    if (missing <= 0) continue;
    if (!HasRoomFor({cost.type, missing})) return false;
    Buy({cost.type, missing}, std::min(user_.resources.Get(config::ResourceType::Premium), 1));
  }
  return user_.resources.CanAfford(costs);
}

bool RandomPlayer::HasRoomFor(const config::Resource& gain) const {
  return user_.resources.GetCap(gain.type) == StoredResources::kNoCap ||
         user_.resources.CanAdd(gain);
}

// The gateway trusts him with the price.
void RandomPlayer::Buy(const config::Resource& wanted, int32_t diamonds) {
  const config::Resource price{config::ResourceType::Premium, diamonds};
  ledger.TellGain(wanted);
  ledger.TellPrice(price);
  BuyResourceCommand::CreateAndEnqueue(online_, wanted, price, "", "");
}

void RandomPlayer::FillStores() {
  for (const config::ResourceTemplate& resource : data_.resourceTemplates) {
    const int32_t room = user_.resources.GetCap(resource.type) - user_.resources.Get(resource.type);
    if (room > 0) Buy({resource.type, room}, 0);
  }
}

bool RandomPlayer::AffordSkipping() {
  // The ledger takes a price as an upper limit, so skipping may cost anything up to 2000 without
  // being reported.
  const config::Resource plenty{config::ResourceType::Premium, 2000};
  return Afford(&plenty);
}

// Any other one when none is preferred.
EntityBuilding& RandomPlayer::AnyBuilding(
    const std::function<bool(const EntityBuilding&)>& preferred) {
  // After shuffling, the first match is a fair draw among the preferred ones, and the front a fair
  // draw among all. There must be at least one building.
  std::vector<EntityBuilding*> all;
  for (const HomeBuilding& each : user_.World()->Buildings()) {
    all.push_back(FindHomeBuilding(user_, each.id)->Building());
  }
  std::ranges::shuffle(all, random_);
  const auto found = std::ranges::find_if(all, [&](auto* each) { return preferred(*each); });
  return *(found == all.end() ? all.front() : *found);
}

void RandomPlayer::Await(VornServiceResult result,
                         std::function<void(const VornServiceResult&)> then) {
  // There is room for one reply only; Act starts no other deed until it has been handled.
  awaited_ = std::move(result);
  then_ = std::move(then);
}

bool HasUsualSeeds() {
  // Setting the variable at all counts as unusual, even if it names the usual seeds.
  return !std::getenv(kAskedSeeds);
}

std::vector<uint32_t> RandomPlaySeeds(uint32_t usual) {
  uint32_t first = 1, last = usual;
  const char* asked = std::getenv(kAskedSeeds);
  // "500" fills only first, which then moves to last, giving 1 to 500. Text without a number
  // leaves just seed 1.
  if (asked && std::sscanf(asked, "%u-%u", &first, &last) < 2) last = std::exchange(first, 1);
  std::vector<uint32_t> seeds(last + 1 - first);
  std::iota(seeds.begin(), seeds.end(), first);
  return seeds;
}

}  // namespace vorn
