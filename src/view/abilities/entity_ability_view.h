// Makes an entity's casts seen and heard: an effect and a sound when one starts; a beam, a sound
// and a shake of the camera when it lands.
#pragma once

#include <map>
#include <string>

#include "records/forward.h"
#include "view/abilities/ability_view_beam.h"
#include "view/abilities/ability_view_burst.h"
#include "view/entities/view_component.h"

namespace vorn {

struct CastData;

class EntityAbilityView : public ViewComponent {
 private:
  using Ability = config::AbilityTemplate;

  void OnInit() override;
  void OnUpdate() override;
  void OnKilled() override;
  void OnRelease() override { OnKilled(); }

  void HandleOnStartCastAbility(const Ability& ability, const CastData& cast);
  void HandleCasted(const Ability& ability, const CastData& cast);
  void HandleCancelCast(const Ability& ability);

  void PlayCastSound(const Ability& ability);
  void ShowCastOverlay(const Ability& ability, const CastData& cast) const;
  void SpawnEffect(const config::MavelAsset* asset, const CastData& cast, Vector3 position) const;
  void StopLoops(bool all);

  std::map<std::string, AbilityViewBurst> burstByEvent_;  // the sounds whose keys end in "_loop"
  AbilityViewBeam beam_;
};

}  // namespace vorn
