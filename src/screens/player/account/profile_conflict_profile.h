// The card of one of several accounts that a login leads to. It fetches what it shows.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/scene/scene_object.h"
#include "net/client/service_command.h"
#include "records/net/user.h"

namespace vorn {

class ButtonSymbol;
class Label;
class PortraitPanelSymbol;
class ResourceAmountSymbol;

class ProfileConflictProfile : public Component {
 public:
  // It can be chosen whether or not the player's data arrives.
  void Setup(const userservice::LoginConflict& conflict, std::function<void()> chosen);

  void Declare(Settings& settings) override;

 private:
  struct ConflictTypeIcon {
    std::vector<std::string> types;  // the names of the kinds of sign-in that it stands for
    Handle<SceneObject> icon;
    void Declare(Settings& settings);
  };

  void ShowReply(const std::string& clide, const VornServiceResp& resp);
  void ShowCastle(const model::PlayerTO& player);
  void ShowResources(const model::ProfileTO& profile);

  Handle<Label> name_, castleLevel_;
  Handle<PortraitPanelSymbol> castlePortrait_;
  std::vector<Handle<ResourceAmountSymbol>> resources_;
  std::vector<ConflictTypeIcon> icons_;
  Handle<SceneObject> loading_;
  Handle<ButtonSymbol> button_;
  Subscription reply_;
};

}  // namespace vorn
