/*
 * Puts attachment models on the named sockets of a unit's model and keeps their animation in step
 * with it. The records come from the entity's troop or combiner template in OnInit, or from a
 * screen that calls the set-up methods itself; either way they go through SetUpAttachments to
 * Mount, which notes what it creates in mounted_. Hiding, playing, stopping and the final clean-up
 * work from that list, so an object that a caller seats as a replacement is untouched by them.
 */
#include "view/troops/attachment_view_component.h"

#include <fnmatch.h>

#include "config/entities/factions.h"
#include "config/entities/troops.h"
#include "config/game_data.h"
#include "content/device/vorn_device.h"
#include "content/loading/resource_loader.h"
#include "engine/motion/clip_player.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/object_template.h"
#include "engine/templates/settings.h"
#include "foundation/collections/lists.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/army/power_cores/power_core.h"
#include "model/profile/user_profile.h"
#include "records/config/entity.h"
#include "records/config/ui.h"
#include "records/config/view.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/world/buildings/entity_power_core.h"
#include "sim/world/entity/entity_owner.h"
#include "view/animation/animation_event_hook.h"
#include "view/effects/vfx_nodes.h"

namespace vorn {
namespace {

// Those who stroll about the home base have no core in the simulation.
const config::PowerCoreTemplate* CoreShownBy(const TileEntity& troop) {
  if (troop.PowerCore()) return troop.PowerCore()->PowerCoreTemplate();
  // The profile knows its assignments by troop template, which an opponent's troop of the same
  // kind would match too. Hence the owner has to be the user before the profile is asked.
  const UserProfile* user = troop.World().Setup().User();
  if (!user || !troop.Owner().IsUserPlayer()) return nullptr;
  const auto core = user->PowerCores().FindPowerCoreAssignedTroop(troop.TemplateAsTroop());
  return core ? core->Template() : nullptr;
}

// A * in the pattern stands for any text.
bool MatchesWildcard(std::string_view text, std::string_view pattern) {
  // fnmatch needs zero-terminated strings, which a string_view doesn't promise, so both are
  // copied. With no flags set, a * also runs across slashes, and ? and [ ] in a pattern are
  // special as well.
  return fnmatch(std::string(pattern).c_str(), std::string(text).c_str(), 0) == 0;
}

// With an alias from "Run*" to "Move", the animation "RunFast" plays the clip "Move"; a name that
// no alias matches is its own clip name. The result is a view into the record or into the
// argument, so it mustn't outlive them.
std::string_view ClipNameFor(const config::AttachmentTemplate& record, std::string_view animation) {
  const auto* alias = Find(record.animationAliases, [&](const auto& candidate) {
    return MatchesWildcard(animation, candidate.key);
  });
  return alias ? alias->value : animation;
}

}  // namespace

void AttachmentViewComponent::Declare(Settings& settings) {
  ViewComponent::Declare(settings);
  settings.Add("sockets", sockets_);
}

void AttachmentViewComponent::OnInit() {
  if (const config::TroopTemplate* troop = Entity().TemplateAsTroop()) {
    SetUpFromTroopTemplate(*troop, CoreShownBy(Entity()));
  } else if (const auto* level = Entity().TemplateAsCombiner(); level && level->combiner()) {
    SetUpAttachments(level->attachments, level->combiner()->faction());
  }
  // Only the animation is optional: what was mounted above stays, in its resting pose, on a device
  // whose profile turns this off.
  if (!Service<VornDevice>().DeviceProfile().animatedAttachments) return;
  // Hooks are looked up only here, so those of forms that are hidden at the moment must be
  // included, or their attachments would stay still once the form is shown.
  for (auto* hook : Object().GetAllInChildren<AnimationEventHook>(Inactive::kInclude)) {
    ListenWhileBound(hook->animationStarted,
                     [this](std::string_view animation) { PlayOnAttachments(animation); });
    ListenWhileBound(hook->animationStopped, [this] { StopAttachments(); });
  }
}

void AttachmentViewComponent::OnRelease() {
  // The list is emptied before the first object goes. An object that something else has destroyed
  // already leaves a null handle, which is skipped.
  for (const Mounted& mounted : std::exchange(mounted_, {})) {
    if (mounted.object) mounted.object->DestroyNow();
  }
}

// ---- Mounting ----

void AttachmentViewComponent::SetUpFromTroopTemplate(const config::TroopTemplate& troop,
                                                     const config::PowerCoreTemplate* core,
                                                     Records extra) {
  // The order decides, since the first record for a socket wins: if the core and the troop both
  // name "core", the core's attachment is mounted. The vector dies with this call, which is fine
  // because Mounted points at the attachment's own record and not at these copies.
  std::vector<config::AttachmentSocketTemplate> records;
  for (const Records more :
       {core ? core->attachments : Records(), Records(troop.attachments), extra}) {
    records.insert(records.end(), more.begin(), more.end());
  }
  SetUpAttachments(records, GetTroopFaction(&troop));
}

void AttachmentViewComponent::SetUpAttachments(Records records,
                                               const config::FactionConfig* faction) {
  // Going by socket and not by record gives each socket of a shared name its own copy, for
  // instance one on the robot and one on the car. A matching record without an attachment leaves
  // the socket bare, even if a later record for it has one.
  for (SceneObject* socket : sockets_) {
    if (!socket) continue;
    const auto* record =
        Find(records, [&](const auto& candidate) { return candidate.socketName == socket->name; });
    if (record && record->attachment()) Mount(*socket, *record->attachment(), faction);
  }
}

void AttachmentViewComponent::Mount(SceneObject& socket, const config::AttachmentTemplate& record,
                                    const config::FactionConfig* faction) {
  const auto* model =
      Service<ResourceLoader>().LoadWithFallback<ObjectTemplate>([&](const GameData& data) {
        // The prefab is taken from the game data that the loader passes in, looked up by id, and
        // not from the record at hand. Data without that id yields null.
        const config::AttachmentTemplate* known = data.GetAttachmentById(record.id);
        return known ? Resolve({.data = data}, known->factionPrefab, faction) : nullptr;
      });
  if (!model) return;
  SceneObject& attachment = model->Instantiate(&socket);
  Seat(attachment, socket);
  mounted_.push_back({socket.name, &attachment, &record});

  // A weapon brings its own muzzle.
  auto* nodes = attachment.Get<VFXNodeHolder>();
  // Goes from the socket up to the root, so that a holder on the form and one on the whole model
  // both learn of the attachment's nodes.
  for (SceneObject* above = &socket; nodes && above; above = above->Parent()) {
    if (auto* holder = above->Get<VFXNodeHolder>()) holder->AggregateHolder(*nodes);
  }
}

void AttachmentViewComponent::Seat(SceneObject& attachment, SceneObject& socket) const {
  // Replacements come through here too, with whatever pose and layer they had before, so all of it
  // is set anew relative to the socket.
  attachment.SetParent(&socket, Keep::kLocalPose);
  attachment.SetLayerOfSubtree(Object().layer);
  attachment.SetLocalPosition({});
  attachment.SetLocalRotation({});
  attachment.SetLocalScale({1, 1, 1});
}

// ---- Sockets ----

SceneObject* AttachmentViewComponent::GetAttachmentSocket(std::string_view name) const {
  for (SceneObject* socket : sockets_) {
    if (socket && socket->name == name) return socket;
  }
  return nullptr;
}

void AttachmentViewComponent::SetAttachmentsVisibleOnSocket(std::string_view name, bool visible) {
  for (const Mounted& mounted : mounted_) {
    if (mounted.socketName == name) SceneObjectUtils::SetActiveIfExists(mounted.object, visible);
  }
}

void AttachmentViewComponent::ReplaceAttachmentsOnSocket(std::string_view name,
                                                         SceneObject* replacement) {
  SetAttachmentsVisibleOnSocket(name, false);
  for (SceneObject* socket : sockets_) {
    // One replacement can't sit on several sockets, so it moves from match to match until it
    // reaches one that is active. With the robot hidden and the car shown, it ends on the car's
    // socket; if none is active, it stays on the last match.
    if (!replacement || !socket || socket->name != name) continue;
    Seat(*replacement, *socket);
    if (socket->IsActiveInHierarchy()) return;  // that of the form that is shown
  }
}

// ---- In step with the model ----

void AttachmentViewComponent::PlayOnAttachments(std::string_view animation) {
  for (const Mounted& mounted : mounted_) {
    auto* player = mounted.object ? mounted.object->Get<ClipPlayer>() : nullptr;
    if (player) player->Play(ClipNameFor(*mounted.record, animation));
  }
}

void AttachmentViewComponent::StopAttachments() {
  for (const Mounted& mounted : mounted_) {
    if (auto* player = mounted.object ? mounted.object->Get<ClipPlayer>() : nullptr) player->Stop();
  }
}

REGISTER_COMPONENT(AttachmentViewComponent);

}  // namespace vorn
