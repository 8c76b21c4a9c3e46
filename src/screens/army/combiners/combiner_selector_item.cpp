/*
 * An entry in the choice of combiners. Setup stores the combiner and fills in both the details,
 * which stay until the next Setup, and the states, which are worked out again whenever one of the
 * two countdowns ends. Selection is separate and is set from outside.
 */
#include "screens/army/combiners/combiner_selector_item.h"

#include <algorithm>

#include "config/entities/names.h"
#include "engine/templates/component_class.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/army/combiners/combiner.h"
#include "model/context/model_context.h"
#include "model/profile/player_env.h"
#include "model/profile/user_profile.h"
#include "records/config/entity.h"
#include "screens/army/combiners/combiner_texts.h"
#include "screens/shared/portraits/load_portrait.h"
#include "screens/shared/portraits/troop_star_component.h"
#include "session/session.h"
#include "ui/counters/countdown.h"
#include "ui/symbols/faction_specific_component.h"

namespace vorn {

void CombinerSelectorItem::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("selectedState", selectedState_);
  settings.Add("unlockedState", unlockedState_);
  settings.Require("lockedState", lockedState_);
  settings.Require("upgradingState", upgradingState_);
  settings.Require("reactivationState", reactivationState_);
  settings.Require("botCount", botCount_);
  settings.Require("combinerName", combinerName_);
  settings.Require("powerLevel", powerLevel_);
  settings.Require("stars", stars_);
  settings.Require("combinerPortrait", combinerPortrait_);
  settings.Require("stateCountdown", stateCountdown_);
  settings.Require("reactivationCountdown", reactivationCountdown_);
}

// A countdown that ends changes the state without a new Setup, for instance from recharging to
// ready, so the states are read again from the combiner.
void CombinerSelectorItem::OnCreated() {
  Listen(stateCountdown_->finished, [this] { SetUpStates(); });
  Listen(reactivationCountdown_->finished, [this] { SetUpStates(); });
}

void CombinerSelectorItem::Setup(const Combiner& combiner) {
  // Only the address is kept and the countdowns use it later, so the combiner must outlive this
  // item or be replaced by another Setup.
  combiner_ = &combiner;
  SetUpDetails();
  SetUpStates();
}

void CombinerSelectorItem::SetSelected(bool selected) {
  selectedState_->SetActive(selected);
}

void CombinerSelectorItem::SetUpDetails() {
  const config::CombinerIdentity& identity = combiner_->IdentityTemplate();
  combinerName_->SetText(GetName(GetQueryEnv(User()), combiner_->LevelTemplate()));
  powerLevel_->SetText(CombinerTexts::GetPower(*combiner_));
  stars_->SetStars(combiner_->GetStarRating(), !combiner_->Unlocked());
  // The battle sprite is preferred; an identity without one falls back to its own portrait.
  LoadPortraitInto(combinerPortrait_, identity.battleHUDSprite()
                                          ? PortraitOf(identity.battleHUDSprite())
                                          : PortraitOf(&identity));
  SetUpFactionVisuals(Object(), identity.faction());
  const config::CombinerStarLevelTemplate* rank = combiner_->StarTemplate();
  // Counts the troops that are good enough for the present star. With no star template the
  // threshold is 0.
  const std::string owned =
      AddCommasToNumber(combiner_->GetNumTroopsUnlocked(rank ? rank->stars : 0));
  const std::string needed = AddCommasToNumber(identity.requiredTroopIdentities().size());
  botCount_->SetText(Lang::Tran("combiner-selected-bot-count",
                                {{"NumUnlocked", owned}, {"TotalToUnlock", needed}},
                                "[NumUnlocked]/[TotalToUnlock]"));
}

void CombinerSelectorItem::SetUpStates() {
  // An unlocked combiner that isn't ready to use is taken to be upgrading. Recharging requires
  // that it is ready, so the two states exclude each other.
  const bool isUpgrading = combiner_->Unlocked() && !combiner_->ReadyToUse();
  const bool isRecharging = combiner_->ReadyToUse() && combiner_->IsInReactivationTime();
  // The only state object that the template may lack, hence the check.
  if (unlockedState_) unlockedState_->SetActive(combiner_->Unlocked());
  lockedState_->SetActive(!combiner_->Unlocked());
  upgradingState_->SetActive(isUpgrading);
  reactivationState_->SetActive(isRecharging);
  if (isRecharging) reactivationCountdown_->SetTargetTime(combiner_->ReactivationTime());
  if (!isUpgrading) return;

  // Either time may be missing and then counts as the earliest date, so the one that exists wins.
  // With a level due at 14:00 and no rank, the result is 14:00; with neither, it lies in the past
  // and the label says ready.
  const DateTime finish = std::max(combiner_->LevelUpFinishTime().value_or(kMinDateTime),
                                   combiner_->RankUpFinishTime().value_or(kMinDateTime));
  if (finish > Online().Context().Now()) {
    stateCountdown_->SetTargetTime(finish);
  } else {
    // The time is over but the step hasn't been completed yet, so a word replaces the figures.
    stateCountdown_->OverrideLabel(Lang::Tran("combiner-selected-upgrade-ready", "Ready"));
  }
}

REGISTER_COMPONENT(CombinerSelectorItem);

}  // namespace vorn
