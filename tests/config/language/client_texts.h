// The client's translator on a fresh device that is set to English, with the demo's config.
#pragma once

#include <initializer_list>

#include "config/access/config.h"
#include "config/environment/app_config.h"
#include "config/language/translator.h"
#include "config/language/written_texts.h"
#include "config/settings/device_settings.h"
#include "foundation/text/number_text.h"
#include "system/files/packaged_resources.h"
#include "system/files/preferences.h"
#include "system/files/temporary_folder.h"

namespace vorn {

struct ClientTexts {
  ClientTexts() { settings.SetLanguage("en"); }
  ~ClientTexts() { SetPlayerNumberFormat({}); }

  // As a download of the language config does.
  void Publish(std::initializer_list<WrittenText> texts) {
    config.langHandle.Set(WrittenTexts(texts));
  }

  TemporaryFolder folder;
  Preferences preferences{folder};
  AppConfig app{PackagedResources(), preferences};
  Config config{{folder, PackagedResources()}, /*appVersionChanged=*/false};
  DeviceSettings settings{preferences, app, config};
  Translator translator{config, settings};
};

}  // namespace vorn
