// A stat's value, and a bar that is full at the top level, with the next level's behind it; see
// ui/parts/stat_bar. Without the bar it is ui/parts/stat_figure.
#pragma once

#include "ui/stats/stat_row.h"

namespace vorn {

class BarSymbol;

class StatBarSymbol : public StatRow {
 public:
  void SetBar(float value, float max);  // of a stat in words, which has no length of its own
  void AnimateToNextStat();  // lets the bar grow to the next level's; no screen does it yet

  void Declare(Settings& settings) override;

 private:
  void ShowLevel(const config::EntityStat* stat, const config::EntityStat& max) override;
  void ShowUpgrade(const config::EntityStat* stat, const config::EntityStat* next,
                   const config::EntityStat& max) override;
  void Fill(float value, float nextValue, float max);

  Handle<BarSymbol> bar_;
  Handle<Label> valueLabel_;
  int32_t decimals_ = 2;  // at most
};

}  // namespace vorn
