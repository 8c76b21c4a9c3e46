// Show an object only in some languages, such as a picture with writing in it. They decide once,
// when they are created. No template of the demo has one.
#pragma once

#include <string>
#include <vector>

#include "engine/scene/component.h"
#include "foundation/text/lang.h"

namespace vorn {

//   <LangSelector showLanguages="en, de"/>
class LangSelector : public Component {
 public:
  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;

  std::vector<std::string> showLanguages_{std::string(Lang::kFallbackLanguage)};
};

// With `invert` it shows its object in all other languages.
class LanguageEnabler : public Component {
 public:
  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;

  std::vector<std::string> languages_;
  bool invert_ = false;
};

}  // namespace vorn
