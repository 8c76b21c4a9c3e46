#include "content/language/label_texts.h"

#include "config/access/config_handle.h"
#include "config/language/translator.h"
#include "engine/widgets/text/label.h"

namespace vorn {

void LabelTexts::Connect(const Translator& translator) {
  Label::SetTranslator([&translator](std::string_view key) { return translator.Find(key); });
}

void LabelTexts::Connect(const Translator& translator, ConfigHandleBase& langHandle) {
  Connect(translator);
  onNewTexts_ = langHandle.configChanged.Subscribe(Label::RefreshAll);
}

}  // namespace vorn
