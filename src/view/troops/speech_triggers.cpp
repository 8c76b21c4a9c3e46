/*
 * Registers a world trigger for each speech group of the troop's personality that suits the kind
 * of world, and tries to show a bubble when one fires. The triggers capture this object, so the
 * destructor removes them, and the entity and its world must outlive it.
 */
#include "view/troops/speech_triggers.h"

#include "config/entities/troops.h"
#include "engine/scene/scene.h"
#include "records/config/entity.h"
#include "records/config/ui.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/movement/home/canvas_troop_nav.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/world_entity_owners.h"
#include "view/status/speech_bubble_manager.h"

namespace vorn {
namespace {

bool AppliesIn(const TileWorld& world, const config::SpeechBubbleTriggerTemplate& trigger) {
  if (!world.Setup().IsPeaceful()) return trigger.battle;
  const EntityOwner* user = world.Owners().UserOwner();
  const bool isOwnHome = user && user->IsUserPlayer();
  // In a peaceful world, triggers marked canvas fire only at the user's own home, and the others
  // only elsewhere. Their battle setting plays no part there.
  return trigger.canvas == isOwnHome;
}

}  // namespace

SpeechTriggers::SpeechTriggers(SceneObject& speaker, TileEntity& entity)
    : speaker_(speaker), entity_(entity) {
  const config::TroopIdentityTemplate* identity = GetTroopIdentity(entity.TemplateAsTroop());
  if (!identity || !identity->personality()) return;
  for (const auto* group : identity->personality()->speechBubbleGroups()) {
    if (!group || !group->trigger() || !AppliesIn(entity.World(), *group->trigger())) continue;
    triggers_.push_back(entity.World().Triggers().AddTrigger(
        [this, group](const config::WorldEvent& occasion) { Speak(*group, occasion); },
        group->trigger()->events));
  }
}

SpeechTriggers::~SpeechTriggers() {
  for (const auto trigger : triggers_) entity_.World().Triggers().RemoveTrigger(trigger);
}

void SpeechTriggers::Speak(const config::SpeechBubbleGroupTemplate& group,
                           const config::WorldEvent& occasion) {
  // An occasion that comes while a bubble is up is dropped, not queued.
  if (bubble_ || entity_.IsRemoved() || entity_.Status().Dead()) return;
  if (veskel::As<config::WorldBackFromBattleEvent>(&occasion)) {
    // The event reaches all listening troops, but only those who were in the battle should speak
    // of it.
    const auto* stroller = entity_.FindComponent<CanvasTroopNav>();
    if (!stroller || !stroller->isBackFromBattle) return;
  }
  bubble_ = Service<SpeechBubbleManager>().TryShow(group, speaker_);
}

}  // namespace vorn
