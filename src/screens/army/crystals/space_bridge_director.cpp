#include "screens/army/crystals/space_bridge_director.h"

#include <algorithm>
#include <utility>

#include "config/entities/troop_progress.h"
#include "config/game_data.h"
#include "config/operations/rewards.h"
#include "content/loading/resource_loader.h"
#include "content/sound/sound.h"
#include "engine/scene/scene.h"
#include "engine/templates/component_class.h"
#include "engine/templates/object_template.h"
#include "foundation/collections/lists.h"
#include "model/army/troops/player_troops.h"
#include "model/profile/player_faction.h"
#include "model/profile/user_profile.h"
#include "records/config/entity.h"
#include "records/config/game.h"
#include "records/config/reward.h"
#include "screens/shared/showcase/power_core_3d_object.h"
#include "screens/shared/showcase/space_bridge_view.h"
#include "screens/shared/showcase/troop_3d_container.h"
#include "session/session.h"

namespace vorn {
namespace {

using Sequences = std::vector<config::SpaceBridgeSequenceTemplate>;

const config::SpaceBridgeTemplate& Record() {
  static const config::SpaceBridgeTemplate kNone;
  return Data().spaceBridge ? *Data().spaceBridge : kNone;
}

const config::SpaceBridgeSequenceTemplate* FirstOf(const Sequences& sequences) {
  return sequences.empty() ? nullptr : &sequences.front();
}

const config::SpaceBridgeSequenceTemplate* SequenceForStars(int32_t stars) {
  return Find(Record().sequences,
              [stars](const auto& sequence) { return sequence.maxStarsRequired >= stars; });
}

}  // namespace

void SpaceBridgeDirector::OnCreated() {
  bridge_ = Object().Get<SpaceBridgeView>();
}

// ---- Sequences ----

void SpaceBridgeDirector::WarmupSequence() {
  const auto* sequence = FirstOf(Record().sequences);
  if (isRunning_ || !playing_.empty() || !sequence || sequence->keyframes.empty()) return;
  seconds_ = 0;
  playing_.push_back({&sequence->keyframes.front()});
}

void SpaceBridgeDirector::StopWarmup() {
  if (isRunning_) return;
  EndAll();
  bridge_->SetGlowState(false);
}

bool SpaceBridgeDirector::StartSequence(const config::BaseReward& reward, bool isNew,
                                        int32_t overrideStars) {
  EndAll();
  RemoveReward(/*withVfx=*/false);
  bridge_->ResetCameras(veskel::As<config::PowerCoreReward>(&reward) != nullptr);
  isDuplicate_ = !isNew;
  const auto* sequence = ChooseSequence(reward, overrideStars);
  if (!sequence) return false;
  seconds_ = 0;
  for (const auto& keyframe : sequence->keyframes) playing_.push_back({&keyframe});
  isRunning_ = !playing_.empty();
  return isRunning_;
}

const config::SpaceBridgeSequenceTemplate* SpaceBridgeDirector::ChooseSequence(
    const config::BaseReward& reward, int32_t overrideStars) {
  if (const auto* cores = veskel::As<config::PowerCoreReward>(&reward)) {
    powerCore_ = cores->powerCoreTemplate();
    const Sequences& byTier = Record().powercoreSequences;
    const size_t tier = powerCore_ ? static_cast<size_t>(powerCore_->powerCoreTier) : 0;
    if (!byTier.empty()) return tier < byTier.size() ? &byTier[tier] : &byTier.front();
  }
  const auto* unlock = veskel::As<config::TroopUnlockReward>(&reward);
  if (!unlock) return FirstOf(Record().sequences);

  const auto* line = GetTroopUpgradePath(*unlock, User().Faction().Faction());
  if (!line) return nullptr;
  troop_ = User().Troops().GetShownLevel(*line);
  if (isDuplicate_) return SequenceForStars(1);
  return SequenceForStars(overrideStars >= 1 ? overrideStars : line->troopStars);
}

void SpaceBridgeDirector::OnFrame() {
  seconds_ += SceneClock().DeltaTime();
  for (Playing& each : playing_) {
    if (!each.begun) {
      if (seconds_ >= each.keyframe->startTime) Begin(each);
    } else if (isRunning_ && !each.ended && seconds_ >= each.keyframe->endTime) {
      End(each);
    }
  }
  if (!isRunning_ || !std::ranges::all_of(playing_, &Playing::ended)) return;
  EndAll();
  sequenceFinished.Raise();
}

void SpaceBridgeDirector::EndAll() {
  for (Playing& each : playing_) {
    if (each.begun && !each.ended) End(each);
  }
  playing_.clear();
  isRunning_ = false;
  troop_ = nullptr;
  powerCore_ = nullptr;
}

// ---- One keyframe ----

void SpaceBridgeDirector::Begin(Playing& playing) {
  const auto& keyframe = *playing.keyframe;
  playing.begun = true;
  const auto* effect = Service<ResourceLoader>().Load<ObjectTemplate>(keyframe.prefab());
  if (effect) {
    playing.effect = &effect->Instantiate(&Object());
    playing.effect->SetLayerOfSubtree(Object().layer);  // only the stage's cameras see it
  }
  if (!keyframe.soundEvent.empty()) Service<Sound>().PostEvent(keyframe.soundEvent);
  ShowReward(keyframe);
  if (keyframe.showGlow) bridge_->SetGlowState(true);
  if (const auto& move = keyframe.moveCamera) {
    bridge_->SetCameraPosition(move->position, 1 / move->speed);
  }
}

void SpaceBridgeDirector::End(Playing& playing) {
  playing.ended = true;
  if (playing.effect) playing.effect->Destroy();
  const auto& keyframe = *playing.keyframe;
  if (!keyframe.soundEvent.empty() && keyframe.endTime > keyframe.startTime) {
    Service<Sound>().PostStopEvent(keyframe.soundEvent);
  }
}

void SpaceBridgeDirector::ShowReward(const config::SpaceBridgeSequenceKeyframeTemplate& keyframe) {
  if (powerCore_) {
    if (!keyframe.showReward) return;
    constexpr float kScale = 2, kAppearSeconds = 0.8f;
    if (powerCoreObject_) powerCoreObject_->Destroy();
    auto* core = PowerCore3DObject::Load(*powerCore_, bridge_->PowerCoreReward());
    powerCoreObject_ = core ? &core->Object() : nullptr;
    if (core) {
      core->Object().SetLocalScale(Vector3{1, 1, 1} * kScale);
      core->DoAppearAnimation(/*delaySeconds=*/0, kAppearSeconds);
    }
    PlaySting();
  } else if (troop_) {
    if (!keyframe.showReward) return;
    bridge_->TroopContainer().SetupTroop(
        troop_, {.locked = isDuplicate_, .transformFromAlt = !isDuplicate_});
    PlaySting();
  } else if (!keyframe.highlightReward) {
    bridge_->ClearGenericReward();
  } else if (keyframe.showReward) {
    bridge_->ShowGenericReward();
  }
}

// That for what he has already is heard once in each visit.
void SpaceBridgeDirector::PlaySting() {
  if (!isDuplicate_) {
    Service<Sound>().PostEvent("new_item");
  } else if (!std::exchange(hasPlayedDupeSting_, true)) {
    Service<Sound>().PostEvent("duplicate_item");
  }
}

// ---- Afterwards ----

void SpaceBridgeDirector::RemoveReward(bool withVfx) {
  Troop3DContainer& troops = bridge_->TroopContainer();
  if (withVfx && (powerCoreObject_ || troops.HasTroop())) bridge_->PlayRemoval();
  if (powerCoreObject_) powerCoreObject_->Destroy();
  powerCoreObject_ = nullptr;
  troops.SetupTroop(nullptr);
  bridge_->ClearGenericReward();
  bridge_->SetGlowState(false);
}

void SpaceBridgeDirector::ResetCamera() {
  const float speed = Record().cameraResetSpeed;
  bridge_->SetCameraPosition(0, speed > 0 ? 1 / speed : 0);
}

REGISTER_COMPONENT(SpaceBridgeDirector);

}  // namespace vorn
