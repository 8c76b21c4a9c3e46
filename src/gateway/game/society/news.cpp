#include "gateway/game/society/news.h"

#include <algorithm>
#include <chrono>
#include <map>
#include <optional>
#include <string_view>
#include <tuple>

#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "gateway/game/served_player.h"
#include "gateway/game/society/alliances.h"
#include "model/alliance/alliance_members.h"
#include "model/chat/chats_manager.h"

namespace vorn {
namespace {

// Of one kind for one audience, or the chat of a faction would drive out all else, and the fighters
// of a war how the last one ended; and of all.
constexpr std::ptrdiff_t kNewsKept = 100;
constexpr size_t kAllNewsKept = 1000;

enum class Hearing { None, Past, New };

class Listener {
 public:
  // He was last told at `toldTime`.
  Listener(ServedPlayer& player, int64_t toldTime)
      : player_(player),
        profile_(*player.Store().profile),
        membership_(FindMembership(player.society, profile_.clide)),
        toldTime_(toldTime) {}

  Hearing Hear(const gateway::News& news) const {
    const int64_t time = news.notification->timestamp;
    const auto since = [time](int64_t last) { return time > last ? Hearing::New : Hearing::Past; };
    if (Contains(news.clides, profile_.clide)) return since(toldTime_);
    if (!news.factionId.empty() && news.factionId == profile_.faction) return since(toldTime_);
    if (!membership_ || news.allianceId != membership_.alliance->info->id) return Hearing::None;
    const model::ChatTO* line = news.notification->chat.get();
    if (line && IsForLords(line->scope)) {
      if (!hearsLords_) hearsLords_ = HearsLords(player_);
      if (!*hearsLords_) return Hearing::None;
    }
    // What his alliance said before he came is the past, however long ago he was told anything.
    return since(std::max(toldTime_, membership_.member->joinDate));
  }

 private:
  const ServedPlayer& player_;
  const model::ProfileTO& profile_;
  const Membership membership_;
  const int64_t toldTime_;
  mutable std::optional<bool> hearsLords_;  // once that has been asked
};

// Empty for what no player has said or given.
std::string_view SenderOf(const gateway::News& news) {
  const commands::NotificationTO& told = *news.notification;
  if (told.chat) return told.chat->senderClide;
  return told.allianceGift ? std::string_view(told.allianceGift->senderClide) : std::string_view();
}

// Whoever says much loses his own words first, and not what others have yet to hear.
void ForgetOldest(std::vector<gateway::News>& news) {
  const auto isForTheSame = [&latest = news.back()](const gateway::News& each) {
    const auto audience = [](const gateway::News& of) {
      return std::tie(of.clides, of.allianceId, of.factionId, of.notification->type);
    };
    return audience(each) == audience(latest);
  };
  if (std::ranges::count_if(news, isForTheSame) > kNewsKept) {
    news.erase(std::ranges::find_if(news, isForTheSame));
  }
  if (news.size() <= kAllNewsKept) return;
  std::map<std::string_view, int> counts;
  for (const gateway::News& each : news) ++counts[SenderOf(each)];
  const auto most = std::ranges::max_element(counts, {}, [](const auto& of) { return of.second; });
  news.erase(std::ranges::find(news, most->first, SenderOf));
}

commands::NotificationTO DescribeDefence(const model::BattleResultTO& battle) {
  return {.id = battle.battleId,
          .type = commands::NotificationType::BattleResult,
          .timestamp = static_cast<int64_t>(battle.timestamp),
          .battleResult = battle};
}

// Under the ids that they were told by: whoever knows one passes over it.
void AddOpenApplications(const gateway::AllianceRecord& alliance,
                         std::vector<commands::NotificationTO>& news) {
  for (const model::AllianceMembershipRequestTO& application : alliance.applications) {
    if (application.status != MembershipStatus::Requested) continue;
    news.push_back({.id = application.id,
                    .type = commands::NotificationType::AllianceMembership,
                    .timestamp = application.timestamp,
                    .membership = application});
  }
}

// Since he hears of his new role only once, so he does of what comes with it.
bool MayNowAnswerApplications(const ServedPlayer& player, const Membership& own,
                              const commands::NotificationTO& news) {
  const model::AllianceMembershipRequestTO* change = news.membership.get();
  if (!change || change->status != MembershipStatus::RoleChanged) return false;
  return change->clide == player.Clide() &&
         HasRight(player.Data(), own, &config::AllianceRole::approveJoiner);
}

}  // namespace

int64_t StampNews(ServedPlayer& player) {
  int64_t& last = player.society.lastNewsTime;
  return last = std::max(DateTimeToUnixMs(player.Service().Ports().now()), last + 1);
}

std::string Tell(ServedPlayer& player, gateway::News news) {
  const std::string id = news.notification->id = player.MakeId("news");
  news.notification->timestamp = StampNews(player);
  player.society.news.push_back(std::move(news));
  ForgetOldest(player.society.news);
  return id;
}

int64_t TimeForOthers(const ServedPlayer& player) {
  return std::max(player.nowMs, DateTimeToUnixMs(player.Service().Ports().now()));
}

void TellInWords(ServedPlayer& player, std::string text) {
  constexpr int64_t kNewsForMs = TimeSpan(std::chrono::days(7)).count();
  Tell(player, {.notification =
                    commands::NotificationTO{.type = commands::NotificationType::SystemMessage,
                                             .systemMessage =
                                                 commands::SystemMessageTO{
                                                     .fallbackText = std::move(text),
                                                     .expiry = TimeForOthers(player) + kNewsForMs}},
                .clides = {player.Clide()}});
}

void TakeAcknowledgement(ServedPlayer& player, const commands::BatchReq& batch) {
  int64_t& toldTime = player.Store().profile->lastPollTime;
  toldTime = std::max(toldTime, std::min(batch.lastNotificationsTime, player.society.lastNewsTime));
}

void AddNews(ServedPlayer& player, const commands::BatchReq& batch, commands::BatchResp& reply) {
  for (const commands::NotificationTO& reward : player.account.openRewards) {
    if (reward.timestamp > batch.lastNotificationsTime) reply.onlineNotifications.push_back(reward);
  }
  // The client takes it into account as soon as he hears of it, however often that is.
  for (const commands::RespReplay& defence : player.account.defences) {
    if (defence.battleResult->reconciled) continue;
    reply.onlineNotifications.push_back(DescribeDefence(*defence.battleResult));
  }
  const Listener listener(player, batch.lastNotificationsTime);
  const Membership own = FindMembership(player);
  bool mayNowAnswer = false;
  for (const gateway::News& news : player.society.news) {
    if (listener.Hear(news) != Hearing::New) continue;
    reply.onlineNotifications.push_back(*news.notification);
    mayNowAnswer |= MayNowAnswerApplications(player, own, *news.notification);
  }
  // Those from before he joined he hasn't been told of.
  if (mayNowAnswer) AddOpenApplications(*own.alliance, reply.onlineNotifications);
  reply.lastNotificationTime = player.society.lastNewsTime;
}

void AddNews(ServedPlayer& player, commands::RespSync& sync) {
  sync.missedNotifications = player.account.openRewards;
  for (const commands::RespReplay& defence : player.account.defences) {
    const model::BattleResultTO& battle = *defence.battleResult;
    (battle.reconciled ? sync.historicNotifications : sync.missedNotifications)
        .push_back(DescribeDefence(battle));
  }
  const Listener listener(player, player.Store().profile->lastPollTime);
  for (const gateway::News& news : player.society.news) {
    const Hearing hearing = listener.Hear(news);
    if (hearing == Hearing::New) sync.missedNotifications.push_back(*news.notification);
    if (hearing == Hearing::Past) sync.historicNotifications.push_back(*news.notification);
  }
  sync.player->profile->lastPollTime = player.society.lastNewsTime;

  // What his alliance has yet to answer stays, however much has been said since.
  const Membership own = FindMembership(player);
  if (!own) return;
  AddOpenApplications(*own.alliance, sync.historicNotifications);
  // But what is new to him he mustn't hear as the past first.
  std::erase_if(sync.historicNotifications, [&](const commands::NotificationTO& past) {
    return Find(sync.missedNotifications, [&](const auto& news) { return news.id == past.id; });
  });
}

bool IsForLords(model::ChatTO::Scope scope) {
  return scope == ChatScope::Lords || scope == ChatScope::AllianceNotification;
}

bool HearsLords(const ServedPlayer& player) {
  gateway::Account copy = player.account;  // whoever asks may be at work on the original
  ServedPlayer listener(player.Service(), copy, player.society);
  listener.nowMs = player.nowMs;
  return listener.User().Context().Chat().MaySee(ChatScope::Lords);
}

std::vector<commands::NotificationTO> ListChat(ServedPlayer& player,
                                               const commands::ReqGetChat& page) {
  const Listener listener(player, player.society.lastNewsTime);
  std::vector<commands::NotificationTO> lines;
  int32_t skipped = 0;
  const std::vector<gateway::News>& all = player.society.news;
  for (auto news = all.rbegin(); news != all.rend(); ++news) {
    const model::ChatTO* line = news->notification->chat.get();
    if (!line || line->scope != page.scope || line->contestId != page.contestId) continue;
    if (listener.Hear(*news) == Hearing::None || skipped++ < page.offset) continue;
    if (std::ssize(lines) >= page.count) break;
    lines.push_back(*news->notification);
  }
  std::ranges::reverse(lines);
  return lines;
}

}  // namespace vorn
