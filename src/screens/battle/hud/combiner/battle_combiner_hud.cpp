/*
 * Presents the fighting combiner and keeps its display up to date. Setup fills in name, stars,
 * portrait and technique buttons, and Follow ties the health bar to the entity through
 * subscriptions. From then on events set the bar's main value at once, while OnFrame lets the
 * secondary value sink after it and keeps the tooltip in step with the selected button. The trail
 * stands still until damagePauseTime_, which the attack subscription pushes forward.
 */
#include "screens/battle/hud/combiner/battle_combiner_hud.h"

#include <algorithm>
#include <utility>

#include "config/entities/combiners.h"
#include "config/entities/names.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/profile/player_env.h"
#include "model/profile/user_profile.h"
#include "records/config/combat.h"
#include "records/config/entity.h"
#include "screens/shared/portraits/load_portrait.h"
#include "screens/shared/portraits/troop_star_component.h"
#include "session/session.h"
#include "sim/combat/abilities/attack_data.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/entity/tile_entity.h"
#include "ui/bars/bar_symbol.h"
#include "ui/labels/populate_util.h"
#include "ui/stats/stat_descriptions.h"

namespace vorn {
namespace {

constexpr float kDamageDelaySeconds = 0.5f;
// The drain has a fixed speed, so a larger loss takes longer: 30% of the bar is gone 0.3 / 0.25 =
// 1.2 s after the pause ends.
constexpr float kDamageDrainPerSecond = 0.25f;  // of the whole bar

}  // namespace

void BattleCombinerHud::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("buttons", buttons_);
  settings.Require("healthBar", healthBar_);
  settings.Add("combinerName", combinerName_);
  settings.Add("stars", stars_);
  settings.Add("portrait", portrait_);
  settings.Add("tooltip", tooltip_);
  settings.Add("techniqueName", techniqueName_);
  settings.Add("techniqueDescription", techniqueDescription_);
  settings.Add("techniqueCooldown", techniqueCooldown_);
}

void BattleCombinerHud::Setup(TileEntity& combiner) {
  level_ = combiner.TemplateAsCombiner();
  if (!level_) return;
  Follow(combiner);
  PopulateUtil::Populate(combinerName_, GetName(GetQueryEnv(User()), level_));
  if (stars_) stars_->SetStars(level_->stars);
  const config::CombinerIdentity* identity = level_->combiner();
  // A picture made for this HUD takes precedence; otherwise the portrait comes from the identity.
  const config::MavelAsset* ownPicture = identity ? identity->battleHUDSprite() : nullptr;
  LoadPortraitInto(portrait_, ownPicture ? PortraitOf(ownPicture) : PortraitOf(identity));
  SetupButtons();
  // Clears what an earlier combiner's technique may have left open, and resets explained_ so that
  // OnFrame compares against nothing shown.
  ShowTooltip(nullptr);
}

void BattleCombinerHud::Follow(TileEntity& combiner) {
  combiner_ = &combiner;
  // It has no health until it joins the world.
  healthBar_->SetValue(combiner.Status().Alive() ? combiner.Status().HealthRatio() : 1);
  // The trail starts level with the health, so damage from before this moment isn't shown as new.
  healthBar_->SetSecondaryValue(healthBar_->Value());

  // Setup may run again for another combiner; without this the former one would go on moving the
  // bar.
  onCombiner_.clear();
  onCombiner_.push_back(combiner.Status().healthChanged.Subscribe(
      [this](EntityStatus& status) { healthBar_->SetValue(status.HealthRatio()); }));
  onCombiner_.push_back(
      combiner.Owner().ownedEntityReceivedAttack.Subscribe([this](const AttackData& attack) {
        if (attack.attacker == combiner_) return;
        damagePauseTime_ = SceneClock().Time() + kDamageDelaySeconds;
      }));
  // The entity must not be pointed to once its world ends. The bar keeps its last values.
  onCombiner_.push_back(combiner.World().ending.Subscribe([this] { combiner_ = nullptr; }));
}

void BattleCombinerHud::SetupButtons() {
  const config::CombinerStarLevelTemplate* starLevel = GetStarLevelTemplate(level_);
  // Buttons and techniques are paired by index. With three buttons and two techniques the third
  // button is hidden, as is one whose entry is null, and techniques beyond the last button are not
  // shown.
  for (size_t index = 0; index < buttons_.size(); ++index) {
    const bool listed = starLevel && index < starLevel->techniques().size();
    const config::TechniqueTemplate* technique = listed ? starLevel->techniques()[index] : nullptr;
    buttons_[index]->Object().SetActive(technique != nullptr);
    if (technique) buttons_[index]->SetCombiner(*level_, *technique);
  }
}

void BattleCombinerHud::SetSelection(const BattleDeployButton* button) {
  // A button that isn't among these matches none of them, so passing it deselects all.
  for (DeployTechniqueButton* own : buttons_) own->SetSelection(own == button);
}

void BattleCombinerHud::OnFrame() {
  const auto selected = std::ranges::find_if(buttons_, [](auto& own) { return own->Selected(); });
  const auto* technique = selected == buttons_.end() ? nullptr : (*selected)->Technique();
  // Compared with what is already explained, so the texts are translated again only when the
  // selection changes.
  if (technique != explained_) ShowTooltip(technique);

  const bool drains = SceneClock().Time() > damagePauseTime_;
  const float drained = drains ? kDamageDrainPerSecond * SceneClock().DeltaTime() : 0;
  // The trail never sinks below the health, and healing pulls it up at once. With health at 0.6
  // and the trail at 0.9, a frame of 0.1 s takes off 0.025 and leaves 0.875; with health at 0.95
  // it jumps to 0.95.
  const float trail = std::max(healthBar_->Value(), healthBar_->SecondaryValue() - drained);
  if (trail != healthBar_->SecondaryValue()) healthBar_->SetSecondaryValue(trail);
}

void BattleCombinerHud::ShowTooltip(const config::TechniqueTemplate* technique) {
  explained_ = technique;
  SceneObjectUtils::SetActiveIfExists(tooltip_, technique != nullptr);
  if (!technique) return;
  PopulateUtil::Tran(techniqueName_, technique->name);
  PopulateUtil::Populate(techniqueDescription_,
                         TranslateDescriptionForCombiner(*technique, level_));
  PopulateUtil::Populate(techniqueCooldown_, AddCommasToNumber(technique->cooldownSeconds));
}

REGISTER_COMPONENT(BattleCombinerHud);

}  // namespace vorn
