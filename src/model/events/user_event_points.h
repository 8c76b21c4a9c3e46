// The user's points in the points event, his way through its totaliser, and what he knows of his
// alliance's part in it.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/collections/event.h"
#include "foundation/time/date_time.h"
#include "model/context/delayed_calls.h"
#include "model/events/shared_request.h"
#include "model/events/user_event_contributions.h"
#include "model/profile/player_component.h"
#include "records/net/contest.h"

namespace vorn {

// How one base of a raid stands.
struct AllianceRaidBaseStats {
  float damagePercentage = 0;  // the share that is destroyed
  int32_t pointsRemaining = 0;
  bool destroyed = false;
  bool locked = false;             // a member of the alliance is attacking it
  std::string playerName;          // of that member
  DateTime freeAt = kMinDateTime;  // at the latest
};

class UserEventPoints : public PlayerComponent {
 public:
  using PlayerComponent::PlayerComponent;

  void Attach() override;
  // From a sync, or from the reply to joining an alliance.
  void PopulateFromTOs(std::vector<model::PointsEventParticipationTO> participations);

  void Update();  // each frame outside battles: an event may have begun or ended
  bool HasJoinedAlliance() const { return hasJoinedAlliance_; }  // since the login

  // ---- The points ----
  int32_t EventPoints() const { return eventPoints_; }  // of the last one, until another begins
  int32_t EventPointsRaidDisplay() const;               // as the player is shown them
  int32_t PointsIn(std::string_view eventId) const;     // also one that is over or begins just now
  void SetPoints(int32_t points);
  void TakeNews(const model::PointsEventParticipationTO& participation);
  void Add(int32_t points);
  Event<int32_t> changed;

  const model::PointsEventParticipationTO* GetPointsEventParticipation(
      std::string_view eventId) const;
  bool ShouldShowTakePartDialog() const;  // he has no points yet

  // ---- The totaliser ----
  // The points, but no more than all of its run-throughs hold.
  int32_t TotaliserEventPoints() const;
  int32_t TotaliserEventPointsToDisplay() const;
  // How often it was filled, also if it has a single round and he goes on past its top. It stays at
  // the last run-through that the event has.
  int32_t PrestigeLevel() const;
  // What so many run-throughs hold.
  int32_t GetAmountToRemoveFromEventPoints(int32_t prestige) const;
  // Likewise, but nothing where there is a single round.
  int32_t PointsBeforeRound(int32_t prestige) const;

  bool HasPrestiged() const { return previousPrestigeLevel_ < PrestigeLevel(); }
  void UpdatePreviousPrestigePoints();  // the player knows of the level that he has
  Event<> prestiged;                    // raised by that

  // ---- The alliance: its members' scores, and its place among the others ----
  UserEventContributions& GetContributions(const std::string& eventId);  // lasts with the profile

  using AllianceEntry = model::MyAllianceLeaderboardEntryTO;
  void SetMyAllianceLeaderboardEntry(const AllianceEntry* entry);
  // Asks the server unless a fresh one is known. Null: there is none, or no answer.
  Subscription EnsureMyAllianceLeaderboardEntry(std::function<void(const AllianceEntry*)> done);

  // ---- Raids ----
  // Gets the user his first tokens, once for each raid.
  void StartNewRaidEvent();
  int32_t GetSeededRaidTokens() const;

  bool KnowsRaidBase(std::string_view baseId) const { return raidBaseStats_.contains(baseId); }
  AllianceRaidBaseStats GetAllianceRaidBaseStats(std::string_view baseId) const;
  // Whether another member is attacking that base. A lock of the user's own may be left over from a
  // battle that he couldn't finish.
  bool IsRaidBaseTaken(std::string_view baseId) const;
  void InitAllianceRaidBaseStats(const std::vector<model::AllianceRaidBaseStatTO>& stats);
  Event<> raidBaseStatsChanged;
  void RefreshRaidBaseStats();
  // Likewise but on the next frame, and once for all news of this one.
  void GetUpdatedAllianceRaidStats(const std::string& eventId);

 private:
  void Setup();
  void MaybeResetEventPoints();
  void SetCurrentEventData();
  void ForgetPointsOfAlliance();
  int32_t CalculateTotaliserEventPoints(int32_t points) const;
  model::PointsEventParticipationTO* FindCurrentParticipation();
  model::PointsEventParticipationTO* FindParticipation(std::string_view eventId);
  model::PointsEventParticipationTO& FindOrAddParticipation(const std::string& eventId);
  void RequestRaidBaseStats(const std::string& eventId);

  std::string eventId_;  // of the last event that ran, or for which the server has told his points
  int32_t eventPoints_ = 0;
  int32_t previousPrestigeLevel_ = 0;
  std::vector<model::PointsEventParticipationTO> participations_;
  bool hasPoints_ = false;  // the server has told them
  bool hasJoinedAlliance_ = false;

  std::map<std::string, UserEventContributions> contributions_;
  std::optional<AllianceEntry> allianceEntry_;
  DateTime allianceEntryFetchTime_;  // by the device's clock
  SharedRequest<AllianceEntry> allianceEntryRequest_;

  std::map<std::string, AllianceRaidBaseStats, std::less<>> raidBaseStats_;
  DelayedCalls::Ticket raidStatsRequest_;

  Subscription liveConfigChanged_, membershipChanged_;
};

}  // namespace vorn
