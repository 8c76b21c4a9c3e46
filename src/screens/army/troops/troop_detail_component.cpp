/*
 * Shows on a card how the user's troop of one upgrade line stands: status text, rooster value,
 * technique, portrait and progress towards the next level. Setup stores the line, and Refresh
 * reads the troop anew from the user's troops and rewrites the card. The two troop signals bound
 * in OnCreated lead to the same Refresh, so the card keeps up without its owner calling Setup
 * again.
 */
#include "screens/army/troops/troop_detail_component.h"

#include "config/entities/levels.h"
#include "config/entities/techniques.h"
#include "config/entities/troop_progress.h"
#include "config/game_data.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/controls/progress_bar.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/army/troops/player_troops.h"
#include "model/army/troops/troop_state.h"
#include "records/config/entity.h"
#include "records/net/model.h"
#include "screens/army/troops/troop_xp_gain.h"
#include "screens/shared/portraits/portrait_panel_symbol.h"
#include "session/session.h"
#include "ui/labels/populate_util.h"
#include "ui/symbols/rooster_symbol.h"

namespace vorn {
namespace {

// The first that holds says most.
std::string DescribeState(TroopState state) {
  struct Status {
    TroopState state;
    const char *key, *fallback;
  };
  // The order is the priority, as a state can hold several flags at once. A troop with IsOnDefense
  // and Maximum both set reads "On Defense", because that entry is met before "MAX"; moving an
  // entry changes which text wins.
  static constexpr Status kAll[] = {
      {TroopState::MissingInAction, "zarnite-availability-missing", "MIA"},
      {TroopState::StasisLocked, "zarnite-availability-locked", "Stasis Locked"},
      {TroopState::IsOnDefense, "zarnite-availability-ondefense", "On Defense"},
      {TroopState::IsOnDispatch, "zarnite-availability-ondispatch", "On Mission"},
      {TroopState::Maximum, "troopxp-max", "MAX"},
      {TroopState::StageUpgradeAvailable, "troopxp-needsstageupgrade", "NEED STAGE UPGRADE"},
      {TroopState::Upgradeable, "troopxp-needsupgrade", "NEED UPGRADE"},
      {TroopState::Unlocked, "zarnite-availability-ready", "Ready"},
  };
  for (const Status& status : kAll) {
    if (HasState(state, status.state)) return Lang::Tran(status.key, status.fallback);
  }
  // With none of the listed flags set, the text is empty.
  return {};
}

}  // namespace

void TroopDetailComponent::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("portrait", portrait_);
  settings.Add("technique", technique_);
  settings.Add("statusLabel", statusLabel_);
  settings.Add("progressBar", progressBar_);
  settings.Add("rooster", rooster_);
  settings.Add("xpGain", xpGain_);
}

void TroopDetailComponent::OnCreated() {
  // The signals' arguments are dropped, since Refresh looks everything up again. A signal may come
  // before Setup, which is why Refresh returns while there is no line.
  const auto refresh = [this](const auto&...) { Refresh(); };
  Listen(User().Troops().troopsChanged, refresh);
  Listen(User().Troops().sparkAdded, refresh);
}

void TroopDetailComponent::Setup(const config::TroopUpgradePath& line) {
  // Only the address is kept, so the line's record must outlive this component or be replaced by
  // another Setup.
  line_ = &line;
  Refresh();
}

void TroopDetailComponent::Refresh() {
  if (!line_) return;
  const OwnedTroop owned = User().Troops().GetTroopLevelByUpgradePathId(line_->id);
  const bool isLocked = IsLocked(Data(), owned.get());
  PopulateUtil::Activate(statusLabel_,
                         DescribeState(GetTroopState(Online().Context(), owned.get())));
  if (rooster_) rooster_->Refresh(GetRoosterValue(Online().Context(), line_));
  SceneObjectUtils::SetActiveIfExists(progressBar_, !isLocked);

  const config::TroopTemplate* troop = User().Troops().GetShownLevel(*line_);
  // The technique is shown only for a troop the user owns, and its level comes from the owned
  // record, not from the template.
  const config::TechniqueTemplate* technique = owned ? GetTechnique(troop, 0) : nullptr;
  SceneObjectUtils::SetActiveIfExists(technique_, technique != nullptr);
  if (technique_ && technique) technique_->SetTemplate(*technique, *troop, owned->techniqueLevel);
  if (owned && troop) {
    portrait_->SetTemplate(*troop);
  } else {
    // For a troop not owned only the title is set here, to the unknown name; no template is given
    // to the portrait.
    portrait_->SetTitle(Lang::Tran("zarnite-unknown-name", "???"));
  }

  const config::TroopTemplate* next = GetNextLevel(Data(), troop);
  // The locked case must leave before the lines below, which read owned without a check of their
  // own.
  if (!progressBar_ || isLocked) return;
  // Without a next level needed is 0, so the bar is full and nothing is divided by zero. Otherwise
  // 30 of 120 gives 0.25, and 150 of 120 gives 1.
  const int32_t needed = next ? next->xpRequired : 0;
  progressBar_->SetValue(owned->xp < needed ? static_cast<float>(owned->xp) / needed : 1);
}

REGISTER_COMPONENT(TroopDetailComponent);

}  // namespace vorn
