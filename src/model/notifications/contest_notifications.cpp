/*
 * Passes news of contests and points events on to the user's own state, mostly to
 * User().Contests() and User().EventPoints(). The classes keep nothing themselves: each picks the
 * hooks for the periods that concern it and hands over its payload. Most act only live. Changes of
 * contest state and of league also handle the sync and the past, by other calls, so that old news
 * isn't taken for a present change.
 */
#include "model/notifications/contest_notifications.h"

#include "model/alliance/alliance.h"
#include "model/contests/kingdom_league_stages.h"
#include "model/contests/personal_tournament_stages.h"
#include "model/contests/user_contests.h"
#include "model/contests/war_stages.h"
#include "model/context/model_context.h"
#include "model/events/points_event_config.h"
#include "model/events/user_event_points.h"
#include "model/notifications/notification_kinds.h"
#include "model/profile/user_profile.h"

namespace vorn {
namespace {

using commands::NotificationTO;

// The same payload takes one of three ways. Live it changes the state, at the sync it counts as a
// state entered before it, and from the past it is only retold.
class ContestStateChangeNotification : public NotificationOf<&NotificationTO::contestStateChange> {
 public:
  using NotificationOf::NotificationOf;

 private:
  void OnAddedLive() override {
    User().Contests().UpdateState(Payload(), ContestStateUpdatePeriod::Live);
  }
  void OnAddedAtSync() override { User().Contests().StateEnteredPreSync(Payload()); }
  void OnAddedHistoric() override { User().Contests().Retell(Payload()); }
};

class WarProgressNotification : public NotificationOf<&NotificationTO::warProgress> {
 public:
  using NotificationOf::NotificationOf;

 private:
  void OnAddedLive() override {
    // War progress goes through the same call as a change of state, but only live; the other
    // periods have no hook here.
    User().Contests().UpdateState(Payload(), ContestStateUpdatePeriod::Live);
  }
};

class WarProgressUpdateNotification : public NotificationOf<&NotificationTO::warProgressUpdate> {
 public:
  using NotificationOf::NotificationOf;

 private:
  void OnAddedLive() override { User().Contests().War().UpdatePlayerProgress(Payload()); }
};

class ContestParticipantUpdateNotification
    : public NotificationOf<&NotificationTO::contestParticipantUpdate> {
 public:
  using NotificationOf::NotificationOf;

 private:
  void OnAddedLive() override {
    UserContests& contests = User().Contests();
    // The two parts are independent: one notification may update both contests, either of them, or
    // none.
    if (Payload().ptProgress) contests.PersonalTournament().UpdatePlayerProgress(Payload());
    if (Payload().klProgress) contests.KingdomLeague().UpdateProgress(Payload());
  }
};

class AllianceLeagueChangeNotification
    : public NotificationOf<&NotificationTO::allianceLeagueChange> {
 public:
  using NotificationOf::NotificationOf;

 private:
  void OnAddedLive() override {
    User().Contests().ProcessLeagueChangeNotification(Payload());
    // The alliance has its own copy of the league, so it is brought up to date along with the
    // contests. A user without an alliance has only the contests to update.
    if (Alliance* alliance = User().GetAlliance()) {
      alliance->info.leagueLevel = Payload().newLeague;
      alliance->info.leagueLevelProgress = Payload().newLeagueProgress;
      alliance->info.leaguePromotionEarned = Payload().newLeaguePromotionEarned;
    }
  }
  // The sync itself has brought the league as it is now.
  void OnAddedAtSync() override { User().Contests().ProcessLeagueChangeNotification(Payload()); }
  // A past change is kept, but the present league stays as it is.
  void OnAddedHistoric() override { User().Contests().KeepPastLeagueChange(Payload()); }
};

class PointsEventNotification : public NotificationOf<&NotificationTO::pointsEventChange> {
 public:
  using NotificationOf::NotificationOf;
  // OnAddedLive dereferences the participation and relies on this having been true.
  static bool IsComplete(const NotificationTO& to) {
    return to.pointsEventChange && to.pointsEventChange->eventParticipation;
  }

 private:
  void OnAddedLive() override {
    const model::PointsEventParticipationTO& participation = *Payload().eventParticipation;
    UserEventPoints& points = User().EventPoints();
    // The participation is taken in first, so that the contributions and raid stats of the event
    // are handled with the new values in place.
    points.TakeNews(participation);
    // News without a contributor changes only the participation.
    if (!Payload().contributorClide.empty()) {
      points.GetContributions(participation.eventId)
          .ContributorUpdate(Payload().contributorClide, Payload().contributorPoints);
    }
    // Called for its effect; what it returns isn't needed here.
    points.GetUpdatedAllianceRaidStats(participation.eventId);
  }
};

class AllianceRaidLockChangeNotification : public NotificationBase {
 public:
  using NotificationBase::NotificationBase;
  static bool IsComplete(const NotificationTO&) { return true; }  // that it came is all it says

 private:
  // The news carries no values, so the stats have to be refreshed instead of being set from a
  // payload.
  void OnAddedLive() override { User().EventPoints().RefreshRaidBaseStats(); }
};

}  // namespace

// Each type gets one class. A new kind of contest news needs its line here to be tied to its type.
void RegisterContestNotifications(NotificationKinds& kinds) {
  using Type = commands::NotificationType;
  kinds.Register<ContestStateChangeNotification>(Type::ContestStageChange);
  kinds.Register<WarProgressNotification>(Type::WarProgress);
  kinds.Register<WarProgressUpdateNotification>(Type::WarProgressUpdate);
  kinds.Register<ContestParticipantUpdateNotification>(Type::ContestParticipantUpdate);
  kinds.Register<AllianceLeagueChangeNotification>(Type::AllianceLeagueChange);
  kinds.Register<PointsEventNotification>(Type::PointsEventChanged);
  kinds.Register<AllianceRaidLockChangeNotification>(Type::AllianceRaidLockChanged);
}

}  // namespace vorn
