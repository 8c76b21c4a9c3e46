/*
 * Keeps a list of an entity's effects in step with its events and gives each entry its visuals and
 * sound. Effects come in through the constructor, from the events or from those already there. Of
 * the effects that share a template, the oldest holds the overlay, and it passes to the next in
 * line when that one ends. A reactive visual belongs to a single effect, and attacks wake it
 * again. The destructor takes entries out by the same path as an effect that ends.
 */
#include "view/status/effect_overlays.h"

#include <algorithm>

#include "content/sound/sound.h"
#include "engine/scene/scene.h"
#include "foundation/collections/lists.h"
#include "records/config/combat.h"
#include "records/config/view.h"
#include "sim/combat/effects/control/entity_time_reverser_effect.h"
#include "sim/combat/effects/entity_effects.h"
#include "sim/combat/effects/mana/entity_ability_points_effect.h"
#include "sim/combat/effects/mana/mana_aware_effects.h"
#include "sim/combat/effects/modifiers/damage_effects.h"
#include "view/effects/vfx_fade_out.h"
#include "view/effects/vfx_nodes.h"
#include "view/effects/vfx_utils.h"
#include "view/troops/troop_view_component.h"

namespace vorn {

EffectOverlays::EffectOverlays(TileEntity& entity, SceneObject& model)
    : entity_(entity), model_(model) {
  // Wraps a member function as a subscriber. The subscriptions are kept in this object, since the
  // handlers capture it.
  const auto listen = [this](Event<EntityEffect&>& event, auto handler) {
    subscriptions_.push_back(
        event.Subscribe([this, handler](EntityEffect& effect) { (this->*handler)(effect); }));
  };
  EntityEffects& effects = entity.Effects();
  listen(effects.effectAdded, &EffectOverlays::HandleEffectAdded);
  listen(effects.effectRemoved, &EffectOverlays::HandleEffectRemoved);
  listen(effects.effectAttackReceived, &EffectOverlays::HandleEffectAttack);
  listen(effects.effectAttackProduced, &EffectOverlays::HandleEffectAttack);
  listen(effects.effectDisplayReactiveVfx, &EffectOverlays::ShowReaction);
  subscriptions_.push_back(
      entity.onPowerCoreChanged.Subscribe([this] { HandlePowerCoreChanged(); }));
  // Effects that were there before the subscriptions were made are announced by no event.
  for (const EntityEffect* effect : effects.List()) HandleEffectAdded(*effect);
}

// Going from the back, the newer effects of a template leave before the one with the overlay, so
// none is handed on. The effects must still exist, for their template is read on the way.
EffectOverlays::~EffectOverlays() {
  while (!shown_.empty()) HandleEffectRemoved(*shown_.back().effect);
}

// The pointer reaches into shown_, so it holds only until the next push or erase.
EffectOverlays::Shown* EffectOverlays::FindShown(const EntityEffect& effect) {
  return Find(shown_, [&](const Shown& shown) { return shown.effect == &effect; });
}

// The oldest, which is the one with the overlay.
EffectOverlays::Shown* EffectOverlays::FindOfTemplate(
    const config::EffectTemplate* effectTemplate) {
  return Find(shown_,
              [&](const Shown& shown) { return shown.effect->EffectTemplate() == effectTemplate; });
}

// ---- Coming and going ----

void EffectOverlays::HandleEffectAdded(const EntityEffect& effect) {
  const config::EffectTemplate* record = effect.EffectTemplate();
  // Such an effect is never listed, so its removal and its attacks find nothing and do nothing.
  if (!record) return;
  // Pushed before the search, so FindOfTemplate always has a result: the first effect of a
  // template finds itself, and a second finds the first, whose overlay then serves both.
  shown_.push_back({&effect, {}, {}});
  if (PooledHandle& overlay = FindOfTemplate(record)->overlay; !overlay) {
    // A feedback group takes precedence over the plain overlay, and its asset depends on the
    // entity's template.
    const config::MavelAsset* asset =
        record->feedbackGroup()
            ? VFXUtils::FindFeedback(record->feedbackGroup(), entity_.Template())
            : record->overlay();
    overlay = VFXUtils::SpawnOn(asset, &model_);
  }
  // A damage modifier gets its reactive visual at once, while the kinds in ShowReaction wait for
  // their event.
  if (const auto* modifier = dynamic_cast<const EntityDmgModifierEffect*>(&effect)) {
    AddTriggerableEffect(effect, modifier->Record());
  }
  if (!record->soundKey.empty()) Service<Sound>().PostEvent(record->soundKey, &model_);
}

void EffectOverlays::HandleEffectRemoved(const EntityEffect& effect) {
  const Shown* found = FindShown(effect);
  if (!found) return;
  // Copied because the erase ends the entry while its handles are still needed. The erase in turn
  // has to precede the search for an heir, or the effect could find itself.
  const Shown gone = *found;
  shown_.erase(shown_.begin() + (found - shown_.data()));
  VFXFadeOut::FadeOrDestroy(gone.reactive);

  // What burns twice over burns on when the first fire is out.
  const config::EffectTemplate* record = effect.EffectTemplate();
  if (Shown* heir = FindOfTemplate(record)) {
    if (gone.overlay) heir->overlay = gone.overlay;
    return;
  }
  VFXFadeOut::FadeOrDestroy(gone.overlay);
  // Only the last effect of a template gets here, so the sound lasts as long as any of them does.
  if (!record->soundKey.empty()) Service<Sound>().PostStopEvent(record->soundKey, &model_);
}

// The effects that end with a core do so without a word.
void EffectOverlays::HandlePowerCoreChanged() {
  // Backwards, because a removal shifts only the entries that have been looked at already.
  for (size_t i = shown_.size(); i-- > 0;) {
    const EntityEffect* effect = shown_[i].effect;
    if (std::ranges::count(entity_.Effects().List(), effect) == 0) HandleEffectRemoved(*effect);
  }
}

// ---- What they set off ----

template <class Record>
void EffectOverlays::AddTriggerableEffect(const EntityEffect& effect, const Record& record) {
  AddReaction(effect, record.reactiveVFX(), GetTransformForVFX(record.reactiveVFXLocation.get()));
}

void EffectOverlays::AddReaction(const EntityEffect& effect, const config::MavelAsset* asset,
                                 SceneObject& node) {
  Shown* shown = FindShown(effect);
  SceneObject* reactive = shown ? VFXUtils::SpawnOn(asset, &node) : nullptr;
  // The first visual is kept, to be woken by HandleEffectAttack and faded on removal. Later ones
  // are spawned but don't replace it.
  if (shown && !shown->reactive) shown->reactive = reactive;
}

void EffectOverlays::ShowReaction(const EntityEffect& effect) {
  // The first kind that fits decides, and an effect of no listed kind shows nothing. The last kind
  // plays on the model itself, as no location is read for it.
  if (const auto* reverser = dynamic_cast<const EntityTimeReverserEffect*>(&effect)) {
    AddTriggerableEffect(effect, reverser->Record());
  } else if (const auto* points = dynamic_cast<const EntityAbilityPointsEffect*>(&effect)) {
    AddTriggerableEffect(effect, points->Record());
  } else if (const auto* fed = dynamic_cast<const EntityAbsorbSpellCastEffect*>(&effect)) {
    AddReaction(effect, fed->Record().absorbEffectPrefab(), model_);
  }
}

// One that has hidden itself plays again.
void EffectOverlays::HandleEffectAttack(const EntityEffect& effect) {
  const Shown* shown = FindShown(effect);
  if (shown && shown->reactive) shown->reactive->SetActive(true);
}

// Falls back on the whole model if any link is missing: no location, no troop view, no such form,
// or no node of that type. Callers therefore always get an object.
SceneObject& EffectOverlays::GetTransformForVFX(const config::ReactiveVFXLocation* location) const {
  const auto* troop = location ? model_.Get<TroopViewComponent>() : nullptr;
  const TroopSubViewComponent* form = troop ? troop->GetSubView(location->form) : nullptr;
  VFXNodeHolder* nodes = form ? form->NodeHolder() : nullptr;
  SceneObject* node = nodes ? nodes->GetNodeOfType(location->vfxNode) : nullptr;
  return node ? *node : model_;
}

}  // namespace vorn
