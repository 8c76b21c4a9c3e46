/*
 * Turns one record of an alliance membership into its effects as it is added. OnAdded splits by
 * player: the user's own change may alter his membership and leaves a notice for a dialog, while
 * another player's request or answer goes to the chat channels. Then the member list and the
 * alliance chat follow. These steps read the user's present alliance, so their order matters:
 * membership is settled first, and what comes after sees the result. Texts are made on demand from
 * the same payload by Tran.
 */
#include "model/notifications/alliance_membership_notification.h"

#include <fmt/format.h>

#include <utility>

#include "config/game_data.h"
#include "foundation/logging/logger.h"
#include "foundation/text/lang.h"
#include "foundation/text/markup.h"
#include "foundation/text/split.h"
#include "model/alliance/alliance_effects.h"
#include "model/alliance/alliance_registry.h"
#include "model/alliance/alliance_roles.h"
#include "model/chat/chats_manager.h"
#include "model/context/analytics.h"
#include "model/context/model_context.h"
#include "model/context/player_actions.h"
#include "model/notifications/notifications_manager.h"
#include "model/profile/player_name.h"
#include "model/profile/user_profile.h"

namespace vorn {
namespace {

// The game's own texts have these words in them.
commands::NotificationTO WithQuotedWords(commands::NotificationTO to) {
  // A record without a membership part has nothing to quote and passes through as it is.
  if (!to.membership) return to;
  using Change = model::AllianceMembershipRequestTO;
  // Pointers to members let one loop rewrite the four strings in place. This is done before the
  // base takes the record, so whatever reads the payload later gets the quoted words and needn't
  // quote them again.
  for (const auto words : {&Change::playerName, &Change::alliancePlayerName, &Change::allianceName,
                           &Change::comment}) {
    std::string& text = (*to.membership).*words;
    text = AsQuoted(text);
  }
  return to;
}

}  // namespace

AllianceMembershipNotification::AllianceMembershipNotification(ModelContext& context,
                                                               commands::NotificationTO to)
    : NotificationOf(context, WithQuotedWords(std::move(to))) {
  // Items of the chat carry the time of the change itself. Told() goes by the time of the
  // surrounding record instead, so the two may differ.
  SetTimestamp(Payload().timestamp);
}

// The order counts. OnOwnChange may join or leave an alliance, and FindNotice, the member list and
// the chat line then judge by the alliance that the user has afterwards. A live join, for example,
// gets its notice because he is in that alliance by the time FindNotice asks.
void AllianceMembershipNotification::OnAdded(NotificationPeriod period) {
  if (Payload().clide != User().clide) {
    if (IsAboutUserAlliance()) OnChangeOfAnother();
  } else {
    if (!IsHistoric()) OnOwnChange(period);
    // Historic news no longer changes the membership, but it still gets a notice if the user
    // hasn't been told of it.
    if (!IsHistoric() || Told().IsUntold()) notice_ = FindNotice(period);
    if (notice_ == Notice::RoleChanged) SupersedeEarlierRoles();
  }
  // Only live news alters the member list. After a join this is the list of the alliance just
  // entered; news of some other alliance is kept out.
  if (period == NotificationPeriod::Live && IsAboutUserAlliance()) {
    User().GetAlliance()->Members().Update(Payload());
  }
  TryAddToChat();
}

// News of an alliance that the user has left must not touch the one that he is in by now.
bool AllianceMembershipNotification::IsAboutUserAlliance() const {
  const Alliance* alliance = User().GetAlliance();
  // News without an alliance id is taken to be about the user's alliance. If he is in none,
  // nothing is about it, whatever the id.
  return alliance && (Payload().allianceId.empty() || Payload().allianceId == alliance->Id());
}

// ---- The user's own ----

void AllianceMembershipNotification::OnOwnChange(NotificationPeriod period) {
  // Done for every status, also for those that the switch passes over, such as a refusal.
  KeepMembershipRequest(User(), Payload());

  switch (Payload().status) {
    case MembershipStatus::Approved:
      OnApproved();
      break;
    case MembershipStatus::Joined:
      OnJoined(period);
      break;
    case MembershipStatus::RoleChanged:
      OnRoleChanged();
      break;
    case MembershipStatus::Kicked:
      // A late kick from an earlier alliance must not throw him out of the one that he has joined
      // since.
      if (IsAboutUserAlliance()) Context().Actions().LeaveAllianceAfterKick(User());
      break;
    default:
      break;
  }
}

void AllianceMembershipNotification::OnApproved() {
  constexpr int32_t kErrorCode = 23;
  // Both branches only write to the log. The claim below is sent in either case, and also when he
  // is in no alliance.
  if (IsAboutUserAlliance()) {
    Logger::Log("Received approve notification to the alliance we are already in.");
  } else if (const Alliance* present = User().GetAlliance()) {
    Logger::ErrorCh(
        LogChannels::Alliance, kErrorCode,
        fmt::format("Received approve notification from {} ({}) while we are already in an "
                    "alliance {} ({})",
                    Payload().allianceName, Payload().allianceId, present->Name(), present->Id()));
  }
  Context().Actions().ClaimMembership(User(), Payload().allianceId);  // the server decides
}

// Only live news joins him, and only if he is in no alliance. If he is in this one already, there
// is nothing to change; if he is in another, he stays there. The join is tracked in all these
// cases, since the tracking stands outside the branches.
void AllianceMembershipNotification::OnJoined(NotificationPeriod period) {
  if (IsAboutUserAlliance()) {
    Logger::Log(
        "Received join notification to the alliance we are already in, assume first login since "
        "join, show dialog.");
  } else if (!User().InAlliance() && period == NotificationPeriod::Live) {
    Logger::Log(
        "Received join notification while we are not in any alliance, lets just blindly join it!.");
    JoinAlliance();
  }
  const AnalyticsParameters parameters = {{"alliance_id", Payload().allianceId}};
  TrackEvent(Context(), "alliance.join", parameters);
  TrackFBEvent(Context(), "JoinedAlliance", parameters);
}

void AllianceMembershipNotification::OnRoleChanged() {
  // A new role implies membership, so for a user without an alliance this news can stand in for a
  // join. If he has an alliance already, or the game data doesn't know the role, nothing is done
  // here.
  if (User().InAlliance() || !Context().Data().GetAllianceRoleConfigById(Payload().role)) return;
  // He may have left while the news was on its way.
  const Alliance* alliance = Context().Alliances().Get(Payload().allianceId);
  // An alliance that isn't in the registry can't say that he has left, so he joins it. One that is
  // there is joined only if its list doesn't have him as gone.
  if (!alliance || !alliance->Members().HasLeft(User().clide)) JoinAlliance();
}

// The alliance needn't be in the registry yet: GetOrCreate is given the id and the name from the
// news for that. The role id is resolved against the game data.
void AllianceMembershipNotification::JoinAlliance() {
  User().JoinAlliance(
      Context().Alliances().GetOrCreate(Payload().allianceId, Payload().allianceName),
      GetRole(Context().Data(), Payload().role));
}

// ---- What he is told ----

ToldResult AllianceMembershipNotification::Told() const {
  // The server's own time of the news: that of the change is by the clock of whoever made it.
  return {User(), RoosterType::MembershipToldTime, UnixMsToDateTime(Source().timestamp)};
}

AllianceMembershipNotification::Notice AllianceMembershipNotification::FindNotice(
    NotificationPeriod period) const {
  switch (Payload().status) {
    case MembershipStatus::Joined: {
      // Who has founded it was told then.
      const config::AllianceRole* creator = GetCreatorRole(Context().Data());
      const bool isFounder = creator && creator->id == Payload().role;
      // Live news is told to anybody, other news only to those who aren't the founder. If the
      // creator's role is found and the payload has the same one, a join that comes with the sync
      // gives None. If no creator role is found, nobody counts as founder.
      const bool isNews = period == NotificationPeriod::Live || !isFounder;
      return isNews && IsAboutUserAlliance() ? Notice::Joined : Notice::None;
    }
    case MembershipStatus::RoleChanged:
      // A role that the game data doesn't have can't be shown, so it gives no notice.
      return Context().Data().GetAllianceRoleConfigById(Payload().role) ? Notice::RoleChanged
                                                                        : Notice::None;
    case MembershipStatus::Declined:
    case MembershipStatus::RejectedAsFull:
      return Notice::Declined;
    // The alliance isn't checked here as it is for a join: OnOwnChange may already have taken him
    // out of it.
    case MembershipStatus::Kicked:
      return Notice::Kicked;
    default:
      return Notice::None;
  }
}

// He may have had several by the time that he hears of any.
void AllianceMembershipNotification::SupersedeEarlierRoles() {
  NotificationsManager& manager = Context().Notifications();
  manager.SupersedPastNotificationsOf(shared_from_this(), [this](const NotificationBase& past) {
    // The past notifications may be of other kinds, whose membership is null. Only role changes of
    // the same player match, so his requests and kicks stay.
    const model::AllianceMembershipRequestTO* change = past.Source().membership.get();
    return change && change->clide == Payload().clide &&
           change->status == MembershipStatus::RoleChanged;
  });
  // It offers itself in turn, so that a later change of role can supersede this one.
  manager.RegisterSupersedable(shared_from_this());
}

// ---- Those of others ----

void AllianceMembershipNotification::OnChangeOfAnother() {
  ChatsManager& chat = Context().Chat();
  switch (Payload().status) {
    case MembershipStatus::Requested:
      AddToChannel(ChatScope::AllianceNotification);
      // Registered so that AnswerRequest can find the request when its answer comes.
      Context().Notifications().RegisterSupersedable(shared_from_this());
      break;
    case MembershipStatus::Approved:
    case MembershipStatus::Declined:
    case MembershipStatus::RejectedAsFull:
    case MembershipStatus::Cancelled:
      // The earlier request is superseded before the answer enters a channel. An approval is heard
      // in two channels, as the whole alliance gets to know of the new member; refusals and
      // cancellations stay in the one for notifications.
      AnswerRequest();
      if (Payload().status == MembershipStatus::Approved) AddToChannel(ChatScope::Alliance);
      AddToChannel(ChatScope::AllianceNotification);
      // The answer is a notification of its own, so the request that it settles is found by the
      // player's id.
      chat.GetScopeChannel(ChatScope::AllianceNotification).RemoveRequest(Payload().clide);
      break;
    default:
      break;
  }
}

void AllianceMembershipNotification::AnswerRequest() {
  NotificationsManager& manager = Context().Notifications();
  manager.SupersedPastNotificationsOf(shared_from_this(), [this](const NotificationBase& past) {
    // Unlike with roles, the status doesn't matter: any earlier membership news of this player
    // gives way to the answer.
    return past.Source().membership && past.Source().membership->clide == Payload().clide;
  });
  manager.RegisterSupersedable(shared_from_this());
  userResponded = true;
}

void AllianceMembershipNotification::AddToChannel(ChatScope scope) {
  // The period must be set by now, since it is dereferenced. The callers run within OnAdded.
  Context().Chat().GetScopeChannel(scope).Hear(SharedItem(), *Period());
}

// ---- Texts ----

void AllianceMembershipNotification::TryAddToChat() {
  if (!IsAboutUserAlliance()) return;  // he was thrown out, or has left since
  std::string line;
  switch (Payload().status) {
    case MembershipStatus::Left:
      line = Tran("chat-alliance-left", "[playerName] left");
      break;
    case MembershipStatus::Kicked:
      line = Tran("chat-alliance-kicked",
                  "[playerName] was removed by [alliancePlayerName]. \n\"[comment]\"");
      break;
    case MembershipStatus::RoleChanged:
      line = Tran("chat-role-change", "[playerName] is now a [role]");
      break;
    // The remaining statuses add no line. Requests and answers of others have gone to their
    // channels in OnChangeOfAnother.
    default:
      return;
  }
  Context().Chat().AddToAllianceChat(line, Timestamp(), /*isOld=*/IsHistoric());
}

std::string AllianceMembershipNotification::GetBasicText() const {
  switch (Payload().status) {
    case MembershipStatus::Requested:
      if (Payload().comment.empty()) {
        return Tran("chat-alliance-requested", "[playerName] requested to join.");
      }
      return Tran("chat-alliance-requested-wcomment",
                  "[playerName] requested to join.\n\"[comment]\"");
    case MembershipStatus::Approved:
      // A name that is empty or all blanks, such as two spaces, means that there is nobody to name
      // as the approver, so the text says only that the player joined.
      if (Payload().alliancePlayerName.find_first_not_of(" \t\r\n") == std::string::npos) {
        return Tran("chat-alliance-joined", "[playerName] joined the Kingdom.");
      }
      return Tran("chat-alliance-approved",
                  "[playerName] was approved to join by [alliancePlayerName].");
    case MembershipStatus::Declined:
      return Tran("chat-alliance-declined",
                  "[playerName] was declined to join by [alliancePlayerName]. \"[comment]\"");
    case MembershipStatus::RejectedAsFull:
      return Tran("chat-alliance-declined-full",
                  "[playerName] was declined to join as it was full.");
    case MembershipStatus::Cancelled:
      return Tran("chat-alliance-cancelled-join", "[playerName] cancelled join request");
    default:
      return Tran("chat-alliance-cancelled", "[playerName] requested to join.");
  }
}

bool AllianceMembershipNotification::CanUseBbCode() const {
  return ScopeAllowsBbCode(ChatScope::AllianceNotification);
}

std::string AllianceMembershipNotification::Tran(std::string_view id,
                                                 std::string_view fallback) const {
  const GameData& data = Context().Data();
  const model::AllianceMembershipRequestTO& change = Payload();
  const Alliance* alliance = GetUserAlliance(Context());
  // The player may not be on the list, or the user may have no alliance. Then the role takes the
  // form that isn't female, and the honor comes from the record instead of the member.
  const AllianceMember* member = alliance ? alliance->Members().Find(change.clide) : nullptr;
  const bool female = member && member->IsFemale();
  const std::string text = Lang::Tran(
      id,
      {{"playerName", ShownName(change.playerName)},
       {"role", GetLocalisedRoleSingular(data, change.role, female)},
       {"alliancePlayerName", ShownName(change.alliancePlayerName)},
       {"alliancePlayerRole", GetLocalisedRoleSingular(data, change.alliancePlayerRole, female)},
       {"comment", change.comment},
       {"allianceName", change.allianceName},
       {"honor", std::to_string(member ? member->honor : change.honorLevel)},
       {"castleLevel", std::to_string(change.castleLevel)}},
      fallback);
  return std::string(Trim(text));  // the comment has a line of its own, and needn't be there
}

}  // namespace vorn
