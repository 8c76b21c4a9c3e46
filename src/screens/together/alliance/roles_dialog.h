// The roles of the user's alliance, ui/together/alliance/roles. A tap on one leads to its seats.
#pragma once

#include "records/forward.h"
#include "screens/together/alliance/own_alliance_dialog.h"

namespace vorn {

class ButtonSymbol;
class Label;
class QVPooledUITable;
class Sprite;

class RoleItem : public Component {
 public:
  void Populate(const config::AllianceRole& role);

  void Declare(Settings& settings) override;

 private:
  Handle<Label> nameLabel_, descLabel_, countLabel_;
  Handle<Sprite> imageSprite_;
  Handle<const ObjectTemplate> roleSetDialog_;
};

class RolesDialog : public OwnAllianceDialog {
 public:
  static RolesDialog* Show();

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;

  Handle<QVPooledUITable> grid_;
};

}  // namespace vorn
