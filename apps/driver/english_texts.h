// What the texts on the screen would be in English, so that one script serves every language. It
// listens to the game's translator from its first use on: see to that before the first frame.
#pragma once

#include <map>
#include <string>

#include "config/language/translator.h"

namespace vorn {

class Label;

class EnglishTexts : public ITranslator {  // a service of the scene
 public:
  EnglishTexts();

  std::string Of(const Label& label) const;

 private:
  std::string Tran(std::string_view id, Replacements replacements,
                   std::optional<std::string_view> fallback, Wording wording) const override;
  bool HasTran(std::string_view id) const override { return game_.HasTran(id); }
  std::string MakeStandardReplacements(std::string text,
                                       std::string_view factionId) const override {
    return game_.MakeStandardReplacements(std::move(text), factionId);
  }
  std::string_view CurrentLanguage() const override { return game_.CurrentLanguage(); }

  std::string Of(const std::string& shown) const;
  void LearnSpeech(std::string_view shown, std::string_view english) const;

  const ITranslator& game_;
  const Translator english_;
  mutable std::map<std::string, std::string> texts_;  // by what is shown in their place
};

}  // namespace vorn
