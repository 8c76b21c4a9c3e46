// The sessions of battles that keep a determinism log and tell analytics what the player deploys:
// the plain one, that against a player, and the raid.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/collections/event.h"
#include "model/context/analytics.h"
#include "records/forward.h"
#include "sim/battle/setups/world_session.h"

namespace vorn {

class AuditedWorldSetup;
class BattleWorldSetup;
class PVPWorldSetup;

class AttackSession : public WorldSessionTyped<BattleWorldSetup> {
 public:
  using WorldSessionTyped::WorldSessionTyped;

  bool RecordDeterminismLogs() const override { return true; }
  void InitialEntitiesPopulated() override;
  TickRoutine OnBeforeWorldViewLoaded() override;
  TickRoutine OnAfterWorldViewLoaded() override;

 protected:
  // What every event of analytics says about the battle.
  virtual AnalyticsParameters DescribeBattle() const = 0;

 private:
  void TrackDeployment(const model::PlayerInputTO& input) const;

  bool castleDestroyed_ = false;
  Subscription onInput_;
  Subscription onCastleDestroyed_;
};

class BattleWorldSession : public AttackSession {
 public:
  using AttackSession::AttackSession;
  TickRoutine OnAfterWorldViewLoaded() override;

 protected:
  AnalyticsParameters DescribeBattle() const override;
};

// It has the battle saved the moment that it is finished, before any screen.
class AuditedWorldSession : public AttackSession {
 public:
  explicit AuditedWorldSession(const AuditedWorldSetup& setup);
  void InitialEntitiesPopulated() override;

 protected:
  AnalyticsParameters DescribeBattle() const override;
  virtual void Save(int32_t castleLevel) = 0;

 private:
  void TrackRetreat() const;

  const AuditedWorldSetup& audited_;
  Subscription onStageChanged_;
  Subscription onRetreat_;
};

class PVPBattleWorldSession : public AuditedWorldSession {
 public:
  explicit PVPBattleWorldSession(const PVPWorldSetup& setup);

  TickRoutine OnWorldViewArrival() override;
  void OnEndOfSession() override;

 protected:
  AnalyticsParameters DescribeBattle() const override;
  void Save(int32_t castleLevel) override;

 private:
  const PVPWorldSetup& pvp_;
  const int32_t initialBattleStreak_;
};

class RaidWorldSession : public AuditedWorldSession {
 public:
  using AuditedWorldSession::AuditedWorldSession;

 protected:
  void Save(int32_t castleLevel) override;
};

}  // namespace vorn
