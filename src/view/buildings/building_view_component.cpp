/*
 * Ties a building's model to its entity. OnCreated collects the looks among the children, and
 * OnInit builds a Binding with the parts that show construction, damage and, at home, repair and
 * upgrades. Updates, the kill and the release are passed on to that Binding, and do nothing
 * without one. One look is active at a time: the entity's variant chooses it, while concealment
 * and the wait for a battle decide whether it can be seen.
 */
#include "view/buildings/building_view_component.h"

#include <optional>

#include "config/entities/factions.h"
#include "content/loading/load_into.h"
#include "engine/particles/particles.h"
#include "engine/templates/settings.h"
#include "foundation/text/letter_case.h"
#include "records/config/entity.h"
#include "records/config/view.h"
#include "sim/battle/battle_director.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/tile_entity.h"
#include "view/buildings/building_view_utils.h"
#include "view/buildings/level_model.h"
#include "view/buildings/life/building_damage.h"
#include "view/buildings/life/building_repair.h"
#include "view/buildings/life/building_site.h"
#include "view/buildings/life/upgrade_indicator.h"
#include "view/effects/mesh_baker.h"

namespace vorn {

REGISTER_COMPONENT(BuildingViewComponent);

// What it shows of one building. Each takes down its own when it ends.
struct BuildingViewComponent::Binding {
  Binding(TileEntity& entity, SceneObject& model) : site(entity, model), damage(entity, model) {
    // Repair and upgrade indicator are made together or not at all, so OnUpdate tests the first
    // and uses both.
    if (!IsAtHome(entity.World())) return;
    repair.emplace(entity, model);
    upgradeIndicator.emplace(entity, model);
  }

  BuildingSite site;
  BuildingDamage damage;
  std::optional<BuildingRepair> repair;  // these two at home
  std::optional<UpgradeIndicator> upgradeIndicator;
  Handle<SceneObject> baseplate;
};

BuildingViewComponent::BuildingViewComponent() = default;
// Defined here because destroying binding_ needs the complete Binding, which this source file
// defines.
BuildingViewComponent::~BuildingViewComponent() = default;

void BuildingViewComponent::Declare(Settings& settings) {
  ViewComponent::Declare(settings);
  settings.Add("level", level_);
  settings.Action("PrepareForPortrait", this, &BuildingViewComponent::PrepareForPortrait);
  settings.Action("PrepareFor3DPortrait", this, &BuildingViewComponent::PrepareForPortrait);
}

void BuildingViewComponent::OnCreated() {
  // Looks that are switched off have to be found too, or their variants could not be shown later.
  const auto found = Object().GetAllInChildren<BuildingSubViewComponent>(Inactive::kInclude);
  subViews_.assign(found.begin(), found.end());
  // From here on there is at least one look, so front() and activeSubView_ can be used without a
  // test.
  if (subViews_.empty()) subViews_.emplace_back(&Object().Add<BuildingSubViewComponent>());
  activeSubView_ = subViews_.front();
  LevelModel::ShowLevel(Object(), level_);
}

// ---- A binding ----

void BuildingViewComponent::OnInit() {
  TileEntity& entity = Entity();
  // Leaves binding_ null, which is what the later callbacks test for.
  if (!entity.Building()) return;
  Object().name = entity.TemplateAsBuilding()->id;
  LevelModel::ShowLevel(Object(), entity.Template().level);
  Stand();
  binding_ = std::make_unique<Binding>(entity, Object());
  PlaceBaseplate();
  BatchingUtils::TakeParticleSystemsToForeground(Object());

  // Hidden looks are bound as well, so they follow hits and storage and are up to date when a
  // variant brings them up. This precedes RefreshSubView, because PlayAnimation asks the bound
  // entity whether it is under construction.
  for (BuildingSubViewComponent* subView : subViews_) subView->Bind(&entity);
  RefreshSubView();
  ListenWhileBound(entity.onVariantChanged, [this](auto) { RefreshSubView(); });
  ListenWhileBound(entity.World().pauseChanged,
                   [this](bool paused) { activeSubView_->Pause(paused); });
  ListenWhileBound(entity.Position().moved,
                   [this](EntityPosition&) { Object().SetPosition(Entity().ViewPosition()); });
  FollowBattleStart();
}

void BuildingViewComponent::Stand() {
  const TileEntity& entity = Entity();
  const auto factor = static_cast<int64_t>(entity.TemplateAsBuilding()->randomRotationFactor);
  // Evaluated from left to right: a factor of 90 and a random number of 7 give 90 * 7 = 630, and
  // 630 % 360 = 270 degrees. The first remainder keeps the product small without changing the
  // angle, and a factor of 0 leaves the building unturned.
  const int64_t degrees = factor % 360 * entity.GetSingleDeterministicRandomNumberForView() % 360;
  Object().SetPosition(entity.ViewPosition());
  Object().SetLocalRotation(Euler(0, static_cast<float>(degrees), 0));
  Object().SetLocalScale(Vector3{1, 1, 1} * BuildingViewScale(entity));
}

void BuildingViewComponent::PlaceBaseplate() {
  constexpr Vector3 kAboveGround{0, 0.01f, 0};
  const TileWorld& world = Entity().World();
  const config::BuildingBaseplate* plate = Entity().TemplateAsBuilding()->baseplate();
  if (!plate || !world.Tunables().Display_BuildingBasePlates) return;
  // Without an asset for this environment and faction there is no plate, and its handle stays
  // empty.
  if (const config::MavelAsset* asset = Resolve(world.Settings().env, plate->baseplateFactionPrefab,
                                                Entity().Owner().Faction())) {
    binding_->baseplate = LoadInto(&Object(), asset, kAboveGround);
  }
}

void BuildingViewComponent::OnUpdate() {
  if (!binding_) return;
  for (BuildingSubViewComponent* subView : subViews_) {
    if (subView->IsEnabled()) subView->OnUpdate();
  }
  if (binding_->repair) {
    binding_->repair->Update();
    binding_->upgradeIndicator->Update();
  } else {
    binding_->damage.UpdateShake();
  }
}

void BuildingViewComponent::OnKilled() {
  // The binding outlives the kill and lasts until OnRelease, so the damage part can go on showing
  // the fall.
  if (!binding_) return;
  binding_->site.Clear();
  if (binding_->upgradeIndicator) binding_->upgradeIndicator->Hide();
  binding_->damage.ShowFall();
}

void BuildingViewComponent::OnRelease() {
  if (!binding_) return;
  // It was loaded as a child of the model, so it would stay there if just its handle went with the
  // binding.
  if (binding_->baseplate) binding_->baseplate->Destroy();
  binding_.reset();
  concealed_ = false;
  for (BuildingSubViewComponent* subView : subViews_) {
    // On release a look may already be gone, so its handle is tested.
    if (subView) subView->Bind(nullptr);
  }
}

// ---- Which look is shown ----

BuildingSubViewComponent* BuildingViewComponent::SubViewOfVariant() const {
  const config::EntityVariantTemplate* variant = Entity().Variant();
  // The first variant uses the first look whatever that is called; names matter for the others
  // alone.
  if (!variant || variant == &Entity().TemplateAsBuilding()->variants.front()) {
    return subViews_.front();
  }
  // A variant named "Air" with the viewName "Sky" looks for a child "sky" in any case of letters;
  // with an empty viewName it looks for "air". If none matches, the first look stands in.
  const std::string& wanted = variant->viewName.empty() ? variant->name : variant->viewName;
  for (BuildingSubViewComponent* subView : subViews_) {
    if (EqualsIgnoreCase(subView->Object().name, wanted)) return subView;
  }
  return subViews_.front();
}

void BuildingViewComponent::RefreshSubView() {
  BuildingSubViewComponent* chosen = SubViewOfVariant();
  // The old look is switched off before activeSubView_ moves on, as nothing would refer to it as
  // the active one afterwards.
  if (activeSubView_ != chosen) activeSubView_->Object().SetActive(false);
  activeSubView_ = chosen;
  chosen->Object().SetActive(!concealed_);
  // Before a battle a building with variants must not give away which it has. The clip "Hidden"
  // takes care of that on an active look; if it can't be played, the whole look is switched off
  // until the battle starts.
  if (HasVariants() && IsBeforeBattle(Entity().World()) &&
      !chosen->PlayAnimation("Hidden", ClipWrap::kOnce)) {
    chosen->Object().SetActive(false);
  }
}

void BuildingViewComponent::FollowBattleStart() {
  BattleDirector* director = Entity().World().BattleDirector();
  if (!director || !HasVariants()) return;
  ListenWhileBound(director->stageChanged, [this](BattleDirectorStage stage) {
    if (stage != BattleDirectorStage::Started) return;
    // Undoes the switching off in RefreshSubView, and comes before the clip so that "Deploy" plays
    // on an active look. A concealed building stays out of sight even now.
    activeSubView_->Object().SetActive(!concealed_);
    activeSubView_->PlayAnimation("Deploy", ClipWrap::kOnce);
  });
}

void BuildingViewComponent::SetConcealed(bool concealed) {
  // Remembered, so that a change of variant or the start of the battle doesn't reveal the
  // building. OnRelease clears it for the next one.
  concealed_ = concealed;
  activeSubView_->Object().SetActive(!concealed);
}

// ---- For others ----

void BuildingViewComponent::PrepareForPortrait(const config::BuildingTemplate* building) {
  if (!building) return;
  SceneObject& model = Object();
  LevelModel::ShowLevel(model, building->level);
  AddToModel(model, building->resourcePrefab());  // a store is known by what it holds
  for (Renderer* renderer : model.GetAllInChildren<Renderer>()) {
    // Particles are turned off whatever their tag, other renderers by the tag alone.
    if (renderer->Object().tag == "notInPortraits" || dynamic_cast<Particles*>(renderer)) {
      renderer->SetEnabled(false);
    }
  }
  if (const config::BuildingUpgradePath* line = building->buildingUpgradePath()) {
    // Both are added to the pose the model already has, so a second call would shift and turn it
    // further.
    model.SetLocalPosition(model.LocalPosition() + kViewUp * line->ui3DPortraitVerticalOffset);
    model.SetLocalRotation(model.LocalRotation() * Euler(0, line->ui3DPortraitRotation, 0));
  }
}

}  // namespace vorn
