// Taking rewards, the inventory, chests and promo codes.
#include <algorithm>
#include <optional>
#include <vector>

#include "config/entities/buildings.h"
#include "config/entities/same_record.h"
#include "config/game_data.h"
#include "config/operations/rewards.h"
#include "foundation/collections/lists.h"
#include "foundation/text/letter_case.h"
#include "foundation/text/split.h"
#include "gateway/game/grants.h"
#include "gateway/game/operations/operations.h"
#include "gateway/game/served_player.h"
#include "gateway/game/society/alliances.h"
#include "gateway/game/society/bots.h"
#include "gateway/game/society/news.h"
#include "model/context/home_world.h"
#include "model/profile/player_faction.h"
#include "model/rewards/reward_claims.h"
#include "model/shop/chest_purchase.h"
#include "records/config/entity.h"

namespace vorn {
namespace {

using config::RewardSourceType;

// The reward comes back by value, so the callers go on with a copy of their own that outlives the
// entry which CloseIfClaimed erases.
commands::RewardTO FindOpenReward(ServedPlayer& player, const std::string& id) {
  const auto hasId = [&](const commands::NotificationTO& open) { return open.reward->id == id; };
  return *Known(Find(player.account.openRewards, hasId), "open reward", id).reward;
}

// One that the config can't give just now stays open.
void CloseIfClaimed(ServedPlayer& player, const commands::RewardTO& reward) {
  // The flag is read from the caller's copy, the one that went through ClaimReward or StashReward.
  // The entry in the list is only matched by id.
  if (!reward.claimed) return;
  std::erase_if(player.account.openRewards,
                [&](const commands::NotificationTO& open) { return open.reward->id == reward.id; });
}

// A building that he has won gets the id and the place that it has at the client.
void FollowPlacement(ServedPlayer& player, const RewardResults& here,
                     const commands::RewardClaimDataTO* there) {
  // There is nothing to move unless a building was won here and the client sent along where it
  // stands.
  if (!here.building || !there || !there->buildingPosition) return;
  // Store() first writes the live profile back, so the building just won is in this list. What
  // changes here is read again when User() next builds the profile.
  auto& entities = player.Store().villageLayout->entities;
  const auto withId = [&](auto id) {
    // std::cmp_equal compares by value whatever the integer types are, so a negative id can't
    // match a large unsigned one.
    return Find(entities, [=](const auto& each) { return std::cmp_equal(each.id, id); });
  };
  config::LayoutEntity* won = withId(here.building->id);
  const config::LayoutEntity* holder = withId(there->buildingId);
  // The id must be free or already be that of the building itself. If he won it here as 12 and the
  // client calls it 15, this passes as long as no other entity is 15; otherwise two entities would
  // share an id.
  Require(won && (!holder || holder == won), "The building can't have that id");
  won->id = there->buildingId;
  won->x = static_cast<float>(there->buildingPosition->x);
  won->y = static_cast<float>(there->buildingPosition->y);
  won->building.Ensure().upgradeStartTime = there->startTime;
}

// Both early returns come before anything has changed, so the reward is still open with all that
// it holds and he can claim it another time.
commands::RespClaimReward KeepClaim(ServedPlayer& player, const commands::ReqClaimReward& claim) {
  commands::RewardTO reward = FindOpenReward(player, claim.rewardId);
  // This points into the local copy of the reward, so it can still be used after CloseIfClaimed
  // has erased the entry in the list.
  const auto* chests = veskel::As<config::ChestReward>(reward.rewardTemplate.get());
  if (chests && !player.Data().GetClientChestById(chests->chestId_id)) return {};  // stays open
  if (LacksRewardForDuplicate(player, *reward.rewardTemplate)) return {};          // so does this
  // The duplicate is settled before the claim, while the profile still shows what he owned without
  // this reward.
  const Granted instead = GrantInPlaceOfDuplicate(player, *reward.rewardTemplate);
  FollowPlacement(player, ClaimReward(player.User(), reward, claim.harvestTime), claim.data.get());
  CloseIfClaimed(player, reward);
  if (chests) {
    // A reward can hold several of the same chest, and each is opened by itself: a quantity of 3
    // makes three calls. What comes out isn't part of the reply, which lists only what he got for
    // a duplicate.
    for (int32_t i = 0; i < chests->quantity; ++i) OpenChest(player, chests->chestId_id);
  }
  return {.duplicateRewardNotifications = instead};
}

// The same path as a claim, but by way of StashReward. The entry goes from the open rewards only
// if the copy is marked as claimed afterwards, so a stash that didn't happen leaves it there.
void KeepStash(ServedPlayer& player, const commands::ReqStashReward& stash) {
  commands::RewardTO reward = FindOpenReward(player, stash.rewardId);
  StashReward(player.User(), reward);
  CloseIfClaimed(player, reward);
}

RewardResults TakeFromInventory(ServedPlayer& player, const veskel::Box<config::BaseReward>& item) {
  const std::optional<RewardResults> results = ConsumeInventory(player.User(), item);
  // An empty optional means that nothing was consumed. Failing here keeps the callers from opening
  // a chest or moving a building for an item that he doesn't own.
  Require(results.has_value(), "He has no such item");
  return *results;
}

void KeepConsumption(ServedPlayer& player, const commands::ReqConsumeInventory& request) {
  FollowPlacement(player, TakeFromInventory(player, request.reward), request.data.get());
  // The item is gone by now, whatever it was. A chest also has to be opened; its content isn't
  // returned, since this request is audited and has no reply of its own. OpenOwnedChest is the one
  // that reports it.
  if (const auto* chest = veskel::As<config::ChestReward>(request.reward.get())) {
    OpenChest(player, chest->chestId_id);
  }
}

commands::RespConsumeInventoryChest OpenOwnedChest(
    ServedPlayer& player, const commands::ReqConsumeInventoryChest& request) {
  const auto* chest = veskel::As<config::ChestReward>(request.reward.get());
  // Checked before the item is taken, so a request for something else uses up nothing.
  Require(chest, "That is no chest");
  TakeFromInventory(player, request.reward);
  return {.generatedRewardNotifications = OpenChest(player, chest->chestId_id)};
}

// The result points into the config or the live data and isn't owned by the caller. It is null for
// an offer that can't be found, which FindChests turns into an empty list.
const config::ShopChestItem* FindChestOffer(ServedPlayer& player,
                                            const commands::ReqBuyChest& request) {
  if (request.timeLimitedChestId.empty())
    return player.Data().GetShopChestById(request.shopChestId);
  // Once a time limited id is given, only the sales that are live now count. There is no falling
  // back to shopChestId when the sale is over.
  const auto* sale = Find(player.Service().Live().timeLimitedChests,
                          [&](const auto& each) { return each.id == request.timeLimitedChestId; });
  return sale ? sale->shopChest.get() : nullptr;
}

// What an offer holds, by the ids that players own it by. Nothing if the config lacks any of it.
std::vector<const config::ClientChestTemplate*> FindChests(ServedPlayer& player,
                                                           const config::ShopChestItem* offer) {
  std::vector<const config::ClientChestTemplate*> chests;
  if (!offer) return chests;
  for (const std::string& id : offer->chestIds) {
    chests.push_back(GetClientChestTemplateFromChestId(player.Data(), id));
  }
  // All or nothing: if the second of three ids is unknown, the list is chest, null, chest and gets
  // cleared, so that he never pays for a part of an offer.
  if (Contains(chests, nullptr)) chests.clear();
  return chests;
}

// He gets the chests, closed. An offer that has ended while he made up his mind is declined, and
// nothing is paid.
veskel::Box<commands::RespBuyChest> SellChest(ServedPlayer& player,
                                              const commands::ReqBuyChest& request) {
  const config::ShopChestItem* offer = FindChestOffer(player, request);
  const auto chests = FindChests(player, offer);
  // A list that isn't empty also proves that offer isn't null, which the dereference below relies
  // on.
  if (chests.empty()) return {};
  BuyChest(player.User(),
           {.chest = *offer,
            .cost = request.costs.empty() ? config::Resource() : request.costs.front(),
            .itemId = request.itemId,
            .timeLimitedChestId = request.timeLimitedChestId},
           request.buyAtTime);

  commands::RespBuyChest reply;
  // The reply has one id for each chest, in the order of the offer's chestIds. Payment is already
  // made at this point.
  for (const config::ClientChestTemplate* chest : chests) {
    reply.rewardIds.push_back(GrantChest(player, *chest, {}).front().id);
  }
  return reply;
}

// Gifts from all senders count together, but only gifts: other rewards that wait for the same
// player don't use up his room.
int64_t CountWaitingGifts(const gateway::Society& society, const std::string& clide) {
  return std::ranges::count_if(society.sentRewards, [&](const gateway::SentReward& sent) {
    return sent.clide == clide && sent.reward->sourceType == RewardSourceType::Gift;
  });
}

// It reaches a member of his alliance with that one's next batch; all of it hear of the deed.
veskel::Box<commands::RespGiftChest> SendGift(ServedPlayer& player,
                                              const commands::ReqGiftChest& request) {
  // Every refusal comes before GiftChest, which takes the payment, so a declined gift costs
  // nothing. An empty box tells the client that it was declined.
  const auto* offer = FindChestOffer(player, {.shopChestId = request.shopChestId,
                                              .timeLimitedChestId = request.timeLimitedChestId});
  const Membership sender = FindMembership(player);
  const Membership receiver = FindMembership(player.society, request.recipientClide);
  const auto chests = FindChests(player, offer);
  if (chests.empty() || std::ranges::any_of(chests, IsBoxGacha)) return {};
  // He may have left meanwhile. Then nothing is paid.
  if (!sender || receiver.alliance != sender.alliance) return {};
  constexpr int64_t kMostWaiting = 100;
  const int64_t waiting = CountWaitingGifts(player.society, request.recipientClide);
  // The whole offer has to fit. With 98 gifts waiting, an offer of two chests makes 100 and goes
  // through, while one of three makes 101 and is declined.
  if (waiting + std::ssize(chests) > kMostWaiting) return {};
  GiftChest(player.User(),
            {.chest = *offer,
             .cost = request.costs.empty() ? config::Resource() : request.costs.front()});
  const config::GiftTag tag{.senderClide = player.Clide(),
                            .senderName = sender.member->name,
                            .senderAvatar = sender.member->flag,
                            .senderMessage = request.message};
  // Each chest becomes an entry of its own, so an offer of three counts as three in
  // CountWaitingGifts. All carry the same tag.
  for (const config::ClientChestTemplate* chest : chests) {
    if (player.Service().FindOwnPlayer(request.recipientClide)) break;  // he never fetches it
    config::ChestReward reward;
    reward.chestId_id = chest->id;
    reward.sourceType = RewardSourceType::Gift;
    reward.giftTag = tag;
    player.society.sentRewards.push_back({.clide = request.recipientClide, .reward = reward});
  }
  // The alliance hears of it once for the whole offer, with the first chest standing for all. This
  // also happens when the receiver is one of the gateway's own players and nothing was queued.
  Tell(player,
       {.notification = commands::NotificationTO{.type = commands::NotificationType::AllianceGift,
                                                 .allianceGift =
                                                     commands::AllianceGiftNotificationTO{
                                                         .receivingClide = request.recipientClide,
                                                         .senderClide = player.Clide(),
                                                         .senderName = tag.senderName,
                                                         .senderAvatar = tag.senderAvatar,
                                                         .senderMessage = tag.senderMessage,
                                                         .clientChestId = chests.front()->id,
                                                         .receiverName = receiver.member->name,
                                                         .shopChestName = offer->name}},
        .allianceId = sender.alliance->info->id});
  PlanThanks(player, request);
  // The reply has no content, but it must not be an empty box, since that would mean a refusal.
  return commands::RespGiftChest();
}

void KeepTutorialGift(ServedPlayer& player, const commands::ReqClaimTutorialGift& request) {
  const std::string& id = request.tutorialGiftId;
  // The client only names the gift; what it holds comes from the config.
  const auto& gift = Known(player.Data().GetTutorialGiftById(id), "gift", id);
  ClaimTutorialGift(player.User(), gift);
}

// One that he has already, and may have no more of at his castle.
bool IsBuildingTooMuch(ServedPlayer& player, const veskel::Box<config::BaseReward>& reward) {
  const auto* won = veskel::As<config::BuildingReward>(reward.get());
  const config::BuildingTemplate* building =
      won ? player.Data().GetBuildingById(won->building_id) : nullptr;
  const config::BuildingUpgradePath* line = building ? building->buildingUpgradePath() : nullptr;
  // Whatever isn't a building, isn't known to the config or can't be counted for lack of a home
  // world is not held back.
  if (!line || !player.User().World()) return false;
  const int32_t built = player.User().World()->CountByUpgradePath(*line);
  // With a maximum of 2, a player who has 2 is refused and one who has 1 is not. The check for
  // more than 0 matters when his castle allows none yet: 0 >= 0 would refuse him his first one.
  return built > 0 && built >= GetMaxBuildingCountAtCastle(*line, player.User().CastleLevel());
}

// Experience for a troop of the other side.
bool IsForRivals(ServedPlayer& player, const veskel::Box<config::BaseReward>& reward) {
  const auto* experience = veskel::As<config::AdminTroopXpReward>(reward.get());
  const config::TroopUpgradePath* line = experience ? experience->troopUpgradePath() : nullptr;
  const config::TroopIdentityTemplate* identity = line ? line->troopIdentity() : nullptr;
  const config::FactionConfig* own = player.User().Faction().Faction();
  // As long as the troop can't be resolved or he has no faction, the reward stays in.
  return identity && own && !SameRecord(identity->faction(), own);
}

commands::RespRedeemPromoCode Redeem(ServedPlayer& player,
                                     const commands::ReqRedeemPromoCode& request) {
  using Result = commands::RespRedeemPromoCode::RedeemPromoCodeResult;
  // Blanks around the code and its case don't matter, but the comparison below is exact, so the
  // stored codes have to be in upper case and without such blanks.
  const std::string code = ToUpper(Trim(request.code));
  const gateway::PromoCode* promotion =
      Find(player.Service().Own().promoCodes, [&](const auto& each) { return each.code == code; });
  if (!promotion) return {Result::InvalidCode};
  if (Contains(player.account.redeemedPromoCodes, code)) return {Result::CodeAlreadyRedeemed};
  // From here on the code is used up, also if the filter below leaves fewer rewards or none. The
  // result is Ok in that case too.
  player.account.redeemedPromoCodes.push_back(code);
  // A copy, because the filter is for this player alone and the promotion belongs to the service.
  auto rewards = promotion->rewards;
  std::erase_if(rewards, [&](const auto& reward) {
    return IsBuildingTooMuch(player, reward) || IsForRivals(player, reward);
  });
  Grant(player, rewards, {RewardSourceType::PromoCode, code});
  return {Result::Ok};
}

}  // namespace

void AddRewardOperations(Operations& operations) {
  using Req = VornServiceReq;
  using Resp = VornServiceResp;
  // Answer ties a handler's result to a field of the response, while Audit takes handlers that
  // return nothing. A handler that can decline as a whole returns a box, which may stay empty.
  operations.Answer(ReqRepType::ClaimReward, &Req::claimReward, &Resp::claimReward, KeepClaim);
  operations.Audit(ReqRepType::StashReward, &Req::stashReward, KeepStash);
  operations.Audit(ReqRepType::ConsumeInventory, &Req::consumeInventory, KeepConsumption);
  operations.Answer(ReqRepType::ConsumeInventoryChest, &Req::consumeInventoryChest,
                    &Resp::consumeInventoryChest, OpenOwnedChest);
  operations.Answer(ReqRepType::BuyChest, &Req::buyChest, &Resp::buyChest, SellChest);
  operations.Answer(ReqRepType::GiftChest, &Req::giftChest, &Resp::giftChest, SendGift);
  operations.Audit(ReqRepType::ClaimTutorialGift, &Req::claimTutorialGift, KeepTutorialGift);
  operations.Answer(ReqRepType::RedeemPromoCode, &Req::redeemPromoCode, &Resp::redeemPromoCode,
                    Redeem);
}

}  // namespace vorn
