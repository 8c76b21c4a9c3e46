/*
 * Works out which quests the user sees, how far each has got and which to suggest, and keeps the
 * claimed ones. A QuestStatus joins user, quest and predicate and computes its numbers at each
 * call, while UserQuests stores only the claims. Progress is found by comparison: PreStateChange
 * notes the values before a change, and ReportProgress later compares them with the new ones and
 * tells analytics, screen and listeners. Since a requirement can ask for the state of another
 * quest, the mutable members record which questions are under way and so end circles.
 */
#include "model/progress/user_quests.h"

#include <algorithm>
#include <utility>

#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/math/rounding.h"
#include "model/context/analytics.h"
#include "model/context/model_context.h"
#include "model/context/player_actions.h"
#include "model/context/player_ui.h"
#include "model/profile/player_info.h"
#include "model/profile/player_stats.h"
#include "model/profile/user_profile.h"
#include "model/requirements/predicate_cache.h"
#include "model/requirements/requirements.h"
#include "system/profiling/load_time_profiler.h"

namespace vorn {

using config::QuestStates;
using config::QuestTemplate;

namespace {

// A question about a quest can lead back to itself. There the answer is no.
template <class Ask>
bool AskOnce(std::vector<const QuestTemplate*>& asking, const QuestTemplate& quest, Ask ask) {
  // `asking` is the stack of quests now being asked about. If A needs B and B needs A, asking A
  // leads to B and back to A, which gets false here, so B and then A can be answered.
  if (Contains(asking, &quest)) return false;
  asking.push_back(&quest);
  const bool answer = ask();
  asking.pop_back();
  return answer;
}

// Those that can be claimed or have no key, then the one of each key that is furthest.
template <class KeyOf>
std::vector<const QuestTemplate*> GetBestQuestPerKey(const std::vector<QuestStatus>& quests,
                                                     KeyOf keyOf) {
  // The goal is raised to at least 1, so a quest without a number to reach doesn't divide by zero.
  const auto part = [](const QuestStatus& status) {
    return static_cast<float>(status.GetCurrentProgress()) /
           static_cast<float>(std::max(status.GetGoalProgress(), 1));
  };
  std::vector<const QuestTemplate*> best;
  std::vector<const QuestStatus*> furthest;
  for (const QuestStatus& status : quests) {
    const std::string key = keyOf(status.Template());
    if (key.empty() || status.CanComplete()) {
      best.push_back(&status.Template());
      continue;
    }
    // Finds the slot in the list, so a quest that is further along replaces the one before it in
    // place. A tie keeps the earlier: 4 of 10 yields to 3 of 5, but not to 2 of 5.
    const auto sameKey = Find(furthest, [&](const auto* s) { return keyOf(s->Template()) == key; });
    if (!sameKey) {
      furthest.push_back(&status);
    } else if (part(status) > part(**sameKey)) {
      *sameKey = &status;
    }
  }
  for (const QuestStatus* status : furthest) best.push_back(&status->Template());
  return best;
}

}  // namespace

// ---- One quest ----

QuestStatus::QuestStatus(UserProfile& user, const config::RequirementQuest& quest)
    : user_(&user),
      quest_(&quest),
      predicate_(user.Context().Predicates().Create(quest.requirement())) {}

// Claims are looked up in UserQuests at each call, so a status made before the claim notices it
// too.
bool QuestStatus::IsCompleted() const {
  return user_->Quests().IsQuestCompleted(quest_->id);
}

bool QuestStatus::CanComplete() const {
  return !IsCompleted() && IsGoalReached();
}

// Where there is a goal, the numbers alone decide and the predicate's Evaluate isn't asked. A
// quest without a predicate has goal 0 and counts as reached.
bool QuestStatus::IsGoalReached() const {
  // A requirement without a number to reach has no goal, and may fail all the same.
  if (GetGoalProgress() <= 0) return !predicate_ || predicate_->Evaluate({*user_});
  return GetCurrentProgress() >= GetGoalProgress();
}

int32_t QuestStatus::GetGoalProgress() const {
  return predicate_ ? predicate_->GetGoalProgress() : 0;
}

int32_t QuestStatus::GetCurrentProgress() const {
  return predicate_ ? predicate_->GetCurrentProgress({*user_}) : 0;
}

// Not capped: 15 of 10 gives 150. Without a goal there is nothing in between, only 100 or 0.
int32_t QuestStatus::GetPercentageProgress() const {
  const int32_t goal = GetGoalProgress();
  if (goal <= 0) return IsGoalReached() ? 100 : 0;
  const float part = static_cast<float>(GetCurrentProgress()) / static_cast<float>(goal);
  return RoundToEvenInt(part * 100);
}

void QuestStatus::Complete() const {
  if (!IsCompleted()) ActionsFor(*user_).CompleteQuest(*user_, *quest_);
}

// ---- Those that were claimed ----

void UserQuests::Attach() {
  // The signal comes before a stat changes, while the old values can still be read. The
  // subscription is held in a member, as its handle must last as long as the component listens.
  statWillChange_ = User()->Stats().preStatChange.Subscribe([this] { PreStateChange(); });
}

// Adds to the claims already held and replaces those with the same id. Listeners are told once for
// the whole batch, and not at all when it is empty.
void UserQuests::PopulateFromTO(const model::PlayerTO& to) {
  if (to.completedQuests.empty()) return;
  for (const model::CompletedQuestTO& completed : to.completedQuests) Store(completed);
  changed.Raise();
}

void UserQuests::PopulateToTO(model::PlayerTO& to) const {
  to.completedQuests = completed_;
}

void UserQuests::AddCompletedQuest(const model::CompletedQuestTO& completed) {
  Store(completed);
  changed.Raise();
}

void UserQuests::Store(const model::CompletedQuestTO& completed) {
  // The size before the insertion is the place the new record is about to take: with two stored, a
  // new id gets 2. A known id keeps its place, and its record is overwritten there. The list and
  // the map must therefore change together, and nothing may be removed from the list alone.
  const auto [place, isNew] = completedById_.emplace(completed.id, completed_.size());
  if (isNew) {
    completed_.push_back(completed);
  } else {
    completed_[place->second] = completed;
  }
  // A claim whose quest the config doesn't know is stored and written back all the same, only
  // without the event.
  if (const QuestTemplate* quest = Context().Data().GetQuestById(completed.id)) {
    Context().events.achievementEarned.Raise(*quest);
  }
}

bool UserQuests::IsQuestCompleted(std::string_view questId) const {
  return completedById_.contains(std::string(questId));
}

// ---- All quests ----

std::optional<QuestStatus> UserQuests::GetQuestStatus(const QuestTemplate* quest) const {
  // Only quests built on a requirement can be measured; other kinds give nothing.
  const auto* measured = veskel::As<config::RequirementQuest>(quest);
  if (!measured) return {};
  return QuestStatus(*User(), *measured);
}

std::optional<QuestStatus> UserQuests::GetQuestStatus(std::string_view questId) const {
  return GetQuestStatus(Context().Data().GetQuestById(questId));
}

std::vector<const QuestTemplate*> UserQuests::FindAllVisibleQuests() const {
  Quests visible;
  for (const auto& quest : Context().Data().quests) {
    if (IsQuestVisible(*quest)) visible.push_back(quest.get());
  }
  return visible;
}

// Every condition has to hold, and the requirement comes last because it may lead on to other
// quests. Claimed quests pass too, so callers that don't want them must leave them out.
bool UserQuests::IsQuestVisible(const QuestTemplate& quest) const {
  if (quest.hidden) return false;
  const PlayerInfo& info = Profile().Info();
  // An empty list of groups admits everyone.
  if (!quest.abGroups.empty() &&
      !Contains(quest.abGroups, static_cast<uint32_t>(info.TutorialGroup()))) {
    return false;
  }
  // That one is the default and says nothing.
  const bool needsSwitch =
      !quest.showSwitch_id.empty() && quest.showSwitch_id != "tutorialfinished";
  if (needsSwitch && !info.HasSwitch(quest.showSwitch_id)) return false;
  return !quest.showRequirement() || AskOnce(askingWhetherVisible_, quest, [&] {
    return Requirements::Eval(quest.showRequirement(), {Profile()});
  });
}

std::vector<const QuestTemplate*> UserQuests::FindAllVisibleQuestsPerUpgradePath() const {
  std::vector<QuestStatus> open;
  for (const QuestTemplate* quest : FindAllVisibleQuests()) {
    const auto status = GetQuestStatus(quest);
    if (status && !status->IsCompleted()) open.push_back(*status);
  }
  return GetBestQuestPerKey(open, [](const QuestTemplate& quest) {
    // If path and tag are both empty, so is the key, and the quest is listed on its own rather
    // than competing with others.
    return quest.upgradePath.empty() ? quest.tag : quest.upgradePath;
  });
}

std::vector<const QuestTemplate*> UserQuests::GetSuggestedQuests() const {
  struct Candidate {
    const QuestTemplate* quest;
    bool isClaimable;
  };
  // Checking visibility and goals below can lead to IsInState, which would call this method again
  // without end if the flag weren't set. The former value is put back afterwards, so an inner call
  // doesn't clear the flag for an outer one.
  const bool wasSuggesting = std::exchange(isSuggesting_, true);
  std::vector<Candidate> candidates;
  for (const QuestTemplate* quest : FindAllVisibleQuests()) {
    if (IsQuestCompleted(quest->id)) continue;
    const auto status = GetQuestStatus(quest);
    candidates.push_back({quest, status && status->CanComplete()});
  }
  isSuggesting_ = wasSuggesting;
  // Claimable quests come first, then those with the higher `sortOrder`. The sort is stable, so
  // equals stay in config order.
  std::stable_sort(candidates.begin(), candidates.end(), [](const auto& a, const auto& b) {
    if (a.isClaimable != b.isClaimable) return a.isClaimable;
    return a.quest->sortOrder > b.quest->sortOrder;
  });

  Quests suggested;
  std::unordered_map<std::string_view, int32_t> othersOfTag;
  for (const auto& [quest, isClaimable] : candidates) {
    // Claimable quests skip the count and use up none of their tag's share. With a limit of 2, a
    // tag with one claimable and three other quests gets three places: the claimable one and the
    // two others that sort first.
    if (isClaimable ||
        ++othersOfTag[quest->tag] <= Context().Data().UIConfig().suggestedQuestsPerCategory) {
      suggested.push_back(quest);
    }
  }
  return suggested;
}

int32_t UserQuests::GetNumberOfClaimableQuests() const {
  int32_t count = 0;
  for (const QuestTemplate* quest : FindAllVisibleQuests()) {
    const auto status = GetQuestStatus(quest);
    if (status && status->CanComplete()) ++count;
  }
  return count;
}

// Goes from claimed through completed to active or hidden, and the first that applies is the only
// state the quest is in. A claimed quest therefore answers no when asked whether it is active.
bool UserQuests::IsInState(std::string_view questId, QuestStates state) const {
  const bool isClaimed = IsQuestCompleted(questId);
  if (isClaimed || state == QuestStates::Claimed) return isClaimed && state == QuestStates::Claimed;

  const auto status = GetQuestStatus(questId);
  // An id that yields no status counts as hidden.
  if (!status) return state == QuestStates::Hidden;
  const QuestTemplate& quest = status->Template();
  const bool isClaimable =
      AskOnce(askingWhetherClaimable_, quest, [&] { return status->CanComplete(); });
  if (isClaimable || state == QuestStates::Completed) {
    return isClaimable && state == QuestStates::Completed;
  }

  // Which quests are suggested depends on which are visible and done. So whoever asks in order to
  // find that out can only be told whether this one is visible.
  const bool isActive = isSuggesting_ || !askingWhetherVisible_.empty()
                            ? IsQuestVisible(quest)
                            : Contains(GetSuggestedQuests(), &quest);
  // Outside such nested questions, a visible quest that didn't make it among the suggested ones
  // counts as hidden.
  return state == (isActive ? QuestStates::Active : QuestStates::Hidden);
}

// ---- Progress ----

void UserQuests::PreStateChange() {
  // The first change of a round sets the values to compare with. If progress goes from 3 to 5 and
  // then to 8, the 3 stays and a single report covers both steps.
  if (progressBefore_) return;
  const LoadTimeRecord timing("quest-prestatechange");
  // Set before the loop, so a further call during it returns at once, and a round without open
  // quests still counts as begun.
  progressBefore_.emplace();
  for (const QuestTemplate* quest : FindAllVisibleQuests()) {
    const auto status = GetQuestStatus(quest);
    if (status && !status->IsCompleted()) {
      progressBefore_->emplace(quest, status->GetCurrentProgress());
    }
  }
  // A report that is already waiting will cover this change as well. Otherwise it comes in the
  // next frame, when the change has been made.
  if (!nextReport_.IsWaiting()) {
    nextReport_ = Context().delayed.NextFrame([this] { ReportProgress(); });
  }
}

void UserQuests::ReportProgress() {
  // Nothing changed since the last report. The timer isn't set again, so the next change is
  // reported in the following frame.
  if (!progressBefore_) return;
  const LoadTimeRecord timing("quest-update");
  // It takes a look at every quest, so changes in quick succession are reported together.
  constexpr double kSecondsBetweenReports = 5;
  nextReport_ = Context().delayed.After(kSecondsBetweenReports, [this] { ReportProgress(); });

  // Takes the old values out, so that a change made while reporting begins a new round.
  const auto before = *std::exchange(progressBefore_, {});
  std::vector<QuestStatus> progressed;
  for (const QuestTemplate* quest : FindAllVisibleQuests()) {
    const auto then = before.find(quest);
    // A quest that became visible only after the values were noted has nothing to compare with and
    // is passed over.
    if (then == before.end()) continue;
    // The noted values come only from quests that have a status, and that depends on the kind of
    // quest, so there is one here.
    const auto status = GetQuestStatus(quest);
    if (status->GetCurrentProgress() > then->second) progressed.push_back(*status);
  }
  if (progressed.empty()) return;

  for (const QuestStatus& status : progressed) {
    AnalyticsParameters parameters = {{"ig_item_group", status.Template().upgradePath},
                                      {"ig_item", status.Template().id}};
    // A quest that reached its goal sends this event in addition to the one for progress.
    if (status.CanComplete()) TrackEvent(Context(), "ig.quest.complete", parameters);
    parameters["ig_progress"] = std::to_string(status.GetPercentageProgress());
    TrackEvent(Context(), "ig.quest.progress", parameters);
  }
  // Governs only what is shown on screen; analytics and `changed` don't depend on it.
  if (Requirements::Eval(Context().Data().UIConfig().showQuestRequirement(), {Profile()})) {
    ShowProgress(std::move(progressed));
  }
  changed.Raise();
}

void UserQuests::ShowProgress(std::vector<QuestStatus> progressed) const {
  const Quests listed = GetSuggestedQuests();  // what he is told of he can look up
  std::erase_if(progressed, [&](auto& status) { return !Contains(listed, &status.Template()); });
  const auto tagOf = [](const QuestTemplate& quest) { return quest.tag; };
  // Shows one quest for each tag, but every claimable or untagged one.
  for (const QuestTemplate* quest : GetBestQuestPerKey(progressed, tagOf)) {
    Context().Ui().ShowQuestProgress(*quest);
  }
}

}  // namespace vorn
