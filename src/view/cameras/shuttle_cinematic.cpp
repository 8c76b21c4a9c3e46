/*
 * Flies the attacker's shuttle in and out as one routine that runs across frames. Create loads
 * both templates, hangs the shuttle below the cinematic's object and starts Fly. Fly waits for the
 * curtain, plays the entrance or jumps to its end, waits until the troops are deployed, plays the
 * exit and destroys the object. isEntering_ stays true until the entrance is over or skipped.
 */
#include "view/cameras/shuttle_cinematic.h"

#include "config/entities/assets.h"
#include "config/game_data.h"
#include "content/loading/resource_loader.h"
#include "engine/templates/object_template.h"
#include "engine/templates/settings.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/setups/attacks/battle_world_setup.h"
#include "sim/world/tile_world.h"
#include "ui/curtain/transition.h"
#include "view/buildings/army/shuttle_view_component.h"

namespace vorn {
namespace {

constexpr std::string_view kEntranceClip = "Entrance", kExitClip = "Exit";

// Null when the setup lacks a shuttle, its template, or an attacker with a faction; Create then
// shows nothing. Fly relies on this when it reads the attacker's faction without a test.
const ObjectTemplate* LoadShuttleModel(const TileWorld& world) {
  const WorldSetup& setup = world.Setup();
  const config::ShuttleTemplate* shuttle =
      setup.shuttle ? setup.shuttle->ShuttleTemplate() : nullptr;
  const config::FactionConfig* faction = setup.Attacker() ? setup.Attacker()->faction : nullptr;
  if (!shuttle || !shuttle->shuttleTemplate() || !faction) return nullptr;
  return Service<ResourceLoader>().Load<ObjectTemplate>(
      GetPrefab(world.Settings().env, shuttle->shuttleTemplate(), faction));
}

// His troops may be fighting already, and the next ones are to land at once.
bool IsResumed(const TileWorld& world) {
  const auto* battle = dynamic_cast<const BattleWorldSetup*>(&world.Setup());
  return battle && battle->isRestoredBattle;
}

}  // namespace

REGISTER_COMPONENT(ShuttleCinematic);

ShuttleCinematic* ShuttleCinematic::Create(TileWorld& world) {
  const auto* cinematic = Service<ResourceLoader>().LoadWithFallback<ObjectTemplate>(
      [](const GameData& data) { return data.WorldConfig().shuttleCinematic(); });
  // Both templates are checked before either is instantiated, so a failure leaves no half-built
  // object in the scene.
  if (!cinematic || !cinematic->Root().Get<ShuttleCinematic>()) return nullptr;
  const ObjectTemplate* model = LoadShuttleModel(world);
  if (!model) return nullptr;

  SceneObject& object = cinematic->Instantiate();
  // The model starts hidden at its parent's origin, and Fly shows it only once the curtain has
  // gone.
  SceneObject& shuttle = model->Instantiate(&object, [](SceneObject& copy) {
    copy.SetLocalPosition({});
    copy.SetActive(false);
  });
  auto* self = object.Get<ShuttleCinematic>();
  // Fly keeps a reference to the world, so the object cannot wait for a later moment to go.
  self->Listen(world.ending, [&object] { object.DestroyNow(); });
  self->Start(self->Fly(world, &shuttle));
  return self;
}

FrameRoutine ShuttleCinematic::Fly(const TileWorld& world, Handle<SceneObject> shuttle) {
  do co_await NextFrame();
  while (Transition::Transitioning());
  shuttle->SetActive(true);
  const Handle<ShuttleViewComponent> look = shuttle->Get<ShuttleViewComponent>();
  if (look) look->ShowFaction(world.Setup().Attacker()->faction);
  const bool hasLanded = world.Setup().IsReplay() || IsResumed(world);
  if (hasLanded) {
    SkipEntrance();
  } else {
    if (look) look->ShowLegs(/*grounded=*/false, /*atOnce=*/true);
    co_await Play(kEntranceClip);
  }
  if (look) look->ShowLegs(/*grounded=*/true, /*atOnce=*/hasLanded);
  isEntering_ = false;

  // Without a director there is nothing to wait for, and the exit follows at once.
  const BattleDirector* director = world.BattleDirector();
  while (director && !director->AreAllTroopsDeployed()) co_await NextFrame();
  if (look) look->ShowLegs(/*grounded=*/false, /*atOnce=*/false);
  co_await Play(kExitClip);
  Object().Destroy();
}

// Without a clip player this ends without waiting a frame, so Fly still gets to its end.
FrameRoutine ShuttleCinematic::Play(std::string_view clip) {
  if (shuttleAnimation_) shuttleAnimation_->Play(clip);
  while (shuttleAnimation_ && shuttleAnimation_->IsPlaying()) co_await NextFrame();
}

void ShuttleCinematic::SkipEntrance() {
  if (!shuttleAnimation_ || !shuttleAnimation_->Play(kEntranceClip)) return;
  // Time 1 is the clip's end. Sample puts that pose on the object before Stop, as no frame will
  // play the clip.
  shuttleAnimation_->Find(kEntranceClip)->SetNormalizedTime(1);
  shuttleAnimation_->Sample();
  shuttleAnimation_->Stop();
}

}  // namespace vorn
