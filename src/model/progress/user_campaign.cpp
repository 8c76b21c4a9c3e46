/*
 * Tracks which campaign nodes the user has started and won, decides whether one can be played,
 * starts its battle, and moves the progress from and to the transfer records. UserCampaign holds a
 * group for each campaign that was loaded or asked for, and a group builds its nodes in config
 * order, on which the order of play rests. Loading clears the groups and builds them anew, so no
 * pointer to a group or node may be kept across a load.
 */
#include "model/progress/user_campaign.h"

#include <algorithm>

#include "config/entities/factions.h"
#include "config/game_data.h"
#include "config/operations/resources.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "foundation/text/lang.h"
#include "model/army/troops/player_troops.h"
#include "model/army/troops/return_times.h"
#include "model/battle/battle_payments.h"
#include "model/context/model_context.h"
#include "model/context/player_actions.h"
#include "model/context/player_ui.h"
#include "model/profile/player_faction.h"
#include "model/profile/user_profile.h"
#include "model/requirements/requirements.h"

namespace vorn {

// ---- A node ----

bool PlayerCampaignNode::CanPlay() const {
  if (completed) return false;
  const PlayerCampaignNode* previous = nullptr;
  // Stops at this very object, compared by address, so `previous` ends as the node before it, or
  // null for the first. With A won and B and C open, B finds A and can be played, while C finds B
  // and can't.
  for (const PlayerCampaignNode& node : group_.Nodes()) {
    if (&node == this) break;
    previous = &node;
  }
  return !previous || previous->completed;
}

// Null in two cases: battle stones are switched off, or the campaign names no cost. The template
// keeps ownership of the cost.
const config::Resource* PlayerCampaignNode::GetCostToPlay() const {
  return AreBattleStonesOn(group_.User().Context().Data()) ? group_.Template().battleCost.get()
                                                           : nullptr;
}

// The troops are looked at before the cost, so a player who must first fetch a troop isn't asked
// to pay.
void PlayerCampaignNode::Play(bool onlyIfPlayable) {
  if (onlyIfPlayable && !CanPlay()) return;
  if (!AreTroopsBack()) return;
  const config::Resource* cost = GetCostToPlay();
  if (!HasCost(cost)) return group_.User().Context().Actions().StartCampaign(*this);
  // By the time of the answer the user's progress may have been filled anew.
  const auto start = [&user = group_.User(), &group = group_.Template(),
                      id = template_.id](RequirementActionResult result) {
    // Looks the node up by id instead of capturing `this`, since a load in between destroys this
    // node. A failed payment and an id that is gone both end in null, and no battle starts.
    PlayerCampaignNode* node =
        result.success ? user.Campaign().FindOrAddGroup(group).FindNode(id) : nullptr;
    if (!node) return;
    user.Context().events.sound.Raise("button_battle");
    user.Context().Actions().StartCampaign(*node);
  };
  Requirements::Act(*cost, {group_.User()}, start);
}

bool PlayerCampaignNode::AreTroopsBack() const {
  const config::CampaignLevel* level = template_.campaignLevel();
  if (!level) return true;
  const UserProfile& user = group_.User();
  for (const config::TroopUpgradePath* listed : level->troopList()) {
    // The level lists upgrade paths that may belong to another faction, so each is first turned
    // into its counterpart for the player's. One without a counterpart holds nothing up.
    const auto* line = GetEquivalentUpgradePathForFaction(listed, user.Faction().Faction());
    if (!line || CanTroopBeUsed(user.Troops(), line)) continue;
    if (const config::TroopTemplate* troop = user.Troops().GetTemplateByUpgradePath(line)) {
      // Only the first troop that is away is offered. If another is away too, the next call of
      // Play comes upon it.
      user.Context().Ui().OfferToSkipReturn(*troop);
      return false;
    }
  }
  return true;
}

// ---- A campaign ----

PlayerCampaignGroup::PlayerCampaignGroup(UserProfile& user, const config::CampaignGroup& group)
    : user_(user), template_(group) {
  // Each node keeps a reference to this group, which is why the group can't be copied. The deque
  // lets nodes be added without moving those already there.
  for (const config::CampaignNode& node : group.campaignNodes) nodes_.emplace_back(*this, node);
}

void PlayerCampaignGroup::PopulateFromTO(const model::PlayedCampaignGroupTO& to) {
  // The answer of the callback tells whether the record found its node. `keptNodes_` takes part
  // again when the progress is written.
  keptNodes_.Read(to.playedNodes, [this](const model::PlayedCampaignNodeTO& played) {
    PlayerCampaignNode* node = FindNode(played.nodeId);
    if (!node) {
      Logger::WarnCh(LogChannels::Config, "Campaign node id", played.nodeId,
                     "does not exist in config.");
      return false;
    }
    // That a record exists is enough to count as started; whether the node was won is told
    // separately.
    node->started = true;
    node->completed = played.completed;
    node->raided.SetFrom(played.raided);
    return true;
  });
}

model::PlayedCampaignGroupTO PlayerCampaignGroup::PopulateToTO() const {
  model::PlayedCampaignGroupTO to;
  to.groupId = template_.id;
  for (const PlayerCampaignNode& node : nodes_) {
    if (!node.started) continue;
    model::PlayedCampaignNodeTO& played = to.playedNodes.emplace_back();
    played.nodeId = node.Template().id;
    played.completed = node.completed;
    played.raided = node.raided.List();
  }
  keptNodes_.AddTo(to.playedNodes);
  return to;
}

PlayerCampaignNode* PlayerCampaignGroup::FindNode(std::string_view nodeId) {
  return Find(nodes_, [nodeId](const auto& node) { return node.Template().id == nodeId; });
}

PlayerCampaignNode* PlayerCampaignGroup::GetCurrentNode() {
  return Find(nodes_, [](const auto& node) { return !node.completed; });
}

// A campaign without nodes counts as complete, as 0 equals 0.
bool PlayerCampaignGroup::IsComplete() const {
  return GetCompletedCount() == static_cast<int32_t>(nodes_.size());
}

int32_t PlayerCampaignGroup::GetCompletedCount() const {
  return static_cast<int32_t>(
      std::count_if(nodes_.begin(), nodes_.end(), [](const auto& node) { return node.completed; }));
}

// ---- All campaigns ----

void UserCampaign::PopulateFromTO(const model::PlayerTO& to) {
  // Destroys all groups and nodes, so that nothing of the earlier state shows through where the
  // new records are silent.
  groups_.clear();
  keptGroups_.Read(to.campaignGroups, [this](const model::PlayedCampaignGroupTO& played) {
    const auto* group = Context().Data().GetCampaignGroupById(played.groupId);
    if (!group) {
      Logger::WarnCh(LogChannels::Config, "Campaign id", played.groupId,
                     "does not exist in config.");
      return false;
    }
    // Two records of the same campaign end up in one group, where the later one overwrites the
    // nodes that both name.
    FindOrAddGroup(*group).PopulateFromTO(played);
    return true;
  });
}

void UserCampaign::PopulateToTO(model::PlayerTO& to) const {
  to.campaignGroups.clear();
  for (const PlayerCampaignGroup& group : groups_) {
    // One that he has only looked at leaves no trace.
    model::PlayedCampaignGroupTO played = group.PopulateToTO();
    if (!played.playedNodes.empty()) to.campaignGroups.push_back(std::move(played));
  }
  keptGroups_.AddTo(to.campaignGroups);
}

PlayerCampaignGroup* UserCampaign::FindGroup(std::string_view groupId) {
  return Find(groups_, [groupId](const auto& group) { return group.Template().id == groupId; });
}

const PlayerCampaignGroup* UserCampaign::FindGroup(std::string_view groupId) const {
  // The lookup itself changes nothing, so the const overload can borrow it; the result is const
  // again.
  return const_cast<UserCampaign*>(this)->FindGroup(groupId);
}

PlayerCampaignGroup& UserCampaign::FindOrAddGroup(const config::CampaignGroup& group) {
  PlayerCampaignGroup* found = FindGroup(group.id);
  // Growing a deque at its end leaves references to its elements valid, so groups handed out
  // earlier stay usable.
  return found ? *found : groups_.emplace_back(*User(), group);
}

// Takes the highest count, not the sum: 3 nodes won here and 5 in an equivalent campaign give 5.
// Campaigns that were never played add nothing.
int32_t UserCampaign::GetCompletedCountIncludingEquivalent(
    const config::CampaignGroup& group) const {
  int32_t most = 0;
  const auto consider = [&](const config::CampaignGroup* other) {
    const PlayerCampaignGroup* played = other ? FindGroup(other->id) : nullptr;
    if (played) most = std::max(most, played->GetCompletedCount());
  };
  consider(&group);
  for (const config::CampaignGroup* other : group.equivalentCampaigns()) consider(other);
  return most;
}

std::string GetTitle(const config::CampaignGroup* group) {
  return group ? Lang::Tran(group->name) : std::string();
}

std::string GetDescription(const config::CampaignGroup* group) {
  return group ? Lang::Tran(group->description) : std::string();
}

std::string GetTitle(const config::CampaignNode* node) {
  return node ? Lang::Tran(node->name) : std::string();
}

std::string GetDescription(const config::CampaignNode* node) {
  return node ? Lang::Tran(node->desc) : std::string();
}

bool HasForcedTroops(const config::CampaignLevel* level) {
  return level && !level->forcedTroopsForFactions.empty();
}

// Forced troops take precedence: a level that has both them and a list answers no here.
bool HasTroopList(const config::CampaignLevel* level) {
  return level && !level->troopList().empty() && !HasForcedTroops(level);
}

}  // namespace vorn
