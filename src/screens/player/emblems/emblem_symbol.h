// Who a player or an alliance is: the player's avatar, or the alliance's emblem in its colour.
//
//   <use template="ui/parts/avatar" autoMode="myPersonalFlag"/>   follows the user by itself
//   <use id="avatar" template="ui/parts/avatar"/>                 avatar_->Setup(profile);
//
// The latest set-up wins. One without a flag leaves it as it is.
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/scene/component.h"
#include "foundation/math/color.h"
#include "records/forward.h"

namespace vorn {

class Alliance;
class AllianceMember;
class FactionSpecificComponent;
class PlayerProfile;
struct Portrait;
class UIScalingSprite;
class Widget;

class EmblemSymbol : public Component {
 public:
  // Whom it follows. "Canvas" is the defender of the world that is shown.
  enum class AutoMode {
    kDisable,
    kMyPersonalFlag,
    kMyAllianceFlag,
    kRivalAlliance,
    kCanvasPersonalFlag,
    kCanvasAllianceFlag,
  };
  friend constexpr std::string_view NamesOf(AutoMode) {
    return "disable myPersonalFlag myAllianceFlag rivalAlliance canvasPersonalFlag "
           "canvasAllianceFlag";
  }

  // ---- Players. For an unknown avatar the player's id chooses one ----

  void Setup(const PlayerProfile& profile);
  void Setup(const model::PlayerTO& player);
  void Setup(const AllianceMember& member);
  void Setup(const config::PersonalFlag* flag, std::string_view fallbackClide);
  void SetPersonalAvatar(std::string_view avatarId, std::string_view fallbackClide = {});
  void SetRandomFlag();                            // the same one each time
  void Setup(const config::TroopTemplate& troop);  // in the place of a player nobody knows

  // ---- Alliances ----

  void Setup(const Alliance& alliance);
  void Setup(const model::AllianceTO& alliance);
  // Without a side, for those who have nothing behind them that shows it.
  void Setup(const config::AllianceFlag* flag, const config::FactionConfig* whose = nullptr);
  void Setup(const config::MavelAsset* emblem, const config::FlagColour* colour);  // null: black

  void SetDisabled();                // empties it
  void EnableFallback(bool enable);  // shows the template's stand-in for nobody instead

  void Declare(Settings& settings) override;

 private:
  void OnFirstFrame() override;
  void OnFrame() override;

  void Show(const Portrait& portrait, Color tint, const config::FactionConfig* whose = nullptr);
  void UpdateAutoMode();
  void FollowDefender();
  void FollowPlayer(const PlayerProfile& profile);
  void FollowAllianceOf(PlayerProfile& profile);
  void FollowAlliance(Alliance* alliance);
  template <class... Args>
  void RefreshOn(Event<Args...>& event);
  int32_t Seed();

  Handle<UIScalingSprite> picture_;
  std::vector<Handle<Widget>> tinted_;  // also take the colour of the emblem
  Handle<SceneObject> noAvatarFallback_;
  Handle<FactionSpecificComponent> backdrop_;  // behind a face
  AutoMode autoMode_ = AutoMode::kDisable;

  std::vector<Subscription> onSource_;
  bool dirtyAuto_ = false;
  std::optional<int32_t> seed_;
};

}  // namespace vorn
