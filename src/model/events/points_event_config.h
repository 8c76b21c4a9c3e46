// Which points event of the live config is on, and where the user stands with it. Every answer
// goes by the live config and the server's clock as they are at that moment. Live configs come and
// go: tell events apart by their ids, not by their addresses.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "foundation/time/date_time.h"
#include "records/config/live.h"

namespace vorn {

class ModelContext;

class PointsEventConfig {
 public:
  using PointsEvent = liveconfig::PointsEvent;
  using TotaliserReward = liveconfig::TotaliserReward;

  explicit PointsEventConfig(ModelContext& context) : context_(context) {}

  // ---- The choice of an event; null for none ----
  // The first that runs, or else the first that is visible.
  const PointsEvent* GetCurrentPointsEvent() const;
  // The current one if it runs for the user, or is visible. No other takes its place.
  const PointsEvent* GetCurrentRunningPointsEvent() const;
  const PointsEvent* GetCurrentVisiblePointsEvent() const;
  const PointsEvent* GetRunningPointsEventAt(DateTime time) const;

  std::string_view GetCurrentPointsEventId() const;  // empty without an event
  std::string_view GetCurrentPointsName() const;     // a text key

  // ---- One event; all are false for null ----
  bool IsVisible(const PointsEvent* event) const;
  bool IsRunning(const PointsEvent* event) const;
  bool IsEventOver(const PointsEvent* event) const;
  // With nothing to win but the totaliser, an event ends for the user once that is full.
  bool IsRunningForUser(const PointsEvent* event) const;
  bool IsEventFinishedForUser(const PointsEvent* event) const;
  bool HasPlayerMaxedTotaliser(const PointsEvent* event) const;

  bool HasLeaderboard(const PointsEvent* event) const;  // one with a prize that exists
  bool ShouldShowLeaderboardsAfterEvent(const PointsEvent* event) const;
  bool CanShowLeaderBoardWhenEventFinished(const PointsEvent* event) const;

  // Whether the user may take part. An event of alliances is only for their members.
  bool MeetsRequirements(const PointsEvent* event) const;
  bool ShouldShowFullDialog(const PointsEvent* event) const;

  // ---- The totaliser; its steps run from the highest down ----
  std::span<const TotaliserReward> GetTotaliserRewards() const;  // of the current event
  const TotaliserReward* GetHighestTotaliserReward() const;      // of the first that runs

  struct StepsAround {
    const TotaliserReward* previous = nullptr;  // below the lowest step an empty one
    const TotaliserReward* next = nullptr;
  };
  // Both are null with fewer than two steps. A score above the top gives the lowest step.
  StepsAround FindPreviousAndCurrentRewards(int32_t points) const;

  // ---- Raids ----
  static bool IsRaid(const PointsEvent& event);  // with bases, and rules for the tokens
  bool IsRaidBattle() const;                     // the current event is one
  bool DoRaidTokensRegen() const;
  int32_t SecondsToRaidTokenRegen() const;  // from one token to the next
  int32_t GetAllianceRaidTokenCap() const;  // 0 unless a raid runs for the user
  // That of the last event with such a base, whether it is on or not.
  const liveconfig::AllianceRaidBase* FindRaidBase(std::string_view id) const;

  // Raids count in small fractions of the points that the player is shown.
  int32_t GetEventPointsDisplay(int32_t points) const;  // in the current event
  int32_t GetEventPointsDisplay(int32_t points, const PointsEvent& event) const;

 private:
  const PointsEvent* GetFirstVisibleEvent() const;
  bool HasNothingLeftToWin(const PointsEvent& event) const;

  ModelContext& context_;
};

}  // namespace vorn
