// Who a player is and what he has achieved: his card, ui/player/profile/card. The user's own says
// more than that of anybody else, and leads to the choice of his avatar.
#pragma once

#include <string>
#include <vector>

#include "ui/dialogs/base_dialog.h"

namespace vorn {

class EmblemSymbol;
class PlayerProfile;
class QVUIGrid;
class UIScalingSprite;

struct ProfileFact {
  std::string name, value;
};

// What there is to tell of him, in the order of the card.
std::vector<ProfileFact> ListProfileFacts(const PlayerProfile& profile, int64_t nowMs);

class PlayerProfileDialog : public BaseDialog {
 public:
  // Null without a template, and in a game that has no cards.
  static PlayerProfileDialog* Show(const PlayerProfile& profile);

  void Declare(Settings& settings) override;

 private:
  void Populate(const PlayerProfile& profile);
  void ShowCollectionRank(int64_t points);
  void AvatarClicked();

  Handle<QVUIGrid> facts_;
  Handle<EmblemSymbol> avatar_;
  Handle<SceneObject> edit_;  // only on the user's own
  Handle<UIScalingSprite> collectionsTierSprite_;
  bool isOwn_ = false;
};

}  // namespace vorn
