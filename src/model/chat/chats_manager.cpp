#include "model/chat/chats_manager.h"

#include <algorithm>
#include <utility>

#include "config/entities/faction_ids.h"
#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/text/lang.h"
#include "model/alliance/alliance.h"
#include "model/chat/chat_notification.h"
#include "model/contests/kingdom_league_stages.h"
#include "model/contests/personal_tournament_stages.h"
#include "model/contests/user_contests.h"
#include "model/context/model_context.h"
#include "model/events/points_event_config.h"
#include "model/profile/player_faction.h"
#include "model/profile/user_profile.h"
#include "model/requirements/requirements.h"
#include "model/rewards/user_records.h"

namespace vorn {
namespace {

constexpr ChatScope kOfAlliance[] = {
    ChatScope::Alliance,     ChatScope::Lords,         ChatScope::AllianceNotification,
    ChatScope::KingdomRaid,  ChatScope::KingdomLeague, ChatScope::AllianceWarReplay,
    ChatScope::AllianceEvent};

}  // namespace

// ---- The channels ----

ChatChannel& ChatsManager::GetScopeChannel(ChatScope scope) {
  const auto [place, isNew] = scopeChannels_.try_emplace(scope, context_, scope);
  if (isNew) RegisterChannel(place->second);
  return place->second;
}

ChatChannel* ChatsManager::FindScopeChannel(ChatScope scope) {
  const auto found = scopeChannels_.find(scope);
  return found == scopeChannels_.end() ? nullptr : &found->second;
}

WhisperChannel& ChatsManager::GetWhisperChannel(const std::string& clide, const std::string& name) {
  if (WhisperChannel* known = FindWhisperChannel(clide)) return *known;
  WhisperChannel& channel = whisperChannels_.emplace_back(context_, clide, name);
  RegisterChannel(channel);
  return channel;
}

WhisperChannel* ChatsManager::FindWhisperChannel(std::string_view clide) {
  return Find(whisperChannels_, [clide](const auto& channel) { return channel.Clide() == clide; });
}

void ChatsManager::RegisterChannel(ChatChannel& channel) {
  subscriptions_.push_back(
      channel.added.Subscribe([this, &channel](ChatItem& item) { added.Raise(channel, item); }));
}

ChatScope ChatsManager::GetMyGlobalScope() const {
  const config::FactionConfig* faction = GetUserFaction(context_);
  return faction && faction->id == Constants::FACTION_VORTHANE_ID ? ChatScope::Vorthane
                                                                  : ChatScope::Lumarch;
}

std::string ChatsManager::LastGlobalChatId() {
  const ChatChannel* channel = FindScopeChannel(GetMyGlobalScope());
  return channel ? channel->LastChatId() : std::string();
}

bool ChatsManager::IsAllowedInLordChat() const {
  const auto* requirement = context_.Data().Globals().lordChannelRequirement();
  return requirement && Requirements::Eval(requirement, context_);
}

bool ChatsManager::MaySee(ChatScope scope) const {
  if (Contains(kOfAlliance, scope) && !GetUserAlliance(context_)) return false;
  const bool isForLords = scope == ChatScope::Lords || scope == ChatScope::AllianceNotification;
  return !isForLords || IsAllowedInLordChat();
}

bool ChatsManager::IsOfAnotherContest(const model::ChatTO& line) const {
  const ContestStageBase* contest = FindContest(line.scope);
  return contest && !line.contestId.empty() && line.contestId != contest->Id();
}

ChatChannel& ChatsManager::ActiveChannel() {
  if (!activeChannel_) {
    activeChannel_ =
        &GetScopeChannel(GetUserAlliance(context_) ? ChatScope::Alliance : GetMyGlobalScope());
  }
  return *activeChannel_;
}

void ChatsManager::SetActiveChannel(ChatChannel& channel) {
  if (std::exchange(activeChannel_, &channel) == &channel) return;
  channel.MarkAsRead();
  activeChannelChanged.Raise(channel);
}

void ChatsManager::LeaveClosedChannel() {
  const ChatScope scope = ActiveChannel().Scope();
  if (scope == ChatScope::Whisper || IsRoom(scope)) return;
  SetActiveChannel(GetScopeChannel(GetMyGlobalScope()));
}

// ---- What the lobby lists ----

std::vector<ChatChannel*> ChatsManager::GetRoomChannels() {
  constexpr ChatScope kInOrder[] = {
      ChatScope::Lumarch,           ChatScope::Vorthane,      ChatScope::Alliance,
      ChatScope::AllianceWarReplay, ChatScope::Lords,         ChatScope::AllianceNotification,
      ChatScope::KingdomLeague,     ChatScope::AllianceEvent, ChatScope::PersonalTournament};
  std::vector<ChatChannel*> rooms;
  for (const ChatScope scope : kInOrder) {
    if (!IsRoom(scope)) continue;
    ChatChannel& room = *rooms.emplace_back(&GetScopeChannel(scope));
    if (const ContestStageBase* contest = FindContest(scope)) room.contestId = contest->Id();
  }
  return rooms;
}

bool ChatsManager::IsRoom(ChatScope scope) const {
  if (scope == GetMyGlobalScope()) return true;
  if (!GetUserAlliance(context_)) return false;
  switch (scope) {
    case ChatScope::Alliance:
    case ChatScope::AllianceWarReplay:
    case ChatScope::Lords:
    case ChatScope::AllianceNotification:
      return MaySee(scope);
    case ChatScope::KingdomLeague:
    case ChatScope::PersonalTournament:
      return FindContest(scope)->CanSendChat();
    case ChatScope::AllianceEvent:
      return context_.PointsEvents().IsRaidBattle();
    default:
      return false;
  }
}

// That in which one talks there; null for any other channel.
const ContestStageBase* ChatsManager::FindContest(ChatScope scope) const {
  if (scope == ChatScope::KingdomLeague) return &context_.user->Contests().KingdomLeague();
  if (scope != ChatScope::PersonalTournament) return nullptr;
  return &context_.user->Contests().PersonalTournament();
}

std::vector<WhisperChannel*> ChatsManager::FindAllWhisperChannels() {
  if (const Alliance* alliance = GetUserAlliance(context_)) {
    for (const AllianceMember* member : alliance->Members().All()) {
      if (member->clide != context_.user->clide) GetWhisperChannel(member->clide, member->name);
    }
  }
  std::vector<WhisperChannel*> channels;
  for (WhisperChannel& channel : whisperChannels_) channels.push_back(&channel);
  std::ranges::stable_sort(channels, std::greater(), [](const WhisperChannel* channel) {
    return std::pair(channel->LastEntryTime(), channel->LastActivity());
  });
  return channels;
}

// ---- Unread lines ----

int32_t ChatsManager::TotalUnreadCount() const {
  return notificationsEnabled ? CountUnread(/*withGlobal=*/true) : 0;
}

int32_t ChatsManager::TotalNonGlobalUnreadCount() const {
  return notificationsEnabled ? CountUnread(/*withGlobal=*/false) : 0;
}

int32_t ChatsManager::CountUnread(bool withGlobal) const {
  int32_t count = 0;
  for (const auto& [scope, channel] : scopeChannels_) {
    // First what costs nothing: most have no unread line.
    if (channel.UnreadCount() == 0 || !IsRoom(scope)) continue;
    if (withGlobal || scope != GetMyGlobalScope()) count += channel.UnreadCount();
  }
  for (const WhisperChannel& channel : whisperChannels_) count += channel.UnreadCount();
  return count;
}

std::string ChatsManager::MemoryKey(const std::string& channel) const {
  return "ChatRead." + context_.user->clide + "." + channel;
}

void ChatsManager::RememberIn(ScopedPrefs device) {
  if (device_) return;
  device_ = device;
  const std::string key = MemoryKey("since");
  rememberedSince_ = device_->Get(key, int64_t{0});
  if (rememberedSince_ == 0) device_->Set(key, context_.user->Records().lastPollTime);
}

std::optional<int64_t> ChatsManager::ReadUntil(const std::string& channel) const {
  if (!device_ || rememberedSince_ == 0) return std::nullopt;
  return device_->Get(MemoryKey(channel), rememberedSince_);
}

void ChatsManager::SetReadUntil(const std::string& channel, int64_t time) {
  if (device_) device_->Set(MemoryKey(channel), time);
}

// ---- What the game itself says ----

void ChatsManager::AddToAllianceChat(const std::string& message, DateTime time, bool isOld,
                                     const std::string& sender,
                                     const config::PersonalFlag* senderAvatar) {
  model::ChatTO line;
  line.scope = ChatScope::Alliance;
  line.message = message;
  line.timestamp = DateTimeToUnixMs(time);
  line.senderName = sender;
  if (senderAvatar) line.flag = *senderAvatar;
  GetScopeChannel(ChatScope::Alliance)
      .Hear(ChatNotification::CreateLocal(context_, std::move(line)),
            isOld ? NotificationPeriod::Historic : NotificationPeriod::Live);
}

void ChatsManager::InsertAllianceMotDIfRequired() {
  const Alliance* alliance = GetUserAlliance(context_);
  if (!alliance) return;
  const std::string motd = context_.user->Records().TakeNewMotd();
  if (motd.empty()) return;
  AddToAllianceChat(motd, alliance->info.motdDate, /*isOld=*/false, Lang::Tran("alliance-motd"));
}

// ---- Clearing ----

void ChatsManager::ClearScopeChannel(ChatScope scope) {
  ChatChannel* channel = FindScopeChannel(scope);
  if (!channel) return;
  channel->Clear();
  if (channel == activeChannel_) SetActiveChannel(GetScopeChannel(GetMyGlobalScope()));
}

void ChatsManager::ClearAllianceChats() {
  for (const ChatScope scope : kOfAlliance) ClearScopeChannel(scope);
}

}  // namespace vorn
