// Above a choice for a role, ui/together/alliance/role_summary: what the role is for, what finished
// projects give it, and how many have it.
#pragma once

#include <cstdint>

#include "engine/scene/component.h"
#include "records/forward.h"

namespace vorn {

class Alliance;
class Label;
class Sprite;

class RoleSummary : public Component {
 public:
  void Show(Alliance& alliance, const config::AllianceRole& role);

  void Declare(Settings& settings) override;

 private:
  Handle<Sprite> badge_;
  Handle<Label> description_, bonus_, count_, countDesc_;
};

// The larger picture, if the role has one.
void ShowRoleBadge(Sprite* sprite, const config::AllianceRole& role);

}  // namespace vorn
