// The names that all templates share, from the asset "theme":
//
//   <theme>
//     <color name="ink" value="#0d1524"/>
//     <layer name="ui" index="5"/>
//     <style name="title" size="32" color="text"/>   attributes for whatever says style="title"
//     <style name="hint" style="title" color="dim"/>
//     <style name="label" font="fonts/body"/>        named like an element: for each of those
//   </theme>
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/templates/element.h"
#include "foundation/math/color.h"

namespace vorn {

class Theme : public Asset {
 public:
  using Style = std::vector<Attribute>;

  // These throw Mistake for a name that it lacks.
  Color ColorNamed(std::string_view name) const;
  int LayerNamed(std::string_view name) const;      // a number stands for itself
  Style StylesNamed(std::string_view names) const;  // "a b": of two attributes the later holds

  const Style* FindStyle(std::string_view name) const;

  bool ReadElement(const Element& element, Reading& reading) override;

 private:
  std::map<std::string, Color, std::less<>> colors_;
  std::map<std::string, int, std::less<>> layers_;
  std::map<std::string, Style, std::less<>> styles_;
};

}  // namespace vorn
