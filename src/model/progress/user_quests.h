// The user's quests: which are shown, how far they have got, which were claimed. What is about to
// change the user's state says so first; the quests that it moved on are told a little later.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "foundation/collections/event.h"
#include "model/context/delayed_calls.h"
#include "model/profile/player_component.h"
#include "records/config/enums.h"
#include "records/net/model.h"

namespace vorn {

class BasePredicate;

// How far the user has got with a quest, asked anew at every call. Serves as long as the config.
class QuestStatus {
 public:
  QuestStatus(UserProfile& user, const config::RequirementQuest& quest);

  const config::RequirementQuest& Template() const { return *quest_; }

  bool IsCompleted() const;  // and its reward claimed
  bool CanComplete() const;  // the goal is reached, the reward not yet claimed

  int32_t GetGoalProgress() const;
  int32_t GetCurrentProgress() const;
  int32_t GetPercentageProgress() const;

  // Claims the reward. The caller has asked whether the quest can be completed.
  void Complete() const;

 private:
  bool IsGoalReached() const;

  UserProfile* user_;
  const config::RequirementQuest* quest_;
  std::shared_ptr<const BasePredicate> predicate_;  // null: no requirement
};

class UserQuests : public PlayerComponent {
 public:
  using PlayerComponent::PlayerComponent;

  void Attach() override;
  void PopulateFromTO(const model::PlayerTO& to) override;
  void PopulateToTO(model::PlayerTO& to) const override;

  // A quest was claimed or has progressed.
  Event<> changed;

  bool IsQuestCompleted(std::string_view questId) const;
  void AddCompletedQuest(const model::CompletedQuestTO& completed);

  // Nothing for a quest that measures no progress.
  std::optional<QuestStatus> GetQuestStatus(const config::QuestTemplate* quest) const;
  std::optional<QuestStatus> GetQuestStatus(std::string_view questId) const;

  // In the order of the config, the claimed ones too.
  std::vector<const config::QuestTemplate*> FindAllVisibleQuests() const;
  bool IsQuestVisible(const config::QuestTemplate& quest) const;
  // Not the claimed ones: all that can be claimed, then the furthest of each upgrade path or, for
  // quests without one, of each tag. No screen lists them so yet.
  std::vector<const config::QuestTemplate*> FindAllVisibleQuestsPerUpgradePath() const;

  // What the user should do next: the claimable quests, then a few of each tag.
  std::vector<const config::QuestTemplate*> GetSuggestedQuests() const;
  int32_t GetNumberOfClaimableQuests() const;

  // Whether the quest stands as a requirement wants it.
  bool IsInState(std::string_view questId, config::QuestStates state) const;

  // To be called before a change that may move quests on. The progress made since then is reported
  // within a few seconds.
  void PreStateChange();

 private:
  void ReportProgress();
  void ShowProgress(std::vector<QuestStatus> progressed) const;
  void Store(const model::CompletedQuestTO& completed);

  std::vector<model::CompletedQuestTO> completed_;
  std::unordered_map<std::string, size_t> completedById_;  // the place in the list

  Subscription statWillChange_;
  std::optional<std::unordered_map<const config::QuestTemplate*, int32_t>> progressBefore_;
  DelayedCalls::Ticket nextReport_;

  // What is being found out: requirements make one quest depend on another.
  using Quests = std::vector<const config::QuestTemplate*>;
  mutable Quests askingWhetherVisible_;
  mutable Quests askingWhetherClaimable_;
  mutable bool isSuggesting_ = false;
};

}  // namespace vorn
