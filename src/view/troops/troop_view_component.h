// On the root of a troop's or combiner's model. It shows one of the model's forms at a time,
// follows the entity, and shows its hits and its fall. Screens use the forms without an entity.
//
// The root takes the troop's position and scale; the form that is shown takes its facing.
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "records/config/enums.h"
#include "view/entities/view_component.h"
#include "view/troops/speech_triggers.h"
#include "view/troops/troop_effects.h"
#include "view/troops/troop_sub_view_component.h"
#include "view/troops/troop_view_animation.h"

namespace vorn {

struct FormChange;

class TroopViewComponent : public ViewComponent {
 public:
  // ---- Its forms ----
  TroopForm Form() const { return form_; }
  TroopSubViewComponent* MainSubView() const { return mainSubView_; }
  // The one that is shown. A write to its animator may show another: ask again after that.
  TroopSubViewComponent* ActiveSubView() const { return activeSubView_; }
  TroopSubViewComponent* GetSubView(TroopForm form) const;  // null for one that it lacks
  bool IsAltView(const TroopSubViewComponent* subView) const;
  int32_t GetNumForms() const;
  bool HasAltSubview() const { return GetNumForms() > 1; }
  bool CanChangeForm(const config::TroopTemplate* troop) const;

  // At once. A form that it lacks leaves the last one shown. Without `restartAnimator` the new one
  // stands still until its StartAnimation. With `preferTransformingView` the form that has the
  // animations of all changes is shown instead, and told that `form` comes next.
  void SetActiveSubview(TroopForm form, bool restartAnimator = true,
                        bool preferTransformingView = false);
  Event<> subviewChanged;

  // ---- For the animator of the form that is shown, if it has such a parameter ----
  void SetNextFormOnAnimator(TroopForm form);
  void SetAnimationParameter(std::string_view name, int32_t value);
  void SetAnimationParameter(std::string_view name, bool value);
  void SetAnimationTrigger(std::string_view name);

  // ---- What a screen tells it; with an entity it knows by itself ----
  void SetCombiner(bool isCombiner) { isCombiner_ = isCombiner; }
  bool IsCombiner() const;
  void SetFormTypeWithTransformAnimations(TroopForm form) { transformingForm_ = form; }
  std::optional<TroopForm> GetFormTypeWithTransformAnimations() const;

  // ---- Sounds, and the events of its clips ----
  std::string_view GetFormChangeSFXEventName(TroopForm toForm) const;
  void PostSoundEvent(std::string_view event) const;
  bool playEventSounds = false;            // those that its clips make
  Event<std::string_view> animationEvent;  // with the argument of the clip's event

  bool Removable() const override;  // not until it has finished falling
  void Declare(Settings& settings) override;

 private:
  // The way into another form.
  struct Change {
    TroopForm toForm = TroopForm::Main;
    float secondsLeft = 0;
    bool switchesSubView = false;  // at its end
  };

  void OnCreated() override;
  void OnInit() override;
  void OnUpdate() override;
  void OnKilled() override;
  void OnRelease() override;

  std::vector<TroopSubViewComponent*> SubViews() const;
  Animator* ActiveAnimator() const;
  void SetUpScaleAndEffectSets();
  void SetUpFormChange();
  void ShowFormChange(const FormChange& change, float seconds);
  void PlayFormChange(const FormChange& change, float seconds);
  void UpdateFormChange(float deltaTime);
  void LeaveEntranceForm();
  void Follow(Vector3 target);
  void Face();
  float DeathDelay() const;
  void CompleteDeath();

  Handle<TroopSubViewComponent> mainSubView_;
  std::vector<Handle<TroopSubViewComponent>> altSubViews_;  // Alt1, Alt2
  int32_t formNumber_ = -1;  // of the one that it shows until it is told otherwise

  Vector3 originalScale_;
  Handle<TroopSubViewComponent> activeSubView_;
  TroopForm form_ = TroopForm::Main;
  std::optional<bool> isCombiner_;
  std::optional<TroopForm> transformingForm_;

  // All that belongs to one entity, and ends with its release.
  struct Binding {
    Binding(TroopViewComponent& view, TileEntity& entity)
        : animation(view, entity), effects(view, entity), speech(view.Object(), entity) {}

    TroopViewAnimation animation;
    TroopEffects effects;
    SpeechTriggers speech;
    Change change;
    bool isSpawning = true;              // it doesn't turn meanwhile
    bool leavesEntranceForm = false;     // by itself: the simulation won't say when
    std::optional<float> secondsToFall;  // from its death on
  };
  std::optional<Binding> binding_;
};

}  // namespace vorn
