// One line of a StatList: a stat's icon and name, and its value in the way of the subclass.
#pragma once

#include <string>

#include "engine/scene/component.h"
#include "records/forward.h"

namespace vorn {

class CustomTextTooltipAnchor;
class Label;
class Sprite;

class StatRow : public Component {
 public:
  // ---- `max` is the stat at the top level, and names the row. A level may lack it: null ----
  // Of a level by itself, such as one that is yet to be built.
  void Populate(const config::EntityStat* stat, const config::EntityStat& max);
  void PopulateUpgrade(const config::EntityStat* stat, const config::EntityStat* next,
                       const config::EntityStat& max);
  // Whether Populate has anything to say about it.
  virtual bool CanShow(const config::EntityStat& /*max*/) const { return true; }

  // ---- For a row that a screen fills by hand ----
  void SetName(const std::string& statName);  // its icon and its title
  void SetTitle(std::string title);
  void SetTooltip(std::string text);  // a mark shows that there is one

  void Declare(Settings& settings) override;

 private:
  virtual void ShowLevel(const config::EntityStat* stat, const config::EntityStat& max) = 0;
  virtual void ShowUpgrade(const config::EntityStat* stat, const config::EntityStat* next,
                           const config::EntityStat& max) = 0;
  void ShowHeading(const config::EntityStat& stat);

  Handle<Sprite> icon_;
  Handle<Label> title_;
  Handle<CustomTextTooltipAnchor> info_;
};

}  // namespace vorn
