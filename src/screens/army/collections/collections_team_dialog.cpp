/*
 * Shows one team of the collection, one number of stars at a time, as cards with a progress bar
 * and as troops on a 3D stage. Show picks the team and the first number of stars; ShowStars fills
 * the figures and cards, and ShowPads fills the stage from the same troop list, so a card and a
 * pad with the same index stand for the same troop. The stage arrives separately, hence ShowPads
 * runs after a change of stars and again once the stage is there. In each late frame the cards are
 * lined up with their pads.
 */
#include "screens/army/collections/collections_team_dialog.h"

#include <algorithm>

#include "config/game_data.h"
#include "engine/templates/object_template.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/collections/lists.h"
#include "foundation/text/lang.h"
#include "model/collections/collection_rules.h"
#include "model/collections/player_collections.h"
#include "records/config/meta.h"
#include "records/config/ui.h"
#include "screens/army/troops/page/troop_locked_dialog.h"
#include "screens/shared/portraits/portrait_panel_symbol.h"
#include "screens/shared/portraits/troop_star_component.h"
#include "screens/shared/showcase/troop_3d_container.h"
#include "screens/shared/showcase/troop_select_view.h"
#include "screens/shared/showcase/troop_selector_vfx_switcher.h"
#include "session/session.h"
#include "ui/bars/bar_symbol.h"
#include "ui/symbols/content_filler.h"
#include "view/travel/scene_transitions.h"

namespace vorn {
namespace {

void TellWhereToFind(const config::TroopTemplate& troop) {
  TroopLockedDialog::Show(troop, TroopLockedDialog::Reason::kMissingInAction);
}

}  // namespace

// ---- CollectionsTeamPlace ----

void CollectionsTeamPlace::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("troop", troop_);
  settings.Require("missing", missing_);
  settings.Action("Tapped", this, &CollectionsTeamPlace::Tapped);
}

// Keeps the address of the template for later taps, so the template has to outlive the card.
void CollectionsTeamPlace::Setup(const config::TroopTemplate& troop, bool isMissing) {
  shown_ = &troop;
  isMissing_ = isMissing;
  troop_->SetTemplate(troop);
  missing_->SetActive(isMissing);
}

void CollectionsTeamPlace::Tapped() {
  // shown_ is null before Setup, but isMissing_ is false then too, so an early tap never reaches
  // the dereference.
  if (isMissing_) TellWhereToFind(*shown_);
}

// ---- CollectionsTeamDialog ----

void CollectionsTeamDialog::Show(const config::TroopGroup& group) {
  // The group is matched by its id among those of the player's collection rules. If it isn't
  // there, no dialog is opened at all.
  const auto* row = Find(CollectionRules(User()).Template().troopGroup,
                         [&](const auto& each) { return each.troopGroup_id == group.id; });
  auto* dialog =
      row ? RootUI::LoadShowDialog<CollectionsTeamDialog>(&config::UIConfig::collectionsTeamDialog)
          : nullptr;
  if (!dialog) return;
  // HasStars and ShowStars dereference team_, so it has to be filled before either is called.
  dialog->team_.emplace(User(), *row);
  dialog->title_->SetText(dialog->team_->TranslatedName());

  // The stars that the config wants first, or the nearest that the team has.
  const int32_t wanted = User().Collections().GetShuttleDefaultStarLevel();
  // 0 stands for "none picked yet", so the first entry is taken whatever its distance.
  int32_t stars = 0;
  for (const auto& [has, shuttle] : dialog->team_->Shuttles()) {
    // With 5 wanted and 3, 4 and 7 on offer, 3 is taken first, 4 replaces it (distance 1 against
    // 2), and 7 doesn't (2 against 1). On a tie the one met first stays.
    if (stars == 0 || std::abs(has - wanted) < std::abs(stars - wanted)) stars = has;
  }
  dialog->ShowStars(stars);
  // ShowStars above has already tried to fill the pads, but without a stage that does nothing; the
  // callback does it when the stage is ready.
  Scenes().Start(BattleSetupTroopSelectView::Show(&config::UIConfig::TroopSelectViewPrefab, dialog,
                                                  [dialog] { dialog->ShowPads(); }));
}

void CollectionsTeamDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("title", title_);
  settings.Require("rating", rating_);
  settings.Require("hint", hint_);
  settings.Require("troopGroupCollected", troopGroupCollected_);
  settings.Require("progressBar", progressBar_);
  settings.Require("leftButton", leftButton_);
  settings.Require("rightButton", rightButton_);
  settings.Require("places", places_);
  settings.Require("placeTemplate", placeTemplate_);
  settings.Action("StageTapped", this, &CollectionsTeamDialog::StageTapped);
  settings.Action("NextClicked", this, &CollectionsTeamDialog::NextClicked);
  settings.Action("PreviousClicked", this, &CollectionsTeamDialog::PreviousClicked);
}

bool CollectionsTeamDialog::HasStars(int32_t stars) const {
  return team_->Shuttles().contains(stars);
}

void CollectionsTeamDialog::ShowStars(int32_t stars) {
  // A number the team lacks changes nothing, stars_ included. That also covers a team with no
  // shuttles, for which Show passes 0.
  if (!HasStars(stars)) return;
  stars_ = stars;
  const TroopList troops = team_->Shuttles().at(stars).TroopTemplates();
  const auto owned = std::ranges::count_if(
      troops, [this](const auto* troop) { return !team_->IsTroopUnavailable(troop); });
  rating_->SetStars(stars);
  // With five troops of which two are unavailable this is 3 of 5: the bar gets 3 and 5, and the
  // hint is shown. At 5 of 5 the hint goes.
  const CollectionStat collected{.current = static_cast<int32_t>(owned),
                                 .max = static_cast<int32_t>(troops.size())};
  troopGroupCollected_->SetText(collected.FormattedString());
  hint_->SetActive(collected.current < collected.max);
  progressBar_->SetValue(static_cast<float>(owned), static_cast<float>(troops.size()));
  // The arrows move by exactly one star, so each is shown only if the team has that neighbouring
  // number.
  leftButton_->SetActive(HasStars(stars - 1));
  rightButton_->SetActive(HasStars(stars + 1));
  ContentFiller::ContentFill(*places_, *placeTemplate_, cards_, troops,
                             [this](CollectionsTeamPlace& card, const auto* troop) {
                               card.Setup(*troop, team_->IsTroopUnavailable(troop));
                             });
  ShowPads();
}

void CollectionsTeamDialog::ShowPads() {
  auto* stage = BattleSetupTroopSelectView::Instance();
  if (!stage || !HasStars(stars_)) return;  // a team may have nobody yet
  const TroopList troops = team_->Shuttles().at(stars_).TroopTemplates();
  stage->ClearSelectedCamera();
  // The stage is told the number of troops before it is asked for its active containers below.
  stage->SetUp(static_cast<int32_t>(troops.size()));
  size_t place = 0;
  for (Troop3DContainer* pad : stage->GetActiveTroopContainers()) {
    // Pads take the troops in list order, which is what lets OnLateFrame pair them with cards by
    // index. The index isn't checked, so there must be no more active pads than troops.
    const config::TroopTemplate* troop = troops[place++];
    const bool isMissing = team_->IsTroopUnavailable(troop);
    pad->SetupTroop(troop, {.locked = isMissing, .lowDetail = true});
    // Pads may have served another number of stars before. Without this reset, a tap on a troop
    // the player has could still open the dialog for a missing one.
    pad->tapIntercept = {};
    if (isMissing) pad->tapIntercept = [troop] { TellWhereToFind(*troop); };
    if (auto* lights = pad->Object().Get<TroopSelectorVfxSwitcher>())
      lights->Setup(troop, isMissing);
  }
}

// Who is there changes his form.
void CollectionsTeamDialog::StageTapped() {
  if (auto* stage = BattleSetupTroopSelectView::Instance()) stage->HandleTap();
}

void CollectionsTeamDialog::OnLateFrame() {
  auto* stage = BattleSetupTroopSelectView::Instance();
  if (!stage) return;
  const std::vector<Troop3DContainer*> pads = stage->GetActiveTroopContainers();
  std::vector<std::pair<SceneObject*, const Troop3DContainer*>> places;
  // With five cards and three pads, cards 0 to 2 are shown and placed, and cards 3 and 4 are
  // hidden. This is decided anew every frame, so cards come back when the pads do.
  for (size_t i = 0; i < cards_.size(); ++i) {
    const bool hasPad = i < pads.size();  // the stage has room for so many
    cards_[i]->Object().SetActive(hasPad);
    if (hasPad) places.emplace_back(&cards_[i]->Object(), pads[i]);
  }
  stage->PutBelow(places);
}

REGISTER_COMPONENT(CollectionsTeamPlace);
REGISTER_COMPONENT(CollectionsTeamDialog);

}  // namespace vorn
