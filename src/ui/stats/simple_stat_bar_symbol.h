// A stat in words, "Health 1,200 > 1,500"; see ui/parts/stat_row.
#pragma once

#include <string>

#include "ui/stats/stat_row.h"

namespace vorn {

class SimpleStatBarSymbol : public StatRow {
 public:
  bool CanShow(const config::EntityStat& max) const override;

  // ---- By hand. The secondary value is the next one ----
  void SetValue(float value, int decimals = 0);
  void SetSecondaryValue(float value, int decimals = 0);
  void SetValueString(std::string text);
  void SetSecondaryValueString(std::string text);
  void SetNextValueVisibility(bool visible);

  void Declare(Settings& settings) override;

 private:
  void ShowLevel(const config::EntityStat* stat, const config::EntityStat& max) override;
  void ShowUpgrade(const config::EntityStat* stat, const config::EntityStat* next,
                   const config::EntityStat& max) override;

  Handle<Label> valueLabel_, secondaryValueLabel_;
  Handle<SceneObject> arrow_;
};

}  // namespace vorn
