/*
 * Lets the player look through power cores, pick one and act on it, or switch to fusing others
 * into it. The state lives in choice_: taps and the fusion toggle change it, and the grid, the
 * panel, the title and the collection count are drawn from it. Events from the player's cores only
 * set flags, which OnFrame turns into one Refresh. Clicking the action button hands the choice to
 * AcceptOffer, whose results come back through those same events. The choice must be in place
 * before the first Refresh or frame, since both read it unchecked.
 */
#include "screens/army/power_cores/selector/power_core_selector_dialog.h"

#include <algorithm>
#include <utility>

#include "config/entities/entity_common.h"
#include "config/entities/troops.h"
#include "content/sound/sound.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/army/power_cores/power_core_rules.h"
#include "model/profile/faction_sounds.h"
#include "model/profile/player_faction.h"
#include "records/config/entity.h"
#include "records/config/ui.h"
#include "screens/army/power_cores/selector/power_core_offers.h"
#include "screens/army/power_cores/selector/power_core_panel.h"
#include "screens/shared/slides/tutorial_slide_dialog.h"
#include "session/session.h"
#include "ui/bars/bar_symbol.h"
#include "ui/dialogs/dialog_symbol.h"
#include "ui/labels/fading_note.h"
#include "ui/symbols/faction_specific_component.h"
#include "ui/tables/generic_selector_grid.h"

namespace vorn {

PowerCoreSelectorDialog* PowerCoreSelectorDialog::Show(const config::EntityTemplate& carrier,
                                                       int32_t buildingId) {
  return Show(PowerCoreChoice(User(), carrier, buildingId));
}

PowerCoreSelectorDialog* PowerCoreSelectorDialog::Show(const PowerCoreCategory& category) {
  return Show(PowerCoreChoice(User(), category));
}

PowerCoreSelectorDialog* PowerCoreSelectorDialog::Show(PowerCoreChoice choice) {
  auto* dialog =
      RootUI::LoadShowDialog<PowerCoreSelectorDialog>(&config::UIConfig::powerCoreSelectorDialog);
  if (!dialog) return nullptr;
  // Only a troop brings its own faction's look; for a building or a category the player's faction
  // decides.
  const auto* troop = veskel::As<config::TroopTemplate>(choice.CarrierTemplate());
  SetUpFactionVisuals(dialog->Object(),
                      troop ? GetTroopFaction(troop) : User().Faction().Faction());
  dialog->choice_.emplace(std::move(choice));
  dialog->Refresh();
  return dialog;
}

void PowerCoreSelectorDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("grid", grid_);
  settings.Add("tray", tray_);
  settings.Require("corePanel", corePanel_);
  settings.Require("fusionBanner", fusionBanner_);
  settings.Require("collectionHolder", collectionHolder_);
  settings.Require("collectionName", collectionName_);
  settings.Require("coreCount", coreCount_);
  settings.Require("collectionBar", collectionBar_);
  settings.Action("ToggleFusion", this, &PowerCoreSelectorDialog::ToggleFusion);
  settings.Action("ActionClicked", this, &PowerCoreSelectorDialog::ActionClicked);
  settings.Action("InfoClicked", this, &PowerCoreSelectorDialog::InfoClicked);
}

// ---- Keeping up with the player's cores. The news comes in the midst of a command ----

void PowerCoreSelectorDialog::OnCreated() {
  BaseDialog::OnCreated();
  // Setting a flag lets several events within one frame end in a single Refresh, and keeps the
  // grid from being rebuilt while the cores are still changing.
  const auto refreshSoon = [this](const auto&...) { coresDirty_ = true; };
  Listen(User().PowerCores().coresChanged, refreshSoon);
  Listen(User().PowerCores().assignedToTroop, refreshSoon);
  // This asks for no redraw by itself. The next Refresh reads the flag and leaves fusion mode.
  Listen(User().PowerCores().coreLevelChanged, [this](const auto&) { hasFused_ = true; });
}

// What was done in a dialog above it may have told nobody.
void PowerCoreSelectorDialog::OnEnabled() {
  BaseDialog::OnEnabled();
  User().PowerCores().RefreshPowerCoresTimeLimited();
  coresDirty_ = true;
}

void PowerCoreSelectorDialog::OnFrame() {
  BaseDialog::OnFrame();
  // The end of a wait is found by asking for the offer in each frame. isWaiting_ is tested first,
  // so the offer is worked out here only while the panel shows a wait.
  const bool hasRested = isWaiting_ && choice_->GetOffer().action != PowerCoreChoice::Action::kWait;
  // The exchange stands first so that the flag is cleared even when the wait has ended in the same
  // frame; one Refresh serves both.
  if (std::exchange(coresDirty_, false) || hasRested) Refresh();
}

void PowerCoreSelectorDialog::Refresh() {
  // Fusion is left before the choice updates, so that the title, the content and the cores below
  // all belong to the same mode.
  if (std::exchange(hasFused_, false) && choice_->IsFusing()) choice_->ToggleFusion();
  choice_->Update();
  if (Frame()) Frame()->SetTitle(Title());
  if (std::string content = Content(); DialogContext().content != content) {
    DialogContext().content = std::move(content);
    // The new content is stored in any case, but applied at once only while the dialog is open and
    // active in the scene.
    if (Object().IsActiveInHierarchy() && !IsClosed()) ApplyContext();
  }
  ShowCores();
  ShowCollection();
  ShowChoice();
}

// Only the core itself tells when a building gets or loses it.
void PowerCoreSelectorDialog::ShowChoice() {
  corePanel_->Show(*choice_);
  isWaiting_ = choice_->GetOffer().action == PowerCoreChoice::Action::kWait;
  // Assigning replaces the subscription to the core shown before; without a core an empty one
  // takes its place. The callback sets only the flag, because redrawing here would replace the
  // subscription while it is being called.
  onShownCore_ = choice_->Shown()
                     ? choice_->Shown()->changed.Subscribe([this] { coresDirty_ = true; })
                     : Subscription();
}

std::string PowerCoreSelectorDialog::Title() const {
  if (choice_->IsFusing()) return Lang::Tran("powercore-fusedialogtitle", "Fuse Power Cores");
  if (const config::EntityTemplate* carrier = choice_->CarrierTemplate()) {
    return Lang::Tran("powercore-dialogtitlerecipient",
                      {{"recipient", Lang::Tran(GetName(carrier))}}, "Power Cores - [recipient]");
  }
  // A choice without a carrier was opened for a category. With smallTitle its name stands alone;
  // otherwise a category named Tanks gives "Tanks Power Cores" in the default text.
  const std::string category = choice_->Category()->TranslatedName();
  const config::PowerCoreCategoryTypesTemplate* type = choice_->Category()->Type();
  return type && type->smallTitle ? category
                                  : Lang::Tran("powercore-categorydialogtitle",
                                               {{"category", category}}, "[category] Power Cores");
}

// What scripts call it.
std::string PowerCoreSelectorDialog::Content() const {
  if (choice_->IsFusing()) return std::string(POWER_CORE_FUSION_CONTEXT);
  if (choice_->Category()) return choice_->Category()->record.name;
  return std::string(choice_->IsForTroops() ? POWER_CORE_TROOP_CONTEXT
                                            : POWER_CORE_BUILDING_CONTEXT);
}

void PowerCoreSelectorDialog::ShowCores() {
  PowerCoreList cores = choice_->Offered();
  std::vector<std::string> ids;
  std::ranges::transform(cores, std::back_inserter(ids),
                         [](const auto& core) { return core->Id(); });
  // The exchange stores the new ids and gives back the old. The same cores in the same order need
  // only a refresh of their cells, with no scrolling. An empty list always goes on to Populate,
  // because shownIds_ starts out empty and the first showing would otherwise pass for unchanged.
  if (std::exchange(shownIds_, ids) == ids && !ids.empty()) return grid_->Refresh();
  // A tray with 8 children shows for 1 to 8 cores, and hides for none or for 9.
  if (tray_) tray_->SetActive(!ids.empty() && ids.size() <= tray_->Children().size());
  grid_->Populate(
      std::move(cores),
      [this](PowerCoreGridItem& cell, const std::shared_ptr<PowerCore>& core) {
        cell.Populate(core, choice_->LookOf(*core));
      },
      [this](PowerCoreGridItem&, const std::shared_ptr<PowerCore>& core) { Tap(core); });
  // If no core is shown, or the shown one is not in the grid, the position is the end and the grid
  // is not scrolled.
  const auto shown = choice_->Shown() ? std::ranges::find(ids, choice_->Shown()->Id()) : ids.end();
  if (shown != ids.end()) grid_->ScrollToItem(static_cast<int32_t>(shown - ids.begin()), 0);
}

void PowerCoreSelectorDialog::ShowCollection() {
  const PowerCoreCategory* category = choice_->Category();
  // Fusing hides the count, and so does a choice for a carrier without a category, or a category
  // whose type is no collection.
  const bool isShown =
      !choice_->IsFusing() && category && category->Type() && category->Type()->collection;
  collectionHolder_->SetActive(isShown);
  if (!isShown) return;
  const auto owned = static_cast<int32_t>(category->cores.size());
  // With 3 cores owned out of 12, the label reads "3/12" and the bar gets the same two numbers.
  const int32_t total = User().PowerCores().GetTotalPowerCores(*category);
  collectionName_->SetText(Lang::Tran("powercore-cat-collected-title",
                                      {{"category", category->TranslatedName()}},
                                      "[category] collected"));
  coreCount_->SetText(
      Lang::Tran("power-cores-collected-small",
                 {{"coreCount", std::to_string(owned)}, {"totalCoreCount", std::to_string(total)}},
                 "[coreCount]/[totalCoreCount]"));
  collectionBar_->SetValue(static_cast<float>(owned), static_cast<float>(total));
}

// ---- What the player does ----

void PowerCoreSelectorDialog::Tap(const std::shared_ptr<PowerCore>& core) {
  // A refused tap is answered by the banner alone, with no sound and no redraw.
  if (!choice_->Tap(core)) {
    return fusionBanner_->Show(
        Lang::Tran("powercore-fusion-enough", "These are enough for the highest level."));
  }
  Service<Sound>().PostEvent(choice_->IsFusing() ? "fuse_core_select" : "power_core_select");
  // A tap changes how cells look, not which cores are listed, so the full Refresh with its title
  // and collection is not needed.
  grid_->Refresh();
  ShowChoice();
}

void PowerCoreSelectorDialog::CloseFromEscKey() {
  choice_->IsFusing() ? ToggleFusion() : BaseDialog::CloseFromEscKey();
}

void PowerCoreSelectorDialog::ToggleFusion() {
  // The mode is switched first because Offered() is to be asked as it stands while fusing. If that
  // holds nothing but the shown core itself, the mode is switched back before anything is drawn or
  // played.
  choice_->ToggleFusion();
  const auto isOther = [&](const auto& core) { return core->Id() != choice_->Shown()->Id(); };
  if (choice_->IsFusing() && std::ranges::none_of(choice_->Offered(), isOther)) {
    choice_->ToggleFusion();
    return fusionBanner_->Show(Lang::Tran("powercore-fusion-nothing"));
  }
  Service<Sound>().PostEvent(choice_->IsFusing() ? "fuse_mode_enable" : "fuse_mode_disabled");
  if (choice_->IsFusing()) {
    PostSoundEvent(Online().Context(), "activated", /*voice=*/true);
    fusionBanner_->Show(Lang::Tran("powercore-fusion-choose", "Choose the cores to fuse into it."));
  }
  Refresh();
}

// A core that burned down out of sight may still be picked, and then the offer is about to change.
void PowerCoreSelectorDialog::ActionClicked() {
  User().PowerCores().RefreshPowerCoresTimeLimited();
  // A change found by the refresh above reaches the listeners, which set coresDirty_. The click is
  // then dropped, and the next frame draws the new offer for the player to decide again.
  if (!coresDirty_) AcceptOffer(*choice_);
}

void PowerCoreSelectorDialog::InfoClicked() {
  TutorialSlideDialog::ShowDialog("powercores");
}

REGISTER_COMPONENT(PowerCoreSelectorDialog);

}  // namespace vorn
