// For OnRead: what is wrong is the value of one setting. It is told with the place where that was
// written, which may be far from the element: whoever uses a part has given it.
#pragma once

#include "engine/templates/element.h"

namespace vorn {

class SettingMistake : public Mistake {
 public:
  SettingMistake(std::string_view settingName, const std::string& what)
      : Mistake(what), setting(settingName) {}

  std::string setting;
};

}  // namespace vorn
