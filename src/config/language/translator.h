// Finds the game's texts in the language config. While one lives, `Lang` gives its answers on the
// thread that made it. It keeps nothing between lookups, so a new language, config or faction
// counts from the next one on.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>

#include "foundation/text/lang.h"
#include "records/config/lang.h"

namespace vorn {

class Config;
class DeviceSettings;

class Translator : public ITranslator {
 public:
  // The client's: its config, in the language of its settings. Both outlive it.
  Translator(Config& config, DeviceSettings& settings);
  // A tool's: the client's config in another language than the player's.
  Translator(Config& config, std::string_view language);
  // A tool's: these texts in one language, without a player, factions or events.
  explicit Translator(langconfig::LangConfig texts,
                      std::string_view language = Lang::kFallbackLanguage);
  ~Translator() override;
  Translator(const Translator&) = delete;
  Translator& operator=(const Translator&) = delete;

  // What the server's texts lack comes from the packaged ones, which may be newer; HasTran asks
  // only the server's. An unknown key without a fallback shows between stars: "*troop-x*". An empty
  // key that comes without replacements gives nothing. What the player then reads in another
  // language is an error in the log, once for each key.
  std::string Tran(std::string_view id, Replacements replacements,
                   std::optional<std::string_view> fallback, Wording wording) const override;
  bool HasTran(std::string_view id) const override;
  std::string MakeStandardReplacements(std::string text, std::string_view factionId) const override;
  std::string_view CurrentLanguage() const override;

  // What Lang::Tran gives of a key that is known.
  std::optional<std::string> Find(std::string_view id) const;

  // Gives an unknown key a text, for as long as this language config is in use. Returns the key.
  // Nobody needs it yet.
  std::string MakeTemporaryTran(std::string id, std::string text);

 private:
  const langconfig::LangConfig& Texts() const;
  const langconfig::Translation* FindRecord(std::string_view id,
                                            const langconfig::LangConfig& texts) const;
  const langconfig::Translation* Resolve(std::string_view id, Wording wording) const;
  std::string Lookup(std::string_view id, std::optional<std::string_view> fallback,
                     Wording wording) const;

  void ReportMissing(std::string_view id, std::optional<std::string_view> fallback) const;

  const config::FactionConfig* FactionOrPlayers(std::string_view factionId) const;
  void FillInNames(std::string& text, std::string_view factionId, int depth) const;

  Config* config_ = nullptr;
  DeviceSettings* settings_ = nullptr;

  // In their place, for a tool.
  langconfig::LangConfig ownTexts_;
  std::string ownLanguage_;

  mutable std::set<std::string, std::less<>> reportedMissing_;

  const langconfig::LangConfig* temporariesOf_ = nullptr;  // the next count only beside this one
  std::map<std::string, langconfig::Translation, std::less<>> temporaries_;
};

}  // namespace vorn
