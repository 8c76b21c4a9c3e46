// Gives the labels of the scene the game's texts, and new ones when another language config comes:
//
//   Service<LabelTexts>().Connect(translator, config.langHandle);
#pragma once

#include "foundation/collections/event.h"

namespace vorn {

class ConfigHandleBase;
class Translator;

class LabelTexts {
 public:
  // The translator outlives the scene.
  void Connect(const Translator& translator);
  void Connect(const Translator& translator, ConfigHandleBase& langHandle);

 private:
  Subscription onNewTexts_;
};

}  // namespace vorn
