// Tells what may be in a crystal: the troops or the power cores that it promotes.
#pragma once

#include <vector>

#include "records/config/meta.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class Label;
class QVUIGrid;
class UIScalingSprite;

// Of one that promotes nothing only the odds are told, or else its name and description. Nothing
// for null. Without a faction it is the one whose troops or cores the crystal holds.
void ShowCrystalContents(const config::ClientChestTemplate* chest,
                         const config::FactionConfig* faction = nullptr);

class CrystalContentsDialog : public BaseDialog {
 public:
  static CrystalContentsDialog* Show(const config::ClientChestTemplate& chest,
                                     const config::FactionConfig* faction);

  void Declare(Settings& settings) override;

 private:
  void Setup(const config::ClientChestTemplate& chest, const config::FactionConfig* faction);
  void ShowTroops(const std::vector<const config::TroopUpgradePath*>& lines);
  void ShowPowerCores(const std::vector<const config::PowerCoreTemplate*>& cores);
  std::string HeaderKey(bool holdsCores, size_t count) const;
  void CrystalDetails();

  Handle<UIScalingSprite> crystalPortrait_;
  Handle<QVUIGrid> troops_, powerCores_;  // one of the two is shown
  Handle<Label> descLabel_, headerLabel_, andMoreLabel_;
  Handle<SceneObject> infoSymbol_;  // leads to the odds

  const config::ClientChestTemplate* chest_ = nullptr;
  const config::FactionConfig* faction_ = nullptr;  // whose side of it is shown
};

}  // namespace vorn
