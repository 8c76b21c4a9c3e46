// The language page of the settings: of the flags that its template lists, those of the languages
// that the config offers.

#include <string>
#include <vector>

#include "config/access/config.h"
#include "engine/templates/settings.h"
#include "screens/player/settings/settings_language_flag.h"
#include "ui/tables/qv_ui_grid.h"

namespace vorn {

class SettingsLanguageTab : public Component {
 public:
  void Declare(Settings& settings) override {
    Component::Declare(settings);
    settings.Require("langButtonInfos", langButtonInfos_);
    settings.Require("flagGrid", flagGrid_);
  }

 private:
  struct ItemInfo {
    std::string language, imageName;
    void Declare(Settings& settings) {
      settings.Require("language", language);
      settings.Require("imageName", imageName);
    }
  };

  void OnFirstFrame() override {
    for (const ItemInfo& info : langButtonInfos_) {
      const langconfig::LanguageConfig* language =
          Config::LangConfig().GetLanguageById(info.language);
      if (!language || !language->enabled) continue;
      flagGrid_->Add<SettingsLanguageFlag>().Setup(*language, info.imageName);
    }
  }

  std::vector<ItemInfo> langButtonInfos_;
  Handle<QVUIGrid> flagGrid_;
};
REGISTER_COMPONENT(SettingsLanguageTab);

}  // namespace vorn
