// The one root of the interface, ui/RootUI, under which every dialog, HUD and overlay is opened. To
// the stack it adds the veil behind dialogs. It is made when first needed and outlasts scene loads.
#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "content/loading/resource_loader.h"
#include "engine/scene/scene.h"
#include "engine/templates/object_template.h"
#include "ui/dialogs/qv_root_ui.h"

namespace vorn {

class Font;
class Texture;
class Widget;

class RootUI : public QVRootUI {
 public:
  static RootUI& Instance();
  static RootUI* Find();  // makes none

  // ---- Opening. Each gives null if there is no template, or it has no T ----
  // The dialog that the config names:
  //   LoadShowDialog<SettingsDialog>(&config::UIConfig::settingsDialog)
  template <class T>
  static T* LoadShowDialog(ResourceLoader::UIConfigField dialog) {
    return AddDialogPrefab<T>(Service<ResourceLoader>().LoadWithFallback<ObjectTemplate>(dialog));
  }
  template <class T>
  static T* LoadShowDialog(const ResourceLoader::AssetResolver& resolve) {
    return AddDialogPrefab<T>(Service<ResourceLoader>().LoadWithFallback<ObjectTemplate>(resolve));
  }
  template <class T>
  static T* AddDialogPrefab(const ObjectTemplate* dialog) {
    return dialog ? Instance().AddDialog(*dialog).Get<T>() : nullptr;
  }
  template <class T>
  static T* AddPrefab(const ObjectTemplate* element) {  // not on the stack
    return element ? Instance().Add(*element).Get<T>() : nullptr;
  }

  static void RemoveElements();  // all of them, for a restart

  // Whether the touch is not for the world: the pointer is on a widget, or the player on a journey.
  static bool IsTouchBlockedByUI(bool ignorePassThrough);

  // ---- The veil ----
  void SetBackgroundVisible(bool visible);  // it stays hidden while it is locked
  void SetBackgroundLock(bool locked, bool refreshBackground);
  void SetBackgroundAlpha(std::optional<float> alpha);  // left out, what the template says

  // A character's speech isn't on the stack, but dims the world and hides the HUD all the same.
  void OpeningDialogOutside();
  void ClosingDialogOutside();

  Handle<Texture> genericBackground;  // behind dialogs, on a device that can't blur; may be empty

  void PreloadFonts() const;  // the characters that the config lists

  struct Fades {  // [s]
    float backgroundIn = 0.25f, backgroundOut = 0.25f;
    float dialogIn = 0.5f, dialogOut = 0.2f;
    float backgroundAlpha = 0.4f, dialogInScale = 0.8f, dialogOutScale = 1.1f;
  } fades;

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void RemoveElementsForSceneLoad() override;
  void OnFirstDialogQueue() override;
  void OnLastDialogQueueClosed() override;
  void FadeBackgroundIn();

  Handle<Widget> background_;
  bool backgroundLock_ = false;
  std::optional<float> backgroundAlpha_;
  std::vector<Handle<Font>> preloadedFonts_;
};

}  // namespace vorn
