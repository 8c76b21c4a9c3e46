/*
 * Shows who forms a combiner, its techniques and the button that combines it or raises its rank.
 * Setup stores the combiner and fills the three parts, asking a short-lived
 * CombinerLabRankPresentation for the content of each. The lists of member and technique widgets
 * have a fixed length here, so entries are matched to them by index and spare widgets are hidden.
 * Clicks go back through a new presentation, apart from the one for more bots, which is handed to
 * the bound onGetMoreBots_ action.
 */
#include "screens/army/combiners/combiner_lab_rank_panel.h"

#include "engine/templates/component_class.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/army/combiners/combiner.h"
#include "records/config/entity.h"
#include "screens/army/combiners/combiner_lab_rank_presentation.h"
#include "screens/army/combiners/combiner_lab_timer.h"
#include "screens/army/combiners/combiner_member_item.h"
#include "screens/army/troops/technique_info.h"
#include "screens/shared/portraits/troop_star_component.h"
#include "ui/buttons/button_symbol.h"
#include "ui/costs/multi_cost_button.h"
#include "ui/requirements/requirement_symbol.h"

namespace vorn {

void CombinerLabRankPanel::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("stars", stars_);
  settings.Require("nextStars", nextStars_);
  settings.Require("nextRank", nextRank_);
  settings.Require("membersNote", membersNote_);
  settings.Require("members", members_);
  settings.Require("techniqueInfos", techniqueInfos_);
  settings.Require("combinerButtonRequirements", combinerButtonRequirements_);
  settings.Require("combineButton", combineButton_);
  settings.Require("getMoreBots", getMoreBots_);
  settings.Require("timeRequired", timeRequired_);
  settings.Require("timeRequiredLabel", timeRequiredLabel_);
  settings.Require("timer", timer_);
  settings.Require("upgradeTitle", upgradeTitle_);
  settings.Add("onGetMoreBots", onGetMoreBots_);
  settings.Action("ButtonClick", this, &CombinerLabRankPanel::ButtonClick);
  settings.Action("GetMoreBotsButtonClicked", this,
                  &CombinerLabRankPanel::GetMoreBotsButtonClicked);
}

void CombinerLabRankPanel::Setup(const Combiner& combiner) {
  // The click reads this pointer later, so the combiner must outlive its use here or be replaced
  // by another Setup.
  combiner_ = &combiner;
  ShowMembers();
  ShowTechniques();
  ShowButton();
}

void CombinerLabRankPanel::ShowMembers() {
  const CombinerLabRankPresentation rank(*combiner_);
  const std::vector<CombinerMemberDisplay> shown = rank.GetCombinerMemberDisplay();
  // The widgets set the limit: with five of them and three members, the last two are hidden and
  // not set up; members beyond the last widget would not be shown.
  for (size_t i = 0; i < members_.size(); ++i) {
    members_[i]->Object().SetActive(i < shown.size());
    if (i < shown.size()) members_[i]->Setup(shown[i].upgradePath, shown[i].isLocked);
  }
  const int32_t stars = combiner_->GetStarRating(), nextStars = rank.StarsToReach();
  stars_->SetStars(stars);
  nextStars_->SetStars(nextStars);
  // StarsToReach falls back to the present rating while the combiner is locked or has no further
  // rank, so the comparison hides the next rank in both cases.
  nextRank_->SetActive(nextStars > stars);
  // At the top rank there is nothing left for the members to reach, so the note goes. Before
  // combining it names the stars needed to combine.
  membersNote_->Object().SetActive(combiner_->RankUpStatus() != Combiner::RankUpState::MaxRank);
  membersNote_->SetText(Lang::Tran("combiner-members-stars", {{"stars", std::to_string(nextStars)}},
                                   "Each of them needs [stars] stars."));
}

void CombinerLabRankPanel::ShowTechniques() {
  const auto shown = CombinerLabRankPresentation(*combiner_).GetTechniques();
  const config::CombinerLevelTemplate* level = combiner_->LevelTemplate();
  for (size_t i = 0; i < techniqueInfos_.size(); ++i) {
    TechniqueInfo& info = *techniqueInfos_[i];
    // A null technique hides its widget just as an index past the end does, which also protects
    // the dereference below.
    const bool isShown = i < shown.size() && shown[i].technique;
    info.Object().SetActive(isShown);
    if (!isShown) continue;
    // A combiner without a level template shows its techniques with a damage multiplier of 1.
    info.Setup(*shown[i].technique, /*techniqueLevel=*/1, level ? level->damageMultiplier : 1,
               /*greyedOut=*/!shown[i].isAvailable);
    // The symbol is optional on a technique's object; without it the greyed look alone tells that
    // the technique is still to come.
    auto* symbol = info.Object().Get<RequirementSymbol>();
    if (!symbol) continue;
    symbol->SetMet(shown[i].isAvailable);
    symbol->SetLabelOverride(Lang::Tran("combiner-technique-later",
                                        {{"stars", std::to_string(shown[i].stars)}},
                                        "With [stars] stars"));
  }
}

void CombinerLabRankPanel::ShowButton() {
  const CombinerLabRankPresentation rank(*combiner_);
  const bool getMoreBots = rank.CanGetMoreBots();
  getMoreBots_->SetActive(getMoreBots);
  // Either the way to more bots or the requirements are visible. The requirements are filled in
  // even while hidden, so they are current once shown.
  combinerButtonRequirements_->Object().SetActive(!getMoreBots);
  combinerButtonRequirements_->SetRequirements(rank.CombineButtonRequirements(),
                                               {.resources = true, .builders = true});
  using enum MultiCostButton::ButtonUse;
  // The caption goes to the Regular button alone; during a running operation SetupCosts picks Skip
  // instead.
  combineButton_->GetButtonToUse(Regular)->SetText(rank.ButtonText());
  const std::optional<DateTime> finishAt = rank.TimerOperationFinishAt();
  combineButton_->SetupCosts(rank.ShowOperationCosts(), finishAt ? Skip : Regular);

  const std::string time = rank.PotentialTimeString();
  // An empty text means there is no time to announce, and the holder is hidden with it.
  timeRequired_->SetActive(!time.empty());
  timeRequiredLabel_->SetText(time);
  upgradeTitle_->SetText(rank.TimerTitleText());
  timer_->Show(finishAt);
}

void CombinerLabRankPanel::ButtonClick() {
  // Nothing happens on a tap that comes before Setup.
  if (combiner_) CombinerLabRankPresentation(*combiner_).ButtonClick();
}

REGISTER_COMPONENT(CombinerLabRankPanel);

}  // namespace vorn
