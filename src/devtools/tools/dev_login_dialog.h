// What start-up shows a developer instead of logging in: he chooses the server, the account and the
// language, plays offline, or starts a prototype. Its pages follow one another: the prototypes,
// four on each, the basic one and the advanced one.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "records/forward.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class ButtonSymbol;
class Label;
class TextInput;
class UIScrollablePopupList;

class DevLoginDialog : public BaseDialog {
 public:
  // The two ways into the game, each with a new session.
  struct Starts {
    std::function<void(int32_t overrideTutorialGroup)> online;  // 0: the server chooses
    std::function<void(const config::PrototypeConfig&)> prototype;
  };
  static DevLoginDialog* Show(Starts starts);

  void CloseFromEscKey() override {}  // there is nothing behind it

  void Declare(Settings& settings) override;

 private:
  void OnFirstFrame() override;
  int32_t PrototypePages() const;
  bool IsAdvanced() const { return pageNumber_ == PrototypePages() + 1; }
  void ChangePage() { ShowPage((pageNumber_ + 1) % (PrototypePages() + 2)); }
  void ShowPage(int32_t page);
  void SetupPrototypes();

  void UpdateEnvironment(const std::string& environment);
  void ShowUsername(const std::string& name);
  void ChangeUsername();  // to the one that has been typed
  void KeepTypedUsername();
  void ToggleUseSsl() { useSsl_ = !useSsl_, ShowSwitches(); }
  void ToggleUseDebug() { useDebug_ = !useDebug_, ShowSwitches(); }
  void ToggleAutoDownloadBundles();
  void ShowSwitches();

  void StartClicked();
  void OfflineStartClicked() { DoStartClicked("offline"); }
  void AutoModeClicked();
  void DoStartClicked(const std::string& environment);
  void DoAutoModeClicked(const std::string& environment);
  void ApplyNetworkFields(const std::string& environment);
  void StoreLanguage();
  void StartPrototype(const config::PrototypeConfig& prototype);

  Starts starts_;
  std::vector<const config::PrototypeConfig*> prototypes_;  // by name
  int32_t pageNumber_ = 0;
  bool useSsl_ = false, useDebug_ = false;
  std::string givenUsername_;  // as the field had it before the developer typed

  Handle<SceneObject> devStuff_, protoStuff_, basicStuff_, advancedStuff_, startButton_;
  std::vector<Handle<ButtonSymbol>> protoButtons_;
  Handle<UIScrollablePopupList> envList_, langList_, countryList_, recentUsernamesList_;
  Handle<TextInput> username_, tutorialGroupInput_, hostnameField_, portField_;
  Handle<ButtonSymbol> useSslField_, useDebugField_, autoDownloadBundles_, basicButton_, nextPage_;
  Handle<SceneObject> whenSsl_, whenDebug_, whenPreload_;
  Handle<Label> cmsVersion_, appVersion_, gitLabel_;
};

}  // namespace vorn
