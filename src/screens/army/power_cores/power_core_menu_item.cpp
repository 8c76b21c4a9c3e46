/*
 * Fills one slot for a power core in one of three states: a core, a level still to be reached, or
 * nothing. Populate picks the state, stores what HideButtons reads later, and hands a core to
 * SetUpDetails, which ends in ShowPicture. There either a 3D model or a flat picture is chosen,
 * and the model's entrance waits until it has loaded. When the time of a limited core runs out,
 * Populate runs once more without it.
 */
#include "screens/army/power_cores/power_core_menu_item.h"

#include <algorithm>
#include <string>

#include "config/game_data.h"
#include "content/loading/resource_loader.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/component_class.h"
#include "engine/templates/object_template.h"
#include "engine/templates/settings.h"
#include "engine/widgets/sprites/sprite.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/army/power_cores/power_core.h"
#include "model/army/power_cores/power_core_rules.h"
#include "screens/army/power_cores/power_core_2d.h"
#include "screens/shared/portraits/qv_ui_camera_widget.h"
#include "screens/shared/showcase/power_core_3d_object.h"
#include "session/session.h"
#include "ui/counters/limited_time_banner.h"
#include "ui/labels/populate_util.h"
#include "ui/stats/stat_descriptions.h"
#include "ui/symbols/max_level_label.h"

namespace vorn {
namespace {

constexpr float kAppearDelaySeconds = 0.1f, kAppearSeconds = 0.6f;

// An effect that comes for a model that is no longer shown is dropped.
void SpawnEffectOn(Handle<SceneObject> model, const config::PowerCoreTemplate& core) {
  // The core's own colours name the effect first, then the default of the category config; with
  // neither, nothing is loaded.
  std::string effectId = core.colourTemplate() ? core.colourTemplate()->spawnFX_id : "";
  const auto& categories = Data().powerCoreCategoryConfig;
  if (effectId.empty() && categories) effectId = categories->defaultSpawnVFX_id;
  if (effectId.empty()) return;
  // The load may end after the model has gone, so the callback holds a handle that it can test,
  // and no plain pointer.
  Service<ResourceLoader>().LoadAsync(effectId, [model](Asset* asset) {
    const auto* effect = dynamic_cast<ObjectTemplate*>(asset);
    if (effect && model) effect->Instantiate(model).SetLayerOfSubtree(model->layer);
  });
}

}  // namespace

using SceneObjectUtils::SetActiveIfExists;

void PowerCoreMenuItem::Populate(const PowerCore* core, bool canChangeCore,
                                 int32_t unlocksAtLevel) {
  // One that has expired is as good as none.
  if (core && (!core->Template() || core->HasLimitedTimeExpired(Online().Context())))
    core = nullptr;
  // These three outlive the call: HideButtons and the expiry callback read them again.
  hasCore_ = core != nullptr;
  canChangeCore_ = canChangeCore;
  unlocksAtLevel_ = unlocksAtLevel;

  // With no core and a level of 12 the slot foreshadows; with 0 or the default of -1 it counts as
  // open and empty.
  const bool foreshadows = !core && unlocksAtLevel > 0;
  SetActiveIfExists(equipped_, hasCore_);
  SetActiveIfExists(unequipped_, !core && !foreshadows);
  SetActiveIfExists(foreshadowing_, foreshadows);
  // Comes after the three fields, from which it works out the buttons. It also undoes an earlier
  // HideButtons(true).
  HideButtons(false);

  if (core) {
    SetUpDetails(*core);
  } else if (foreshadows) {
    PopulateUtil::Populate(
        foreshadowingLabel_,
        Lang::Tran("powercore-unlocks", {{"level", std::to_string(unlocksAtLevel)}},
                   "Power Core unlocks at level [level]"));
  } else if (canChangeCore) {
    PopulateUtil::Tran(emptyCoreTitleLabel_, "powercore-install-powercore", "Install Power Core");
  } else {
    PopulateUtil::Tran(emptyCoreTitleLabel_, "powercore-no-powercore-equipped", "No Power Core");
  }
  // ShowPicture does not run without a core, so the model widget has to be emptied here.
  if (!core && coreModel_) coreModel_->Show({});

  if (!limitedTime_) return;
  // Hidden first, for a slot that is filled again without a core returns on the next line and
  // would keep the old banner.
  limitedTime_->Hide();
  if (!core) return;
  // Subscribed before the timer is set, so that no end can slip by. The callback passes null and
  // the stored values, and so needs no core.
  onExpired_ = limitedTime_->finished.Subscribe(
      [this] { Populate(nullptr, canChangeCore_, unlocksAtLevel_); });
  limitedTime_->SetTimerIfRequired(core);
}

// The core must have a template; Populate has already turned one without it into null.
void PowerCoreMenuItem::SetUpDetails(const PowerCore& core) {
  const config::PowerCoreTemplate& kind = *core.Template();
  PopulateUtil::Tran(nameLabel_, kind.name);
  PopulateUtil::Populate(descriptionLabel_, kind.locked
                                                ? Lang::Tran(kind.lockedDescription)
                                                : TranslateDescription(&kind, core.CurrentLevel()));
  if (coreLevelLabel_) {
    coreLevelLabel_->SetMax(core.MaxLevel());
    coreLevelLabel_->SetLevel(core.LevelTO().powerCoreLevel);
  }
  ShowPicture(core);

  const config::MavelAsset* classIcon = GetClassIcon(Data(), core);
  PopulateUtil::Activate(classIcon_, classIcon ? classIcon->id : "");
  const auto& categories = Data().powerCoreCategoryConfig;
  PopulateUtil::Activate(buildingIcon_, categories && core.IsEquippedToBuilding()
                                            ? categories->assignedBuildingIcon_id
                                            : "");

  // The tier is capped at the last background: with 4 of them, tier 6 gives min(6, 3) = 3. An
  // empty list skips the loop, so the cap of -1 is never used.
  const auto count = static_cast<int32_t>(rarityBackgrounds_.size());
  for (int32_t tier = 0; tier < count; ++tier) {
    SetActiveIfExists(rarityBackgrounds_[tier], tier == std::min(kind.powerCoreTier, count - 1));
  }
}

// The model takes the picture's place only if this slot has a model widget and the kind has a 3D
// prefab; otherwise the flat picture shows.
void PowerCoreMenuItem::ShowPicture(const PowerCore& core) {
  const config::PowerCoreTemplate* kind = core.Template();
  const bool showsModel = coreModel_ && kind->prefab3D();
  SetActiveIfExists(corePicture_, !showsModel);
  if (corePicture_ && !showsModel) corePicture_->SetUpFromPowerCore(kind);
  if (!coreModel_) return;

  const bool isAvailable = IsPowerCoreAvailable(Online().Context(), core);
  // Subscribed before Show, so that a model that comes at once is not missed. The core may be gone
  // when it comes, so only its template and its availability are captured.
  onModelShown_ = coreModel_->modelShown.Subscribe([this, kind, isAvailable](SceneObject& model) {
    onCoreShown_();
    auto* object = model.Get<PowerCore3DObject>();
    if (object && kind->locked) object->Locked(true);
    // A core that is not available still reports its model and gets its lock, but neither the
    // entrance nor the effect.
    if (!isAvailable) return;
    if (object) object->DoAppearAnimation(kAppearDelaySeconds, kAppearSeconds);
    SpawnEffectOn(&model, *kind);
  });
  coreModel_->Show(ModelOf(kind), !isAvailable);
}

// At most one button shows: change with a core, install in an empty slot that is open. A slot that
// unlocks at level 12 offers neither.
void PowerCoreMenuItem::HideButtons(bool hide) {
  const bool offered = !hide && canChangeCore_;
  SetActiveIfExists(changeButton_, offered && hasCore_);
  SetActiveIfExists(installButton_, offered && !hasCore_ && unlocksAtLevel_ <= 0);
}

void PowerCoreMenuItem::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("equipped", equipped_);
  settings.Add("unequipped", unequipped_);
  settings.Add("foreshadowing", foreshadowing_);
  settings.Add("nameLabel", nameLabel_);
  settings.Add("descriptionLabel", descriptionLabel_);
  settings.Add("emptyCoreTitleLabel", emptyCoreTitleLabel_);
  settings.Add("foreshadowingLabel", foreshadowingLabel_);
  settings.Add("coreLevelLabel", coreLevelLabel_);
  settings.Add("classIcon", classIcon_);
  settings.Add("buildingIcon", buildingIcon_);
  settings.Add("corePicture", corePicture_);
  settings.Add("coreModel", coreModel_);
  settings.Add("rarityBackgrounds", rarityBackgrounds_);
  settings.Add("changeButton", changeButton_);
  settings.Add("installButton", installButton_);
  settings.Add("limitedTime", limitedTime_);
  settings.Add("onCoreShown", onCoreShown_);
}

REGISTER_COMPONENT(PowerCoreMenuItem);

}  // namespace vorn
