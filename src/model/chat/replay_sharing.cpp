/*
 * Decides whether a battle may be shown to the alliance, picks the channel for it and builds the
 * action that the chat line carries. Nothing here records that a battle was shared: the lines of
 * the channels are searched for an action with its id, so the answer follows what they hold at
 * that moment. Nothing is sent from here either; the caller gets a scope and an action to use.
 */
#include "model/chat/replay_sharing.h"

#include <algorithm>

#include "model/alliance/alliance.h"
#include "model/chat/chats_manager.h"
#include "model/contests/user_contests.h"
#include "model/contests/war_stages.h"
#include "model/context/model_context.h"
#include "model/events/points_event_config.h"
#include "model/profile/user_profile.h"

namespace vorn {
namespace {

// A line can carry several actions of different kinds. The cast gives null for those that offer no
// replay, and these are passed over.
bool OffersReplay(const ChatItem& item, std::string_view battleId) {
  return std::ranges::any_of(item.Actions(), [battleId](const auto& action) {
    const auto* replay = veskel::As<config::ShowReplayAction>(action.get());
    return replay && replay->replayId == battleId;
  });
}

// The defender's place among the bases that the user's alliance attacks, from 1; 0 for none.
int32_t GetWarNodeNumber(const UserProfile& user, const model::BattleResultTO& battle) {
  // The test for an alliance must come before GetAlliance() is dereferenced below.
  if (battle.type != config::BattleType::BTWar || !user.InAlliance()) return 0;
  const auto* side =
      user.Contests().War().Progress().GetProgressOfAlliance(user.GetAlliance()->Id());
  if (!side) return 0;
  const auto node = std::ranges::find_if(side->nodes, [&battle](const model::WarNodeTO& base) {
    // Names aren't unique.
    const bool haveIds = !base.clide.empty() && !battle.defenderClide.empty();
    // One missing id on either side is enough to fall back to the names, and then the first base
    // with that name is taken.
    return haveIds ? base.clide == battle.defenderClide : base.playerName == battle.defenderName;
  });
  // The distance from the start counts from 0, so the third base gives 2 + 1 = 3, which leaves 0
  // free to mean that no base was found.
  return node == side->nodes.end() ? 0 : static_cast<int32_t>(node - side->nodes.begin()) + 1;
}

}  // namespace

bool CanShareReplay(const UserProfile& user, const model::BattleResultTO& battle) {
  const ModelContext& context = user.Context();
  // The empty id has to be refused here, since the search below answers false for it and would let
  // the battle through. That search walks whole channels, so it comes last.
  return !battle.battleId.empty() && user.InAlliance() &&
         (battle.attackerClide == user.clide || battle.defenderClide == user.clide) &&
         context.IsFeatureEnabled(ClientFeatureType::ShareReplayButton) &&
         !IsReplaySharedToChat(context.Chat(), battle.battleId);
}

bool IsReplaySharedToChat(ChatsManager& chat, std::string_view battleId) {
  if (battleId.empty()) return false;
  // These are all the scopes that GetReplayScope can return, and a new one there belongs here too.
  // A raid's replay may have gone to either of two channels, depending on when it was shared.
  // Looking one up makes it if it is missing, hence the chat that isn't const.
  for (const ChatScope scope :
       {ChatScope::Alliance, ChatScope::AllianceWarReplay, ChatScope::AllianceEvent}) {
    for (const auto& item : chat.GetScopeChannel(scope).Chats()) {
      if (OffersReplay(*item, battleId)) return true;
    }
  }
  return false;
}

ChatScope GetReplayScope(const UserProfile& user, const model::BattleResultTO& battle) {
  switch (battle.type) {
    case config::BattleType::BTWar:
      return ChatScope::AllianceWarReplay;
    case config::BattleType::BTAllianceRaid:
      return user.Context().PointsEvents().IsRaidBattle() ? ChatScope::AllianceEvent
                                                          : ChatScope::Alliance;
    default:
      return ChatScope::Alliance;
  }
}

config::ShowReplayAction MakeShowReplayAction(const UserProfile& user,
                                              const model::BattleResultTO& battle) {
  config::ShowReplayAction action;
  action.replayId = battle.battleId;
  action.attackerClide = battle.attackerClide;
  action.battleType = battle.type;
  action.attackerWon = battle.attackerWon;
  // The opponent is whichever side the user wasn't on. If he was on neither, this is false and the
  // defender is named.
  action.sharedByDefender = battle.defenderClide == user.clide;
  action.opponentName = action.sharedByDefender ? battle.attackerName : battle.defenderName;
  action.warNode = GetWarNodeNumber(user, battle);
  return action;
}

}  // namespace vorn
