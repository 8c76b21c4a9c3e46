// Fills the console's menu with the game's developer entries. They outlive sessions and configs, so
// each looks up what it needs when it is pressed, and logs a line if that isn't there.
#pragma once

namespace vorn {

class KzCustomMenu;

class DebugConsoleMenus {
 public:
  explicit DebugConsoleMenus(KzCustomMenu& menu);

 private:
  // In the order in which the folders come.
  void AddReports();
  void AddTests();
  void AddTutorial();
  void AddPlayer();
  void AddCrashes();
  void AddRecording();
  void AddCheats();
  void AddGraphics();
  void AddServices();
  void AddFolders();
  void AddOffers();
  void AddTroops();
  void AddBundles();
  void AddCanvasEffects();
  void AddClientFeatures();

  KzCustomMenu& menu_;
};

}  // namespace vorn
