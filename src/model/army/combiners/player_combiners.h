// The combiners that the user can have, and the active one: for a time it goes into battle with the
// squad. Of other players there are only the records.
#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <string_view>
#include <vector>

#include "foundation/collections/event.h"
#include "foundation/time/date_time.h"
#include "model/army/combiners/combiner.h"
#include "model/context/player_ui.h"
#include "model/profile/player_component.h"
#include "records/net/model.h"

namespace vorn {

class PlayerCombiners : public PlayerComponent {
 public:
  using PlayerComponent::PlayerComponent;

  Event<Combiner&> combinerUpdated;  // its state, or a step of the player's
  Event<> activated;

  void Attach() override;
  void PopulateFromTO(const model::PlayerTO& to) override;
  void PopulateToTO(model::PlayerTO& to) const override;

  // ---- The unlocked ones first, of them the strongest ----
  // A combiner exists as long as the profile, also when it leaves the list.
  const std::vector<Combiner*>& Combiners();
  // With those that the player is only unlocking.
  std::vector<Combiner*> GetUnlockedCombiners();
  bool HasUnlockedACombiner() { return !GetUnlockedCombiners().empty(); }
  // That the line is a part of.
  std::vector<Combiner*> FindCombinersWithTroop(const config::TroopUpgradePath* upgradePath);

  // ---- One of them; null when there is none ----
  Combiner* FindCombiner(std::string_view identityId);
  Combiner* UnlockingCombiner();  // who is being put together for the first time
  Combiner* UpgradingCombiner();  // whose level or rank is being raised
  Combiner* DueCombiner();        // a step of his is over, and waits for the player to finish it
  Combiner* FirstCombiner();      // whom to activate, unless the player chooses
  Combiner* CombinerInLab();      // whom the lab is about: one of the above, in their order
  // The one after it, or before it, round and round.
  Combiner* GetCombiner(const Combiner* combiner, bool next);

  // ---- The active one ----
  Combiner* ActiveCombiner();  // null for none
  const config::CombinerLevelTemplate* ActiveCombinerLevelTemplate();
  bool Activated() { return ActiveCombiner() != nullptr; }
  DateTime ActivatedUntil();  // kMinDateTime without one
  bool CanBeActivated();      // none is active, but one could be

  // ---- The player's steps, by the id of the combiner's identity. Times in Unix ms. ----
  void StartUnlock(std::string_view identityId, int64_t unlockTime);
  void CompleteUnlock(std::string_view identityId, int64_t unlockTime);
  void StartLevelUp(std::string_view identityId, int64_t startTime);
  void CompleteLevelUp(std::string_view identityId, int64_t finishTime);
  void StartRankUp(std::string_view identityId, int64_t startTime);
  void CompleteRankUp(std::string_view identityId);
  // Before `reactivationTime` activating it again has another price.
  void Activate(int64_t endTime, int64_t reactivationTime, std::string_view identityId);

  void ResetForDebug();  // as if the player had never unlocked any

 private:
  friend Combiner;

  void ReplaceRecords(const model::CombinerLevelsTO& to);
  void CreateCombinerList();
  void AddCombiner(const config::CombinerIdentity& identity);
  const config::CombinerIdentity* ChooseOnlyIdentity() const;
  void SortCombiners();
  void Started(Combiner& combiner);
  void Completed(Combiner& combiner, PlayerUi::CombinerStep step);

  // With those of the other faction. The combiners change theirs, and add the missing.
  std::deque<model::CombinerLevelTO> combinerLevels_;
  std::vector<std::unique_ptr<Combiner>> made_;
  std::vector<Combiner*> combiners_;
  bool isListed_ = false;
  const config::FactionConfig* listedFaction_ = nullptr;  // that combiners_ is for
  Subscription onTroopUnlocked_;
};

}  // namespace vorn
