// The contests of the user: for each type the stage that it is in. The server's states come in
// here, and each new stage takes the place of the last.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "foundation/collections/event.h"
#include "model/profile/player_component.h"
#include "records/config/meta.h"
#include "records/net/notification.h"

namespace vorn {

class Alliance;
class ContestStageBase;
class EliteModeStage;
class KingdomLeagueStage;
class PersonalTournamentStage;
class WarContestStage;
struct FinishedPvpBattle;

enum class ContestStateUpdatePeriod : uint8_t {
  Load,  // how things stand, at a sync or on joining an alliance: nothing is announced
  Live,  // it has just happened
};

class UserContests : public PlayerComponent {
 public:
  explicit UserContests(PlayerProfile& profile);
  ~UserContests() override;
  void Attach() override;

  // ---- The current stages. A contest that doesn't run is in an idle one, made on first use ----
  ContestStageBase& Get(config::ContestType type);
  WarContestStage& War();
  PersonalTournamentStage& PersonalTournament();
  KingdomLeagueStage& KingdomLeague();
  EliteModeStage& EliteMode();
  // In the order in which their types were first asked for, which is that of their panels.
  std::vector<ContestStageBase*> Stages() const { return current_; }
  Event<config::ContestType> stageChanged;

  // ---- What the server tells ----
  void PopulateFromTOs(const std::vector<model::ContestTO>& states);
  void UpdateState(const model::ContestTO& state, ContestStateUpdatePeriod period);
  // A stage that began while the player was away: its news is told, the current stage stays.
  void StateEnteredPreSync(const model::ContestTO& pastState);
  // One of which he may have heard: the server told him before, or tells of it late.
  void Retell(const model::ContestTO& pastState,
              ContestStateUpdatePeriod period = ContestStateUpdatePeriod::Load);

  // ---- What the player does ----
  void ClearContest(config::ContestType type);                             // back to the idle stage
  void PayToSkip(config::ContestType type, const config::Resource& cost);  // likewise
  void OnBattleFinished(const FinishedPvpBattle& battle);
  // The server is about to be polled: the moment to nudge it about stages that are over.
  void OnPrePollNotification();

  // ---- The alliance's rise or fall in the leagues, kept until it is shown ----
  void ProcessLeagueChangeNotification(const commands::AllianceLeagueChangeTO& change);
  // He may know of it, or its league's result is still to be told.
  void KeepPastLeagueChange(const commands::AllianceLeagueChangeTO& change);
  std::optional<commands::AllianceLeagueChangeTO> ConsumeLeagueChangeNotification(
      const std::string& contestId);
  bool HasUnshownLeagueChange() const { return !unshownLeagueChanges_.empty(); }
  Event<const std::string&> newLeagueChangeNotification;  // the id of the contest

 private:
  ContestStageBase& CreateStage(config::ContestType type, const config::ContestTemplate* contest,
                                const config::ContestStage& stage);
  ContestStageBase* CreatePastStage(const model::ContestTO& pastState);
  void MakeCurrent(ContestStageBase& stage);
  void HandleAllianceMembershipChanged();

  config::ContestStage noneStageTemplate_;
  // Also those that are over or were only replayed: dialogs and commands still refer to them.
  std::vector<std::unique_ptr<ContestStageBase>> everyStage_;
  std::vector<ContestStageBase*> current_;
  std::map<std::string, commands::AllianceLeagueChangeTO> unshownLeagueChanges_, pastLeagueChanges_;

  const Alliance* alliance_ = nullptr;  // as it was last seen
  Subscription membershipChanged_;
};

}  // namespace vorn
