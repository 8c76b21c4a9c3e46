// Where the player chooses the face that others see, ui/player/avatars/dialog. A choice counts at
// once.
#pragma once

#include <string>
#include <vector>

#include "ui/dialogs/base_dialog.h"

namespace vorn {

class GenericSelectorGrid;
class Label;
class UIScalingSprite;

struct AvatarItem {
  std::string id;       // of the avatar's record, or of a troop's or a combiner's identity
  std::string sortKey;  // avatars of the same troop stand together
  bool unlocked = false;
};

// Those of the user's side: the avatars of the config, then the faces of all others. What is open
// to him comes first.
std::vector<AvatarItem> ListAvatars();

void ChooseRandomAvatar();  // for developers: another one that is open to him

class AvatarSelectionItem : public Component {
 public:
  void Populate(const AvatarItem& item);

  void Declare(Settings& settings) override;

 private:
  Handle<UIScalingSprite> picture_;
  Handle<SceneObject> lockedObject_, selected_;
};

class AvatarDialog : public BaseDialog {
 public:
  static bool IsAvailable();    // not every game has avatars
  static AvatarDialog* Show();  // null where they are none

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;

  Handle<GenericSelectorGrid> avatarGrid_;
  Handle<Label> collected_;
};

}  // namespace vorn
