// Tells the server of a battle while it runs: of its start, and of each tick in which the player
// did something. From that a battle can go on after the client was interrupted.
#pragma once

#include <string>
#include <utility>

#include "foundation/collections/event.h"
#include "sim/battle/inputs/input_recorder.h"

namespace vorn {

// It comes after the attacker's state and the director, and is silent without a battle id.
class AuditInputRecorder : public BaseInputRecorder {
 public:
  // The server knows of the start of a battle that `isResumed`.
  AuditInputRecorder(std::string battleId, bool isResumed)
      : battleId_(std::move(battleId)), isResumed_(isResumed) {}

  void SetWorld(TileWorld& world) override;
  void InputsPostApply(InputList inputs) override;

 private:
  bool ShouldReport() const;
  void ReportStart();

  const std::string battleId_;
  const bool isResumed_;
  Subscription onStageChanged_;
};

}  // namespace vorn
