// A place on a stage behind a dialog. It shows one troop, combiner or building in 3D, which changes
// its form at a tap:
//
//   place->SetupTroop(troop, {.trigger = "battleselect"});
//   place->Setup(std::make_shared<BuildingEntity3DView>(building, faction));
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/scene/scene_object.h"
#include "records/config/enums.h"
#include "screens/shared/showcase/entity_3d_view.h"
#include "screens/shared/showcase/troop_material_switcher.h"

namespace vorn {

class Animator;
class Asset;
class ObjectTemplate;
class TroopViewComponent;

// How it is to be shown.
struct TroopShow {
  bool locked = false;  // as a hologram
  bool lowDetail = false;
  bool instant = false;           // loaded within the call
  bool transformFromAlt = false;  // it arrives in another form, which it then leaves
  std::string trigger;            // of its animators, once it is there
  // It is being given a core. Until it raises that, it has the look that its previous one gave it.
  bool receivesCore = false;
  const config::PowerCoreTemplate* previousCore = nullptr;  // null: it had none
};

// What its clips tell by the event "AnimationEvent", with these names, while it is given a core.
enum class PowerCoreAnimationEventType { RaiseCore, CoreRaised, Complete, CoreRemoved, ShowUI };

class Troop3DContainer : public Component {
 public:
  // False if it showed that in this way already. Null empties the place.
  bool Setup(std::shared_ptr<const IEntity3DView> entity, const TroopShow& how = {});
  bool SetupTroop(const config::TroopTemplate* troop, const TroopShow& how = {});

  const IEntity3DView* CurrentView() const { return entity_.get(); }
  bool HasTroop() const { return entity_ != nullptr; }
  bool IsLoaded() const { return loadedTroop_; }
  TroopViewComponent* GetTroop() const { return view_; }  // null for a building, and until it loads
  Event<> troopLoaded;  // in the frame after that, also when its model couldn't be loaded

  // Near its chest: for a camera that follows it. An empty place has one too.
  Vector3 GetBodyCentre() const;

  // ---- Its forms ----
  void HandleTap();                                           // the next form
  std::function<void()> tapIntercept;                         // instead of it
  void SetChangeFormState(config::TransformedFormType form);  // when it has finished another change
  void SetRobotView();                                        // at once
  bool CanChangeForm() const;
  int32_t NumAltForms() const;
  bool IsTransforming() const;

  // ---- The animations of its main form ----
  void SetAnimationTrigger(std::string_view name);
  bool IsAnimationPlaying(std::string_view state) const;
  void PlayLevelledUp();
  void PlayVictory() { SetAnimationTrigger("victory"); }
  void SetSpeed(float speed);
  std::optional<int32_t> numIdleAnims;  // of those that it has, from the next one on

  // ---- It is given a power core ----
  // Puts the core's model in the place of what is on that socket, until the clips or the second
  // take it away. Without the socket nothing happens.
  void SetPowerCoreAttachments(const config::PowerCoreTemplate& core);
  void RemovePowerCoreAttachments();
  SceneObject* GetAttachmentSocket(std::string_view name) const;  // null for one that it lacks
  void PlayPowerCoreEquipped();                                   // in its robot's form
  Event<PowerCoreAnimationEventType> powerCoreAnimationEvent;

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void OnFrame() override;

  void Load();
  static FrameRoutine TellLoaded(Handle<Troop3DContainer> self, int32_t load);
  void Show(const ObjectTemplate& model);
  void Dress(SceneObject& model);
  void StartAnimators();
  void LimitIdleAnims();

  void ChangeForm(config::TransformedFormType form);
  FrameRoutine Arrive();
  bool Flies() const;
  bool MakesItsOwnSounds() const;
  config::TransformedFormType RobotForm() const;
  Animator* MainAnimator() const;
  void OnAnimationEvent(std::string_view name);

  Handle<SceneObject> container_;  // left out, its own object

  std::shared_ptr<const IEntity3DView> entity_;
  TroopShow how_;
  int32_t loads_ = 0;  // tells a stale one

  Handle<SceneObject> loadedTroop_;
  Handle<TroopViewComponent> view_;
  Subscription onSubviewChanged_, onAnimationEvent_;
  std::optional<config::TransformedFormType> targetForm_;

  TroopMaterialSwitcher materialSwitcher_;
  Handle<SceneObject> powerCoreObject_;
};

}  // namespace vorn
