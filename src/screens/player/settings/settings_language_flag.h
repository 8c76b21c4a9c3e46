// One language to choose in the settings. Another one than the present restarts the game.
#pragma once

#include <string>

#include "engine/scene/scene_object.h"
#include "records/config/lang.h"

namespace vorn {

class ButtonSymbol;
class Label;
class Sprite;

class SettingsLanguageFlag : public Component {
 public:
  static void ChangeLanguage(const std::string& language);

  void Setup(const langconfig::LanguageConfig& language, const std::string& imageName);

  void Declare(Settings& settings) override;

 private:
  Handle<Sprite> imageSprite_;
  Handle<Label> nativeName_;
  Handle<ButtonSymbol> flagButton_;
  Handle<SceneObject> selectedIcon_;
};

}  // namespace vorn
