/*
 * Holds the user's points in one event at a time, and those of other events in a list by id. The
 * server's word enters through PopulateFromTOs and TakeNews, the begin or end of an event through
 * Setup. The current points change only in SetPoints, which also updates the list, drops the
 * cached alliance entry, tells the listeners and asks for new raid stats. Totaliser and prestige
 * figures are computed from the points at each call. MaybeResetEventPoints has to run before new
 * points are taken, or they would count for the wrong event.
 */
#include "model/events/user_event_points.h"

#include <algorithm>
#include <utility>

#include "config/game_data.h"
#include "config/operations/live_records.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "foundation/math/rounding.h"
#include "foundation/time/device_clock.h"
#include "model/alliance/alliance.h"
#include "model/context/model_context.h"
#include "model/context/player_actions.h"
#include "model/events/points_event_config.h"
#include "model/events/user_event_news.h"
#include "model/events/user_event_points_rewards.h"
#include "model/profile/player_info.h"
#include "model/profile/user_profile.h"
#include "records/net/social_ops.h"

namespace vorn {

using liveconfig::PointsEvent;
using model::PointsEventParticipationTO;

void UserEventPoints::Attach() {
  liveConfigChanged_ = Context().events.liveConfigChanged.Subscribe([this] { Setup(); });
  membershipChanged_ = Profile().allianceMembershipChanged.Subscribe([this] {
    if (!Profile().InAlliance()) ForgetPointsOfAlliance();
  });
  Setup();
}

void UserEventPoints::PopulateFromTOs(std::vector<PointsEventParticipationTO> participations) {
  participations_ = std::move(participations);
  SetCurrentEventData();
  // Has to follow the points: the level they bring is marked as known, so that loading them
  // doesn't look like a totaliser just filled.
  UpdatePreviousPrestigePoints();
  // The first call leaves `hasJoinedAlliance_` false, as `hasPoints_` was still false; each later
  // one sets it.
  hasJoinedAlliance_ = std::exchange(hasPoints_, true);
}

// ---- Events that begin and end ----

void UserEventPoints::Setup() {
  // First, or points of the last event could fill this one's totaliser, and so end it for the user.
  MaybeResetEventPoints();

  // In any case, or the next one would begin unnoticed, and he had the last one's prizes before
  // word of its end.
  User()->EventNews().ListEvents();
  if (!Context().PointsEvents().GetCurrentRunningPointsEvent()) return;

  User()->EventPointsRewards().UpdateData();
  SetCurrentEventData();
  UpdatePreviousPrestigePoints();
  // SetCurrentEventData asks for these only when it finds an entry for the event, so a user
  // without one needs the request made here.
  RefreshRaidBaseStats();
  // Before the server has told the points this is skipped. Once it has, the first Update finds the
  // running event newly begun and calls Setup again.
  if (hasPoints_) StartNewRaidEvent();
}

// An event may also go on after another that was listed before it.
void UserEventPoints::MaybeResetEventPoints() {
  const PointsEvent* running = Context().PointsEvents().GetRunningPointsEventAt(Context().Now());
  if (!running) return;
  const std::string previousId = std::exchange(eventId_, running->id);
  // With no former event there is nothing to put aside, and the points stay as they are.
  if (previousId.empty() || previousId == running->id) return;
  Logger::InfoCh(LogChannels::LiveEvents, "Resetting event points because", running->id,
                 "!=", previousId);
  // How the last one ended may still have to be shown.
  FindOrAddParticipation(previousId).points = eventPoints_;
  // Looked up only now, since adding the former event's entry may move the list's elements.
  // Example: with 300 points in one event when the next begins, the old entry gets 300 and the
  // current points drop to 0, or to what is listed for the new one.
  const PointsEventParticipationTO* known = FindParticipation(running->id);
  SetPoints(known ? known->points : 0);
}

void UserEventPoints::Update() {
  // Nothing is announced before the points are known, as every event would seem to be one without
  // points.
  if (hasPoints_ && User()->EventNews().Update()) Setup();
}

// ---- The points ----

// What it has won stays with it.
void UserEventPoints::ForgetPointsOfAlliance() {
  for (const PointsEvent& event : Context().Live().pointsEvents) {
    if (event.eventType != liveconfig::PointsEventType::Alliance) continue;
    if (PointsEventParticipationTO* known = FindParticipation(event.id)) known->points = 0;
    // The current points are held apart from the list, and may have no entry there. SetPoints also
    // drops the cached alliance entry and tells the listeners.
    if (event.id == eventId_) SetPoints(0);
  }
}

int32_t UserEventPoints::EventPointsRaidDisplay() const {
  return Context().PointsEvents().GetEventPointsDisplay(eventPoints_);
}

void UserEventPoints::SetPoints(int32_t points) {
  Logger::InfoCh(LogChannels::LiveEvents, "Set Event Points, before", eventPoints_, ", after",
                 points);
  // Kept in step with the list, or the next SetCurrentEventData would bring back the old points.
  // Without an entry they are held in `eventPoints_` alone.
  if (auto* participation = FindCurrentParticipation()) participation->points = points;
  eventPoints_ = points;
  // The alliance's entry was fetched for the old points; it goes before `changed` is raised, so
  // that a listener who asks for it gets a new one.
  allianceEntry_.reset();
  changed.Raise(points);
  RefreshRaidBaseStats();
}

void UserEventPoints::TakeNews(const PointsEventParticipationTO& participation) {
  MaybeResetEventPoints();  // an event may have begun in a battle
  // The last news of an event may come when the next has begun, and the first of one before the
  // live config that has it.
  const std::string& id = participation.eventId;
  // Example: with 40 points in the current event, news of 120 for another goes to that one's
  // entry, and the 40 stay. News without an id, or before any event is known, is taken for the
  // current points.
  if (!id.empty() && !eventId_.empty() && id != eventId_) {
    FindOrAddParticipation(id).points = participation.points;
    // Raised although the current points are the same, because PointsIn now answers differently
    // for the other event.
    return changed.Raise(eventPoints_);
  }
  SetPoints(participation.points);
}

void UserEventPoints::Add(int32_t points) {
  SetPoints(Saturate(int64_t{eventPoints_} + points));
}

void UserEventPoints::SetCurrentEventData() {
  const PointsEventParticipationTO* participation = FindCurrentParticipation();
  // Without an entry the id and points stay, so those of the last event remain readable.
  if (!participation) return;
  eventId_ = participation->eventId;
  SetPoints(participation->points);
}

PointsEventParticipationTO* UserEventPoints::FindCurrentParticipation() {
  const PointsEvent* event = Context().PointsEvents().GetCurrentVisiblePointsEvent();
  return event ? FindParticipation(event->id) : nullptr;
}

PointsEventParticipationTO* UserEventPoints::FindParticipation(std::string_view eventId) {
  return Find(participations_, [eventId](const auto& each) { return each.eventId == eventId; });
}

// The reference points into the vector: use it at once, as the next addition may invalidate it.
PointsEventParticipationTO& UserEventPoints::FindOrAddParticipation(const std::string& eventId) {
  PointsEventParticipationTO* known = FindParticipation(eventId);
  return known ? *known : participations_.emplace_back(PointsEventParticipationTO{eventId});
}

int32_t UserEventPoints::PointsIn(std::string_view eventId) const {
  // The current event is answered first because it may have no entry in the list.
  if (eventId == eventId_) return eventPoints_;
  const PointsEventParticipationTO* participation = GetPointsEventParticipation(eventId);
  return participation ? participation->points : 0;
}

const PointsEventParticipationTO* UserEventPoints::GetPointsEventParticipation(
    std::string_view eventId) const {
  return Find(participations_, [eventId](const auto& each) { return each.eventId == eventId; });
}

bool UserEventPoints::ShouldShowTakePartDialog() const {
  return eventPoints_ == 0;
}

// ---- The totaliser ----

int32_t UserEventPoints::TotaliserEventPoints() const {
  return CalculateTotaliserEventPoints(eventPoints_);
}

int32_t UserEventPoints::TotaliserEventPointsToDisplay() const {
  return CalculateTotaliserEventPoints(EventPointsRaidDisplay());
}

int32_t UserEventPoints::CalculateTotaliserEventPoints(int32_t points) const {
  const PointsEvent* event = Context().PointsEvents().GetCurrentVisiblePointsEvent();
  const liveconfig::TotaliserReward* top = GetHighestTotaliserReward(event);
  // This relies on `top` being null without an event. Fewer than one run-through means no limit;
  // otherwise a top of 1000 with 3 run-throughs caps 3500 points at 3000.
  if (!top || event->maxEventRunThroughs < 1) return points;
  return std::min(points, Saturate(int64_t{top->eventPointsRequired} * event->maxEventRunThroughs));
}

int32_t UserEventPoints::PrestigeLevel() const {
  const PointsEvent* event = Context().PointsEvents().GetCurrentVisiblePointsEvent();
  const liveconfig::TotaliserReward* top = GetHighestTotaliserReward(event);
  // Also keeps the division below from having a zero divisor.
  if (!top || top->eventPointsRequired < 1) return 0;
  const int32_t level = eventPoints_ / top->eventPointsRequired;
  // The last run-through is never left: with a top of 1000, 3500 points give level 3 without a
  // limit, but 2 where there are 3 run-throughs.
  return event->maxEventRunThroughs < 1 ? level : std::min(level, event->maxEventRunThroughs - 1);
}

int32_t UserEventPoints::GetAmountToRemoveFromEventPoints(int32_t prestige) const {
  // An event that has ended in a battle is still shown for a while.
  const auto* top =
      GetHighestTotaliserReward(Context().PointsEvents().GetCurrentVisiblePointsEvent());
  return top ? Saturate(int64_t{prestige} * top->eventPointsRequired) : 0;
}

int32_t UserEventPoints::PointsBeforeRound(int32_t prestige) const {
  const PointsEvent* event = Context().PointsEvents().GetCurrentVisiblePointsEvent();
  return IsPrestigeableEvent(event) ? GetAmountToRemoveFromEventPoints(prestige) : 0;
}

void UserEventPoints::UpdatePreviousPrestigePoints() {
  previousPrestigeLevel_ = PrestigeLevel();
  // Raised even if the level is the same as before.
  prestiged.Raise();
}

// ---- The alliance ----

UserEventContributions& UserEventPoints::GetContributions(const std::string& eventId) {
  // Constructed only when the id is new. Its callbacks hold its address, and a map never moves its
  // elements, so the reference stays valid as other events are added.
  return contributions_.try_emplace(eventId, *User(), eventId).first->second;
}

void UserEventPoints::SetMyAllianceLeaderboardEntry(const AllianceEntry* entry) {
  // A null reply isn't kept as an answer: the next EnsureMyAllianceLeaderboardEntry asks again.
  allianceEntry_ = entry ? std::optional(*entry) : std::nullopt;
  allianceEntryFetchTime_ = DeviceClock::Now();
}

Subscription UserEventPoints::EnsureMyAllianceLeaderboardEntry(
    std::function<void(const AllianceEntry*)> done) {
  const PointsEvent* event = Context().PointsEvents().GetCurrentVisiblePointsEvent();
  TimeSpan lasts(Context().Data().Globals().pointsEventMyLeaderboardEntryExpiry);
  if (Context().PointsEvents().IsEventOver(event)) {  // until then others may still overtake it
    const auto end = UnixMsToDateTime(static_cast<int64_t>(event->eventEndTime));
    // After the end an entry must be younger than the end itself. With an expiry of 60 s and an
    // event over for 10 s, one fetched 30 s ago is dropped, while one from 5 s ago is kept.
    lasts = std::min(lasts, Context().Now() - end);
  }
  if (DeviceClock::Now() >= allianceEntryFetchTime_ + lasts) allianceEntry_.reset();

  if (allianceEntry_ || !event) {
    done(allianceEntry_ ? &*allianceEntry_ : nullptr);
    return {};
  }
  return allianceEntryRequest_.Await(std::move(done), [&] {
    return Context().Actions().RequestMyAllianceLeaderboardEntry(
        *User(), event->id, [this](const AllianceEntry* entry) {
          // Stored before the waiting calls are answered, so that one who asks again from inside
          // his call finds it.
          SetMyAllianceLeaderboardEntry(entry);
          allianceEntryRequest_.Finish(entry);
        });
  });
}

// ---- Raids ----

void UserEventPoints::StartNewRaidEvent() {
  const PointsEventConfig& events = Context().PointsEvents();
  const PointsEvent* running = events.GetCurrentRunningPointsEvent();
  if (!running || !events.IsRaidBattle() || !Profile().IsSessionUser()) return;
  // Setup comes here again with each new live config and each event that begins or ends; this
  // check keeps a raid already joined from being started twice.
  if (Profile().Info().lastAllianceRaidEventParticipated == running->id) return;
  Context().Actions().StartNewRaidEvent(*User(), running->id, GetSeededRaidTokens());
}

int32_t UserEventPoints::GetSeededRaidTokens() const {
  const PointsEvent* running = Context().PointsEvents().GetCurrentRunningPointsEvent();
  if (!running || !running->allianceRaidConfig || running->allianceRaidBases.empty()) return 0;
  return Saturate(running->allianceRaidConfig->seededRaidTokens);
}

AllianceRaidBaseStats UserEventPoints::GetAllianceRaidBaseStats(std::string_view baseId) const {
  const auto found = raidBaseStats_.find(baseId);
  // An unknown base reads as untouched and unlocked, with no points remaining.
  return found == raidBaseStats_.end() ? AllianceRaidBaseStats() : found->second;
}

bool UserEventPoints::IsRaidBaseTaken(std::string_view baseId) const {
  const AllianceRaidBaseStats stats = GetAllianceRaidBaseStats(baseId);
  // Settles two cases at once: an unlocked base gives false, one locked under another name true. A
  // lock under the user's own name counts as taken only if another member bears that name too.
  if (!stats.locked || stats.playerName != Profile().Name()) return stats.locked;
  // The server names him only, and namesakes are equal.
  const Alliance* alliance = User()->GetAlliance();
  return alliance && Find(alliance->Members().All(), [&](const AllianceMember* member) {
           return member->name == stats.playerName && member->clide != Profile().clide;
         });
}

void UserEventPoints::InitAllianceRaidBaseStats(
    const std::vector<model::AllianceRaidBaseStatTO>& stats) {
  // Emptied first, so that no base of a former raid lingers. Then each base of the event gets its
  // starting state, which the server's word replaces: one worth 500 stays at 500 unless a stat
  // says, for instance, 120.
  raidBaseStats_.clear();
  // The server says nothing of a base that nobody has attacked.
  if (const PointsEvent* event = Context().PointsEvents().GetCurrentVisiblePointsEvent()) {
    for (const liveconfig::AllianceRaidBase& base : event->allianceRaidBases) {
      raidBaseStats_[base.id] = {.pointsRemaining = base.reward ? base.reward->amount : 0,
                                 .playerName = "Unknown Player"};
    }
  }
  for (const model::AllianceRaidBaseStatTO& stat : stats) {
    raidBaseStats_[stat.id] = {.damagePercentage = stat.damagePercentage,
                               .pointsRemaining = stat.pointsRemaining,
                               .destroyed = stat.destroyed,
                               .locked = stat.locked,
                               .playerName = stat.lockedByPlayer,
                               .freeAt = UnixMsToDateTime(stat.lockedUntilTime)};
  }
  raidBaseStatsChanged.Raise();
}

void UserEventPoints::RefreshRaidBaseStats() {
  const PointsEvent* running = Context().PointsEvents().GetCurrentRunningPointsEvent();
  if (running) RequestRaidBaseStats(running->id);
}

void UserEventPoints::GetUpdatedAllianceRaidStats(const std::string& eventId) {
  // Several pieces of news in one frame lead to one request, with the id of the first.
  if (raidStatsRequest_.IsWaiting()) return;
  raidStatsRequest_ =
      Context().delayed.NextFrame([this, eventId] { RequestRaidBaseStats(eventId); });
}

void UserEventPoints::RequestRaidBaseStats(const std::string& eventId) {
  if (Profile().IsSessionUser()) Context().Actions().RequestRaidBaseStats(*User(), eventId);
}

}  // namespace vorn
