// The charges of a building: the player buys them level by level, and they last for a time. At home
// they run out by the clock; in somebody else's base they count as they stood when its layout was
// taken.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/time/date_time.h"
#include "sim/world/entity/entity_component.h"

namespace vorn {

class BuildingAdjacentEffectCharge;

class EntityBuildingCharges : public EntityComponent {
 public:
  EntityBuildingCharges() { SetTicking(false); }
  void Tick(float deltaTime) override;
  void PopulateFromLayoutTO(const config::LayoutEntity& to) override;
  void PopulateToLayoutTO(config::LayoutEntity& to) const override;
  void OnRemoved() override { DropEffects(); }

  int32_t Charges() const { return charges_; }
  DateTime ChargedTime() const { return chargedTime_; }
  DateTime ChargeExpireTime() const { return chargeExpireTime_; }
  TimeSpan GetChargeTimeRemaining() const;  // 0 without a charge

  // Each gives null for none.
  const config::BuildingCharge* GetCurrentCharge() const { return Level(charges_); }
  const config::BuildingCharge* GetAnyExistingCharges() const { return Level(1); }
  // The next level or, once some of its time has gone, the top one again.
  const config::BuildingCharge* GetNextChargable() const;

  // A charge whose time is over already leaves the building without any. `inBattle`: over when the
  // layout was taken, rather than now.
  void SetCharges(int32_t charges, DateTime startTime, bool playSounds, bool inBattle);
  Event<> changed;

  // ---- In the player's language; empty where there is nothing to say ----
  std::string GetChargeButtonText() const;
  std::string GetTitleText() const;

 private:
  int32_t LevelCount() const;
  const config::BuildingCharge* Level(int32_t level) const;
  bool ChargeTimeExpired(bool inBattle, const config::BuildingCharge& charge) const;
  bool OffersCharge() const { return charges_ <= LevelCount() && GetNextChargable(); }
  void StartEffects(const config::BuildingCharge& charge);
  void DropEffects();

  int32_t charges_ = 0;
  DateTime chargedTime_;
  DateTime chargeExpireTime_;
  BuildingAdjacentEffectCharge* effects_ = nullptr;  // of the current charge, if it has any
};

}  // namespace vorn
