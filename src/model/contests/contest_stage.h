// One stage of one contest, as the player takes part in it. The server alone moves a contest on; a
// stage knows its times, asks for the next one when it is over, and tells the player its news.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/collections/event.h"
#include "foundation/text/lang.h"
#include "foundation/time/date_time.h"
#include "model/contests/contest_announcement.h"
#include "model/contests/told_result.h"
#include "model/context/analytics.h"
#include "records/config/meta.h"

namespace vorn {

class Alliance;
class ModelContext;
class UserContests;
class UserProfile;
struct FinishedPvpBattle;

// It stays where it is as long as the profile, also when another stage has taken its place.
class ContestStageBase {
 public:
  // The contest is null while none of the type runs.
  ContestStageBase(UserContests& contests, config::ContestType type,
                   const config::ContestTemplate* contest, const config::ContestStage& stage);
  virtual ~ContestStageBase() = default;
  ContestStageBase(const ContestStageBase&) = delete;
  ContestStageBase& operator=(const ContestStageBase&) = delete;

  // ---- What it is ----
  config::ContestType Type() const { return type_; }
  const std::string& Id() const { return id_; }  // the server's, of the running contest
  const config::ContestTemplate* ContestTemplate() const { return contest_; }
  const config::ContestStage& StageTemplate() const { return stage_; }
  bool CanHandleStage(const config::ContestStage& stage) const { return &stage == &stage_; }
  bool IsCurrent() const;  // not replaced, nor only replayed
  bool IsWaitingActiveOrPost() const;
  bool IsInProgress() const;
  std::string GetLangKey() const;  // "war", "kingdomleague"; empty without a contest

  const config::ContestStage* FindStage(config::ContestStageType type) const;
  // The prizes of the contest for a place, counted from 0.
  std::vector<const config::BaseReward*> GetRewardsForPosition(int32_t positionIndex) const;

  // ---- Its times, by the server's clock ----
  DateTime StartTime() const { return startTime_; }    // kMinDateTime until it is known
  DateTime ExpireTime() const { return expireTime_; }  // kMinDateTime: it has no end
  bool HasExpireTime() const { return expireTime_ != kMinDateTime; }
  bool IsExpired() const;
  TimeSpan GetTimeSince() const;
  TimeSpan GetTimeToExpire() const;        // negative once it is over, and without an end
  DateTime CalcFinalEndTime() const;       // of the whole contest
  config::Resource GetCostToSkip() const;  // the time that is left
  // Whether the stage of that state is over, whichever stage this is.
  bool IsStageExpired(const model::ContestTO& state) const;

  // ---- Taking part ----
  // The running contest, or else the first of the type that is offered to the player; may be null.
  const config::ContestTemplate* FindAvailableContest() const;
  virtual bool CanStartContest() const { return false; }
  // Helps the player to meet the requirements of the available contest, then has `send` ask the
  // server for it. `send` is called later or never. It calls `onFailed` when the server has refused
  // or can't be reached: then the player may try again.
  using SendStart =
      std::function<void(const config::ContestTemplate&, std::function<void()> onFailed)>;
  void StartContest(SendStart send);
  virtual bool StartsByRequest() const { return true; }

  virtual bool Forfeit() const { return false; }  // whether the player's side has given it up
  virtual bool ShowNotEnrolledDialog() const { return false; }  // it runs without the player
  virtual bool CanSendChat() const { return false; }            // on the contest's own channel
  virtual const config::MavelAsset* GetUiPanelAsset() const { return stage_.uiPanel(); }

  // Asks the server for the contest's state. Without a contest there is nothing to ask about.
  void Nudge() const;

  // What analytics events say of the contest and of the player's part in it.
  virtual void PopulateAnalyticFields(AnalyticsParameters& fields) const;

  bool userHaveSeen = false;  // the stage's announcement
  Event<> changed;
  // While the player looked on, that stage took the place of this one.
  Event<ContestStageBase&> transitionedOut;

  // ---- For UserContests ----
  virtual void UpdateState(const model::ContestTO& state);
  // The state is null when the contest was cleared.
  virtual void TransitionLiveFrom(ContestStageBase& previous, const model::ContestTO* state);
  // The stage began while the player was away. This object never becomes the current one.
  virtual void StateEnteredPreSync(const model::ContestTO& /*pastState*/) {}
  // Likewise, but he has heard of it: what the chat keeps of it is said again, for it is rebuilt.
  virtual void RetellInChat(const model::ContestTO& /*pastState*/) {}
  // What the stage brings in that state, if that is a result.
  std::optional<ToldResult> ResultOf(const model::ContestTO& pastState) const;
  bool TryNudgeForNextStage();  // once, when the stage is over
  virtual void OnUserAllianceChange() {}
  virtual void OnBattleFinished(const FinishedPvpBattle&) {}

 protected:
  virtual void StateEnteredLive(const model::ContestTO&) {}
  // Which kind of result the stage brings in that state; see ToldResult.
  virtual std::optional<RoosterType> ResultKind(const model::ContestTO&) const { return {}; }
  virtual bool ShouldNudge() const { return IsExpired() && !id_.empty(); }
  void SendAnalytic(const std::string& eventName, AnalyticsParameters fields = {}) const;

  UserContests& Contests() const { return contests_; }
  UserProfile& User() const;
  ModelContext& Context() const;
  const Alliance* UserAlliance() const;  // null: in none
  // How long that lasts by the config; 0 for a stage without an end.
  TimeSpan GetStageDuration(const config::ContestStage& stage) const;
  void SetId(std::string id) { id_ = std::move(id); }

  // Null without a contest, and for one whose config is of another kind.
  template <class Kind>
  const Kind* ContestConfig() const {
    return contest_ ? veskel::As<Kind>(contest_->contestConfig.get()) : nullptr;
  }

  // Whether a contest is available for which this stage has not yet signed up.
  bool CanSignUp() const;

  // Of a stage of this contest: as the server says, for the contest may have begun under another
  // config. kMinDateTime without an end.
  DateTime FindExpireTime(const config::ContestStage& stage, const model::ContestTO& state) const;

  // ---- Telling the player ----
  void Announce(ContestAnnouncement::Kind kind, const config::MavelAsset* dialog = nullptr);
  // False if he has seen this stage of that contest, or another has taken its place by now.
  bool MarkSeen(const std::string& contestId);
  void QueueStageEntered(const model::ContestTO& state);
  // The text "chat-war-waiting" for the occasion "waiting", dated at the start of the stage.
  void PostToAllianceChat(std::string_view occasion, const model::ContestTO& state,
                          Replacements replacements = {}, bool isOld = false) const;

 private:
  void AnnounceStageEntered(const std::string& contestId);

  UserContests& contests_;
  const config::ContestType type_;
  const config::ContestTemplate* const contest_;
  const config::ContestStage& stage_;

  std::string id_;
  DateTime startTime_ = kMinDateTime;
  DateTime expireTime_ = kMinDateTime;
  bool haveNudged_ = false;
  // Of an idle stage, until the contest has begun or the server has refused.
  const config::ContestTemplate* lastSignedUpContest_ = nullptr;
};

const config::ContestStage* FindStageById(const config::ContestTemplate& contest,
                                          std::string_view stageId);
// The first one.
const config::ContestStage* FindStageOfType(const config::ContestTemplate& contest,
                                            config::ContestStageType type);

}  // namespace vorn
