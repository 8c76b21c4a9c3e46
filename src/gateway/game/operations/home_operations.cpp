// The home base and the stock.
#include "gateway/game/operations/operations.h"
#include "gateway/game/served_player.h"
#include "model/context/player_actions.h"
#include "sim/home/effects/home_effects.h"

namespace vorn {
namespace {

// One generic lambda serves many request types: Audit calls it with the body of its type, and the
// compiler picks the matching overload of HomeEffects::Apply. A request type without one doesn't
// compile.
constexpr auto kApplyAtHome = [](ServedPlayer& player, const auto& request) {
  HomeEffects::Apply(player.User(), request);
};

void KeepExchange(ServedPlayer& player, const commands::ReqBuyResource& request) {
  // Both sides of the exchange have to be there. If either is missing, BodyOf throws before
  // BuyResource runs, so nothing is exchanged by half.
  PlayerActions().BuyResource(player.User(), Operations::BodyOf(request.purchaseResource),
                              Operations::BodyOf(request.spendResource), "", "");
}

// The body isn't read, but Audit still refuses a request that comes without it.
void KeepFreeTopup(ServedPlayer& player, const commands::ReqFreeTopup&) {
  PlayerActions().FreeTopup(player.User());
}

}  // namespace

void AddHomeOperations(Operations& operations) {
  using Req = VornServiceReq;
  operations.Audit(ReqRepType::BuyBuilding, &Req::buyBuilding, kApplyAtHome);
  operations.Audit(ReqRepType::UpgradeBuilding, &Req::upgradeBuilding, kApplyAtHome);
  operations.Audit(ReqRepType::FinishBuilding, &Req::finishBuilding, kApplyAtHome);
  operations.Audit(ReqRepType::PayToSkipBuilding, &Req::payToSkipBuilding, kApplyAtHome);
  operations.Audit(ReqRepType::EditVillage, &Req::editVillage, kApplyAtHome);
  operations.Audit(ReqRepType::SwitchBuildingVariant, &Req::switchBuildingVariant, kApplyAtHome);
  operations.Audit(ReqRepType::AssignTroopToBuilding, &Req::assignTroopToBuilding, kApplyAtHome);
  operations.Audit(ReqRepType::ChargeBuilding, &Req::chargeBuilding, kApplyAtHome);
  operations.Audit(ReqRepType::HarvestResource, &Req::harvestResource, kApplyAtHome);
  operations.Audit(ReqRepType::HarvestStones, &Req::harvestStones, kApplyAtHome);
  // This one can't share the lambda, since its body has two optional parts that must be unwrapped
  // first.
  operations.Audit(ReqRepType::BuyResource, &Req::buyResource, KeepExchange);
  operations.Audit(ReqRepType::FreeTopup, &Req::freeTopup, KeepFreeTopup);
}

}  // namespace vorn
