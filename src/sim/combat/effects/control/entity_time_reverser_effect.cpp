#include "sim/combat/effects/control/entity_time_reverser_effect.h"

#include <algorithm>
#include <cmath>

#include "foundation/math/rounding.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/combat/effects/entity_effects.h"
#include "sim/combat/effects/triggers/entity_ticker_effect.h"
#include "sim/combat/entity_technique.h"
#include "sim/movement/techniques/entity_fighter_jet_navigation.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/entity_status.h"

namespace vorn {
namespace {

constexpr float kRewindAtPercent = 1;  // of the health with which the recording began

}  // namespace

void EntityTimeReverserEffect::SetParent(TileEntity& parent) {
  EntityEffect::SetParent(parent);
  const int32_t capacity = TruncateToInt(std::ceil(Record().recLength * Frequency()));
  if (capacity < 1) return;
  historyLength_ = static_cast<size_t>(std::max(1, capacity - 1));  // the very oldest is never used
  rewindsLeft_ = Record().ammo;
}

float EntityTimeReverserEffect::Frequency() const {
  return std::max(Record().recFreq, 0.1f);
}

void EntityTimeReverserEffect::Tick(float deltaTime) {
  EntityEffect::Tick(deltaTime);
  if (rewindsLeft_ == 0) return;
  // At once, also during an entrance and whoever's troop it is: a replay must go the same way.
  if (!recording_) return StartRecording();
  recordDelay_ -= deltaTime;
  if (recordDelay_ <= 0) {
    recordDelay_ = 1 / Frequency();
    RecordMoment();
  }
}

void EntityTimeReverserEffect::StartRecording() {
  recording_ = true;
  startHealth_ = Status().Health();
  onHealthChanged_ = Status().healthChanged.Subscribe([this](EntityStatus&) { OnHealthChanged(); });
  RecordMoment();
}

void EntityTimeReverserEffect::RecordMoment() {
  if (history_.size() == historyLength_) history_.erase(history_.begin());
  history_.push_back({Status().Health(), CenterPosition()});
}

void EntityTimeReverserEffect::OnHealthChanged() {
  const bool dying = Status().Health() / startHealth_ * 100 <= kRewindAtPercent;
  if (!dying || reversing_) return;
  reversing_ = true;  // the health that it restores may be just as low
  Reverse();
  reversing_ = false;
  if (--rewindsLeft_ == 0) onHealthChanged_.Reset();
}

void EntityTimeReverserEffect::Reverse() {
  const Moment then = history_.front();
  history_.clear();
  history_.push_back(then);

  EndFighterJetNavigation();
  Effects().RemoveEffectsIf([](const EntityEffect& effect) {
    return dynamic_cast<const EntityTickerEffect*>(&effect) != nullptr;
  });
  if (Record().reverseHealth) Status().SetHealth(then.health);
  if (Record().reversePos) Position().SetCenterPosition(then.position);
  if (Navigation()) Navigation()->SetTargetEntity(nullptr);
  Effects().effectDisplayReactiveVfx.Raise(*this);
}

// A jet would fly on along its path from wherever it is put.
void EntityTimeReverserEffect::EndFighterJetNavigation() const {
  EntityTechnique* technique = Entity().Technique();
  if (!technique) return;
  auto* jet = dynamic_cast<EntityFighterJetNavigation*>(technique->GetNavigation());
  if (!jet) return;
  jet->StartFlyingHome();
  technique->EndTechnique();
  Abilities().ResetState();
  if (Navigation()) Navigation()->StopTravelling();
}

}  // namespace vorn
